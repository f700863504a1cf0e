/*
 * Moves a skill's object over the map, times its hits and removes it at its end. Init must come
 * first: it keeps the owner, the skill's data and a copy of the use info, from which Begin sets up
 * the run once the parent's script is known. OnUpdate then moves the object, looks for a due hit
 * and despawns it when it is marked as removed or its owner is gone. A hit gathers candidates from
 * the area or the main target, and HitSome picks among them for the owner's battle component. The
 * script, if there is one, hears of arrival, collisions and the end.
 */
#include "zone/Combat/FocFieldSkill.h"

#include <algorithm>
#include <cmath>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collision.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/SkillData.h"
#include "rules/ServiceCommon/TableNames.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/Sector.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;

static const Sym kLifeTime{"LifeTime"}, kUpdateInterval{"UpdateInterval"}, kIsTargetExclusionOnHitTarget{"IsTargetExclusionOnHitTarget"},
    kMoveType{"MoveType"}, kSpeed{"Speed"}, kAreaMin{"AreaMin"}, kAreaMax{"AreaMax"}, kAreaOffset{"AreaOffset"}, kAreaAngle{"AreaAngle"},
    kAreaWidth{"AreaWidth"}, kEventName{"EventName"}, kEventType{"EventType"}, kHitCheckCondition{"HitCheckCondition"},
    kEffectiveRelation{"EffectiveRelation"}, kSelf{"Self"}, kAreaShape{"AreaShape"}, kXt{"Xt"}, kYt{"Yt"}, kXAmp{"XAmp"}, kYAmp{"YAmp"},
    kSplashCount{"SplashCount"};

FocFieldSkill::FocFieldSkill() {}
FocFieldSkill::~FocFieldSkill() = default;

int32_t FocFieldSkill::CreateIndex() const { return skillUseInfo_->CreateIndex; }
// The life time is kept in the parent's properties, but usesLifeTime_ is settled in BeginMove: a
// value set later doesn't switch an object between the two ways of ending in CheckHits.
void FocFieldSkill::LifeTime(double value) { Parent()->Set(kLifeTime, value); }
double FocFieldSkill::LifeTime() { return Parent()->GetOrDefault(kLifeTime); }
double FocFieldSkill::GetRemainTime() { return LifeTime() - elapsedTime_; }
Ptr<FieldObject> FocFieldSkill::Owner() { return FindOwner(); }
Ptr<FieldObject> FocFieldSkill::Self() { return Parent(); }
int32_t FocFieldSkill::SkillObjectEventClassId() { return skillObjectEventClassId_; }
int32_t FocFieldSkill::HitFieldObjectCount() { return hitFieldObjectCount_; }
// Only marks it. OnUpdate takes the object off the map, and ProcessHit does nothing more from now
// on.
void FocFieldSkill::Remove() { isRemoved_ = true; }

// The owner and the target.

FieldObject* FocFieldSkill::FindOwner() const {
  const auto owner = owner_.lock();
  const auto map = Parent()->CurrentMap();  // null until it enters its owner's
  // An owner on another map counts as gone, which makes OnUpdate despawn the object. The maps are
  // compared only once the object has one, so that the owner is already found during the setup.
  return owner && owner->Handle() != 0 && (!map || owner->CurrentMap() == map) ? owner.get() : nullptr;
}

Ptr<FieldObject> FocFieldSkill::FindTarget() const {
  const auto* owner = FindOwner();
  const auto map = owner && targetHandle_ != 0 ? owner->CurrentMap() : nullptr;
  return map ? map->GetFieldObject(targetHandle_) : nullptr;
}

Vec2 FocFieldSkill::StartPosition(FieldObject& owner) {
  const Vec2 start = skillUseInfo_->StartPos;
  const std::optional<Vec2>& ground = skillUseInfo_->GroundPos;
  const Str condition = skillInfo_->ActiveCondition();
  // Someone may stand just there, such as each new hero.
  if (start == Vec2::zero && owner.Position() != start)
    Logger::Log::Warn("ZoneServerLib", "{0}.{1} - StartPos was not set.", "FocFieldSkill", "GetSkillObjectStartPos");
  // An object that flies to the ground sets out from the owner, while one that appears shows up at
  // the aimed place itself. The others use the start position of the request, even if the warning
  // above was logged.
  if (moveType_ == MoveType::arrive && condition == "ground") return owner.Position();
  if (moveType_ == MoveType::appear && (condition == "ground" || condition == "target") && ground) return *ground;
  return start;
}

