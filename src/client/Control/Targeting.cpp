/*
 * Keeps the player's main, touched and chased targets and finds new ones among the field objects.
 * Choose is the checked way to change the main target and reports it to the zone, while Main only
 * stores and announces it. Clicks mark a touched target, and recorded hits tell MostThreatenTarget
 * who fought the player last. Most searches pass a condition to NearestOnFoot, which compares
 * walking distances; automatic targeting compares straight lines instead, and
 * PlayModeAutoTargeting hands its result to Choose.
 */
#include "client/Control/Targeting.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "base/Errors.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillRequests.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/Time.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/ServiceCommon/GameNames.h"

namespace ClientLib {

using Logger::Log::Error;
using Util::Vec2;
namespace MATH = Util::MATH;

namespace {

const Str kEnemy = Str::Immortal("Enemy");

// Needs a player. NearestOnFoot and GetTargetByAutoTargeting return early without one, before
// their conditions can call this.
bool IsEnemy(const Client& client, const FieldObject& fo) { return client.Player->IsEffectiveByRelation(fo, kEnemy); }

}  // namespace

// Targets.

void Targets::Main(int32_t handle) {
  // Stored first, so that whatever OnMain sets off already reads the new handle.
  main_ = handle;
  OnMain(handle);
}

void Targets::Choose(int32_t handle) {
  const Ref<FieldObject> player = client_.Player;
  // While the player ignores target changes, even Choose(0) does nothing, so the old target stays.
  if (handle == main_ || !player || player->Handle == handle || player->IgnoreTargetChange()) return;
  const auto target = client_.GetFieldObject(handle);
  // An unknown or untargetable object clears the target instead of keeping the old one. The handle
  // is then compared again, so that going from no target to no target isn't announced or sent.
  if (!target || target->IgnoreTargeting()) handle = 0;
  if (handle == main_) return;
  center_ = player->Position();
  Main(handle);
  ReqZoneFieldObjectChaseTargetChanged(client_, handle);
}
// Null clears the main target.
void Targets::Choose(Ptr<FieldObject> target) { Choose(target ? target->Handle : 0); }

// A true answer starts the pause, so ask only when a switch will follow. After a true at 5.0, a
// question at 5.2 gets false without prolonging the pause, and one at 5.4 gets true.
bool Targets::MaySwitch() {
  constexpr double kPause = 0.35;  // seconds
  const double now = Util::Time::GetBootTime();
  if (now - lastSwitch_ < kPause) return false;
  lastSwitch_ = now;
  return true;
}

void Targets::Chase(int32_t handle, int32_t skillClassId) {
  chased_ = handle;
  chaseSkill_ = skillClassId;
}

void Targets::Clear() {
  // Choose returns at once without a player and would leave the old main target in place, so
  // Forget resets it directly.
  if (!client_.Player) return Forget(Ended::Zone);
  Choose(0);
  touched_ = 0;
  EndChase();
}

// The next zone may give their handles to others.
void Targets::Forget(Ended) {
  // Goes past Choose, which would need a player and would send a request to the zone. OnMain is
  // called only if there was a target to lose.
  if (main_) Main(0);
  touched_ = 0;
  EndChase();
  center_ = {};
}

bool ClickOnTarget(Client& client, Ptr<FieldObject> target) {
  const Ref<FieldObject> player = client.Player;
  // True means that the click is used up, even where nothing happens: also while a skill request
  // still waits for its answer.
  if (!player || !player->IsAlive() || player->IgnoreTargetChange() || client.SkillRequests->IsWaiting() || !target || target == player)
    return true;
  const Str& idspace = target->IdSpace();
  // The only case that returns false: a static NPC that isn't meant to be clicked.
  if (idspace == "StaticNpc" && !target->GetBoolOrDefault("UseClick")) return false;
  if (!target->IsAlive() && (idspace == "Npc" || idspace == "PC")) return true;
  if (client.AutoPlay->IsFollowing()) {
    // This has to come before Touch, or the fight mode would at once forget the target that was
    // just clicked.
    client.Movement->Stop();
    client.AutoPlay->Fight(player->Position());  // forgets all targets
  }
  client.Targets->Touch(target->Handle);
  EndPlayerInputMode(client);
  return true;
}

void RecordTargetContext(Client& client, int32_t attackerHandle, int32_t mainTargetHandle, int32_t damage, double timestamp) {
  constexpr size_t kMaxHits = 30;
  if (!client.Player) return;
  const int32_t player = client.Player->Handle;
  const auto target = client.GetFieldObject(mainTargetHandle), attacker = client.GetFieldObject(attackerHandle);
  // The target may be unknown to the client; then nothing is noted on it, but the attacker can
  // still be marked below.
  if (target) {
    target->Context.LastDamageTakenFromHostile = damage;
    target->Context.TimeOfLastDamageTakenFromHostile = timestamp;
    target->Context.HandleOfLastDamageTakenFromHostile = attackerHandle;
    auto& hits = target->RecentHitList;
    hits.push_back({timestamp});
    // Drops the oldest hits: with 31 entries the first one goes and the latest 30 stay.
    if (hits.size() > kMaxHits) hits.erase(hits.begin(), hits.end() - kMaxHits);
  }
  // Only hits between the player and somebody else count here; damage that the player does to
  // itself changes neither pair of fields. Each hit overwrites the last, nothing is summed.
  if (mainTargetHandle == player && attackerHandle != player) {
    if (!attacker) return;
    attacker->Context.LastDamageGivenToPlayer = damage;
    attacker->Context.TimeOfLastDamageGivenToPlayer = timestamp;
  } else if (attackerHandle == player && mainTargetHandle != player && target) {
    target->Context.LastDamageTakenFromPlayer = damage;
    target->Context.TimeOfLastDamageTakenFromPlayer = timestamp;
  }
}

// Searches for objects near the player.

Ptr<FieldObject> MostThreatenTarget(const Client& client) {
  using Context = FieldObject::FoContext;
  // The member pointers choose which pair of fields is searched. The latest hit wins, not the
  // hardest; the damage only has to be above zero.
  const auto latest = [&](int32_t Context::*damage, double Context::*time) {
    Ptr<FieldObject> found;
    for (const auto& [handle, fo] : client.GetFieldObjectList())
      if (fo->Context.*damage > 0 && (!found || fo->Context.*time > found->Context.*time) && !fo->IsMyPlayer() && fo->IsAlive() &&
          !fo->IgnoreTargeting())
        found = fo;
    return found;
  };
  const auto attacker = latest(&Context::LastDamageGivenToPlayer, &Context::TimeOfLastDamageGivenToPlayer);
  // Whoever hit the player comes first, however long ago: an attacker from 10 seconds ago is
  // preferred to an enemy that the player hit 1 second ago. The second search runs only if no
  // living, targetable attacker is left.
  return attacker ? attacker : latest(&Context::LastDamageTakenFromPlayer, &Context::TimeOfLastDamageTakenFromPlayer);
}

namespace {

// Ways are long to find: the nearest in a straight line are tried first, until no other can be nearer on foot.
template <class Fits>
Ptr<FieldObject> NearestOnFoot(const Client& client, double range, Fits fits) {
  if (!client.Player) return nullptr;
  // Written as a negation so that NaN is rejected too, along with zero and negative ranges.
  if (!(range > DBL_MIN)) throw InvalidOperationError();
  const Vec2 start = client.Player->Position();
  std::vector<std::pair<double, Ptr<FieldObject>>> found;  // by squared distance
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    const double distance = fo->Position().SqrDistanceTo(start);
    // The range limits the straight line, not the way on foot, which may be longer. The condition
    // of the caller is asked last, only for objects within range.
    if (distance <= range * range && !fo->IsMyPlayer() && fits(*fo)) found.emplace_back(distance, fo);
  }
  // Sorts by distance alone; objects at equal distance keep the order of the list.
  std::ranges::stable_sort(found, {}, [](const auto& each) { return each.first; });
  Ptr<FieldObject> nearest;
  double best = DBL_MAX;
  for (const auto& [distance, fo] : found) {
    // A way is at least as long as the straight line, so nothing further on can win. Say the first
    // is 3 away but 8 on foot, so best is 64; the next, 5 away and 6 on foot, lowers it to 36; one
    // that is 7 away has 49 and ends the search without a path being computed.
    if (distance >= best) break;
    const double way = client.NavInfo->GetPathDistance(start, fo->Position());
    if (way * way > best) continue;
    best = way * way;
    nearest = fo;
  }
  return nearest;
}

double CombatRange(const Client& client) { return client.PlayerAutoCombatSetting->FixedTargetRange; }
// While the player follows a progress step, the range is a fixed 20 and the combat setting doesn't
// matter.
double AliveRange(const Client& client) { return client.AutoPlay->IsFollowing() ? 20 : CombatRange(client); }

bool IsNoBoss(const Client& client, const FieldObject& fo) {
  // In a dungeon every grade passes, bosses included; elsewhere only elite and common monsters do.
  return client.IsDungeon() || ServiceCommon::IESNames::NpcGrade::IsEliteOrCommon(fo.GetStringOrDefault("MonsterGrade"));
}

}  // namespace

