// The screen of the guild's shop.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/guild/GuildScreen.h"
#include "frontend/guild/Shop.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/FixedTabs.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Times.h"

namespace {

const auto& Guild() { return client().FamilyData->Guild; }

struct Slot_GuildShop final : Follows<Slot, ViewModel::GuildShopItemViewModel> {
  Use<engine::Texture> Texture_Icon;
  Use<Label> Label_Name, Label_Desc, Label_Level, Label_GameMoney, Label_GuildSymbol, Label_Cooldown;
  Use<GameObject> Obj_GameMoney, Obj_GuildSymbol, obj_Lock, obj_Complete;
  FIELDS(Texture_Icon, Label_Name, Label_Desc, Label_Level, Label_GameMoney, Label_GuildSymbol, Label_Cooldown, Obj_GameMoney,
         Obj_GuildSymbol, obj_Lock, obj_Complete)

  CHANGES {
    const auto& goods = *vm->IES;
    const int32_t level = goods.GetIntOrDefault("BuffLevel");
    if (const auto sold = Sold()) SetItemIcon(*sold, Texture_Icon);
    SetLabelText(Label_Name, Name());
    SetLabelText(Label_Desc, IsBuff() ? GetDescriptionCalcProperty(goods, "Desc", level, true) : Str(""));
    SetLabelText(Label_Level, IsBuff() ? Str(Format("Lv.{0}", level)) : Str(""));
    SetPrice(Obj_GameMoney, Label_GameMoney, goods.GetIntOrDefault("CostGameMoney"));
    SetPrice(Obj_GuildSymbol, Label_GuildSymbol, goods.GetIntOrDefault("CostGuildSymbol"));
    SetActive(obj_Lock, Guild().Level < goods.GetIntOrDefault("GuildLevel"));
    until_ = DateTime::Now().AddSeconds(vm->RepeatRemainTimeSec);
    ShowCooldown(vm->RepeatRemainTimeSec);
  }

  void OnClick_Buy() {
    if (obj_Lock->Active()) return;
    if (obj_Complete->Active()) return Confirm(Text(1464));
    const Str question = Format("[{0}]\n{1}", Name(), Text(370));
    if (!vm->IsMasterShop) return AskToBuy(IsRunning() ? Str(Format("{0}\n{1}", Text(1465), question)) : question);
    const auto& bag = *client().ItemInventory;
    if (!IsBuff() && bag.InventoryCount() >= bag.ItemInventoryMaxSlots()) return Confirm(Text(1466));
    if (!IsRunning()) return AskToBuy(question);
    Ask(Format("{0}\n{1} {2}", Text(1591), Text(1592), Text(370)), Text(316), [this, question] { AskToBuy(question); });
  }
  ACTIONS(OnClick_Buy)

 private:
  static constexpr float kBetweenLooks = 10;  // seconds

  Ptr<IES::IESClass> Sold() const { return FindRow(IsBuff() ? "Buff" : "Item", vm->IES->GetStringOrDefault("TradeName")); }
  Str Name() const {
    const auto sold = Sold();
    return sold ? IES::GetName(*sold) : Str("");
  }
  bool IsBuff() const { return vm->IES->Category().view().find("Buff") != std::string_view::npos; }
  // The player has one of that group already.
  bool IsRunning() const {
    const auto buff = IsBuff() ? Sold() : nullptr;
    return buff && client().Player && std::ranges::any_of(client().Player->BuffList, [&](const auto& each) {
             return each->GetStringOrDefault("BuffGroup") == buff->GetStringOrDefault("BuffGroup");
           });
  }
  void AskToBuy(const Str& question) { Ask(Question{.Message = question, .Buttons = {{Text(269)}, {Text(316), vm->Buy}}}); }

  static void SetPrice(const Use<GameObject>& group, const Use<Label>& label, int32_t price) {
    SetActive(group, price > 0);
    SetLabelText(label, price);
  }
  void ShowCooldown(int32_t seconds) {
    SetActive(obj_Complete, seconds > 0);
    SetLabelText(Label_Cooldown, Str(Format("{0} {1}", ParseToTime(seconds), Text(1451))));
    sinceLook_ = 0;
  }
  void Update() override {
    if (!obj_Complete->Active()) return;
    sinceLook_ += engine::Time::deltaTime();
    if (sinceLook_ >= kBetweenLooks) ShowCooldown(static_cast<int32_t>((until_ - DateTime::Now()).TotalSeconds()));
  }

  DateTime until_;
  float sinceLook_ = 0;
};

}  // namespace

struct UIElement_GuildShop final : GuildScreen<ViewModel::GuildShopViewModel>, Hears<EGuildElement>, Hears<UIEvent_GuildShopCategory> {
  static constexpr const char* kCategories[] = {"Buff", "Item"};

  Use<Slot_Tab> Tab_Buff, Tab_Item;
  Rows<Slot_GuildShop> Grid;
  Use<engine::ScrollView> ScrollView;
  Use<Label> Label_GuildMoney;
  Use<GameObject> Obj_GuildAsset, Obj_ShowAll;
  FIELDS(Tab_Buff, Tab_Item, Grid, ScrollView, Label_GuildMoney, Obj_GuildAsset, Obj_ShowAll)

  UIElement_GuildShop() : GuildScreen(EGuildElement::MemberShop) {}

  CHANGES {
    DRAW(CurrentCategory) {
      Tab_Buff->SetActive(vm->CurrentCategory() == "Buff");
      Tab_Item->SetActive(vm->CurrentCategory() == "Item");
    }
    SHOW(IsMasterShop, Obj_GuildAsset);
    SHOW(ShowAllItem, Obj_ShowAll);
    DRAW(ShowList) Grid.Fill(vm->ShowList());
    WHEN(ShowList) ScrollView->ToStart();
  }
  void On(const EGuildElement& shop) override { Element = shop; }
  void On(const UIEvent_GuildShopCategory& event) override {
    if (IsActive() && std::ranges::find(kCategories, event.Category.view()) != std::end(kCategories)) vm->Category(event.Category);
  }
  void OnClick_ShowShopAllItem() { vm->Show(); }
  ACTIONS(OnClick_ShowShopAllItem)

 private:
  void OnShown() override {
    Tab_Buff->onClick = [this] { vm->Category("Buff"); };
    Tab_Item->onClick = [this] { vm->Category("Item"); };
    vm->Init(Element == EGuildElement::MasterShop);
  }
  void Update() override { SetLabelText(Label_GuildMoney, Grouped(Guild().GameMoney)); }
};
SCREEN(UIElement_GuildShop, "GuildShop");
