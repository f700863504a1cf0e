// Preparation of a hit: dodging, blocking, the skill's boosts and its buff.
#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::BattleMsg {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;
using HitMaskUtil::AddFlag;

namespace {

// 0 to 99.
int32_t Roll() { return Util::RAND::RangeInt(0, 100); }
// Draws a chance in percent.
bool Wins(double percent) { return percent > 0 && percent >= Roll(); }
// The draw is below 1 and above or equal to 0, so a probability of 0 fails and one of 1 wins.
// Probabilities here are fractions, while Wins takes percents.
bool Draw(double probability) { return Util::RAND::Range(0, 1) < probability; }

// By how much a rating, raised by a percentage, exceeds the usual one at the higher level of the two.
double Excess(double rating, double percent, double usual) { return std::clamp(rating * (1 + percent * 0.01) / usual - 1, 0.0, 0.95); }
// With levels 20 and 35 the usual rating is 35 * 10 + 100 = 450. A rating of 500 raised by 20
// percent is 600, and Excess makes 600 / 450 - 1, about 0.33, of it. A rating at or below 450
// gives 0.
double UsualRating(FieldObject& attacker, FieldObject& defender) {
  return std::max(attacker.GetOrDefault(PropNames::Level, 1), defender.GetOrDefault(PropNames::Level, 1)) * 10 + 100;
}

// Whether the buff lets the defender escape hits that aren't magic.
bool EscapesBy(std::string_view buff, FieldObject& defender, const HitMessage& msg) {
  // Damage over time is ruled out by the callers, which test IsDOT before they get here.
  if (msg.damageType != EDamageType::Melee && msg.damageType != EDamageType::Shoot) return false;
  const int32_t level = defender.BuffLevel(buff);
  // Level 3 escapes on rolls 0 to 29, so in 30 of 100 cases, and from level 10 on each such hit is
  // escaped. Without the buff the level is 0 and nothing is rolled.
  return level > 0 && Roll() < 10 * level;
}

// Writes the bool and its bit in hitType together, as the two describe the same outcome and must
// not differ. The member pointer lets one function serve all the outcomes.
void SetFlag(HitMessage& msg, bool HitMessage::*outcome, HitType flag, bool value) {
  msg.*outcome = value;
  value ? HitMaskUtil::AddFlag(msg.hitType, flag) : HitMaskUtil::RemoveFlag(msg.hitType, flag);
}
// A dodged or blocked hit loses the flags of the attacker's accuracy and block penetration.
void ForgetPrecision(HitMessage& msg) {
  SetFlag(msg, &HitMessage::IsAccuracy, HitType::ACCURACY, false);
  SetFlag(msg, &HitMessage::IsBlockingIgnore, HitType::BLOCKINGIGNORE, false);
}

}  // namespace

// Tells whether the hit is dodged, but leaves it to DrawOutcome to mark the dodge in the message.
// What scripts have decided comes first, then the buff, then the attacker's accuracy and last the
// defender's dodge rating.
bool CheckDodge(FieldObject& attacker, FieldObject& defender, HitMessage& msg) {
  // A script may have set IsDodge, which would spare the hit its calculation.
  if (msg.IsIgnoreDodge) return msg.IsDodge = false;
  // Stands before the test for damage over time, so a dodge set by a script holds for such hits
  // too.
  if (msg.IsDodge) return true;
  if (msg.IsDOT) return false;
  if (EscapesBy("Meta_Evasion", defender, msg)) return true;
  const double usual = UsualRating(attacker, defender);
  // Accuracy is drawn first and a success ends the check, so the dodge rating matters only when
  // this draw fails.
  if (Draw(Excess(msg.Accuracy, msg.AccuracyRatio, usual))) {
    SetFlag(msg, &HitMessage::IsAccuracy, HitType::ACCURACY, true);
    return false;
  }
  double chance = Excess(msg.Dodge, msg.DodgeRatio, usual);
  // A rating that isn't above the usual one can't dodge, so the enemies needn't be counted.
  if (chance <= 0) return false;
  // The more enemies, the harder it is to dodge.
  static const Sym penalty{"AddDodgePenaltyCount"};
  // The size is made a double before the subtraction, because an unsigned count below 3 would wrap
  // to a huge number. The property raises the number of enemies that cost nothing.
  const auto crowd = static_cast<double>(defender.GetWhoAreTargetingMe().size()) - 3 - defender.GetIntOrDefault(penalty);
  // With 5 enemies and no extra allowance crowd is 2, and a chance of 0.5 falls to 0.5 * 0.6 =
  // 0.3. From 8 enemies on the factor is 0.
  if (crowd > 0) chance *= std::max(0.0, 1 - 0.2 * crowd);
  return Draw(chance);
}

