// Who stands where, and what that brings.
#include <algorithm>

#include "base/ProjectDir.h"
#include "client/Account/Achievements.h"
#include "data/IES/IESTableManager.h"
#include "frontend/progress/Rankings.h"
#include "frontend/windows/OpenMessages.h"
#include "frontend/windows/UIGlobal.h"
#include "services/LocalServices/RankingRules.h"
#include "tests/support/Game.h"

namespace {

using namespace WebGameService::Contracts;
using Models::Response::RankInfoListResponse, Models::Response::RankInfoResponse, Models::Response::RankingRewardListResponse;

// Most of these tests put points into the service's account, open the ranking windows as a player
// would and compare the text on them. The lists are filled by answers that come later, so Until
// polls a screen until the awaited words are there, and those words also name the wait. A change
// on the service's side shows once the windows are closed and opened again.
struct RankingsTest : Tests::Game {
  RankingsTest() : Game(false, true) {}

  void Until(const Tests::Seen& screen, std::string_view text) {
    play->WaitUntil(text, [&] { return screen.Look().find(text) != std::string::npos; });
  }
};

TEST_F(RankingsTest, TheHeroStandsAmongOthers) {
  // Used twice, since the board has to be opened anew to show the points given in between.
  const auto open = [this] {
    Open("Ranking");
    Find("Ranking").Row("Hunters").Click("Back");
    return Find("Ranking_Info");
  };
  Until(open(), "15 Rovers Hero Recruit 0");
  const LocalServices::GameData data(Format("{0}/content", ProjectDir).c_str());
  play.Service->With("me", [&](LocalServices::Account& account) {
    // The two lists get different points so that they can't be mistaken for each other: 500 makes
    // the hero 13th of the season, 41 makes him 14th of the day.
    SetRankingPoints(account, data, "FieldBossPoint", RankingEventType::Period, 500);
    SetRankingPoints(account, data, "FieldBossPoint", RankingEventType::Daily, 41);
  });
  UIGlobal::CloseAllUI();
  const auto board = open();
  Until(board, "13 Rovers Hero Recruit 500");
  EXPECT_NE(popups.Take().find("Here is your place."), std::string::npos);
  // The list begins around the hero's own place, so the leader's points aren't loaded yet.
  EXPECT_EQ(board.Look().find("3,000"), std::string::npos);

  // A drag beyond the first one brings those above.
  auto& rows =
      *UIGlobal::FindElement("Ranking_Info")->Object().Find("Body")->Find("scrollView_RankingInfo")->GetComponent<engine::ScrollView>();
  // From the start of the list the pull of 300 goes past the edge instead of scrolling through
  // rows.
  rows.ToStart();
  rows.Dragged({0, -300});
  rows.Dropped({});
  Until(board, "3,000");
  // The rows loaded before must stay when those above are added.
  EXPECT_NE(board.Look().find("13 Rovers Hero"), std::string::npos);

  board.Row("Today").Click("Tab");
  Until(board, "14 Rovers Hero Recruit 41");
  play->Run(3);
  board.Click("TopRank");
  // The space and the line break pin a whole number at the end of a row, so 1,244 would not do.
  Until(board, " 244\n");
  EXPECT_EQ(board.Look().find("Rovers Hero"), std::string::npos);

  board.Click("obj_RewardInfoButton");
  const auto rewards = Find("RankingRewardInfoPopup");
  EXPECT_NE(rewards.Look().find("For the first beast Healing potion x3"), std::string::npos) << rewards.Look();
  // Places with the same reward share a line, as 2~3 does, while a single place is written alone.
  EXPECT_NE(rewards.Look().find("2~3. place Whetstone x7, Healing potion x20"), std::string::npos) << rewards.Look();
  rewards.Row("The best").Click("Tab");
  EXPECT_NE(rewards.Look().find("1. place Whetstone x3"), std::string::npos) << rewards.Look();
}

TEST_F(RankingsTest, EachRowOpensItsFamily) {
  Open("Ranking");
  Find("Ranking").Row("Hunters").Click("Back");
  const auto board = Find("Ranking_Info");
  Until(board, "15 Rovers Hero");
  for (const auto& [rank, family] : {std::pair("14", ""), std::pair("15", "Rovers")}) {
    SCOPED_TRACE(rank);
    // What was told for the row before must not count for this one.
    popups.Take();
    board.Row(rank).Click("Back");
    // The check below is for something absent and would pass too early if the answer were still on
    // its way.
    play->AwaitServices();
    play->Run(1);
    EXPECT_EQ(popups.Take().find("no such family"), std::string::npos);
    EXPECT_NE(Find("FamilyPopup").Look().find(family), std::string::npos);
    // The board has to be on top again before the next row is clicked.
    UIGlobal::CloseTopUI();
  }
}

TEST_F(RankingsTest, WhatTheLastSeasonBroughtIsTakenOnce) {
  constexpr int32_t kHelpers = 3;
  DateTime last, present;
  // Finds the two latest seasons that have begun, which needs the table to be in order of start.
  // With starts in March, June and a September still to come, March is present first, then June
  // pushes it into last, and September is passed over.
  for (const auto& season : IES::IESTableManager::GetByCategory("Ranking", "RepeatQuestPoint"))
    if (const auto start = DateTime::Parse(season->GetStringOrDefault("StartDate")); start <= DateTime::Now())
      last = std::exchange(present, start);
  // The whole list is replaced, so the 900 points of the last season are the only ones on record.
  play.Service->With(
      "me", [&](LocalServices::Account& account) { account.Progress.Rankings = {{.Ranking = kHelpers, .Season = last, .Period = 900}}; });
  UIGlobal::OpenWindow("UIWindow_Menu");
  play->AwaitServices();
  Open("Ranking");
  const auto rankings = Find("Ranking");
  rankings.Row("Helpers").Click("Back");
  const auto reward = Find("RankingRewardPopup");
  Until(reward, "Good neighbours");
  EXPECT_NE(reward.Look().find("32 Points 900"), std::string::npos) << reward.Look();
  reward.Click("Process");
  EXPECT_FALSE(UIGlobal::FindElement("RankingRewardPopup")->IsActive());

  UIGlobal::CloseAllUI();
  Open("Ranking");
  rankings.Row("Helpers").Click("Back");
  // The popup is still found after it was closed, so it is asked whether it is active, not whether
  // it exists.
  EXPECT_FALSE(UIGlobal::FindElement("RankingRewardPopup")->IsActive());
  // Counts the letters by title on the service's side, where a reward given twice would show even
  // if the screen kept quiet.
  const auto mails = play.Service->With("me", [](const LocalServices::Account& account) {
    return std::ranges::count(account.Mails, Str("Place 32"), &LocalServices::StoredMail::Title);
  });
  EXPECT_EQ(mails, 1);
}

// Here no game runs: each test adds its own small tables and sets the server's answers by hand,
// then reads the view model or the popup. That allows answers which are incomplete, out of order
// or refused.
struct RankingAnswersTest : Tests::Screens {
  const Ref<ViewModel::RankingInfoViewModel> board = Ref<ViewModel::RankingInfoViewModel>::New();

