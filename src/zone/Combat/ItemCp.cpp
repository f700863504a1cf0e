#include "zone/Combat/ItemCp.h"

#include <string>

#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/Pure.h"
#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FormulaTable.h"

namespace ZoneServerLib::Scripting {

using IES::IESObject;
using namespace PureFormula;

namespace {

struct ItemStat {
  Sym name, base;
  double (*formula)(const IESObject&, const ItemStat&);

  ItemStat(std::string_view stat, double (*formula_)(const IESObject&, const ItemStat&))
      : name(stat), base(std::string("Base").append(stat)), formula(formula_) {}
  double Calculate(const IESObject& item) const { return formula(item, *this); }
};

double Base(const IESObject& item, const ItemStat& stat) { return item.GetIntOrDefault(stat.base); }
double AddDamage(const IESObject& item, const ItemStat& stat) { return item.GetString("Group") == "Weapon" ? item.GetInt(stat.base) : 0; }
template <auto rule>
double Rule(const IESObject& item, const ItemStat&) {
  return rule(item);
}
template <auto rule>
double QualityRule(const IESObject& item, const ItemStat&) {
  return rule(item, IES::IESTableManager::GetTable("EquipmentQuality"));
}
// A weapon has only one element.
double AttributeLevel(const IESObject& item, const ItemStat& stat) {
  const std::string_view element = stat.name.view().substr(0, stat.name.view().find("AttributeLevel"));
  return item.GetStringOrDefault("WeaponAttribute") == element ? item.GetIntOrDefault("AttributeLevel") : 0;
}

const ItemStat kItemStats[] = {
    {"Strength", Base},
    {"Intelligence", Base},
    {"Dexterity", Base},
    {"Constitution", Base},
    {"Willpower", Base},
    {"Agility", Base},
    {"AttackPower", QualityRule<ItemUtil::GetItemAttackPower>},
    {"AddDamage", AddDamage},
    {"Defense", QualityRule<ItemUtil::GetItemDefensePower>},
    {"MoveSpeed", Base},
    {"AttackSpeed", Base},
    {"MaxHP", Base},
    {"MaxMP", Base},
    {"RegenHP", Base},
    {"RegenSP", Base},
    {"Accuracy", Rule<ItemUtil::GetItemAccuracy>},
    {"Dodge", Rule<ItemUtil::GetItemDodge>},
    {"BlockingIgnore", Rule<ItemUtil::GetItemBlockingIgnore>},
    {"Blocking", Rule<ItemUtil::GetItemBlocking>},
    {"BlockingDamageRatio", Base},
    {"CriticalHit", Base},
    {"CriticalResist", Base},
    {"CriticalTrueDamage", Base},
    {"HealPower", Base},
    {"FireAttributeLevel", AttributeLevel},
    {"IceAttributeLevel", AttributeLevel},
    {"ElectroAttributeLevel", AttributeLevel},
    {"EarthAttributeLevel", AttributeLevel},
    {"HolyAttributeLevel", AttributeLevel},
    {"DarkAttributeLevel", AttributeLevel},
    {"OverAllPoint", QualityRule<ItemUtil::GetItemOverAllPoint>},
};

struct CompanionStat {
  Sym name;
  double (*formula)(const IESObject&, Sym name);

  CompanionStat(std::string_view stat, double (*formula_)(const IESObject&, Sym)) : name(stat), formula(formula_) {}
  double Calculate(const IESObject& companion) const { return formula(companion, name); }
};

double Level(const IESObject& companion, Sym) {
  return Pure::CalcCompanionLevel(IES::IESTableManager::GetTable("Exp"), companion.GetIntOrDefault("Exp"));
}
double ConsumeExp(const IESObject& companion, Sym) {
  return Pure::CalcCompanionConsumeExp(companion.GetIntOrDefault("Reinforce"), companion.GetIntOrDefault("Grade"));
}
double Added(const IESObject& companion, Sym name) { return companion.GetIntOrDefault(std::string("Add").append(name.view())); }

const CompanionStat kCompanionStats[] = {
    {"Level", Level},        {"CompanionConsumeExp", ConsumeExp},
    {"Strength", Added},     {"Agility", Added},
    {"Constitution", Added}, {"Dexterity", Added},
    {"Intelligence", Added},
};

}  // namespace

void ItemCp::Bind(IESObject& item) {
  Scripting::Bind<kItemStats>(item);
  Kv7::CP::DependencyGraphs::Install(item, Kv7::CP::DependencyGraphs::PC_Item_inner());
}

void CompanionCP::Bind(IESObject& companion) { Scripting::Bind<kCompanionStats>(companion); }

}  // namespace ZoneServerLib::Scripting
