#include "frontend/crafting/CraftReward.h"

#include <algorithm>
#include <vector>

#include "base/Text.h"
#include "client/Account/ItemInstance.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Ui/Effects.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Items.h"
#include "frontend/shop/RewardPopup.h"

using ClientLib::ItemInstance;

namespace {

// The item's main stat; empty if it has none.
Str MainStat(const ItemInstance& item) {
  using enum ItemGroupForInfo;
  const auto group = GetItemGroupForItemInfo(item.GetStringOrDefault("Group"));
  if (group == Weapon || group == Armor) return GetPrimaryStatClassName(item);
  if (group == SubEquipment)
    for (const Str& stat : item.GetStringArray("LevelUpProp"))
      if (item.GetIntOrDefault(Format("Base{0}", stat)) != 0) return stat;
  return "";
}

// Its stats and options, a line each.
std::string Describe(const ItemInstance& item) {
  std::vector<Str> lines;
  const Str main = MainStat(item);
  if (const auto stat = main.empty() ? nullptr : FindRow("Stat", main))
    lines.push_back(Format("{0} +{1}", IES::GetName(*stat), item.GetOrDefault(Format("Base{0}", main)) + item.GetIntOrDefault(main)));
  for (const auto& row : IES::IESTableManager::GetByCategory("Dictionary", "Item.StatList")) {
    const Str name = row->ClassName();  // "BaseDefense"
    const int32_t value = item.BaseClass->GetIntOrDefault(name);
    if (value != 0 && !(name == Format("Base{0}", main))) lines.push_back(Format(row->GetStringOrDefault("Description"), value));
  }
  const auto option = [&](const char* kind, int32_t i) {
    const int32_t id = item.GetIntOrDefault(Format("{0}Slot{1}", kind, i));
    return id ? GetItemOptionDescription(item.GetIntOrDefault(Format("{0}SlotValue{1}", kind, i)), id) : Str("");
  };
  for (int32_t i = 0; i < 4; ++i)
    if (const Str text = option("FixedOption", i); !text.empty()) lines.push_back(AppendColor(text, LabelColorType::S));

  const auto firstRare = static_cast<ptrdiff_t>(lines.size());
  ptrdiff_t rare = firstRare;
  for (int32_t i = 0; i < item.GetIntOrDefault("MaxOptionCount"); ++i) {
    const Str text = option("Option", i);
    if (text.empty() || std::ranges::count(lines, text)) continue;
    const bool isRare =
        FindRow("ItemOption", item.GetIntOrDefault(Format("OptionSlot{0}", i)))->GetStringOrDefault("OptionType") == "Legend";
    lines.insert(isRare ? lines.begin() + rare++ : lines.end(), text);
  }
  return Join("\n", lines);
}

struct UIElement_CraftRewardPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "CraftRewardPopup", .Depth = 2320};
  One<UISlot_ItemView> ItemView_Reward;
  Use<GameObject> Obj_FirstRewardLayout, Obj_Desc;
  Use<engine::EffectContainer> EFF_ShowReward, EFF_ShowReward2;
  Rows<UISlot_ItemView> Grid_FirstRewards;
  Use<Label> Label_Name, Label_Desc;
  FIELDS(ItemView_Reward, Obj_FirstRewardLayout, Obj_Desc, EFF_ShowReward, EFF_ShowReward2, Grid_FirstRewards, Label_Name, Label_Desc)

  void Popup(const Rewards& rewards, const Ref<ItemInstance>& item, bool isHidden) {
    CloseGains();
    Show();
    const bool canBeWorn = item && item->CanEquip();
    const auto icon = canBeWorn ? IconOf(item) : IconOf(rewards[0]);
    ItemView_Reward->Has.IsClickable = false;
    icon->UseInstanceToolTip = canBeWorn;
    ItemView_Reward->Bind(icon);
    SetLabelText(Label_Name, icon->ItemName());
    const Str text = canBeWorn ? Str(Describe(*item)) : Str("");
    SetLabelText(Label_Desc, text);
    SetActive(Obj_Desc, !text.empty());

    SetActive(Obj_FirstRewardLayout, rewards.size() > 1);
    Rewards others = rewards;
    others.erase(others.begin());
    Grid_FirstRewards.Fill(IconsOf(others));
    (isHidden ? EFF_ShowReward2 : EFF_ShowReward)->Play();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)
};

}  // namespace

void ShowCraftReward(const Rewards& rewards, const Ref<ItemInstance>& item, bool isHidden) {
  if (!rewards.empty()) Popup<UIElement_CraftRewardPopup>().Popup(rewards, item, isHidden);
}
