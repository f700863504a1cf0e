// The family's mails, those of its hero, and what the market sends.
#include "client/Session/Client.h"
#include "client/ViewModels/ViewModel.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/dots/Dot.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Tabs.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/WebGameService/StoredCharacter.h"

using namespace ClientLib::ViewModels;
using ClientLib::Family::MailAttachData, ClientLib::Family::MailData;

namespace {

void Add(Rewards& rewards, RewardType type, const char* table, int32_t classId, int64_t count) {
  if (const auto row = FindRow(table, classId)) rewards.push_back({type, count, row});
}

// Items of a kind are one, and stand behind the rest.
Rewards RewardsOf(const Seq<MailAttachData>& attachments) {
  using enum MailAttachData::EAttachType;
  Rewards rewards, items, familyItems;
  const auto addTo = [](Rewards& sums, RewardType type, const char* table, const MailAttachData& item) {
    for (RewardInfo& sum : sums)
      if (sum.Row->ClassId() == item.ClassId) return void(sum.Count += item.Amount);
    Add(sums, type, table, item.ClassId, item.Amount);
  };
  for (const MailAttachData& each : attachments) {
    switch (each.Type) {
      case Item:
        addTo(items, RewardType::ItemForJob, "Item", each);
        break;
      case FamilyItem:
        addTo(familyItems, RewardType::FamilyItem, "FamilyItem", each);
        break;
      case GameMoney:
        rewards.Add(RewardType::GameMoney, each.Amount);
        break;
      case BonusTP:
        rewards.Add(RewardType::BonusTP, each.Amount);
        break;
      case FamilyPoint:
        rewards.Add(RewardType::FamilyPoint, each.Amount);
        break;
      case Recipe:
        Add(rewards, RewardType::Craft, "CraftCategory", each.ClassId, 1);
        break;
      case Furniture:
        Add(rewards, RewardType::Furniture, "Furniture", each.ClassId, 1);
        break;
      default:
        Logger::Log::Warn("Slot_Mail", "unknown mail attach type : {0}", EnumName(each.Type));
    }
  }
  rewards.insert(rewards.end(), items.begin(), items.end());
  rewards.insert(rewards.end(), familyItems.begin(), familyItems.end());
  return rewards;
}

Rewards RewardsOf(const ClientLib::Events::RewardMailEventArgs& gains) {
  Rewards rewards;
  rewards.Add(RewardType::GameMoney, gains.GameMoney);
  rewards.Add(RewardType::BonusTP, gains.Tp);
  rewards.Add(RewardType::Craft, gains.Recipe);
  for (const auto& [item, count] : gains.Items) Add(rewards, RewardType::ItemForJob, "Item", item, count);
  for (const auto& [item, count] : gains.FamilyItems) Add(rewards, RewardType::FamilyItem, "FamilyItem", item, count);
  if (gains.FurnitureId) Add(rewards, RewardType::Furniture, "Furniture", gains.FurnitureId, 1);
  return rewards;
}

Str TimeLeft(double seconds) {
  const TimeSpan left = TimeSpan::FromSeconds(seconds);
  if (left.Days() > 0) return Text(619, left.Days(), left.Hours());
  if (left.Hours() > 0) return Text(575, left.Hours(), left.Minutes());
  if (left.Minutes() > 0) return Text(576, left.Minutes());
  return left.Seconds() > 0 ? Text(620) : Str("");
}

}  // namespace

struct Slot_Mail final : Slot {
  Use<Label> Label_Title, Label_Sender, Label_Time;
  Use<GameObject> Icon_Time;
  Use<engine::ScrollView> ScrollView_Attach;
  Rows<UISlot_ItemView> Grid_Attach;
  FIELDS(Label_Title, Label_Sender, Label_Time, Icon_Time, ScrollView_Attach, Grid_Attach)

  Func<void()> Take;

  void SetInfo(const MailData& mail) {
    using namespace ServiceCommon::Util;
    SetLabelText(Label_Title, MailUtil::GetText(MailUtil::Title, mail.Title));
    SetLabelText(Label_Sender, MailUtil::GetText(MailUtil::Sender, mail.Sender));
    const Str left = TimeLeft(mail.RemainTimeSec);  // what was bought on the market waits for as long as it has to
    SetLabelText(Label_Time, left.empty() ? left : Text(621, left));
    SetActive(Icon_Time, !left.empty());
    Grid_Attach.Fill(IconsOf(RewardsOf(mail.AttachList)), [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
      slot.Has.IsClickable = false;
      slot.Bind(icon);
    });
    ScrollView_Attach->ToStart();
  }
  void OnClick_Receive() { Take(); }
  ACTIONS(OnClick_Receive)
};

struct Slot_MailReceiver final : Slot {
  Use<Label> Label_Name;
  Use<GameObject> Sprite_Select;
  FIELDS(Label_Name, Sprite_Select)

  Func<void()> Choose;
  void OnClick_SelectChar() {
    const auto choose = Choose;  // the list is drawn anew
    choose();
  }
  ACTIONS(OnClick_SelectChar)
};

