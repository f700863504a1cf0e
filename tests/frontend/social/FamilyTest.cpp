// Other families: who asks to be a friend, who is found by name, and whom one doesn't want to hear of.
#include "client/Account/BlockList.h"
#include "client/Account/FamilyInfo.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct FamilyTest : Tests::Game {
  FamilyTest() : Game(false, true) {}
  ~FamilyTest() override { UIGlobal::CloseAllUI(); }
  void Choose(const char* tab) {
    UIGlobal::FindElement("Friend")->OnChangedCurrentTab(tab);
    play->AwaitServices();
    play->Frame();
  }
  // To the question of before.
  std::string Answer(int32_t button) {
    popups.Take();
    popups.Press(kit::Text(button));
    play->AwaitServices();
    play->Frame();
    return popups.Take();
  }
};

TEST_F(FamilyTest, WhoAsksBecomesAFriend) {
  const auto friends = Show("Friend");
  Choose("RequestMe");
  friends.Row("Ann").Click("Accept");
  popups.Take();
  EXPECT_EQ(Answer(1098), Format("()Ann\n{0} [OK]\n", kit::Text(1979)));
  EXPECT_EQ(friends.Look().find("Ann"), std::string::npos);
  Choose("FriendList");
  EXPECT_NE(friends.Look().find("Ann Online"), std::string::npos) << friends.Look();
}

TEST_F(FamilyTest, AStrangerIsFoundAskedAndBlocked) {
  const auto friends = Show("Friend");
  Choose("FriendList");
  const auto find = [&](const char* name) {
    UIGlobal::FindElement("Friend")->Object().Find("Input_Name")->GetComponent<engine::Input>()->Change(name);
    friends.Click("Search");
    play->AwaitServices();
    play->Frame();
  };
  find(" ");
  EXPECT_EQ(popups.Take(), "");
  find("Nobody");
  EXPECT_EQ(popups.Take(), Format("(){0} [OK]\n", kit::Text(2161)));
  find("Bob");
  const auto bob = Find("FamilyPopup");
  EXPECT_NE(bob.Look().find("Bobby"), std::string::npos) << bob.Look();
  bob.Click("RequestFriend");
  EXPECT_EQ(Answer(1004), Format("()Bob\n{0} [OK]\n", kit::Text(1970))) << "asked";
  bob.Click("RequestFriend");
  EXPECT_EQ(Answer(1004), Format("()Bob\n{0} [OK]\n", kit::Text(1973))) << "asked again";

  bob.Click("Block");
  Answer(311);
  EXPECT_TRUE(client.FamilyData->Block->Contain("Bob"));
  bob.Click("RequestFriend");
  EXPECT_EQ(Answer(1004), Format("(){0} [OK]\n", kit::Text(1963)));
  bob.Click("Unblock");
  Answer(1218);
  EXPECT_FALSE(client.FamilyData->Block->Contain("Bob"));

  FamilyPopup(client.FamilyData->FamilyName);
  EXPECT_EQ(bob.Look().find("Block"), std::string::npos) << bob.Look();
}

}  // namespace
