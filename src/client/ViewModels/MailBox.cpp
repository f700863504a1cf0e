#include "client/ViewModels/MailBox.h"

#include "client/Account/FamilyInfo.h"
#include "client/Market/MarketOperations.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/MailRequests.h"

namespace ClientLib::ViewModels {

namespace {

// The client's box of each tab.
struct Box {
  const char* list;
  const Family::MailInventory::Box& (Family::MailInventory::*mails)() const;
};
constexpr Box kBoxes[] = {{"FamilyMails", &Family::MailInventory::FamilyMails},
                          {"CharMails", &Family::MailInventory::CharMails},
                          {"MarketMails", &Family::MailInventory::MarketMails}};
const Box& BoxOf(ETab tab) { return kBoxes[static_cast<size_t>(tab)]; }

}  // namespace

MailBoxViewModel::MailBoxViewModel(Client& client, ETab tab) : Tab(tab), AnyCharacterScope(tab != ETab::Family), client_(client) {}

void MailBoxViewModel::Enable() {
  mailBox_ = {};
  mailBox_ = client_.MailBox->OnChanged.Subscribe([this](std::string_view name) {
    if (name == BoxOf(Tab).list) Refresh();
  });
}

void MailBoxViewModel::Refresh() {
  MailList.clear();
  for (const auto& [guid, mail] : ((*client_.MailBox).*BoxOf(Tab).mails)()) {
    MailList.push_back({mail});
    AnyCharacterScope |= mail.AnyCharacterScope;
  }
  OnPropertyChanged("MailList");
}

void MailBoxViewModel::Receive(const MailViewModel& mail) {
  const bool needsCharacter = Tab == ETab::Market || (Tab == ETab::Family && mail.Mail.AnyCharacterScope);
  if (!needsCharacter || mail.SelectChar) Request(mail.SelectChar, {mail.Mail.Guid}, mail.Mail.AnyCharacterScope);
}
void MailBoxViewModel::AllReceive(uint64_t charGuid) {
  Seq<uint64_t> guids{empty};
  for (const MailViewModel& mail : MailList) guids.Add(mail.Mail.Guid);
  Request(charGuid, guids, AnyCharacterScope);
}
void MailBoxViewModel::Request(uint64_t charGuid, const Seq<uint64_t>& mails, bool anyCharacterScope) {
  if (Tab == ETab::Family) ReqZoneRecvFamilyMails(client_, charGuid, mails, anyCharacterScope);
  if (Tab == ETab::Character) ReqZoneRecvMails(client_, mails);
  if (Tab == ETab::Market) ReqZoneRecvMarketMails(client_, charGuid, mails);
}

MailRootViewModel::MailRootViewModel(Client& client)
    : Tabs{{client, ETab::Family}, {client, ETab::Character}, {client, ETab::Market}}, client_(client) {}

void MailRootViewModel::Enable() {
  Disable();
  mailBox_ = client_.MailBox->OnChanged.Subscribe([this](std::string_view name) {
    if (name != "IsNew") return;
    IsNew = client_.MailBox->IsNew();
    OnPropertyChanged(name);
  });
  for (size_t i = 0; i < std::size(Tabs); ++i)
    tabChanges_[i] = Tabs[i].OnChanged.Subscribe([this, i](std::string_view name) {
      if (character_) PassCharacter(Tabs[i]);  // the mails are new ones
      OnPropertyChanged(name);
    });
  SelectedTab();
}
void MailRootViewModel::Disable() {
  mailBox_ = {};
  for (Subscription& changes : tabChanges_) changes = {};
  for (MailBoxViewModel& tab : Tabs) tab.Disable();
}

void MailRootViewModel::CurrentTab(ETab value) {
  tab_ = value;
  SelectedTab();
  OnPropertyChanged("CurrentTab");
}
void MailRootViewModel::SelectedIndex(int32_t value) {
  CurrentTab(static_cast<ETab>(value));
  OnPropertyChanged("SelectedIndex");
}
Ptr<MailBoxViewModel> MailRootViewModel::CurrentTabView() {
  for (MailBoxViewModel& tab : Tabs)
    if (tab.Tab == tab_) return &tab;
  return nullptr;
}

void MailRootViewModel::SelectedTab() {
  for (MailBoxViewModel& tab : Tabs) {
    if (tab.Tab == tab_)
      tab.Enable();
    else
      tab.Disable();
    if (character_) PassCharacter(tab);
  }
  if (tab_ == ETab::Market) WebReqMarketMailList(client_);
  if (tab_ == ETab::Character) WebReqCharacterMailList(client_, 0);
  if (tab_ == ETab::Family) WebReqFamilyMailList(client_);
}

std::vector<MailRootViewModel::Character> MailRootViewModel::Chars() const {
  std::vector<Character> characters;
  if (tab_ == ETab::Character) return characters;
  for (const auto& [slot, character] : client_.FamilyData->Chars->All()) characters.push_back(character);
  return characters;
}
void MailRootViewModel::SelectedChar(const Character& value) {
  if (!value) return;
  character_ = value;
  for (MailBoxViewModel& tab : Tabs) PassCharacter(tab);
  OnPropertyChanged("SelectedChar");
}
void MailRootViewModel::PassCharacter(MailBoxViewModel& tab) const {
  for (MailViewModel& mail : tab.MailList) mail.SelectChar = character_->Guid;
}

void MailRootViewModel::AllReceive() {
  const auto tab = CurrentTabView();
  if (!tab || tab->MailList.empty() || (tab_ == ETab::Family && tab->AnyCharacterScope && !character_)) return;
  tab->AllReceive(character_ ? character_->Guid : 0);
}

}  // namespace ClientLib::ViewModels
