// The family's buffs: effects for a time, counted down here and stored by the service.
#pragma once

#include <memory>
#include <vector>

#include "services/WebGameService/Fwd.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FamilyBuffInstance;

class FocFamilyBuffInventory : public FOComponent {
 public:
  using FamilyBuffData = WebGameService::Contracts::Models::Persistency::FamilyBuffData;

  FocFamilyBuffInventory();
  ~FocFamilyBuffInventory();

  // Replaces all buffs, unless the list is empty.
  void LoadBuffs(const Seq<FamilyBuffData>& buffs);
  // A buff that is there already gets the new time.
  void AddBuff(const FamilyBuffData& buff);
  void AddBuffs(const Seq<FamilyBuffData>& buffs);
  // The buffs end at their next tick.
  void Clear();

  // The buff of the token that the family paid for; null without it.
  Ptr<FamilyBuffInstance> Token();
  // The token's factor on the limits of local rewards.
  int32_t TokenMulLocalRewardValue();
  Seq<Ptr<FamilyBuffInstance>> GetEnumerator();

  // The buff that opens the loot box for nothing today, if any; then it has done so.
  Ptr<FamilyBuffInstance> FreeOpenerOf(const IES::IESClass& box);
  static void MarkOpened(FamilyBuffInstance& opener);

  void OnUpdate(double elapsedTime) override;

 private:
  bool Apply(const FamilyBuffData& buff);
  FamilyBuffInstance* Find(int32_t classId) const;
  void Recalc();

  std::vector<std::shared_ptr<FamilyBuffInstance>> buffs_;  // one of each class
};

}  // namespace ZoneServerLib::Components::Basic
