// Boxes for sale: a tab for each schedule, with who may come out, how likely, and until when.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Ui/FigureView.h"
#include "frontend/assets/Icons.h"
#include "frontend/dots/Dot.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Panels.h"
#include "frontend/kit/Portrait.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Tabs.h"
#include "frontend/rules/Times.h"
#include "frontend/shop/DropTable.h"
#include "frontend/shop/LootBoxOpening.h"
#include "frontend/shop/LootBoxResults.h"
#include "frontend/shop/LootBoxes.h"
#include "frontend/shop/PickUp.h"
#include "frontend/widgets/ActorView.h"
#include "frontend/windows/ContentView.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using ViewModel::LootBoxViewModel, ViewModel::ShopData;

// The screen follows the view model: OnShown asks for the list, its arrival runs FillTabs, and
// choosing a tab sets select_ and redraws target and boxes through UpdateShopList. A click on a
// box ends in LootBoxOpening::Ask, which takes over from there.
struct UIElement_LootBox final : Follows<UIElement, LootBoxViewModel> {
  Tabs grid_Tab;
  Rows<Slot_ShopLootBox> grid_LootBox;
  Rows<Slot_DropTable> table_DropInfo;
  Use<engine::ScrollView> scrollView_LootBox, scrollView_DropInfo;
  Use<engine::Texture> texture_Banner, texture_PickUpCost;
  Use<engine::FigureView> ModelView;
  Use<Label> label_Name, label_EndTime, label_PickUpCount, label_DropTitle;
  Use<GameObject> quorraMaidRoot, Icon_Time, Btn_Pickup, obj_PickUpStock, obj_DropInfo, tip_Vidaru, tip_Fellow, tip_Item, tip_Costume;
  Use<UIelement_LootBoxPickUp> PickUp;
  Use<LootBoxResults> Results;
  // The figure shown while the tab has no main target.
  Str quorraNameDefault = "";
  FIELDS(grid_Tab, grid_LootBox, table_DropInfo, scrollView_LootBox, scrollView_DropInfo, texture_Banner, texture_PickUpCost, ModelView,
         label_Name, label_EndTime, label_PickUpCount, label_DropTitle, tip_Vidaru, tip_Fellow, tip_Item, tip_Costume, quorraMaidRoot,
         Icon_Time, Btn_Pickup, obj_PickUpStock, obj_DropInfo, PickUp, Results, quorraNameDefault)

  UIElement_LootBox() {
    tutorialType = Tutorial::LootBox;
    OpenBannerKey = "13";
  }

  CHANGES { WHEN(ShopList) FillTabs(); }
  void OnShown() override {
    SetActive(obj_DropInfo, false);
    SetActive(PickUp, false);
    SetActive(Results, false);
    Listen(client().OnChangeFamilyItem, [this](const auto&...) { ShowBoxes(); });
    // A screen shown again still has its tab from before and draws it at once, while the fresh
    // list loads. When that list arrives, FillTabs goes back to the first tab.
    if (select_) UpdateShopList();
    Busy([this] { return vm->UpdateLootBox(); });
  }

  // The screen may close only when CloseOne reports that neither panel was there to be closed
  // first.
  bool CloseCheck() override { return !CloseOne(obj_DropInfo, PickUp); }

  void SetActiveTabRedDot(const Str& tab, bool isShown) { grid_Tab.SetDot(tab, isShown, true); }
  void OnClick_NextTab() { Step(1); }
  void OnClick_PrevTab() { Step(-1); }
  void OnClick_ShowDropInfo();
  void OnClick_CloseDropInfo() { SetActive(obj_DropInfo, false); }
  void OnClick_PickupShow() {
    if (!select_) return;
    SetActive(PickUp, true);
    PickUp->UpdatePickUpList(select_->PickupCategory, select_->GachaId);
  }
  ACTIONS(OnClick_NextTab, OnClick_PrevTab, OnClick_ShowDropInfo, OnClick_CloseDropInfo, OnClick_PickupShow)

 private:
  void FillTabs();
  void Step(int32_t by);
  void UpdateShopList();
  void ShowBoxes();
  void ShowTarget();
  void AddSlot(Slot_ShopLootBox& slot, const IES::IESClass& box);
  void OnClick_LootBox(const IES::IESClass& box, bool isFree);

