// A trick of an NPC. Its row names the kind.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

namespace NpcGimmickTypeStr {
inline constexpr std::string_view buff = "buff", summon = "summon", timer = "timer";
}

class INpcGimmick {
 public:
  virtual Str ClassName() { return {}; }
  // Wants to hear of targets that come and go.
  virtual bool IsTargetEvent() { return {}; }

  // False if the row is of no use.
  virtual bool Init(Ptr<IFieldObject> owner, Ptr<IESClass> info) { return {}; }
  virtual void Update(Ptr<IFieldObject> owner) {}
  virtual void Destroy(Ptr<IFieldObject> owner) {}
  virtual void TargetEnteredMap(Ptr<IFieldObject> owner, Ptr<IFieldObject> target) {}
  virtual void TargetLeaveMap(Ptr<IFieldObject> owner, Ptr<IFieldObject> target) {}

 protected:
  ~INpcGimmick() = default;
};

}  // namespace ZoneServerLib::Contracts
