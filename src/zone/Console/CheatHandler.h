// An operator's commands, given through the chat.
#pragma once

#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class CheatHandler : public FOComponent {
 public:
  void OnCheatCommand(std::string_view text) {}
};

}  // namespace ZoneServerLib::Components::Basic
