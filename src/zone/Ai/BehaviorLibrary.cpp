/*
 * Gives the NPC tasks their shared helpers: lookups on the map, cool times, hit checks, speed, the
 * reserved skill, and the search for targets and minions. What must last between calls goes into
 * the NPC's properties under a key, so one call writes what a later one reads, such as the time of
 * a cool time's start or the name of the reserved skill. Lookups by handle go through the NPC's
 * current map, so they find nothing while it is on none.
 */
#include "zone/Ai/BehaviorLibrary.h"

#include <cmath>

#include "behavior/BehaviorTree/TableTasks.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/MATH.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

using namespace ServiceCommon::IESNames;
using ZoneServerLib::Contracts::EFOTag;

// Constant initialization has the library ready before any dynamic initializer runs, so the
// registrations made by NPC_TASK can use it whatever the order in which the source files are
// initialized.
constinit BehaviorTree::TaskLibrary Library{"BehaviorLibrary", &BehaviorTree::TableTasks};

static const Sym kGenPos3dX{"GenPos3dX"}, kGenPos3dY{"GenPos3dY"}, kGenPos3dZ{"GenPos3dZ"}, kGenPosPolyId{"GenPosPolyId"},
    kOverrideMoveSpeed{"OverrideMoveSpeed"}, kReservedSkill{"ReservedSkill"};

Ptr<FieldObject> FindObject(FieldObject& npc, int32_t handle) {
  const auto map = npc.CurrentMap();
  return map ? map->GetFieldObject(handle) : nullptr;
}
Ptr<FieldObject> FindChar(FieldObject& npc, int32_t handle) {
  const auto fo = FindObject(npc, handle);
  return fo && fo->HasTag(EFOTag::FieldChar) ? fo : nullptr;
}

NavigationPoint GenPos(FieldObject& npc) {
  return {{npc.Get(kGenPos3dX), npc.Get(kGenPos3dY), npc.Get(kGenPos3dZ)}, npc.GetInt(kGenPosPolyId)};
}

void LookAt(FieldObject& npc, double angle) { npc.LookDirection(Vec2::right.RotateAngle(angle)); }
void SetLookDirectionToTarget(FieldObject& npc, FieldObject& target) { npc.LookDirection(target.Position() - npc.Position()); }

// Times.

static bool IsWithin(FieldObject& npc, Sym key, double seconds) {
  // The key is tested before it is read, so an NPC that has stored no time counts as outside the
  // span. The end belongs to the span: a stored 100 with 5 seconds holds through 105.
  return npc.ContainsKey(key) && npc.Time_Total() <= npc.Get(key) + seconds;
}
bool IsInCoolTime(FieldObject& npc, Sym key, double cooltime_sec) {
  if (IsWithin(npc, key, cooltime_sec)) return true;
  // Only a false answer renews the time, so asking again during the cool time doesn't prolong it.
  npc.Set(key, npc.Time_Total());
  return false;
}
bool IsInCoolTimeWithResuming(FieldObject& npc, Sym key, double cooltime_sec, bool resuming) {
  if (resuming && IsWithin(npc, key, cooltime_sec)) return true;
  npc.Set(key, npc.Time_Total());
  return false;
}

bool HitCheck(FieldObject& npc, double coolTime, Sym lastHitCheck, bool resuming) {
  const double now = npc.Time_Total();
  // Puts the limit of the next line at the present moment: with a time of 50 and a cool time of 3
  // it stores 47, and 47 + 3 is 50. Hits up to now don't count, later ones do.
  if (!resuming && !npc.ContainsKey(lastHitCheck)) npc.Set(lastHitCheck, now - coolTime);
  if (npc.Battle()->RecentHitTimestamp() <= npc.GetOrDefault(lastHitCheck) + coolTime) return false;
  npc.Set(lastHitCheck, now);
  return true;
}
bool SilenceSkillHitCheck(FieldObject& npc, double lastCheckedTime) {
  // A stun that is on the NPC counts whatever time was passed in; only the hits are compared with
  // it.
  if (npc.HasBuff("Stun")) return true;
  for (const auto& hit : npc.Battle()->RecentHitEnum())
    if (hit.timeStamp > lastCheckedTime && hit.hasKB) return true;
  return false;
}

// Speed.

