/*
 * Chooses the next skill of an NPC and decides when a charged or channeled one has to end. A
 * fellow takes the first entry of its skill set whose skill can be cast and whose conditions all
 * hold, and the button type of that skill is remembered between calls; other NPCs go by the
 * remaining cooldown. The update trims the waiting requests and then, during an attack, checks the
 * current skill against its entry in the same set. A condition left empty or zero in an entry
 * holds, and a cancel limit left so doesn't cancel.
 */
#include "zone/Ai/FocAICombat.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::AI::Component {

using namespace ServiceCommon::IESNames;
using GameCommon::ACTIONFSMSTATE;
using GameCommon::ButtonType;
using GameCommon::CasterState;
using GameCommon::SkillCond;
using GameCommon::SkillCondUtil::PercentageCondition;

namespace {

const Sym kSkillSet{"BT_SkillSet"};

Seq<SkillCond> SkillSetOf(const FieldObject& npc) {
  // The name is read on each call, so a change of the property counts from the next choice or
  // update on.
  const Str name = npc.GetStringOrDefault(kSkillSet);
  return name.empty() ? Seq<SkillCond>() : GameCommon::SkillCondUtil::GetSkillSet(name);
}

}  // namespace

Ptr<FieldObject> FocAICombat::Target() { return Parent()->ChaseTarget(); }

// The choice of the next skill.

Ptr<SkillInstance> FocAICombat::ChosenSkill() {
  FieldObject& npc = *Parent();
  auto skills = npc.SkillInventory();
  if (!skills) return nullptr;
  if (npc.HasTag(EFOTag::Fellow)) {
    // A standing fellow keeps its last choice without testing the conditions again; it chooses
    // anew when it has none or while it moves.
    if (chosenSkillSlotType_ == ButtonType::None || npc.IsInMove()) return ChooseBySkillSet();
    return skills->FindSkillByButtonType(chosenSkillSlotType_);
  }
  // The skill that has been ready the longest, or else will be ready first.
  Ptr<SkillInstance> chosen;
  double rest = 0;
  for (int32_t key = 0; key <= skills->GetHighestTransitionKey(); ++key) {
    const auto skill = skills->GetNextSkill(key);
    if (!skill || !skills->CanBeCancelCurrentSkillWhenAI(skill)) continue;
    const double cooldown = skill->GetRestCooldown(skills->TimeTotal());
    // The smallest rest wins and a tie keeps the lower key: of 3, 0 and 0 the second is taken.
    // `chosen` is tested too, because `rest` has no meaning before the first candidate.
    if (chosen && cooldown >= rest) continue;
    chosen = skill;
    rest = cooldown;
  }
  return chosen;
}

Ptr<SkillInstance> FocAICombat::ChooseBySkillSet() {
  FieldObject& npc = *Parent();
  FocSkillInventory& skills = *npc.SkillInventory();
  const auto conditions = SkillSetOf(npc);
  if (conditions.empty()) return nullptr;
  const auto job = npc.CurrentJob();
  // Has to come before the loop, which compares each skill with the one that its button holds.
  // Without a job the NPC's own level counts.
  skills.UpdateActivatedSkillSlots(job ? job->JobLevel() : npc.Level());
  // Cleared before the search, so that when no entry fits, the next ChosenSkill searches again
  // instead of returning the skill of an old slot.
  chosenSkillSlotType_ = ButtonType::None;
  for (const SkillCond& cond : conditions) {
    const auto skill = skills.FindSkillByClassName(cond.SkillName);
    if (!skill || !skills.CanSkillBeCasted(skill)) continue;
    // Only the button type is remembered, so the button must lead to this very skill; otherwise a
    // later ChosenSkill would find another one through it.
    if (skills.FindClassIdByButtonTpye(skill->ButtonType()) != skill->ClassId() || !SkillUseCondition(cond)) continue;
    chosenSkillSlotType_ = skill->ButtonType();
    return skill;
  }
  return nullptr;
}

// Conditions.

bool FocAICombat::SkillUseCondition(const SkillCond& cond) {
  // The first condition that fails ends the evaluation, so the searches by relation run only after
  // those for HP, MP and the combination have held.
  return HPPercentageCondition(cond) && MPPercentageCondition(cond) && CombinationSkillList(cond) &&
         RelationsAndNumbersNearbyChecklist(cond) && RelationsAndBuffsNearbyChecklist(cond) && RelationsAndNoBuffsNearbyChecklist(cond) &&
         TargetedAtMe(cond) && TargetedAtOwner(cond) && TargetPropertyChecklist(cond) && UnusedFirstAttack(cond) && HitCondition(cond) &&
         HasStackBuff(cond) && IsTargetInRange(cond);
}

