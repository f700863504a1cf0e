/*
 * Checks the account's progress data, which is filled from tables and service answers:
 * achievements, ranking rewards, wiki pages, the block list, dungeon fees and storage, guild
 * member order, daily events and daily quests. Tests that depend on tables load them from inline
 * XML before they create the object that reads them. They then feed in data as a service would
 * send it and compare what the object makes of it. Several load twice, to show what a second load
 * keeps, replaces or adds. Where bad rows are to be reported, LogLines holds the log text for
 * comparison.
 */
#include <gtest/gtest.h>

#include "client/Account/Achievements.h"
#include "client/Account/BlockList.h"
#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Account/DailyContents.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/GuildMembers.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Web/Online.h"
#include "tests/support/Tables.h"

namespace ClientLib {
namespace {

using Tests::Tables;

TEST(AchievementDataTest, OneForEachRow) {
  LogLines log;
  Tables tables{
      R"(<idspace id="Achievement"><class ClassId="1" ClassName="Walker"/><class ClassId="2" ClassName="Rider"/></idspace>)",
      R"(<idspace id="AchievementReward"><category name="Walker"><class ClassId="1" ClassName="w2" Level="2" Value="10"/></category>
                   <category name="Rider"><class ClassId="2" ClassName="r1" Level="1" Value="5"/></category></idspace>)",
      R"(<idspace id="Zone"><class ClassId="1" ClassName="wood"/><class ClassId="2" ClassName="sea"/></idspace>)",
      R"(<idspace id="wood_mapfog"><category name="MapFogData"><class ClassId="1" ClassName="a" GroupID="1"/>
                   <class ClassId="2" ClassName="b" GroupID="1"/><class ClassId="3" ClassName="c" GroupID="2"/><class ClassId="4" ClassName="d"/>
                   </category></idspace>)",
      R"(<idspace id="FieldAchievement"><class ClassId="1" ClassName="kill" Type="Npc" Value="a,b,c,d"/>
                   <category name="wood"><class ClassId="2" ClassName="see" Type="MapFog"/></category>
                   <category name="sea"><class ClassId="3" ClassName="sail" Type="MapFog"/></category>
                   <category name="moon"><class ClassId="4" ClassName="fly" Type="MapFog"/></category></idspace>)"};
  Client client;
  Achievements& achievements = *client.Achievements;
  achievements.Init();
  // Walker has a reward row for level 2 only, and its 10 is not taken: the maximum is 1. Rider has
  // a row for level 1, which gives 5.
  EXPECT_EQ(achievements.Find(1)->MaxValue, 1);
  EXPECT_EQ(achievements.Find(2)->MaxValue, 5);
  achievements.Count(1, 3);
  // Drops what the first Init logged, so that the last check sees the lines of the second one
  // alone.
  log.Take();
  // Initialising again must keep what was already counted: Walker stays at 3.
  achievements.Init();
  EXPECT_EQ(achievements.Find(1)->Value, 3);
  std::string counts;
  // Goal 1 counts the four names in its Value. Goal 2 counts the fog of wood by group: a and b
  // share group 1, c has group 2, and d without a group adds one more, which makes 3. The sea has
  // a zone row but no fog table, so it is logged and gets no goal; the moon has no zone row and is
  // left out without a log line.
  for (const auto& [id, goal] : achievements.Goals()) counts += Format("{0}:{1} ", id, goal.MaxCount);
  EXPECT_EQ(counts, "1:4 2:3 ");
  EXPECT_EQ(log.Take(),
            "E Client: InitFieldAchievementData : UseMapFog가 true인데, 맵포그 테이블이 없습니다 - sea_mapfog. The zone says that it has "
            "fog, and has no such table.\n");
}

struct RankingRewardsTest : Tests::Online {};

