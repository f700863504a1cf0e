/*
 * Lets the player choose rewards from a box and hands the choice to the client's inventory. Init
 * builds a slot for each reward row and clicks the first one. Clicks reach SelectSlot and
 * DeSelectSlot through the icon's command; these change selectList_ and then call
 * SetSelectedItemInfo, so that the description, the remaining count and the preview follow. The
 * screen redraws from those properties, and its button goes through RewardRequest to UseItemBox.
 */
#include "frontend/items/ItemBox.h"

#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Items.h"

using IES::IESTableManager::GetByCategory;

namespace ViewModel {

namespace {

Str DescriptionOf(const IES::IESClass& row) {
  if (row.Idspace() != "Fellow") return Format("{0}\n{1}", IES::GetName(row), IES::GetName(row, "Description1"));
  std::string text = Format("{0}\n{1}\n", IES::GetName(row), IES::GetName(row, "Description"));
  // A partner's stats at level 1, from "FellowStatus".
  for (const auto& status : GetByCategory("FellowStatus", row.GetStringOrDefault("StatusCategoryName"))) {
    // Other levels are passed over, and the break below ends the search after the first level 1
    // row. Of the stats, those that the row has a column for are listed.
    if (status->GetIntOrDefault("CharLevel") != 1) continue;
    for (const auto& stat : GetByCategory("Stat", "Sub"))
      if (status->ContainsKey(stat->ClassName()))
        text += Format("{0} {1}\n", IES::GetName(*stat), status->GetStringOrDefault(stat->ClassName()));
    break;
  }
  return text;
}

}  // namespace

void ItemBoxViewModel::Init(const Ref<ClientLib::ItemInstance>& box) {
  // Both columns are checked before anything changes, so a box that lacks one leaves the view
  // model as it was.
  for (const char* column : {"BoxKind", "ItemBoxGroupChoice"})
    if (box->GetStringOrDefault(column).empty())
      return Logger::Log::Error("ItemBoxViewModel", "Not Found {0} : {1}", column, box->ClassName());
  MainItem(IconOf(box));
  ItemBoxName(IES::GetName(*box));
  LimitChoiceCount = box->GetIntOrDefault("ItemBoxGroupChoiceCount");
  selectList_.Clear();
  SetSelectedItemInfo(nullptr);
  Seq<ItemBoxSlot> slots{empty};
  for (const auto& reward : GetByCategory("ItemBoxGroupChoice", box->GetStringOrDefault("ItemBoxGroupChoice")))
    slots.Add(CreateItemSlot(*reward));
  // SelectSlot looks the clicked icon up in BoxList, so the list has to be set before the first
  // slot is clicked.
  BoxList(slots);
  if (!slots.empty()) slots[0].IconItem->Click(true);
}

ItemBoxSlot ItemBoxViewModel::CreateItemSlot(const IES::IESClass& reward) {
  const Str type = reward.GetStringOrDefault("RewardType");
  const int32_t count = reward.GetIntOrDefault("RewardCount", 1);
  // Stays empty if the type is unknown or the row isn't found; the slot is made all the same.
  auto icon = Ref<IconViewModel>::New();
  if (type == "GameMoney") {
    icon->SetGoods(RewardType::GameMoney, count);
  } else if (type == "TP" || type == "BonusTP") {
    icon->SetGoods(RewardType::TP, count);
  } else if (const auto row = FindRow(type, reward.GetStringOrDefault("RewardClassName"))) {
    icon = IconOf(row);
    icon->Value(count);
    if (type == "Item") icon->UpdateHasItem();
  }
  icon->SelectAble = true;
  // Both commands hold this, so the icons mustn't be clicked once the view model is gone.
  icon->ClickCommand = ViewModel::ClickCommand{[this](IconViewModel& clicked) { return SelectSlot(clicked); },
                                               [this](IconViewModel& clicked) { return DeSelectSlot(clicked); }};
  return {icon, type, reward.GetIntOrDefault("Index")};
}

bool ItemBoxViewModel::SelectSlot(IconViewModel& icon) {
  if (LimitChoiceCount < 1) return false;
  // With a limit of 2 and A and B chosen, a click on C first clicks B off, which takes it from the
  // list; then C is added after A. The Ref made here keeps B's icon alive while its entry is
  // removed.
  if (Count() == LimitChoiceCount) Ref(selectList_[Count() - 1].IconItem)->Click(false);
  const auto slot = std::ranges::find(BoxList(), &icon, [](const ItemBoxSlot& each) { return each.IconItem.get(); });
  if (slot == BoxList().end()) return false;
  selectList_.Add(*slot);
  SetSelectedItemInfo(&*slot);
  return true;
}
bool ItemBoxViewModel::DeSelectSlot(IconViewModel& icon) {
  for (size_t i = 0; i < selectList_.size(); ++i)
    if (selectList_[i].IconItem.get() == &icon) selectList_.RemoveAt(i);
  SetSelectedItemInfo(nullptr);
  return true;
}
// Call this after selectList_ has changed, because the remaining number comes from Count(): a
// limit of 3 with one chosen gives [2]. A null slot, or an icon without a row, empties the
// description.
void ItemBoxViewModel::SetSelectedItemInfo(const ItemBoxSlot* slot) {
  const auto row = slot ? slot->IconItem->IconIES : nullptr;
  SelectITargetIes(row);
  Description(row ? DescriptionOf(*row) : Str(""));
  ChoiceState(Format("{0} [{1}]", Text(1523), LimitChoiceCount - Count()));
}

bool ItemBoxViewModel::HasSome() const {
  return std::ranges::any_of(selectList_, [](const ItemBoxSlot& slot) { return slot.IconItem->HasItem(); });
}
// An empty string means success. After a refusal the choices are still there, so the request can
// be repeated.
Str ItemBoxViewModel::RewardRequest() {
  if (!MainItem() || !MainItem()->ItemInstance) return Text(1473);
  Seq<int32_t> choices{empty};
  for (const ItemBoxSlot& slot : selectList_) choices.Add(slot.SelectIndex);
  if (!client().ItemInventory->UseItemBox(MainItem()->ItemInstance, choices)) return Text(1121);
  selectList_.Clear();
  return "";
}

}  // namespace ViewModel

