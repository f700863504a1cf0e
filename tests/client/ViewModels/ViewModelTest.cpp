/*
 * Drives one ViewModel and its Client against a local web server, a fake zone and small tables,
 * and checks both the resulting state and the names of the changes that listeners are told of.
 * Answers reach the client while it is updated, so a test registers its handlers, makes its calls
 * and runs RunUntilAnswered before it reads the results. The clock is held at a Friday noon and
 * moves just where a test sets it, which makes elapsed times and opening hours exact.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/DateTime.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Quests/QuestLog.h"
#include "client/ViewModels/ViewModel.h"
#include "client/Web/DungeonRequests.h"
#include "client/Web/RankingRequests.h"
#include "client/World/DungeonRun.h"
#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/Mail.h"
#include "services/LocalServices/WebGameServer.h"
#include "services/WebGameService/Mail.h"
#include "tests/client/FakeZone.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib {
namespace {

using namespace WebGameService::Contracts;
using namespace ViewModels;
namespace Web = WebGameService::Contracts::Models;
using DungeonKind = Client::DungeonModel::DungeonKind;
using Web::Response::LoadMailResponse;
using Web::Response::RankInfoListResponse;
using Web::Response::RankInfoResponse;
using Web::Response::RankingRewardListResponse;

// A Friday, noon.
const DateTime kFriday(2024, 3, 1, 12, 0, 0, DateTimeKind::Utc);

struct ViewModelTest : testing::Test {
  HeldClock clock{kFriday};
  LogLines log;
  // The rows refer to each other by ClassName: category Caves holds slot Crypt, which lists Crypt1
  // to Crypt3, and the same names key the entrance and unlock rows. Crypt3 has no entrance row and
  // slot Empty has no dungeons; tests rely on both gaps.
  Tests::Tables tables{
      R"x(<idspace id="Dictionary"><class ClassId="1" ClassName="Adventure" Description="Adventures"/>
         <class ClassId="2" ClassName="Hard" Description="Hard (Lv.{DungeonLevel})"/></idspace>)x",
      R"(<idspace id="DungeonCategory"><category name="Adventure">
           <class ClassId="1" ClassName="Caves" Name="The caves" MaxFee="3" ResetCount="2" UnlockKey="CavesOpen" EnterType="NoLimit"/>
           <class ClassId="2" ClassName="Woods" Name="The woods" MaxFee="1" ResetCount="0" EnterType="nolimit"/></category></idspace>)",
      R"(<idspace id="DungeonSlot"><category name="Caves">
           <class ClassId="1" ClassName="Crypt" Name="Crypt {Step} {DungeonLevel}" Step="Hard" DungeonList="{Crypt1,Crypt2,Crypt3}"/></category>
         <category name="Woods"><class ClassId="2" ClassName="Empty" Name="Empty"/></category></idspace>)",
      R"(<idspace id="Dungeon"><class ClassId="11" ClassName="Crypt1" Name="First" DungeonLevel="20" PlayTime="600" DungeonReward="Gold"/>
         <class ClassId="12" ClassName="Crypt2" PlayTime="300"/><class ClassId="13" ClassName="Crypt3" PlayTime="300"/></idspace>)",
      R"(<idspace id="DungeonEntranceInfo"><category name="Caves">
           <class ClassId="11" ClassName="Crypt1" Name="A crypt" OverAllPoint="50" DungeonClearCondition="win" DungeonFailCondition="lose"
             OpenDateTime="2024-03-01" CloseDateTime="2024-03-02 12:00"/>
           <class ClassId="12" ClassName="Crypt2" Name="Its cellar" OverAllPoint="60" OpenDateTime="2030-01-01" DayoftheWeek="Saturday:9"/>
           </category></idspace>)",
      R"(<idspace id="Unlock"><class ClassId="1" ClassName="Crypt2" UnlockConditionQuest="Find" UnlockConditionDungeon="Crypt1"/></idspace>)",
      R"(<idspace id="Quest"><class ClassId="7" ClassName="Find" Name="Find the crypt"/></idspace>)",
      R"(<idspace id="DungeonRewards"><class ClassId="1" ClassName="Gold" FirstClearRewardItem="{Sword,Ore:5}" RewardExp="9"
           RewardItemCategory="Gold"/></idspace>)",
      R"(<idspace id="DungeonRewardsCategory"><category name="Gold">
           <class ClassId="1" ClassName="a" RewardType="Item" RewardClassName="{Ore,Gem}" RewardCount="1" Rank="2"/>
           <class ClassId="2" ClassName="b" RewardType="Item" RewardClassName="{Ore}" RewardCount="4" Rank="2"/>
           <class ClassId="3" ClassName="c" RewardType="Money" RewardClassName="{Ore}" RewardCount="7" Rank="2"/></category></idspace>)",
      R"(<idspace id="RankingCategory"><class ClassId="1" ClassName="RankingDungeon"/></idspace>)",
      R"(<idspace id="LocalRewards"><class ClassId="1" ClassName="l1" Level="1" Exp="1000" Equip_Item="5"/>
         <class ClassId="2" ClassName="l2" Level="2" Exp="2000" Equip_Item="5"/></idspace>)"};
  LocalServices::WebGameServer server;
  Tests::FakeZone zone;
  Client client;
  ViewModel view{client};
  std::string told;  // what the dungeon screens hear
  // Declared last and so destroyed first, while the view they listen to and the text they append
  // to still exist.
  Subscription dungeons, run;

  ViewModelTest() {
    client.ConnectToPrivate(zone);
    client.InitWebClient(server.Url(), "W1");
    client.SetAccessToken("local-a");
    dungeons = view.dungeonUI.OnChanged.Subscribe([this](std::string_view name) { told += std::string(name) + ' '; });
    run = view.dungeonInGameView.OnChanged.Subscribe([this](std::string_view name) { told += std::string(name) + ' '; });
    log.Take();
  }
  std::string Told() { return std::exchange(told, ""); }
  // Updates the client until no web request is queued. 100,000 rounds with pauses of at least 300
  // microseconds give the server 30 seconds or more; after that the expectation fails instead of
  // the test hanging.
  void RunUntilAnswered() {
    for (int i = 0; i < 100'000 && client.WebRequestQueueCount(); ++i) {
      client.Update(0.01);
      std::this_thread::sleep_for(std::chrono::microseconds(300));
    }
    EXPECT_EQ(client.WebRequestQueueCount(), 0);
  }
  // The pointer leads into the model's own list. WhenADungeonIsOpen calls this three times and
  // goes on using the first pointer, so a repeated InitDungeonModel must leave an existing model
  // in place.
  Ptr<DungeonData> Crypt(int32_t index) {
    view.InitDungeonModel();
    return &client.DungeonData->GetDungeonGroup(DungeonKind::Adventure)
                ->GetCategory(0)
                ->GetDungeonSlot(0)
                ->DungeonDataList[static_cast<size_t>(index)];
  }
};

TEST_F(ViewModelTest, DungeonsAsTheTablesHaveThem) {
  view.InitDungeonModel();
  view.InitDungeonModel();
  std::string names;
  for (const auto& [kind, group] : client.DungeonData->DungeonGroups()) names += std::string(group->Name) + ", ";
  // Only Adventure has a Dictionary row. The other three kinds still exist as groups, with the
  // table's error text for a name.
  EXPECT_EQ(names,
            "Adventures, Dictionary.xml GetClass == Null(BattleField), Dictionary.xml GetClass == Null(Challenge), "
            "Dictionary.xml GetClass == Null(Guild), ");

  const auto group = client.DungeonData->GetDungeonGroup(DungeonKind::Adventure);
  const auto caves = group->FindCategory("Caves"), woods = group->GetCategory(1);
  EXPECT_FALSE(group->GetCategory(2));
  EXPECT_EQ(caves->type, DungeonEnterType::NoLimit);
  // The enter type is matched by exact case: "nolimit" is not taken for NoLimit and ends as
  // LimitTicket.
  EXPECT_EQ(woods->type, DungeonEnterType::LimitTicket);
  EXPECT_FALSE(caves->IsUnlock());
  EXPECT_FALSE(woods->IsUnlock());
  client.FamilyData->Set("CavesOpen", 1);
  EXPECT_TRUE(caves->IsUnlock());
  client.DungeonData->SetFeeList({{1, 5, 1}});
  // Five fees used of a MaxFee of 3 would leave -2; the result stops at 0.
  EXPECT_EQ(caves->CurFee(), 0);
  EXPECT_EQ(caves->CurResetCount(), 1);

  const auto slot = caves->GetDungeonSlot("Crypt");
  // {Step} becomes the Dictionary text of Hard, whose own {DungeonLevel} is filled in as well;
  // both levels are the 20 of Crypt1.
  EXPECT_EQ(slot->Name, "Crypt Hard (Lv.20) 20");
  // Stepping wraps round: back from 0 gives 2, forward from 2 gives 0. Index 3 is past the last of
  // three dungeons and changes nothing.
  slot->SelectPrevDungeon();
  EXPECT_EQ(slot->SelectedDungeonIdx(), 2);
  slot->SelectNextDungeon();
  slot->SelectDungeonData(3);
  EXPECT_EQ(slot->SelectedDungeonIdx(), 0);
  EXPECT_FALSE(woods->GetDungeonSlot(0)->GetSelectedDungeon());

  const DungeonReward& reward = slot->GetSelectedDungeon()->Reward;
  EXPECT_EQ(reward.Exp, 9);
  EXPECT_EQ(reward.FirstClearItems, (Dict<Str, int32_t>{{"Sword", 1}, {"Ore", 5}}));
  // Rows of the same rank add up per item: Ore gets 1 from row a and 4 from row b, Gem gets 1. Row
  // c is Money, so its 7 is left out.
  EXPECT_EQ(reward.Rank2, (Dict<Str, int32_t>{{"Ore", 5}, {"Gem", 1}}));
  EXPECT_TRUE(reward.Rank1.empty());
}

TEST_F(ViewModelTest, WhenADungeonIsOpen) {
  const auto first = Crypt(0), second = Crypt(1), third = Crypt(2);
  // Joins the quest's name with the name Crypt1 has in the Dungeon table, not the "A crypt" of its
  // entrance row.
  EXPECT_EQ(second->UnlockCondition, "Find the crypt First");

  // This property overrides the other conditions and opens even Crypt3, which has no entrance row.
  client.FamilyData->Set("DungeonConditionUnlock", 1);
  EXPECT_TRUE(third->IsUnLock());
  client.FamilyData->Set("DungeonConditionUnlock", 0);
  EXPECT_FALSE(third->IsUnLock());  // without an entrance
  EXPECT_FALSE(first->IsUnLock());
  client.FamilyData->Set("CavesOpen", 1);
  EXPECT_TRUE(first->IsUnLock());
  client.DungeonData->AddClearedDungeon(11);
  // Crypt2 needs both a cleared Crypt1 and the quest. Clearing alone is not enough, nor is quest
  // state 2; state 7 counts, and taking the clear away locks it again.
  EXPECT_FALSE(second->IsUnLock());
  client.Quests->AddRecord({.questId = 7, .state = 2});
  EXPECT_FALSE(second->IsUnLock());
  client.Quests->Forget(Ended::Stay);
  client.Quests->AddRecord({.questId = 7, .state = 7});
  EXPECT_TRUE(second->IsUnLock());
  client.DungeonData->SetClearedDungeon({});
  EXPECT_FALSE(second->IsUnLock());

  EXPECT_TRUE(first->IsValidOpenEndTime());
  // Crypt2's OpenDateTime lies in 2030, yet without a CloseDateTime that is not held against it.
  EXPECT_TRUE(second->IsValidOpenEndTime());  // no end
  struct Case {
    const char* rule;
    double hours;  // after Friday noon
    bool isOpen;
  };
  // "Saturday:9" holds at Friday 16:00 and Saturday 16:00 UTC but not at Sunday 16:00, and
  // "Friday" has ended by Friday 23:30 UTC, so the day of a rule is not the UTC day. Rules that
  // cannot be read, such as "friday" in lower case or "Friday:x", leave the dungeon open.
  const Case cases[] = {
      {"", 0, true},       {"Saturday:9", 0, false}, {"Saturday:9", 4, true}, {"Saturday:9", 28, true}, {"Saturday:9", 52, false},
      {"Friday", 0, true}, {"Friday", 11.5, false},  {"friday", 24, true},    {"Friday:x", 11.5, true}};
  for (const auto& [rule, hours, isOpen] : cases) {
    clock.Set(kFriday.AddHours(hours));
    first->DayoftheWeek = rule;
    EXPECT_EQ(first->IsValidDayOfTheWeek(), isOpen) << rule << ' ' << hours;
  }
  clock.Set(kFriday.AddDays(2));
  EXPECT_FALSE(first->IsValidOpenEndTime());
}

TEST_F(ViewModelTest, LoadsAndSelectsDungeons) {
  server.On<GetDungeonFee>([](auto&, const auto&) { return Seq<Web::Persistency::DbFamilyDungeonFee>{{1, 1, 0}}; });
  server.On<GetDungeonTopRecord>([](auto&, const auto&) { return Seq<DungeonHistoryInfo>{{12}, {11}}; });
  // Bit 40 does not fit into 32 bits, so a narrowed total would show; the added class id tells
  // which dungeon was asked about.
  server.On<GetRaidBossPoint>(
      [](auto&, const auto& request) { return (uint64_t{1} << 40) + static_cast<uint64_t>(request.DungeonClassId); });
  server.On<GetHighScorePoint>([](auto&, const auto&) { return 42; });
  const auto loaded = view.InitDungeonData();
  RunUntilAnswered();
  EXPECT_TRUE(loaded.IsResolved());
  EXPECT_EQ(client.DungeonData->GetUsedFee(1), 1);
  EXPECT_EQ(client.FamilyData->DungeonFeeInven->GetDungeonFee(1)->CurFee(), 2);
  EXPECT_EQ(client.DungeonData->ClearedList(), (std::vector{12, 11}));
  EXPECT_EQ(Told(), "CurCategory CurDungeon ");

  // InitDungeonData does not build the groups, InitDungeonModel does. Until then selecting a group
  // throws and logs a count of 0.
  EXPECT_THROW(view.SelectGroup(DungeonKind::Guild), ArgumentError);
  EXPECT_EQ(log.Take(), "W ViewModel: SelectGroup() => kind : Guild, groupsCount : 0\n");
  view.InitDungeonModel();
  view.SelectGroup(DungeonKind::Adventure);
  view.SelectCategory("Caves");
  EXPECT_THROW(view.SelectDungeonSlot(1), OutOfRangeError);
  view.SelectDungeonSlot("Crypt");
  view.SelectDungeonData(1);
  // Index 5 lies past Crypt's three dungeons and is ignored, so Crypt2 stays selected. A slot
  // index out of range throws instead.
  view.SelectDungeonData(5);
  EXPECT_EQ(view.dungeonUI.CurDungeon()->ClassId, 12);
  EXPECT_EQ(Told(), "CurGroup CurCategory CurDungeonSlot CurDungeon ");
  RunUntilAnswered();
  EXPECT_EQ(client.DungeonData->TotalDamage(), (uint64_t{1} << 40) + 12);
  EXPECT_EQ(client.DungeonData->HighScorePoint(), 42);

  // With nothing selected, an unknown name must announce nothing, while a known one selects the
  // whole chain from group to dungeon.
  view.dungeonUI.ClearSelects();
  Told();
  view.SelectDirectDungeon("Nowhere");
  EXPECT_EQ(Told(), "");
  view.SelectDirectDungeon("Crypt1");
  EXPECT_EQ(Told(), "CurGroup CurCategory CurDungeonSlot CurDungeon ");
  EXPECT_EQ(view.dungeonUI.CurDungeon()->ClassId, 11);
  view.SelectCategory("Woods");
  view.SelectDungeonSlot(0);
  // Empty has no dungeons, and here even index 0 throws, while a bad index on a filled slot is
  // ignored.
  EXPECT_THROW(view.SelectDungeonData(0), OutOfRangeError);
}

TEST_F(ViewModelTest, WithoutTheFeesTheRecordsAreNotAskedFor) {
  std::atomic_bool isAsked = false;
  // A text in place of the list makes the fee request fail. The records are asked for only after
  // the fees, so their handler must not run, and the fees set beforehand must survive.
  server.On<GetDungeonFee>([](auto&, const auto&) { return Str("no list"); });
  server.On<GetDungeonTopRecord>([&isAsked](auto&, const auto&) {
    isAsked = true;
    return Seq<DungeonHistoryInfo>{empty};
  });
  client.DungeonData->SetFeeList({{1, 1, 0}});
  const auto loaded = view.InitDungeonData();
  Str error;
  loaded.Catch([&](const std::exception& reason) { error = reason.what(); });
  RunUntilAnswered();
  EXPECT_FALSE(error.empty());
  EXPECT_FALSE(isAsked);
  EXPECT_EQ(client.DungeonData->GetUsedFee(1), 1);
  client.SetAccessToken("");
  // Without a token the call throws at once instead of returning a promise that fails.
  EXPECT_ANY_THROW(view.InitDungeonData());
}

TEST_F(ViewModelTest, WhetherADungeonMayBeEntered) {
  using Answer = DungeonEntranceCheck::Response;
  std::atomic_int error;
  server.On<DungeonEntranceCheck>([&error](auto&, const auto&) {
    return Answer{static_cast<Answer::ErrorCode>(error.load()), false, true};
  });
  client.OnFailedMoveToDungeon.SubscribeForever([&](const auto& args) {
    EXPECT_TRUE(args.IsQuestCondLock);
    told += std::string(EnumName(args.Error)) + ' ';
  });
  // The four failures raise the event, 10 and 11 alike as FAIL, and 0 raises nothing. The promise
  // resolves in all five cases and keeps the number the server gave.
  for (const int32_t answer : {1, 2, 10, 11, 0}) {
    error = answer;
    const auto check = WebReqDungeonCheck(client, 11, true);
    check.Then([&](const Answer& given) { EXPECT_EQ(static_cast<int32_t>(given.Error), answer); });
    RunUntilAnswered();
    EXPECT_TRUE(check.IsResolved());
  }
  EXPECT_EQ(told, "NOT_ENOUGH_FEE NOT_AVAIL_DAYOFWEEK FAIL FAIL ");

  client.DungeonRun->Begin();
  client.SetAccessToken("");
  zone.Take();
  EXPECT_ANY_THROW(ReqResetDungeonFee(client, 1));
  ReqLeaveDungeon(client);
  EXPECT_EQ(client.DungeonRun->ElapsedSeconds(), 0);
  EXPECT_EQ(zone.Take(), "PKS_CZ_LEAVE_DUNGEON ");
}

TEST_F(ViewModelTest, TheCourseOfADungeon) {
  DungeonInGameViewModel& dungeon = view.dungeonInGameView;
  client.DungeonData->SetBossPoint(12);
  EXPECT_EQ(dungeon.BossPoint, 12);
  dungeon.Init(11);
  EXPECT_EQ(dungeon.BossPoint, 0);
  EXPECT_EQ(dungeon.RemainTimeSeconds(), 600);
  client.DungeonRun->Begin();
  clock.Set(kFriday.AddSeconds(59.9));
  // Seconds are cut, not rounded: 59.9 gives 59, and 600 - 59 leaves 541. At 700 the rest would be
  // -100 and stops at 0.
  EXPECT_EQ(dungeon.ElapsedSeconds(), 59);
  EXPECT_EQ(dungeon.RemainTimeSeconds(), 541);
  clock.Set(kFriday.AddSeconds(700));
  EXPECT_EQ(dungeon.RemainTimeSeconds(), 0);
  Told();
  view.UpdateRankInfo();
  view.UpdateRankInfo();
  view.UpdateGoalInfo();
  EXPECT_EQ(dungeon.GoalInfo->successCondition, "win");
  dungeon.UpdateDungeonResultInfo(2, 59.9, DungeonReward());
  EXPECT_EQ(dungeon.Result->elapsedTimeSeconds, 59);
  // Id 0 is ignored: 11 stays, and nothing is announced. Id 99 below is not ignored; it matches no
  // dungeon, so an error is logged and the goal becomes empty.
  dungeon.Init(0);
  EXPECT_EQ(dungeon.DungeonId, 11);
  EXPECT_EQ(Told(), "ElapsedSeconds ElapsedSeconds GoalInfo Result ");
  dungeon.Init(99);
  view.UpdateGoalInfo();
  EXPECT_FALSE(dungeon.GoalInfo);
  EXPECT_EQ(log.Take(), "E DungeonInGameViewModel: not found dungeon : 99\n");
}

TEST_F(ViewModelTest, WhatLocalPlayMayGrant) {
  view.InitLocalRewards();
  LocalRewardsViewModel& rewards = *view.LocalRewards;
  std::string names;
  const auto changes = rewards.OnChanged.Subscribe([&](std::string_view name) { names += std::string(name) + ' '; });
  EXPECT_EQ(rewards.Level(), 1);
  EXPECT_EQ(rewards.Exp.Max, 1000);
  view.LocalRewardsControl->Set("Exp", 500);
  // Neither the repeated value nor the unknown name "exp" is announced, so the ratio stays 500 /
  // 1000 and each name is heard once.
  view.LocalRewardsControl->Set("Exp", 500);
  view.LocalRewardsControl->Set("exp", 900);
  EXPECT_EQ(rewards.Exp.Ratio(), 0.5);
  EXPECT_EQ(std::exchange(names, ""), "Exp Exp_Ratio ");
  view.LocalRewardsControl->Set("Level", 2);
  EXPECT_EQ(std::exchange(names, ""), "Level Exp_Max Exp_Ratio ");
  view.LocalRewardsControl->Set("Level", 7);
  // Level 7 has no row, and the maximum goes to 1000 instead of staying at level 2's 2000.
  EXPECT_EQ(rewards.Exp.Max, 1000);
  EXPECT_EQ(log.Take(), "E LocalRewards: Data not set on LocalRewards Table, level : 7\n");

  // The wait lasts 1800 seconds from the start: ten minutes ago leaves 1800 - 600 = 1200, 45
  // minutes ago leaves 0, and a start five minutes ahead is held at 1800.
  const std::pair<double, int32_t> minutes[] = {{-10, 1200}, {-45, 0}, {5, 1800}};
  for (const auto& [start, left] : minutes) {
    view.LocalRewardsControl->Init(kFriday.AddMinutes(start).Ticks(), 2, 1, 2, 3, 4, 5, 6);
    EXPECT_EQ(rewards.ResetCoolTime.Value, left) << start;
  }
  EXPECT_EQ(rewards.Material_Rare.Value, 6);
  clock.Set(kFriday.AddMinutes(15));
  view.UpdateLocalRewards();
  // The last start was 12:05, so at 12:15 600 of the 1800 seconds are gone.
  EXPECT_EQ(rewards.ResetCoolTime.Value, 1200);
}

TEST_F(ViewModelTest, Rankings) {
  std::atomic_int answer;
  server.On<GetMyDailyRankData>([&answer](auto&, const auto&) {
    // The rank is filled in whatever the code is, so the code alone decides whether the client
    // keeps or drops what it knows.
    RankInfoResponse response{static_cast<RankInfoResponse::ErrorCode>(answer.load())};
    response.RankingInfo = Ref<Web::RankInfo>::New();
    response.RankingInfo->Rank = 3;
    return response;
  });
  server.On<GetDailyRankDataList>([&answer](auto&, const auto& request) {
    RankInfoListResponse response{static_cast<RankInfoListResponse::ErrorCode>(answer.load())};
    for (int32_t i = 0; i < request.Rank; ++i) response.RankingData.Add({.Rank = i, .CharName = "c"});
    return response;
  });
  server.On<WebGameService::Contracts::ReqRankReward>([&answer](auto&, const auto&) {
    return RankingRewardListResponse{static_cast<RankingRewardListResponse::ErrorCode>(answer.load())};
  });
  std::string failures;
  client.OnFailedGetRanking.SubscribeForever([&](const auto& args) { failures += std::string(EnumName(args.Error)) + ' '; });
  client.OnFailedReqRankingReward.SubscribeForever([&](const auto& args) { failures += std::string(EnumName(args.Error)) + ' '; });

  answer = 1;
  view.GetMyRankData(1);
  view.GetRankDataList(3, 1);
  view.ReqRankReward(1);
  RunUntilAnswered();
  ASSERT_TRUE(view.RankingViewModel.MyRankingInfo());
  EXPECT_EQ(view.RankingViewModel.MyRankingInfo()->rank, 3);
  ASSERT_EQ(view.RankingViewModel.RankingList().size(), 3u);
  EXPECT_EQ(view.RankingViewModel.RankingList()[2].charName, "c");
  EXPECT_EQ(failures, "");

  answer = 3;  // an unknown season; a reward taken before
  view.GetMyRankData(1);
  view.ReqRankReward(1);
  RunUntilAnswered();
  // Code 3 leaves the known rank in place and raises no failure for it; the one DUPLICATE belongs
  // to the reward.
  EXPECT_TRUE(view.RankingViewModel.MyRankingInfo());
  EXPECT_EQ(std::exchange(failures, ""), "DUPLICATE ");
  answer = 2;
  view.GetMyRankData(1);
  view.GetRankDataList(3, 1);
  view.ReqRankReward(1);
  RunUntilAnswered();
  EXPECT_FALSE(view.RankingViewModel.MyRankingInfo());
  EXPECT_EQ(failures, "NOT_FOUND NOT_FOUND ");
}

TEST_F(ViewModelTest, ThePeriodOfARanking) {
  // ContentsId 5 leads through its Extends row to category Boss and subcategory Daily, whose rows
  // are the periods. Id 6 has no such row and throws.
  tables.Add(R"(<idspace id="Ranking">
      <category name="Extends"><class ClassId="1" ClassName="x" ContentsId="5" Category="Boss" SubCategory="Daily"/></category>
      <category name="Boss"><subcategory name="Daily">
        <class ClassId="10" ClassName="p1" StartDate="2024-02-28" StartTime="09:00" Days="1" EndTime="09:00"/>
        <class ClassId="11" ClassName="p2" StartDate="2024-02-29" StartTime="09:00" Days="1" EndTime="15:00"/>
        <class ClassId="12" ClassName="p3" StartDate="2024-03-01" StartTime="15:00" Days="1" EndTime="09:00"/>
      </subcategory></category></idspace>)");
  // Noon on 1 March lies past p2's start at 09:00 the day before and ahead of p3's at 15:00.
  // Before the first start p1 is given, and ten days on p3 still is.
  const std::pair<double, const char*> cases[] = {{-72, "p1"}, {0, "p2"}, {24, "p3"}, {240, "p3"}};
  for (const auto& [hours, name] : cases) {
    // The tables' times are local, so the clock is set from a local noon; the cases then hold in
    // whatever time zone the test runs.
    clock.Set(DateTime(2024, 3, 1, 12, 0, 0, DateTimeKind::Local).ToUniversalTime().AddHours(hours));
    EXPECT_EQ(view.GetRankRewardInfo(5).ClassName(), name) << hours;
  }
  EXPECT_THROW(view.GetRankRewardInfo(6), ArgumentError);
}

// Mails.

ServiceCommon::Util::MailInfo Mail(uint64_t guid, bool anyCharacter) {
  ServiceCommon::Util::MailInfo mail;
  mail.MailGuid = guid;
  mail.AnyCharacterScope = anyCharacter;
  return mail;
}

TEST_F(ViewModelTest, ReceivingMails) {
  server.On<FamilyMailGet>([](auto&, const auto&) { return LoadMailResponse{{Mail(1, true), Mail(2, false)}}; });
  server.On<CharacterMailGet>([](auto&, const auto&) { return LoadMailResponse{{Mail(3, false)}}; });
  server.On<MarketMailLoad>([](auto&, const auto&) { return LoadMailResponse{{Mail(4, false)}}; });
  MailRootViewModel& mails = view.MailBoxViewModel;
  std::string names;
  const auto changes = mails.OnChanged.Subscribe([&](std::string_view name) { names += std::string(name) + ' '; });
  const auto hero = Family::CharacterInventory::Info::New();
  hero->Guid = 77;
  client.FamilyData->Chars->AddOrUpdate(hero);
  zone.Take();

  mails.Enable();
  RunUntilAnswered();
  EXPECT_EQ(std::exchange(names, ""), "IsNew MailList ");
  EXPECT_TRUE(mails.IsNew);
  // This reference is used up to the last line, so the box views have to outlive a change of tab.
  MailBoxViewModel& family = *mails.CurrentTabView();
  ASSERT_EQ(family.MailList.size(), 2u);
  family.Receive(family.MailList[0]);
  mails.AllReceive();
  EXPECT_EQ(zone.Take(), "");  // no character is chosen to get it
  family.Receive(family.MailList[1]);
  ASSERT_EQ(mails.Chars().size(), 1u);
  mails.SelectedChar(mails.Chars()[0]);
  // A null choice is ignored: character 77 stays chosen, and SelectedChar is announced just once.
  mails.SelectedChar(nullptr);
  family.Receive(family.MailList[0]);
  using Packet::Message::PKS_CZ_RECEIVE_FAMILY_MAILS;
  EXPECT_EQ(zone.LastRequest<PKS_CZ_RECEIVE_FAMILY_MAILS>().playerGuid, 77u);
  EXPECT_TRUE(zone.LastRequest<PKS_CZ_RECEIVE_FAMILY_MAILS>().AnyCharacterScope);
  mails.AllReceive();
  EXPECT_EQ(zone.LastRequest<PKS_CZ_RECEIVE_FAMILY_MAILS>().MailIds, (Seq<uint64_t>{1, 2}));
  EXPECT_EQ(std::exchange(names, ""), "SelectedChar ");

  mails.CurrentTab(ETab::Character);
  EXPECT_TRUE(mails.Chars().empty());
  mails.AllReceive();
  RunUntilAnswered();
  zone.Take();
  mails.AllReceive();
  EXPECT_EQ(zone.LastRequest<Packet::Message::PKS_CZ_RECEIVE_CHAR_MAILS>().MailIds, Seq<uint64_t>{3});
  mails.SelectedIndex(static_cast<int32_t>(ETab::Market));
  RunUntilAnswered();
  mails.AllReceive();
  // The character chosen on the family tab still receives here, although the character tab offered
  // none to choose.
  EXPECT_EQ(zone.LastRequest<Packet::Message::PKS_CZ_RECEIVE_MARKET_MAIL>().PlayerGuid, 77u);

  // Received.
  names.clear();
  client.MailBox->Remove(Family::MailInventory::EType::Market, {4});
  EXPECT_EQ(std::exchange(names, ""), "IsNew MailList ");
  mails.CurrentTab(ETab::Max);
  EXPECT_FALSE(mails.CurrentTabView());
  EXPECT_EQ(client.WebRequestQueueCount(), 0);
  // On tab Max no box is shown, so this load announces IsNew but no MailList. After Disable the
  // next load announces nothing.
  client.MailBox->Load(Family::MailInventory::EType::Family, {});
  mails.Disable();
  client.MailBox->Load(Family::MailInventory::EType::Character, {});
  EXPECT_EQ(names, "CurrentTab IsNew ");
  EXPECT_TRUE(family.AnyCharacterScope);
}

}  // namespace
}  // namespace ClientLib
