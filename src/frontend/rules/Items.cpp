/*
 * Works out what is shown about an item from its row and the tables that the row names: its group,
 * craft tab, name suffix, main status, colour and options. Lookups that fail mostly end in an
 * empty text, a zero or a default, so callers can show the result without checking. Level limits
 * and scores that the row doesn't hold come from the PureFormula functions.
 */
#include "frontend/rules/Items.h"

#include <algorithm>

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Grades.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "rules/PureFormula/ItemUtil.h"

using IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;
using PureFormula::CraftUtil::ECategory;

namespace {

template <class Kind>
struct GroupKind {
  std::string_view group;
  Kind kind;
};

// "Attack" is read from the column "BaseAttack".
int32_t BaseValue(const IES::IPropertyView& item, std::string_view stat) { return item.GetIntOrDefault(Format("Base{0}", stat)); }

}  // namespace

ItemGroupForInfo GetItemGroupForItemInfo(std::string_view itemGroup) {
  using enum ItemGroupForInfo;
  constexpr GroupKind<ItemGroupForInfo> kGroups[] = {{"Weapon", Weapon},      {"SubWeapon", Weapon},   {"Shirts", Armor},
                                                     {"Pants", Armor},        {"Boots", SubEquipment}, {"Gloves", SubEquipment},
                                                     {"Necklace", Accessory}, {"Bracelet", Accessory}};
  const auto* group = std::ranges::find(kGroups, itemGroup, &GroupKind<ItemGroupForInfo>::group);
  // A group that isn't listed, costumes among them, gives None.
  return group != std::end(kGroups) ? group->kind : None;
}

bool IsCostume(std::string_view itemGroup) { return PureFormula::ItemUtil::IsCostume(itemGroup); }

ECategory GetCraftTabCategory(std::string_view craftName) {
  using enum ECategory;
  const auto craft = GetClass("Craft", craftName);
  // The recipe has no group of its own here; that of its first result item decides. If recipe or
  // item is missing, the Weapon tab is used without a warning.
  const auto item = craft ? GetClass("Item", PureFormula::CraftUtil::GetCraftFirstResultItem(*craft)) : nullptr;
  if (!item) return Weapon;
  const Str group = item->GetStringOrDefault("Group");
  // The first category that lists the group wins, so the order matters if a group stands in two.
  for (const ECategory category : {Weapon, SubWeapon, Armor, Accessory, Manufactured, Consume, BossCard})
    if (std::ranges::count(PureFormula::CraftUtil::GetCategories(category), group.view())) return category;
  // Costumes are recognised by a function of their own, after the lists have failed.
  if (IsCostume(group)) return Costume;
  Logger::Log::Warn("UIPanelManager Craft", "This Item Group is not Craft Category");
  return Weapon;
}

int32_t GetItemOverAllPoint(const IES::IPropertyView& item) {
  // A score in the row goes first, even if it is 0; it is calculated only if the column is absent.
  return item.ContainsKey("OverAllPoint") ? item.GetInt("OverAllPoint")
                                          : PureFormula::ItemUtil::GetItemOverAllPoint(item, GetTable("EquipmentQuality"));
}

Str GetSuffixName(const IES::IPropertyView& item) {
  // An element settles the suffix at once, and neither status nor options are looked at.
  if (const Str element = item.GetStringOrDefault("WeaponAttribute"); !element.empty()) return GetAttributeName(element);
  // These alone say what the item is for; with others among them its options do.
  constexpr std::string_view kTelling[] = {"Dodge", "Blocking", "BlockingIgnore", "Accuracy"};
  const Seq<Str> stats = IES::GetStringArray(item, "PrimaryStatus");
  // The check for emptiness is needed because all_of is true for an empty list, which would keep
  // the options from being used.
  if (!stats.empty() && std::ranges::all_of(stats, [&](const Str& stat) { return std::ranges::count(kTelling, stat.view()) > 0; })) {
    // The first of them with a positive base value names the item. If none has one, the suffix is
    // empty and the options aren't asked.
    for (const Str& stat : stats)
      if (BaseValue(item, stat) > 0) return TextIn("Stat", stat, "Name");
    return "";
  }
  const Seq<Str> options = IES::GetStringArray(item, "FixedOption");
  // Just the first option counts, even if the item has several.
  return options.empty() ? Str("") : TextIn("ItemOption", options[0], "SuffixName");
}

Str GetPrimaryStatClassName(const IES::IPropertyView& item) {
  const Seq<Str> stats = IES::GetStringArray(item, "PrimaryStatus");
  // A single status is returned even if its base value is 0. Among several, the first with a value
  // other than 0 is taken.
  if (stats.size() == 1) return stats[0];
  for (const Str& stat : stats)
    if (BaseValue(item, stat) != 0) return stat;
  return "";
}

int32_t GetMaxLevelStatValue(std::string_view statClassName, int32_t grade, int32_t maxLevel) {
  const auto row = GetClass("ItemLevelUpValue", maxLevel);
  // Cuts off four characters without comparing them, so the name must begin with "Base". The min
  // is for shorter names, as removing more than there is would be undefined.
  statClassName.remove_prefix(std::min(std::string_view("Base").size(), statClassName.size()));
  // The column is the status and the grade's name joined by "_", so it depends on the "Name" texts
  // of the table "Grade".
  return row ? row->GetIntOrDefault(Format("{0}_{1}", statClassName, GetGradeName(grade))) : 0;
}

// Zero is hidden only where the stat's row asks for it.
bool IsTargetStatShowAble(const IES::IPropertyView& stat, int32_t value) { return value != 0 || !stat.GetBoolOrDefault("InvisibleAtZero"); }

engine::Color CovertColorToTranscendence(const IES::IPropertyView& item, int32_t level, int32_t transcendence) {
  // If step 1 ends at level 20, an item of step 2 is still green at level 20 and turns violet at
  // 21.
  if (transcendence > 0 && PureFormula::ItemUtil::GetMaxLevel(item, transcendence - 1) >= level) --transcendence;
  if (transcendence == 0) return {1, 1, 1};
  return transcendence == 1 ? engine::Color{0, 1, 0} : engine::Color{1, 0, 1};
}

Str GetItemOptionDescription(int32_t value, int32_t classId, std::string_view className) {
  // Class id 0 means that there is none, and the name is used.
  const auto row = classId ? GetClass("ItemOption", classId) : GetClass("ItemOption", className);
  // The value gets one decimal: 5 replaces "{Arg1}" with "5.0".
  return row ? Replace(row->GetStringOrDefault("Description"), "{Arg1}", Format("{0:f1}", value)) : Str("");
}

Str GetItemOptionName(const Seq<Str>& options) {
  std::string names;
  for (const Str& option : options) {
    const auto row = GetClass("ItemOption", option);
    // Unknown options are left out, without an empty line in their place.
    if (!row) continue;
    if (!names.empty()) names += '\n';
    names += IES::GetName(*row);
  }
  return names;
}

Str GetPropertyTypeItemName(std::string_view className) { return TextIn("Property", className, "Name"); }
Str GetPropertyTypeItemDesc(std::string_view className) { return TextIn("Property", className, "Description1"); }

Str GetDictionaryName(std::string_view name) {
  const auto row = GetClass("Dictionary", name);
  return row ? row->GetStringOrDefault("Description") : Str(name);
}
