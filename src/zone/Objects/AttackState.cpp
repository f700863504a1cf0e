/*
 * Carries out one use of a skill as a chain of phases, which the caster component holds. OnStart
 * takes the inventory's current skill, keeps its handle and chooses the first phase; OnUpdate
 * finds the skill again, makes its fixed move and runs the present phase, which may enter the
 * next. As the clock passes the hit times, Hit and Attack create the skill objects, with
 * createSkillObjectIndex_ as the position in both lists. OnEnd starts a cooldown that is due at
 * the end, removes objects that must not outlast the use and resets the caster.
 */
#include "zone/Objects/AttackState.h"

#include <algorithm>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Easing.h"
#include "foundation/Util/MATH.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/CombatNames.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocReferenceFieldObjects.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib {

using enum GameCommon::ACTIONFSMSTATE;
using GameCommon::CasterState;
using GameCommon::ChannelingData;
using GameCommon::MovementData;

namespace {

constexpr std::string_view kDebugMsg = "FSM.Attack.Moving";

Ptr<FieldObject> ChaseTarget(FieldObject& owner) {
  auto battle = owner.Battle();
  return battle ? battle->ChaseTarget() : nullptr;
}

void Face(FieldObject& owner, Ptr<FieldObject> target) {
  // A dead target is not faced; the owner then keeps its direction.
  if (target && target->IsAlive()) owner.LookDirection(target->Position() - owner.Position());
}

bool IsMoving(FieldObject& owner) {
  auto move = owner.Mobility();
  return move && move->CurrentMovementType() != MovementRequestType::None;
}

void StopIfMoving(FieldObject& owner) {
  if (IsMoving(owner)) owner.StopMove();
}

// The end of the skill: the next state is MOVE if a move was requested meanwhile.
void Leave(FieldObject& owner) { owner.SetStateTrigger(IsMoving(owner) ? MOVE : IDLE); }

// The n-th value of the list; its last one serves for all that follow.
template <class T>
T AtOrLast(const Seq<T>& list, int32_t index) {
  // With three values, index 5 gives the one at 2. The list must not be empty, because size() - 1
  // would wrap round; the callers check this first.
  return list[std::min<size_t>(index, list.size() - 1)];
}

// The offset of the n-th object from the middle.
Vec2 Offset(const CreateSkillObjects& objects, int32_t index, Vec2 direction) {
  if (objects.Angles.empty() || objects.Dists.empty()) return {};
  // The angle is added to that of the direction: for a direction of 90 degrees, an angle of 30 and
  // a distance of 2, the object stands 2 units away at 120 degrees.
  return Util::MATH::AngleToVec(Util::MATH::VecToDegree(direction) + AtOrLast(objects.Angles, index)) * AtOrLast(objects.Dists, index);
}

}  // namespace

Ptr<SkillInstance> State_FieldCharAttack::Skill(FieldObject& owner) const {
  auto skills = owner.SkillInventory();
  // A handle is kept instead of a pointer, because the skill may leave the inventory during its
  // use. Handle 0 marks a start that failed.
  return skills && owner.SkillCaster() && skillHandle_ != 0 ? skills->FindSkillByHandle(skillHandle_) : nullptr;
}

void State_FieldCharAttack::EnterPhase(const Use& use, CasterState phase) {
  // The hit times are read after the phase is set and are counted from the first again. Where a
  // phase is changed with a plain CasterState call, the old hit times and index stay. The
  // animation clock isn't touched here; callers that need it at 0 reset it.
  use.caster.CasterState(phase);
  hitTimes_ = use.caster.DelayedAnimEvent.HitTimeArray;
  createSkillObjectIndex_ = 0;
}

// The start.

