/*
 * Works out what an item would be from its table row alone, then fills the panel with it. The
 * HoldingItemInfo constructor turns the row into finished texts, and Show copies these into labels
 * and hides the parts that don't apply.
 */
#include "frontend/items/HoldItemInfo.h"

#include <cmath>

#include "base/Text.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/items/ItemTexts.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"

using enum ItemGroupForInfo;

HoldingItemInfo::HoldingItemInfo(const IES::IESClass& item)
    : ItemName(Format("{0}{1}", GetColorTagByGrade(item.GetIntOrDefault("Grade")), IES::GetName(item))),
      Type(KindOf(item)),
      Attribute(item.GetStringOrDefault("WeaponAttribute").empty() ? "" : "Random"),
      Description(DescriptionOf(item)),
      OverAllPoint(GetItemOverAllPoint(item)),
      ItemGroup(GetItemGroupForItemInfo(item.GetStringOrDefault("Group"))) {
  // Accessories and items of no group have no durability. The text then stays empty, as it does
  // when the table has no such row.
  const auto durability = ItemGroup == None || ItemGroup == Accessory ? nullptr : FindRow("ItemReinforceCost", "Durability");
  if (durability) {
    // A range, because part of it is added by chance: 10 with up to 5 more reads "10 〜 15".
    const int32_t least = durability->GetIntOrDefault("DefaultValue"), more = durability->GetIntOrDefault("AddedMax");
    DurabilityAmount = Format("{0} 〜 {1}", least, least + more);
  }

  const Seq<Str> fixed = IES::GetStringArray(item, "FixedOption");
  StatusList = GetItemOptionName(fixed);
  const Str primary = GetPrimaryStatClassName(item);
  for (const auto& stat : IES::IESTableManager::GetByCategory("Dictionary", "Item.StatList")) {
    const int32_t value = item.GetIntOrDefault(stat->ClassName());
    if (value == 0) continue;
    // The main stat goes to labels of its own instead of the list. A primary of "AttackPower"
    // matches the stat "BaseAttackPower".
    if (!primary.empty() && stat->ClassName() == Format("Base{0}", primary)) {
      // Each transcendence adds two levels to the highest one: 50 with a count of 3 gives 56.
      const int32_t level = item.GetIntOrDefault("BaseMaxLevel") + 2 * item.GetIntOrDefault("TranscendenceCount");
      int32_t top = GetMaxLevelStatValue(stat->ClassName(), item.GetIntOrDefault("Grade"), level);
      if (Contains(primary, "AttackPower"))
        top = static_cast<int32_t>(std::ceil(static_cast<float>(item.GetOrDefault("AttackPowerFix", 1) * top)));
      PrimaryStatName = TextIn("Stat", primary, "Name");
      PrimaryStatValue = Text(1826, value, level, top);
    } else {
      StatusList = Lines({StatusList, Format(stat->GetStringOrDefault("Description"), value)});
    }
  }
  // However many fixed options there are, they take one line.
  const int32_t free = item.GetIntOrDefault("MaxOptionCount") - (fixed.empty() ? 0 : 1);
  // Counts the options still open. With a maximum of 4 and two fixed ones it is 4 - 1, shown as
  // "+3".
  if (free > 0 && ItemGroup != Accessory) StatusList = Lines({StatusList, Format("{0} +{1}", Text(1985), free)});
}

void UIElement_HoldItemInfoView::Show(Ptr<IES::IESClass> item, int32_t icon) {
  constexpr float kStep = 80;
  // Awake records place_, so the object has to be active before the next line reads it.
  Object().Active(true);
  // Counted from the first place and not the present one, so repeated calls don't add up. Icon 2
  // puts the panel 160 to the right, icon 0 leaves it there.
  Object().LocalPosition = place_ + engine::Vector3{kStep * static_cast<float>(icon), 0, 0};
  const HoldingItemInfo info(*item);
  const auto shown = IconOf(item);
  shown->ItemAttribute(info.Attribute);
  // This panel is already the item's information, so its icon needs neither click nor tooltip.
  TargetItemViewModel->Has.IsClickable = TargetItemViewModel->Has.HasTooltip = false;
  TargetItemViewModel->Bind(shown);
  SetLabelText(UILabel_TargetItemName, info.ItemName);
  SetLabelText(UILabel_ItemType, info.Type);
  SetActive(Obj_LayOutEquipmentGroup, info.ItemGroup != None && info.ItemGroup != Accessory);
  SetLabelText(UILabel_PrimaryStatName, info.PrimaryStatName);
  SetLabelText(UILabel_PrimaryStatValue, info.PrimaryStatValue);
  SetLabelText(UILabel_DurabilityAmount, info.DurabilityAmount);
  SetLabelText(UILabel_OverAllPoint, info.OverAllPoint);
  SetActive(OverAllGob, info.OverAllPoint != 0);
  ShowAttribute(info.Attribute, UILabel_Attribute, Sprite_AttributeIcon);
  SetLabelText(UILabel_StatusList, info.StatusList);
  SetLabelText(UILabel_Discription, info.Description);
  // Otherwise a new item would open at the point to which the last one was scrolled.
  ScrollView->ToStart();
}
