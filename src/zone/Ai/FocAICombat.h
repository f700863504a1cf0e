// How an NPC fights on its own: the choice of the next skill, the place from which it is used, and
// the end of a channelled one. The behaviour tree calls it, one step in each pass.
#pragma once

#include <optional>

#include "foundation/Util/Range.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/SkillCond.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::AI::Component {

// A request that an NPC use a skill.
struct RequestSkillUseInfo {
  int32_t LevelOfCharge = 0, SkillClassId = 0, TargetHandle = 0;
};

class FocAICombat : public FOComponent, public GameCommon::ISkillCondChecker {
 public:
  using Reach = Util::Range<double>;

  // Null if there is none to use now.
  Ptr<SkillInstance> ChosenSkill();
  // Whether the NPC must come closer. The reach counts from the target's edge, unless it begins at 0.
  static bool NeedToAttack(Vec2 npcPos, Vec2 targetPos, double targetRadius, Reach reach);

  // Runs until there is no enemy left. `dt` are the seconds since the last pass.
  BehaviorTree::ReturnCode FightWithChaseTargetUntilDead(double dt, double centerX, double centerY, double radius);
  // The same, but it ends once the NPC is farther from the centre than the radius.
  BehaviorTree::ReturnCode FightWithChaseTargetAroundPos(double dt, double centerX, double centerY, double radius);
  // The oldest first.
  Ptr<Seq<RequestSkillUseInfo>> RequestSkillUseInfoQueue() { return &requests_; }
  void ClearChaseData();

  // The conditions of a row of the NPC's skill set. A condition that the row lacks holds.
  bool SkillUseCondition(const GameCommon::SkillCond& cond) override;
  bool HPPercentageCondition(const GameCommon::SkillCond& cond) override;
  bool MPPercentageCondition(const GameCommon::SkillCond& cond) override;
  bool RelationsAndNumbersNearbyChecklist(const GameCommon::SkillCond& cond) override;
  bool RelationsAndBuffsNearbyChecklist(const GameCommon::SkillCond& cond) override;
  bool RelationsAndNoBuffsNearbyChecklist(const GameCommon::SkillCond& cond) override;
  bool CombinationSkillList(const GameCommon::SkillCond& cond) override;
  bool TargetedAtMe(const GameCommon::SkillCond& cond) override;
  bool TargetedAtOwner(const GameCommon::SkillCond& cond) override;
  bool TargetPropertyChecklist(const GameCommon::SkillCond& cond) override;
  bool IsTargetInRange(const GameCommon::SkillCond& cond) override;
  bool UnusedFirstAttack(const GameCommon::SkillCond& cond) override;
  bool HitCondition(const GameCommon::SkillCond& cond) override;
  bool HasStackBuff(const GameCommon::SkillCond& cond);
  // Whether to end a channelled skill. Here a condition that the row lacks doesn't hold.
  bool ChannelingCancel(const GameCommon::SkillCond& cond) override;
  bool Channeling_CancelMaxDuration(const GameCommon::SkillCond& cond) override;
  bool Channeling_CancelMaxCount(const GameCommon::SkillCond& cond) override;
  bool Channeling_CancelMP(const GameCommon::SkillCond& cond) override;
  bool Channeling_CancelHP(const GameCommon::SkillCond& cond) override;

  void OnUpdate(double elapsedTime) override;

 private:
  Ptr<FieldObject> Target();
  Ptr<SkillInstance> ChooseBySkillSet();
  void EndFight();
  void Use(SkillInstance& skill, FieldObject& target, bool isForSelf);
  // Whether the walk of an earlier pass already follows the target.
  bool IsWalkingTo(FieldObject& target) const;
  BehaviorTree::ReturnCode WalkTo(FieldObject& target, MoveDestRequest& request);
  bool NeedToMove(FieldObject& target, Reach reach);
  PathFinder::NavigationPoint ChasePos(FieldObject& target, Reach reach, Vec2 center, double radius);
  std::optional<PathFinder::NavigationPoint> CalcProperPos(FieldObject& target, Reach reach, Vec2 center, double radius);
  Seq<Ptr<FieldObject>> EnumerateFieldCharByRelation(const Str& relation);
  bool EachRelationHas(const Dict<Str, Seq<Str>>& checklist, bool hasBuff);

  Seq<RequestSkillUseInfo> requests_{empty};
  // The place from which to attack, and the target.
  std::optional<PathFinder::NavigationPoint> chasePos_;
  int32_t chaseTargetHandle_ = 0;
  int32_t walkTargetHandle_ = 0;
  // The slot of the skill that a fellow has chosen and not used yet.
  GameCommon::ButtonType chosenSkillSlotType_ = GameCommon::ButtonType::None;
};

}  // namespace ZoneServerLib::AI::Component
