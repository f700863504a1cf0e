// The panels over a dungeon's details.
#include "frontend/dungeons/DungeonRanking.h"
#include "tests/support/Game.h"

namespace {

struct DungeonRankingTest : Tests::Game {
  std::vector<DungeonLayer> Left;  // where the panels led
  const Func<void(DungeonLayer)> Back = [this](DungeonLayer layer) { Left.push_back(layer); };

  DungeonRankingTest() : Game(false, true) {}
  template <class Panel>
  static Panel& Make() {
    return engine::Make<Panel>(Open("Dungeon")->Object());
  }
};

TEST_F(DungeonRankingTest, RanksAreChosenByKindClassAndPage) {
  auto& panel = Make<DungeonPopupRanking>();
  panel.Init(1, Back);
  const Tests::Seen seen(panel.Object());
  EXPECT_EQ(panel.SelectedRankingKind, RankingEventType::Daily);
  EXPECT_EQ(panel.ShowRankingCharPCClass, 1);
  panel.MyRank = 30;
  panel.MinRankInRankingBoard = 1;
  panel.MaxRankInRankingBoard = 50;

  seen.Row("Scout").Click("Tab");
  EXPECT_EQ(panel.ShowRankingCharPCClass, 2);
  EXPECT_EQ(panel.MaxRankInRankingBoard, 0);  // those of other heroes are gone
  seen.Row("The season").Click("Tab");
  EXPECT_EQ(panel.SelectedRankingKind, RankingEventType::Period);

  for (const auto& [page, rank] : {std::pair("My place", 30), std::pair("The top", 0)}) {
    seen.Click("Page");
    EXPECT_EQ(panel.Label_SelectedPage->Text, page);
    EXPECT_EQ(panel.LoadRankIdx, rank);
  }
  seen.Click("Close");
  EXPECT_EQ(seen.Look(), "");
  EXPECT_EQ(Left, std::vector{DungeonLayer::DungeonInfo});
}

TEST_F(DungeonRankingTest, RewardsTellTheSeason) {
  auto& panel = Make<DungeonPopupReward>();
  const Tests::Seen seen(panel.Object());
  panel.Init(nullptr, Back);
  EXPECT_EQ(seen.Look(), "");
  EXPECT_EQ(Left.size(), 1U);

  const DungeonData dungeon(client, 0, 2);
  {
    const HeldClock beforeTheFirst(DateTime(2024, 1, 1));
    panel.Init(&dungeon, Back);
    EXPECT_NE(seen.Look().find("There is no season now."), std::string::npos) << seen.Look();
  }
  seen.Row("The best").Click("Tab");
  EXPECT_NE(seen.Look().find(" ~ "), std::string::npos) << seen.Look();
  EXPECT_EQ(seen.Look().find("There is no season now."), std::string::npos);
}

TEST_F(DungeonRankingTest, ARowShowsWhatAPlaceBrings) {
  auto& row = Make<Slot_ListInfo>();
  const auto potion = IES::IESTableManager::GetClass("Item", "Potion");
  row.UpdateRewardItem(*potion, 3);
  EXPECT_EQ(row.SpriteIcon->Name, potion->GetStringOrDefault("Icon"));
  EXPECT_EQ(row.rewardCountLabel->Text, "3");
  row.UpdateRewardItem(*potion, 1);  // rows are used again
  EXPECT_FALSE(row.rewardCountLabel->Object().Active());
  row.UpdateRewardItem(RewardType::JobExp);
  EXPECT_EQ(row.rewardCountLabel->Text, "Job");
  row.SetDescLabel("", 12000);
  EXPECT_EQ(row.descLabel->Text, "12,000");
  row.SetDescLabel("Potion", 2);
  EXPECT_EQ(row.descLabel->Text, "Potion x 2");
}

}  // namespace
