// FieldObject: relations, targets and ranges. Fellows and summons have
// the relations of their owners.
#include <limits>
#include <vector>

#include "base/Errors.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Combat/FindOnMap.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocPartner.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Items/FocFellow.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

using namespace GameCommon;
using Logger::Log::Warn;

static const Sym kOwnerHandle{"OwnerHandle"}, kFellow{"Fellow"}, kSummon{"Summon"};

// Relations.

int32_t FieldObject::GetOwnerHandle() {
  // Objects of other factions are their own owners. A fellow without its component gives 0, which
  // GetRelation takes as no owner.
  const Sym faction = FactionName();
  int32_t owner = Handle();
  if (faction == kSummon) {
    owner = GetIntOrDefault(kOwnerHandle);
  } else if (faction == kFellow) {
    auto fellow = Fellow();
    owner = fellow ? fellow->OwnerHandle() : 0;
  }
  if (owner == 0) Warn("GetRelation", "{0} - Invalid OwnerHandle", ClassName());
  return owner;
}

Sym FieldObject::GetOwnerFaction() {
  const Sym faction = FactionName();
  FieldObject* fellow = this;
  if (faction == kSummon) {
    const Sym owners = IES::Key(GetStringOrDefault("OwnerFaction")).Name();
    // An owner that is no fellow gives its faction directly. For the summon of a fellow the search
    // goes two steps: from the summon to the fellow on the map, then from the fellow to its owner.
    if (owners != kFellow) return owners;
    fellow = FindOnMap(*this, GetIntOrDefault(kOwnerHandle)).get();
  } else if (faction != kFellow) {
    return faction;
  }
  auto comp = fellow ? fellow->Fellow() : nullptr;
  if (const auto owner = comp ? FindOnMap(*this, comp->OwnerHandle()) : nullptr) return owner->FactionName();
  Warn("GetOwnerFaction", "{0}[{1}] - Cannot Find Owner FieldObject", ClassName(), faction);
  return kFellow;
}

Relation FieldObject::GetRelation(Ptr<FieldObject> target) {
  // Neutral without a map, where owners cannot be looked up. Otherwise target must not be null.
  if (!CurrentMap()) {
    Logger::Log::Debug("GetRelation", "스킬 오브젝트는 맵에 존재하지만, 주인이 없어짐: {0}", ClassName());
    return Relation::Neutral;
  }
  return GetRelation(GetOwnerHandle(), GetOwnerFaction(), *target);
}

Relation FieldObject::GetRelation(int32_t owner, Sym mine, FieldObject& other) {
  // An owner of 0 skips these tests; otherwise an object whose OwnerHandle defaults to 0 would
  // count as a summon of this one.
  if (owner != 0) {
    // Ownership decides before faction. With owner 7, the object with handle 7 is Self, one whose
    // partner id is 7 is Fellow and one whose OwnerHandle is 7 is Summon; so a summon without a
    // partner that is asked about itself gets Summon, not Self.
    if (owner == other.Handle()) return Relation::Self;
    if (auto partner = other.Partner(); partner && partner->PartnerID() == owner) return Relation::Fellow;
    if (other.GetIntOrDefault(kOwnerHandle) == owner) return Relation::Summon;
  }
  const Sym theirs = other.GetOwnerFaction();
  if (FactionTable::IsHostile(mine, theirs)) return Relation::Enemy;
  if (!FactionTable::IsFriendly(mine, theirs)) return Relation::Neutral;
  const Sym faction = other.FactionName();
  return faction == kSummon ? Relation::FriendSummon : faction == kFellow ? Relation::FriendFellow : Relation::Friend;
}