void UIElement_ItemBox::Changed(const Change& change) {
  TEXT(ItemBoxName, Label_ItemName);
  TEXT(Description, Label_Desc);
  const auto show = [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
    slot.Has.HasTooltip = false;
    slot.Bind(icon);
  };
  DRAW(MainItem) {
    ItemBoxPosition->Has.IsClickable = false;
    show(*ItemBoxPosition, vm->MainItem());
  }
  DRAW(BoxList) {
    grid.Fill(vm->BoxList(), [&](UISlot_ItemView& slot, const ViewModel::ItemBoxSlot& reward) { show(slot, reward.IconItem); });
    Scroll->ToStart();
  }
  DRAW(ChoiceState) {
    SetLabelText(Label_ChoiceMsg, vm->ChoiceState());
    // Neither Count nor the limit is a PROP, so the button is refreshed along with ChoiceState,
    // which is set after each selection and deselection.
    SetActive(RewardRequestButton, vm->Count() == vm->LimitChoiceCount);
  }
  // Looks are tried on. The figure keeps them while something else is looked at.
  DRAW(SelectITargetIes) {
    const auto row = vm->SelectITargetIes();
    const bool isLook = row && IsCostume(row->GetStringOrDefault("Group"));
    SetActive(texture_selectIcon, row && !isLook);
    // Without a row both pictures go; a look shows the figure and hides the icon; any other row
    // shows the icon and leaves the figure alone.
    if (!row || isLook) SetActive(texture_model, isLook);
    if (row && !isLook) SetItemIcon(*row, texture_selectIcon);
    if (isLook && client().Player) ShowActor(texture_model, *this, *client().Player, &*row);
  }
}

void UIElement_ItemBox::OnClick() {
  const auto open = [this] {
    const Str refusal = vm->RewardRequest();
    if (!refusal.empty()) return Toast(refusal);
    OnBoxClosed();
  };
  if (!vm->HasSome()) return open();
  // Some of the choice is owned already, so the box is opened only from the second button.
  Ask({.Message = Text(2023), .Warning = Text(2024), .Buttons = {{}, {Text(1667), open}}, .IsBlocking = true});
}