  std::string Ranks() {
    // Requests must be answered before the slots are read.
    Settle();
    std::string text;
    for (const auto& [rank, info] : board->RankingSlots()) text += Format("{0} {1} {2}, ", rank, info.FamilyName, info.JobId);
    return text;
  }
};

TEST_F(RankingAnswersTest, OnlyThoseOfTheChosenListCount) {
  // The name joins the two tables: key 7 is Scout, and the job category Scout holds job 3. With
  // that key chosen, Bob's unknown 99 is shown as 3, and without it he is left out.
  tables.Add(R"(<idspace id="PC"><class ClassId="7" ClassName="Scout"/></idspace>)");
  tables.Add(R"(<idspace id="Job"><category name="Scout"><class ClassId="3" ClassName="Lookout"/></category></idspace>)");
  // The player has no rank of his own, and LoadMine must then still ask for the list from its top.
  const auto mine = [](auto&, const auto&) { return RankInfoResponse{RankInfoResponse::ErrorCode::NotFound}; };
  server.On<GetMyPeriodRankData>(mine);
  server.On<GetMyDailyRankData>(mine);
  server.On<GetPeriodRankDataList>([](auto&, const GetPeriodRankDataList& request) {
    RankInfoListResponse answer{RankInfoListResponse::ErrorCode::Ok, empty};
    if (request.Rank > 1) answer.RankingData = {{.Rank = 2, .FamilyName = "Cid", .JobId = 3}, {.Rank = 3, .FamilyName = "Dee", .JobId = 3}};
    // Second comes before first and the first has no name, so the slots have to sort by rank and
    // fill in Unknown.
    if (request.Rank <= 1) answer.RankingData = {{.Rank = 2, .FamilyName = "Bob", .JobId = 99}, {.Rank = 1, .JobId = 3}};
    return answer;
  });
  server.On<GetDailyRankDataList>([](auto&, const auto&) { return RankInfoListResponse{RankInfoListResponse::ErrorCode::NotFound}; });

  board->LoadMine();
  EXPECT_EQ(Ranks(), "1 Unknown 3, ");  // nobody knows Bob's job
  board->CurSubKey = "7";
  board->LoadMine();
  EXPECT_EQ(Ranks(), "1 Unknown 3, 2 Bob 3, ");
  board->Load(2, false);
  // The later answer replaces Bob at rank 2 and adds rank 3, while rank 1 stays from the load
  // before.
  EXPECT_EQ(Ranks(), "1 Unknown 3, 2 Cid 3, 3 Dee 3, ");

  // Nothing settles between these calls, so an answer for the season may arrive after the day was
  // chosen. It must not land in the day's list, which the server says is not there.
  board->Load(1, true);
  board->CurEventType = RankingEventType::Daily;
  board->LoadMine();
  EXPECT_EQ(Ranks(), "");
}

// Ranges that overlap add up, and so do the steps of the damage that were reached.
TEST_F(RankingAnswersTest, RewardsComeOneAfterTheOther) {
  tables.Add(
      R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" TexturePath="ui/" Icon="icon_ore"/><class ClassId="2" ClassName="Leaf" TexturePath="ui/" Icon="icon_herb"/></idspace>)");
  tables.Add(R"(<idspace id="RankingCategory"><class ClassId="5" ClassName="Boss"/></idspace>)");
  tables.Add(R"(<idspace id="Ranking"><category name="Boss"><class ClassId="1" ClassName="S" SeasonIdx="4" SeasonName="Spring"
                PeriodReward="Places" DailyReward="Days" TotalDamageReward="Damage"/></category></idspace>)");
  // Rank 5 lies in 1 to 10 and in 5 to 5, which makes 10 + 10 = 20 ore. The damage of 1000000
  // answered below reaches the step of 500000 but not that of 2000000, which makes 2 leaves. The
  // day's range of 1 to 9 gives 3 leaves.
  tables.Add(R"(<idspace id="RankingRewards">
    <category name="Places"><subcategory name="Season"><class ClassId="1" ClassName="a" MinRanking="1" MaxRanking="10" RewardItem="{Ore:10}"/>
      <class ClassId="2" ClassName="b" MinRanking="5" MaxRanking="5" RewardItem="{Ore:10}"/></subcategory></category>
    <category name="Days"><subcategory name="Season"><class ClassId="3" ClassName="c" MinRanking="1" MaxRanking="9" RewardItem="{Leaf:3}"/></subcategory></category>
    <category name="Damage"><class ClassId="4" ClassName="d" TargetValue="500000" RewardItem="{Leaf:2}"/>
      <class ClassId="5" ClassName="e" TargetValue="2000000" RewardItem="{Leaf:50}"/></category></idspace>)");
  for (const auto type : {RankingEventType::Period, RankingEventType::Daily})
    client.Achievements->Add({.type = type, .contentsId = 5, .seasonIdx = 4, .rank = 5, .point = 70});
  server.On<ReqRankReward>([](auto&, const auto&) {
    return RankingRewardListResponse{RankingRewardListResponse::ErrorCode::Ok,
                                     {{RankingEventType::Period, 1000000}, {RankingEventType::HighScore, 0}, {RankingEventType::Daily, 0}}};
  });
  Open("RankingRewardPopup", RankingViewOpenMessage{{}, 5});
  const auto reward = Find("RankingRewardPopup");
  Settle();
  EXPECT_NE(reward.Look().find("(icon_herb 2) (icon_ore 20)"), std::string::npos) << reward.Look();
  // The first press goes on from the season's reward to that of the day, and the next one finds
  // nothing more and closes the popup.
  reward.Click("Process");
  EXPECT_NE(reward.Look().find("(icon_herb 3)"), std::string::npos) << reward.Look();
  reward.Click("Process");
  EXPECT_FALSE(UIGlobal::FindElement("RankingRewardPopup")->IsActive());
  client.Achievements->Forget(ClientLib::Ended::Session);
}

}  // namespace
