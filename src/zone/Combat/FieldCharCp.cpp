/*
 * Computes character stats from a table that pairs each property name with a formula. A formula
 * gets a Character, which joins the live object with the table row, so that one function can serve
 * many stats through the names derived from the row. The usual path picks a starting value (fixed,
 * player, fellow or monster), applies equipment and abilities, then buffs, and at last rounds and
 * clamps. Formulas read other stats of the same object, as RegenHP reads MaxHP, so a new
 * dependency must not close a circle. The table's order matters, because the common stats and the
 * player stats are bound as two ranges of it.
 */
#include "zone/Combat/FieldCharCp.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/FormulaTable.h"

namespace ZoneServerLib::Scripting::FieldCharCp {

using namespace ServiceCommon::IESNames::PropNames;

// "Buff" must stay out of this list: formulas apply it in a separate step after this filter, and
// would otherwise count each buff twice.
const Seq<Str> GetInChildrenDefaultFilter{
    "Ability", "Item", "Skill", "Vidaru", "CharacterTitle", "VidaruInventory", "FellowInventory", "FurnitureInventory", "ItemOption"};
const Seq<Str> GetInChildrenFellowFilter{"Ability", "Skill"};

namespace {

const Seq<Str> kItem{"Item"}, kBuff{"Buff"}, kAbility{"Ability"}, kSkill{"Skill"}, kItemOption{"ItemOption"};
// All kinds of children except buffs, which are added separately, and item options, which are subtracted.
const Seq<Str> kCooldown{"Ability",           "Item", "Skill", "Vidaru", "CharacterTitle", "VidaruInventory", "FellowInventory",
                         "FurnitureInventory"};

const Sym kHPCount{"HPCount"}, kMonsterGrade{"MonsterGrade"}, kNpcType{"NpcType"}, kMaxHPFix{"MaxHPFix"}, kCriticalHit0{"CriticalHit0"},
    kMulConsumeMPRatio{"MulConsumeMPRatio"}, kBossCard{"BossCardMulSkillCastingDuration"}, kJobCategory{"JobCategory"},
    kOwnerAttackPower{"OwnerAttackPower"}, kMPType{"MPType"}, kStatusCategoryName{"StatusCategoryName"}, kCharLevel{"CharLevel"},
    kCharacterCategory{"CharacterCategory"}, kBaseRegenSP{"BaseRegenSP"}, kBaseAttackSpeed{"BaseAttackSpeed"},
    kBaseAttackCoolDown{"BaseAttackCoolDown"}, kBaseMaxTargetRange{"BaseMaxTargetRange"};

// NaN passes, so that the object reports the formula and keeps the old value.
double AtLeast(double low, double value) { return value < low ? low : value; }
// Like AtLeast, lets NaN through, because a comparison with NaN is false; std::clamp or swapped
// operands could hide it.
double AtMost(double high, double value) { return value > high ? high : value; }
double Between(double low, double high, double value) { return AtLeast(low, AtMost(high, value)); }
// Rounded up, never negative.
double Points(double value) { return AtLeast(0, std::ceil(value)); }
// Rounded up to two decimals.
double Hundredths(double value) { return std::ceil(value * 100) / 100; }

// Declared early because Stat's formula type takes a Character, while Character holds a reference
// to a Stat.
struct Character;
using Formula = double (*)(const Character&);

// A stat and the names of its inputs.
struct Stat {
  Sym name;
  Formula formula;
  // For Accuracy these are MulAccuracy, AddAccuracy, FixedAccuracy, BaseAccuracy, AccuracyFix,
  // JobMulAccuracy and BaseMulAccuracy, in this order.
  Sym mul, add, fixed, base, fix, job, item;

  // A few stats read modifiers of another name, `modified`.
  Stat(std::string_view stat, Formula formula_, std::string_view modified = {})
      : name(stat),
        formula(formula_),
        fixed(Join("Fixed", stat)),
        base(Join("Base", stat)),
        fix(Join(stat, "Fix")),
        job(Join("JobMul", stat)),
        item(Join("BaseMul", stat)) {
    // Only the Mul and Add names follow `modified`. BoostInstallSkillDamage thus reads
    // MulInstallSkillDamage and AddInstallSkillDamage, but still FixedBoostInstallSkillDamage.
    if (modified.empty()) modified = stat;
    mul = Join("Mul", modified);
    add = Join("Add", modified);
  }
  double Calculate(const IESObject& ies) const;

 private:
  static Sym Join(std::string_view a, std::string_view b) { return Sym(std::string(a).append(b)); }
};

// A character while one of its stats is computed.
struct Character {
  // Both members are references, so a Character must not outlive the calculation that made it.
  const IESObject& ies;
  const Stat& stat;

