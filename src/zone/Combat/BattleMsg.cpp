/*
 * Turns the attack power in a damage message into the damage that the target gets, together with
 * the ailments, the hate and the marks of a kill. The message is the state that the steps share:
 * each one reads what those before it wrote, and between them the Apply functions let buffs,
 * abilities, items and skill objects change it. Moving a step therefore changes what the later
 * ones see. Presequence_Common sets the order, and the functions in the unnamed namespace do the
 * sums. The defence variants of the Apply functions are the attack variants with the two sides
 * swapped.
 */
#include "zone/Combat/BattleMsg.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/DamageModifiers.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFieldSkillScript.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/SanctumWarExtensions.h"

namespace ZoneServerLib::Scripting::BattleMsg {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;
using HitMaskUtil::HasFlag;

// Buffs, abilities and items of the attacker and the defender.

void ApplyAttackBuffAndAbility(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // Both sides are needed here, unlike for equipment, where only the side that owns the items is
  // checked.
  if (!sender || !target) return;
  FieldObject& fc = *sender;
  // Abilities go first, so buffs see the message as the abilities left it.
  fc.ApplyAbilities(target, msgId, msgBody);
  fc.ApplyBuffs(target, msgId, msgBody);
}
void ApplyDefenseBuffAndAbility(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // The defender becomes the sender, so its own abilities and buffs are asked, with the attacker
  // as their target.
  ApplyAttackBuffAndAbility(target, sender, msgId, msgBody);
}
void ApplyAttackEquipment(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (sender) sender->ApplyItemEquipments(target, msgId, msgBody);
}
void ApplyDefenseEquipment(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  ApplyAttackEquipment(target, sender, msgId, msgBody);
}
void ApplyAttakEquipVidaru(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (attacker) attacker->ApplyVidaruEquipment(defender, msgId, msgBody);
}
void ApplyDefenseEquipVidaru(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  ApplyAttakEquipVidaru(defender, attacker, msgId, msgBody);
}
void ApplyAttackBuff(Ptr<FieldObject> attacker, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // The event has no defender, so the attacker stands as its own target.
  if (attacker) attacker->ApplyBuffs(attacker, msgId, msgBody);
}
void ApplySkillObject(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  const auto hit = As<HitMessage>(msgBody);
  // The map stays null unless there is a HitMessage with a handle and an attacker, so hit and
  // attacker can be used without a check further down. Ticks of damage, which are no HitMessage,
  // end at the check of skillObject.
  const auto map = hit && hit->FieldSkillHandle && attacker ? attacker->CurrentMap() : nullptr;
  const auto skillObject = map ? map->GetFieldObject(hit->FieldSkillHandle) : nullptr;
  if (!skillObject) return;
  if (auto* script = dynamic_cast<IFieldSkillScript*>(skillObject->ScriptClass().get())) {
    script->OnApply(defender, msgId, msgBody);
  } else {
    Logger::Log::Debug("ApplySkillObject", "script is Null - {0}:{1}", attacker->ToString(), hit->SkillName);
  }
}

void ApplyAttack(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // Each group works on the message that the one before has changed: abilities, buffs, items, then
  // Vidaru equipment.
  ApplyAttackBuffAndAbility(attacker, defender, msgId, msgBody);
  ApplyAttackEquipment(attacker, defender, msgId, msgBody);
  ApplyAttakEquipVidaru(attacker, defender, msgId, msgBody);
}
void ApplyDefense(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  ApplyAttack(defender, attacker, msgId, msgBody);
}

void ClearFactors(DamageMessage& msg) {
  // CalcDamage multiplies these factors, so one 0 is enough to bring its product to 0.
  // CalcModifiers may still add to DamageBoost_CP afterwards, but the reductions are only
  // multiplied and stay 0.
  msg.DamageBoost_CP = msg.DamageBoost_Skill = msg.DamageBoost_Ability = msg.DamageBoost_Buff = msg.DamageBoost_Item =
      msg.DamageBoost_Vidaru = msg.DamageBoost_Condition = 0;
  msg.DamageReduce_CP = msg.DamageReduce_Skill = msg.DamageReduce_Ability = msg.DamageReduce_Buff = msg.DamageReduce_Item =
      msg.DamageReduce_Vidaru = 0;
}

// The damage.

double CalcDamageReduce(double attackPower, IMessageTarget& target, const DamageMessage& msg) {
  // A hit that is not accurate loses a random share of its power. With a Value of 0.8 the spread
  // is 0.2; if 0.1 is drawn, a power of 100 falls to 90. Without the row the spread is 1, so
  // nearly all of the power can go.
  if (!msg.IsAccuracy && !msg.IsDOT) {
    static const Sym systemConstant{"SystemConstant"};
    const auto least = IES::IESTableManager::GetClass(systemConstant, SystemConstantNames::MinAttackPowerRatio);
    const double spread = 1 - (least ? least->GetOrDefault(PropNames::Value) : 0);
    attackPower -= std::ceil(Util::RAND::Range(0, spread) * attackPower);
  }
  // ReduceDefenseRatio is the share of the defence that counts. The clamp keeps at least half of
  // it and never raises it.
  double defense = target.Get(PropNames::Defense) * std::clamp(msg.ReduceDefenseRatio, 0.5, 1.0);
  if (msg.IsBlockingIgnore && !msg.IsDOT) defense *= 0.9;
  defense = std::floor(std::max(defense, 0.0));
  // BlockingDamageRatio is the percentage that blocking takes away: 30 leaves 70% of the power.
  const double attack = std::floor(attackPower * (1 - msg.BlockingDamageRatio * 0.01));
  // The share that passes grows with the ratio of attack to twice the defence. An attack of 201
  // against a defence of 100 gives a ratio of 1, so log 2 / log 4 = 0.5 and a result of 100. From
  // a ratio of about 3.4 on, the whole attack passes. The + 1 keeps the divisor above 0 when there
  // is no defence.
  const double passes = std::min(1.0, std::log(std::pow(attack / (defense * 2 + 1), 0.9) + 1) / std::log(4.0));
  return std::floor(std::max(attack * passes, 1.0));
}

namespace {

// An element of a hit: the defender's element that it is strong against, and the ailment that it brings on.
struct Element {
  HitType flag;
  ESkillAttribute attribute;
  EdefenderAttribute weak;
  // Pointers to the fields of the message for this element, null where it has none. Check them
  // before use, as the entry of poison has neither.
  double DamageMessage::*level, DamageMessage::*stackBoost;
};
// The order must match kByAttribute, because CalcModifiers uses the same index for both tables.
const Element kElements[] = {
    {HitType::FIRE, ESkillAttribute::Fire, EdefenderAttribute::Earth, &DamageMessage::FireAttributeLevel,
     &DamageMessage::BoostBurningStackValue},
    {HitType::ICE, ESkillAttribute::Ice, EdefenderAttribute::Fire, &DamageMessage::IceAttributeLevel,
     &DamageMessage::BoostFreezeStackValue},
    {HitType::ELECTRO, ESkillAttribute::Electro, EdefenderAttribute::Ice, &DamageMessage::ElectroAttributeLevel,
     &DamageMessage::BoostShockStackValue},
    {HitType::EARTH, ESkillAttribute::Earth, EdefenderAttribute::Electro, &DamageMessage::EarthAttributeLevel,
     &DamageMessage::BoostSclerosisStackValue},
    {HitType::POISON, ESkillAttribute::Poison, EdefenderAttribute::None, nullptr, nullptr},
    {HitType::HOLY, ESkillAttribute::Holy, EdefenderAttribute::Dark, &DamageMessage::HolyAttributeLevel,
     &DamageMessage::BoostStigmataStackValue},
    {HitType::DARK, ESkillAttribute::Dark, EdefenderAttribute::Holy, &DamageMessage::DarkAttributeLevel,
     &DamageMessage::BoostTerrorStackValue},
};

// By EdefenderAttribute.
double DamageMessage::*const kAgainstDefender[] = {
    nullptr,
    &DamageMessage::BoostDamageFireDefenderAttribute,
    &DamageMessage::BoostDamageIceDefenderAttribute,
    &DamageMessage::BoostDamageElectroDefenderAttribute,
    &DamageMessage::BoostDamageEarthDefenderAttribute,
    &DamageMessage::BoostDamageHolyDefenderAttribute,
    &DamageMessage::BoostDamageDarkDefenderAttribute,
};

// Plants to insects; others have no modifiers.
const DamageModifier* OfRace(ERace race) {
  // Entry 0 of the table belongs to the enum value 1, hence the minus one. The bounds keep the
  // index inside the table.
  return race >= ERace::Plant && race <= ERace::Insect ? &kAgainstRace[static_cast<int32_t>(race) - 1] : nullptr;
}
const DamageModifier* OfGrade(EMonGrade grade) {
  // Both kinds of boss share one entry. Null means no modifier, which the lambdas of CalcModifiers
  // skip.
  switch (grade) {
    case EMonGrade::Common:
      return &kAgainstGrade[0];
    case EMonGrade::Elite:
      return &kAgainstGrade[1];
    case EMonGrade::StageBoss:
    case EMonGrade::FieldBoss:
      return &kAgainstGrade[2];
    default:
      return nullptr;
  }
}
const DamageModifier* OfType(HitType hitType) {
  // The order must match kByType. The first flag found wins, so a hit with both MELEE and MAGIC
  // gets only the modifiers of MELEE.
  const HitType types[] = {HitType::MELEE, HitType::SHOOT, HitType::MAGIC};
  for (size_t i = 0; i < std::size(types); ++i)
    if (HasFlag(hitType, types[i])) return &kByType[i];
  return nullptr;
}

// How many numbers the client shows for the hit.
int32_t CountHits(const DamageMessage& msg) {
  // Falls back to 1 without an event, without its row or without a matching row, as callers
  // multiply flat damage by the count.
  if (msg.SkillObjectEventClassId == 0) return 1;
  static const Sym table{"SkillObjectEvent"}, eventType{"EventType"};
  const auto event = IES::IESTableManager::GetClass(table, msg.SkillObjectEventClassId);
  if (!event) {
    Logger::Log::Error("BattleMsg", "SkillObjectEvent.xml not find ClassId({0}), SkillObjectName({1})", msg.SkillObjectEventClassId,
                       msg.SkillObjectName);
    return 1;
  }
  // Counts the rows in the event's category whose type is HitFont: five rows with two of that type
  // give 2.
  int32_t count = 0;
  for (const auto each : IES::IESTableManager::GetByCategory(table, event->Category()))
    count += each->GetStringOrDefault(eventType) == "HitFont";
  return std::max(count, 1);
}

void CalcModifiers(FieldObject& defender, DamageMessage& msg) {
  // Boosts add up while reductions multiply. Boosts of 10 and 20 add 0.3 to the factor; reductions
  // of 10 and 20 multiply it by 0.9 and 0.8, so by 0.72.
  const auto boost = [&](const DamageModifier* by) {
    if (by) msg.DamageBoost_CP += msg.*by->boost * 0.01;
  };
  const auto reduce = [&](const DamageModifier* by) {
    if (by) msg.DamageReduce_CP *= 1 - msg.*by->reduce * 0.01;
  };
  // The boosts depend on what the defender is, the reductions below on what the attacker is. The
  // type and the elements of the hit count for both.
  boost(OfRace(msg.DefenderRace));
  boost(OfGrade(msg.DefenderGrade));
  if (msg.IsDefenderPC || msg.IsDefenderFellow) boost(kAgainstHuman);
  reduce(OfRace(msg.AttackerRace));
  reduce(OfGrade(msg.AttackerGrade));
  if (msg.IsAttackerPC || msg.IsAttackerFellow) reduce(kAgainstHuman);
  boost(OfType(msg.hitType));
  reduce(OfType(msg.hitType));

  static const Sym defenderAttribute{"DefenderAttribute"};
  const auto attribute = BattleFunc::GetDefenderAttributeToString(defender.GetStringOrDefault(defenderAttribute));
  for (size_t i = 0; i < std::size(kElements); ++i) {
    const Element& element = kElements[i];
    // A hit may carry several element flags, and each one adds its own modifiers.
    if (!HasFlag(msg.hitType, element.flag)) continue;
    boost(&kByAttribute[i]);
    reduce(&kByAttribute[i]);
    // The extra for a weak element needs a level above 0. The null test has to come first, since
    // the last condition reads through the pointer.
    if (!element.level || element.weak != attribute || !(msg.*element.level > 0)) continue;
    // Level 1 adds 0.5 and level 3 adds 1.0 to the factor of the element.
    msg.DamageBoost_Attribute += (msg.*element.level * 25 + 25) * 0.01;
    msg.DamageBoost_Attribute += msg.AddBoostDamageAttribute * 0.01;
    msg.IsWeakAttributeHit = true;
  }
  // Entry 0, for None, is a null pointer and must not be read through.
  if (attribute != EdefenderAttribute::None) msg.DamageBoost_CP += msg.*kAgainstDefender[static_cast<int32_t>(attribute)] * 0.01;
}

void CalcDamage(FieldObject& defender, DamageMessage& msg, int32_t hits) {
  // Has to run before the product below, which uses the factors that it changes.
  CalcModifiers(defender, msg);
  if (!msg.IgnoreDefense) msg.damage = CalcDamageReduce(msg.damage, defender, msg);
  // Each of these two boosts is set to a neutral 1 unless the skill is of its type, so that one
  // product serves for all skills.
  if (msg.SkillType != ESkillType::NormalAttack) msg.BoostDamageNormalAttack = 1;
  if (msg.SkillType != ESkillType::ActiveSkillAttack) msg.BoostDamageActiveSkill = 1;
  msg.damage = msg.damage * msg.mulAtkPower * msg.BoostDamageNormalAttack * msg.BoostDamageActiveSkill * msg.installSkillBoostDamage *
               msg.DamageBoost_CP * msg.DamageBoost_Skill * msg.DamageBoost_Ability * msg.DamageBoost_Item * msg.DamageBoost_Vidaru *
               msg.DamageBoost_Buff * msg.DamageBoost_Condition * msg.DamageBoost_Attribute * msg.DamageReduce_CP * msg.DamageReduce_Skill *
               msg.DamageReduce_Ability * msg.DamageReduce_Item * msg.DamageReduce_Vidaru * msg.DamageReduce_Buff;
  // A hit brought to 0 by its factors ends here and gets no flat damage either.
  if (!(msg.damage > 0)) return;
  // Flat amounts count once for each number shown: an addDamage of 5 with 3 hits adds 15. They
  // come after the product, so no factor scales them.
  if (msg.IsCritical) msg.damage += msg.CriticalTrueDamage * hits;
  msg.damage += msg.addDamage * hits;
  const double less = defender.GetOrDefault(PropNames::ReduceTrueDamage);
  if (less > 0) msg.damage -= less * hits;
  // Flat reduction can't bring a hit that did damage below 1.
  msg.damage = std::max(msg.damage, 1.0);
}

// Ailments.

void StackDebuffs(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, const DamageMessage& msg) {
  if (!(msg.damage > 0)) return;
  // A stack is worth a tenth of the damage, raised by the percentage of its element: a damage of
  // 200 with a boost of 50 gives 30. Poison has no stackBoost and is skipped.
  const double value = msg.damage * 0.1;
  for (const Element& element : kElements) {
    if (!element.stackBoost || !HasFlag(msg.hitType, element.flag)) continue;
    FieldBattleMessage::DebuffStack(attacker, defender, ToInt(value * (1 + msg.*element.stackBoost * 0.01)), element.attribute);
  }
}

// Passes the target's debuffs on to the attacker's other enemies near by, at most every 10 seconds.
void SpreadDebuffs(FieldObject& attacker, FieldObject& defender) {
  static const Sym lastTime{"LastDebuffSpreadTime"};
  // The time is kept on the attacker, so all six ailments and all its targets share one wait.
  if (attacker.Time_Total() <= attacker.GetIntOrDefault(lastTime) + 10) return;
  const std::pair<const char*, Sym> spreads[] = {{"Burning", PropNames::BurningSpread},   {"FreezeSlow", PropNames::FreezeSpread},
                                                 {"Shock", PropNames::ShockSpread},       {"Sclerosis", PropNames::SclerosisSpread},
                                                 {"Stigmata", PropNames::StigmataSpread}, {"Terror", PropNames::TerrorSpread}};
  // The order of the list matters: only the first ailment that the defender has and the attacker
  // has a chance for is tried.
  for (const auto& [buff, spread] : spreads) {
    const int32_t chance = attacker.GetIntOrDefault(spread);
    if (chance < 1 || !defender.HasBuffGroup(buff)) continue;
    // A failed draw ends the attempt without setting the time, so the next hit may try again.
    if (Util::RAND::RangeInt(0, 100) >= chance) return;
    int32_t given = 0;
    for (const auto fc : attacker.EnumerateFieldCharByRelation(defender.Position(), 3, "Enemy")) {
      // Those who already have the buff are passed over and don't count towards the three.
      if (fc->HasBuff(buff)) continue;
      // The defender is passed as the source, but the level and the handle of the caster are the
      // attacker's.
      BuffHelper::AddWithApply(&defender, fc, buff, {.casterLevel = attacker.Level(), .casterHandle = attacker.Handle()});
      if (++given == 3) break;
    }
    attacker.Set(lastTime, attacker.Time_Total());
    return;
  }
}

void CalcHate(FieldObject& attacker, DamageMessage& msg) {
  // A value that was set earlier is kept and only scaled below.
  if (msg.hateValue == 0) {
    if (msg.SkillType == ESkillType::ActiveTaunt) {
      // A taunt has its factors cleared, so its hate comes from the attacker's stats instead of
      // the damage: 101 + 50 gives 76, and a mulHateValue of 2 makes it 152.
      const double power = attacker.GetOrDefault(PropNames::AttackPower) + attacker.GetOrDefault(PropNames::Defense);
      msg.hateValue = std::ceil(std::ceil(power * 0.5) * msg.mulHateValue);
    } else {
      msg.hateValue = msg.damage + DamageMessageExtensions::SumOfExtraDamages(msg);
    }
  }
  // ReduceHateRatio is the share that stays, not the share taken off: 0.3 keeps 30% of the hate.
  msg.hateValue = std::ceil(std::clamp(msg.ReduceHateRatio, 0.0, 1.0) * (std::max(0.0, msg.HateRatio) * msg.hateValue));
  // Damage brings at least 1 hate, even when the ratios bring it to 0.
  if (!(msg.hateValue > 0)) msg.hateValue = msg.damage > 0 ? 1 : 0;
}

// Reduces the damage so that 1 HP is left. Each number that is shown on its own takes 1 as long as there is enough.
void LeaveAlive(FieldObject& defender, DamageMessage& msg) {
  // With 5 HP and three extra damages, rest starts at 4, the extras take 1 each and the main
  // damage gets the last 1. With 3 HP the extras become 1, 1 and 0, and the main damage 0.
  double rest = defender.HP() - 1;
  for (size_t i = 0; i < msg.ExtraDamages.size(); ++i) {
    const int32_t damage = rest >= 1;
    msg.ExtraDamages.At(i) = damage;
    rest -= damage;
  }
  msg.damage = rest;
}

}  // namespace

bool Presequence_Common(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, DamageMessage& msg) {
  // Nothing has been changed or reported yet when this returns false.
  if (msg.IsInvulnerable) return false;
  if (!attacker || !defender) {
    Logger::Log::Warn("BattleMsg", "PreRecv_CombatSequence - {0} is null", attacker ? "defenderFO" : "attackerFO");
    return false;
  }
  // Copies the defender's reductions into the message, where CalcModifiers looks for them, so it
  // must come before CalcDamage.
  ForEachDamageModifier([&](const DamageModifier& each) { msg.*each.reduce = defender->GetOrDefault(each.reduceName); });
  if (msg.SkillType == ESkillType::ActiveSkillDebuff || msg.SkillType == ESkillType::ActiveTaunt) ClearFactors(msg);
  const int32_t hits = CountHits(msg);
  if (!msg.IsDodge) CalcDamage(*defender, msg, hits);

  // These events see the calculated damage and may still change it before ailments, hate and the
  // kill are worked out from it.
  ApplyAttack(attacker, defender, ApplyMsg::Attack_AfterCalc, &msg);
  ApplyDefense(attacker, defender, ApplyMsg::TakeDamage_AfterCalc, &msg);
  ApplySkillObject(attacker, defender, ApplyMsg::Attack_AfterCalc, &msg);

  // Ailments use the damage as it is here, before Death, TrueDamage and HPCount replace it.
  if (!msg.IsDodge && !msg.IsBlocking && !msg.IgnoreDebuffStack && !(msg.TrueDamage > 0)) {
    StackDebuffs(attacker, defender, msg);
    SpreadDebuffs(*attacker, *defender);
  }

  if (msg.SkillType != ESkillType::NormalAttack) HitMaskUtil::AddFlag(msg.hitType, HitType::SKILL);
  if (msg.SkillType == ESkillType::ActiveSkillDebuff) HitMaskUtil::AddFlag(msg.hitType, HitType::NODIGIT);
  if (msg.SkillType == ESkillType::ActiveTaunt) HitMaskUtil::AddFlag(msg.hitType, HitType::TAUNT);

  // The order sets which rule wins: TrueDamage replaces the damage of Death, and HPCount then cuts
  // either to 1 unless it is a suicide. The + 1 puts the damage above the HP that are left.
  if (msg.Death) msg.damage = defender->HP() + 1;
  if (msg.TrueDamage > 0) msg.damage = msg.TrueDamage;
  if (msg.HPCount >= 1 && msg.damage > 0 && !msg.IsSuicide) {
    msg.damage = 1;
    for (size_t i = 0; i < msg.ExtraDamages.size(); ++i) msg.ExtraDamages.At(i) = 1;
  }
  // Leaves at least 1 for each number shown: a damage of 2 with 3 hits becomes 3.
  if (msg.damage > 0 && msg.damage < hits) msg.damage = hits;
  // Taken from the damage as it stands now, so what the events below or LeaveAlive change no
  // longer alters the hate.
  CalcHate(*attacker, msg);
  ApplyDefenseEquipVidaru(attacker, defender, ApplyMsg::TakeDamage_Last, &msg);

  // The extra damages count towards the kill, so a main damage below the HP can be enough.
  if (msg.damage + DamageMessageExtensions::SumOfExtraDamages(msg) >= defender->GetInt(PropNames::HP)) {
    msg.IsTargetKill = true;
    static const Sym noDieMode{"NoDieMode"};
    // Cut before the events below, so that they see the reduced damage.
    if (defender->GetBoolOrDefault(noDieMode)) LeaveAlive(*defender, msg);
    Kv7::Script::SanctumWarExtensions::SanctumWar_Setting(*defender, *attacker);
    ApplyAttackBuffAndAbility(attacker, defender, ApplyMsg::Attack_BeforeKill, &msg);
    ApplyAttackEquipment(attacker, defender, ApplyMsg::Attack_BeforeKill, &msg);
    ApplySkillObject(attacker, defender, ApplyMsg::Attack_BeforeKill, &msg);
    ApplyDefenseBuffAndAbility(attacker, defender, ApplyMsg::TakeDamage_BeforeDeath, &msg);
    HitMaskUtil::AddFlag(msg.hitType, HitType::DEAD);
  }
  // Sent whether or not the target dies, after the flags of a kill are set.
  ApplyAttackBuffAndAbility(attacker, defender, ApplyMsg::Attack_End, &msg);

  static const Sym totalHitCount{"TotalHitCount"};
  // Extra damages and the numbers of the main damage are added up: 2 extras and 3 hits raise the
  // count by 5. Dodged hits count too.
  defender->Set(totalHitCount, defender->GetIntOrDefault(totalHitCount) + static_cast<int32_t>(msg.ExtraDamages.size()) + hits);
  // LeaveAlive gives a negative rest when the target has less than 1 HP, and the contribution must
  // not shrink by it.
  if (msg.damage < 0) msg.damage = 0;
  FieldObjectExtensions::AddContribution(defender, attacker, msg.damage);
  return true;
}

}  // namespace ZoneServerLib::Scripting::BattleMsg
