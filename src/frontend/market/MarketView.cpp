// The market's screen: what others sell, by kinds and names.
#include <algorithm>

#include "base/Numbers.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/FixedTabs.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tabs.h"
#include "frontend/market/Market.h"
#include "frontend/market/OfferPopup.h"
#include "frontend/rules/Times.h"
#include "frontend/rules/World.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIEvents.h"
#include "rules/PureFormula/Availability.h"

using ClientLib::Events::MarketLoadEventArgs, ClientLib::Events::MarketResponseEventArgs;
using ViewModel::InventorySortType, ViewModel::MarketInstance, ViewModel::MarketList;

namespace {

struct Slot_MarketItem final : Slot {
  One<UISlot_ItemView> transform_slot;
  Use<Label> label_Name, label_Count, label_Price, label_Time;
  Use<GameObject> GameObj_Mine;
  FIELDS(transform_slot, label_Name, label_Count, label_Price, label_Time, GameObj_Mine)

  Func<void()> Choose;
  void Set(const MarketInstance& offer, bool isMarked) {
    transform_slot->Bind(IconOf(offer.Item));
    SetActive(GameObj_Mine, isMarked);
    SetLabelText(label_Name, offer.Item->Name());
    SetLabelText(label_Count, Str(Format("x{0}", offer.Item->StackCount())));
    SetLabelText(label_Price, Grouped(offer.Cost));
    SetLabelText(label_Time, GetDateTimeString(offer.RegisterTime));
  }
  void OnClick_Slot() { Choose(); }
  ACTIONS(OnClick_Slot)
};

}  // namespace

struct UIElement_Market final : Follows<UIElement, ViewModel::MarketSearchViewModel> {
  static constexpr size_t kRows = 20;

  Tabs grid_Tab;
  Use<GameObject> Window_Buy, Window_MyList, Window_Calculate, Window_Filter, DropAnchor;

  Use<Input> input_ItemName;
  engine::Uses<Slot_Tab, 7> grid_Category;
  Rows<Slot_MarketItem> grid_Buy;
  Use<engine::ScrollView> scrollView_Buy;
  Use<Label> label_Page;
  Use<GameObject> obj_EmptyBuy;
  Rows<FilterSlotView> grid_Etc, grid_Grade, grid_Sub;
  Use<engine::Toggle> Toggle_HighCost, Toggle_LowCost, Toggle_EquipAble, Toggle_UseAble;

  engine::Uses<Slot_Tab, 2> grid_MyTab;
  Rows<Slot_MarketItem> grid_My;
  engine::Uses<GameObject, 2> obj_emptyMyList;
  Use<Label> label_MyCount;
  Use<GameObject> Btn_ReceiveAllExpireItem;
  engine::Uses<Slot_Tab, 6> grid_SortTab;
  Rows<UISlot_ItemView> grid_Inventory;

  Rows<Slot_MarketItem> grid_Calculate;
  Use<GameObject> obj_EmptyCalculate;
  Use<Label> label_CalculateCount, label_CalculateLimit;

  Use<UIElement_MarketItemInfo> popup;
  FIELDS(grid_Tab, Window_Buy, Window_MyList, Window_Calculate, Window_Filter, DropAnchor, input_ItemName, grid_Category, grid_Buy,
         scrollView_Buy, label_Page, obj_EmptyBuy, grid_Etc, grid_Grade, grid_Sub, Toggle_HighCost, Toggle_LowCost, Toggle_EquipAble,
         Toggle_UseAble, grid_MyTab, grid_My, obj_emptyMyList, label_MyCount, Btn_ReceiveAllExpireItem, grid_SortTab, grid_Inventory,
         grid_Calculate, obj_EmptyCalculate, label_CalculateCount, label_CalculateLimit, popup)

  UIElement_Market() {
    tutorialType = Tutorial::Market;
    OpenBannerKey = "20";
  }

  CHANGES {
    DRAW(Page) SetLabelText(label_Page, vm->Page());
    DRAW(Order) {
      Toggle_HighCost->Value = vm->Order() == "highPrice";
      Toggle_LowCost->Value = !Toggle_HighCost->Value;
    }
    DRAW(Offers) {
      Draw(grid_Buy, vm->Offers(), true, [this](const Ref<MarketInstance>& offer) {
        if (!offer->Mine) popup->Buy(offer);
      });
      SetActive(obj_EmptyBuy, vm->Offers().empty() && !vm->Offers().IsNull());
    }
    WHEN(Page) scrollView_Buy->ToStart();
    WHEN(Category) grid_Sub.Fill(vm->Kinds());
  }