// Works like CheckDodge with the blocking ratings, and relies on IsDodge being up to date, so it
// has to run after the dodge has been recorded.
bool CheckBlocking(FieldObject& attacker, FieldObject& defender, HitMessage& msg) {
  if (msg.IsIgnoreBlocking || msg.IsDodge || msg.IsDOT) return false;
  // A block set by a script or won by the buff skips the attacker's block penetration.
  if (msg.IsBlocking || EscapesBy("Meta_Blocking", defender, msg)) return true;
  const double usual = UsualRating(attacker, defender);
  // Penetration is drawn before the block, and when it wins the defender's rating is not looked
  // at.
  if (Draw(Excess(msg.BlockingIgnore, msg.BlockingIgnoreRatio, usual))) {
    SetFlag(msg, &HitMessage::IsBlockingIgnore, HitType::BLOCKINGIGNORE, true);
    return false;
  }
  return Draw(Excess(msg.Blocking, msg.BlockingRatio, usual));
}

// Must come after both other checks, since a dodged or blocked hit can't be critical.
bool CheckCriticalHit(FieldObject& defender, HitMessage& msg) {
  if (msg.IsDodge || msg.IsBlocking || msg.IsDOT) return false;
  // A critical hit set beforehand keeps the CriticalRate that the message already has.
  if (msg.IsCritical) return true;
  // The three values are percentage points: 30 + 10 - 15 makes a chance of 0.25. The clamp keeps a
  // high resistance from giving a negative chance.
  const double chance = std::clamp((msg.CriticalHit + msg.AddCriticalRate - defender.GetInt(PropNames::CriticalResist)) * 0.01, 0.0, 1.0);
  if (!Draw(chance)) return false;
  msg.CriticalRate = chance;
  return true;
}

// The skill's boosts.

namespace {

// The attacker's skill, if a boost changes its cooldown. Times are the attacker's seconds.
class Cooldown {
 public:
  // The skill may be missing, for instance when the message names none that the attacker has, so
  // callers test the object before they use it.
  Cooldown(FieldObject& attacker, const HitMessage& msg) : now_(attacker.Time_Total()) { skill_ = attacker.FindSkill(msg.SkillName); }
  explicit operator bool() const { return static_cast<bool>(skill_); }
  void Reduce(double seconds) {
    const double rest = skill_->GetRestCooldown(now_);
    if (rest != seconds) skill_->SetCooldownStamp(now_, rest < seconds ? 0.1 : rest - seconds);
  }
  void Set(double seconds) {
    // Zero or less leaves the running cooldown as it is.
    if (seconds > 0) skill_->SetCooldownStamp(now_, seconds);
  }