  // The chosen tab; null until a list has come and while the list is empty, so its users check it.
  Ref<ShopData> select_;
};
SCREEN(UIElement_LootBox, "LootBox");

namespace {
DOT(LootBoxTabHandler, UIElement_LootBox, Exists, SetActiveTabRedDot(name, on))
}

// The first tab alone tells once more how boxes are opened.
void UIElement_LootBox::FillTabs() {
  std::vector<TabInfo> tabs;
  for (const auto& tab : vm->ShopList()) tabs.push_back({tab->Key, tab->Name});
  grid_Tab.Fill(tabs, IfAlive([this](const Str& key) {
                  for (const auto& tab : vm->ShopList())
                    if (tab->Key == key) select_ = tab;
                  SendEvent(UIEvent_TutorialReplay{select_ == vm->ShopList()[0] ? Tutorial::LootBox : Tutorial::None});
                  UpdateShopList();
                }));
  // Cleared so that the check below can tell whether Choose ran the callback above, which sets
  // select_ and updates the screen. If it did not, as with an empty list, the update is done here
  // and clears what the old tab showed.
  select_ = {};
  if (!tabs.empty()) grid_Tab.Choose(tabs[0].Key);
  if (!select_) UpdateShopList();
  if (!RedDots()) return;
  // A tab without a node in the dot tree gets no handler.
  for (const TabInfo& tab : tabs)
    if (const auto node = RedDots()->Find("Menu", "LootBox", tab.Key)) RedDots()->Bind(node, Ref<LootBoxTabHandler>::New(this));
}
void UIElement_LootBox::Step(int32_t by) {
  const auto& tabs = grid_Tab.All();
  for (size_t i = 0; i < tabs.size(); ++i) {
    // Going back from the first tab wraps round to the largest size_t, which fails the test below
    // just as a step past the end does. With three tabs, 0 - 1 and 2 + 1 both leave the choice as
    // it is.
    const size_t next = i + static_cast<size_t>(by);
    if (tabs[i].Key == grid_Tab.Chosen() && next < tabs.size()) return grid_Tab.Choose(tabs[next].Key);
  }
}

void UIElement_LootBox::UpdateShopList() {
  // EndTime is optional; hasEnd guards the access to it below.
  const bool hasEnd = select_ && select_->EndTime;
  SetActive(Icon_Time, hasEnd);
  SetLabelText(label_EndTime, hasEnd ? Str(Format("{0}{1}", GetDateAndTimeString(*select_->EndTime), Text(1238))) : Str(""));
  SetActive(texture_Banner, select_ && !select_->Banner.empty());
  if (select_ && !select_->Banner.empty()) RequestTexture2(select_->Banner, texture_Banner);
  ShowTarget();
  ShowBoxes();
  if (scrollView_LootBox) scrollView_LootBox->ToStart();
}

void UIElement_LootBox::ShowTarget() {
  const auto target = select_ ? select_->MainTarget : nullptr;
  // A target with a QuorraName appears as a portrait figure, one without as a model in ModelView.
  // The two exclude each other, since isModel needs an empty figure.
  const Str figure = target ? target->GetStringOrDefault("QuorraName") : quorraNameDefault;
  SetLabelText(label_Name, target ? IES::GetName(*target) : Str(""));
  if (quorraMaidRoot) {
    SetActive(quorraMaidRoot, !figure.empty());
    quorraMaidRoot->LocalPosition = select_ ? select_->QuorraPos : engine::Vector3();
    Portrait::Of(quorraMaidRoot).Show(figure);
  }
  const bool isModel = target && figure.empty();
  SetActive(ModelView, isModel);
  if (isModel && ModelView) ShowActor(ModelView, *this, *target);
}