  double Sum(Sym key, const Seq<Str>& filter) const { return ies.GetInChildrenSum(key, filter); }
  // Adds up the children's values under the stat's own name: for MaxHP with kItem, the MaxHP of
  // the items. The Mul and Add modifiers are separate properties and come in through Apply.
  double Sum(const Seq<Str>& filter) const { return Sum(stat.name, filter); }
  // The character's own Mul and Add values take part in each call, not only those of the children
  // in the filter. A formula that calls Equip and then Buff therefore applies them in both steps.
  double Apply(double value, const Seq<Str>& filter) const { return ApplyChildrenValue(ies, stat.mul, stat.add, value, filter); }
  // Equip applies equipment, abilities and the like; Buff applies the buffs.
  double Equip(double value) const { return Apply(value, GetInChildrenDefaultFilter); }
  double Buff(double value) const { return Apply(value, kBuff); }
  // The factor by which the character's items multiply the stat.
  double ItemFactor() const {
    // The items' percentages are added before they become one factor: 10 and 15 give 1.25, not 1.1
    // * 1.15. Without such items the factor is 1.
    int32_t sum = 0;
    for (const auto& child : ies.GetChildren())
      if (child->IdSpace() == "Item") sum += child->GetIntOrDefault(stat.item);
    return 1 + sum * 0.01;
  }

