// How an NPC fights.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

// A skill that an NPC was told to use.
struct RequestSkillUseInfo {
  int32_t LevelOfCharge = 0, SkillClassId = 0, TargetHandle = 0;
};

class IFocAICombat : public virtual IFOComponent {
 public:
  // Steps of a behaviour tree, within a radius of a centre.
  virtual BehaviorTree::ReturnCode FightWithChaseTargetUntilDead(double dt, double centerX, double centerY, double radius) { return {}; }
  virtual BehaviorTree::ReturnCode FightWithChaseTargetAroundPos(double dt, double centerX, double centerY, double radius) { return {}; }

  // The oldest first.
  virtual Ptr<Seq<RequestSkillUseInfo>> RequestSkillUseInfoQueue() { return {}; }
  virtual void ClearChaseData() {}
};

}  // namespace ZoneServerLib::Contracts
