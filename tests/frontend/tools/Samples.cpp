// What screens are made of, to try and as a model for new ones.
#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Wait.h"
#include "frontend/windows/ContentView.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/PureFormula/ItemUtil.h"

using ClientLib::ItemInstance;

namespace {

struct SamplesViewModel final : ViewModelBase {
  PROP(Seq<Ref<ViewModel::IconViewModel>>, Icons, Always)
  PROP(Ref<ViewModel::IconViewModel>, Chosen, Always)  // of these, or null
  PROP(Str, Message, Always)

  void ShowItems(std::string_view tab);
  void Sort(std::string_view order);
  void Sell();
  void Buy();
};

struct UIElement_Samples final : Follows<UIElement, SamplesViewModel> {
  UIElement_Samples() { UIContentName = ViewModel::UIContentName::Ignore; }  // it brings its own tabs
  Rows<UISlot_ItemView> Grid_Items;
  One<UISlot_ItemView> Slot_Item;
  Use<Label> Label_Name, Label_Desc, Label_Empty;
  Use<Button> Btn_Sort;
  Use<GameObject> Info;
  FIELDS(Grid_Items, Slot_Item, Label_Name, Label_Desc, Label_Empty, Btn_Sort, Info)

  CHANGES {
    DRAW(Icons) {
      Grid_Items.Fill(vm->Icons());
      SetLabelText(Label_Empty, vm->Icons().empty() ? "There is nothing of this kind." : "");
    }
    DRAW(Chosen) {
      const auto icon = vm->Chosen();
      SetActive(Info, static_cast<bool>(icon));
      if (!icon) return;
      const auto copy = icon->Clone();
      copy->OnlySelected(false);
      Slot_Item->Bind(copy);
      SetLabelText(Label_Name, icon->ItemName());
      SetLabelText(Label_Desc, icon->ItemDesc());
    }
    WHEN(Message) Toast(vm->Message());
  }
  void OnShown() override {
    const auto window = UIGlobal::FindWindow<UIWindow_ContentView>();
    window->Topbar->SetTitle("Samples");
    window->ChangeTab(*this, {{"All", "All"}, {"Equip", "To wear"}, {"Material", "Materials"}, {"Later", "Later", false}});
  }
  void OnChangedCurrentTab(const Str& tab) override { vm->ShowItems(tab); }

  void OnClick_Sell() { vm->Sell(); }
  void OnClick_Buy() { vm->Buy(); }
  void OnClick_Sort() {
    DropBoxPopup({{"Name", "By name"}, {"Level", "By level"}, {"Count", "By number"}}, Btn_Sort->Object().Position(), {220, 150},
                 IfAlive([this](const Str& order) { vm->Sort(order); }));
  }
  // A conversation takes the whole window for itself.
  void OnClick_Talk() {
    UIGlobal::OpenFocusWindow("UIWindow_Dialog", "SampleTalk");
    WaitUntil([] { return !UIGlobal::FocusWindowIsOpened(); }, 600).Then([] { Open("Samples"); });
  }
  ACTIONS(OnClick_Sell, OnClick_Buy, OnClick_Sort, OnClick_Talk)
};
SCREEN(UIElement_Samples, "Samples");

void SamplesViewModel::ShowItems(std::string_view tab) {
  // Chooses the icon that is clicked, in place of the one before.
  const ViewModel::ClickCommand choose{[this](ViewModel::IconViewModel& icon) {
    if (const auto before = Chosen()) before->OnlySelected(false);
    Chosen(&icon);
    return true;
  }};
  Seq<Ref<ViewModel::IconViewModel>> icons{empty};
  for (const auto& item : *client().ItemInventory) {
    if (tab != "All" && (tab == "Equip") != PureFormula::ItemUtil::IsEquipment(*item)) continue;
    icons.Add(IconOf(item))->ClickCommand = choose;
  }
  Chosen(nullptr);
  Icons(icons);
  if (!icons.empty()) icons[0]->Click(true);
}
void SamplesViewModel::Sort(std::string_view order) {
  std::vector<Ref<ViewModel::IconViewModel>> icons(Icons().begin(), Icons().end());
  std::ranges::stable_sort(icons, [order](const auto& a, const auto& b) {
    if (order == "Name") return a->ItemName() < b->ItemName();
    return order == "Level" ? a->Level() > b->Level() : a->StackCount() > b->StackCount();
  });
  Seq<Ref<ViewModel::IconViewModel>> sorted{empty};
  for (const auto& icon : icons) sorted.Add(icon);
  Icons(sorted);
}
void SamplesViewModel::Sell() {
  if (!Chosen()) return Message("Choose something first.");
  const int64_t price = Chosen()->IconIES->GetLongOrDefault("SellPrice") * Chosen()->StackCount();
  Ask({.Message = Format("Sell {0}?", Chosen()->ItemName()),
       .Cost = {PriceType::GameMoney, price},
       .Buttons = {{},
                   {"Yes",
                    [this, price] {
                      Busy([] { return WaitFor(1); },
                           [this, price] {
                             Message(Format("Sold for {0} silver.", price));
                             Message("It was only a sample: you still have it.");
                           });
                    },
                    9}}});
}
void SamplesViewModel::Buy() {
  if (!Chosen()) return Message("Choose something first.");
  AskToBuy({.Tp = 5, .ItemName = Chosen()->ItemName(), .Buy = [this] { ItemPopup(Chosen()->IconIES, "", 1); }});
}

}  // namespace
