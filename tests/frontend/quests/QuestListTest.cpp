// All quests of the hero: by kind, pinned, begun and given up.
#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "data/IES/IESTableManager.h"
#include "frontend/quests/QuestList.h"
#include "frontend/terminal/Evening.h"
#include "frontend/windows/ContentView.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct QuestListTest : Tests::Game {
  static void Choose(std::string_view tab) {
    Tests::Seen(UIGlobal::FindWindow<UIWindow_ContentView>()->Grid_Tab->Object()).Row(tab).Click("Tab");
  }
  bool HasBoars() const { return !!GetProgressChecker(client, "Quest", 10000); }
};

TEST_F(QuestListTest, AQuestIsGivenUpAndBegunAgain) {
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(Terminal::FollowQuest(*play));
  play.AcceptWish(10000);
  play->Run(0.5);

  const auto list = Show("QuestList");
  const auto says = [&](std::string_view text) { return list.Look().find(text) != std::string::npos; };
  play->Frame();
  EXPECT_TRUE(says("[Select] 1-2 A tale without an end [Bookmark]\n")) << list.Look();
  const auto isTold = [&](std::string_view text) { return Contains(popups.Take(), text); };
  popups.Take();
  list.Click("RemoveLock");
  EXPECT_TRUE(isTold("You can't give up this quest.\n"));

  Choose("Side quests");
  EXPECT_TRUE(says("Drive the boars out of the corn (0/2)")) << list.Look();
  EXPECT_TRUE(says("Rewards (ic_mo_silver 80) (icp_exp 20)")) << list.Look();
  Choose("Story");
  OpenUI::OpenUIAtContentView("QuestList", "Meadow_Boars");
  play->Frame();
  EXPECT_TRUE(says("Drive the boars out of the corn (0/2)")) << "Opened for that quest\n" << list.Look();
  popups.Take();
  list.Click("QuestCancel");
  EXPECT_TRUE(isTold("You gave up the quest Boars in the corn.\n"));
  play->WaitUntil("end", [&] { return !HasBoars(); });
  play->Frame();
  EXPECT_TRUE(says("[Select] Boars in the corn (not started) [Bookmark]\n")) << list.Look();

  list.Click("QuestStart");
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_ContentView"));
  play->WaitUntil("question", [] { return UIGlobal::IsOpen("UIWindow_Dialog"); });
  const Tests::Seen dialog(UIGlobal::FindWindow("UIWindow_Dialog")->Object());
  play->WaitUntil(
      "words", [&] { return !dialog.Look().empty(); }, 1);
  play->Run(2);  // until all of them are written
  dialog.Click("Next");
  EXPECT_EQ(
      dialog.Look(),
      "Boars in the corn Drive the boars out of the corn What you get (ic_mo_silver 80) (icp_exp 20) [QuestNo] Another time [QuestYes] "
      "I'll do it");
  dialog.Click("QuestYes");
  play->WaitUntil("boars", [&] { return HasBoars(); });
}

TEST_F(QuestListTest, OpensWhereTheQuestIsListed) {
  const auto attach = [this](const char* table, std::string_view idspace, std::string_view name) {
    const auto quest =
        ClientLib::ProgressCheckerFactory::CreateInstance(idspace, IES::IESTableManager::GetClass(table, name)->ClassId(), 901, {}, client);
    quest->Set("Status", 2.0);
    client.Quests->Attach(quest);
    return quest;
  };
  const auto search = attach("Item", "CraftQuest", "Leaf");
  search->Set("CraftId", IES::IESTableManager::GetClass("Craft", "Craft_OnionSoup")->ClassId());
  search->Set("trigger_count", 2);
  OpenUI::OpenUIAtContentView("QuestList", "Leaf");
  play->Run(0.1);
  EXPECT_NE(Find("QuestList").Look().find("Onion soup"), std::string::npos) << Find("QuestList").Look();
  EXPECT_NE(Find("QuestList").Look().find("(0/2)"), std::string::npos) << Find("QuestList").Look();

  attach("Quest", "Quest", "After_Night");
  EXPECT_EQ(ViewModel::QuestListViewModel().GetSubTabFilterValue(), 4);
}

TEST_F(QuestListTest, LeadsToTheFieldAndToTheChapter) {
  UIGlobal::ZoneUIInit();
  const auto choose = [this] {
    Tests::Seen(UIGlobal::FindWindow("UIWindow_MainUI")->Object()).Click("Menu");
    Tests::Seen(UIGlobal::FindWindow("UIWindow_Menu")->Object()).Row("Quests").Click("Back");
    play->Frame();
    return Find("QuestList");
  };
  choose().Click("AutoPlay");
  EXPECT_FALSE(UIGlobal::IsSomethingOpen()) << "He sets off, and wants to see where";
  client.AutoPlay->Stop();
  choose().Click("QuestZone");
  play->Run(1);
  EXPECT_NE(Find("WorldMap").Look().find("Chapter 1"), std::string::npos) << Find("WorldMap").Look();
  EXPECT_NE(Find("WorldMap").Look().find("Ashford Meadow"), std::string::npos) << Find("WorldMap").Look();
  UIGlobal::CloseTopUI();  // to the world
  UIGlobal::CloseTopUI();  // to the map of the zone
  play->Run(.1);
  EXPECT_TRUE(UIGlobal::FindElement("ZoneMap")->IsActive());
}

}  // namespace
