/*
 * Carries out the behaviour that several abilities share, driven by the columns of each ability's
 * row. Changes of level or activation come in through OnChanged, which writes values into the
 * owner's or the ability's properties; battle events come in through handlers that alter the
 * message in place or send a new one. An OnChanged here calls AbilityBase's first and then adds
 * its own part, and derived abilities have to keep that chain. Much of it sets values again from
 * scratch, so repeated calls do no harm.
 */
#include "zone/Scripts/Abilities/CommonAbilities.h"

#include <cmath>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Contracts/Messages/MessageIds.h"

namespace ZoneServerLib::Scripting::Abilities {

using namespace GameCommon;

// Only bases that work from a row alone are registered. ReinforcedSplash, TargetFixation and
// GodPunishment are missing here, so rows reach them through abilities derived from them.
SCRIPT(SkillAbility_ChangeSkillObject);
SCRIPT(SkillAbility_Debuff);
SCRIPT(SkillAbility_AddBuffOverrideProps);
SCRIPT(SkillAbility_ApplyAbilityOnSkillObj);
SCRIPT(StackBuffAbility);
SCRIPT(AdditionalSkillObjectAbility);
SCRIPT(ChangeSkillObjectEventAbility);

bool IsUnholy(FieldObject& target) {
  if (!target.HasTag(EFOTag::Npc)) return false;
  // An NPC without a race falls back to None and so isn't unholy.
  const ERace race = target.GetEnumOrDefault("Race", ERace::None);
  return race == ERace::Demon || race == ERace::Mutant;
}

Ptr<FieldObject> TakeAny(Seq<Ptr<FieldObject>>& from) {
  if (from.empty()) return {};
  // The index must stay below the size, so this relies on RangeInt leaving out its upper bound.
  const auto i = static_cast<size_t>(Util::RAND::RangeInt(0, static_cast<int32_t>(from.size())));
  // Copies the pointer before the entry is removed. As the caller's list shrinks, repeated calls
  // take different entries.
  const auto taken = from[i];
  from.RemoveAt(i);
  return taken;
}

// Skills.

void SkillAbility_ChangeSkillObject::Change(const Str& skillObject) {
  // Keeps one property per skill on the owner, so of two abilities that change the same skill the
  // last to write wins. An empty name takes the change back.
  for (const Str& skill : SkillNames()) Owner()->Set(Format("ChangeSkillObj_{0}", skill), skillObject);
}
void SkillAbility_ChangeSkillObject::OnChanged() {
  AbilityBase::OnChanged();
  Change(IsActivated() ? Self()->GetString("ChangeSkillObjName") : "");
}
void SkillAbility_ChangeSkillObject::OnRemove() {
  // Needs the skill list and the owner, so it runs ahead of the base's own removal.
  Change("");
  AbilityBase::OnRemove();
}

void SkillAbility_Debuff::Attack(HitMessage& m) {
  if (!Serves(m.SkillName)) return;
  m.buffName = Self()->GetString("DebuffName");
  m.buffLevel = lvl();
  m.buffActivate = true;
  // With BaseDebuffRate 10 and DebuffRatePerLevel 5, level 3 gives 25. The fields are overwritten,
  // so a debuff that the hit already carried is lost.
  m.buffRate = ToInt(AtLevel("DebuffRate"));
}

double SkillAbility_AddBuffOverrideProps::OverridePropValue() const {
  return Self()->Get("BaseOverridePropValue") + Self()->Get("OverridePropValuePerLevel") * lvl();
}
void SkillAbility_AddBuffOverrideProps::AddBuff(AddBuffMessage& m) {
  // The property is named after the ability's class, so different abilities can each leave their
  // own on one buff.
  if (GetStringArray(*Self(), "ApplyBuffName").Contains(m.buffName)) m.overrideProps.Set(Self()->ClassName(), OverridePropValue());
}

void ReinforcedSplash::OnChanged() {
  AbilityBase::OnChanged();
  // Two thresholds reached make three more targets. One recalculation after the loop then serves
  // all the skills.
  for (const Str& skill : SkillNames()) SetOwnerSkillProp(skill, "AddSkillSplashCount", Reinforce() + 1);
  Recalc(ScriptMsg::recalcSkillBase);
}

void StackBuffAbility::Count(std::string_view addStackType, MessageBase& m) {
  const Str buff = Self()->GetStringOrDefault("StackBuffName");
  // All four event handlers call this with their own word, and only the one that the row names
  // goes on. An event therefore counts at most once.
  if (buff.empty() || Self()->GetStringOrDefault("AddStackType") != addStackType) return;
  // The buff must be there before stacks are added to it, and this happens before the skill is
  // checked.
  FindOrAddBuff(Owner(), buff);
  AddStackBySkills(&m, buff);
}

bool ChangeSkillObjectEventAbility::ChangeCustomSkillObjectEvent(HitMessage& m, int32_t index) const {
  constexpr std::string_view kLogger = "ChangeSkillObjectEventAbility";
  const auto events = GetStringArray(*Self(), "ChangeEventNameList");
  const auto count = static_cast<int32_t>(events.size());
  if (index < 0) {
    Logger::Log::Warn(kLogger, "Index is less than 0 - Index: {0}", index);
    return false;
  }
  if (index >= count) {
    Logger::Log::Warn(kLogger, "Invalid Index - Index: {0}, Length:{1}", index, count);
    return false;
  }
  // The default index is the level minus 1, so level 1 takes the first name. A level beyond the
  // list ends in the warning above and leaves the hit as it was.
  return UseEvent(m, events[static_cast<size_t>(index)]);
}

// Fights.

void TargetFixation::OnChanged() {
  AbilityBase::OnChanged();
  // Forgets the target, so after any change of level or activation the next hit counts as a first
  // one.
  isApply = false;
  targetHandle = 0;
  SetStatus("AddCriticalHit", 0);
}
void TargetFixation::Attack(FieldObject& target) {
  const bool isSame = target.Handle() == targetHandle;
  targetHandle = target.Handle();
  // Writes only when the state flips. For hits on A, A, A, B the first does nothing, the second
  // sets 7, the third returns here and the fourth sets 0.
  if (isSame == isApply) return;
  isApply = isSame;
  Self()->Set("AddCriticalHit", isApply ? 7 : 0);
}

void GodPunishment::StrikeBack(FieldObject& attacker, double defenseRatio) const {
  DOTMessage tick;
  // Drops the fraction: defence 125 at a ratio of 0.3 gives 37. It is sent as a DOT tick of true
  // damage with the owner as attacker.
  tick.TrueDamage = std::trunc(Owner()->GetInt("Defense") * defenseRatio);
  tick.AttackerHandle = Owner()->Handle();
  tick.damageType = EDamageType::Melee;
  DOTHelper::SendMessage(Owner(), &attacker, tick);
}

}  // namespace ZoneServerLib::Scripting::Abilities
