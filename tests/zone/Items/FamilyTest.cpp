/*
 * What a family shares is tested here: money, level and unlocked functions, single properties,
 * buffs and the rewards of the current period. The zone keeps its own values and exchanges them
 * with the service by requests, so many tests look at the state before and after an answer.
 * Answer() completes the requests without a frame, Frame() and Run() let the zone move on, and
 * several packets to the client wait for that.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Items/FamilyBuffInstance.h"
#include "zone/Quests/FocQuestMain.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct FamilyTest : testing::Test {
  Tests::Owner owner;

  // The service's amount, which lags behind Cash.GameMoney() by whatever isn't saved yet.
  int32_t StoredMoney() {
    return owner.Service.With("me", [](LocalServices::Account& account) { return account.Family.CurrentGameMoney; });
  }
  // Runs until no request is left, including those that an answer sets off. The zone's clock
  // doesn't advance, so nothing timed happens here.
  void Answer() {
    while (!owner.Persistency.IsIdle()) owner.Persistency.Update();
  }
};

// Money.

TEST_F(FamilyTest, EarnedMoneyIsStoredInPortions) {
  owner.Cash.LoadGameMoney(0);
  owner.Cash.AddGameMoneyByZone(100);
  // Nothing is stored after 29 seconds; by 31 the first save is on its way.
  owner.Run(29);
  EXPECT_EQ(StoredMoney(), 0);
  owner.Run(2);
  owner.Cash.AddGameMoneyByZone(30);  // while the save is under way
  owner.Client.Received.clear();
  Answer();
  owner.Frame();
  EXPECT_EQ(owner.Cash.GameMoney(), 130);
  // The 30 coins came during the save of the 100. They must be neither lost nor counted twice when
  // the answer arrives, however the 130 is split at that moment.
  EXPECT_EQ(StoredMoney() + owner.Cash.GetAddGameMoney(), 130);
  EXPECT_LE(owner.Client.Take<PKS_ZC_GAME_MONEY>().size(), 1u);

  // For a price above the stored money, the rest is stored first.
  const auto stored = owner.Cash.StoreFor(130);
  Answer();
  EXPECT_TRUE(stored.IsResolved());
  EXPECT_EQ(StoredMoney(), 130);
  // Everything is stored by now, so the promise is fulfilled at once, with no answer to wait for.
  EXPECT_TRUE(owner.Cash.StoreFor(130).IsResolved());
}

TEST_F(FamilyTest, MoneyOfAFailedSaveIsSentAgain) {
  LogLines log;
  // An empty response counts as a failed save, after which the whole 100 is unsaved again.
  owner.Service.On<Web::QueryUpdateFamilyGameMoney>(
      [](LocalServices::Account&, const Web::QueryUpdateFamilyGameMoney&) { return Web::QueryUpdateFamilyGameMoney::Response(); });
  owner.Cash.AddGameMoneyByZone(100);
  owner.Cash.SaveGameMoney();
  Answer();
  EXPECT_EQ(owner.Cash.GetAddGameMoney(), 100);
  // 100 + 2,147,483,600 is beyond the largest 32-bit number, so the total stops there and doesn't
  // turn negative.
  owner.Cash.AddGameMoneyByZone(2'147'483'600);
  EXPECT_EQ(owner.Cash.GameMoney(), 2'147'483'647);
}

TEST_F(FamilyTest, TheClientHearsOfChangesOnly) {
  owner.Cash.LoadGameMoney(100);
  owner.Client.Received.clear();
  owner.Frame();
  EXPECT_EQ(owner.Client.Take<PKS_ZC_GAME_MONEY>()[0].Money, 100);
  // Loading cash is silent, unlike loading money above. The client hears of it only when SetCash
  // changes the bonus from 6 to 7.
  owner.Cash.LoadCash({5, 6});
  owner.Frame();
  EXPECT_TRUE(owner.Client.Take<PKS_ZC_FAMILY_CASH>().empty());
  owner.Cash.SetCash({5, 7});
  owner.Frame();
  EXPECT_EQ(owner.Client.Take<PKS_ZC_FAMILY_CASH>()[0].BonusTp, 7);
  EXPECT_EQ(owner.Cash.CurrentCash(), 12);
}

// Properties.

TEST_F(FamilyTest, LevelsBringTheirBuffs) {
  const auto buffs = owner.Player.Buffs();
  owner.Family.LoadExp(buffs, 50);
  EXPECT_EQ(owner.Family.Level(), 1);
  owner.Family.SetLevel(buffs, 150, true);
  ASSERT_TRUE(buffs->FindBuffClassName("FamilyStrength"));
  // The buff arrives with 150 without a level-up packet. Of the two later calls one is told, with
  // the experience 350, and the buff has moved on to level 3.
  EXPECT_TRUE(owner.Client.Take<PKS_ZC_FAMILY_LEVEL_UP>().empty());
  owner.Family.SetLevel(buffs, 160, true);
  owner.Family.SetLevel(buffs, 350, true);
  EXPECT_EQ(buffs->FindBuffClassName("FamilyStrength")->Level(), 3);
  const auto told = owner.Client.Take<PKS_ZC_FAMILY_LEVEL_UP>();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0].Exp, 350);
}

TEST_F(FamilyTest, FunctionsAreUnlockedOnce) {
  // Takes the place of the main quests and counts the unlock messages; other ids add 0.
  struct Quests : FocQuestMain {
    int32_t heard = 0;
    void OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) override { heard += msgId == "unlock"; }
  };
  LogLines log;
  auto& quests = Tests::Replace<FocQuestMain, Quests>(owner.Player);
  owner.Family.LoadProperty({{"Unlock_Map", 1}}, true);
  // The unknown 99 is logged and skipped, and doesn't keep the rest from loading.
  owner.Family.LoadUnlock({3, 99});
  EXPECT_EQ(log.Take(), "E FamilyProperty: [] - Init - not found unlock : 99\n");
  owner.Family.LevelUp(1, 2);
  EXPECT_TRUE(owner.Family.CheckUnlock("Unlock_Craft"));
  EXPECT_FALSE(owner.Family.CheckUnlock("Unlock_Market"));
  // Only 2 is new, and it opens the market: 3 was loaded before, 99 is unknown and the second 2 is
  // a repeat. The quests hear one message in all.
  owner.Family.ProcessUnlock({3, 2, 99, 2});
  EXPECT_TRUE(owner.Family.CheckUnlock("Unlock_Market"));
  EXPECT_EQ(quests.heard, 1);
  owner.Frame();
  // The changes are gathered until the frame and go out as one packet with four properties.
  const auto updates = owner.Client.Take<PKS_ZC_IESOBJECT_UPDATE>();
  ASSERT_EQ(updates.size(), 1u);
  EXPECT_EQ(updates[0].obj->properties.size(), 4u);
}

TEST_F(FamilyTest, SinglePropertiesGoThroughTheService) {
  owner.Family.LoadProperty({}, true);
  owner.Family.SetFamilyPropertyAsync("Tutorial_Move", 1);
  owner.Family.SetFamilyPropertyAsync("", 1);
  // The value changes only with the service's answer. One request is waiting, so the call with an
  // empty name sent none.
  EXPECT_EQ(owner.Family.IES()->GetIntOrDefault("Tutorial_Move"), 0);
  EXPECT_EQ(owner.Persistency.RequestQueueCount(), 1);
  Answer();
  owner.Frame();
  EXPECT_EQ(owner.Client.Take<PKS_ZC_FAMILY_PROPERTY_UPDATE>()[0].Properties["Tutorial_Move"], 1);
  // The property already has this value, so nothing is sent.
  owner.Family.SetFamilyPropertyAsync("Tutorial_Move", 1);
  EXPECT_TRUE(owner.Persistency.IsIdle());
}

// Buffs.

TEST_F(FamilyTest, BuffsCountDownAndEnd) {
  LogLines log;
  owner.Buffs.AddBuff({1001, 2.5, 7});
  EXPECT_EQ(owner.Buffs.TokenMulLocalRewardValue(), 2);
  EXPECT_EQ(owner.Player.ItemInventoryMaxSlots(), 60);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_ADD>().size(), 1u);
  // The buff had 2.5 seconds, of which 1.2 are left when more time is given. At 3.3 seconds it is
  // still there, which it couldn't be without the second call; at 6.3 it has ended.
  owner.Run(1.3);
  owner.Buffs.AddBuffs({{1001, 3, 8}, {5, 1, 0}});  // more time
  // The unknown buff 5 is reported, but its neighbour in the list still takes effect.
  EXPECT_EQ(log.Take(), "E FamilyBuffInstance: [] - not found buff in FamilyBuffTable - 5\n");
  owner.Run(2);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_UPDATE>().back().obj->properties.back().value, 8);
  EXPECT_TRUE(owner.Buffs.Token());
  owner.Run(3);
  EXPECT_FALSE(owner.Buffs.Token());
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_REMOVE>().size(), 1u);
  EXPECT_EQ(owner.Buffs.TokenMulLocalRewardValue(), 1);
}

TEST_F(FamilyTest, LoadedBuffsTakeThePlaceOfOthers) {
  const size_t children = owner.Player.IES()->GetChildren().size();
  owner.Buffs.LoadBuffs({{1001, 100, 0}});
  owner.Buffs.LoadBuffs({});
  // Each load drops what was there, and two entries of one class make one buff. So a single object
  // is left under the player, however often buffs were loaded.
  owner.Buffs.LoadBuffs({{1001, 100, 0}, {1001, 50, 0}});
  EXPECT_EQ(owner.Player.IES()->GetChildren().size(), children + 1);
}

// Rewards inside the client.

struct RewardsTest : FamilyTest {
  int32_t asked = 0;
  int64_t start = 0;  // the StartTime of the service's answers

  RewardsTest() {
    // The handler reads start when the request is answered, so a test may set it after the fixture
    // is built. The count in asked shows how often the zone turned to the service.
    owner.Service.On<Web::LocalRewardsReload>([this](LocalServices::Account&, const Web::LocalRewardsReload&) {
      ++asked;
      return Web::LocalRewardsReload::Response{{.StartTime = start, .Exp = 40}};
    });
  }
  static int64_t Ago(int32_t minutes) { return (DateTime::UtcNow() - TimeSpan::FromMinutes(minutes)).Ticks(); }
  std::vector<PKS_ZC_LOCAL_REWARDS_INIT> Told() { return owner.Client.Take<PKS_ZC_LOCAL_REWARDS_INIT>(); }
};

TEST_F(RewardsTest, GainsComeOnTopOfTheServicesTotals) {
  // At 29 minutes the period is still valid and is shown at once. The next test uses 31, just past
  // its end.
  owner.Rewards.Load({.StartTime = Ago(29), .Exp = 100});
  EXPECT_EQ(Told()[0].Exp, 100);
  owner.Rewards.AddExp(30);
  // A gain of 0 sends nothing, so only the update to 130 is there.
  owner.Rewards.AddExp(0);
  const auto update = owner.Client.Take<PKS_ZC_LOCAL_REWARDS_UPDATE>();
  ASSERT_EQ(update.size(), 1u);
  EXPECT_EQ(update[0].Value, 130);
  // The limit in the test data is 1000, and 1000 - 130 = 870. FellowExp has nothing left to gain.
  EXPECT_EQ(owner.Rewards.GetLeftValue("Exp"), 870);
  EXPECT_EQ(owner.Rewards.GetLeftValue("FellowExp"), 0);

  // The character's experience is 12 above the service's.
  owner.Player.Set("Exp", 212);
  // 212 - 200 = 12 is earned but unknown to the service, so it goes on top: 500 + 12. Only the
  // named value is taken over, and the money in the same record is left out.
  owner.Rewards.SyncByWeb("Exp", {.StartTime = owner.Rewards.StartTime(), .Exp = 500, .GameMoney = 9}, 200);
  EXPECT_EQ(owner.Rewards.Exp(), 512);
  EXPECT_EQ(owner.Rewards.GameMoney(), 0);
  // A record with an earlier start belongs to a past period and is dropped.
  owner.Rewards.SyncByWeb("Exp", {.StartTime = owner.Rewards.StartTime() - 1, .Exp = 1}, 0);
  EXPECT_EQ(owner.Rewards.Exp(), 512);
  // A new period replaces everything.
  owner.Rewards.SyncByWeb("", {.StartTime = owner.Rewards.StartTime() + 1, .GameMoney = 9}, 0);
  EXPECT_EQ(owner.Rewards.Exp(), 0);
  EXPECT_EQ(Told()[0].GameMoney, 9);
}

TEST_F(RewardsTest, AnOldPeriodIsReplacedAtLoading) {
  start = Ago(0);
  owner.Rewards.Load({.StartTime = Ago(31), .Exp = 100});
  // The outdated totals are never shown; the client is told only once the service has answered
  // with a new period.
  EXPECT_TRUE(Told().empty());
  Answer();
  const auto told = Told();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_EQ(told[0].StartTime, start);
  EXPECT_EQ(told[0].Exp, 40);
  owner.Run(1);
  // The new period has just begun, so running on causes no second request.
  EXPECT_EQ(asked, 1);
}

TEST_F(RewardsTest, AClockThatRunsAheadAsksNowAndThen) {
  // The service itself answers with a period that is 40 minutes old, so to the zone each answer
  // looks expired again. Without a pause between requests, the 250 rounds would ask far more often
  // than three times.
  start = Ago(40);
  owner.Rewards.Load({.StartTime = start});
  for (int32_t i = 0; i < 250; ++i) {
    Answer();
    owner.Frame();
  }
  EXPECT_EQ(asked, 3);
  // The totals of such an answer are used all the same.
  EXPECT_EQ(owner.Rewards.Exp(), 40);
}

}  // namespace