// The ground place goes before the target, and full range along the look direction is the last
// resort: from (10, 0) looking along X with a range of 50 it is (60, 0). Move asks anew in each
// frame of the flight, so a walking target is followed.
Vec2 FocFieldSkill::ArrivalPosition() {
  if (const std::optional<Vec2>& ground = skillUseInfo_->GroundPos) return *ground;
  if (const auto target = FindTarget()) return target->Position();
  return startPos_ + Parent()->LookDirection() * skillInfo_->MaxTargetRange();
}

// Initialisation.

void FocFieldSkill::Init(Ptr<FieldObject> owner, const SkillData& skill, const Ref<Contracts::SkillUseInfo>& sui) {
  auto* user = dynamic_cast<FieldObject*>(owner.get());
  owner_ = user ? user->weak_from_this() : std::weak_ptr<FieldObject>();
  skillInfo_ = skill;
  // A copy, as BeginMove clears the target in it and the caller's info mustn't change.
  skillUseInfo_ = Ref<Contracts::SkillUseInfo>::New(*sui);
}

void FocFieldSkill::OnChangedParentScript() {
  script_ = dynamic_cast<Scripting::IFieldSkillScript*>(Parent()->ScriptClass().get());
  if (script_) script_->FieldSkill(this);
  if (auto* owner = FindOwner()) Begin(*owner);
}

void FocFieldSkill::Begin(FieldObject& owner) {
  FieldObject& self = *Parent();
  excludesHitTargets_ = self.GetBoolOrDefault(kIsTargetExclusionOnHitTarget);
  hitExclusionList_ = skillUseInfo_->HitExclusionList;
  if (hitExclusionList_.IsNull()) hitExclusionList_ = Seq<int32_t>(empty);
  ownerHandle_ = owner.Handle();
  ownerFaction_ = owner.Faction();
  targetHandle_ = skillUseInfo_->MainTargetHandle.Value().value_or(0);
  // Has to be known before StartPosition, which chooses by it.
  moveType_ = self.GetEnumOrDefault(kMoveType, MoveType::none);
  startPos_ = StartPosition(owner);
  self.Position(startPos_);
  self.LookDirection(skillUseInfo_->StartDir);
  const Vec2 look = self.LookDirection();
  firedAngle_ = std::atan2(look.Y, look.X);
  // An installed skill has its life time scaled by the owner's factor: 10 with a factor of 1.5
  // becomes 15. BeginMove reads the result, so this comes first.
  if (skillInfo_->SkillSubCategory() == "InstallSkill") LifeTime(LifeTime() * owner.GetOrDefault("BoostInstallSkillDuration", 1));

  elapsedTime_ = arrivalTime_ = 0;
  hitIndex_ = 0;
  isRemoved_ = isReported_ = hasArrived_ = false;
  nextCollisionCheck_ = self.Get(kUpdateInterval);
  hitCheckCondition_ = self.GetEnumOrDefault(kHitCheckCondition, HitCheckCondition::immediate);
  ReadHitTimes();

  effectiveRelation_ = self.GetString(kEffectiveRelation);
  const auto relation = IES::IESTableManager::GetClass(TableNames::RelationGroup, effectiveRelation_);
  // An unknown relation leaves the object where it is: the area and the way aren't read.
  if (!relation) {
    Logger::Log::Error("FocFieldSkill", "Invalid Data - Skill:{0} Relation:{1}", self.ClassName(), effectiveRelation_);
    moveType_ = MoveType::none;
    return;
  }
  if (relation->GetBoolOrDefault(kSelf)) targetHandle_ = ownerHandle_;
  ReadArea();
  BeginMove();

  if (const int32_t splashCount = self.GetIntOrDefault(kSplashCount); splashCount > 0) {
    // The numbers are copied first, so that this object's splash count doesn't reach other holders
    // of the same Info.
    const auto numbers = Ref<SkillPropertyInfo>::New(*skillInfo_->Info);
    numbers->SplashCount = splashCount;
    skillInfo_->Info = numbers;
  }
  // A collision check doesn't use up hit times, so this entry stays and keeps CheckHits from
  // removing an object without a life time in its first frame.
  if (hitCheckCondition_ == HitCheckCondition::collision && hitTimes_.empty()) hitTimes_.push_back(0.1);
}

