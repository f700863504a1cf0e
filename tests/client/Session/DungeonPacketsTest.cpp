#include <gtest/gtest.h>

#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Session/Globals.h"
#include "client/ViewModels/SanctumWar.h"
#include "client/ViewModels/ViewModel.h"
#include "client/Web/DungeonRequests.h"
#include "client/World/DungeonRun.h"
#include "client/World/FieldMap.h"
#include "data/IES/IESTableManager.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Result.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using Models::DungeonPopUpType;

struct DungeonPacketsTest : testing::Test {
  Tests::Meadow field{
      R"(<idspace id="Zone"><class ClassId="5" ClassName="Cave"/></idspace>)",
      R"(<idspace id="Dungeon"><class ClassId="7" ClassName="Crypt" PlayTime="60"/><class ClassId="8" ClassName="Pit"/></idspace>)",
      R"(<idspace id="DungeonEntranceInfo"><category name="Caves"><class ClassId="7" ClassName="Crypt"/></category></idspace>)",
      R"(<idspace id="DungeonCategory"><class ClassId="3" ClassName="Caves" MaxFee="4"/></idspace>)",
      R"(<idspace id="SanctumWarShop"><class ClassId="1" ClassName="a"/><class ClassId="2" ClassName="b"/></idspace>)"};
  Client& client = field.client;

  DungeonPacketsTest() {
    client.CurrentFieldMap = Ref<FieldMap>::New(IES::IESTableManager::GetClass("Zone", 5), client);
    // The view models load the fees anew; nobody answers.
    Globals::Client().InitWebClient("http://127.0.0.1:1", "");
    Globals::Client().SetAccessToken("a");
    field.log.Take();
  }
  ~DungeonPacketsTest() override { Globals::Client().SetAccessToken(""); }
  template <class P>
  void Say(const P& packet) {
    field.zone.Say(packet);
    client.Update(0.01);
  }
  // The popup that waits to be shown, which is shown now.
  std::string Popup() { return client.DungeonRun->TakeNews() ? std::string(EnumName(client.DungeonRun->Phase())) : ""; }
};

TEST_F(DungeonPacketsTest, TheCourseOfADungeon) {
  using Sequence = PKS_ZC_SEQUENCE_DUNGEON::Sequence;
  const auto say = [&](Sequence sequence) {
    PKS_ZC_SEQUENCE_DUNGEON packet;
    packet.sequence = sequence;
    packet.dungeonClassId = 7;
    Say(packet);
    return Popup();
  };
  PKS_ZC_START_DUNGEON start;
  start.dungeonId = 7;
  Say(start);
  EXPECT_EQ(client.CurrentFieldMap->DungeonClassId, 7);
  EXPECT_GT(client.DungeonRun->ElapsedSeconds(), 0);
  Popup();
  EXPECT_EQ(say(Sequence::START_INFO), "StartInfo");
  Say(PKS_ZC_WAIT_USER_DUNGEON());
  EXPECT_EQ(Popup(), "Waiting");
  EXPECT_EQ(say(Sequence::ERROR), "Waiting");
  client.AutoPlay->Mode(PlayerAutoMode::AutoDungeon);
  client.QuestAutoPlay->IsQuestAutoPlay = true;
  const auto asked = Globals::Client().WebRequestQueueCount();
  for (const bool isLeft : {true, false}) {  // only while quests play by themselves
    field.zone.Take();
    EXPECT_EQ(say(Sequence::END_INFO), "EndInfo");
    EXPECT_EQ(field.zone.Take().find("LEAVE_DUNGEON") != std::string::npos, isLeft);
  }
  EXPECT_EQ(client.DungeonData->ClearedList(), std::vector{7});
  EXPECT_FALSE(client.AutoPlay->IsOn());
  EXPECT_FALSE(client.QuestAutoPlay->IsQuestAutoPlay);
  EXPECT_EQ(Globals::Client().WebRequestQueueCount(), asked + 2);
  EXPECT_EQ(say(Sequence::FAILED), "Failed");
  EXPECT_EQ(say(Sequence::END_QUEST), "QuestClear");
  client.End(Ended::Zone);  // the next dungeon begins like the first
  EXPECT_EQ(Popup(), "None");
  EXPECT_EQ(client.DungeonRun->ElapsedSeconds(), 0);
  field.log.Take();
  EXPECT_EQ(say(static_cast<Sequence>(9)), "");
  EXPECT_EQ(field.log.Take(), "E PacketParser: Specified argument was out of the range of valid values., PKS_ZC_SEQUENCE_DUNGEON\n");
}