// The relations of a row of RelationGroup, as bits; none, and a log line, if there is no such row.
static uint32_t RelationsOf(std::string_view group) {
  // Built once, in the order of the enum's members; bit i of the result belongs to columns[i].
  static const std::vector<Sym> columns = [] {
    std::vector<Sym> names;
    for (const auto& member : EnumInfoOf<Relation>().Members()) names.emplace_back(member.Name);
    return names;
  }();
  const auto row = IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::RelationGroup, group);
  if (!row) Logger::Log::Error("IsEffectiveByRelation", "Invalid Data - Relation:{0}", group);
  uint32_t relations = 0;
  // A row that is true in the first and third columns gives 1 | 4 = 5. Without a row the loop is
  // skipped, and the 0 fits no relation.
  for (size_t i = 0; row && i < columns.size(); ++i) relations |= row->GetBoolOrDefault(columns[i]) << i;
  return relations;
}
// Uses the enum value as the bit number, so Relation values must equal the members' positions and
// stay below 32.
static bool Holds(uint32_t relations, Relation relation) { return relations >> static_cast<uint32_t>(relation) & 1; }

bool FieldObject::IsEffectiveByRelation(Ptr<FieldObject> target, std::string_view relation) {
  // Resources match by tag alone, without a look at RelationGroup; in other cases the target must
  // be a field character.
  if (target->HasTag(EFOTag::Resource) && relation == "Resource") return true;
  return target->HasTag(EFOTag::FieldChar) && Holds(RelationsOf(relation), GetRelation(target));
}

bool FieldObject::ComparePartnerID(Ptr<FieldObject> fo) {
  const auto own = Partner(), other = fo->Partner();
  return own && other && own->Compare(other->PartnerID());
}

// Searches.

Seq<Ptr<FieldObject>> FieldObject::EnumerateFieldCharByRelation(Vec2 position, double range, std::string_view relation,
                                                                const Func<bool(FieldObject&)>& predicate) {
  Seq<Ptr<FieldObject>> found{empty};
  if (!CurrentMap()) return found;
  const auto near = CurrentMap()->EnumerateFC(position, range);
  if (near.empty()) return found;
  // Values that are the same for all targets.
  const uint32_t relations = RelationsOf(relation);
  const int32_t owner = GetOwnerHandle();
  const Sym faction = GetOwnerFaction();
  for (const auto fc : near) {
    auto& other = *fc;
    // The predicate runs last and sees only objects that have the relation and can be targeted; a
    // null one accepts them all.
    if (Holds(relations, GetRelation(owner, faction, other)) && other.IsAbleToTargeting() && (!predicate || predicate(*fc))) found.Add(fc);
  }
  return found;
}
Seq<Ptr<FieldObject>> FieldObject::EnumerateFieldCharByRelation(double range, std::string_view relation,
                                                                const Func<bool(FieldObject&)>& predicate) {
  return EnumerateFieldCharByRelation(Position(), range, relation, predicate);
}
int32_t FieldObject::EnumerateFieldCharByRelationCount(double range, std::string_view relation, const Func<bool(FieldObject&)>& predicate) {
  return static_cast<int32_t>(EnumerateFieldCharByRelation(range, relation, predicate).size());
}

Ptr<FieldObject> FieldObject::FindNearestAliveFieldCharByRelation(double range, std::string_view relation, bool notInCombatOnly) {
  Ptr<FieldObject> nearest;
  double best = std::numeric_limits<double>::max();
  for (const auto fc : EnumerateFieldCharByRelation(range, relation)) {
    // Squared distances order the same way as real ones. The strict comparison below keeps the
    // first of two equally near objects.
    const double distance = Position().SqrDistanceTo(fc->Position());
    if (distance < best && !(notInCombatOnly && fc->IsInCombat())) best = distance, nearest = fc;
  }
  return nearest;
}

// The target.

