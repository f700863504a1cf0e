// The progress of the skill that a character uses: the phase, its start, and the times
// of the phase's animation.
#pragma once

#include "rules/GameCommon/SkillCond.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocSkillCaster : public FOComponent, public GameCommon::ISkillCaster {
 public:
  // The channelled skill waits for its next use.
  bool WaitSkillUsed = false;
  int32_t LevelOfCharge = 0;
  // The owner's seconds at the last change of the phase.
  double LastAnimUsageTime = 0;
  GameCommon::AnimEvent DelayedAnimEvent;

  // Reads the animations of the character's model.
  void InitAnimControllerInfo();
  Ptr<IESClass> AnimList() override { return animList_; }
  Ptr<IESTable> AnimEventTable() override { return animEventTable_; }

  GameCommon::CasterState CasterState() override { return casterState_; }
  void CasterState(GameCommon::CasterState value);
  bool Canceled() const { return canceled_; }
  // A channelled skill that goes on without its button can't be cancelled.
  void Canceled(bool value);
  void ResetCasterState();
  void ApplyHitDelay(int32_t classId, int32_t createIndex);
  // Starts the skill's cooldown.
  void SkillCooldown(Ptr<SkillInstance> skill);

 private:
  Ptr<IESClass> animList_;
  Ptr<IESTable> animEventTable_;
  GameCommon::CasterState casterState_{};
  bool canceled_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
