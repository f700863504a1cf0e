/*
 * Decides from a skill's SkillCond whether automatic combat may start the skill, and whether a
 * channelled one should end. Starting needs every condition to hold: SkillUseCondition bundles
 * client, player, condition and range into a short-lived Check, and Check::All runs the tests in
 * turn, stopping at the first failure. Cancelling works the other way round, as one fulfilled
 * limit is enough. Nothing is changed here, and without a player both answers are false.
 */
#include "client/Control/SkillCondChecker.h"

#include <algorithm>

#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjects.h"
#include "data/IES/IESTableManager.h"

namespace ClientLib {

using GameCommon::SkillCond;

namespace {

double HpPercent(const FieldObject& fo) { return fo.HP() * 100 / fo.MaxHP(); }
// An object without an MP pool counts as 0 percent, which also avoids the division by zero.
double MpPercent(const FieldObject& fo) { return fo.MaxMP() ? fo.MP() * 100 / fo.MaxMP() : 0; }

template <class Value>
bool Holds(const std::pair<Str, Value>& condition, double percent) {
  return GameCommon::SkillCondUtil::PercentageCondition(condition.first, percent, condition.second);
}

// Holds references only, so it must not outlive the call that builds it.
struct Check {
  const Client& client;
  const FieldObject& player;
  const SkillCond& cond;
  double range;  // of the skill

  std::vector<Ptr<FieldObject>> Near(const Str& relation, double distance) const {
    return GetAliveFieldObjsByRelation(client, player.Position(), relation, distance);
  }

  // For each percentage one object is needed, not always the same.
  bool HasPercentages(const Dict<Str, std::pair<Str, double>>& conditions, const Str& relation,
                      double (*percentOf)(const FieldObject&)) const {
    // An empty checklist passes before the search, so it holds even with nobody around.
    if (conditions.empty()) return true;
    // Searches within a fixed distance of 5, not within the skill's range as HasCompany and
    // HasBuffs do.
    const auto objects = Near(relation, 5);
    return std::ranges::all_of(conditions, [&](const auto& entry) {
      return std::ranges::any_of(objects, [&](const auto& fo) { return Holds(entry.second, percentOf(*fo)); });
    });
  }

  // The player needs the MP for the whole combination at once. With costs of 20 for the first
  // skill and 30 for a listed one, 50 are needed; a listed skill that isn't learned adds nothing,
  // but an unlearned first skill fails the check.
  bool HasCombinationMP() const {
    if (cond.CombinationSkillList.empty()) return true;
    const SkillManager& skills = *client.SkillManager;
    const auto first = skills.FindSkillByClassName(cond.SkillName);
    if (!first) return false;
    int32_t cost = first->ConsumeMP();
    for (const Str& name : cond.CombinationSkillList)
      if (const auto skill = skills.FindSkillByClassName(name)) cost += skill->ConsumeMP();
    return player.MP() >= cost;
  }

  bool HasCompany() const {
    return std::ranges::all_of(cond.RelationsAndNumbersNearbyChecklist,
                               [this](const auto& entry) { return static_cast<int32_t>(Near(entry.first, range).size()) >= entry.second; });
  }

  // For each relation, an object with that relation has one of the buffs, or lacks one.
  bool HasBuffs(const Dict<Str, Seq<Str>>& checklist, bool has) const {
    return std::ranges::all_of(checklist, [&](const auto& entry) {
      return std::ranges::any_of(Near(entry.first, range), [&](const auto& fo) {
        return std::ranges::any_of(entry.second, [&](const Str& buff) { return fo->HasBuff(buff) == has; });
      });
    });
  }

  // Values are compared as strings and must match exactly. With an empty checklist no target is
  // needed; otherwise a missing target fails.
  bool IsTargetFit() const {
    if (cond.TargetPropertyChecklist.empty()) return true;
    const auto target = client.Targets->Main();
    return target && std::ranges::all_of(cond.TargetPropertyChecklist,
                                         [&](const auto& entry) { return target->GetStringOrDefault(entry.first) == entry.second; });
  }

  bool WasHit() const {
    const auto& [seconds, count] = cond.HitCondition;
    if (!(seconds > 0) || count < 1) return true;
    return std::ranges::count_if(player.RecentHitList, [&](const Shared::HitData& hit) {
             return client.Clock->Now() - hit.timeStamp >= cond.HitCondition.first;
           }) >= count;
  }

  // The condition's number is a distance to the target's edge: with 3 and a radius of 0.5 the
  // centres may be 3.5 apart. 0 turns the check off, and so does an attack in progress.
  bool IsTargetInRange() const {
    if (cond.IsTargetInRange == 0 || player.IsInAttack()) return true;
    const auto target = client.Targets->Main();
    return target && player.Position().DistanceTo(target->Position()) <= target->Radius() + cond.IsTargetInRange;
  }

  bool All() const {
    // All percentages of HP are those of the first one's relation.
    const auto& hp = cond.HPPercentageCondition;
    // The first key may be read only if there is one, hence the test for empty; the relation is
    // then unused, as HasPercentages returns at once.
    return HasPercentages(hp, hp.empty() ? Str() : hp.begin()->first, HpPercent) &&
           HasPercentages(cond.MPPercentageCondition, "Self", MpPercent) && HasCombinationMP() && HasCompany() &&
           HasBuffs(cond.RelationsAndBuffsNearbyChecklist, true) && HasBuffs(cond.RelationsAndNoBuffsNearbyChecklist, false) &&
           IsTargetFit() && (!cond.UnusedFirstAttack || client.SkillManager->SkillInven.LastUsedSkillInstance) && WasHit() &&
           player.HasStackBuff(cond.HasStackBuff) && IsTargetInRange();
  }
};

}  // namespace

bool SkillCondChecker::SkillUseCondition(const Client& client, const SkillCond& cond) {
  if (!client.Player) return false;
  // The row is used without a null check, so the condition's skill name must exist in the table.
  const double range = IES::IESTableManager::GetClass("Skill", cond.SkillName)->GetOrDefault("BaseMaxTargetRange");
  return Check{client, *client.Player, cond, range}.All();
}

bool SkillCondChecker::ChannelingCancel(const Client& client, const SkillCond& cond) {
  if (!client.Player) return false;
  const FieldObject& player = *client.Player;
  // A maximum of 0 means no limit, here as for the count below.
  if (cond.Channeling_MaxDuration > 0 && player.StateElapsedTime() >= cond.Channeling_MaxDuration) return true;
  if (cond.Channeling_MaxCount != 0 && player.CurrentAttackInstance &&
      player.CurrentAttackInstance->SkillUseCount() >= cond.Channeling_MaxCount)
    return true;
  return Holds(cond.Channeling_CancelMP, MpPercent(player)) || Holds(cond.Channeling_CancelHP, HpPercent(player));
}

}  // namespace ClientLib