void State_FieldCharAttack::OnStart(FieldObject& owner, const State&) {
  // Cleared first, so that after a failed start Skill() gives null, the first update leaves the
  // state and OnEnd does nothing.
  skillHandle_ = 0;
  const auto fail = [](std::string_view reason) { Logger::Log::Error("ZoneServerLib", reason, "State_FieldCharAttack", "OnStart"); };
  if (!owner.CurrentMap()) return fail("{0}.{1} - owner.CurrentMap이 null이라 스킬 사용 불가. Who is on no map can't use skills.");
  auto caster = owner.SkillCaster();
  if (!caster) return fail("{0}.{1} - 스킬 캐스터 컴포넌트가 null입니다. Who has no SkillCaster can't use skills.");
  auto skills = owner.SkillInventory();
  const auto current = skills ? skills->CurrentSkillInstance() : nullptr;
  if (!current) return fail("{0}.{1} - 스킬 인스턴스가 null입니다. No skill has been chosen.");

  SkillInstance& skill = *current;
  const Use use{owner, *skills, *caster, skill};
  skillHandle_ = skill.Handle();
  if (skill.CooldownActivateType() == GameCommon::ECooldownActivateType::Start) caster->SkillCooldown(static_cast<SkillInstance*>(&skill));
  // Kept for the whole use: objects are later placed by this direction, even if the owner has
  // turned since.
  skillObjDirVec_ = owner.LookDirection();
  if (auto battle = owner.Battle()) battle->FixedAttackDirection = skillObjDirVec_;
  const CasterState type = skill.ActiveType();
  // The other types begin standing; a Walkshot goes on with the walk that was requested.
  if (type != CasterState::Walkshot) owner.StopMove();
  if (owner.IgnoreTargeting()) owner.Buffs()->RemoveBuffIgnoreTargeting();

  moveElapsedTime_ = loopElapsedTime_ = animElapsedTime_ = 0;
  createSkillObjectIndex_ = 0;
  hitTimes_ = Seq<double>(empty);
  // A channelled skill with a casting time of 1.5 starts in Casting. With a time of 0 and no cast
  // animation it starts in Channeling at once, and with such an animation it goes through Cast.
  if (type == CasterState::Channeling && skill.CastingDuration() > 0) {
    caster->CasterState(CasterState::Casting);
  } else if (skill.CastAnimCount() < 1) {
    EnterPhase(use, type);
  } else {
    caster->CasterState(CasterState::Cast);
  }

  FindSkillObjects(skill);
  // The start ends here without names, and Attack later creates nothing.
  if (skillObjects_.Names.empty())
    return Logger::Log::Error(
        "OnStart", "SkillClassName:{0} - SkillObject가 없음 데이터 오류. No row of the table \"SkillObject\" belongs to the skill.",
        skill.SkillClassName());
  const auto animation = skill.GetAnimEvent(type == CasterState::Channeling ? CasterState::Channeling : CasterState::Shot);
  // A mismatch is only logged, because the last name serves for the remaining hits: four hits with
  // two names create objects 0, 1, 1 and 1.
  if (!animation.HitTimeArray.empty() && animation.HitTimeArray.size() != skillObjects_.Names.size())
    Logger::Log::Error("OnStart",
                       "Skill({0}) - SkillObject Count : {1} , Anim({2}) - Animation HitTime Count : {3} => HitTimes Does Not Match "
                       "SkillObjects",
                       skill.SkillClassName(), skillObjects_.Names.size(), animation.AnimIdspace, animation.HitTimeArray.size());
  // Comes before the fixed move is planned, which may replace the skill's position by the owner's;
  // the areas must show the place that was aimed at.
  if (skill.GetBoolOrDefault("AreaVisible")) MarkAreas(use);
  if (const auto movement = skill.MovementData(); movement && !PlanFixedMove(use, *movement)) return;
  skill.OnStart(owner.Time_Total());
}

void State_FieldCharAttack::FindSkillObjects(SkillInstance& skill) {
  // A skill's own objects take precedence over its table values. The lists are parallel: one index
  // picks name, direction, angle and distance.
  if (const auto custom = skill.CreateCustomSkillObjects()) {
    skillObjects_ = *custom;
  } else {
    skillObjects_ = {GetStringArray(skill, "SkillObject"), GetIntArray(skill, "CreateSkillObjectDirection"),
                     GetIntArray(skill, "CreateSkillObjectAngle"), GetDoubleArray(skill, "CreateSkillObjectDist")};
  }
}

