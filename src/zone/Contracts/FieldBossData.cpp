/*
 * Looks up what a phase needs and what it pays: the counts come from the boss's own list, the
 * bonuses from the FieldBossSPK table.
 */
#include "zone/Contracts/FieldBossData.h"

#include "base/Format.h"
#include "data/IES/IESTableManager.h"

namespace ZoneServerLib::Contracts {

int32_t FieldBossData::GetMaxCount(int32_t phase) const {
  // Phase 1 is at index 0. With three entries, phase 3 reads index 2 and phase 4 gives 0.
  return phase < 1 || phase > static_cast<int32_t>(SPKMaxCountPhase.size()) ? 0 : SPKMaxCountPhase[static_cast<size_t>(phase - 1)];
}

bool FieldBossData::TryGetSPKBonus(double& spkPhaseExpBonus, double& spkPhaseDropRateBonus) const {
  spkPhaseExpBonus = spkPhaseDropRateBonus = 0;
  // The current phase picks the row: SPKPhase 2 reads Phase2.
  const Ptr<IESClass> row = IES::IESTableManager::GetClass("FieldBossSPK", Format("Phase{0}", SPKPhase));
  if (!row) return false;
  spkPhaseExpBonus = row->GetIntOrDefault("AddExpRate");
  spkPhaseDropRateBonus = row->GetIntOrDefault("ItemDropRate");
  return true;
}

}  // namespace ZoneServerLib::Contracts
