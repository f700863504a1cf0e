// The mailbox screen: a tab for each of the client's three boxes, and the character that receives what any of them may.
#pragma once

#include <vector>

#include "client/Account/CharacterInventory.h"
#include "client/Account/MailInventory.h"

namespace ClientLib::ViewModels {

ENUM(ETab, int32_t, Family, Character, Market, Max);

struct MailViewModel {
  Family::MailData Mail;
  uint64_t SelectChar = 0;  // the character that is to receive it, or 0
};

// Tells of "MailList".
class MailBoxViewModel final : public PropertyChanged {
 public:
  const ETab Tab;
  // Whether the receiving character is chosen. For the family's mails, whether one ever needed that.
  bool AnyCharacterScope;
  std::vector<MailViewModel> MailList;

  MailBoxViewModel(Client& client, ETab tab);
  // While it is enabled, it follows the client's mailbox.
  void Enable();
  void Disable() { mailBox_ = {}; }
  void Refresh();

  // Asks the zone for what the mails carry. Does nothing if the mail needs a character and has none.
  void Receive(const MailViewModel& mail);
  void AllReceive(uint64_t charGuid);

 private:
  void Request(uint64_t charGuid, const Seq<uint64_t>& mails, bool anyCharacterScope);

  Client& client_;
  Subscription mailBox_;
};

// Tells of "CurrentTab", "SelectedIndex", "IsNew", "SelectedChar", and of what its tabs tell.
class MailRootViewModel final : public PropertyChanged {
 public:
  using Character = Family::CharacterInventory::Info;

  explicit MailRootViewModel(Client& client);
  // While the screen is shown.
  void Enable();
  void Disable();

  bool IsNew = false;  // there is mail
  MailBoxViewModel Tabs[3];

  // Choosing a tab loads its mails.
  ETab CurrentTab() const { return tab_; }
  void CurrentTab(ETab value);
  int32_t SelectedIndex() const { return static_cast<int32_t>(tab_); }
  void SelectedIndex(int32_t value);
  // Null for Max.
  Ptr<MailBoxViewModel> CurrentTabView();

  // The characters that the player may choose on this tab, deleted ones too.
  std::vector<Character> Chars() const;
  const Character& SelectedChar() const { return character_; }
  // It can't be taken back.
  void SelectedChar(const Character& value);

  // All mails of the current tab.
  void AllReceive();

 private:
  void SelectedTab();
  void PassCharacter(MailBoxViewModel& tab) const;

  Client& client_;
  ETab tab_{};
  Character character_;
  Subscription mailBox_, tabChanges_[3];
};

}  // namespace ClientLib::ViewModels