void State_FieldCharAttack::MarkAreas(const Use& use) {
  const auto map = use.owner.CurrentMap();
  const Seq<double>& hits = use.caster.DelayedAnimEvent.HitTimeArray;
  SkillAreaMessage area;
  area.SkillOwnerHandle = use.owner.Handle();
  area.Skill = &use.skill;
  area.SkillPos = use.skill.Position();
  // The time of the last hit on the map's clock: at 100 with hits at 0.3 and 0.8 it is 100.8.
  // Without hits it is the present time.
  area.TotalHitTime = map->Time_Total() + (hits.empty() ? 0 : hits[hits.size() - 1]);
  for (size_t i = 0; i < skillObjects_.Names.size(); ++i) {
    // The skill's handle and the index keep apart the areas of different uses and of objects with
    // the same name.
    area.SkillObjKey = Format("{0}_{1}_{2}", use.skill.SkillClassName(), use.skill.Handle(), i);
    area.SkillObjName = skillObjects_.Names[i];
    map->AddSkillArea(area);
  }
}

// The fixed move.

bool State_FieldCharAttack::PlanFixedMove(const Use& use, const MovementData& data) {
  FieldObject& owner = use.owner;
  FixedMoveInfo& move = fixedMoveInfo_;
  move = {.IsWaiting = use.skill.ActiveType() == CasterState::Charge, .StartPos = owner.Position()};

  const Vec3 way = data.MoveDistVector;
  // X counts to the right and Z ahead: with (1, 0, 4), Right() at (1, 0) and ahead at (0, 1), the
  // way is (1, 4). The height Y plays no part on the ground.
  const auto along = [&](Vec2 ahead) { return owner.Right() * way.X + ahead * way.Z; };
  const Str condition = use.skill.ActiveCondition();
  if (condition == "target") {
    // No distance in the data means the whole way to the target. Without a target the plan fails,
    // and OnStart ends before it starts the skill.
    if (way == Vec3::zero) {
      const auto target = ChaseTarget(owner);
      if (!target) return false;
      move.DistPos = target->Position() - move.StartPos;
    } else {
      move.DistPos = along(owner.LookDirection());
    }
  } else if (condition == "ground") {
    const Vec2 aim = use.skill.Position() - move.StartPos;
    if (way == Vec3::zero) {
      move.DistPos = aim;
    } else {
      // The aimed place gives only the direction here, as the data sets the length; the skill then
      // takes place at the owner.
      move.DistPos = along(aim.Normalize());
      use.skill.Position(owner.Position());
    }
  }
  move.MovementType = MovementData::MovementType::Start;
  // DistPos is a way measured from StartPos, not a place.
  move.DistPos = owner.CurrentMap()->RecalcPosition(owner, move.StartPos, move.DistPos);
  // Told after the map's correction, so it gets the way that the zone will use, with the height
  // added.
  if (auto sync = owner.Synchronize())
    sync->UpdateFixedMoveInfo({move.DistPos.X, way.Y, move.DistPos.Y}, static_cast<float>(data.MoveDistDuration), data.EasingType,
                              data.EasingFlag);
  return true;
}

Vec2 State_FieldCharAttack::FixedMovePoint(FieldObject& owner, const MovementData& data, double time) const {
  const Vec2 start = fixedMoveInfo_.StartPos;
  // Computed from the start and the time alone, not from the last position, so Attack can also ask
  // for the place at a hit time. A way that leaves the mesh is cut: if half of 6 units is on it,
  // the point lies 3 units ahead.
  const Vec2 point =
      Util::Easing::PlayAction(data.EasingType, data.EasingFlag, time, start, fixedMoveInfo_.DistPos, data.MoveDistDuration, true);
  const auto ground = owner.CurrentMap()->NavInfo();
  const double part = ground ? ground->SafetyDirectMove(start, point) : 1;
  return part < 1 ? start + (point - start) * part : point;
}

void State_FieldCharAttack::FixedMove(FieldObject& owner, const MovementData& data) {
  using enum MovementData::MovementType;
  if (fixedMoveInfo_.MovementType == Start) {
    if (moveElapsedTime_ <= data.MoveAfterDelay) return;
    fixedMoveInfo_.MovementType = Update;
    // The clock counts the delay first and then, from 0 again, the move itself.
    moveElapsedTime_ = 0;
  } else if (fixedMoveInfo_.MovementType == Update) {
    const auto map = owner.CurrentMap();
    const Vec2 point = FixedMovePoint(owner, data, moveElapsedTime_);
    PathFinder::NavigationPoint near;
    // The first point that is off the mesh or not walkable ends the move; the owner stays where
    // the last step put it.
    if (map->CalcNearNavPoint({point, 0}, near) && map->IsWalkableAt(point)) {
      if (auto navigator = owner.Navigator()) navigator->SetPosition(near);
      if (auto move = owner.Mobility()) move->UpdateMove();
      if (moveElapsedTime_ <= data.MoveDistDuration) return;
    }
    fixedMoveInfo_.MovementType = None;
  }
}

