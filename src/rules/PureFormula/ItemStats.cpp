/*
 * Computes the stats of an item from its properties and the upgrade tables, then derives the
 * values for screens. The six stat getters differ only in the property names and quality table
 * they give to GetItemStat, which sums the parts and rounds up. For display, a stat is looked up
 * in kDisplays, which decides between the full stat and the bare base, and whether a factor for
 * the item's subcategory applies. Upgrade, grade and display rows come from the static
 * IESTableManager, so it must be able to supply those tables; the quality table is passed in by
 * the caller.
 */
#include "rules/PureFormula/ItemStats.h"

#include <cmath>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"

namespace PureFormula {

using namespace ServiceCommon::IESNames;

namespace ItemUtil {
namespace {

// Property names of one stat: `name` is searched for in the item's lists and begins the upgrade
// column, `base` holds the starting value, and `fix` the multiplier for upgrade amounts.
struct Stat {
  Sym name, base, fix;
};

// Quality is a share of the bare base, not of the sum with upgrades. The upgrade parts arrive as
// whole numbers, but the quality part may be fractional, hence the last rounding. A base of 100
// with 12 from level-up, 8 from reinforcement and a SumFactor of 0.125 makes 132.5, so 133.
double GetItemStat(const IES::IPropertyView& item, const Stat& stat, Ptr<const IES::IESTable> qualityTable = nullptr) {
  const int32_t base = item.GetIntOrDefault(stat.base);
  const double fix = item.GetOrDefault(stat.fix);
  double sum = base;
  if (CheckLevelUpProp(GetStringArray(item, "LevelUpProp"), stat.name.Text())) {
    // A missing level counts as 1, whereas the grade is read without a fallback, so an item that
    // lists the stat needs a grade.
    sum += GetItemLevelUpValue(item.GetInt(PropNames::Grade), item.GetIntOrDefault(PropNames::Level, 1), stat.name, fix);
  }
  if (CheckReinforceProp(GetStringArray(item, "ReinforceProp"), stat.name.Text())) {
    sum += GetItemReinforceValue(item.GetInt(PropNames::Grade), item.GetIntOrDefault(PropNames::Reinforce), stat.name, fix);
  }
  // Only attack and defense can bring a table; the other stats leave it null and get no quality
  // part.
  if (qualityTable) {
    sum += GetBaseAttackQualitySumFactor(*qualityTable, base, item.GetIntOrDefault(PropNames::Quality),
                                         item.GetStringOrDefault(PropNames::Group));
  }
  return std::ceil(sum);
}

// Shared by level-up and reinforcement. The step picks the row, and the stat and grade names pick
// the column: Accuracy with a grade named SR reads Accuracy_SR. An amount of 25 with a propFix of
// 1.5 is 37.5, rounded up to 38. A step without a row adds nothing; where there is one, itemGrade
// must have a row in the grade table.
double GetUpgradeValue(Sym table, std::string_view category, int32_t itemGrade, int32_t step, std::string_view propName, double propFix) {
  const auto row = IES::IESTableManager::GetClassByCategory(table, category, step);
  if (!row) return 0;
  const Str grade = IES::IESTableManager::GetClass(TableNames::Grade, itemGrade)->GetString(PropNames::Name);
  return std::ceil(row->GetIntOrDefault(Format("{0}_{1}", propName, grade)) * propFix);
}

}  // namespace

double GetItemAttackPower(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable) {
  return GetItemStat(item, {PropNames::AttackPower, PropNames::BaseAttackPower, PropNames::AttackPowerFix}, qualityTable);
}
double GetItemDefensePower(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable) {
  return GetItemStat(item, {PropNames::Defense, PropNames::BaseDefense, PropNames::DefenseFix}, qualityTable);
}
double GetItemAccuracy(const IES::IPropertyView& item) {
  return GetItemStat(item, {PropNames::Accuracy, PropNames::BaseAccuracy, PropNames::AccuracyFix});
}
double GetItemDodge(const IES::IPropertyView& item) {
  return GetItemStat(item, {PropNames::Dodge, PropNames::BaseDodge, PropNames::DodgeFix});
}
double GetItemBlocking(const IES::IPropertyView& item) {
  return GetItemStat(item, {PropNames::Blocking, PropNames::BaseBlocking, PropNames::BlockingFix});
}
double GetItemBlockingIgnore(const IES::IPropertyView& item) {
  return GetItemStat(item, {PropNames::BlockingIgnore, PropNames::BaseBlockingIgnore, PropNames::BlockingIgnoreFix});
}

// Each stat is already rounded up on its own, so this adds whole numbers. GetOverAllPoint takes
// blockingIgnore before blocking.
int32_t GetItemOverAllPoint(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable) {
  return ToInt(GetOverAllPoint(GetItemAttackPower(item, qualityTable), GetItemDefensePower(item, qualityTable), GetItemAccuracy(item),
                               GetItemDodge(item), GetItemBlockingIgnore(item), GetItemBlocking(item)));
}

double GetItemLevelUpValue(int32_t itemGrade, int32_t itemLevel, std::string_view PropName, double propFix) {
  return GetUpgradeValue(TableNames::ItemLevelUpValue, "LevelUpValue", itemGrade, itemLevel, PropName, propFix);
}
double GetItemReinforceValue(int32_t itemGrade, int32_t reinforce, std::string_view PropName, double propFix) {
  return GetUpgradeValue(TableNames::ItemReinforceValue, "ReinforceValue", itemGrade, reinforce, PropName, propFix);
}

// Serves defense as well, since GetItemStat passes whichever base it has. A SumFactor of 0.25 on a
// base of 200 gives 50. A quality without a row counts like a factor of 1 and gives the whole 200.
double GetBaseAttackQualitySumFactor(const IES::IESTable& qualityTable, double baseAttackPower, int32_t quality,
                                     std::string_view itemGroup) {
  if (quality == 0 || itemGroup.empty()) return 0;
  for (const auto row : qualityTable.GetByCategory(itemGroup)) {
    if (row->GetIntOrDefault(PropNames::Quality) == quality) return row->GetOrDefault(PropNames::SumFactor) * baseAttackPower;
  }
  return baseAttackPower;
}

// These read the Base columns alone: level-up, reinforcement and quality have no part in them.
int32_t CalcItemMulMaxHP(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulMaxHP"); }
int32_t CalcItemMulRegenHP(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulRegenHP"); }
int32_t CalcItemMulAccuracy(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulAccuracy"); }
int32_t CalcItemMulBlockingIgnore(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulBlockingIgnore"); }
int32_t CalcItemMulDodge(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulDodge"); }
int32_t CalcItemMulBlocking(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulBlocking"); }
int32_t CalcItemMulCriticalHit(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulCriticalHit"); }
int32_t CalcItemMulSkillConsumeMP(const IES::IESObject& item) { return item.GetIntOrDefault("BaseMulSkillConsumeMP"); }

int32_t GetMaxLevel(const IES::IPropertyView& propView) {
  return GetMaxLevel(propView, propView.GetIntOrDefault(PropNames::TranscendenceValue));
}
int32_t GetMaxLevel(const IES::IPropertyView& prop, int32_t transcendenceValue) {
  return GetMaxLevel(prop, prop.GetIntOrDefault(PropNames::TranscendenceMultipleValue), transcendenceValue);
}
// The shorter overloads read what they lack from the item and end here, so a caller can ask about
// a transcendence the item doesn't have yet. A BaseMaxLevel of 10 with 5 levels for each of 3
// transcendences gives 25.
int32_t GetMaxLevel(const IES::IPropertyView& propView, int32_t transcendenceMultiValue, int32_t transcendenceValue) {
  return propView.GetIntOrDefault(PropNames::BaseMaxLevel) + transcendenceMultiValue * transcendenceValue;
}

}  // namespace ItemUtil

namespace DisplayItemExtensions {
namespace {

// How the shown value is calculated from the item.
enum Source : uint8_t { kStat, kBase, kBaseAsItIs, kWeaponBaseAsItIs };
// `stat` is called without a null check for kStat, so such an entry must set it; the other sources
// ignore it.
struct Display {
  const char* name;
  Source source;
  double (*stat)(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable) = nullptr;
};

// Gives a getter without a quality table the signature that Display::stat needs. The getter is a
// template argument, so kDisplays can stay constexpr.
template <double Get(const IES::IPropertyView&)>
double Plain(const IES::IPropertyView& item, Ptr<const IES::IESTable>) {
  return Get(item);
}

// The order here is the order of DisplayItemPropNames. The names are also parts of column names,
// with "Base" before them for the base value and "Fix" behind them for the display factor, so
// renaming one changes what is read.
constexpr Display kDisplays[] = {
    {"AttackPower", kStat, ItemUtil::GetItemAttackPower},
    {"Defense", kStat, ItemUtil::GetItemDefensePower},
    {"HealPower", kBase},
    {"AddDamage", kWeaponBaseAsItIs},
    {"MaxHP", kBase},
    {"MaxMP", kBase},
    {"RegenHP", kBaseAsItIs},
    {"RegenSP", kBaseAsItIs},
    {"Accuracy", kStat, Plain<ItemUtil::GetItemAccuracy>},
    {"Dodge", kStat, Plain<ItemUtil::GetItemDodge>},
    {"Blocking", kStat, Plain<ItemUtil::GetItemBlocking>},
    {"BlockingIgnore", kStat, Plain<ItemUtil::GetItemBlockingIgnore>},
    {"CriticalHit", kBase},
    {"CriticalResist", kBase},
    {"CriticalTrueDamage", kBase},
    {"Strength", kBase},
    {"Agility", kBase},
    {"Constitution", kBase},
    {"Dexterity", kBase},
    {"Intelligence", kBase},
    {"Willpower", kBase},
};

// A SubCategory without a row gives 0, which makes the kStat and kBase values show as 0.
double DisplayFactor(const IES::IPropertyView& item, std::string_view name) {
  const auto row = IES::IESTableManager::GetClass(TableNames::DisplayEquipStatus, item.GetStringOrDefault("SubCategory"));
  return row ? row->GetOrDefault(std::string(name) + "Fix") : 0;
}

}  // namespace

Seq<Str> DisplayItemPropNames() {
  Seq<Str> names(base::empty);
  for (const Display& display : kDisplays) names.Add(display.name);
  return names;
}

double GetDisplayItemProperty(const IES::IPropertyView& self, std::string_view propName, double def,
                              Ptr<const IES::IESTable> qualityTable) {
  for (const Display& display : kDisplays) {
    if (propName != display.name) continue;
    const std::string base = "Base" + std::string(propName);
    switch (display.source) {
      case kStat:
        // This rounds a second time, after the stat's own rounding: 133 with a factor of 0.5 is
        // 66.5 and shows as 67.
        return std::ceil(display.stat(self, qualityTable) * DisplayFactor(self, propName));
      case kBase:
        // Starts from the bare base, so upgrades and quality don't show in these stats.
        return std::ceil(self.GetIntOrDefault(base) * DisplayFactor(self, propName));
      case kBaseAsItIs:
        return self.GetIntOrDefault(base);
      case kWeaponBaseAsItIs:
        // Anything but a weapon shows 0, even if it has the column.
        return ItemUtil::IsWeapon(self) ? self.GetInt(base) : 0;
    }
  }
  return def;
}

// The value is a percentage, kept to two decimals. Adding and subtracting 1 cancels on paper, but
// it drops the lowest digits of the fraction, so removing the pair could change how a tie is
// rounded.
double GetDisplayItemAttackSpeed(const IES::IPropertyView& self) {
  if (!self.ContainsKey("BaseAttackSpeed")) return 0;
  // In this order, for the same rounding everywhere.
  return RoundHalfEven((self.GetOrDefault("BaseAttackSpeed") * 0.01 + 1 - 1) * 100, 2);
}

}  // namespace DisplayItemExtensions
}  // namespace PureFormula
