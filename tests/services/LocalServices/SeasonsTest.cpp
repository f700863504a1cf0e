// What the services count over days and seasons, and what that brings, in worlds that have other rows than the sample.
#include <gtest/gtest.h>

#include "services/LocalServices/Rules.h"
#include "tests/services/LocalServices/Game.h"

namespace {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using LocalServices::Account;
using Models::RankingEventType;
using Tests::Data, Tests::Game;

// Runs small made-up worlds through the services and checks the counts they keep and the rewards
// those counts earn. Every test writes its own tables and builds its own Game on them, so no
// account is shared between tests. Requests go in through Ask, count updates through Run, and With
// reaches straight into the account to set it up or read it back. Items and Mails turn what was
// earned into short text, so that one comparison covers kind, amount and order. Where seasons have
// dates, a HeldClock is set before the game is built and then moved by hand.
constexpr char kItems[] =
    "<class ClassId='1' ClassName='Leaf' MaxStackPerSlot='9'/><class ClassId='2' ClassName='Ore' MaxStackPerSlot='9'/>",
               kFamilyItems[] = "<class ClassId='1' ClassName='Badge'/>";

// Lists the player's stacks first and the family's after them, in stored order and with a space
// after the last one, which expected texts must include. With the rows above, "2:2 family 1:3 "
// means two Ore and three Badge. Nothing is cleared, so a later call shows earlier rewards too.
std::string Items(Account& account) {
  std::string text;
  for (const DbItemObject& item : account.Player().Items) text += Format("{0}:{1} ", item.ClassId, item.StackCount());
  for (const DbFamilyItem& item : account.Family.FamilyItems) text += Format("family {0}:{1} ", item.ClassId, item.StackCount);
  return text;
}

TEST(Counts, DailyQuestsAboutTheHouseAndTheSilver) {
  // The stove has FacilityType='Cook' and the board has none, which is what tells a
  // BarrackCookTask from a BarrackTask. All three pieces share the one level row of 'Any'.
  const Data data{
      {"DailyQuest",
       "<class ClassId='1' ClassName='BarrackTask' MaxCount='2'/><class ClassId='2' ClassName='BarrackCookTask' MaxCount='2'/>"
       "<class ClassId='3' ClassName='BarrackProduct' MaxCount='5'/><class ClassId='4' ClassName='SpendSilver' MaxCount='1000'/>"},
      {"FamilyItem", kFamilyItems},
      {"Furniture",
       "<class ClassId='1' ClassName='Board' Level='Any'/><class ClassId='2' ClassName='Stove' Level='Any' FacilityType='Cook'/>"
       "<class ClassId='3' ClassName='Field' Level='Any'/>"},
      {"Furniture_Level",
       "<category name='Any'><class ClassId='1' Condition='1' MaxSlotCount='9' RewardTime='60' MaxReward='3' "
       "RewardFamilyItem='1'/></category>"},
      {"Task", "<class ClassId='1' ClassName='Walk' RewardGroup='Any'/>"},
      {"TaskReward", "<category name='Any'><class ClassId='1' RewardFamilyItems='Badge'/></category>"}};
  Game game(data.Options());
  game.With([](Account& account) {
    for (const int32_t id : {1, 2, 3}) {
      BarrackFurniture& piece = account.Progress.Furniture.Add({});
      // One assignment gives the piece the same number as Guid and ClassId, so the requests below
      // can name the places 1, 2 and 3.
      piece.Guid = static_cast<uint64_t>(piece.ClassId = id), piece.Location = "barrack";
    }
    // Enough to pay for the guild, whose price is what the silver quest counts.
    account.Family.CurrentGameMoney = 5000;
  });
  for (const uint64_t place : {1, 2}) {
    const auto started = game.Ask(StartTask{.FurnitureGuid = place, .ClassId = 1});
    ASSERT_TRUE(started.Task);
    EXPECT_EQ(game.Ask(CompleteTask{.TaskGuid = started.Task->TaskGuid}).Error, CompleteTask::Response::EErrorCode::Ok);
  }
  // The field yields its MaxReward of 3, and the quest counts the products, not the visit: the
  // answer below has 3 for it.
  EXPECT_EQ(game.Ask(ProductComplete{.FurnitureGuid = 3}).RewardFamilyItemCount, 3);
  game.Ask(CreateGuild{.GuildName = "Foxes"});  // costs a thousand

  const auto told = game.Run(QueryUpdateDailyQuest()).SuccessRefreshList;
  // The text also fixes the order, with the silver first. No count passes its MaxCount: 1000 of
  // 1000, 1 of 2, 1 of 2 and 3 of 5.
  EXPECT_EQ(Json::Encode(told), R"({"4":1000,"1":1,"2":1,"3":3})") << "the zone shows them";
  // The counts must also be there when the family is loaded, not just in the refresh list.
  const auto stored = game.Ask(FamilyLoadToZone()).Info->DailyQuestList;
  EXPECT_EQ(stored.size(), 4u);
}

TEST(Counts, AchievementsAddUpOrKeepTheMost) {
  // Updates of 5 and 3 end at 8 where they add up and at 5 where the most is kept. CheckType alone
  // does not decide it: ClearOfDungeon adds in spite of 'Max', and Level and JobLevel keep the
  // most in spite of 'Sum', while JobCount adds.
  const struct {
    const char* Row;
    int32_t Value;  // after 5 and 3
  } cases[] = {{"SourceType='KillCountOfNpc' SourceValue='Grade:Beast'", 8},
               {"SourceType='ClearOfDungeon' SourceValue='SanctumWar' CheckType='Max'", 8},
               {"SourceType='GetItem' SourceValue='Equip'", 8},
               {"SourceType='CraftItem' SourceValue='CraftItem:Weapon'", 8},
               {"SourceType='CharProperty' SourceValue='Level' CheckType='Sum'", 5},
               {"SourceType='JobProperty' SourceValue='JobLevel' CheckType='Sum'", 5},
               {"SourceType='CharProperty' SourceValue='JobCount' CheckType='Sum'", 8},
               {"SourceType='CardFusion' SourceValue='Count' CheckType='Sum'", 8},
               {"SourceType='CardFusion' SourceValue='Count' CheckType='Max'", 5}};
  std::string rows;
  // ClassIds run from 1 in the order of the cases, so the second loop can find each row by
  // counting the same way.
  for (int32_t id = 1; const auto& each : cases) rows += Format("<class ClassId='{0}' {1}/>", id++, each.Row);
  const Data data{{"Achievement", rows.c_str()}};
  Game game(data.Options());
  for (int32_t id = 1; const auto& [row, value] : cases) {
    // The larger count goes first, so a result of 5 cannot come from merely storing the last
    // value.
    for (const int32_t count : {5, 3}) game.Run(QueryUpdateAchievementCount{{{id, count}}});
    // Entries are read by position: each id is first updated in turn, so id 1 stands at 0.
    EXPECT_EQ(game.With([&](Account& account) { return account.Family.Achievements.At(id - 1).Value; }), value) << row;
    ++id;
  }
}

TEST(Counts, FurnitureAndFellowsAreCountedWhereTheyCome) {
  // The last two rows have no SourceType, so nothing but their ids can tie them to the fellows.
  const Data data{{"Achievement", "<class ClassId='1' SourceType='BarrackShop'/><class ClassId='300701'/><class ClassId='300702'/>"},
                  {"Furniture", "<class ClassId='1' ClassName='Chair'/>"},
                  {"Fellow", "<class ClassId='1' ClassName='Ann'/><class ClassId='2' ClassName='Bea'/>"}};
  Game game(data.Options());
  // Both fellows are put in without a request, and 300701 is still expected to stand at 2.
  game.With([](Account& account) { account.Family.FamilyFellows = {{.ClassId = 1, .Rank = 1}, {.ClassId = 2, .Rank = 1}}; });
  // A single purchase of three chairs counts as 3, because the amount is counted.
  game.Ask(FurnitureShopBuy{.FurnitureId = 1, .Amount = 3});
  game.Ask(RankUpFellow{.FellowId = 2});
  std::string counts;
  const auto family = game.Ask(FamilyLoadToZone()).Info;
  for (const auto& each : family->Achievements) counts += Format("{0}:{1} ", each.ClassId, each.Value);
  // The order is neither by id nor by table row: the entry for the fellows stands ahead of the one
  // for the shop.
  EXPECT_EQ(counts, "300701:2 1:3 300702:1 ");
}

TEST(Counts, TheDaysEventBringsWhatItsBoardShows) {
  // Clears and DaysAgo are the stored state before the request, and NextClears is the UpdateValue
  // it must answer, 0 when nothing is brought. Attendance keeps its place after three days away,
  // while Continuous starts again at the first reward with a count of 1 once a day is missed. An
  // unknown RewardType brings nothing, and neither does a second request on the same day.
  const struct {
    const char *EventType, *RewardType;
    int32_t Clears, DaysAgo;
    const char* Brings;
    int32_t NextClears;
  } cases[] = {{"Attendance", "Once", 1, 1, "2:1 ", 2},   {"Attendance", "Once", 2, 1, "", 0},
               {"Attendance", "Rotate", 5, 3, "2:1 ", 6}, {"Attendance", "Last", 7, 3, "2:1 ", 8},
               {"Continuous", "Last", 1, 1, "2:1 ", 2},   {"Continuous", "Last", 1, 2, "1:1 ", 1},
               {"Continuous", "Rotate", 9, 5, "1:1 ", 1}, {"Continuous", "Once", 2, 9, "1:1 ", 1},
               {"Attendance", "Never", 0, 1, "", 0},      {"Attendance", "Rotate", 1, 0, "", 0}};
  std::string rows;
  for (int32_t id = 1; const auto& each : cases)
    rows += Format("<class ClassId='{0}' Activate='true' EventType='{1}' RewardType='{2}' RewardCategory='Any'/>", id++, each.EventType,
                   each.RewardType);
  rows += "<class ClassId='90' Activate='true' RewardType='Once' RewardCategory='Any' EndDateTime='2020-01-01'/>";
  // 'Nothing' is not among the items, so its row takes no place and the board has two steps, Leaf
  // and Ore. One clear therefore leads to Ore, five under 'Rotate' give 5 mod 2 = 1 and Ore again,
  // seven under 'Last' stay on Ore, and two under 'Once' are past the end.
  const Data data{{"Item", kItems},
                  {"DailyEvents", rows.c_str()},
                  {"DailyEventsRewards",
                   "<category name='Any'><class ClassId='1' ItemReward='Leaf'/><class ClassId='2' ItemReward='Nothing'/>"
                   "<class ClassId='3' ItemReward='Ore'/></category>"}};
  Game game(data.Options());
  for (int32_t id = 1; const auto& each : cases) {
    game.With([&](Account& account) {
      // Emptied for each case, or the text would still hold the rewards of the cases before.
      account.Player().Items = empty;
      account.Progress.Events = {{id, each.Clears, DateTime::Now().AddDays(-each.DaysAgo)}};
    });
    // The id moves on only here, after the stored event has been set with it.
    const auto answer = game.Ask(UserEventReward{id++});
    EXPECT_EQ(game.With(Items), each.Brings) << each.EventType << " " << each.RewardType << " " << each.Clears;
    EXPECT_EQ(answer.UpdateValue, each.NextClears);
  }
  // This event ended in 2020 and must be refused for its date, with a result of its own.
  EXPECT_EQ(game.Ask(UserEventReward{90}).Result, UserEventReward::Response::ResultCode::FailedInvalidEventDateTime);
}

TEST(Counts, RestBringsEveryKindOfReward) {
  const Data data{{"Item", kItems},
                  {"FamilyItem", kFamilyItems},
                  {"RestPointReward",
                   "<class ClassId='1' UsePoint='10' Type='GameMoney' RewardValue='50'/><class ClassId='2' UsePoint='20' Type='Item' "
                   "RewardValue='Ore:2'/><class ClassId='3' UsePoint='30' Type='FamilyItem' RewardValue='Badge:3'/>"
                   "<class ClassId='4' UsePoint='40' Type='Item' RewardValue='Leaf'/>"}};
  Game game(data.Options());
  // UsePoint works as a mark to reach, not a price: 30 points bring the rows at 10, 20 and 30,
  // though these add up to 60. The row at 40 stays out of reach, so no Leaf appears.
  game.With([](Account& account) { account.Family.RestPoint = 30; });
  const auto answer = game.Ask(GetRestPointReward());
  EXPECT_EQ(answer.CurrentGameMoney, 50);
  EXPECT_EQ(answer.RewardFamilyItem.size(), 1u);
  EXPECT_EQ(game.With(Items), "2:2 family 1:3 ");
}

TEST(Seasons, MasteriesHaveTheStepsOfTheirSeason) {
  // The season's row in Ranking names a category of masteries. Spring gives no RewardCategory, so
  // its steps are those under the mastery's own name, while Summer takes them from 'Heat'. The
  // rows of 'Heat' stand in reverse, so steps must go by Index.
  const Data data{{"Item", kItems},
                  {"FamilyItem", kFamilyItems},
                  {"Ranking",
                   "<category name='MasterAchievementPoint'><class ClassId='1' SeasonIdx='1' MasterAchievementSeasonCategory='Spring'/>"
                   "<class ClassId='2' SeasonIdx='2' MasterAchievementSeasonCategory='Summer'/></category>"},
                  {"MasterAchievement", "<class ClassId='5' ClassName='Hunting'/>"},
                  {"MasterAchievementSeason",
                   "<category name='Spring'><class ClassId='1' MasterAchievementName='Hunting'/></category>"
                   "<category name='Summer'><class ClassId='2' MasterAchievementName='Hunting' RewardCategory='Heat'/></category>"},
                  {"MasterAchievementReward",
                   "<category name='Hunting'><class ClassId='1' Index='1' Count='10' RewardFamilyItems='Badge:3'/></category>"
                   "<category name='Heat'><class ClassId='3' Index='2' Count='30' RewardBonusTP='4'/>"
                   "<class ClassId='2' Index='1' Count='20' RewardItems='Ore:2' RewardGameMoney='7'/></category>"}};
  Game game(data.Options());
  using enum MasterAchievementRewardRequest::Response::ErrorCode;
  // A successful request uses up a step, so the order and number of these calls matter.
  const auto take = [&](int32_t season) { return game.Ask(MasterAchievementRewardRequest{season, 5}); };
  // Ten just reaches the only step of Spring, which is why the first request already completes it.
  game.Run(QueryUpdateMasterAchievement{.SeasonIdx = 1, .UpdateList = {{5, 10}}});
  const auto first = take(1);
  EXPECT_EQ(first.UpdateFamilyItems.size(), 1u);
  EXPECT_TRUE(first.IsComplete);
  // One short of the 20 that the first step of Summer needs.
  game.Run(QueryUpdateMasterAchievement{.SeasonIdx = 2, .UpdateList = {{5, 19}}});
  EXPECT_EQ(take(2).Result, Fail);
  // Now both steps of Summer are within reach, at 20 and 30.
  game.Run(QueryUpdateMasterAchievement{.SeasonIdx = 2, .UpdateList = {{5, 30}}});
  EXPECT_EQ(take(1).Result, Fail) << "that season is over";
  // Takes only the step with Index 1, the Ore, so one is left. The next line must come after it to
  // get the 4 of Index 2.
  EXPECT_FALSE(take(2).IsComplete);
  EXPECT_EQ(take(2).RewardBonusTp, 4);
  EXPECT_EQ(game.With(Items), "2:2 family 1:3 ");
}

// A ranking whose seasons last from eight to ten in the morning.
struct Mornings : Data {
  // 'Places' pays two Ore for any place from 1 to 99. 'Day' and 'Best' hold extras without a
  // place, and only the first season names them. Two classes are given so that points can be kept
  // for each. SeasonName matters to the tests because it comes back as the sender of the mail.
  Mornings()
      : Data{{"Item", kItems},
             {"PC", "<class ClassId='1' ClassName='Scout' DefaultJob='Walker'/><class ClassId='2' ClassName='Monk' DefaultJob='Walker'/>"},
             {"Job", "<class ClassId='1' ClassName='Walker'/>"},
             {"RankingCategory",
              "<class ClassId='7' ClassName='Race' Events='{Period,Daily,HighScore}' Days='1' StartTime='08:00' EndTime='10:00'/>"},
             {"Ranking",
              "<category name='Race'><class ClassId='1' SeasonIdx='1' SeasonName='Mon' StartDate='2026-03-02' PeriodReward='Places' "
              "DailyReward='Day' HighScoreReward='Best'/><class ClassId='2' SeasonIdx='2' SeasonName='Tue' StartDate='2026-03-03' "
              "PeriodReward='Places'/><class ClassId='3' SeasonIdx='3' SeasonName='Wed' StartDate='2026-03-04' PeriodReward='Places'/>"
              "</category>"},
             {"RankingRewards",
              "<category name='Places'><subcategory name='Season'><class ClassId='1' MinRanking='1' MaxRanking='99' RewardItem='Ore:2'/>"
              "</subcategory></category><category name='Day'><subcategory name='Extra'><class ClassId='2' "
              "RewardItem='Leaf:3'/></subcategory>"
              "</category><category name='Best'><subcategory name='Extra'><class ClassId='3' "
              "RewardItem='Leaf:4'/></subcategory></category>"}} {}
};

// Whatever the family's mails have brought since the last look.
std::string Mails(Account& account) {
  std::string text;
  // The exchange leaves the account without mails, so each look shows only what came since the one
  // before. In an attachment such as 1:2:2 the last two numbers are the item and its count, here
  // two Ore.
  for (const auto& mail : std::exchange(account.Mails, empty)) text += Format("{0} {1}, ", mail.Sender, mail.attach);
  return text;
}

TEST(Seasons, EachIsPaidHoweverManyHaveFollowed) {
  // Nine in the morning on the first season's day, inside its two hours.
  HeldClock clock(DateTime(2026, 3, 2, 9, 0, 0).ToUniversalTime());
  const Mornings data;
  Game game(data.Options());
  const auto win = [&](int32_t points) { return game.Run(QueryUpdatePeriodRankingPoint{.ContentsId = 7, .Point = points}).Success; };
  EXPECT_TRUE(win(5000));
  // Eleven o'clock, an hour past the end, so the points must be turned away.
  clock.Advance(TimeSpan::FromHours(2));
  EXPECT_FALSE(win(5000)) << "it is over";
  // Nine o'clock on the next day, when the second season is open.
  clock.Advance(TimeSpan::FromHours(22));
  EXPECT_TRUE(win(10));
  // By now the third season has gone by as well, without any points, so it must not show up among
  // the rewards.
  clock.Advance(TimeSpan::FromDays(5));

  std::string results;
  for (const auto& each : game.Ask(GetMyRankingRewardInfos()).RankingRewardList)
    results += Format("season {0} place {1}, ", each.SeasonIdx, each.Rank);
  // Place 41 is still within the 1 to 99 that 'Places' pays.
  EXPECT_EQ(results, "season 1 place 1, season 2 place 41, ");
  using enum Models::Response::RankingRewardListResponse::ErrorCode;
  // One request pays one season, the oldest first. The third finds nothing left and must answer
  // Duplicate without sending a mail.
  for (const auto& [error, mails] : {std::pair(Ok, "Mon 1:2:2, "), {Ok, "Tue 1:2:2, "}, {Duplicate, ""}}) {
    EXPECT_EQ(game.Ask(ReqRankReward{7}).Error, error);
    EXPECT_EQ(game.With(Mails), mails);
  }
}

TEST(Seasons, OneWrongDateClosesNoOtherRanking) {
  HeldClock clock(DateTime(2026, 3, 2, 9, 0, 0).ToUniversalTime());
  const Mornings data;
  // Two values cannot be read as times: 'noon' in the other ranking and 'Sunday' in this ranking's
  // own first season. Both are written before the game is built, while items and rewards still
  // come from Mornings.
  data.Write({{"RankingCategory",
               "<class ClassId='6' ClassName='Duel' Events='{Period}' Days='1' StartTime='noon' EndTime='10:00'/>"
               "<class ClassId='7' ClassName='Race' Events='{Period}' Days='1' StartTime='08:00' EndTime='10:00'/>"},
              {"Ranking",
               "<category name='Duel'><class ClassId='11' SeasonIdx='1' StartDate='2026-03-02' PeriodReward='Places'/></category>"
               "<category name='Race'><class ClassId='12' SeasonIdx='1' SeasonName='Sun' StartDate='Sunday' PeriodReward='Places'/>"
               "<class ClassId='13' SeasonIdx='2' SeasonName='Mon' StartDate='2026-03-02' PeriodReward='Places'/></category>"}});
  Game game(data.Options());
  game.Run(QueryUpdatePeriodRankingPoint{.ContentsId = 7, .Point = 5000});
  // A day later the good season is over and can be paid.
  clock.Advance(TimeSpan::FromDays(1));
  EXPECT_EQ(game.Ask(ReqRankReward{7}).Error, Models::Response::RankingRewardListResponse::ErrorCode::Ok);
  // The sender shows that the points went to the season with the readable date.
  EXPECT_EQ(game.With(Mails), "Mon 1:2:2, ");
}

TEST(Seasons, TheirHunterStaysInTheFamily) {
  using enum BarrackCharDelayDelete::Response::ErrorCode;
  const Data data{{"RankingCategory", "<class ClassId='1' ClassName='RankingDungeon' Days='9'/>"},
                  {"Ranking", "<category name='RankingDungeon'><class ClassId='1' SeasonIdx='1' StartDate='2026-03-02'/></category>"}};
  // The fourth day of a season of nine.
  HeldClock clock(DateTime(2026, 3, 5, 9, 0, 0).ToUniversalTime());
  Game game(data.Options());
  const uint64_t brother = game.Ask(CharacterCreate{.Name = "Brother", .Slot = 1, .PcId = 1}).Info->Guid;
  // The request to set the hunter names nobody, so Brother has to be the one in the zone.
  game.Ask(EnterZoneServer{.CharName = "Brother"});
  EXPECT_EQ(game.Ask(SetRankDungeonCharacter()).Result, SetRankDungeonCharacterResponse::ResultCode::Ok);
  EXPECT_EQ(game.Ask(BarrackCharDelayDelete{brother}).Error, IN_RANKINGDUNGEON_CHARACTER);
  // Deleting at once must not be a way around the refusal of the delayed deletion.
  EXPECT_NE(game.Ask(BarrackCharImmediatelyDelete{brother}).Error, BarrackCharImmediatelyDelete::Response::ErrorCode::OK);
  // The season that began on the 2nd ends after nine days, and this is the 14th, so nothing holds
  // Brother any longer.
  clock.Advance(TimeSpan::FromDays(9));
  EXPECT_EQ(game.Ask(BarrackCharDelayDelete{brother}).Error, OK);
}

TEST(Seasons, EachClassHasItsOwnPoints) {
  const HeldClock clock(DateTime(2026, 3, 2, 9, 0, 0).ToUniversalTime());
  const Mornings data;
  Game game(data.Options());
  // A PcId other than the Hero's, so that the points of the two fall into different lists.
  game.Ask(CharacterCreate{.Name = "Brother", .Slot = 1, .PcId = 2});
  for (const auto& [hero, points] : {std::pair("Hero", 500), {"Brother", 40}}) {
    game.Run(QueryUpdateHighScoreRankingPoint{.ContentsId = 7, .CharName = hero, .Point = points});
    game.Run(QueryUpdatePeriodRankingPoint{.ContentsId = 7, .CharName = hero, .Point = points});
  }
  std::string points;
  // The lists are named by the class id as text, and 'Default' takes in the whole family.
  for (const char* list : {"1", "2", "Default"}) {
    const auto best = game.Ask(GetMyHighScoreRankData{.ContentsId = 7, .SubKey = list}).RankingInfo,
               all = game.Ask(GetMyPeriodRankData{.ContentsId = 7, .SubKey = list}).RankingInfo;
    points += Format("{0} {1} {2}, ", best->CharName, best->Point, all->Point);
  }
  // In the common list the high score keeps the better of the two, 500 with the Hero's name, while
  // the period points add up: 500 + 40 = 540.
  EXPECT_EQ(points, "Hero 500 500, Brother 40 40, Hero 500 540, ");
}

TEST(Seasons, TheFirstPointsOfEachListBringItsExtra) {
  const HeldClock clock(DateTime(2026, 3, 2, 9, 0, 0).ToUniversalTime());
  const Mornings data;
  Game game(data.Options());
  // The second round repeats both updates on the same morning and must bring no further mail.
  for (int32_t i = 0; i < 2; ++i) {
    game.Run(QueryUpdateDailyRankingPoint{.ContentsId = 7, .Point = 5});
    game.Run(QueryUpdateHighScoreRankingPoint{.ContentsId = 7, .Point = 5});
  }
  // Three Leaf for the daily list and four for the high score, once each, so the two lists keep
  // separate track of their first points.
  EXPECT_EQ(game.With(Mails), "Mon 1:1:3, Mon 1:1:4, ");
}

}  // namespace