// The frame.

void State_FieldCharAttack::OnUpdate(FieldObject& owner, double step) {
  const auto found = owner.CurrentMap() ? Skill(owner) : nullptr;
  if (!found) return Leave(owner);
  SkillInstance& skill = *found;
  // Both components can be dereferenced, because Skill() gives null without them.
  const Use use{owner, *owner.SkillInventory(), *owner.SkillCaster(), skill};
  if (skill.LookAt()) Face(owner, ChaseTarget(owner));
  // Moves before the phase runs, so that the phase works with this frame's position.
  if (const auto movement = skill.MovementData(); movement && !fixedMoveInfo_.IsWaiting) {
    FixedMove(owner, *movement);
    moveElapsedTime_ += step;
  }

  switch (use.caster.CasterState()) {
    case CasterState::None:
      Leave(owner);
      break;
    case CasterState::Cast:
      // The clock advances after the phase has run, so a hit at time 0 isn't missed. An early
      // change of phase returns false and leaves the clock as it is for this frame.
      if (Cast(use)) animElapsedTime_ += step;
      break;
    case CasterState::Casting:
      Casting(use);
      break;
    case CasterState::Charge:
      Charge(use);
      animElapsedTime_ += step;
      break;
    case CasterState::Shot:
      Shot(use, animElapsedTime_);
      animElapsedTime_ += step;
      break;
    case CasterState::Channeling:
      Channeling(use);
      loopElapsedTime_ += step;
      animElapsedTime_ += step;
      break;
    case CasterState::Channelingshot:
      Channelingshot(use, animElapsedTime_);
      animElapsedTime_ += step;
      break;
    case CasterState::Walkshot:
      // Measured by the time in the state, since a Walkshot doesn't advance the animation clock.
      Shot(use, ElapsedTime);
      Moving(use);
      break;
  }
}

// Hit times count from the start of this animation, except after a phase that is repeated.
bool State_FieldCharAttack::Cast(const Use& use) {
  const CasterState type = use.skill.ActiveType();
  if (type == CasterState::Casting && animElapsedTime_ > use.skill.CastingDuration()) {
    EnterPhase(use, CasterState::Casting);
    return false;
  }
  // Released before the cast animation was over. Canceled stays set, so Charge finds the release
  // in the next frame.
  if (type == CasterState::Charge && use.caster.Canceled()) {
    EnterPhase(use, CasterState::Charge);
    return false;
  }
  if (animElapsedTime_ < use.caster.DelayedAnimEvent.AnimLength) return true;
  if (type == CasterState::Channeling && use.skill.CastingDuration() > 0) {
    use.caster.CasterState(CasterState::Casting);
  } else {
    // The clock runs on: after a cast of 0.5 seconds, a hit time of 0.7 comes about 0.2 seconds
    // into the new phase.
    EnterPhase(use, type);
  }
  return true;
}

void State_FieldCharAttack::Casting(const Use& use) {
  // A release during the casting is dropped, or the channelling that follows would end at once.
  use.caster.Canceled(false);
  // Counts from the start of the state: with a duration of 2, a cast animation of 0.5 leaves 1.5
  // seconds for this phase.
  if (ElapsedTime < use.skill.CastingDuration()) return;
  EnterPhase(use, use.skill.ChannelingData() ? CasterState::Channeling : CasterState::Shot);
  animElapsedTime_ = 0;
  use.skill.OnCastingComplete();
}