  // Buying.

  void OnClick_Filter() {
    SetActive(Window_Filter, !Window_Filter->Active());
    if (!Window_Filter->Active()) vm->Search();
  }
  // These count once the filter closes.
  void OnToggle_HighCost() { vm->ChooseOrder("highPrice"); }
  void OnToggle_LowCost() { vm->ChooseOrder("lowPrice"); }
  void OnToggle_EquipAble() { vm->IsEquipAble = Toggle_EquipAble->Value; }
  void OnToggle_UseAble() {
    vm->IsUseAble = Toggle_UseAble->Value;
    SetActive(grid_Sub, !vm->IsUseAble);
  }
  void OnClick_FindITem() { vm->Search(wanted_); }
  void OnClick_Refresh() { vm->Search(); }
  void OnClick_PrevPage() { vm->Prev(); }
  void OnClick_NextPage() { vm->Next(); }

  // Goods and money that the zone hands over.

  void OnClick_ReceiveAllExpireItem() {
    Seq<uint64_t> expired{empty};
    for (const auto& offer : mine_)
      if (offer->Expired) expired.Add(offer->Guid);
    if (!expired.empty()) ReqZoneMarketExpire(client(), expired);
  }
  void OnClick_ReceieveAllItem() {
    Seq<uint64_t> sold{empty};
    for (const auto& sale : sold_) sold.Add(sale->Guid);
    if (!sold.empty()) ReqZoneMarketCalculate(client(), sold);
  }
  ACTIONS(OnClick_Filter, OnToggle_HighCost, OnToggle_LowCost, OnToggle_EquipAble, OnToggle_UseAble, OnClick_FindITem, OnClick_Refresh,
          OnClick_PrevPage, OnClick_NextPage, OnClick_ReceiveAllExpireItem, OnClick_ReceieveAllItem)

  bool CloseCheck() override {
    for (GameObject* const above : {&popup->Object(), Window_Filter.get()}) {
      if (!above->Active()) continue;
      above->Active(false);
      return false;
    }
    return true;
  }

 private:
  void Awake() override {
    WhenChosen(grid_Category, IfAlive([this](size_t category) { vm->Choose(category); }));
    WhenChosen(grid_MyTab, IfAlive([this](size_t tab) {
                 showsExpired_ = tab == 1;
                 ReqZoneMarketMyLoad(client());
               }));
    WhenChosen(grid_SortTab, IfAlive([this](size_t sort) {
                 sort_ = static_cast<InventorySortType>(sort);
                 DrawInventory();
               }));
  }

  void OnShown() override {
    vm->Init();
    grid_Etc.Fill(vm->Orders);
    grid_Grade.Fill(vm->Grades);
    grid_Sub.Fill(vm->Kinds());
    SetActive(Window_Filter, false);
    SetActive(popup, false);
    Listen(client().Market->OnReject, [this] { Confirm(Text(1483), [this] { Close(); }); });
    Listen(client().Market->OnLoad, [this](const MarketLoadEventArgs& answer) { Take(answer); });
    Listen(client().Market->OnResponse, [this](const MarketResponseEventArgs& answer) { Take(answer); });
    Listen(UI::InventoryChangedEventHandler, [this](const auto&) { isBagChanged_ = true; });
    Listen(input_ItemName->OnChange, [this] { OfferNames(); });

    grid_Tab.Fill(IES::IESTableManager::GetByCategory("UITabList", "Market"), [this](const Str&) { UpdateTab(); });
    if (!grid_Tab.All().empty()) grid_Tab.Choose(grid_Tab.All()[0].Key);
  }
  void OnHidden() override {
    input_ItemName->Value = "";
    wanted_ = 0;
  }
  void Update() override {
    if (isBagChanged_ && Window_MyList->Active()) DrawInventory();
  }

  bool Shows(std::string_view tab) const { return grid_Tab.Chosen() == tab; }
  void UpdateTab() {
    SetActive(Window_Buy, Shows("Tab_Buy"));
    SetActive(Window_MyList, Shows("Tab_MyList"));
    SetActive(Window_Calculate, Shows("Tab_Calculate"));
    SendEvent(UIEvent_TutorialReplay{Shows("Tab_Buy") ? tutorialType : Tutorial::None});
    if (Shows("Tab_Buy")) vm->Search();
    if (Shows("Tab_Calculate")) ReqZoneMarketCalculateLoad(client());
    if (Shows("Tab_MyList")) {
      ReqZoneMarketMyLoad(client());
      DrawInventory();
    }
  }

