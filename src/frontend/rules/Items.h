// What lists and descriptions of items say beside their rows.
#pragma once

#include "base/Enum.h"
#include "data/IES/IESClass.h"
#include "engine/Math.h"
#include "rules/PureFormula/CraftUtil.h"

ENUM(ItemGroupForInfo, int32_t, None, Weapon, Armor, SubEquipment, Accessory);
ItemGroupForInfo GetItemGroupForItemInfo(std::string_view itemGroup);
bool IsCostume(std::string_view itemGroup);
// The tab of the craft screen where its recipe stands.
PureFormula::CraftUtil::ECategory GetCraftTabCategory(std::string_view craftName);

int32_t GetItemOverAllPoint(const IES::IPropertyView& item);
// The text after the item's name: its element, its main status or its first option.
Str GetSuffixName(const IES::IPropertyView& item);
Str GetPrimaryStatClassName(const IES::IPropertyView& item);
// How much of a status ("BaseAttack") an item of that grade has at its last level.
int32_t GetMaxLevelStatValue(std::string_view statClassName, int32_t grade, int32_t maxLevel);
bool IsTargetStatShowAble(const IES::IPropertyView& stat, int32_t value);
// White, green, or violet from the second step on; a step counts once the item has passed the level where the one before ended.
engine::Color CovertColorToTranscendence(const IES::IPropertyView& item, int32_t level, int32_t transcendence);

// By its class id, or without one by its name.
Str GetItemOptionDescription(int32_t value, int32_t classId, std::string_view className = {});
Str GetItemOptionName(const Seq<Str>& options);

// Items that stand for a property, such as money.
Str GetPropertyTypeItemName(std::string_view className);
Str GetPropertyTypeItemDesc(std::string_view className);
// The name itself if the dictionary doesn't have it.
Str GetDictionaryName(std::string_view name);