TEST_F(RankingRewardsTest, WhatIsNewIsAdded) {
  using WebGameService::Contracts::GetMyRankingRewardInfos;
  using Answer = GetMyRankingRewardInfos::Answer;
  using WebGameService::Contracts::Models::RankRewardInfo;
  using enum WebGameService::Contracts::Models::RankingEventType;
  const auto reward = [](auto type, int32_t season, bool isRewarded = false) {
    RankRewardInfo info;
    info.ContentsId = 5;
    info.Type = type;
    info.SeasonIdx = season;
    info.IsRewarded = isRewarded;
    return info;
  };
  Answer answer;
  answer.Error = Answer::ErrorCode::Ok;
  // Of these four, two are kept: the second Daily of season 1 repeats the first, and the one of
  // season 2 has been rewarded already.
  answer.RankingRewardList = {reward(Daily, 1), reward(Daily, 1), reward(Period, 1), reward(Daily, 2, true)};
  // The handler captures the answer by reference and returns a copy, so a change to the local
  // takes effect with the next request.
  server.On<GetMyRankingRewardInfos>([&](auto&, const GetMyRankingRewardInfos&) { return answer; });
  client.Achievements->LoadResults();
  // The answer arrives while the client runs, so the test has to wait for it before it counts.
  RunUntil([&] { return !client.Achievements->ResultsOf(5).empty(); });
  EXPECT_EQ(client.Achievements->ResultsOf(5).size(), 2u);
  // The second load brings the two known rewards again along with the new one. The size becomes 3
  // because those already held are not added twice.
  answer.RankingRewardList.Add(reward(HighScore, 1));
  client.Achievements->LoadResults();
  RunUntil([&] { return client.Achievements->ResultsOf(5).size() == 3; });
  // Leaving must empty the results, or the next account would see them.
  client.Exit("test");
  EXPECT_TRUE(client.Achievements->ResultsOf(5).empty());
}

TEST(ClientPlayWikiMgrTest, BitsAndNames) {
  LogLines log;
  // The number in a SelectName column gives its bit, counted from 1: SelectName1 is bit 0,
  // SelectName3 is bit 2 and SelectName32 is bit 31, the sign bit.
  Tables tables{R"(<idspace id="NpcWiki"><class ClassId="1" ClassName="a" SelectName1="Ann" SelectName3="Bob" SelectName32="Zoe"/>
                   <class ClassId="2" ClassName="b" SelectName1="Bob" SelectName2="Cid"/></idspace>)"};
  ClientPlayWikiMgr wiki;
  wiki.InitTables();
  // Bob already belongs to page 1, so his second appearance on page 2 is logged. The later checks
  // find him through page 1.
  EXPECT_EQ(log.Take(), "W ClientPlayWikiMgr: 이름 중복 발생. Bob classId: 2, column: SelectName1. An earlier page has the same name.\n");
  const auto changes = [&] {
    std::string names;
    // The exchange empties the change list, so each call reports only what has changed since the
    // last one.
    for (const Str& name : std::exchange(*wiki.GetChangeList("NpcWiki"), {})) names += std::string(name) + ' ';
    return names;
  };
  EXPECT_FALSE(wiki.IsFind("NpcWiki", "Ann"));
  // INT32_MIN + 5 sets bits 31, 2 and 0, which are exactly the three names of page 1. Page 2 has
  // no bits, so Cid stays unknown.
  wiki.LoadData("NpcWiki", {{1, INT32_MIN + 5}, {2, 0}});
  EXPECT_EQ(changes(), "Ann Bob Zoe ");
  EXPECT_TRUE(wiki.IsFind("NpcWiki", "Zoe"));
  // With several categories it is enough that one of them knows the name; ItemWiki has no table
  // here.
  EXPECT_TRUE(wiki.IsFind(Seq<Str>{"ItemWiki", "NpcWiki"}, "Bob"));
  EXPECT_FALSE(wiki.IsFind("NpcWiki", "Cid"));
  EXPECT_TRUE(wiki.IsCompleted("NpcWiki", 1, wiki.GetData("NpcWiki", 1)));
  // The value 5 lacks bit 31, so page 1 is not complete. Page 9 has no row, and not even a value
  // with all bits set completes it.
  EXPECT_FALSE(wiki.IsCompleted("NpcWiki", 1, 5) || wiki.IsCompleted("NpcWiki", 9, -1));
  // Going from bits 0, 2 and 31 to bit 0 alone takes Bob and Zoe away, and names that are lost
  // count as changes too. Page 7 has no row and adds no name.
  wiki.LoadData("NpcWiki", {{1, 1}, {7, 3}});
  EXPECT_EQ(changes(), "Bob Zoe ");
  // A category without a table keeps its numbers but has no change list, so callers must check the
  // result before they dereference it.
  wiki.LoadData("MoonWiki", {{1, 6}});
  EXPECT_EQ(wiki.GetData("MoonWiki", 1), 6);
  EXPECT_FALSE(wiki.GetChangeList("MoonWiki"));
}

