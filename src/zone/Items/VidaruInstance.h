// A kupole of the family. It gives the player its possession options; the equipped one
// is visible to all, and its script runs.
#pragma once

#include <memory>

#include "data/IES/MessageTarget.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Fwd.h"
#include "zone/Items/ChildLink.h"
#include "zone/Items/PossessionBonus.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class VidaruInstance final : public IMessageTarget {
 public:
  using DbFamilyVidaru = WebGameService::Contracts::Models::Persistency::DbFamilyVidaru;

  VidaruInstance(FieldObject& owner, IESClass& row, const DbFamilyVidaru& record);
  ~VidaruInstance();

  Ptr<FieldObject> Owner();
  int32_t Exp() { return exp_; }
  int32_t Level() { return level_; }
  int32_t Grade();
  int32_t Rank() { return rank_; }
  // Whether its possession options apply to the player.
  bool ApplyPossesss() { return applyPossesss_; }
  void Add(std::string_view optionName, double value) { possessOptions_[Sym(optionName)] = value; }
  const PossessionBonus::Options& PossessOptions() const { return possessOptions_; }
  // Packets that add and remove the vidaru in clients.
  Ref<PKS_ZC_IESOBJECT_ADD> GetAddPacket();
  Ref<PKS_ZC_IESOBJECT_REMOVE> GetRemovePacket();
  // Null without a script.
  Ptr<Scripting::IVidaruScript> Script() const { return script_.get(); }

  // Takes over the service's record.
  void Update(const DbFamilyVidaru& record);
  void Equip();
  // False if it can't be unequipped yet.
  bool UnEquip();
  // Undoes the equipping, because the service has refused it.
  void TakeBack();
  // For the equipped kupole; tells the player's client of changes.
  void OnUpdate(double elapsedTime);

 private:
  int32_t LevelOf(int32_t exp);
  void Leave();

  FieldObject& owner_;
  int32_t exp_, level_, rank_;
  const bool applyPossesss_;
  PossessionBonus::Options possessOptions_;
  ChildLink worn_;
  PacketSyncCache packetSync_;
  std::unique_ptr<Scripting::IVidaruScript> script_;
};

}  // namespace ZoneServerLib
