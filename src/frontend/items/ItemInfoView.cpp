#include "frontend/items/ItemInfoView.h"

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "frontend/items/Cards.h"
#include "frontend/items/ItemTexts.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Wait.h"
#include "frontend/rules/World.h"
#include "frontend/session/Events.h"
#include "frontend/windows/OpenUI.h"

using ViewModel::InventoryElement, ViewModel::ItemFacts;

namespace {

// Whether it can be sold and stored, and what that depends on: a line each.
Str TradeTip(const ItemFacts& item) {
  const auto red = [](const Str& text) { return AppendColor(text, LabelColorType::LightRed); };
  const auto once = [&](const Str& text) { return Format("{0} {1}", text, red(Format("({0})", Text(1780)))); };
  const auto trade = [&]() -> Str {
    using enum ItemFacts::TradeState;
    switch (item.ItemTradeState) {
      case None:
        return "";
      case TradeAble:
        return Text(1773);
      case TradeAble_Once:
        return once(Text(1773));
      case TradeUnable_BindLock:
        return red(Format("{0}\n{1}", Text(1774), Text(1776)));
      case TradeUnable_BindAble:
        return Format("{0}\n{1}", red(Text(1774)), Text(1775));
      case TradeAble_BeforeEquip:
        return Format("{0}\n{1}", Text(1773), red(Text(2148)));
      case TradeAble_BeforeEquipBindLock:
        return Format("{0}\n{1}", Text(1773), red(Text(2149)));
    }
    return "";
  }();
  using enum ItemFacts::TeamStorageState;
  const Str storage = item.StorageAble == StorageUnable     ? red(Text(1779))
                      : item.StorageAble == StorageAbleOnce ? once(Text(1778))
                                                            : Text(1778);
  return Lines({trade, storage});
}

bool AreCardsUnlocked() { return client().FamilyData->GetBool("Unlock_BossCard"); }

}  // namespace

void UIElement_ItemInfoView::Changed(const Change& change) {
  if (!change.Draws("TargetItemVm")) return;
  const auto& icon = vm->TargetItemVm();
  TargetItemView->Bind(icon);
  SetLabelText(UILabel_ItemName, vm->Name);
  SetLabelText(UILabel_ItemJob, vm->Job);
  SetLabelText(UILabel_ItemType, vm->ItemType);
  ShowAttribute(vm->ItemAttribute, UILabel_ItemAttribute, Sprite_Attribute);
  SetLabelText(UILabel_Discription, vm->Description);
  SetLabelText(UILabel_TipTradeAndTeamStorage, TradeTip(*vm));

  SetActive(ViewObject_Equipable, vm->ItemInfoViewType == ItemFacts::ViewType::Equipable);
  SetActive(ViewObject_Costume, vm->ItemInfoViewType == ItemFacts::ViewType::Costume);
  SetLabelText(UILabel_MainStatName, vm->MainStatName);
  SetLabelText(UILabel_MainStat, vm->MainStatStr);
  SetActive(OverAllGob, vm->OverAll != 0);
  SetLabelText(UILabel_OverPoint, Grouped(vm->OverAll));
  SetActive(MaxLevel, vm->MaxLevel > 0);
  SetLabelText(UILabel_ItemMaxLevel, vm->MaxLevel);
  SetLabelText(UILabel_Durability, vm->HasDurability ? Str(Format("{0} {1}", Text(1625), vm->Durability)) : Str(""));
  SetLabelText(UILabel_MainOptionList, vm->MainOptionList);
  DrawOptions();
  DrawButtons();

  // Where the item comes from and what it is good for; not told of equipment.
  const Ptr<IES::IESClass> row = icon->IconIES;
  if (row != described_ || change.Tells("")) {
    const bool isDescribed = row && row->GetStringOrDefault("ItemType") != "Equip" && ToolTipPlaceInfo->InitPlaceInfoByIes(*row);
    SetActive(ToolTipPlaceInfo, isDescribed);
    Body->ToStart();
  }
  described_ = row;
}