 private:
  const double now_;
  Ptr<SkillInstance> skill_;
};

// False if the attacker lacks the skill whose cooldown would change.
bool Boost(std::string_view text, bool byBuff, FieldObject& attacker, HitMessage& msg) {
  const auto [key, value] = Util::StringParserNew::ToStringInt(text);
  if (key == "AddDamageRatio") {
    // A value of 50 gives a factor of 1.5. It is assigned, not multiplied, so of several such
    // boosts the last one counts.
    msg.DamageBoost_Condition = 1 + value / 100.0;
  } else if (key == "AddCriticalTrueDamage") {
    // Boosts by buff tag add up with what the message has, while one by character tag replaces it.
    msg.CriticalTrueDamage = value + (byBuff ? msg.CriticalTrueDamage : 0);
  } else if (key == "AddCriticalDamageRatio" && byBuff) {
    // The order of the conditions matters: 100 with +20 and then 50 percent gives 180, the other
    // way round 170.
    msg.CriticalTrueDamage *= 1 + value * 0.01;
  } else if (key == "AddCriticalRate" && byBuff) {
    msg.AddCriticalRate += value;
  } else if (key == "ReduceCooldown" || key == "SetCooldown") {
    Cooldown cooldown(attacker, msg);
    // Leaves before BoostConditionActive is set, so a skill that isn't there doesn't count as a
    // boost.
    if (!cooldown) return false;
    key == "SetCooldown" ? cooldown.Set(value) : cooldown.Reduce(value);
  }
  // Once this is set, GetDamageBoostByBuffTag no longer tries the character tags.
  msg.BoostConditionActive = true;
  return true;
}

}  // namespace

// Pairs the skill's conditions with its boost values by position. Buff tags of either side are
// tried first and may give several boosts; the character tags of the defender are a fallback that
// gives at most one.
void GetDamageBoostByBuffTag(FieldObject& attacker, FieldObject& defender, HitMessage& msg) {
  static const Sym skillTable{"Skill"}, boostValue{"BoostValue"}, boostByBuffTag{"BoostByBuffTag"}, boostByCharTag{"BoostByCharTag"};
  const auto skill = msg.SkillName.empty() ? nullptr : IES::IESTableManager::GetClass(skillTable, msg.SkillName);
  if (!skill) return;
  const auto values = GetStringArray(*skill, boostValue);
  if (values.empty()) return;

  size_t i = 0;
  for (const Str& condition : GetStringArray(*skill, boostByBuffTag)) {
    const auto [side, tag] = Util::StringParserNew::ToStringString(condition);
    if (side.empty()) continue;
    // One wrong side ends the whole search, the character tags included. Boosts given by earlier
    // conditions stay in the message.
    if (side != "Self" && side != "Enemy") {
      Logger::Log::Debug("GetDamageBoostByBuffTag", "BoostCondition has wrong key");
      return;
    }
    FieldObject& fo = side == "Self" ? attacker : defender;
    // A condition without a value at its index is passed over. If Boost fails, the remaining
    // conditions are dropped as well.
    if (fo.HasBuffTag(tag) && i < values.size() && !Boost(values[i], true, attacker, msg)) return;
    ++i;
  }
  if (msg.BoostConditionActive) return;
  // The character tags use the same list of values, again from its start.
  i = 0;
  for (const Str& tag : GetStringArray(*skill, boostByCharTag)) {
    if (defender.HasTag(tag)) {
      if (i < values.size()) Boost(values[i], false, attacker, msg);
      // The first tag that the defender has decides, even if there is no value for it.
      return;
    }
    ++i;
  }
}

// The hit.

