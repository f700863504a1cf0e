// A character's items.
#pragma once

#include "base/Promise.h"
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/Items.h"
#include "zone/Contracts/Items.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocItemInventory : public FOComponent, public Contracts::Items {
 public:
  // By slot number; an item may be null.
  Seq<std::pair<int32_t, Ptr<IItemInstance>>> GetEquippedSlots() { return {}; }
  GameCommon::ItemUseResponse UseItem(int32_t handle) { return {}; }
  GameCommon::ItemUseResponse UseItemAll(int32_t handle) { return {}; }
  Promise<WebGameService::Contracts::CharItemUse::Response> UseItemBox(int32_t handle, const Seq<int32_t>& choices) { return nullptr; }
  Promise<WebGameService::Contracts::CharItemUseAll::Response> UseItemBoxAll(int32_t handle) { return nullptr; }
  // A battle event, one of ApplyMsg, for everything that is worn.
  void Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  // What the service confirmed.
  void ReflectionItems(const Seq<DbItemObject>& created, const Seq<DbItemObject>& updated, bool sendOnAddedMessageToFoc) {}
};

}  // namespace ZoneServerLib::Components::Basic