void SetMoveSpeedTo(FieldObject& npc, double moveSpeed) {
  // Stored before the recalculation, which would otherwise still work with the old value.
  npc.Set(kOverrideMoveSpeed, moveSpeed);
  npc.IES()->RecalcCP(PropNames::MoveSpeed);
}
void SetMoveSpeedByTarget(FieldObject& npc, int32_t handle) {
  const auto target = FindObject(npc, handle);
  // Equal speeds store the override too, which then holds until the next SetMoveSpeedTo.
  if (target && npc.MoveSpeed() <= target->MoveSpeed()) SetMoveSpeedTo(npc, target->MoveSpeed());
}

// Skills and targets.

bool IsThereReservedSkillExist(FieldObject& npc) { return !npc.GetStringOrDefault(kReservedSkill).empty(); }
void ReserveSkill(FieldObject& npc, std::string_view skillName) { npc.Set(kReservedSkill, skillName); }
Ptr<SkillInstance> TryGetReservedSkill(FieldObject& npc) {
  const Str name = npc.GetStringOrDefault(kReservedSkill);
  return name.empty() ? nullptr : npc.FindSkill(name);
}

// Whether the character, or the owner of a fellow, is watching a movie.
static bool IsWatchingMovie(FieldObject& npc, FieldObject& fc) {
  if (fc.IsWatchingMovie()) return true;
  const auto fellow = fc.Fellow();
  const auto owner = fellow ? FindChar(npc, fellow->OwnerHandle()) : nullptr;
  return owner && owner->IsWatchingMovie();
}

bool TryGetTargetAndSetAggro(FieldObject& npc, Ptr<FieldObject>& target) {
  target = npc.GetHighestAggroTarget();
  // A target that is already hated gives false, so callers have to look at `target`, not at the
  // result, to learn whether there is one.
  if (target) return false;
  const double range = npc.GetOrDefault("SearchRange"), angle = npc.GetOrDefault("SearchAngle");
  // Without a positive angle there is no field of view: the nearest living enemy in range is taken
  // from any direction.
  if (!(angle > 0)) {
    target = npc.FindNearestAliveFieldCharByRelation(range, "Enemy");
    return target != nullptr;
  }
  for (const auto enemy : npc.EnumerateFieldCharByRelation(range, "Enemy")) {
    if (IsWatchingMovie(npc, *enemy)) continue;
    // The deviation to one side is doubled to compare it with the whole opening: with a
    // SearchAngle of 90, an enemy 40 degrees off is seen (80) and one 50 degrees off isn't (100).
    if (std::abs(Util::MATH::AngleWithTwoDirection(npc.LookDirection(), enemy->Position() - npc.Position())) * 2 > angle) continue;
    target = enemy;
    npc.AddAggro(enemy->Handle(), 100);
    return true;
  }
  return false;
}

// Others on the map.

static bool HasPartOfHP(FieldObject& fo, Util::Range<double> part) {
  // The range holds fractions of the maximum, not percentages, and includes both ends: 0.2 to 0.5
  // of 1000 takes 200 through 500 HP.
  return fo.HP() >= part.min * fo.MaxHP() && fo.HP() <= part.max * fo.MaxHP();
}

Seq<Ptr<FieldObject>> GetMinions(FieldObject& npc) {
  return npc.CurrentMap()->GetFieldObjects(
      [&](FieldObject& fo) { return fo.HasTag("Minion") && fo.IsAlive() && fo.GetIntOrDefault("OwnerHandle") == npc.Handle(); });
}
int32_t GetMinionCountByCondition(FieldObject& npc, double disRange, Util::Range<double> hpRange) {
  int32_t count = 0;
  for (const auto minion : GetMinions(npc))
    count += minion->Position().SqrDistanceTo(npc.Position()) < disRange * disRange && HasPartOfHP(*minion, hpRange);
  return count;
}
int32_t GetFriendlyCharCount(FieldObject& npc, Util::Range<double> hpRange) {
  return npc.CurrentMap()->GetFieldObjectsCount(
      [&](FieldObject& fo) { return fo.HasTag(EFOTag::FieldChar) && npc.IsEffectiveByRelation(&fo, "Party") && HasPartOfHP(fo, hpRange); });
}

}  // namespace BehaviorLib::BehaviorLibrary