  template <class F>
  static void Draw(Rows<Slot_MarketItem>& rows, const MarketList& offers, bool marksOwn, F choose) {
    std::vector<Ref<MarketInstance>> shown(offers.begin(), offers.begin() + std::min(offers.size(), kRows));
    rows.Fill(shown, [&](Slot_MarketItem& slot, const Ref<MarketInstance>& offer) {
      slot.Set(*offer, marksOwn && offer->Mine);
      slot.Choose = [choose, offer] { choose(offer); };
    });
  }

  void OfferNames() {
    if (input_ItemName->Value.empty()) wanted_ = 0;
    const auto lines = names_.Find(input_ItemName->Value);
    if (lines.empty()) return;
    DropBoxPopup(lines, DropAnchor->Position(), {304, 120}, IfAlive([this, lines](const Str& key) {
                   for (const DropLine& line : lines)
                     if (line.Key == key) input_ItemName->Value = line.Text;
                   wanted_ = ParseInt32(key);
                 }));
  }

  void Take(const MarketLoadEventArgs& answer) {
    if (answer.LoadType == MarketLoadEventArgs::EType::Calculate) {
      sold_ = ViewModel::Convert(answer.LoadList);
      Draw(grid_Calculate, sold_, false,
           [](const Ref<MarketInstance>& sale) { ReqZoneMarketCalculate(client(), Seq<uint64_t>{sale->Guid}); });
      SetActive(obj_EmptyCalculate, sold_.empty());
      SetLabelText(label_CalculateCount, Str(Format(sold_.empty() ? "" : "({0})", sold_.size())));
      SetLabelText(label_CalculateLimit, Grouped(PureFormula::MarketUtil::GetDailyLimit(GetMarketLevelCls())));
      return;
    }
    mine_ = ViewModel::Convert(answer.LoadList);
    MarketList shown{empty};
    for (const auto& offer : mine_)
      if (offer->Expired == showsExpired_) shown.Add(offer);
    Draw(grid_My, shown, true, [this](const Ref<MarketInstance>& offer) { popup->TakeBack(offer); });
    SetLabelText(label_MyCount, Str(Format(showsExpired_ ? "{0}" : "{0}/10", std::min(shown.size(), kRows))));
    for (size_t i = 0; i < obj_emptyMyList.size(); ++i) SetActive(obj_emptyMyList[i], mine_.empty() && showsExpired_ == (i == 1));
    SetActive(Btn_ReceiveAllExpireItem, showsExpired_);
  }

  void Take(const MarketResponseEventArgs& answer) {
    using enum MarketResponseEventArgs::EError;
    Confirm(TextOf(answer.Error,
                   {{Ok, 0},
                    {NotFoundItem, 1475},
                    {NotFoundMarket, 1475},
                    {NotFoundCalc, 1696},
                    {OverDailyPrice, 1476},
                    {AmountZero, 1477},
                    {SellPriceZero, 1478},
                    {ShortageStackCount, 1479},
                    {ShortageMoney, 51},
                    {AlreadyStoreMarket, 1480},
                    {TooManyStoreMarket, 1481},
                    {ExpireFail, 1482}},
                   1483));
    if (answer.Error == Ok) vm->Bought(answer.MarketId, answer.Count);
    if (!Shows("Tab_Buy")) UpdateTab();
  }

  void DrawInventory() {
    isBagChanged_ = false;
    std::vector<Ref<ViewModel::IconViewModel>> icons;
    for (const auto& item : ViewModel::SellableItems(sort_)) {
      icons.push_back(IconOf(item));
      icons.back()->ClickCommand = ViewModel::ClickCommand{.Select = [this, item](ViewModel::IconViewModel&) {
        if (client().ItemInventory->FindByHandle(item->Handle)) popup->Sell(item);
        return false;
      }};
    }
    grid_Inventory.Fill(icons, [](UISlot_ItemView& slot, const auto& icon) {
      slot.Has.HasTooltip = false;  // the popup tells what it is
      slot.Bind(icon);
    });
  }

  ViewModel::MarketNames names_;
  int32_t wanted_ = 0;  // the item whose name was chosen
  MarketList mine_{empty}, sold_{empty};
  bool showsExpired_ = false, isBagChanged_ = false;
  InventorySortType sort_{};
};
SCREEN(UIElement_Market, "Market");
