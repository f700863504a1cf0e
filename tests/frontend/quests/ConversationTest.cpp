// What people say over the field, and what comes of it.
#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Touch.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Notice.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/quests/EpisodePopup.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

// The tests start a conversation through a quest, a person or the task manager, then follow it
// with Hear, answer with Say or the panel's buttons, and end with HearNothing. The panel is looked
// up anew at each use, and Look gives an empty text while its window is closed, so the waits can
// begin before a conversation opens and go on after it ends.
struct ConversationTest : Tests::Game {
  ConversationTest() : Game(false, true) { UIGlobal::ZoneUIInit(); }

  static Tests::Seen Panel() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_Dialog")->Object()); }
  static std::string Look() { return UIGlobal::IsOpen("UIWindow_Dialog") ? Panel().Look() : ""; }
  static bool IsBeingWritten() {
    const auto texts = UIGlobal::FindWindow("UIWindow_Dialog")->Object().GetComponentsBelow<engine::Typewriter>();
    // Writers that run on a hidden part of the panel don't count.
    return std::ranges::any_of(texts, [](const auto* text) { return text->IsRunning() && text->Object().IsActiveInTree(); });
  }
  void Hear(std::string_view text, bool isToItsEnd = true) {
    // Finding the words isn't enough by default: the wait goes on until the writing has stopped,
    // so that the next click moves on instead of meeting a half-written text.
    play->WaitUntil(
        text, [=] { return Look().find(text) != std::string::npos && !(isToItsEnd && IsBeingWritten()); }, 60);
  }
  void HearNothing() {
    play->WaitUntil("silence", [] { return Look().empty(); });
  }
  void Say(std::string_view answer) { Panel().Row(answer).Click("Choice"); }
};

TEST_F(ConversationTest, AreReadToTheirEndThenTheQuestGoesOn) {
  const auto greeting = IES::IESTableManager::GetClass("Quest", "Meadow_Greeting");
  // The quest must be under way in the client before it can be played.
  play->WaitUntil("quest", [&] { return !!GetProgressChecker(client, "Quest", greeting->ClassId()); });
  PlayAuto(*greeting, true);
  Hear("A new face!");
  // Three seconds without a click must change nothing.
  play->Run(3);
  EXPECT_EQ(client.TaskManager->First()->state, ClientLib::TaskState::Process);  // it waits for the reader
  EXPECT_FALSE(client.Quests->IsCompleted("Meadow_Greeting"));
  Panel().Click("Close");
  Hear("Three slimes less");
  // The quest has two conversations, and only closing the second completes it.
  EXPECT_FALSE(client.Quests->IsCompleted("Meadow_Greeting"));  // he hasn't finished
  Panel().Click("Close");
  play->WaitUntil("end", [&] { return client.Quests->IsCompleted("Meadow_Greeting"); });
  HearNothing();
}

TEST_F(ConversationTest, WhoeverIsSpokenToOnHisArrivalSeesTheLandAfterwards) {
  GameManager::ChangeZone(client.ZoneId(), client.CurrentMapType);
  // Added right after the zone change was asked for, with no wait between, so that the
  // conversation meets the loading.
  client.TaskManager->AddDialog(901, "Meadow_Greeting", "", 0, {});
  Hear("A new face!");
  play->WaitUntil("zone", [] { return !GameManager::IsZoneChanging(); });
  Panel().Click("Close");
  HearNothing();
  play->Run(1);
  EXPECT_TRUE(UIGlobal::IsOpen("UIWindow_MainUI"));
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_ZoneLoading"));
}

TEST_F(ConversationTest, ABoardAnswersWhatIsAsked) {
  ClickAgent("Notice board");
  Hear("Which rule");
  // A copy of the place, so that a step taken later can't change what it is compared with.
  const Util::Vec2 place = client.Player->Position();
  engine::Touches::Begin({-100, 200});  // beside the panel
  // A frame has to pass between press and release for the touch to be noticed.
  play->Frame();
  engine::Touches::End();
  play->Run(1);
  EXPECT_EQ(client.Player->Position(), place);
  Panel().Click("Next");
  // The whole text is compared, so the question itself must have made way for the answers.
  EXPECT_EQ(Look(), "[Choice] Whose is the prey?\n[Choice] What if somebody falls?\n[Choice] None.\n");
  Say("What if somebody falls?");
  Hear("carried home");
  Panel().Click("Close");
  HearNothing();
}