TEST(BlockListTest, AFullListSaysSo) {
  Family::BlockList blocked;
  // The list takes 50 names. Max is asked before each Add, so it must still be false with 49 in
  // the list.
  for (int32_t i = 0; i < 50; ++i) {
    EXPECT_FALSE(blocked.Max());
    EXPECT_TRUE(blocked.Add(Format("{0}", i), {}));
  }
  EXPECT_TRUE(blocked.Max());
  // This name is both a duplicate and one too many. Removing it then works once, and the second
  // try says false.
  EXPECT_FALSE(blocked.Add("7", {}));
  EXPECT_TRUE(blocked.Remove("7"));
  EXPECT_FALSE(blocked.Remove("7") || blocked.Contain("7"));
  // Load replaces the contents, so an empty answer clears the 49 names that are left.
  blocked.Load({});
  EXPECT_TRUE(blocked.All().empty());
}

TEST(FamilyInfoTest, TheNextAccountHasItsOwnFeesAndRoom) {
  LogLines log;
  Tables tables{
      R"(<idspace id="DungeonCategory"><class ClassId="1" ClassName="a" MaxFee="3"/><class ClassId="2" ClassName="b" MaxFee="3"/></idspace>)",
      R"(<idspace id="Exp"><class ClassId="1" ClassName="1" FamilyExp="0"/></idspace>)",
      R"(<idspace id="FamilyStorage"><class ClassId="1" ClassName="DefaultMaxCount" Value="40"/>
         <class ClassId="2" ClassName="Extension2" TotalAdd="10"/></idspace>)"};
  Client client;
  WebGameService::Contracts::FamilyLoadResponse answer;
  // Category 1 has used 2 of its 3 fees, which leaves 1. StorageExtend 2 picks the row Extension2,
  // whose 10 is added to the default of 40.
  answer.DungeonFees = {{1, 2, 0}};
  answer.Props = {{"StorageExtend", 2}};
  client.FamilyData->Init(client, answer);
  EXPECT_EQ(client.FamilyData->DungeonFeeInven->GetDungeonFee(1)->CurFee(), 1);
  EXPECT_EQ(client.FamilyData->Storage->MaxStorageCount(), 50);
  // The second answer says nothing of category 1 or of the storage. Both must return to their
  // table values, 3 and 40, and not keep those of the first account; category 2 has 3 - 1 = 2
  // left.
  answer.DungeonFees = {{2, 1, 0}};
  answer.Props = {};
  client.FamilyData->Init(client, answer);
  EXPECT_EQ(client.FamilyData->DungeonFeeInven->GetDungeonFee(1)->CurFee(), 3);
  EXPECT_EQ(client.FamilyData->DungeonFeeInven->GetDungeonFee(2)->CurFee(), 2);
  EXPECT_EQ(client.FamilyData->Storage->MaxStorageCount(), 40);
}