void FocFieldSkill::ReadHitTimes() {
  hitTimes_.clear();
  hitDelays_.clear();
  const auto events = IES::IESTableManager::GetByCategory(TableNames::SkillObjectEvent, Parent()->GetString(kEventName));
  skillObjectEventClassId_ = events.empty() ? 0 : events.front()->ClassId();
  for (const auto row : events) {
    if (row->GetStringOrDefault(kEventType) != "HitTime") continue;
    // CheckHits looks at the front only, so the rows must be in order of time: after a row at 0.5,
    // one at 0.2 would wait for it.
    hitTimes_.push_back(row->GetOrDefault("EventTime"));
    hitDelays_.push_back(row->GetOrDefault("TargetHitDelay"));
  }
}

void FocFieldSkill::ReadArea() {
  const FieldObject& self = *Parent();
  areaShape_ = self.GetEnumOrDefault(kAreaShape, AreaShape::none);
  areaMin_ = self.GetOrDefault(kAreaMin) + skillInfo_->AddAreaMin();
  areaMax_ = self.GetOrDefault(kAreaMax) + skillInfo_->AddAreaMax();
  offset_ = self.GetOrDefault(kAreaOffset) + skillInfo_->AddAreaOffset();
  angle_ = self.GetOrDefault(kAreaAngle);
  width_ = self.GetOrDefault(kAreaWidth);
}

// How long it is under way.
void FocFieldSkill::BeginMove() {
  const FieldObject& self = *Parent();
  speed_ = self.GetOrDefault(kSpeed);
  // A fired object flies at nobody in particular. The target is cleared in both places, as the
  // spawn packet and HitSome read it from the use info.
  if (moveType_ == MoveType::fire) {
    targetHandle_ = 0;
    skillUseInfo_->MainTargetHandle = std::nullopt;
    arrivalTime_ = LifeTime();
  } else if (moveType_ == MoveType::arrive) {
    // A distance of 60 at a speed of 30 takes 2. Without speed it arrives at once, which also
    // avoids the division, and the life time of 0 leaves the end to the hit times.
    arrivalTime_ = speed_ > 0 ? startPos_.DistanceTo(ArrivalPosition()) / speed_ : 0;
    LifeTime(arrivalTime_);
  } else if (moveType_ == MoveType::move) {
    xt_ = self.GetStringOrDefault(kXt);
    yt_ = self.GetStringOrDefault(kYt);
    xAmp_ = self.GetOrDefault(kXAmp);
    yAmp_ = self.GetOrDefault(kYAmp);
  }
  // Comes last because an arriving object has just had its life time replaced.
  usesLifeTime_ = LifeTime() > 0;
}

// The frame.

void FocFieldSkill::OnUpdate(double deltaTime) {
  elapsedTime_ += deltaTime;
  auto* owner = FindOwner();
  if (!owner || isRemoved_) return Despawn(owner);
  if (!std::exchange(isReported_, true)) BroadcastSpawn(*owner);
  Move(*owner, deltaTime);
  CheckHits();
  // The owner is looked up again because a hit may have removed it or sent it to another map.
  if (isRemoved_) Despawn(FindOwner());
}

void FocFieldSkill::Move(FieldObject& owner, double deltaTime) {
  FieldObject& self = *Parent();
  if (moveType_ == MoveType::fire) {
    self.Position(self.Position() + Vec2(1, 0).RotateAntiClockwise(firedAngle_) * (speed_ * deltaTime));
  } else if (moveType_ == MoveType::arrive) {
    if (elapsedTime_ < arrivalTime_) {
      // The last step is cut to the way that is left: at a speed of 30 a frame of 0.1 covers 3,
      // but only 2 if 2 are left.
      const Vec2 way = ArrivalPosition() - self.Position(), step = way.Normalize() * (speed_ * deltaTime);
      self.Position(self.Position() + (step.sqrMagnitude() < way.sqrMagnitude() ? step : way));
    } else if (!std::exchange(hasArrived_, true) && script_) {
      // Arrival goes by time, not by place, and the exchange lets it be reported once.
      script_->OnRecv_arrived();
    }
  } else if (moveType_ == MoveType::move) {
    if (const double lifeTime = LifeTime(); lifeTime > 0) {
      // The place is computed from the start, not from the last frame, so errors don't add up.
      // After 1 of 4, t is 0.25; the offset's X axis points along the fired angle.
      const double t = elapsedTime_ / lifeTime;
      const Vec2 offset(SkillObjectHelper::CalcDisp(t, xt_) * xAmp_, SkillObjectHelper::CalcDisp(t, yt_) * yAmp_);
      self.Position(startPos_ + offset.RotateAntiClockwise(firedAngle_));
    }
  } else if (moveType_ == MoveType::attach) {
    self.Position(owner.Position());
  }
}