Ptr<FieldObject> GetNearestTargetInList(const Client& client, const std::vector<Ptr<FieldObject>>& targets) {
  return NearestOnFoot(client, CombatRange(client), [&](const FieldObject& fo) {
    // Compares the objects themselves, not handles or names, so the list must hold the same
    // instances as the client.
    return std::ranges::any_of(targets, [&](const auto target) { return target.get() == &fo; });
  });
}
// Doesn't ask IgnoreTargeting, so the result may be an enemy that Targets::Choose would refuse.
Ptr<FieldObject> NearestHostileFo(const Client& client) {
  return NearestOnFoot(client, CombatRange(client), [&](const FieldObject& fo) { return IsEnemy(client, fo) && fo.IsAlive(); });
}
Ptr<FieldObject> NearestCommonEliteHostileNpc(const Client& client) {
  return NearestOnFoot(client, CombatRange(client), [&](const FieldObject& fo) {
    // Besides the relation to the player, the NPC's own IsHostile property must be set.
    return fo.IdSpace() == "Npc" && IsEnemy(client, fo) && fo.IsAlive() && fo.GetIntOrDefault("IsHostile") != 0 && IsNoBoss(client, fo);
  });
}
Ptr<FieldObject> NearestCommonEliteHostileTarget(const Client& client) {
  return NearestOnFoot(client, CombatRange(client), [&](const FieldObject& fo) {
    const Str& idspace = fo.IdSpace();
    // Enemies that aren't NPCs are accepted whatever their grade; the boss check concerns NPCs
    // only.
    return idspace != "Warp" && idspace != "Item" && IsEnemy(client, fo) && fo.IsAlive() && !fo.IgnoreTargeting() &&
           (idspace != "Npc" || IsNoBoss(client, fo));
  });
}
Ptr<FieldObject> NearestFieldItem(const Client& client) {
  return NearestOnFoot(client, CombatRange(client), [](const FieldObject& fo) { return fo.IdSpace() == "Item"; });
}

Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className) {
  return GetNearestTarget(client, className, client.PlayerAutoCombatSetting->FixedTargetRange);
}
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className, float searchRange) {
  // An empty name would otherwise match objects without a class name. It also returns before
  // NearestOnFoot can throw over the range.
  if (className.empty()) return nullptr;
  // Fallen objects are found as well; GetNearestAliveTarget is the one that leaves them out.
  return NearestOnFoot(client, searchRange, [=](const FieldObject& fo) { return fo.ClassName() == className; });
}
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, std::string_view className) {
  if (className.empty()) return nullptr;
  return NearestOnFoot(client, AliveRange(client), [=](const FieldObject& fo) { return fo.ClassName() == className && fo.IsAlive(); });
}
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, const std::vector<Str>& classNames) {
  if (classNames.empty()) return nullptr;
  return NearestOnFoot(client, AliveRange(client), [&](const FieldObject& fo) {
    // All names count alike: the nearest object wins, not the one whose name comes first.
    return std::ranges::find(classNames, fo.ClassName()) != classNames.end() && fo.IsAlive();
  });
}
Ptr<FieldObject> GetNearTargetWithDialogExtend(const Client& client, std::string_view dialogExtend) {
  return NearestOnFoot(client, 10000, [=](const FieldObject& fo) { return fo.GetStringOrDefault("DialogExtend") == dialogExtend; });
}