  // The lower limit of 1 keeps `level - 1` from going negative, where std::pow with a fractional
  // exponent would give NaN. The name is qualified because plain Level means this method here.
  double Level() const { return AtLeast(1, ies.Get(ServiceCommon::IESNames::PropNames::Level)); }
  // The presence of the property decides, not its value, so a fixed value of 0 also replaces the
  // usual calculation. Formulas that check this still apply buffs to the fixed value.
  bool IsFixed() const { return ies.ContainsKey(stat.fixed); }
  double Fixed() const { return ies.GetOrDefault(stat.fixed); }
  bool IsPlayer() const { return ies.IdSpace() == "PC"; }
  bool IsFellow() const { return ies.GetStringOrDefault(kNpcType) == "Fellow"; }
  // The starting value comes from the fellow's status category, rank and level, and from the name
  // of the stat, so one function covers the stats that fellows have.
  double FellowBase() const {
    return PureFormula::Pure::GetFellowStatus(ies.GetStringOrDefault(kStatusCategoryName), ies.GetIntOrDefault(Rank), Level(), stat.name);
  }
  // Of the children, only abilities modify a fellow's value at this point; buffs follow in the
  // formula.
  double Fellow() const { return Apply(FellowBase(), kAbility); }
  // A monster's value by its level, which the table's rows of the level multiply.
  double LevelCurve(double perLevel, double first) const {
    // At level 1 the power is 0 and the result is `first`. With 25 and 50, level 11 gives about
    // 10.47 * 25 + 50, or 312, before the table and the fix.
    const double level = Level();
    double value = std::pow(level - 1, 1.02) * perLevel + first;
    for (const auto& row : IES::IESTableManager::GetByCategory("MonsterLevelStatBoost", "MonsterStatBoost"))
      if (row->GetInt(kCharLevel) == level) value *= row->Get(stat.name);
    // The fix is a factor, not an addend, so a value of 0 makes the whole stat 0.
    return value * ies.Get(stat.fix);
  }
};

// Defined down here because Character has to be complete before one can be created. Nothing is
// cached in the Stat, so the same row serves every object.
double Stat::Calculate(const IESObject& ies) const { return formula({ies, *this}); }

// The stat that a player's class fights with.
int32_t ClassStat(const Character& c) {
  // A class that isn't listed gets an empty key and thus 0, which leaves its attack at the plain
  // value for its level.
  const Str name = c.ies.ClassName();
  const Sym key = name == "Warrior" || name == "Scout" ? Strength
                  : name == "Mage"                     ? Intelligence
                  : name == "Archer"                   ? Dexterity
                  : name == "Cleric"                   ? Willpower
                                                       : Sym();
  return key ? c.ies.GetIntOrDefault(key) : 0;
}
// A player's attack and defence by level, raised by a stat's percentage.
double ByLevel(const Character& c, double percent) {
  // The percentage is rounded up on its own: level 10 has a base of 40, and 12 percent of it is
  // 4.8, which counts as 5 and gives 45.
  const double base = 3 * c.Level() + 10;
  return base + std::ceil(base * percent * 0.01);
}
// The level's baseline for ratings: a rating that equals it has no effect.
double Baseline(const Character& c) { return 10 * c.Level() + 100; }

// Level and primary stats.

double CalcLevel(const Character& c) {
  // The level follows from the experience and its type through the "Exp" table. Stats that grow by
  // level read the result, so a change here moves nearly all of a player's values.
  return PureFormula::Pure::CalcLevel(IES::IESTableManager::GetTable("Exp"), c.ies.GetLong(Exp), c.ies.GetString(ExpType));
}

// Serves all six primary stats; the row's name selects the column of the table and the modifiers.
double Primary(const Character& c) {
  const double level = c.Level();
  double value = 0;
  // The first row for the job category and level wins. Without one the stat starts at 0, and items
  // and modifiers can still raise it.
  for (const auto& row : IES::IESTableManager::GetByCategory("StatBonus", c.ies.GetStringOrDefault(kJobCategory))) {
    if (row->GetInt(kCharLevel) != level) continue;
    value = row->GetInt(c.stat.name);
    break;
  }
  // The job's percentage multiplies what items and equipment modifiers have already given, but not
  // the buffs. A table value of 20, items of 5 and a job bonus of 10 make 27.5, rounded up to 28
  // if nothing else applies.
  value = c.Equip(value + c.Sum(kItem)) * (1 + c.ies.GetIntOrDefault(c.stat.job) * 0.01);
  return Points(c.Buff(value));
}

// Attack, defence and ratings.

double CalcAttackPower(const Character& c) {
  const auto monster = [&] {
    // A base value given for the monster goes before the level curve, and the level table and the
    // fix don't touch it.
    if (c.ies.GetInt(c.stat.base) != 0) return c.ies.Get(c.stat.base);
    const Str name = c.ies.ClassName();
    // These two fight with the attack power noted from their owner, so their own level has no
    // influence.
    if (name == "breakingwheel" || name == "breakingwheelhuge") return c.ies.GetOrDefault(kOwnerAttackPower);
    return c.LevelCurve(25, 50);
  };
  // The order of the cases matters: a fixed value goes before any kind of character. Whatever the
  // case, buffs come last and the result is a whole number of at least 0.
  return Points(c.Buff(c.IsFixed()    ? c.Fixed()
                       : c.IsPlayer() ? c.Equip(ByLevel(c, ClassStat(c)) + c.Sum(kItem))
                       : c.IsFellow() ? c.Fellow()
                                      : monster()));
}

// There is no share by level or class here, so without items, modifiers or a fixed value the
// result is 0.
double CalcAddDamage(const Character& c) { return Points(c.Buff(c.IsFixed() ? c.Fixed() : c.Equip(c.Sum(kItem)))); }

// Healing belongs to Clerics, by class name for players and by category for fellows. For others
// the value before buffs is 0, yet a buff with AddHealPower can still raise it.
double CalcHealPower(const Character& c) {
  const auto player = [&] {
    if (c.ies.ClassName() != "Cleric") return 0.0;
    // The items' AttackPower counts besides their HealPower. At level 10 with 20 Willpower the
    // part without items is 50 + 200 = 250.
    return c.Equip(5 * c.Level() + 10 * c.ies.GetIntOrDefault(Willpower) + c.Sum(AttackPower, kItem) + c.Sum(kItem));
  };
  const auto fellow = [&] { return c.ies.GetStringOrDefault(kCharacterCategory) == "Cleric" ? c.Fellow() : 0.0; };
  return Points(c.Buff(c.IsFixed() ? c.Fixed() : c.IsPlayer() ? player() : c.IsFellow() ? fellow() : 0));
}

// Works like attack power, but the percentage is Constitution for every class, and a fellow's
// skills modify the value on top of its abilities.
double CalcDefense(const Character& c) {
  const auto monster = [&] { return c.ies.GetInt(c.stat.base) != 0 ? c.ies.Get(c.stat.base) : c.LevelCurve(25, 50); };
  return Points(c.Buff(c.IsFixed()    ? c.Fixed()
                       : c.IsPlayer() ? c.Equip(ByLevel(c, c.ies.Get(Constitution)) + c.Sum(kItem))
                       : c.IsFellow() ? c.Apply(c.Fellow(), kSkill)
                                      : monster()));
}

// Shared by Accuracy, Dodge, BlockingIgnore and Blocking. Players start from the level's baseline,
// and so do monsters without a base value, which makes equal levels cancel out in Rate.
double Rating(const Character& c) {
  const auto monster = [&] {
    const int32_t base = c.stat.name == Blocking ? c.ies.GetInt(c.stat.base) : c.ies.GetIntOrDefault(c.stat.base);
    // The fix multiplies the base value too, unlike in attack and defence, and counts as 1 when it
    // is absent.
    return (base != 0 ? base : Baseline(c)) * c.ies.GetOrDefault(c.stat.fix, 1);
  };
  // BaseMul percentages of items act on baseline and item ratings together, before the Mul and Add
  // modifiers do.
  return Points(c.Buff(c.IsFixed()    ? c.Fixed()
                       : c.IsPlayer() ? c.Equip((Baseline(c) + c.Sum(kItem)) * c.ItemFactor())
                       : c.IsFellow() ? c.Fellow()
                                      : monster()));
}

// The excess over the level's usual rating.
template <const Sym& rating>
double Rate(const Character& c) {
  // At level 10 the baseline is 200, so a rating of 300 gives 0.5, while 200 or less gives 0. The
  // upper limit of 0.95 is reached at 390. The rating is a template argument because a row can
  // only hold a plain function pointer.
  return Between(0, 0.95, c.ies.GetOrDefault(rating) / Baseline(c) - 1);
}

// In percent. A player has 30 before items and modifiers, and nothing lifts the result above 50.
// Rounding goes up: 42.341 becomes 42.35.
double CalcBlockingDamageRatio(const Character& c) {
  const double value = c.Buff(c.IsFixed()    ? c.Fixed()
                              : c.IsPlayer() ? c.Equip(c.Sum(kItem) + 30)
                              : c.IsFellow() ? c.Fellow()
                                             : c.ies.Get(c.stat.base));
  return Between(0, 50, Hundredths(AtMost(50, value)));
}

double CalcCriticalHit(const Character& c) {
  // This buff forces 0 before anything else is looked at, so it also beats a fixed value and other
  // buffs.
  if (c.Sum(kCriticalHit0, kBuff) >= 1) return 0;
  const auto monster = [&] {
    const int32_t base = c.ies.GetInt(c.stat.base);
    // A monster without a base value gets 10, the same number that players start from.
    return base != 0 ? base : 10;
  };
  return Between(0, 1000,
                 Hundredths(c.Buff(c.IsFixed()    ? c.Fixed()
                                   : c.IsPlayer() ? c.Equip((c.Sum(kItem) + 10) * c.ItemFactor())
                                   : c.IsFellow() ? c.Fellow()
                                                  : monster())));
}

// Unlike the critical hit there is no starting 10 and no item factor; a character without any
// source of resistance has 0.
double CalcCriticalResist(const Character& c) {
  return Between(0, 1000,
                 Hundredths(c.Buff(c.IsFixed()    ? c.Fixed()
                                   : c.IsPlayer() ? c.Equip(c.Sum(kItem))
                                   : c.IsFellow() ? c.Fellow()
                                                  : c.ies.GetInt(c.stat.base))));
}

double CalcCriticalTrueDamage(const Character& c) {
  // The exponent grows with the level, from 1.004 at level 1 to 1.04 at level 10. Level 1 gives
  // 120 * 0.025 + 50 = 53 before items and modifiers.
  const auto player = [&] {
    const double level = c.Level();
    const double power = std::pow(level - 1, 0.004 * level + 1);
    return c.Equip(std::ceil((power * 60 + 120) * 0.025 + 50) + c.Sum(kItem));
  };
  const auto monster = [&] {
    // Grows in a straight line, without the level table: level 1 gives 1.2 * 280 * 0.05 = 16.8,
    // rounded up to 17.
    return c.ies.GetInt(c.stat.base) != 0 ? c.ies.Get(c.stat.base) : std::ceil((0.2 * c.Level() + 1) * 280 * 0.05);
  };
  return Points(c.Buff(c.IsFixed() ? c.Fixed() : c.IsPlayer() ? player() : c.IsFellow() ? c.Fellow() : monster()));
}

// Pools, regeneration, speeds.

double CalcMaxHP(const Character& c) {
  // Each level adds 40 percent of the base: a base of 100 at level 10 gives 100 + 400 = 500. Items
  // add their points before the item factor multiplies the whole.
  const auto player = [&] {
    const double base = c.ies.Get(c.stat.base);
    return c.Equip((base + base * 0.4 * c.ies.Get(Level) + c.Sum(kItem)) * c.ItemFactor());
  };
  const auto monster = [&] {
    const double base = c.ies.Get(c.stat.base);
    return base != 0 ? base : c.LevelCurve(100, 400);
  };
  const double value = c.Buff(c.IsFixed() ? c.Fixed() : c.IsPlayer() ? player() : c.IsFellow() ? c.Fellow() : monster());
  // A positive HPCount replaces everything computed above, including a fixed value and buffs. The
  // lower limit of 1 keeps the maximum from ever being 0.
  const int32_t hits = c.ies.GetIntOrDefault(kHPCount);
  return AtLeast(1, std::ceil(hits > 0 ? hits : value));
}

// Here the items' MaxMP is a percentage, not points: a base of 200 with items of 15 gives 230.
// Fellows and monsters start from 0, so only a fixed value or modifiers give them MP.
double CalcMaxMP(const Character& c) {
  return Points(c.Buff(c.IsFixed() ? c.Fixed() : c.IsPlayer() ? c.Equip(c.ies.GetOrDefault(c.stat.base) * (1 + c.Sum(kItem) * 0.01)) : 0));
}

// Before modifiers, players regain 0.5 percent of MaxHP and fellows 3 percent: 5 and 30 of 1000.
// MaxHP is read as a finished stat, so its own buffs already count in it.
double CalcRegenHP(const Character& c) {
  const auto player = [&] { return c.Equip((c.ies.GetInt(MaxHP) * 0.005 + c.Sum(kItem)) * c.ItemFactor()); };
  return Points(c.Buff(c.IsFixed()    ? c.Fixed()
                       : c.IsPlayer() ? player()
                       : c.IsFellow() ? c.Apply(c.ies.GetInt(MaxHP) * 0.03, kAbility)
                                      : c.ies.GetInt(c.stat.base)));
}

double CalcRegenSP(const Character& c) {
  const auto player = [&] {
    const Str type = c.ies.GetString(kMPType);
    // The same two types that MPUpdate regenerates; for other types only buffs or a fixed value
    // give a number here.
    if (type != "Mana" && type != "DivinePower") return 0.0;
    // BoostRegenSP multiplies after the equipment modifiers, and the buffs are applied to the
    // product.
    return c.Equip(c.Sum(kItem) + c.ies.GetIntOrDefault(kBaseRegenSP)) * c.ies.Get(BoostRegenSP);
  };
  return Points(c.Buff(c.IsFixed() ? c.Fixed() : c.IsPlayer() ? player() : 0));
}

// The result is a factor: item options of 20 give 1.2, and -100 or less gives 0.
double CalcBoostRegenSP(const Character& c) { return AtLeast(0, c.Sum(kItemOption) * 0.01 + 1); }
// Only buffs count. A sum of -30 gives 0.7, and the limit keeps a large reduction from turning the
// cost into a gain.
double CalcConsumeMPRatio(const Character& c) { return AtLeast(0, c.Sum(kMulConsumeMPRatio, kBuff) * 0.01 + 1); }

double CalcMoveSpeed(const Character& c) {
  // An override is returned as it stands: no buffs, no limit of 20, and no division by 1000, so it
  // has to be in the unit of the result.
  if (const double given = c.ies.GetOrDefault(OverrideMoveSpeed); given > DBL_MIN) return given;
  const auto other = [&] {
    const double base = c.ies.Get(BaseMoveSpeed);
    // A fellow's abilities and skills change its speed, but those of a monster don't; buffs count
    // for both.
    return c.IsFellow() ? c.Apply(base, GetInChildrenFellowFilter) : base;
  };
  const double value = c.Buff(c.IsFixed()    ? c.Fixed()
                              : c.IsPlayer() ? c.Equip(c.ies.GetInt(JobMoveSpeed) * (1 + c.Sum(kItem) * 0.01))
                                             : other());
  // The inputs are in thousandths, so 5000 gives 5.
  return Between(0, 20, value * 0.001);
}

// Attacks in a second, from the milliseconds that one takes.
double CalcAttackSpeed(const Character& c) {
  double time, value;
  if (c.IsFixed()) {
    time = value = c.Fixed();
    // A fixed time of 0 has to leave here, since the last line divides by it.
    if (time == 0) return 0;
  } else if (c.IsPlayer()) {
    time = c.ies.GetInt(JobAttackSpeed);
    // Each point of Agility adds 0.3 percent to the speed, so 100 points give a factor of 1.3.
    // `value` is the time scaled up by the speed factor, not a shorter time.
    value = c.Equip((1 + c.ies.Get(Agility) * 0.003) * time * (1 + c.Sum(kItem) * 0.01));
  } else {
    time = c.ies.GetOrDefault(kBaseAttackSpeed) + c.ies.GetOrDefault(kBaseAttackCoolDown);
    value = c.IsFellow() ? c.Apply(time, kAbility) : time;
  }
  // The first division turns `value` back into the speed factor, and 1000 / time is the number of
  // attacks in a second. A time of 1000 and a value of 1200 give 1.2. The result stops at 4.
  return Between(0, 4, c.Buff(value) / time / time * 1000);
}

// Buffs, fixed values and rounding play no part here, and monsters and fellows keep their base
// range unmodified.
double CalcMaxTargetRange(const Character& c) {
  return AtLeast(0, c.IsPlayer() ? c.Equip(c.ies.Get(JobMaxTargetRange)) : c.ies.Get(kBaseMaxTargetRange));
}

// A figure to compare characters by. Buffs don't count, and Agility and Constitution count for more than in a fight.
double CalcOverAllPoint(const Character& c) {
  // These rows only lend their names to `part`. Their formula is null, so Calculate must not be
  // called on them. Being static, they join their names once.
  static const Stat attackPower("AttackPower", {}), defense("Defense", {}), accuracy("Accuracy", {}), dodge("Dodge", {}),
      blockingIgnore("BlockingIgnore", {}), blocking("Blocking", {});
  const auto part = [&](const Stat& stat, double value) {
    // A Character for the other stat makes Equip and Sum read that stat's modifiers and not those
    // of OverAllPoint.
    const Character of{c.ies, stat};
    return Points(of.Equip(value + of.Sum(kItem)));
  };
  const double baseline = Baseline(c), agility = c.ies.Get(Agility), constitution = c.ies.Get(Constitution);
  // Raises a rating as ByLevel raises attack: a baseline of 200 with 15 Agility gives 230. Rating
  // itself leaves both stats out.
  const auto raised = [&](double percent) { return baseline + std::ceil(baseline * percent * 0.01); };
  return std::ceil(PureFormula::ItemUtil::GetOverAllPoint(
      part(attackPower, ByLevel(c, ClassStat(c))), part(defense, ByLevel(c, constitution)), part(accuracy, baseline),
      part(dodge, raised(agility)), part(blockingIgnore, baseline), part(blocking, raised(constitution))));
}

// Modifiers.

double OfItemOptions(const Character& c) { return c.Sum(kItemOption); }
double OfItems(const Character& c) { return c.Sum(kItem); }
double OfAbilities(const Character& c) { return c.Sum(kAbility); }
// Item options count here together with items and abilities, as the default filter holds them;
// buffs don't.
double OfAll(const Character& c) { return c.Sum(GetInChildrenDefaultFilter); }
double OfAllRoundedUp(const Character& c) { return std::ceil(OfAll(c)); }

double Resistance(const Character& c) {
  double value = 5 * c.Level() + 10;
  if (c.ies.IdSpace() == "Npc" && c.ies.ContainsKey(kMonsterGrade)) {
    if (!c.IsFellow()) {
      const Str grade = c.ies.GetString(kMonsterGrade);
      const double fix = c.ies.GetOrDefault(kMaxHPFix);
      // A named grade goes before MaxHPFix, which only counts for other grades. At level 10 the
      // start is 60, so an Elite has 180, a StageBoss 300 and a FieldBoss 600. Fellows keep 60.
      value *= grade == "Elite" ? 3 : grade == "FieldBoss" ? 10 : grade == "StageBoss" ? 5 : fix > 0 ? fix : 1;
    }
  } else if (c.IsPlayer()) {
    value = c.Equip(value + c.Sum(kItem));
  }
  return Points(c.Buff(value));
}

// Only "Add" modifiers count: there is no base value to multiply.
double Percentage(const Character& c) { return Hundredths(c.Equip(0)); }
// Adds the children's ReduceDamageMagicType to the element's own reduction, so protection from
// magic also works against the elements that use this formula.
double ElementReduction(const Character& c) { return Hundredths(c.Equip(0) + c.Sum(ReduceDamageMagicType, GetInChildrenDefaultFilter)); }
// Unlike in Percentage, the items' sum is a base value, so Mul modifiers have something to
// multiply.
double AgainstAttribute(const Character& c) { return Hundredths(c.Equip(c.Sum(kItem))); }

// The factor from buffs multiplies with the one from everything else.
double Reward(const Character& c) {
  // Own 10, children 20 and buffs 50 give 1.3 * 1.5 = 1.95. The character's own value counts only
  // in the first factor.
  const double own = c.ies.Get(c.stat.mul);
  return AtLeast(0, ((own + c.Sum(c.stat.mul, GetInChildrenDefaultFilter)) * 0.01 + 1) * (c.Sum(c.stat.mul, kBuff) * 0.01 + 1));
}
double FellowReward(const Character& c) {
  const double own = c.ies.Get(c.stat.mul);
  return AtLeast(0, ((own + c.Sum(c.stat.mul, GetInChildrenDefaultFilter)) * 0.01 + 1) * ((own + c.Sum(c.stat.mul, kBuff)) * 0.01 + 1));
}
// Starts from a factor of 1, so a Mul of 20 gives 1.2, while an Add of 0.5 means half as much
// again.
double InstalledSkills(const Character& c) { return AtLeast(0, c.Equip(1)); }

// A product of two sums, so the abilities have no effect without an item that carries the boss
// card value, and the other way round.
double CalcMulSkillCastingDuration(const Character& c) { return std::ceil(c.Sum(kAbility) * c.Sum(kBossCard, kItem)); }
// Item options work against the rest: 10 from abilities, 3 from item options and 2 from buffs give
// 9.
double CalcMulSkillCooldownTime(const Character& c) { return c.Sum(kCooldown) - c.Sum(kItemOption) + c.Sum(kBuff); }

// Sizes of the table's two groups. A new row has to raise the number of the group that it joins,
// since the player stats start at index kCommon.
constexpr size_t kCommon = 71, kPlayer = 77;

// In the order in which they are bound.
const Stat kStats[] = {
    {"AttackPower", CalcAttackPower},
    {"AddDamage", CalcAddDamage},
    {"HealPower", CalcHealPower},
    {"Defense", CalcDefense},
    {"MoveSpeed", CalcMoveSpeed},
    {"AttackSpeed", CalcAttackSpeed},
    {"MaxTargetRange", CalcMaxTargetRange},
    {"MaxHP", CalcMaxHP},
    {"MaxMP", CalcMaxMP},
    {"RegenHP", CalcRegenHP},
    {"RegenSP", CalcRegenSP},
    {"BoostRegenSP", CalcBoostRegenSP},
    {"ConsumeMPRatio", CalcConsumeMPRatio},
    {"Accuracy", Rating},
    {"AccuracyRate", Rate<Accuracy>},
    {"Dodge", Rating},
    {"DodgeRate", Rate<Dodge>},
    {"BlockingIgnore", Rating},
    {"BlockingIgnoreRate", Rate<BlockingIgnore>},
    {"Blocking", Rating},
    {"BlockingRate", Rate<Blocking>},
    {"BlockingDamageRatio", CalcBlockingDamageRatio},
    {"CriticalHit", CalcCriticalHit},
    {"CriticalResist", CalcCriticalResist},
    {"CriticalTrueDamage", CalcCriticalTrueDamage},
    {"BoostBurningStack", OfItemOptions},
    {"BoostFreezeStack", OfItemOptions},
    {"BoostShockStack", OfItemOptions},
    {"BoostSclerosisStack", OfItemOptions},
    {"BoostStigmataStack", OfItemOptions},
    {"BoostTerrorStack", OfItemOptions},
    {"BurningResist", Resistance},
    {"FreezeResist", Resistance},
    {"ShockResist", Resistance},
    {"SclerosisResist", Resistance},
    {"StigmataResist", Resistance},
    {"TerrorResist", Resistance},
    {"ReduceDamageSplashAttack", OfItemOptions},
    {"ReduceDebuffRate", OfItemOptions},
    {"IncreaseDebuffRate", OfItemOptions},
    {"ReduceDamageMinion", OfItemOptions},
    {"ReduceDOT", OfItemOptions},
    {"CompleteBlocking", OfItemOptions},
    {"PerfectlyDodge", OfItemOptions},
    {"ReduceTrueDamage", OfItemOptions},
    {"OverAllPoint", CalcOverAllPoint},
    {"BoostInstallSkillDuration", InstalledSkills},
    {"BoostInstallSkillDamage", InstalledSkills, "InstallSkillDamage"},
    {"AddSkillMaxTargetRange", OfAbilities},
    {"MulSkillMaxTargetRange", OfAbilities},
    {"AddSkillCastingDuration", OfAbilities},
    {"MulSkillCastingDuration", CalcMulSkillCastingDuration},
    {"MulSkillChargeIntervalRatio", OfAbilities},
    {"AddSkillConsumeMP", OfAbilities},
    {"MulSkillConsumeMP", OfAbilities},
    {"AddSkillCooldownTime", OfAbilities},
    {"MulSkillCooldownTime", CalcMulSkillCooldownTime},
    {"AddSkillSplashCount", OfAll},
    {"AddSkillAreaMax", OfAbilities},
    {"AddSkillAreaMin", OfAbilities},
    {"AddSkillAreaOffset", OfAbilities},
    {"AddSkillLoopInterval", OfAbilities},
    {"MulSkillLoopInterval", OfAbilities},
    {"AddSkillChannelingDurationTime", OfAbilities},
    {"MulSkillChannelingDurationTime", OfAbilities},
    {"AddSkillChannelingLoopCount", OfAbilities},
    {"MulSkillChannelingLoopCount", OfAbilities},
    {"AddSkillMaxAttachCount", OfAbilities},
    {"MulSkillMaxAttachCount", OfAbilities},
    {"AddSkillBoostSkillSpeed", OfAbilities},
    {"MulSkillBoostSkillSpeed", OfAbilities},

    // Stats of players only.
    {"Level", CalcLevel},
    {"Strength", Primary},
    {"Agility", Primary},
    {"Constitution", Primary},
    {"Dexterity", Primary},
    {"Intelligence", Primary},
    {"Willpower", Primary},
    {"MulSplashAtkPower", OfAllRoundedUp},
    {"BoostDamageNormalAttack", Percentage},
    {"BoostDamageActiveSkill", Percentage},
    {"BoostDamagePlantRace", Percentage},
    {"BoostDamageBeastRace", Percentage},
    {"BoostDamageMutantRace", Percentage},
    {"BoostDamageDemonRace", Percentage},
    {"BoostDamageInsectRace", Percentage},
    {"ReduceDamagePlantRace", Percentage},
    {"ReduceDamageBeastRace", Percentage},
    {"ReduceDamageDemonRace", Percentage},
    {"ReduceDamageMutantRace", Percentage},
    {"ReduceDamageInsectRace", Percentage},
    {"FireAttributeLevel", OfItems},
    {"IceAttributeLevel", OfItems},
    {"ElectroAttributeLevel", OfItems},
    {"EarthAttributeLevel", OfItems},
    {"HolyAttributeLevel", OfItems},
    {"DarkAttributeLevel", OfItems},
    {"AttributeBoostDamage", OfItemOptions},
    {"BoostDamageMeleeType", Percentage},
    {"BoostDamageShootType", Percentage},
    {"BoostDamageMagicType", Percentage},
    {"BoostDamageFireAttribute", Percentage},
    {"BoostDamageIceAttribute", Percentage},
    {"BoostDamageElectroAttribute", Percentage},
    {"BoostDamageEarthAttribute", Percentage},
    {"BoostDamagePoisonAttribute", Percentage},
    {"BoostDamageHolyAttribute", Percentage},
    {"BoostDamageDarkAttribute", Percentage},
    {"BoostDamageFireDefenderAttribute", AgainstAttribute},
    {"BoostDamageIceDefenderAttribute", AgainstAttribute},
    {"BoostDamageElectroDefenderAttribute", AgainstAttribute},
    {"BoostDamageEarthDefenderAttribute", AgainstAttribute},
    {"BoostDamageHolyDefenderAttribute", AgainstAttribute},
    {"BoostDamageDarkDefenderAttribute", AgainstAttribute},
    {"BurningSpread", OfItemOptions},
    {"FreezeSpread", OfItemOptions},
    {"ShockSpread", OfItemOptions},
    {"SclerosisSpread", OfItemOptions},
    {"ReduceDamageMeleeType", Percentage},
    {"ReduceDamageShootType", Percentage},
    {"ReduceDamageMagicType", Percentage},
    {"ReduceDamageFireAttribute", ElementReduction},
    {"ReduceDamageIceAttribute", ElementReduction},
    {"ReduceDamageElectroAttribute", ElementReduction},
    {"ReduceDamageEarthAttribute", ElementReduction},
    {"ReduceDamagePoisonAttribute", Percentage},
    {"ReduceDamageHolyAttribute", Percentage},
    {"ReduceDamageDarkAttribute", Percentage},
    {"BoostDamageCommonMonster", Percentage},
    {"BoostDamageEliteMonster", Percentage},
    {"BoostDamageBossMonster", Percentage},
    {"BoostDamageHuman", Percentage},
    {"ReduceDamageCommonMonster", Percentage},
    {"ReduceDamageEliteMonster", Percentage},
    {"ReduceDamageBossMonster", Percentage},
    {"ReduceDamageHuman", Percentage},
    {"StunAttack", OfItemOptions},
    {"BleedingAttack", OfItemOptions},
    {"SlowAttack", OfItemOptions},
    {"PoisonAttack", OfItemOptions},
    {"CurseAttack", OfItemOptions},
    {"ExplosionAttack", OfItemOptions},
    {"EquipItemDropRateBoost", Reward},
    {"MaterialDropBoost", Reward},
    {"RareItemDropBoost", Reward},
    {"GameMoneyBoost", Reward},
    {"ExpBoost", Reward},
    {"FellowExpBoost", FellowReward},
};
// Checks only the total. A row moved from one group to the other passes, although it would then be
// bound for the wrong characters.
static_assert(std::size(kStats) == kCommon + kPlayer);

// Lets rows have columns for all inputs of stats.
const IES::NameSource kColumns("stat", [](std::string_view, std::string_view column) {
  // Accepts the stat's name and the seven names derived from it, so a column such as FixedAccuracy
  // is known without being listed anywhere. A new row in kStats brings its columns with it.
  return std::ranges::any_of(kStats, [&](const Stat& stat) {
    const auto names = {stat.name, stat.mul, stat.add, stat.fixed, stat.base, stat.fix, stat.job, stat.item};
    return std::ranges::any_of(names, [&](Sym name) { return name.view() == column; });
  });
});

}  // namespace

// Percentages add up first and multiply the value, and the Add values come on top unmultiplied.
// Own Mul 10, children's Mul 15 and Add 5 turn 100 into 1.25 * 100 + 5 = 130. A value of 0 leaves
// only the Add part.
double ApplyChildrenValue(const IESObject& ies, IES::Key mul, IES::Key add, double value, const Seq<Str>& filter) {
  const double factor = (ies.GetOrDefault(mul) + ies.GetInChildrenSum(mul, filter)) * 0.01 + 1;
  return factor * value + (ies.GetOrDefault(add) + ies.GetInChildrenSum(add, filter));
}

void BindCommon(IESObject& ies) { Bind<kStats>(ies, 0, kCommon); }
// Starts at "Level", right behind the common rows, so a player needs BindCommon as well.
void BindPlayer(IESObject& ies) { Bind<kStats>(ies, kCommon); }

IESObject::CPDelegate Find(std::string_view name) {
  // The index found in kStats also selects the delegate, so both arrays must keep the same order.
  // The search is linear, over all common and player stats.
  for (size_t i = 0; i < std::size(kStats); ++i)
    if (kStats[i].name.view() == name) return kDelegates<kStats>[i];
  return nullptr;
}

}  // namespace ZoneServerLib::Scripting::FieldCharCp
