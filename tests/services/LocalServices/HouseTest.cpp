// Tasks, furniture and fellows, in worlds with rows of every kind.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "rules/PureFormula/Availability.h"
#include "services/LocalServices/Rules.h"
#include "tests/services/LocalServices/Game.h"

namespace {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using LocalServices::Account;
using Tests::Data, Tests::Game;

constexpr uint64_t kPiece = 5;

void Place(Game& game, int32_t classId, int32_t level) {
  game.With([&](Account& account) {
    account.Progress.Furniture = {BarrackFurniture{}};
    BarrackFurniture& piece = *account.Progress.Furniture.Edit().begin();
    piece.Guid = kPiece, piece.ClassId = classId, piece.Level = level, piece.Location = "barrack";
  });
}

TEST(House, TasksEndInEachWayOfTheirGroup) {
  const Data data{
      {"Furniture", "<class ClassId='1' ClassName='Board' Level='Board'/>"},
      {"Furniture_Level", "<category name='Board'><class ClassId='1' Condition='1' MaxSlotCount='1'/></category>"},
      {"FamilyItem", "<class ClassId='1' ClassName='Grain'/><class ClassId='2' ClassName='Fish'/><class ClassId='3' ClassName='Boot'/>"},
      {"FamilyBuff", "<class ClassId='1001' ClassName='Token' MulBarrackFunctionDuration='4'/>"},
      {"Task",
       "<class ClassId='1' ClassName='Fishing' Time='60' RewardGroup='Pond' ReqFamilyItem='{Grain}'/>"
       "<class ClassId='2' ClassName='Diving' Time='60' RewardGroup='Pond' QuestLimitLevel='Unlock_Diving'/>"
       "<class ClassId='3' ClassName='Magic' RewardGroup='Pond' ReqFamilyItem='{Wand}'/>"},
      {"TaskReward",
       "<category name='Pond'><class ClassId='1' Condition='4' RewardFamilyItems='{Fish:2}'/>"
       "<class ClassId='2' Condition='7' RewardFamilyItems='{Boot,Grain:3}'/></category>"}};
  Game game(data.Options());
  Place(game, 1, 1);
  using enum StartTask::Response::EErrorCode;
  const auto start = [&](int32_t task) { return game.Ask(StartTask{.FurnitureGuid = kPiece, .ClassId = task}); };
  EXPECT_EQ(start(1).Error, InvalidRestrictions);
  EXPECT_EQ(start(2).Error, InvalidUnlockLevel);
  EXPECT_EQ(start(3).Error, InvalidRestrictions);

  std::set<int32_t> ends;
  for (int32_t i = 0; i < 99 && ends.size() < 2; ++i) {
    game.With([](Account& account) {
      account.Family.FamilyItems = {{.ClassId = 1, .StackCount = 1}};
      account.Family.CurrentCash->TP = 1;
    });
    const auto started = start(1);
    ASSERT_EQ(started.Error, OK);
    EXPECT_EQ(started.Task->RemainTimeSec, 60);
    const auto end = game.Ask(CompleteTask{.Type = CompleteTask::EType::Immediate, .TaskGuid = started.Task->TaskGuid});
    const bool isCatch = end.TaskRewardCondition == 4;
    EXPECT_EQ(end.RewardFamilyItems, isCatch ? (Dict<int32_t, int32_t>{{2, 2}}) : (Dict<int32_t, int32_t>{{3, 1}, {1, 3}}));
    EXPECT_EQ(end.CurrentFamilyItems, end.RewardFamilyItems);
    ends.insert(end.TaskRewardCondition);
  }
  EXPECT_EQ(ends, (std::set<int32_t>{4, 7}));

  game.With([](Account& account) {
    account.Family.FamilyItems = {{.ClassId = 1, .StackCount = 1}};
    account.Family.FamilyBuffList = {{.ClassId = PureFormula::PackageUtil::FamilyBuff::Token, .RemainTimeSec = 99}};
  });
  EXPECT_EQ(start(1).Task->RemainTimeSec, 15);
}

TEST(House, FurnitureReachesEachOfItsLevels) {
  using enum BarrackInteriorUpdateResponse::ResultCode;
  const Data data{{"Furniture", "<class ClassId='1' ClassName='Throne' Level='Throne'/>"},
                  {"Furniture_Level",
                   "<category name='Throne'><class ClassId='1' Condition='1'/><class ClassId='2' Condition='2' Duration='30'/>"
                   "<class ClassId='3' Condition='3' Duration='60'/></category>"}};
  Game game(data.Options());
  Place(game, 1, 1);
  EXPECT_EQ(game.Ask(BarrackInteriorUpgrade{.objectGuid = kPiece}).result, OK);
  EXPECT_EQ(game.Ask(BarrackInteriorUpgradeComplete{.objectGuid = kPiece}).result, BarrackInteriorUpgradeCompleteResponse::ResultCode::OK);
  Place(game, 1, 3);
  EXPECT_EQ(game.Ask(BarrackInteriorUpgrade{.objectGuid = kPiece}).result, ALREADY_MAX_LEVEL);
}

TEST(House, PackagesBringWhatTheyShowForWhatTheyShow) {
  const Data data{{"Furniture",
                   "<class ClassId='1' ClassName='Throne' CostTP='10' LimitCount='1'/><class ClassId='2' ClassName='Chair' CostTP='1'/>"
                   "<class ClassId='3' ClassName='Secret' CostTP='10' NotSale='true'/>"},
                  {"Furniture_Shop",
                   "<class ClassId='1' ClassName='Hall' Goods='{Throne:2,Chair:120,Secret:3}' DiscountRate='10' PurchaseLimitCount='1'/>"}};
  Game game(data.Options());
  game.With([](Account& account) { account.Family.CurrentCash->TP = 200; });
  std::map<int32_t, int32_t> pieces;
  for (const BarrackFurniture& piece : game.Ask(FurniturePackageShopBuy{1}).CreateFurnitures) ++pieces[piece.ClassId];
  EXPECT_EQ(pieces, (std::map<int32_t, int32_t>{{1, 1}, {2, 120}}));
  EXPECT_EQ(game.With([](const Account& account) { return account.Family.CurrentCash->TP; }), 200 - 117);
}

TEST(House, NothingIsCheapBecauseItCostsTooMuch) {
  const Data data{{"Furniture", "<class ClassId='1' ClassName='Throne' CostTP='1073741824' LimitCount='9'/>"},
                  {"Furniture_Shop",
                   "<class ClassId='1' ClassName='Hall' Goods='{Throne:4}' PurchaseLimitCount='1'/>"
                   "<class ClassId='2' ClassName='Nook' Goods='{Throne:-4}' PurchaseLimitCount='1'/>"}};
  Game game(data.Options());
  game.With([](Account& account) { account.Family.CurrentCash->TP = 100; });
  EXPECT_EQ(game.Ask(FurnitureShopBuy{1, 4}).Error, FurnitureShopBuy::Response::ErrorCode::SHORTAGE_TP);
  for (const int32_t package : {1, 2}) EXPECT_TRUE(game.Ask(FurniturePackageShopBuy{package}).CreateFurnitures.empty());
  EXPECT_EQ(game.With([](const Account& account) { return account.Family.CurrentCash->TP; }), 100);
}

TEST(Partners, TakeOnlyWhatTheyLike) {
  using enum QueryVidaruPresentItem::Response::ResultCode;
  const Data data{{"Vidaru", "<class ClassId='1' ClassName='Lu' FavoritePresentCategory='Sweets:2'/>"},
                  {"FamilyItem",
                   "<class ClassId='1' ClassName='Cake' PresentCategory='Sweets' BaseAddStackCount='5'/>"
                   "<class ClassId='2' ClassName='Stone' PresentCategory='Stones' BaseAddStackCount='5'/>"}};
  Game game(data.Options());
  game.With([](Account& account) {
    account.Family.FamilyVidarus = {{.ClassId = 1, .Rank = 1}};
    account.Family.FamilyItems = {{1, 3}, {2, 3}};
  });
  EXPECT_EQ(game.Run(QueryVidaruPresentItem{1, 2, 3}).Result, FailedCategory);
  EXPECT_EQ(game.Run(QueryVidaruPresentItem{1, 1, 3}).Updated->Exp, 30);
  EXPECT_EQ(game.With([](const Account& account) { return account.Family.FamilyItems[1].StackCount; }), 3);
}

TEST(Partners, GrowByTheirOwnScaleUntilItsEnd) {
  const Data data{{"Exp",
                   "<class ClassId='1' CharExp='10' FellowExp='100' CompanionExp='50'/><class ClassId='2' CharExp='20' FellowExp='300' "
                   "CompanionExp='70'/><class ClassId='3' CharExp='30' FellowExp='900' CompanionExp='90'/><class ClassId='4'/>"},
                  {"MaxLevelLimit",
                   "<class ClassId='1' ClassName='Fellow' MaxLimitValue='3'/><class ClassId='2' ClassName='Companion' MaxLimitValue='2'/>"},
                  {"Fellow", "<class ClassId='1' ClassName='Ann'/>"},
                  {"Companion", "<class ClassId='1' ClassName='Donkey'/>"},
                  {"FamilyItem",
                   "<class ClassId='1' ClassName='Book' AddFellowExp='50' SellPrice='2000000000'/>"
                   "<class ClassId='2' ClassName='Carrot' AddCompanionExp='2000000000'/>"}};
  Game game(data.Options());
  game.With([](Account& account) {
    account.Family.FamilyFellows = {{.ClassId = 1, .Level = 1}};
    account.Family.FamilyCompanions = {DbCompanionInfo()};
    account.Family.FamilyCompanions.Edit().begin()->ClassId = 1;
    account.Family.FamilyItems = {{.ClassId = 1, .StackCount = 100}, {.ClassId = 2, .StackCount = 9}};
  });
  EXPECT_EQ(game.Ask(FellowLevelUp{1, 1, 3}).CurrentExp, 150);
  EXPECT_EQ(game.Ask(FellowLevelUp{1, 1, 90}).CurrentExp, 300);
  EXPECT_EQ(game.With([](const Account& account) { return account.Family.FamilyFellows[0].Level; }), 3);
  EXPECT_EQ(game.Ask(CompanionFeeding{.CompanionId = 1, .FamilyItemId = 2, .UseItemCount = 2}).Info->Exp, 50);
  EXPECT_EQ(game.Ask(FamilyItemContents{EFamilyItemContents::Sell, 1, 2}).CurrentGameMoney, INT32_MAX);
}

}  // namespace