// Measures straight lines from the given center, which needn't be the player's position, so no
// paths are computed and no player is needed.
Ptr<FieldObject> GetNearestNotHostileFieldObj(const Client& client, int32_t exceptHandle, Vec2 center, const Str& faction, double range) {
  const auto isFriendly = [&](const FieldObject& fo) {
    const Str &idspace = fo.IdSpace(), &category = fo.Category();
    // The faction key is checked before Faction() is read at the end; objects without one are
    // never friendly. Fallen objects, static NPCs that can't be clicked and fellows are left out
    // too.
    return fo.Handle != exceptHandle && fo.ContainsKey(PropNames::Faction) && fo.IsAlive() &&
           !(idspace == "StaticNpc" && !fo.GetBoolOrDefault("UseClick")) &&
           !(idspace == "Npc" && (category == "Fellow" || category.view().find("Vidaru") != std::string_view::npos)) &&
           !GameCommon::FactionTable::IsHostile(fo.Faction(), faction);
  };
  Ptr<FieldObject> nearest;
  double best = HUGE_VAL;
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    const double distance = fo->Position().DistanceTo(center);
    // The object's radius widens the range: with a range of 3 and a radius of 0.5 its center may
    // be up to 3.5 away. The friendliness check is the longest, so it comes last.
    if (distance > fo->Radius() + range || distance >= best || !isFriendly(*fo)) continue;
    nearest = fo;
    best = distance;
  }
  return nearest;
}