void FocFieldSkill::CheckHits() {
  double hitTime = 0;  // the hit time that is checked now
  if (hitCheckCondition_ == HitCheckCondition::immediate || hitCheckCondition_ == HitCheckCondition::arrived) {
    const double start = hitCheckCondition_ == HitCheckCondition::arrived ? arrivalTime_ : 0;
    if (!hitTimes_.empty()) {
      hitTime = hitTimes_.front();
      // At most one hit time is handled per frame, so two that are due together take two frames.
      // With the condition arrived the clock starts on arrival: an arrival at 2 and a hit time of
      // 0.5 strike after 2.5.
      if (elapsedTime_ > hitTime + start) {
        hitTimes_.erase(hitTimes_.begin());
        ProcessHit();
      }
    }
  } else if (hitCheckCondition_ == HitCheckCondition::collision) {
    if (!isRemoved_ && elapsedTime_ > nextCollisionCheck_) {
      ProcessHit();
      // Moved on by one interval rather than set from the elapsed time, so checks missed in a long
      // frame are made up for, one per frame.
      nextCollisionCheck_ += Parent()->Get(kUpdateInterval);
      hitIndex_ = 0;
    }
  } else if (hitCheckCondition_ == HitCheckCondition::collecting) {
    hitCheckCondition_ = HitCheckCondition::none;
    ProcessHit();
  }
  // With a life time, a hit time still at the front puts off the end: a life time of 2 and a hit
  // at 0.5 last until 2.5. Without one, the object ends when its hit times are used up, after the
  // last hit has been processed.
  if (usesLifeTime_ ? elapsedTime_ >= hitTime + LifeTime() : hitTimes_.empty()) isRemoved_ = true;
}

void FocFieldSkill::BroadcastSpawn(FieldObject& owner) {
  Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED packet;
  packet.handle = Parent()->Handle();
  packet.ownerHandle = owner.Handle();
  packet.targetHandle = skillUseInfo_->MainTargetHandle.Value().value_or(0);
  packet.sx = static_cast<float>(startPos_.X);
  packet.sy = static_cast<float>(startPos_.Y);
  if (const std::optional<Vec2>& ground = skillUseInfo_->GroundPos) {
    packet.gx = static_cast<float>(ground->X);
    packet.gy = static_cast<float>(ground->Y);
  }
  packet.firedAngle = static_cast<float>(firedAngle_);
  packet.classId = Parent()->ClassId();
  packet.SkillDataClassId = skillInfo_->ClassId();
  packet.timestamp = GetEngine()->Timestamp();
  packet.remainLifeTime = GetRemainTime();
  Parent()->BroadcastPacket_InRange(packet);
}

void FocFieldSkill::Despawn(Ptr<FieldObject> owner) {
  FieldObject& self = *Parent();
  // Reports the end of collisions while the object is still on the map, since OnCollisionLeave is
  // called with objects found there. The packet too goes out before the removal.
  UpdateCollided({});
  Packet::Message::PKS_ZC_SKILLOBJECT_DESPAWNED packet;
  packet.handle = self.Handle();
  self.BroadcastPacket_InRange(packet);
  if (const auto map = self.CurrentMap()) {
    map->RemoveFieldObject(self, true);
  } else {
    Logger::Log::Error("Skill", "{0} {1} despawned, but its current map is null.", self.Handle(), self.ClassName());
  }
  if (const auto skill = owner && skillInfo_ ? owner->FindSkill(skillInfo_->ClassId()) : nullptr)
    skill->RemoveReferencedFieldSkill(self.Handle());
  if (script_) script_->OnRecv_despawned();
}

// Hits.