namespace {

// The buff that the skill brings.
void AddSkillBuff(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, HitMessage& msg) {
  static const Sym skillTable{"Skill"}, buffCondition{"BuffCondition"}, buffOverrideProps{"BuffOverrideProps"};
  const auto skill = msg.SkillName.empty() ? nullptr : IES::IESTableManager::GetClass(skillTable, msg.SkillName);
  // Stored before the early returns, so the message has the conditions even when no buff is given.
  if (skill) msg.BuffCondition = GetStringArray(*skill, buffCondition);
  if (!msg.buffActivate || msg.buffName.empty() || msg.buffName == "None") return;
  if (msg.IgnoreBuffWhenAlready && defender->HasBuff(msg.buffName)) return;
  // The properties have to be in the message before the call below takes them from there. Other
  // properties may already be set, and these join them.
  if (skill)
    for (const auto& [key, value] : GetStringIntDictionary(*skill, buffOverrideProps))
      HitMessageExtensions::AddBuffOverrideProp(msg, key, value);
  BuffHelper::AddWithApply(attacker, defender, msg.buffName,
                           {.buffLevel = msg.buffLevel,
                            .applyType = msg.buffType,
                            .applyChance = static_cast<double>(msg.buffRate),
                            .overrideProps = msg.buffOverrideProps});
}

// Whether it is dodged, blocked or critical.
void DrawOutcome(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, HitMessage& msg) {
  // The order is dodge, block, critical. There is no early return after a dodge: the flag set here
  // makes the two later checks answer false.
  if (CheckDodge(*attacker, *defender, msg)) {
    msg.damage = 0;
    ForgetPrecision(msg);
    SetFlag(msg, &HitMessage::IsDodge, HitType::DODGE, true);
    msg.CriticalRate = 0;
    ClearFactors(msg);
    // The roles are swapped: the defender is the sender and the attacker stumbles.
    if (Wins(defender->GetOrDefault(PropNames::PerfectlyDodge))) BuffHelper::AddWithApply(defender, attacker, "Stumble");
  }
  if (CheckBlocking(*attacker, *defender, msg)) {
    ForgetPrecision(msg);
    SetFlag(msg, &HitMessage::IsBlocking, HitType::BLOCK, true);
    // A blocked hit can't be critical, so the damage prepared for that case is dropped. The
    // skill's boosts come later and can still set it.
    msg.CriticalTrueDamage = 0;
    msg.BlockingDamageRatio = defender->Get(PropNames::BlockingDamageRatio);
    // Complete blocking puts 99 in place of the defender's own ratio.
    if (Wins(defender->GetOrDefault(PropNames::CompleteBlocking))) msg.BlockingDamageRatio = 99;
  }
  if (CheckCriticalHit(*defender, msg)) {
    SetFlag(msg, &HitMessage::IsCritical, HitType::CRITICAL, true);
    // Both are kept from before the events, whose handlers may change them in the message.
    const double trueDamage = msg.CriticalTrueDamage, ratio = msg.CriticalTrueDamageRatio;
    // With true damage 100, ratio 0.2 and 30 to add this gives 150. If a handler then raises the
    // ratio to 0.5, the last step adds 100 * 0.3, and the 180 is what a ratio of 0.5 would have
    // given from the start.
    msg.CriticalTrueDamage = trueDamage * (ratio + 1) + msg.AddCriticalTrueDamage;
    ApplyAttack(attacker, defender, ApplyMsg::Attack_IsCritical, &msg);
    ApplyDefense(attacker, defender, ApplyMsg::TakeDamage_IsCritical, &msg);
    // CriticalTrueDamage already has the share of the former ratio.
    msg.CriticalTrueDamage += trueDamage * (msg.CriticalTrueDamageRatio - ratio);
  }
}

// What a hit does besides its damage.
void AddEffects(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, HitMessage& msg) {
  // A reduction of 30 multiplies the factor by 0.7, on top of what items have put there.
  if (msg.IsSplashAttack) msg.DamageReduce_Item *= 1 - defender->Get(PropNames::ReduceDamageSplashAttack) * 0.01;
  // A block withholds the SP and the skill's own buff, but not the buffs by tag, the boosts or the
  // status attacks below.
  if (!msg.IsBlocking) {
    if (msg.RegenSPPerHit != 0) FieldBattleMessage::MpHeal(defender, attacker, msg.RegenSPPerHit, false);
    AddSkillBuff(attacker, defender, msg);
  }
  // This and the boosts look at the buffs that the defender has now, so they stay behind
  // AddSkillBuff.
  BuffHelper::AddBySkillName(attacker, defender, msg.SkillName);
  GetDamageBoostByBuffTag(*attacker, *defender, msg);
  const std::pair<double, const char*> statusAttacks[] = {{msg.StunAttack, "Stun"},   {msg.BleedingAttack, "Bleeding"},
                                                          {msg.SlowAttack, "Slow"},   {msg.PoisonAttack, "Poison"},
                                                          {msg.CurseAttack, "Curse"}, {msg.ExplosionAttack, "ExplosionDebuff"}};
  // Each chance is drawn by itself, so one hit can bring several of these buffs.
  for (const auto& [chance, buff] : statusAttacks)
    if (Wins(chance)) BuffHelper::AddWithApply(attacker, defender, buff);
  if (msg.KbMsg) {
    // The equipment is still told of the knockback, but finds no knockback message in a blocked
    // hit.
    if (msg.IsBlocking) msg.KbMsg = nullptr;
    ApplyAttackEquipment(attacker, defender, ApplyMsg::Attack_Knockback, &msg);
  }
}

}  // namespace