// Whether any character near the NPC, itself included, fulfils the condition for its HP or MP.
template <class Percent>
static bool AnyNearby(FieldObject& npc, const Dict<Str, std::pair<Str, double>>& conditions, Percent percent) {
  if (conditions.empty()) return true;
  // The entries are alternatives, and so are the characters: one character within 8 that fulfils
  // one entry is enough.
  for (const auto fc : npc.CurrentMap()->EnumerateFC(npc.Position(), 8))
    for (const auto& [key, condition] : conditions)
      if (PercentageCondition(condition.first, percent(*fc), condition.second)) return true;
  return false;
}
bool FocAICombat::HPPercentageCondition(const SkillCond& cond) {
  // Multiplying first keeps the percentage right in whole numbers too: 45 of 180 gives 4500 / 180
  // = 25, while 45 / 180 would already be 0.
  return AnyNearby(*Parent(), cond.HPPercentageCondition, [](FieldObject& fc) { return fc.HP() * 100 / fc.MaxHP(); });
}
bool FocAICombat::MPPercentageCondition(const SkillCond& cond) {
  return AnyNearby(*Parent(), cond.MPPercentageCondition, [](FieldObject& fc) { return fc.MP() * 100 / fc.MaxMP(); });
}

bool FocAICombat::CombinationSkillList(const SkillCond& cond) {
  if (cond.CombinationSkillList.empty()) return true;
  auto skills = Parent()->SkillInventory();
  const auto first = skills ? skills->FindSkillByClassName(cond.SkillName) : nullptr;
  if (!first) return false;
  // The MP must suffice for the whole combination before its first skill is used: costs of 20, 30
  // and 25 need 75. Listed skills that aren't found add nothing.
  double cost = first->ConsumeMP();
  for (const Str& name : cond.CombinationSkillList)
    if (const auto skill = skills->FindSkillByClassName(name)) cost += skill->ConsumeMP();
  return cost <= Parent()->GetIntOrDefault(PropNames::MP);
}

Seq<Ptr<FieldObject>> FocAICombat::EnumerateFieldCharByRelation(const Str& relation) {
  // An unknown relation is only logged; the search below runs all the same.
  if (!IES::IESTableManager::GetClass("RelationGroup", relation))
    Logger::Log::Error("EnumerateFieldCharByRelation", "Invalid Data - Relation:{0}", relation);
  return Parent()->EnumerateFieldCharByRelation(10, relation);
}
// The condition fails if some of the wanted characters are near, but too few; with none at all it holds.
bool FocAICombat::RelationsAndNumbersNearbyChecklist(const SkillCond& cond) {
  for (const auto& [relation, least] : cond.RelationsAndNumbersNearbyChecklist) {
    const auto count = static_cast<int32_t>(EnumerateFieldCharByRelation(relation).size());
    // With a least number of 3, counts of 1 and 2 fail, while 0 and 3 pass.
    if (count != 0 && count < least) return false;
  }
  return true;
}
// Whether a character of each relation has, or lacks, one of the buffs.
bool FocAICombat::EachRelationHas(const Dict<Str, Seq<Str>>& checklist, bool hasBuff) {
  for (const auto& [relation, buffs] : checklist) {
    const auto near = EnumerateFieldCharByRelation(relation);
    // One character with one matching buff is enough for a relation. When a lack is wanted, a
    // character that has the first buff but not the second passes. With nobody near, or no buffs
    // listed, the relation fails.
    const bool any = std::any_of(near.begin(), near.end(), [&, &names = buffs](const auto fc) {
      return std::any_of(names.begin(), names.end(), [&](const Str& buff) { return fc->HasBuff(buff) == hasBuff; });
    });
    if (!any) return false;
  }
  return true;
}
bool FocAICombat::RelationsAndBuffsNearbyChecklist(const SkillCond& cond) {
  return EachRelationHas(cond.RelationsAndBuffsNearbyChecklist, true);
}
bool FocAICombat::RelationsAndNoBuffsNearbyChecklist(const SkillCond& cond) {
  return EachRelationHas(cond.RelationsAndNoBuffsNearbyChecklist, false);
}

static bool IsTargetedBy(FieldObject& fo, int32_t least) {
  auto aggro = fo.AggroTable();
  return aggro && static_cast<int32_t>(aggro->GetWhoAreTargetingMe().size()) >= least;
}
bool FocAICombat::TargetedAtMe(const SkillCond& cond) {
  return cond.TargetedAtMe_count == 0 || IsTargetedBy(*Parent(), cond.TargetedAtMe_count);
}
bool FocAICombat::TargetedAtOwner(const SkillCond& cond) {
  if (cond.TargetedAtOwner_count == 0) return true;
  const auto fellow = Parent()->Fellow();
  // The owner is looked up on the NPC's own map, so the condition fails while the owner is
  // elsewhere, and also for an NPC that is no fellow.
  const auto owner = fellow ? Parent()->CurrentMap()->GetFieldObject(fellow->OwnerHandle()) : nullptr;
  return owner && IsTargetedBy(*owner, cond.TargetedAtOwner_count);
}