TEST(GuildMembersTest, Order) {
  using namespace Family;
  GuildInfo guild;
  // A guild without members gives an empty list.
  EXPECT_TRUE(MemberOrderBy(guild, ESort::Grade).empty());
  const auto add = [&](const char* name, GuildMemberInfo::Grade grade, double lastSession, int64_t money) {
    GuildMemberInfo member;
    member.FamilyName = name;
    member.MemberGrade = grade;
    member.LastSessionTimeMin = lastSession;
    member.AccumulateMoney = money;
    guild.GuildMembers.Add(member);
  };
  add("b", GuildMemberInfo::Grade::Master, 5, 7);
  add("a", GuildMemberInfo::Grade::Member1, 9, 9);
  add("c", GuildMemberInfo::Grade::Member1, 1, 0);
  const auto names = [](const auto& members) {
    std::string text;
    for (const auto& member : members) text += member.FamilyName.view();
    return text;
  };
  struct Case {
    ESort type;
    const char *ascending, *descending;
  };
  // Descending is the exact mirror of ascending, even for a and c, who share a grade. For
  // LastLoginDate the greatest LastSessionTimeMin comes first when ascending: 9, 5, 1 gives a, b,
  // c.
  for (const auto& [type, ascending, descending] :
       {Case{ESort::Grade, "acb", "bca"}, {ESort::LastLoginDate, "abc", "cba"}, {ESort::Contribution, "cab", "bac"}}) {
    EXPECT_EQ(names(MemberOrderBy(guild, type)), ascending) << static_cast<int>(type);
    EXPECT_EQ(names(MemberOrderByDesc(guild, type)), descending) << static_cast<int>(type);
  }
}

struct DailyEventsTest : testing::Test {
  // Time is held at noon, so that today and yesterday can't change while a test runs.
  HeldClock clock{DateTime(2024, 3, 10, 12, 0, 0, DateTimeKind::Utc)};
  LogLines log;
  Tables tables{
      R"(<idspace id="Item"><class ClassId="1" ClassName="Ore"/></idspace>)",
      R"(<idspace id="DailyEventsRewards"><category name="three"><class ClassId="11" ClassName="a" ItemReward="Ore"/>
                   <class ClassId="12" ClassName="b" ItemReward="Gold:2"/><class ClassId="13" ClassName="c" ItemReward="Ore:5"/>
                   <class ClassId="14" ClassName="d" ItemReward="Ore:6"/></category>
                   <category name="one"><class ClassId="21" ClassName="e" ItemReward="Ore"/></category></idspace>)",
      R"(<idspace id="DailyEvents"><class ClassId="1" ClassName="run" Activate="true" EventType="Continuous" RewardType="Once" RewardCategory="three"/>
                   <class ClassId="2" ClassName="off" Activate="false"/>
                   <class ClassId="3" ClassName="turn" Activate="true" EventType="Period" RewardType="Rotate" RewardCategory="three"/>
                   <class ClassId="4" ClassName="last" Activate="true" EventType="Period" RewardType="Last" RewardCategory="three"/>
                   <class ClassId="5" ClassName="single" Activate="true" RewardType="Once" RewardCategory="one"/>
                   <class ClassId="6" ClassName="over" Activate="true" RewardType="Once" RewardCategory="three" EndDateTime="2024-01-01 00:00:00"/>
                   <class ClassId="7" ClassName="typo" Activate="true" RewardType="Once" RewardCategory="three" StartDateTime="soon"/></idspace>)"};
  // The family is declared after the clock and the tables, so those exist before it and outlive
  // it. The events reference below points into it and therefore has to follow.
  Family::FamilyInfo family;
  Family::DailyEvents& events = *family.DailyEventList;
};