void State_FieldCharAttack::Charge(const Use& use) {
  const bool isReleased = use.caster.Canceled();
  // Read and cleared in one frame, so that a release takes effect once.
  use.caster.Canceled(false);
  const auto data = use.skill.ChargeData();
  const Seq<double> times = data ? data->StartTimesByLevelOfCharge : Seq<double>(empty);
  const double ratio = use.skill.GetOrDefault("ChargeIntervalRatio", 1);
  // Start times are scaled: for times 0, 1 and 2 and a ratio of 0.5 the levels begin at 0, 0.5 and
  // 1. At 0.6 the level becomes 2, and a long frame can pass several at once.
  const auto isAhead = [&](double time) { return ratio * time > animElapsedTime_; };
  int32_t& level = use.caster.LevelOfCharge;
  while (level < static_cast<int32_t>(times.size()) && !isAhead(times[level])) ++level;

  if (!isReleased) {
    if (use.skill.AllowMoveOnCast()) Moving(use);
  } else if (data && data->ChargeCountOnShot > level && !times.empty() && isAhead(AtOrLast(times, level))) {
    CancelSkill(use);
  } else {
    StopIfMoving(use.owner);
    // The owner may have walked while charging, so the shot is made from where it stands now, and
    // its hit times count from the release.
    use.skill.Position(use.owner.Position());
    EnterPhase(use, CasterState::Shot);
    animElapsedTime_ = 0;
  }
}

void State_FieldCharAttack::Shot(const Use& use, double elapsed) {
  // A final shot after a channelling that has already used the skill makes no further use of it.
  if (use.skill.SkillUseCount() == 0) UseSkill(use);
  Hit(use, elapsed);
  // The shot has no length of its own here; it lasts until the inventory has no current skill. A
  // hit that is due in this frame comes first.
  if (!use.skills.CurrentSkillInstance()) Leave(use.owner);
}

void State_FieldCharAttack::Channelingshot(const Use& use, double elapsed) {
  Hit(use, elapsed);
  if (!use.skills.CurrentSkillInstance()) {
    Leave(use.owner);
  } else if (animElapsedTime_ >= use.caster.DelayedAnimEvent.SkillLength) {
    // Hit times and index are kept, so hits already made aren't repeated while the next use is
    // awaited. Channeling also calls this function as its own step.
    use.caster.CasterState(CasterState::Channeling);
  }
}

void State_FieldCharAttack::Channeling(const Use& use) {
  using enum ChannelingData::EChannelingActiveType;
  FieldObject& owner = use.owner;
  SkillInstance& skill = use.skill;
  const auto data = skill.ChannelingData();
  // Without data the skill counts as one that repeats.
  const auto type = data ? data->ChannelingActiveType : repeat;
  const bool isReleased = use.caster.Canceled();
  use.caster.Canceled(false);

  const bool isOutOfMP = !owner.HasTag(EFOTag::Fellow) && owner.GetOrDefault(ServiceCommon::IESNames::PropNames::MP) < skill.ConsumeMP();
  const double duration = skill.ChannelingDurationTime();
  const int32_t count = skill.ChannelingLoopCount();
  // A duration or count of 0 sets no limit. With a count of 3 the channelling ends once the skill
  // has been used three times.
  if (isReleased || isOutOfMP || (duration > 0 && ElapsedTime > duration) || (count != 0 && skill.SkillUseCount() >= count)) {
    // This kind makes its shots while it waits, so it ends without another; the next frame finds
    // None and leaves.
    if (type == repeatwait) {
      use.caster.CasterState(CasterState::None);
    } else {
      EnterPhase(use, CasterState::Shot);
    }
    return StopIfMoving(owner);
  }

  const auto useAgain = [&] {
    UseSkill(use);
    skill.Position(owner.Position());
    loopElapsedTime_ = 0;
  };
  const double length = use.caster.DelayedAnimEvent.SkillLength;
  switch (type) {
    case repeat:
    case repeatnopressed:
      Channelingshot(use, animElapsedTime_);
      // The uses and the animation run on separate clocks: with an interval of 0.5 and a length of
      // 1.2, the skill is used about every 0.5 seconds, while its hits start over about every 1.2.
      if (loopElapsedTime_ >= skill.LoopInterval()) useAgain();
      if (animElapsedTime_ >= length) {
        animElapsedTime_ = 0;
        EnterPhase(use, CasterState::Channeling);
      }
      break;
    case repeatwait:
      // A request that comes before the interval is over is dropped, not kept for later. The first
      // use needs no wait.
      if (skill.SkillUseCount() > 0 && loopElapsedTime_ <= skill.LoopInterval()) {
        use.caster.WaitSkillUsed = false;
      } else if (use.caster.WaitSkillUsed) {
        UseSkill(use);
        use.caster.WaitSkillUsed = false;
        EnterPhase(use, CasterState::Channelingshot);
        loopElapsedTime_ = animElapsedTime_ = 0;
      }
      break;
    case hold:
    case holdnopressed:
      Channelingshot(use, animElapsedTime_);
      if (createSkillObjectIndex_ == 0) break;  // there is nothing yet that it could hold
      if (loopElapsedTime_ >= skill.LoopInterval()) {
        useAgain();
        MoveFieldSkills(use);
      }
      // Only the clock starts over, not the index: a held skill keeps its objects and must not
      // create them again.
      if (animElapsedTime_ >= length) animElapsedTime_ = 0;
      break;
  }
  if (skill.AllowMoveOnCast() && data && data->ChannelingType == ChannelingData::EChannelingType::moving) Moving(use);
}