int32_t FieldObject::ChaseTargetHandle() {
  auto battle = Battle();
  return battle ? battle->ChaseTargetHandle : 0;
}
Ptr<FieldObject> FieldObject::ChaseTarget() {
  auto battle = Battle();
  return battle ? battle->ChaseTarget() : nullptr;
}
void FieldObject::ChaseTarget(Ptr<FieldObject> value) {
  auto battle = Battle();
  // Null counts as handle 0, so clearing a target that is not there returns early, and so does
  // setting the same one again.
  if (!battle || battle->ChaseTargetHandle == (value ? value->Handle() : 0)) return;
  Set("Peaceful", value != nullptr);
  battle->ChaseTarget(value);
}
void FieldObject::SetTarget(Ptr<FieldObject> target, double range) {
  if (auto battle = Battle()) battle->SetTarget(target, range);
}
void FieldObject::SetTarget(int32_t targetHandle, double range) { SetTarget(FindOnMap(*this, targetHandle), range); }
void FieldObject::SetTarget(int32_t targetHandle) {
  if (auto battle = Battle()) battle->SetTarget(FindOnMap(*this, targetHandle));
}
void FieldObject::ClearTarget() {
  // Goes straight to the battle component, so the Set of Peaceful in ChaseTarget above is not run.
  if (auto battle = Battle(); battle && battle->ChaseTarget()) battle->ChaseTarget(nullptr);
}
int32_t FieldObject::ChosenSkillClassId() {
  auto battle = Battle();
  return battle ? battle->ChosenSkillId : 0;
}
void FieldObject::ChosenSkillClassId(int32_t value) {
  if (auto battle = Battle()) battle->ChosenSkillId = value;
}
Ptr<SkillInstance> FieldObject::CurrentSkillInstance() {
  auto skills = SkillInventory();
  return skills ? skills->CurrentSkillInstance() : nullptr;
}
Ptr<SkillInstance> FieldObject::FindSkill(std::string_view name) {
  auto skills = SkillInventory();
  return skills ? skills->FindSkillByClassName(name) : nullptr;
}
Ptr<SkillInstance> FieldObject::FindSkill(int32_t classId) {
  auto skills = SkillInventory();
  return skills ? skills->FindSkillByClassID(classId) : nullptr;
}
void FieldObject::ForcedUseSkill(std::string_view name) {
  if (auto skills = SkillInventory()) skills->ForcedUseSkill(name);
}
void FieldObject::AddAggro(int32_t targetHandle, double value) {
  if (auto aggro = AggroTable()) aggro->AddAggro(targetHandle, value);
}
Ptr<FieldObject> FieldObject::GetHighestAggroTarget() {
  auto aggro = AggroTable();
  return aggro ? aggro->GetHighestAggroTarget() : nullptr;
}
Seq<Ptr<FieldObject>> FieldObject::GetWhoAreTargetingMe() {
  auto aggro = AggroTable();
  // Null rather than an empty list without an aggro component, so callers have to allow for it.
  return aggro ? aggro->GetWhoAreTargetingMe() : nullptr;
}

// Ranges.

bool FieldObject::IsInRange(Vec2 pos, double range) { return Position().SqrDistanceTo(pos) <= range * range; }
bool FieldObject::IsTargetInMaxTargetRangeOfGivenSkill(Ptr<SkillInstance> skillInst, Ptr<FieldObject> target) {
  // The target's radius extends the range: 5 with a radius of 1 reaches a target whose centre is 6
  // away.
  return skillInst && target && IsInRange(target->Position(), skillInst->MaxTargetRange() + target->Radius());
}
bool FieldObject::IsTargetCloserThanMinTargetRange(Ptr<SkillInstance> skill, Ptr<FieldObject> target) {
  return skill && target && IsInRange(target->Position(), skill->GetOrDefault("MinTargetRange") + target->Radius());
}
double FieldObject::GetDistanceToTarget() {
  const auto target = ChaseTarget();
  if (!target) throw InvalidOperationError("Target is null. Cannot get distance to target");
  return Position().DistanceTo(target->Position());
}

