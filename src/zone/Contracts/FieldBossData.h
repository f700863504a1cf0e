// The state of a map's field boss. Killing enough special monsters (SPK) ends a
// phase, and each phase pays better than the one before.
#pragma once

#include "base/Seq.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

struct FieldBossData {
  int32_t MaxPhase = 0;
  bool Kill = false;  // the boss is dead
  bool FieldBossEnable = false, FieldBossGenerated = false;
  double WaitTime = 0;                                  // seconds until it appears
  int32_t SPKPhase = 0, SPKCount = 0, SPKMaxCount = 0;  // killed and needed in this phase
  double LastGenTime = 0, LastKillTime = 0;             // engine time
  bool SPKCountCheckReady = false;
  Seq<int32_t> SPKMaxCountPhase;  // needed in each phase

  // Phases count from 1. 0 for any other.
  int32_t GetMaxCount(int32_t phase) const;
  // The additions to experience and drop rate in this phase. False, and both 0, if the table has none.
  bool TryGetSPKBonus(double& spkPhaseExpBonus, double& spkPhaseDropRateBonus) const;
};

}  // namespace ZoneServerLib::Contracts
