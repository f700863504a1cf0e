// The family's fellows, of which one fights beside the player.
#pragma once

#include <vector>

#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Contracts/IEquipFellow.h"
#include "zone/Contracts/IExpByHunt.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Items/Confirming.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFellowInventory : public Confirming<FocFamilyFellowInventory>,
                                 public IEquipFellow,
                                 public IExpByHunt,
                                 public ILeaveWorldProcess {
 public:
  using FellowData = WebGameService::Contracts::FellowData;
  static constexpr std::string_view kLogger = "FocFamilyFellowInventory";

  void Load(int32_t equipFellow, const Seq<FellowData>& fellows) {}
  void Add(const Seq<FellowData>& fellows) {}
  void Clear() {}
  bool Contains(int32_t classId) { return {}; }

  // Players' requests.
  void SummonFellow(int32_t fellowId) {}
  void UnsummonFellow() {}
  void StaminaRecoveryByItem(int32_t fellowId, int32_t familyItemId) {}
  void StaminaRecoveryByTp(int32_t fellowId) {}
  void LevelUpByItem(int32_t fellowId, int32_t familyItemId, int32_t count) {}
  void RankUpByItem(int32_t fellowId) {}

  // On the player's map.
  Ptr<FieldObject> EquipFellowFO() { return {}; }
  void Resurrect() {}
  void AddExpByHunt(int64_t from, int64_t to, int32_t added) override {}
  // Those that a script lent the player.
  const std::vector<int32_t>& TmpFellowHandles() const { return tmpFellowHandles_; }
  void AddTempFellow(int32_t handle) { tmpFellowHandles_.push_back(handle); }
  void ClearTempFellow() { tmpFellowHandles_.clear(); }

 private:
  std::vector<int32_t> tmpFellowHandles_;
};

}  // namespace ZoneServerLib::Components::Family