TEST_F(DungeonPacketsTest, Rewards) {
  PKS_ZC_DUNGEON_REWARD reward;
  reward.dungeonClassId = 7;
  reward.elapsedTime = 59.9;
  reward.rewardRankValue = 2;
  reward.rewardExp = 5;
  reward.rewardItem = {{"Ore", 3}};
  reward.usedFee = 1;
  Say(reward);
  const auto& result = Globals::ViewModel().dungeonInGameView.Result;
  ASSERT_TRUE(result);
  EXPECT_EQ(std::tuple(result->rank, result->elapsedTimeSeconds, result->reward.Exp), std::tuple(2, 59, 5));
  EXPECT_EQ(result->reward.RewardItems, reward.rewardItem);
  EXPECT_EQ(client.FamilyData->DungeonFeeInven->GetDungeonFee(3)->CurFee(), 3);

  PKS_ZC_RANK_DUNGEON_REWARD ranked;
  const std::tuple<int32_t, int32_t, int32_t> cases[] = {{7, 50, 50}, {7, 40, 50}, {8, 90, 50}, {7, 60, 60}};
  for (const auto& [dungeon, points, highScore] : cases) {
    ranked.dungeonClassId = dungeon;
    ranked.HighScorePoint = points;
    Say(ranked);
    EXPECT_EQ(client.DungeonData->HighScorePoint(), highScore) << dungeon << ' ' << points;
  }
}

TEST_F(DungeonPacketsTest, PropertiesOfTheMap) {
  client.CurrentFieldMap->DungeonClassId = 7;
  const auto say = [&](int32_t classId, float points) {
    PKS_ZC_FIELDMAP_IES packet;
    packet.ClassId = classId;
    PKS_ZC_FIELDMAP_IES_PROPERTY property;
    property.name = "BossPoint";
    property.value = points;
    packet.Properties.Add(property);
    Say(packet);
    return client.DungeonData->BossPoint();
  };
  Popup();
  EXPECT_EQ(say(5, 12.9f), 12);
  EXPECT_EQ(say(7, -3.7f), -3);
  EXPECT_EQ(client.CurrentFieldMap->GetIntOrDefault("BossPoint"), -3);
  EXPECT_EQ(Popup(), "None");
  EXPECT_EQ(say(8, 1), -3);
  EXPECT_EQ(Popup(), "");
  EXPECT_EQ(field.log.Take(), "E ClientPacketDispatcher: miss match map classId : 5 / 8\n");

  PKS_ZC_SEQUENCE_DUNGEON end;
  end.sequence = PKS_ZC_SEQUENCE_DUNGEON::Sequence::END_INFO;
  Say(end);
  EXPECT_EQ(say(7, 4), 4);
  EXPECT_EQ(Popup(), "EndInfo") << "the last blow is told after the end";
}

TEST_F(DungeonPacketsTest, RefusedEntriesAndFees) {
  std::string told;
  client.OnFailedMoveToDungeon.SubscribeForever([&](const auto& args) {
    told += std::string(EnumName(args.Error)) + (args.IsDungeonCondLock ? " dungeon" : "") + (args.IsQuestCondLock ? " quest, " : ", ");
  });
  PKS_ZC_FAILED_MOVE_TO_DUNGEON refusal;
  refusal.IsQuestCondLock = true;
  for (const int32_t error : {4, 9, 10, 0}) {
    refusal.Error = static_cast<PKS_ZC_FAILED_MOVE_TO_DUNGEON::EError>(error);
    Say(refusal);
  }
  EXPECT_EQ(told, "NOT_SATISFY_CONDITION quest, NOT_AVAIL_DAYOFWEEK quest, FAIL quest, FAIL quest, ");

  client.DungeonData->SetFeeList({{3, 2, 0}});
  PKS_ZC_RESET_DUNGEON_FEE reset;
  reset.dungeonType = 3;
  Say(reset);
  EXPECT_EQ(client.DungeonData->GetUsedFee(3), 2);
  reset.error = PKS_ZC_RESET_DUNGEON_FEE::ErrorCode::OK;
  Say(reset);
  EXPECT_EQ(client.DungeonData->GetUsedFee(3), 0);
}

TEST_F(DungeonPacketsTest, TheBattlegroundsBoardAndShop) {
  PKS_ZC_SANCTUM_WAR_SHOP_BUY bought;
  bought.shopClassId = 2;
  bought.timestamp = 9;
  Say(bought);  // no board yet
  PKS_ZC_SANCTUM_WAR_START_INFO start;
  start.PlayerList.Add({4, 1, "Ann"});
  Say(start);
  const auto board = client.CurrentFieldMap->SanctumWarScoreboard;
  ASSERT_TRUE(board);
  EXPECT_EQ(board->PlayerList.at(0)->Name, "Ann");
  ASSERT_EQ(board->ShopItemList.size(), 2u);
  bought.result = PKS_ZC_SANCTUM_WAR_SHOP_BUY::RESULT::FAILED_COOLDOWN;
  Say(bought);
  EXPECT_EQ(board->ShopItemList[1]->LastUsedTimestamp, 0);
  bought.result = PKS_ZC_SANCTUM_WAR_SHOP_BUY::RESULT::SUCCESS;
  Say(bought);
  EXPECT_EQ(board->ShopItemList[0]->LastUsedTimestamp, 0);
  EXPECT_EQ(board->ShopItemList[1]->LastUsedTimestamp, 9);
}

}  // namespace
}  // namespace ClientLib
