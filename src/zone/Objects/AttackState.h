// The state in which a character uses the skill that its inventory holds as the current
// one: the state leads it through the casting phases, moves its user, and creates its
// skill objects when the animation hits.
#pragma once

#include "base/Seq.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Objects/ActionStates.h"

namespace ZoneServerLib {

class State_FieldCharAttack final : public WalkingState {
 public:
  void OnStart(FieldObject& owner, const State& previous) override;
  void OnUpdate(FieldObject& owner, double step) override;
  void OnEnd(FieldObject& owner, const State& next) override;

 private:
  // The way along which the skill moves its user.
  struct FixedMoveInfo {
    bool IsWaiting = false;
    Vec2 DistPos, StartPos;
    GameCommon::MovementData::MovementType MovementType{};
  };
  // The user, its skill and its components, for the length of one step.
  struct Use {
    FieldObject& owner;
    FocSkillInventory& skills;
    FocSkillCaster& caster;
    SkillInstance& skill;
  };

  // Null if the skill has left the inventory meanwhile.
  Ptr<SkillInstance> Skill(FieldObject& owner) const;
  void EnterPhase(const Use& use, GameCommon::CasterState phase);
  void FindSkillObjects(SkillInstance& skill);
  void MarkAreas(const Use& use);
  // False if the move needs a target and there is none.
  bool PlanFixedMove(const Use& use, const GameCommon::MovementData& data);
  void FixedMove(FieldObject& owner, const GameCommon::MovementData& data);
  // The user's position on the fixed move at that time.
  Vec2 FixedMovePoint(FieldObject& owner, const GameCommon::MovementData& data, double time) const;

  // True while the phase's animation lasts.
  bool Cast(const Use& use);
  void Casting(const Use& use);
  void Charge(const Use& use);
  void Shot(const Use& use, double elapsed);
  void Channeling(const Use& use);
  void Channelingshot(const Use& use, double elapsed);
  void MoveFieldSkills(const Use& use);
  void Hit(const Use& use, double elapsed);
  void Attack(const Use& use, double hitTime);
  void Moving(const Use& use);
  void UseSkill(const Use& use);
  void CancelSkill(const Use& use);

  FixedMoveInfo fixedMoveInfo_;
  int32_t skillHandle_ = 0;  // 0: none; stays after the end
  // The hit times of the phase's animation; the first createSkillObjectIndex_ skill objects exist already.
  Seq<double> hitTimes_{empty};
  int32_t createSkillObjectIndex_ = 0;
  CreateSkillObjects skillObjects_;
  Vec2 skillObjDirVec_;
  // Seconds since the start of the fixed move's step, of the last repeat, and of the animation.
  double moveElapsedTime_ = 0, loopElapsedTime_ = 0, animElapsedTime_ = 0;
};

}  // namespace ZoneServerLib