// Fills the message step by step: hit types and ratings, the events that may change them, the
// draws, then the effects. False means that the hit goes no further.
bool Presequence_HIT(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, HitMessage& msg) {
  if (msg.SkillType == ESkillType::ActiveBuff) return false;
  // Such hits only raise their own events; nothing is drawn and no effects are added.
  if (msg.NoDamage) {
    ApplyAttack(attacker, defender, ApplyMsg::Attack_NoDamage, &msg);
    ApplyDefense(attacker, defender, ApplyMsg::TakeDamage_NoDamage, &msg);
    ApplySkillObject(attacker, defender, ApplyMsg::Attack_NoDamage, &msg);
    return false;
  }
  if (defender->HasTag(EFOTag::PC)) {
    const auto weapon = defender->EquippedItem(0);
    if (weapon && weapon->ClassName() == "TestSword_012") return false;
  }
  if (!attacker->HasTag(EFOTag::FieldChar) || !defender->HasTag(EFOTag::FieldChar) || defender->HasTag(EFOTag::Resource)) return false;

  // Each result is stored before the next conversion reads the message, so the order counts. All
  // three come before the draws, as assigning hitType later would wipe the flags set there.
  msg.hitType = DamageMessageExtensions::ConvertDamageTypeToHitType(msg);
  msg.hitType = DamageMessageExtensions::ConvertSkillAttributeToHitType(msg);
  msg.hitType = DamageMessageExtensions::ConvertWeaponAttributeToHitType(msg);
  // The product is positive when the defender looks away from the attacker. With the attacker at
  // 0, the defender at 1 on the same axis and looking further along it, it is 1, a back attack; a
  // hit straight from the side gives 0 and isn't one.
  msg.IsBackAttack = defender->LookDirection() * (defender->Position() - attacker->Position()).Normalize() > 0;
  msg.AttackerLevel = attacker->Level();
  msg.AttackerDistance = BattleFunc::GetDistance(*attacker, *defender);
  // The ratings are copied into the message so that the events below can alter them for this hit
  // alone.
  msg.Dodge = defender->Get(PropNames::Dodge);
  msg.Blocking = defender->Get(PropNames::Blocking);
  msg.CriticalResist = defender->Get(PropNames::CriticalResist);

  // These events precede the draws, because their handlers may change the ratings or settle an
  // outcome in advance.
  ApplyAttack(attacker, defender, ApplyMsg::Attack, &msg);
  ApplyDefense(attacker, defender, ApplyMsg::TakeDamage, &msg);
  ApplySkillObject(attacker, defender, ApplyMsg::Attack, &msg);

  static const Sym damageType{"DamageType"}, powerFix{"MulAttackPowerFix"};
  // An attacker's own damage type overrides the message's, and has to be known before the draws,
  // since the two escaping buffs depend on it.
  if (attacker->ContainsKey(damageType)) msg.damageType = BattleFunc::GetDamageTypeToString(attacker->GetString(damageType));
  msg.mulAtkPower *= attacker->GetOrDefault(powerFix, 1);

  DrawOutcome(attacker, defender, msg);
  if (!msg.IsDodge) AddEffects(attacker, defender, msg);
  // Raised for dodged hits as well, now that the outcome is in the message.
  ApplyAttack(attacker, defender, ApplyMsg::Attack_AfterHitCheck, &msg);
  ApplyDefense(attacker, defender, ApplyMsg::TakeDamage_AfterHitCheck, &msg);
  return Presequence_Common(attacker, defender, msg);
}

}  // namespace ZoneServerLib::Scripting::BattleMsg