TEST_F(DailyEventsTest, RewardSlots) {
  struct Case {
    int32_t event, clearCount, daysAgo;
    const char* slots;  // R: received, O: open to take, N: not yet
  };
  // The first slots are received according to the clear count, and the next opens a day later.
  // Event 1 is continuous, so after two days it starts again at the first slot. Event 3 rotates: 4
  // clears of 3 slots leave one received in the new round, while 3 clears today show all as
  // received. Event 4 stays on its last slot, which 7 clears leave open. Event 6 is over, and
  // event 7 has a start that can't be read, so neither opens a slot.
  const Case cases[] = {{1, 1, 1, "RON"}, {1, 1, 2, "ONN"}, {1, 1, 0, "RNN"}, {3, 4, 1, "RON"}, {3, 4, 0, "RNN"}, {3, 3, 0, "RRR"},
                        {4, 7, 1, "RRO"}, {5, 0, 0, "R"},   {5, 0, 1, "O"},   {6, 1, 9, "RNN"}, {7, 0, 9, "NNN"}};
  for (const auto& [event, clearCount, daysAgo, slots] : cases) {
    // Event 2 is not active and must be dropped, which leaves one entry. The last number is in
    // seconds, 86400 to a day.
    events.Init({{2, 1, 0}, {event, clearCount, -86400 * daysAgo}});
    ASSERT_EQ(events.DailyEventDatas.size(), 1u);
    std::string text;
    // The letters are picked by the numeric value of the status: 0 is received, 1 open, 2 not yet.
    // Reordering the enum would break this.
    for (const auto status : events.GetEventRewardStatuses(*events.DailyEventDatas.Find(event))) text += "RON"[static_cast<int>(status)];
    EXPECT_EQ(text, slots) << event << ' ' << clearCount << ' ' << daysAgo;
  }
}

TEST_F(DailyEventsTest, TheZoneConfirmsAClear) {
  using enum Family::EventRewardStatus;
  // Event 9 has no row; it is logged and skipped, and event 1 after it still loads.
  events.Init({{9, 1, 0}, {1, 1, -86400}});
  EXPECT_NE(log.Take().find("not found class in `'DailyEvents' at 9"), std::string::npos);
  // Category three has four rows, but there is no item named Gold, so row 12 makes no slot. An Ore
  // without a number counts as 1.
  EXPECT_EQ(events.DailyEventDatas.Find(1)->RewardItemsCount, (std::vector<int32_t>{1, 5, 6}));
  // Row 13 is the second slot because row 12 dropped out. One clear yesterday makes it the open
  // one, and a clear count of 2 then marks it received.
  EXPECT_EQ(events.GetEventRewardSlotStatus(1, 13), Receivable);
  EXPECT_EQ(events.GetEventRewardSlotStatus(1, 12), CanNotReceive);
  events.UpdateEventInfo(1, 2);
  EXPECT_EQ(events.GetEventRewardSlotStatus(1, 13), Received);
  EXPECT_FALSE(events.CheckUnlock());
  family.Set("Unlock_Event", 1);
  EXPECT_TRUE(events.CheckUnlock());
}

TEST(DailyQuestsTest, CountsAndRewards) {
  Tables tables{R"(<idspace id="DailyQuest"><class ClassId="1" ClassName="TotalCount"/><class ClassId="2" ClassName="Hunt"/></idspace>)"};
  Family::DailyQuests quests;
  int32_t changes = 0;
  const auto changed = quests.OnChangedDailyQuests.Subscribe([&] { ++changes; });
  // None of these three may raise the event: the total quest isn't there yet, quest 9 has no row,
  // and quest 2 has not been added.
  quests.UpdateTotalRewards({1});
  quests.AddOrUpdate(9, 1, {});
  quests.UpdateRewards(2, 5);
  EXPECT_EQ(changes, 0);
  quests.AddOrUpdate(2, 1, {4});
  // UpdateRewards adds to the rewards that are there, while AddOrUpdate replaces them, here with
  // nothing.
  quests.UpdateRewards(2, 5);
  EXPECT_TRUE((quests.Find(2)->Rewards.Contains(4) && quests.Find(2)->Rewards.Contains(5)));
  quests.AddOrUpdate(2, 3, {});
  EXPECT_TRUE(quests.Find(2)->Rewards.empty());
  quests.AddOrUpdate(1, 3, {});
  quests.UpdateTotalRewards({7});
  EXPECT_EQ(quests.TotalClearQuest()->Rewards.size(), 1u);
  // Three calls of AddOrUpdate, one of UpdateRewards and one of UpdateTotalRewards have taken
  // effect since the count was 0.
  EXPECT_EQ(changes, 5);
}

}  // namespace
}  // namespace ClientLib