// The skill objects of a channelled or charged skill move with its user.
void State_FieldCharAttack::MoveFieldSkills(const Use& use) {
  int32_t index = 0;
  for (const auto fieldSkill : use.skill.GetReferencedFieldSkillList()) {
    if (const auto self = fieldSkill ? fieldSkill->Self() : nullptr) {
      // Uses the owner's present direction, so held objects turn with it, unlike newly created
      // ones.
      self->Position(use.skill.Position() + Offset(skillObjects_, index++, use.owner.LookDirection()));
    } else {
      Logger::Log::Error(
          "FieldObject_FSM_Action.Channeling",
          "채널링(Hold) 사용 중 스킬 오브젝트가 제거됨, 데이터 설정 확인하세요. A held skill's object has gone before its end.");
    }
  }
}

// Skill objects.

void State_FieldCharAttack::Hit(const Use& use, double elapsed) {
  // At most one hit in a call; with hits at 0.1 and 0.12, a frame at 0.15 makes the first and the
  // next frame the second. Attack gets the planned time, so places don't depend on the frame rate.
  if (createSkillObjectIndex_ < static_cast<int32_t>(hitTimes_.size()) && elapsed >= hitTimes_[createSkillObjectIndex_])
    Attack(use, hitTimes_[createSkillObjectIndex_]);
}

void State_FieldCharAttack::Attack(const Use& use, double hitTime) {
  // Advances even if nothing is created, so the hit isn't tried again.
  const int32_t index = createSkillObjectIndex_++;
  if (skillObjects_.Names.empty()) return;
  FieldObject& owner = use.owner;
  SkillInstance& skill = use.skill;
  const auto movement = skill.MovementData();
  // A skill with a fixed move hits from where the owner should be at that time: a hit at 0.7 with
  // a delay of 0.2 uses the point at 0.5, and a hit before the move uses the start.
  const Vec2 from = movement ? FixedMovePoint(owner, *movement, std::max(0.0, hitTime - movement->MoveAfterDelay)) : skill.Position();
  const auto target = ChaseTarget(owner);
  const auto sui = Ref<SkillUseInfo>::New();
  sui->StartPos = from + Offset(skillObjects_, index, skillObjDirVec_);
  // The object's flight angle is relative to the owner's present direction: 30 with the owner at
  // 90 gives 120.
  sui->StartDir = skillObjects_.Dirs.empty()
                      ? skillObjDirVec_
                      : Util::MATH::AngleToVec(AtOrLast(skillObjects_.Dirs, index) + Util::MATH::VecToAngleInt(owner.LookDirection()));
  // The owner turns after StartDir is set, so this affects only later objects.
  if (target && skill.ActiveType() == CasterState::Channeling) owner.LookDirection(target->Position() - owner.Position());

  if (target) sui->MainTargetHandle = target->Handle();
  sui->CreateIndex = index;
  if (GameCommon::IsAimedAtGround(skill.ActiveCondition())) {
    sui->GroundPos = skill.Position();
  } else if (target) {
    sui->GroundPos = target->Position();
  }
  sui->LevelOfCharge = use.caster.LevelOfCharge;
  sui->CasterState = use.caster.CasterState();
  const auto created = owner.CurrentMap()->AddFieldSkill(&owner, skill.GetUse(), AtOrLast(skillObjects_.Names, index), sui);
  // Remembered so that MoveFieldSkills can move the object and OnEnd can remove it.
  if (const auto fieldSkill = created ? created->FieldSkill() : nullptr) skill.AddReferencedFieldSkill(fieldSkill);
}