void FocFieldSkill::ProcessHit() {
  auto* owner = FindOwner();
  if (isRemoved_ || !owner) return;
  std::vector<FieldObject*> candidates;
  if (areaShape_ != AreaShape::none) {
    candidates = FindInArea(*owner);
    const Seq<int32_t>& spared = skillUseInfo_->HitExclusionList;
    std::erase_if(candidates, [&](FieldObject* fo) { return spared.Contains(fo->Handle()); });
  } else if (const auto target = FindTarget()) {
    if (!owner->IsEffectiveByRelation(target, effectiveRelation_) || ContainsHitTargetExclusionList(target->Handle())) return;
    const Str condition = skillInfo_->ActiveCondition();
    // Reach counts from the start position, with half as much again as the skill's range allowed.
    // The condition lookdir has no limit, and others such as ground don't hit this way.
    const double distance = target->Position().DistanceTo(startPos_) - target->Radius();
    const bool isInReach =
        condition == "lookdir" || (condition == "target" && distance < skillInfo_->MaxTargetRange() * 1.5 + target->Radius());
    if (target->IsAlive() && isInReach) candidates.push_back(target.get());
  }
  // Also called without candidates, as that is how those who have left are noticed.
  if (hitCheckCondition_ == HitCheckCondition::collision) UpdateCollided(candidates);
  if (!candidates.empty()) HitSome(*owner, std::move(candidates));
  ++hitIndex_;
}

void FocFieldSkill::HitSome(FieldObject& owner, std::vector<FieldObject*> candidates) {
  double delay = 0;
  if (!hitDelays_.empty()) {
    delay = hitDelays_.front();
    hitDelays_.erase(hitDelays_.begin());
  }
  hitFieldObjectCount_ = static_cast<int32_t>(candidates.size());
  auto caster = owner.SkillCaster();
  // The cast turns a negative index into a huge one, so one comparison rules out both ends.
  if (caster && static_cast<size_t>(CreateIndex()) < caster->DelayedAnimEvent.HitDelayArray.size()) {
    caster->ApplyHitDelay(skillInfo_->ClassId(), CreateIndex());
    Packet::Message::PKS_ZC_FIELDOBJECT_ATTACK_HIT packet;
    packet.handle = owner.Handle();
    packet.createIndex = CreateIndex();
    packet.CasterState = static_cast<int32_t>(skillUseInfo_->CasterState.Value());
    owner.BroadcastPacket_InRange(packet);
  }

  const auto splashCount = static_cast<size_t>(std::max(skillInfo_->SplashCount(), 0));
  const int32_t mainTarget = skillInfo_->ActiveCondition() == "ground" ? 0 : skillUseInfo_->MainTargetHandle.Value().value_or(0);
  // A splash count of 0 hits everyone. With 3 and five candidates, the main target, if among them,
  // comes first and chance picks the others; whoever is chosen is taken off the list, so nobody is
  // picked twice.
  for (size_t count = splashCount == 0 ? candidates.size() : std::min(splashCount, candidates.size()); count > 0; --count) {
    auto chosen =
        std::find_if(candidates.begin(), candidates.end(), [&](FieldObject* fo) { return mainTarget != 0 && fo->Handle() == mainTarget; });
    if (chosen == candidates.end()) chosen = candidates.begin() + Util::RAND::RangeInt(0, static_cast<int32_t>(candidates.size()));
    FieldObject& target = **chosen;
    candidates.erase(chosen);
    AddHitTargetExclusionList(target.Handle());
    if (auto battle = owner.Battle()) battle->SendScriptCustomMessage(target, *this, hitIndex_, delay);
  }
}

bool FocFieldSkill::CreateCustomMessage(Ptr<FieldObject> targetObj, Ref<MessageBase>& msg) {
  return script_ && script_->CreateCustomMessage(targetObj, msg);
}

// Collisions.

Seq<Ptr<FieldObject>> FocFieldSkill::GetCollidedFieldChar() {
  Seq<Ptr<FieldObject>> list{empty};
  if (auto* owner = FindOwner())
    for (FieldObject* fo : FindInArea(*owner)) list.Add(fo);
  return list;
}

