// What a tap on a quest leads to.
#include "client/Control/AutoMode.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/ZoneConnections.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/quests/QuestState.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/Game.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocQuestSub.h"

namespace {

struct QuestPlayTest : Tests::Game {
  Tests::Tables tables;
  int32_t id = 900;

  QuestPlayTest() : Game(false, true) {}
  ~QuestPlayTest() override { Forget(); }

  // A tap on a quest with those columns, which the player has begun.
  bool Tap(std::string_view columns) {
    Forget();
    UIGlobal::CloseAllElementExceptMainUI();
    popups.Take();
    ++id;
    tables.Add(Format(R"(<idspace id="Quest" partial="true"><class ClassId="{0}" ClassName="tap{0}" {1}/></idspace>)", id, columns));
    const auto checker = ClientLib::ProgressCheckerFactory::CreateInstance("Quest", id, 1000 + id, {}, client);
    checker->Set("Status", 2.0);
    client.Quests->Attach(checker);
    return OnAutoLogic(checker->BaseClass.get(), true);
  }
  void Forget() {
    questState().selectedQuest = nullptr;
    for (const auto& each : std::vector(client.Quests->Attached()))
      if (each->ClassId() > 900 && each->ClassId() < 1000) client.Quests->Detach(each);
  }
};

TEST_F(QuestPlayTest, EachKindHasItsWay) {
  const struct {
    const char *columns, *screen, *popup;
    bool IsPlayed = false;
  } cases[] = {
      {R"(QuestType="Craft" trigger="Sword")", "Craft", ""},
      {R"(QuestType="JobChange" trigger="Warrior")", "SkillAbility", ""},
      {R"(QuestType="EquipItem" trigger="Sword" OpenUIArg="{UIWindow_ContentView,Inventory}")", "Inventory", "", true},
      {R"(QuestType="UseItem" trigger="Potion")", "Inventory", ""},
      {R"(QuestType="QuestClear" trigger="Meadow_Boars")", "", "This quest isn't open to you yet. [OK]\n"},
      {R"(QuestType="QuestStart" trigger="{Meadow_Boars,Meadow_Cure}")", "", "This quest isn't open to you yet. [OK]\n"},
      {R"(QuestType="Fusion" trigger="Sword")", "", ""},
      {"", "", ""},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(Tap(each.columns), each.IsPlayed) << each.columns;
    EXPECT_EQ(popups.Take(), each.popup) << each.columns;
    if (!*each.screen) continue;
    const auto screen = UIGlobal::FindElement(each.screen);
    EXPECT_TRUE(screen && screen->IsActive()) << each.columns;
  }
}

TEST_F(QuestPlayTest, BehindItsScreenLiesTheMenuOrTheField) {
  const auto tap = [this](const char* columns) { return [this, columns] { Tap(columns); }; };
  const struct {
    const char* what;
    Func<void()> open;
    bool hasMenu;
  } cases[] = {{"a quest's screen", tap(R"(QuestType="Trigger" OpenUIArg="{UIWindow_ContentView,Achievement}")"), true},
               {"UseItem", tap(R"(QuestType="UseItem" trigger="Potion")"), false},
               {"a link", [] { OpenUI::OpenUIStr("{UIWindow_ContentView,Shop,Shop_Item}"); }, true},
               {"EquipVidaru", tap(R"(QuestType="EquipVidaru")"), false},
               {"a new item's line", [] { OpenUI::Bag(); }, true}};
  for (const auto& [what, open, hasMenu] : cases) {
    open();
    ASSERT_TRUE(UIGlobal::IsOpen("UIWindow_ContentView")) << what;
    for (int i = 0; i < 5 && UIGlobal::IsOpen("UIWindow_ContentView"); ++i) UIGlobal::CloseTopUI();  // a guide may lie over it
    EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_ContentView")) << what;
    EXPECT_EQ(UIGlobal::IsOpen("UIWindow_Menu"), hasMenu) << what;
    UIGlobal::CloseWindow("UIWindow_Menu");
  }
}

TEST_F(QuestPlayTest, ADungeonOfItsOwnIsEnteredAtOnce) {
  // The trial's beasts come once the hero has reached its middle.
  for (const char* dungeon : {"Story_WolfDen", "Trial_Trappers"}) {
    Tap(Format(R"(QuestType="DungeonClear" trigger="{0}")", dungeon));
    play->WaitUntil(
        dungeon, [this] { return client.IsDungeon() && play->IsPlayerReady() && !GameManager::IsZoneChanging(); }, 60);
    play->Run(2);
    EXPECT_FALSE(client.AutoPlay->IsOn());
    UIGlobal::ZoneUIInit();
    Tests::Seen(UIGlobal::FindWindow("UIWindow_MainUI")->Object()).Click("AutoDungeon");
    EXPECT_FALSE(client.CurrentFieldMap->IsDungeonHelperActive);
    play->WaitUntil(
        "the way to its beasts",
        [this] {
          const auto step = client.AutoPlay->IsFollowing() ? client.AutoProgressManager->CurrentAutoProgressStatus() : nullptr;
          return step && step->ProgressData->ProgressInfo.first == "Dungeon";
        },
        60);
    InstanceToZone(client);
    play->WaitUntil(
        "field", [this] { return !client.IsDungeon() && play->IsPlayerReady() && !GameManager::IsZoneChanging(); }, 60);
  }
}

TEST_F(QuestPlayTest, WhatIsToBeSeenIsDoneOnceItsScreenIsOpen) {
  tables.Add(R"(<idspace id="Quest" partial="true"><class ClassId="899" ClassName="look" QuestType="OpenUI" trigger_count="1"
      OpenUIArg="{UIWindow_MainUI,BarrackInGameView}" SaveDB="false"/></idspace>)");
  const auto look = IES::IESTableManager::GetClass("Quest", 899);
  const auto isOn = [&] { return !!GetProgressChecker(client, "Quest", 899); };
  client.LocalServer()->GetEngine()->ClientMng().Clients().front()->Player()->QuestSub()->StartTempQuest(*look);
  play->WaitUntil("the quest", isOn);
  OnAutoLogic(look, true);
  play->WaitUntil(
      "thanks", [&] { return !isOn(); }, 5);
  EXPECT_TRUE(UIGlobal::IsSomethingOpen()) << "The house's list is still there";
}

TEST_F(QuestPlayTest, WhatSkipsOthersAsksFirst) {
  constexpr char kQuest[] = R"(QuestType="Trigger" trigger="test_villager" Zone="test_field" RewardQuestClear="{Meadow_Cure}")";
  EXPECT_TRUE(Tap(kQuest));
  EXPECT_NE(popups.Take().find("This quest skips a part of the story. Begin it? [Cancel] [Accept]"), std::string::npos);
  EXPECT_FALSE(client.AutoPlay->IsFollowing());
  popups.Press("Accept");
  EXPECT_TRUE(client.AutoPlay->IsFollowing());
}

TEST_F(QuestPlayTest, WhoHasFoughtForAQuestFightsOnAfterIt) {
  using enum Packet::Message::PKS_ZC_PLAYER_QUEST_END::RESULT;
  const struct {
    bool HasFought;
    Packet::Message::PKS_ZC_PLAYER_QUEST_END::RESULT Result;
    bool IsNextDue, FightsOn;
  } cases[] = {
      {true, COMPLETE, false, true}, {false, COMPLETE, false, false}, {true, INCOMPLETE, false, false}, {true, COMPLETE, true, false}};
  for (const auto& each : cases) {
    SCOPED_TRACE(testing::Message() << "case " << &each - cases);
    ASSERT_TRUE(Tap(R"(QuestType="Trigger" trigger="test_villager" Zone="test_field")") && client.AutoPlay->IsFollowing());
    if (each.HasFought) client.AutoPlay->NoteFight();
    client.AutoPlay->Stop();
    questState().AutoStartQuest =
        each.IsNextDue ? AutoStartQuestData(client.Quests->Attached().front()->BaseClass.get(), 0) : AutoStartQuestData();
    Packet::Message::PKS_ZC_PLAYER_QUEST_END end;
    end.Result = each.Result;
    end.Idspace = GameCommon::EIdspace::Quest;
    end.ClassId = id;
    client.ReceiveVirtualPacket(end);
    play->Frame();
    EXPECT_EQ(client.AutoPlay->IsFighting(), each.FightsOn);
    client.AutoPlay->Stop();
  }
  questState().AutoStartQuest = {};
}

}  // namespace