// False for a target that comes straight towards the object: a skill hits it where it is now.
bool FieldObject::NeedToCalcNextTargetPos(Ptr<FieldObject> target) {
  auto navigator = Navigator();
  if (!navigator || !navigator->PathAgent() || !target) return false;
  // The product of two vectors is their dot product, positive for a target in front. With this
  // object looking along (1, 0) and the target along (-1, 0), the second product is -1, below
  // -0.9, so the result is false.
  const bool isAhead = (target->Position() - Position()) * LookDirection() > 0;
  return !(isAhead && LookDirection() * target->LookDirection() < -0.9f);
}
static Vec2 AgentVelocity(FieldObject& fc) {
  const auto navigator = fc.Navigator();
  return navigator ? navigator->AgentVel() : Vec2();
}
Vec2 FieldObject::CalcNextTargetPos(Ptr<FieldObject> target) {
  const double speeds = target->MoveSpeed() + MoveSpeed();
  // A target that stands still is expected where it is, and a speed sum of 0 would divide by zero
  // below.
  if (!(AgentVelocity(*target).sqrMagnitude() > 0) || !(speeds > 0)) return target->Position();
  // Treats the two as closing in at their joint speed: 10 apart, with a target speed of 3 and an
  // own speed of 2, they take 2 seconds, and the target is placed 6 further along its look
  // direction.
  const double time = Position().DistanceTo(target->Position()) / speeds;
  return target->Position() + target->LookDirection() * (target->MoveSpeed() * time);
}
Vec2 FieldObject::CalcSkillPosWithHitTime(Ptr<FieldObject> target, Vec2 nextTargetPos, int32_t skillClassId) {
  constexpr double kHitTime = 0.2;
  // The shift points away from nextTargetPos: from (0, 0) with nextTargetPos (10, 0) and a target
  // moving at 5, the result is (-1, 0).
  return Position() + (Position() - nextTargetPos).Normalize() * (AgentVelocity(*target).magnitude() * kHitTime);
}

void FieldObject::GetSlots(Seq<Vec2>& outBuffer, double desiredDistance) {
  std::vector<Vec2> places;
  Util::MATH::PopulateArcEdgePoints(places, desiredDistance, 0, 360, 30);
  // Keeps the points that can be walked on and appends them, so what outBuffer already holds
  // stays. The object must be on a map.
  for (const Vec2 place : places)
    if (CurrentMap()->IsWalkableAt(Position() + place)) outBuffer.Add(Position() + place);
}

// Attacks.

void FieldObject::LookTarget(int32_t targetHandle) {
  if (const auto target = FindOnMap(*this, targetHandle); target && target->IsAlive()) LookDirection(target->Position() - Position());
}

bool FieldObject::TryAttackTarget(int32_t targetHandle) {
  auto skills = SkillInventory();
  const auto skill = skills ? skills->GetNextSkill(0) : nullptr;
  return skill && TryUseSkillOnTarget(targetHandle, skill->ClassId());
}

bool FieldObject::TryUseSkillOnTarget(int32_t targetHandle, int32_t cidSkill) {
  const auto action = CurrentAction();
  if (!IsAbleToToAttack() || IsCurrentAttackHolding() || action == ACTIONFSMSTATE::KNOCKBACK || action == ACTIONFSMSTATE::FLINCH)
    return false;
  auto skills = SkillInventory();
  const auto target = FindOnMap(*this, targetHandle);
  if (!skills || !skills->FindSkillByClassID(cidSkill) || !target) return false;
  // The conditions above are tested before the turn, so an attempt they refuse leaves the look
  // direction as it was; once turned, the object is not turned back if the skill then fails.
  LookDirection((target->Position() - Position()).Normalize());
  return skills->UseSkillByClassID(cidSkill) == UseSkillResult::Success;
}

bool FieldObject::TryUseSkill(int32_t cidSkill) {
  auto skills = SkillInventory();
  // Needs no target and does not turn; holding, knockback and flinch are not tested here as they
  // are in TryUseSkillOnTarget.
  return skills && IsAbleToToAttack() && skills->UseSkillByClassID(cidSkill) == UseSkillResult::Success;
}

bool FieldObject::TryUseItem(std::string_view className) {
  auto inventory = Items();
  const auto items = inventory ? Items() : nullptr;
  if (!items) return false;
  // The first item of that name decides: if its use is refused, no other is tried. Returning at
  // once also means that the list is not walked on after UseItem may have changed it.
  for (const auto item : items->EnumerateItems())
    if (item->ClassName() == className) return inventory->UseItem(item->Handle()) == ItemUseResponse::SUCCESS;
  return false;
}

}  // namespace ZoneServerLib