std::vector<FieldObject*> FocFieldSkill::FindInArea(FieldObject& owner) const {
  static const Sym avoidable{"IsAbleToAvoidWithJump"}, hitTargetLimit{"HitTargetLimit"};
  std::vector<FieldObject*> found;
  const auto sector = Parent()->Sector();
  if (areaShape_ == AreaShape::none || !sector) return found;
  const bool isAvoidable = Parent()->GetBoolOrDefault(avoidable);
  const auto search = [&](const ZoneServerLib::Sector& place) {
    for (FieldObject* fo : place.Objects()) {
      if (IsInArea(*fo) && fo->Battle() && fo->IsAlive() && !(isAvoidable && fo->IsInJump()) &&
          !ContainsHitTargetExclusionList(fo->Handle()) && owner.IsEffectiveByRelation(fo, effectiveRelation_))
        found.push_back(fo);
    }
  };
  // The sector is searched by itself after its neighbours, so Around() must not contain it, or its
  // objects would be found twice.
  for (const auto* around : sector->Around()) search(*around);
  search(*sector);

  const auto limit = static_cast<size_t>(std::max(Parent()->GetIntOrDefault(hitTargetLimit), 0));
  // 0 or less means no limit. Otherwise those nearest to the start position are kept, not those
  // nearest to where the object is now: 8 found with a limit of 3 keep 3, and equals stay in the
  // order of the search.
  if (limit != 0 && limit < found.size()) {
    std::stable_sort(found.begin(), found.end(), [&](FieldObject* a, FieldObject* b) {
      return a->Position().SqrDistanceTo(startPos_) < b->Position().SqrDistanceTo(startPos_);
    });
    found.resize(limit);
  }
  return found;
}

bool FocFieldSkill::IsInArea(FieldObject& fo) const {
  const Vec2 source = Parent()->Position() + Parent()->LookDirection() * offset_;
  switch (areaShape_) {
    case AreaShape::circle:
      return Util::Collision::IsInCircle(source, areaMin_, areaMax_, fo.Position(), fo.Radius());
    case AreaShape::rectangle:
      // The rectangle keeps the angle of the start, while the fan goes by the present look
      // direction.
      return Util::Collision::IsInSquare(source, fo.Position(), fo.Radius(), areaMin_, areaMax_, width_, firedAngle_);
    case AreaShape::fan:
      return Util::Collision::IsInFan(source, Parent()->LookDirection(), fo.Position(), fo.Radius(), areaMin_, areaMax_, angle_);
    default:
      return true;
  }
}

bool FocFieldSkill::ContainsHitTargetExclusionList(int32_t handle) const {
  return excludesHitTargets_ && hitExclusionList_.Contains(handle);
}
bool FocFieldSkill::AddHitTargetExclusionList(int32_t handle) {
  if (!excludesHitTargets_ || hitExclusionList_.Contains(handle)) return false;
  hitExclusionList_.Add(handle);
  return true;
}
Seq<int32_t> FocFieldSkill::GetHitTargetExclusionList() { return hitExclusionList_; }

void FocFieldSkill::UpdateCollided(const std::vector<FieldObject*>& targets) {
  if (collidedHandles_.empty() && targets.empty()) return;
  const auto isTarget = [&](int32_t handle) {
    return std::any_of(targets.begin(), targets.end(), [&](FieldObject* fo) { return fo->Handle() == handle; });
  };
  // With 1 and 2 inside before and targets 2 and 3, 1 leaves, 2 stays and 3 enters. Handles are
  // kept rather than pointers, since an object may be gone by the next check.
  const auto before = collidedHandles_;
  std::erase_if(collidedHandles_, [&](int32_t handle) { return !isTarget(handle); });
  // Has to be read before the newcomers are added below.
  const bool someStay = !collidedHandles_.empty();
  Seq<Ptr<FieldObject>> staying{empty};
  std::vector<FieldObject*> entering;
  for (FieldObject* fo : targets) {
    if (std::find(before.begin(), before.end(), fo->Handle()) != before.end()) {
      staying.Add(fo);
    } else {
      collidedHandles_.push_back(fo->Handle());
      entering.push_back(fo);
    }
  }
  if (!script_) return;
  const auto map = Parent()->CurrentMap();
  // No leave call is made for someone who has left the map, nor once the owner is gone.
  for (const int32_t handle : before)
    if (const auto fo = map && FindOwner() && !isTarget(handle) ? map->GetFieldObject(handle) : nullptr) script_->OnCollisionLeave(fo);
  for (FieldObject* fo : entering) script_->OnCollisionEnter(fo);
  if (someStay) script_->OnCollisionStay(staying);
}

}  // namespace ZoneServerLib::Components::Basic