TEST_F(ConversationTest, WhoOffersAQuestNamesItsRewardsInOneOrder) {
  Tests::Tables tables;
  // The amounts count the places in the expected order, from money at 1 to hay at 7, while the
  // table names them the other way round. So the order on the panel can't come from the table.
  // Money and the craft are shown without an amount.
  tables.Add(R"(<idspace id="Quest" partial="true"><class ClassId="899" ClassName="rich" RewardFamilyItems="{Hay:7}" RewardItem="{Ore:6}"
      RewardCraft="{Brewing}" RewardBonusTP="4" RewardJobExp="3" RewardExp="2" RewardGameMoney="1"/></idspace>)");
  client.TaskManager->AddDialog(901, "start_quest_dialog_common", "rich", 0, {});
  Hear("There is something");
  Panel().Click("Next");
  EXPECT_NE(Look().find("(ic_mo_silver) (icp_exp 2) (icp_jexp 3) (ic_mo_TP 4) (icon_item_scroll_familyunlock) (icon_ore 6) (icon_grain 7)"),
            std::string::npos)
      << Look();
}

TEST_F(ConversationTest, ATouchBesideAnExplanationOnlyClosesIt) {
  ClickAgent("Notice board");
  Hear("Which rule");
  play->Run(1);
  ItemInfoPopup("Title", "Text", {});
  play->Run(1);
  const auto touch = [this](engine::Vector2 place) {
    engine::Touches::Begin(place);
    play->Frame();
    engine::Touches::End();
    play->Run(1);
  };
  constexpr engine::Vector2 kNext{296, -301};
  // The same place is touched twice: the first touch is used up by the explanation, and the second
  // shows that it would have moved the conversation on.
  touch(kNext);
  EXPECT_FALSE(SystemPopup::Top());
  EXPECT_NE(Look().find("Which rule"), std::string::npos);
  touch(kNext);
  EXPECT_NE(Look().find("Whose is the prey?"), std::string::npos) << Look();
}

TEST_F(ConversationTest, AChaptersEndIsSeenBetweenTwoOfThem) {
  client.TaskManager->AddDialog(901, "Meadow_Greeting", "", 0, {});
  Hear("A new face!");
  // The second one is queued while the first is still open, and the chapter's end comes up right
  // after the click on Close, before the second can begin.
  client.TaskManager->AddDialog(902, "Meadow_Slimes", "", 0, {});
  Panel().Click("Close");
  kit::EpisodePopup("Episode1");
  HearNothing();
  ASSERT_TRUE(IsEpisodePopupOpen());
  UIGlobal::CloseTopUI();
  Hear("Three slimes less");
}

TEST_F(ConversationTest, OnlyWhatCoversTheFieldHoldsThemBack) {
  // Waits until the banner is up, since a conversation added earlier could slip in before it.
  const auto rise = [this] {
    hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::Levelup, .textMsg = "8"});
    play->WaitUntil("banner", IsLevelUpPopupOpened);
  };
  // Those that need no end of their own are cleared away at the bottom of the loop.
  const Func<void()> nothing = [] {}, closeAll = [] { UIGlobal::CloseAllElementExceptMainUI(); };
  const struct {
    const char* Name;
    Func<void()> Begin, End;
    bool IsWaitedFor = false;
  } cases[] = {
      {"question", [] { Ask("Sure?", "Yes", [] {}); }, nothing},
      {"banner", [] { hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::QuestStart}); }, nothing},
      {"fight", [this] { client.IsBattle = true; }, [this] { client.IsBattle = false; }},
      {"automatic play", [this] { client.AutoPlay->Fight(); }, [this] { client.AutoPlay->Stop(); }},
      {"lesson", [] { OpenUI::Tutorial("Quest", 0, false); }, nothing},
      {"event board", [] { Open("Event"); }, nothing},
      {"content", [] { OpenUI::OpenUIAtContentView("QuestList", ""); }, closeAll, true},
      {"chapter's page", [] { kit::EpisodePopup("Episode1"); }, [] { UIGlobal::CloseTopUI(); }, true},
      {"level", rise, [this] { play->WaitUntil("banner's end", [] { return !IsLevelUpPopupOpened(); }); }, true},
  };
  // Each conversation gets a handle of its own, from 901 for the first case to 909 for the ninth.
  for (int32_t handle = 901; const auto& each : cases) {
    SCOPED_TRACE(each.Name);
    each.Begin();
    client.TaskManager->AddDialog(handle++, "Meadow_Greeting", "", 0, {});
    // A fixed short time and not a wait, because in some cases the panel has to stay closed.
    play->Run(0.2);
    EXPECT_EQ(UIGlobal::IsOpen("UIWindow_Dialog"), !each.IsWaitedFor);
    // What holds a conversation back must end before it can be heard. The others last until it is
    // over, which shows that it runs its whole course beside them.
    if (each.IsWaitedFor) each.End();
    Hear("A new face!");
    Panel().Click("Close");
    HearNothing();
    if (!each.IsWaitedFor) each.End();
    // Leftover questions and windows would cover the field for the next case.
    popups.Take();
    UIGlobal::CloseAllElementExceptMainUI();
  }
}

}  // namespace
