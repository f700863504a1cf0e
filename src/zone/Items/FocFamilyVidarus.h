// The family's kupoles, of which one goes with the player.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "wire/Packet/Message/Crafting.h"
#include "zone/Contracts/IVidaruInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyVidarus : public FOComponent, public IVidaruInventory {
 public:
  using DbFamilyVidaru = WebGameService::Contracts::Models::Persistency::DbFamilyVidaru;
  using EquipResult = decltype(Packet::Message::PKS_ZC_VIDARU_EQUIP_RESULT::result);

  void Load(const Seq<DbFamilyVidaru>& vidarus, int32_t equipVidaruId) {}
  // New ones, and those that the service changed.
  void Update(const Seq<DbFamilyVidaru>& changedVidarus) {}
  // Null if there is none.
  Ptr<IVidaruInstance> Find(int32_t classId) { return {}; }
  Ptr<IVidaruInstance> Find(std::string_view className) { return {}; }
  // The player is told of a success when the service has confirmed it.
  EquipResult Equip(int32_t vidaruId) { return {}; }
  bool UnEquip() { return {}; }
  void MapChanged() {}
  // A battle event, one of ApplyMsg, for the equipped one.
  void Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
};

}  // namespace ZoneServerLib::Components::Family
