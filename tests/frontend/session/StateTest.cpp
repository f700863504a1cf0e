// What the reactions to packets and the screens have in common.
#include "client/Account/FamilyInfo.h"
#include "foundation/Stowlet/IStowletStorage.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/hud/HudState.h"
#include "frontend/items/ItemState.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/session/Options.h"
#include "frontend/session/SessionState.h"
#include "frontend/shop/ShopState.h"
#include "tests/support/Screens.h"

namespace {

struct StateTest : Tests::Screens {
  HeldClock clock{DateTime(2024, 3, 1, 12, 0, 0)};
};

TEST_F(StateTest, ANewSessionForgetsWhatTheLastOneHeard) {
  dungeonState().isQueueing = true;
  questState().LastMainQuestName = "TheWolf";
  dungeonState().IsDungeonHost = shopState().EnableItemPopup = false;
  shopState().ShopBuyResult = true;
  questState().selectDialogIndex = 2;
  hudState().chatSystemList.push_back({"wolf", "grr"});
  itemState().NewItemLog.Add("Item", 1, 1);
  clock.Advance(TimeSpan(0, 1, 0));

  std::string heard;
  // A player who waits in a queue stays there: isQueueing outlives the reset.
  const Subscription ends = SessionEnds.Subscribe([&] { heard += dungeonState().isQueueing ? "queue " : ""; });
  const Subscription quests = PlayerQuestListChanged.Subscribe([&] { heard += "quests"; });
  ResetSession();
  EXPECT_EQ(heard, "queue quests");
  EXPECT_TRUE(dungeonState().isQueueing && dungeonState().IsDungeonHost && shopState().EnableItemPopup);
  EXPECT_FALSE(shopState().ShopBuyResult);
  EXPECT_EQ(questState().LastMainQuestName, "TheWolf");
  EXPECT_EQ(questState().selectDialogIndex, -1);
  EXPECT_TRUE(hudState().chatSystemList.empty() && itemState().NewItemLog.ItemList().empty());
  EXPECT_EQ(itemState().NewItemLog.Time(), DateTime::Now());
  EXPECT_TRUE(std::exchange(client.TriggerUserInfo, false));
  dungeonState().isQueueing = false;
}

TEST_F(StateTest, TheLogSumsUpWhatIsWon) {
  ItemLog log;
  int32_t told = 0;
  const Subscription changes = ItemLogChangedEventHandler.Subscribe([&](const NewItemLogChangedEventArgs&) { ++told; });
  clock.Advance(TimeSpan(0, 1, 0));
  log.Add("Item", 7, 3);
  const DateTime first = DateTime::Now();
  clock.Advance(TimeSpan(0, 1, 0));
  log.Add("Item", 7, 2);
  log.Add("FamilyItem", 7, 1);
  ASSERT_EQ(log.ItemList().size(), 2u);
  EXPECT_EQ(log.ItemList()[0].Count, 5);
  EXPECT_EQ(log.Time(), first);
  EXPECT_EQ(told, 3);
}

TEST_F(StateTest, AQuestStartsByItselfWithinFifteenSeconds) {
  const auto quest = tables.Add(R"(<idspace id="Quest"><class ClassId="1" ClassName="Wolf"/></idspace>)")->Rows()[0];
  const AutoStartQuestData start(quest, 0);
  clock.Advance(TimeSpan(0, 0, 14));
  EXPECT_TRUE(start.HasData());
  EXPECT_EQ(start.BaseClass()->ClassName(), "Wolf");
  clock.Advance(TimeSpan(0, 0, 1));
  EXPECT_FALSE(start.HasData());
  EXPECT_FALSE(AutoStartQuestData().HasData());
}

TEST_F(StateTest, AdvertisementAtNightNeedsSomeByDay) {
  EXPECT_FLOAT_EQ(OptionHibernate(), 0.5f);
  OptionAlarmAdvertisement(0);
  OptionAlarmNight(1);
  EXPECT_EQ(OptionAlarmNight(), 0);
  OptionAlarmAdvertisement(1);
  OptionAlarmNight(1);
  EXPECT_EQ(OptionAlarmNight(), 1);
  ClientLib::Globals::Stowlet().DeleteAll();
}

}  // namespace
