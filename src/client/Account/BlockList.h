// The families that the player doesn't want to hear of.
#pragma once

#include "base/OrderedMap.h"
#include "services/Chat/Client.h"
#include "services/WebGameService/Family.h"

namespace ClientLib::Family {

class BlockList final : public Chat::Structures::IBlock {
 public:
  using BlockData = WebGameService::Contracts::Models::BlockData;

  void Load(const Seq<BlockData>& data) {
    blocked_.clear();
    for (const BlockData& family : data) Add(family.FamilyName, family);
  }
  // False if the name is there already.
  bool Add(const Str& name, const BlockData& data) { return blocked_.TryAdd(name, data).second; }
  bool Remove(std::string_view name) { return blocked_.Remove(name); }
  bool Contain(std::string_view name) const override { return blocked_.Find(name); }
  bool Max() const { return blocked_.size() >= 50; }
  const OrderedMap<Str, BlockData>& All() const { return blocked_; }

 private:
  OrderedMap<Str, BlockData> blocked_;
};

}  // namespace ClientLib::Family