struct UIElement_Mail final : Follows<UIElement, MailRootViewModel> {
  Tabs grid_tab;
  Use<engine::ScrollView> ScrollView_Mail, scrollview_SelectChar;
  Rows<Slot_Mail> grid_Mail;
  Use<Label> label_emptyMsg;
  Use<GameObject> wnd_SelectChar;
  Rows<Slot_MailReceiver> grid_SelectChar;
  Use<Button> btn_Receive;
  Use<engine::Sprite> Btn_AllReceive;
  FIELDS(grid_tab, ScrollView_Mail, scrollview_SelectChar, grid_Mail, label_emptyMsg, wnd_SelectChar, grid_SelectChar, btn_Receive,
         Btn_AllReceive)

  UIElement_Mail() { vm = &ClientLib::Globals::ViewModel().MailBoxViewModel; }

  CHANGES {
    if (change.Draws("MailList")) DrawMails();
    if (change.Draws("SelectedChar")) DrawReceivers();
  }

  void OnShown() override {
    SetActive(wnd_SelectChar, false);
    grid_tab.Fill(IES::IESTableManager::GetByCategory("UITabList", "Mail"), [this](const Str& tab) {
      vm->CurrentTab(tab == "Family" ? ETab::Family : tab == "Char" ? ETab::Character : ETab::Market);
      vm->CurrentTabView()->Refresh();  // what is known, until the answer comes
      ScrollView_Mail->ToStart();
    });
    vm->Enable();
    if (!grid_tab.All().empty()) grid_tab.Choose(grid_tab.All()[0].Key);
    Listen(client().OnRewardMail, [](const auto& gains) { ShowRewards(RewardsOf(gains), Text(1688)); });
    for (const char* box : {"Char", "Family", "Market"})
      if (RedDots()) RedDots()->Bind(RedDots()->Find("Menu", "Mail", box), Ref<MailElementHandler>::New(this));
  }
  void OnHidden() override { vm->Disable(); }
  bool CloseCheck() override {
    if (!wnd_SelectChar->Active()) return true;
    OnClick_PopupClose();
    return false;
  }

  void SetRedDot(const Str& box, bool on) { grid_tab.SetDot(box, on, true); }

  void OnClick_AllReceiveMail() {
    if (vm->CurrentTabView()->MailList.empty()) return;
    if (vm->CurrentTab() == ETab::Character) return vm->AllReceive();
    AskWhoTakes([this] { vm->AllReceive(); });
  }
  void OnClick_Receive() {
    take_();
    OnClick_PopupClose();
  }
  void OnClick_PopupClose() { SetActive(wnd_SelectChar, false); }
  ACTIONS(OnClick_AllReceiveMail, OnClick_Receive, OnClick_PopupClose)

 private:
  DOT(MailElementHandler, UIElement_Mail, Shown, SetRedDot(name, on))

  void DrawMails() {
    const auto tab = vm->CurrentTabView();
    grid_Mail.Fill(tab->MailList, [this](Slot_Mail& slot, const MailViewModel& mail) {
      slot.SetInfo(mail.Mail);
      slot.Take = [this, guid = mail.Mail.Guid] {
        if (vm->CurrentTab() == ETab::Character) return Take(guid);
        AskWhoTakes([this, guid] { Take(guid); });
      };
    });
    SetActive(label_emptyMsg, tab->MailList.empty());
    if (Btn_AllReceive) Btn_AllReceive->Name = tab->MailList.empty() ? "btn_Plain" : "btn_Mint";
    DrawTakeButton();
  }
  // The list may have changed since the player was asked.
  void Take(uint64_t guid) {
    const auto tab = vm->CurrentTabView();
    for (const MailViewModel& mail : tab->MailList)
      if (mail.Mail.Guid == guid) return tab->Receive(mail);
    Toast(Text(460));
  }

  std::vector<MailRootViewModel::Character> Receivers() const {
    auto characters = vm->Chars();
    std::erase_if(characters, [](const auto& character) { return character->Deleted; });
    return characters;
  }
  void AskWhoTakes(Func<void()> take) {
    for (const auto& character : Receivers())
      if (client().Player && character->Name == client().Player->Name) vm->SelectedChar(character);
    take_ = take;
    SetActive(wnd_SelectChar, true);
    DrawReceivers();
    scrollview_SelectChar->ToStart();
  }
  void DrawReceivers() {
    grid_SelectChar.Fill(Receivers(), [this](Slot_MailReceiver& slot, const MailRootViewModel::Character& character) {
      SetLabelText(slot.Label_Name, character->Name);
      SetActive(slot.Sprite_Select, vm->SelectedChar() && vm->SelectedChar()->Guid == character->Guid);
      slot.Choose = [this, character] { vm->SelectedChar(character); };
    });
    DrawTakeButton();
  }
  // The zone takes nothing for nobody.
  void DrawTakeButton() { SetActive(btn_Receive, vm->SelectedChar() && !vm->CurrentTabView()->MailList.empty()); }

  Func<void()> take_;
};
SCREEN(UIElement_Mail, "Mail");