// Requests to use a skill, and walks.

void State_FieldCharAttack::UseSkill(const Use& use) {
  auto battle = use.owner.Battle();
  use.skill.Set("Owner", use.owner.Handle());
  SkillUseMessage message;
  message.SkillId = use.skill.ClassId();
  message.LevelOfCharge = use.caster.LevelOfCharge;
  // Without a battle component the target is 0. The objects that belong to the owner are told to
  // use the same skill on the same target.
  message.TargetHandle = battle ? battle->ChaseTargetHandle : 0;
  use.skill.UseSkillMessage(&message);
  if (auto references = use.owner.ReferenceFieldObjects())
    references->UseSkill(message.SkillId, message.TargetHandle, message.LevelOfCharge);
}

void State_FieldCharAttack::CancelSkill(const Use& use) {
  // If the cancellation is refused, the use goes on unchanged.
  if (!use.skills.RequestCurrentSkillCancellation()) return;
  use.caster.ResetCasterState();
  use.owner.SetStateTrigger(IDLE);
  // Keeps Hit from creating anything more before IDLE begins.
  hitTimes_ = Seq<double>(empty);
}

void State_FieldCharAttack::Moving(const Use& use) {
  FieldObject& owner = use.owner;
  auto move = owner.Mobility();
  if (!move || !owner.Navigator()) return;
  // At the end of the walk. False if the target has got away meanwhile.
  const auto turnToTarget = [&] {
    const auto target = use.skill.ActiveCondition() == "target" ? ChaseTarget(owner) : nullptr;
    if (!target) return true;
    // Some escape is allowed: with a range of 10 and a radius of 1 the skill is cancelled beyond
    // 16.
    const double reach = use.skill.MaxTargetRange() * 1.5 + target->Radius();
    if (Util::MATH::GetDistance(owner.Position(), target->Position()) > reach) return CancelSkill(use), false;
    return Face(owner, target), true;
  };

  double holdFactor = 1.2;
  if (move->CurrentMovementType() == MovementRequestType::Dest) {
    const auto request = move->LastMoveDestRequest();
    WalkToDest(owner, *request, kDebugMsg);
    if (IsComplete(owner, *request)) {
      if (!turnToTarget()) return;
      // The walk is stopped before OnComplete, which may request the next one.
      move->OnStopMoveDest();
      if (request->OnComplete) request->OnComplete(*move);
      return;
    }
  } else if (move->CurrentMovementType() == MovementRequestType::Dir) {
    // A skill that looks at its target keeps the owner from turning into the walk.
    WalkAhead(owner, kDebugMsg, !use.skill.LookAt());
    if (move->MoveDirection() == Vec2::zero) {
      if (turnToTarget()) move->StopMove();
      return;
    }
    holdFactor = 1.25;
  } else {
    return;
  }

  const auto current = use.skills.CurrentSkillInstance();
  // A Walkshot gives way to a plain walk after its hold time: with a hold of 0.5, that is 0.6
  // seconds after the last animation towards a place and 0.625 in a direction.
  if (current && current->ActiveType() == CasterState::Walkshot &&
      use.skills.TimeTotal() > use.caster.LastAnimUsageTime + use.caster.DelayedAnimEvent.AttackHoldDuration * holdFactor)
    owner.SetStateTrigger(MOVE);
}

void State_FieldCharAttack::OnEnd(FieldObject& owner, const State& next) {
  if (skillHandle_ == 0) return;
  auto caster = owner.SkillCaster();
  // May be null if the skill has left the inventory meanwhile; the caster is still reset then. If
  // it isn't null, the caster exists too.
  const auto skill = Skill(owner);
  if (skill) {
    if (skill->CooldownActivateType() == GameCommon::ECooldownActivateType::End)
      caster->SkillCooldown(static_cast<SkillInstance*>(skill.get()));
    // A toggled skill's objects outlast the state.
    if (!skill->IsToggle()) skill->RemoveAllReferencedFieldSkill();
  }
  if (caster) caster->ResetCasterState();
  // A walk requested during the attack goes on into MOVE, except after a Walkshot, which is
  // stopped in any case.
  if (next != MOVE || (skill && skill->ActiveType() == CasterState::Walkshot)) owner.StopMove();
  if (skill) skill->OnEnd();
}

}  // namespace ZoneServerLib
