// The stats that an item gives its bearer, and their values for screens.
#pragma once

#include <cstdint>

#include "base/Ptr.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace PureFormula {

namespace ItemUtil {

// Base value, level-up, reinforcement and, with the table "EquipmentQuality", quality; rounded up.
double GetItemAttackPower(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable);
double GetItemDefensePower(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable);
double GetItemAccuracy(const IES::IPropertyView& item);
double GetItemDodge(const IES::IPropertyView& item);
double GetItemBlocking(const IES::IPropertyView& item);
double GetItemBlockingIgnore(const IES::IPropertyView& item);

// The sum of these six: the score of an item, and of a character.
int32_t GetItemOverAllPoint(const IES::IPropertyView& item, Ptr<const IES::IESTable> qualityTable);
inline double GetOverAllPoint(double attackPower, double defense, double accuracy, double dodge, double blockingIgnore, double blocking) {
  return attackPower + defense + accuracy + dodge + blockingIgnore + blocking;
}

// Their parts. The lists name the stats that a level or a reinforcement raises.
inline bool CheckLevelUpProp(const Seq<Str>& levelUpProp, const Str& propName) { return levelUpProp.Contains(propName); }
inline bool CheckReinforceProp(const Seq<Str>& reinforceProp, const Str& propName) { return reinforceProp.Contains(propName); }
double GetItemLevelUpValue(int32_t itemGrade, int32_t itemLevel, std::string_view PropName, double propFix);
double GetItemReinforceValue(int32_t itemGrade, int32_t reinforce, std::string_view PropName, double propFix);
double GetBaseAttackQualitySumFactor(const IES::IESTable& qualityTable, double baseAttackPower, int32_t quality,
                                     std::string_view itemGroup);
inline double GetBaseDefenseQualitySumFactor(const IES::IESTable& qualityTable, double baseDefense, int32_t quality,
                                             std::string_view itemGroup) {
  return GetBaseAttackQualitySumFactor(qualityTable, baseDefense, quality, itemGroup);
}

// The item's factor on its bearer's stat, in percent; 0 for none.
int32_t CalcItemMulMaxHP(const IES::IESObject& item);
int32_t CalcItemMulRegenHP(const IES::IESObject& item);
int32_t CalcItemMulAccuracy(const IES::IESObject& item);
int32_t CalcItemMulBlockingIgnore(const IES::IESObject& item);
int32_t CalcItemMulDodge(const IES::IESObject& item);
int32_t CalcItemMulBlocking(const IES::IESObject& item);
int32_t CalcItemMulCriticalHit(const IES::IESObject& item);
int32_t CalcItemMulSkillConsumeMP(const IES::IESObject& item);

// The level that transcendence has opened.
int32_t GetMaxLevel(const IES::IPropertyView& propView);
int32_t GetMaxLevel(const IES::IPropertyView& prop, int32_t transcendenceValue);
int32_t GetMaxLevel(const IES::IPropertyView& propView, int32_t transcendenceMultiValue, int32_t transcendenceValue);

}  // namespace ItemUtil

namespace DisplayItemExtensions {

// The stats that are shown, in their order.
Seq<Str> DisplayItemPropNames();
// `def` for any other name.
double GetDisplayItemProperty(const IES::IPropertyView& self, std::string_view propName, double def, Ptr<const IES::IESTable> qualityTable);
double GetDisplayItemAttackSpeed(const IES::IPropertyView& self);

}  // namespace DisplayItemExtensions
}  // namespace PureFormula