void UIElement_ItemInfoView::DrawOptions() {
  const size_t lines = static_cast<size_t>(vm->MaxEnchantOptionCount);
  SetActive(UIGird_EnchantOption, lines > 0);
  for (size_t i = 0; i < EnchantOptionSlotList.size(); ++i) {
    SetActive(EnchantOptionSlotList[i], i < lines);
    const auto option = i < vm->EnchantOptionList.size() ? vm->EnchantOptionList[i] : ItemFacts::EnchantOption{Text(1985), "None"};
    EnchantOptionSlotList[i]->SetEnchantOptionLabel(option.Text, option.Type);
  }
  SetActive(Grid_CardSlots, vm->MaxCardSlot > 0);
  for (size_t i = 0; i < cards.size(); ++i) {
    SetActive(cards[i], i < static_cast<size_t>(vm->MaxCardSlot));
    cards[i]->UpdateSlot(i < vm->CardPaths.size() ? vm->CardPaths[i] : Str(""));
  }
  SetLabelText(UILabel_CardDescription, vm->CardOptionDescription);
}

void UIElement_ItemInfoView::DrawButtons() {
  // Without Actions.Equip the information is only to be read, so there are no buttons.
  const bool canAct{vm->Actions.Equip};
  const auto show = [canAct](bool isAble, bool isUnlocked, const auto& button, const auto& lock) {
    SetActive(button, canAct && isAble && isUnlocked);
    SetActive(lock, canAct && isAble && !isUnlocked);
  };
  show(vm->AbleToLevelUp, vm->IsLevelUpUnlock, LevelUpButton, Obj_LockLevelUp);
  show(vm->AbleToReinforce, vm->IsLevelUpUnlock, ReinforceButton, Obj_LockReinforce);
  show(vm->AbleToTranscendence, vm->IsLevelUpUnlock, TranscendenceButton, Obj_LockTranscendence);
  show(vm->AbleToEnchant, vm->IsLevelUpUnlock, EnchantButton, Obj_LockEnchant);
  show(vm->AbleToCard, AreCardsUnlocked(), CardButton, Obj_LockCard);
  for (const auto& [button, isAble] : {std::pair(&CardEquipButton, vm->AbleToCardEquip),
                                       {&EquipButton, vm->AbleToEquip},
                                       {&UnEquipButton, vm->AbleToUnEquip},
                                       {&SellButton, vm->AbleToSell},
                                       {&DisassembleButton, vm->AbleToDisassemble},
                                       {&UseButton, vm->AbleToUse},
                                       {&UseAllButton, vm->AbleToUseAll},
                                       {&UseBundleButton, vm->UseBundleCount > 0}})
    SetActive(*button, canAct && isAble);
  SetLabelText(UILabel_UseBundle, Format("{0}{1} {2}", vm->UseBundleCount, Text(1948), Text(1379)));
}

void UIElement_ItemInfoView::OnShown() {
  SetActive(Obj_UseBtnCoolTimeMask, false);
  SetActive(Obj_UseAllBtnCoolTimeMask, false);
  Listen(InventoryChangedEventHandler, [this](const InventoryChangedEventArgs&) { isStale_ = true; });
}
// However much has changed in this frame.
void UIElement_ItemInfoView::Update() {
  if (std::exchange(isStale_, false)) vm->UpdateByClientInventory();
}

void UIElement_ItemInfoView::OpenUpgrade(InventoryElement panel) {
  if (!vm->IsLevelUpUnlock) return Toast(Text(691));
  // In the bag it opens beside the list, with the item in it.
  vm->SelectAction ? vm->SelectAction(Ref(vm->TargetItemVm()), panel) : OpenUI::OpenItemInventoryUI(EnumName(panel));
}
void UIElement_ItemInfoView::OnClick_OpenCard() {
  AreCardsUnlocked() ? CardEquipPopup(vm->TargetItemInstance()) : Toast(GetLockText("Unlock_BossCard"));
}

void UIElement_ItemInfoView::UseItem(const Func<void()>& use, const engine::Use<GameObject>& mask) {
  use();
  SetActive(mask, true);
  WaitFor(1).Then(IfAlive([&mask] { SetActive(mask, false); }));
}
