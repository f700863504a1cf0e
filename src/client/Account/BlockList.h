// The families that the player doesn't want to hear of.
#pragma once

#include "services/Chat/Client.h"

namespace ClientLib::Family {

class BlockList final : public Chat::Structures::IBlock {
 public:
  bool Contain(std::string_view name) const override { return false; }
};

}  // namespace ClientLib::Family