// Also when the family has more or fewer of what they cost.
void UIElement_LootBox::ShowBoxes() {
  const auto boxes = select_ ? select_->LootShopList : IES::RowList{empty};
  grid_LootBox.Fill(boxes, [this](Slot_ShopLootBox& slot, Ptr<IES::IESClass> box) { AddSlot(slot, *box); });
  // Tells the top bar which cost items to show, each once however many boxes use it. Prices in TP
  // or money have no Item and add nothing.
  Seq<Str> coins{empty};
  for (const auto box : boxes)
    if (const Price price = Boxes::PriceOf(*box); price.Item && !coins.Contains(price.Item->ClassName()))
      coins.Add(price.Item->ClassName());
  if (const auto window = UIGlobal::FindWindow<UIWindow_ContentView>()) window->Topbar->ChangeStateByCostItem(coins);

  // The pick-up button and its stock depend on the tab's category having a coin. Without one both
  // are hidden and the rest is left alone.
  const auto coin = select_ ? UIelement_LootBoxPickUp::CoinOf(select_->PickupCategory) : nullptr;
  SetActive(Btn_Pickup, !!coin);
  SetActive(obj_PickUpStock, !!coin);
  if (!coin) return;
  SetItemIcon(*coin, texture_PickUpCost);
  if (label_PickUpCount) label_PickUpCount->Text = Grouped(client().FamilyData->FamilyItems->GetCount(coin->ClassId()));
}
void UIElement_LootBox::AddSlot(Slot_ShopLootBox& slot, const IES::IESClass& box) {
  const Price price = Boxes::PriceOf(box);
  const auto buff = Boxes::BuffOf(box);
  SetLabelText(slot.label_Name, IES::GetName(box));
  SetLabelText(slot.label_FamilyBuff, buff ? Str(Format("{0} {1}", IES::GetName(*buff), kit::Text(1927))) : Str(""));
  SetLabelText(slot.label_RemainTime, buff ? kit::Text(621, ParseToTime(buff->RemainTime())) : Str(""));
  slot.IsFree = Boxes::IsFree(box);
  // A family item price whose row was not found has nothing to show, so icon and amount stay
  // hidden. TP and money need no row.
  const bool hasPrice = !slot.IsFree && (price.Item || price.Type != PriceType::FamilyItem);
  SetActive(slot.label_FreeText, slot.IsFree);
  SetActive(slot.texture_cost, hasPrice);
  // Turns red when the family holds too little, as with 80 held for a price of 100.
  SetLabelText(slot.label_Cost, hasPrice ? RedIf(price.Held() < price.Amount, Grouped(price.Amount)) : Str(""));
  if (slot.texture_cost && hasPrice) ShowIcon(*slot.texture_cost, price.IconName());
  slot.reqIes = price.Item;
  SetActive(slot.Btn_ReqItem, price.Item && !slot.IsFree);
  slot.SetRadDotActive(slot.IsFree);
  // The row is held by reference and must outlive the slot. isFree is copied, so a click acts on
  // what the slot showed when it was filled.
  slot.Select = [this, &box, isFree = slot.IsFree] { OnClick_LootBox(box, isFree); };
}
void UIElement_LootBox::OnClick_LootBox(const IES::IESClass& box, bool isFree) {
  // Ask does not look for a box under way, so a second click has to be stopped here.
  if (LootBoxOpening::IsUnderWay()) return;
  const Price price = Boxes::PriceOf(box);
  // Only plain TP is checked at this point; other prices go on to Ask. The callback closes this
  // screen, provided it still exists.
  if (!isFree && price.Type == PriceType::Tp && price.Held() < price.Amount) return NotEnoughTP(IfAlive([this] { Close(); }));
  LootBoxOpening::Ask(box, isFree);
}

void UIElement_LootBox::OnClick_ShowDropInfo() {
  if (!select_) return;
  // Boxes of a tab may share contents, so each category is listed once, in the order in which it
  // is first met.
  Seq<Str> categories{empty};
  for (const auto box : select_->LootShopList)
    for (const Str& category : Boxes::ContentsOf(*box))
      if (!categories.Contains(category)) categories.Add(category);
  // The tips go by the first box alone. That is enough for the table, as Read takes the boxes of a
  // tab from a single one.
  const auto first = select_->LootShopList.empty() ? nullptr : select_->LootShopList[0];
  const Str table = first ? first->Idspace() : Str(""), category = first ? first->Category() : Str("");
  SetActive(tip_Vidaru, table == "VidaruBox");
  SetActive(tip_Fellow, table == "FellowBox");
  SetActive(tip_Item, category == "LootBox_Vadozav");
  SetActive(tip_Costume, category == "LootBox_Costume");
  SetActive(obj_DropInfo, true);
  SetLabelText(label_DropTitle, select_->Name);
  table_DropInfo.Fill(categories, &Slot_DropTable::UpdateSlot);
  scrollView_DropInfo->ToStart();
}