// Escorts.

Ptr<FieldObject> EscortNpc(const Client& client) {
  // Callers must make sure that the player is following; anything else is an error, not an empty
  // result.
  if (!client.AutoPlay->IsFollowing()) throw InvalidOperationError();
  const auto status = client.AutoProgressManager->CurrentAutoProgressStatus();
  const auto* step = status ? dynamic_cast<const Shared::ProgressTypes::EscortNpc*>(status->ProgressData.get()) : nullptr;
  if (!step) return nullptr;
  if (!step->TargetZoneId) {
    Error("EscortNpc", "Invalid Data: Target Zone Not Specified");
    return nullptr;
  }
  // The NPC is looked for only in the zone that the step names; anywhere else the answer is null.
  return *step->TargetZoneId == client.ZoneId() ? GetNearestTarget(client, step->NpcName, 10000) : nullptr;
}

double EscortRange(const Client& client) {
  const auto status = client.AutoProgressManager->CurrentAutoProgressStatus();
  const auto* step = status ? dynamic_cast<const Shared::ProgressTypes::EscortNpc*>(status->ProgressData.get()) : nullptr;
  // Only the first value of the range is used. An escort step without one gives 0, while -1 means
  // that there is no escort step at all.
  if (step) return step->Range.empty() ? 0 : step->Range.front();
  Error("EscortRange", status ? "Invalid Data: not proper autoProgress type" : "not auto progress status");
  return -1;
}

// Automatic choice of targets.

Ptr<FieldObject> GetTargetByAutoTargeting(const Client& client) {
  if (!client.Player) return nullptr;
  const FieldObject& player = *client.Player;
  const AutoCombatSetting& settings = *client.PlayerAutoCombatSetting;
  // A setting of 10 becomes 20 after a touch, so a target picked by hand isn't lost as soon as the
  // player steps back.
  const double lockRange = settings.FixedTargetRange * (client.Targets->TouchedHandle() ? 2 : 1);  // further for one that was touched
  if (const auto current = client.Targets->Main(); settings.TargetLock && current && current->IsAlive() && !current->IgnoreTargeting() &&
                                                   MATH::IsInRadialRange(player.Position(), current->Position(), lockRange))
    return nullptr;

  struct Nearest {
    Ptr<FieldObject> fo;
    double distance = HUGE_VAL;  // squared
  } ahead, around;
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    const Vec2 way = fo->Position() - player.Position();
    const double distance = way.sqrMagnitude(), radius = fo->Radius();
    // Both sides are squared, which spares the root: with a radius of 1 and a range of 10, the
    // squared distance must be below 121.
    const auto isWithin = [=](double range) { return distance < (radius + range) * (radius + range); };
    // Ahead means at most 60 degrees to either side of the look direction. An object whose radius
    // covers the player counts as ahead in any direction.
    const bool isAhead = isWithin(settings.SearchRange) &&
                         (distance <= radius * radius || std::fabs(MATH::AngleWithTwoDirection(player.LookDir(), way)) <= 60);
    // Of two at the same distance the later one counts.
    const bool isNearer = (isAhead && distance <= ahead.distance) || (isWithin(lockRange) && distance <= around.distance);
    // The distances are compared first, so that relation, life and targeting are checked only for
    // objects that could replace a candidate.
    if (!isNearer || fo->IsMyPlayer() || !IsEnemy(client, *fo) || !fo->IsAlive() || fo->IgnoreTargeting()) continue;
    if (isAhead && distance <= ahead.distance) ahead = {fo, distance};
    if (isWithin(lockRange) && distance <= around.distance) around = {fo, distance};
  }
  // An enemy ahead is preferred even to a nearer one elsewhere: one at 8 in front beats one at 2
  // behind the player.
  return ahead.fo ? ahead.fo : around.fo;
}

void PlayModeAutoTargeting(Client& client) {
  // Acts only while there is no main target, so the target lock in GetTargetByAutoTargeting has
  // nothing to hold on this path.
  if (!IsPlaying(client) || client.Targets->Main() || !client.PlayerAutoCombatSetting->EnableAutoTargeting) return;
  if (client.Movement->Destination() && client.Movement->Destination()->UseRoundabout) return;
  // Automatic play is left to its own choice of targets, except while the player steers.
  if (client.AutoPlay->IsOn() && !IsPlayerInputMode(client)) return;
  // A chase for a skill already has its target, and another main target would get in its way.
  if (client.Targets->ChaseSkillId()) return;
  if (const auto target = GetTargetByAutoTargeting(client)) client.Targets->Choose(target);
}

}  // namespace ClientLib
