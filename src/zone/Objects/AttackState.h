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
  // The way on which the skill takes its user.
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
    ISkill& skill;
  };

  // The skill may leave the inventory while it is used.
  Ptr<ISkill> Skill(FieldObject& owner) const;
  void EnterPhase(const Use& use, GameCommon::CasterState phase);
  void FindSkillObjects(ISkill& skill);
  void MarkAreas(const Use& use);
  // False if there is nobody to move to.
  bool PlanFixedMove(const Use& use, const GameCommon::MovementData& data);
  void FixedMove(FieldObject& owner, const GameCommon::MovementData& data);
  // Where the skill has taken its user after that time.
  Vec2 FixedMovePoint(FieldObject& owner, const GameCommon::MovementData& data, double time) const;

  // True while its animation goes on.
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
  int32_t skillHandle_ = 0;  // none at 0; stays after the end
  // Of the phase's animation; the objects of the first createSkillObjectIndex_ are there.
  Seq<double> hitTimes_{empty};
  int32_t createSkillObjectIndex_ = 0;
  CreateSkillObjects skillObjects_;
  Vec2 skillObjDirVec_;
  // Seconds in the step of the fixed move, since the last repeat, in the animation.
  double moveElapsedTime_ = 0, loopElapsedTime_ = 0, animElapsedTime_ = 0;
};

}  // namespace ZoneServerLib