bool FocAICombat::TargetPropertyChecklist(const SkillCond& cond) {
  if (cond.TargetPropertyChecklist.empty()) return true;
  const auto target = Target();
  if (!target) return false;
  // Values are compared as text, so a number matches only in the form that GetStringOrDefault
  // gives it.
  for (const auto& [name, value] : cond.TargetPropertyChecklist)
    if (target->GetStringOrDefault(name) != value) return false;
  return true;
}
bool FocAICombat::IsTargetInRange(const SkillCond& cond) {
  if (cond.IsTargetInRange == 0) return true;
  const auto target = Target();
  // The range reaches to the target's edge: 5 with a radius of 2 accepts a distance of 7 between
  // the centres.
  return target && target->Position().DistanceTo(Parent()->Position()) <= target->Radius() + cond.IsTargetInRange;
}

bool FocAICombat::UnusedFirstAttack(const SkillCond& cond) {
  auto skills = Parent()->SkillInventory();
  // With the flag set, the condition holds only after some skill has been used, so the entry can't
  // open the fight.
  return !cond.UnusedFirstAttack || (skills && skills->LastUsedSkillInstance());
}
bool FocAICombat::HitCondition(const SkillCond& cond) {
  const auto [seconds, least] = cond.HitCondition;
  if (least == 0) return true;
  const auto battle = Parent()->Battle();
  if (!battle) return false;
  int32_t count = 0;
  for (const auto& hit : battle->RecentHitEnum()) count += hit.timeStamp + seconds <= Parent()->Time_Total();
  return count >= least;
}
bool FocAICombat::HasStackBuff(const SkillCond& cond) {
  const auto& [name, least] = cond.HasStackBuff;
  if (name.empty()) return true;
  const auto buff = Parent()->FindBuff(name);
  // A missing buff fails even if the least number of stacks is 0.
  return buff && buff->StackCount() >= least;
}

// Requests to use skills.

void FocAICombat::OnUpdate(double elapsedTime) {
  // Trees without the task that takes the requests would let them pile up.
  constexpr size_t kMostRequests = 16;
  while (requests_.size() > kMostRequests) requests_.RemoveAt(0);

  FieldObject& npc = *Parent();
  if (npc.CurrentAction() != ACTIONFSMSTATE::ATTACK) return;
  auto caster = npc.SkillCaster();
  const auto state = caster ? caster->CasterState() : CasterState::None;
  // The skill is fetched only in the two states that can be cut short here; in the others it stays
  // null and the update ends.
  const auto skill = state == CasterState::Charge || state == CasterState::Channeling ? npc.CurrentSkillInstance() : nullptr;
  if (!skill) return;
  // A skill without an entry in the set is left alone, even if its target is gone.
  for (const SkillCond& cond : SkillSetOf(npc)) {
    if (cond.SkillName != skill->ClassName()) continue;
    const auto target = Target();
    // A lost or dead target ends the charge or channel whatever limits the entry has.
    bool goesOn = target && target->IsAlive();
    if (goesOn && state == CasterState::Charge) {
      const auto charge = skill->ChargeData();
      // The charge goes on while its level is below the number of start times: with 3 of them it
      // continues at levels 0 to 2 and is cancelled at 3. Missing charge data cancels it as well.
      goesOn = charge && caster->LevelOfCharge < static_cast<int32_t>(charge->StartTimesByLevelOfCharge.size());
    } else if (goesOn) {
      goesOn = !ChannelingCancel(cond);
    }
    if (!goesOn) caster->Canceled(true);
  }
}

bool FocAICombat::ChannelingCancel(const SkillCond& cond) {
  // One limit that is reached is enough to cancel.
  return Channeling_CancelMaxDuration(cond) || Channeling_CancelMaxCount(cond) || Channeling_CancelMP(cond) || Channeling_CancelHP(cond);
}
bool FocAICombat::Channeling_CancelMaxDuration(const SkillCond& cond) {
  // The time is that of the action state, not of a counter kept here. A maximum of 0 or less sets
  // no limit.
  return cond.Channeling_MaxDuration > 0 && Parent()->ActionAgent()->ActionFsm()->StateElapsedTime() >= cond.Channeling_MaxDuration;
}
bool FocAICombat::Channeling_CancelMaxCount(const SkillCond& cond) {
  const auto skill = Parent()->CurrentSkillInstance();
  // The limit itself already cancels: with a maximum of 5, a use count of 5 ends the channel.
  return cond.Channeling_MaxCount != 0 && skill && skill->SkillUseCount() >= cond.Channeling_MaxCount;
}
bool FocAICombat::Channeling_CancelMP(const SkillCond& cond) {
  const auto& [condition, percent] = cond.Channeling_CancelMP;
  // Looks at the NPC's own MP alone, unlike MPPercentageCondition, which accepts any character
  // nearby. The empty condition is ruled out first, as it means that there is no limit.
  return !condition.empty() && PercentageCondition(condition, Parent()->MP() * 100 / Parent()->MaxMP(), percent);
}
bool FocAICombat::Channeling_CancelHP(const SkillCond& cond) {
  const auto& [condition, percent] = cond.Channeling_CancelHP;
  return !condition.empty() && PercentageCondition(condition, Parent()->HP() * 100 / Parent()->MaxHP(), percent);
}

}  // namespace ZoneServerLib::AI::Component
