// What the minds of NPCs see of a fight.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

// One hit taken.
struct HitData {
  double timeStamp = 0;  // engine time
  Str damageType, buffName;
  bool hasKB = false;  // knocked the character back
};

class IFieldCharBattle {
 public:
  virtual bool HasArrivedDuringChase() { return {}; }
  // The last hit taken, and all recent ones.
  virtual double RecentHitTimestamp() { return {}; }
  virtual Seq<HitData> RecentHitEnum() { return {}; }

 protected:
  ~IFieldCharBattle() = default;
};

}  // namespace ZoneServerLib::Contracts
