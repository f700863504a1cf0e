// The mailbox, as the player uses it in the field.
#include "client/Account/MailInventory.h"
#include "client/Web/FamilyRequests.h"
#include "client/Web/MailRequests.h"
#include "frontend/kit/Tabs.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/ServiceCommon/Mail.h"
#include "tests/support/Game.h"

namespace {

struct MailTest : Tests::Game {
  ~MailTest() override { UIGlobal::CloseAllUI(); }
  void Send(const char* title, const char* attached, bool isForHero) {
    play.Service->With("me", [&](LocalServices::Account& account) {
      LocalServices::StoredMail mail;
      mail.Sender = "Ann";
      mail.Title = title;
      mail.attach = attached;
      if (isForHero) mail.CharGuid = account.Player().Guid;
      play.Service->SendMail(account, mail);
    });
  }
  // How much each hero has, as it is stored.
  std::string Ore() {
    std::string ore;
    play.Service->With("me", [&](LocalServices::Account& account) {
      for (const auto& hero : account.Characters) {
        int64_t count = 0;
        for (const auto& item : hero.Items)
          if (item.ClassId == 40) count += item.StackCount();
        ore += Format("{0}:{1} ", hero.Name, count);
      }
    });
    return ore;
  }
  // The tabs with a dot.
  static std::string Dots() {
    std::string dots;
    for (const auto* tab : UIGlobal::FindElement("Mail")->Object().GetComponentsBelow<UISlot_ContentTabView>())
      if (tab->RedDot->Active()) dots += Format("{0} ", tab->Object().Name);
    return dots;
  }
  // The hero who would take it, if one is asked for.
  static std::string Chosen() {
    std::string chosen;
    for (const auto* label : UIGlobal::FindElement("Mail")->Object().GetComponentsBelow<engine::Label>()) {
      const auto mark = label->Object().Parent()->Find("Sprite_Select");
      if (label->Object().Name == "Label_Name" && mark && mark->IsActiveInTree()) chosen += Format("{0} ", label->Text);
    }
    return chosen;
  }
};

TEST_F(MailTest, TheChosenHeroTakesTheFamilysMails) {
  WebReqCharCreate(client, {.Name = "Sister", .Slot = 1, .PcId = 1});
  Send("Ore", "1:40:2,2:500,1:40:3", false);
  const auto mail = Show("Mail");
  play->Run(0.5);
  EXPECT_EQ(Dots(), "Family ");
  const std::string look = mail.Row("Ore").Look();
  EXPECT_TRUE(look.starts_with("Ore Ann Time left: 29 d 23 h (ic_mo_silver 500) (icon_ore 5) ")) << look;

  // The back key only closes the choice.
  mail.Row("Ore").Click("btn_receive");
  EXPECT_EQ(Chosen(), "Hero ");
  UIGlobal::CloseTopUI();
  EXPECT_EQ(Chosen(), "");

  mail.Row("Ore").Click("btn_receive");
  mail.Row("Sister").Click("Back");
  EXPECT_EQ(Chosen(), "Sister ");
  mail.Click("btn_Receive");
  EXPECT_EQ(Chosen(), "");
  play->Run(0.5);
  EXPECT_EQ(popups.Take(), "What you get GameMoney:500 Ore:5\n");
  EXPECT_EQ(Ore(), "Hero:0 Sister:5 ");
  EXPECT_EQ(mail.Look().find("Ore"), std::string::npos);

  // The character who plays is asked for first, each time.
  Send("More", "1:40:1", false);
  Send("Most", "1:40:7", false);
  WebReqFamilyMailList(client);
  play->Run(0.5);
  mail.Click("AllReceive");
  EXPECT_EQ(Chosen(), "Hero ");
  mail.Click("btn_Receive");
  play->Run(0.5);
  EXPECT_EQ(Ore(), "Hero:8 Sister:5 ");
  EXPECT_EQ(Dots(), "");

  client.MailBox->Load(ClientLib::Family::MailInventory::EType::Market, {ServiceCommon::Util::MailInfo()});
  play->Run(0.1);
  EXPECT_EQ(Dots(), "Market ");
}

TEST_F(MailTest, AHeroTakesHisOwnAtOnce) {
  Send("Potions", "1:50:1", true);
  Send("Ore", "1:40:2", true);
  Send("More", "1:40:3", true);
  const auto mail = Show("Mail");
  mail.Row("This hero").Click("Tab");
  play->Run(0.5);
  EXPECT_EQ(Dots(), "Family Char ");
  mail.Row("Ore").Click("btn_receive");
  play->Run(0.5);
  EXPECT_EQ(popups.Take(), "What you get Ore:2\n");
  mail.Click("AllReceive");
  play->Run(0.5);
  EXPECT_EQ(popups.Take(), "What you get Potion:1 Ore:3\n");
  EXPECT_EQ(Ore(), "Hero:5 ");
  EXPECT_EQ(Dots(), "Family ");
}

}  // namespace
