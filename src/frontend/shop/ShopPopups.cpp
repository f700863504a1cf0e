// What opens over the shop: to buy a good, to read about it. And what leads there, when something is missing.
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/items/ItemTexts.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/CountPicker.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/session/Events.h"
#include "frontend/shop/Catalogue.h"
#include "frontend/shop/Packages.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/PureFormula/ItemUtil.h"

using ViewModel::ShopSlot;

namespace {

Str DescriptionOf(const IES::IESClass& row) {
  // What a card adds grows with its level.
  const bool isCard = PureFormula::ItemUtil::IsBossCard(row);
  const Str text = GetDescriptionStringProperty(row),
            more = isCard ? GetDescriptionCalcProperty(row, "Description2", 1, true) : GetDescriptionStringProperty(row, "Description2");
  return Lines({text, more});
}

struct ShopSlotMessage {
  Ref<ShopSlot> Slot;
};
struct ShopSlotScreen : UIElement {
  static constexpr bool kMakesItsModel = false;
};

struct UIElement_ShopSelectPopup final : Follows<ShopSlotScreen, ShopSlot>, Hears<ShopSlotMessage> {
  Use<engine::Texture> texture_Icon, texture_Cost, texture_Have, texture_Total;
  Use<Label> label_Name, label_Desc, label_Desc2, label_Restrict, label_RestrictReset, label_Cost, label_Have, label_TotalCost;
  Use<GameObject> obj_Package, obj_Pay, obj_BuyBlock, Btn_Min, Btn_Most;
  Rows<UISlot_ItemView> grid_package;
  Use<CountPicker> obj_Count;
  FIELDS(texture_Icon, texture_Cost, texture_Have, texture_Total, label_Name, label_Desc, label_Desc2, label_Restrict, label_RestrictReset,
         label_Cost, label_Have, label_TotalCost, obj_Package, obj_Pay, obj_BuyBlock, Btn_Min, Btn_Most, grid_package, obj_Count)

  UIElement_ShopSelectPopup() { UIGroupName = ViewModel::UIGroupName::Popup; }

  void On(const ShopSlotMessage& message) override {
    Bind(message.Slot);
    obj_Count->OnFull = [] { Toast(Text(540), 1); };
    obj_Count->Start(vm->MaxCount(), IfAlive([this](int32_t) { DrawTotal(); }));
  }
  CHANGES {
    const auto icon = IconOf(vm->IesData);
    ShowIcon(*texture_Icon, icon->IconName());
    for (const auto* texture : {&texture_Cost, &texture_Have, &texture_Total}) ShowIcon(**texture, vm->Price.IconName());
    SetLabelText(label_Name, icon->ItemName());
    SetLabelText(label_Desc, DescriptionOf(*vm->IesData));
    SetLabelText(label_Desc2, vm->IesData->GetStringOrDefault("ShopDescription"));
    SetLabelText(label_Restrict, vm->StockText());
    SetLabelText(label_RestrictReset, vm->TimeOrBuff());
    SetLabelText(label_Cost, Grouped(vm->Price.Amount));
    SetActive(obj_Pay, vm->Price.Type == PriceType::PaidTp);
    SetActive(obj_Count, vm->MaxCount() > 1);
    const bool hasEnds = !vm->IsPurchaseRestrict && vm->Price.Type == PriceType::GameMoney;
    SetActive(Btn_Min, hasEnds);
    SetActive(Btn_Most, hasEnds);
    const auto bundle = ViewModel::BundleOf(*vm->IesData);
    SetActive(obj_Package, !bundle.empty());
    grid_package.Fill(bundle);
    DrawTotal();
  }
  void OnShown() override {
    Listen(ShopChangedEventHandler, [this](const ShopChangedEventArgs&) { Close(); });
    for (auto* event : {&GameMoneyChangedHandler, &CashChangedHandler}) Listen(*event, [this] { DrawTotal(); });
  }

  void OnClickBuyItem() { vm->Buy(obj_Count->Count()); }
  // As many as the player can pay.
  void OnClick_BuyItemMax() {
    if (vm->Price.Amount > 0) obj_Count->Set(vm->Price.Held() / vm->Price.Amount);
  }
  void OnClick_ClosePopup() { Close(); }
  ACTIONS(OnClickBuyItem, OnClick_BuyItemMax, OnClick_ClosePopup)

 private:
  void DrawTotal() {
    const Price total = vm->Total(obj_Count->Count());
    const bool isShort = !total.Shortage().empty();
    SetLabelText(label_Have, Grouped(total.Held()));
    SetLabelText(label_TotalCost, RedIf(isShort, Grouped(total.Amount)));
    SetActive(obj_BuyBlock, isShort);
  }
};
SCREEN(UIElement_ShopSelectPopup, "ShowSelectItem");

struct UIElement_ShopItemInfoPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "ShopInfoPopup", .Depth = 2000};
  Use<engine::Texture> texture_icon;
  Use<Label> label_itemName, label_purchaseInfo, label_desc, label_shopDesc;
  Use<engine::ScrollView> scrollView;
  Use<GameObject> obj_Bundle;
  Rows<UISlot_ItemView> grid_Bundle;
  FIELDS(texture_icon, label_itemName, label_purchaseInfo, label_desc, label_shopDesc, scrollView, obj_Bundle, grid_Bundle)

  void PopupShopItemInfo(const ShopSlot& slot) {
    Show();
    const auto icon = IconOf(slot.IesData);
    ShowIcon(*texture_icon, icon->IconName());
    SetLabelText(label_itemName, icon->ItemName());
    SetLabelText(label_desc, DescriptionOf(*slot.IesData));
    SetLabelText(label_shopDesc, slot.IesData->GetStringOrDefault("ShopDescription"));
    const Str stock = slot.StockText(), time = slot.TimeOrBuff();
    SetLabelText(label_purchaseInfo, Format(stock.empty() || time.empty() ? "{0}{1}" : "{0}\n{1}", stock, time));
    const auto bundle = ViewModel::BundleOf(*slot.IesData);
    SetActive(obj_Bundle, !bundle.empty());
    grid_Bundle.Fill(bundle);
    scrollView->ToStart();
  }
  void Onclick_Close() { Close(); }
  ACTIONS(Onclick_Close)
};

struct UIElement_ShopPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "ShopPopup", .Depth = 2249};
  Use<engine::Texture> texture_itemIcon;
  Use<Label> label_itemName;
  FIELDS(texture_itemIcon, label_itemName)

  void Init(Ptr<IES::IESClass> item) {
    Show();
    const auto icon = IconOf(item);
    ShowIcon(*texture_itemIcon, icon->IconName());
    SetLabelText(label_itemName, Format("[{0}]", icon->ItemName()));
  }
  void OnClickNoBtn() { Close(); }
  void OnClick_Shop() {
    Close();
    const bool isDown = UIGlobal::IsOpen("UIWindow_Dead");  // then he goes back to that
    OpenUI::OpenUIAtContentView("Shop", "Shop_Item", !isDown);
  }
  ACTIONS(OnClickNoBtn, OnClick_Shop)
};

}  // namespace

void ShowShopSlot(const Ref<ShopSlot>& slot, bool isForSale) {
  if (slot->IsBattlePass()) return ShowShopPackage(slot, isForSale);
  if (!isForSale) return Popup<UIElement_ShopItemInfoPopup>().PopupShopItemInfo(*slot);
  Open("ShowSelectItem", ShopSlotMessage{slot}, {.HidesPrevious = false});
}
void kit::ShopPopup(const Str& name) {
  if (const auto item = FindRow("Item", name)) Popup<UIElement_ShopPopup>().Init(item);
}
