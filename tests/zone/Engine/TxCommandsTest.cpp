#include <gtest/gtest.h>

#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Engine/TxCommands.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Persistency/FocPersist.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::Transactions;

namespace {

// A hunter with 100 experience and 50 money.
struct TxCommandsTest : testing::Test {
  Tests::Owner owner;
  FieldObject& player = owner.Player;
  LogLines log;

  TxCommandsTest() {
    player.Persist()->SyncExpByWeb(100);
    player.FamilyCash()->LoadGameMoney(50);
    log.Take();
  }
  int64_t Exp() { return player.Persist()->Exp(); }
};

}  // namespace

TEST_F(TxCommandsTest, OnlyTheLastCommandOfASingleOneCounts) {
  const auto tx = CreateTx(player);
  tx->AddExpByHunt(10);
  tx->AddGameMoneyByHunt(5);
  EXPECT_TRUE(tx->Commit("Npc.OnDead", "Exp"));
  EXPECT_EQ(Exp(), 100);
  EXPECT_EQ(player.GameMoney(), 55);
}

TEST_F(TxCommandsTest, SumsMustStayInRange) {
  const auto add = [&](int32_t exp) {
    TxCommands_2 tx(player);
    tx.AddExpByHunt(exp);
    return tx.Commit("Npc.OnDead", "Exp");
  };
  EXPECT_FALSE(add(INT32_MAX));
  EXPECT_FALSE(add(INT32_MAX - 100));
  EXPECT_FALSE(add(-101));
  EXPECT_EQ(log.Take().substr(0, 109),
            "W TxCommands_2: Npc.OnDead:Exp - pre checking is failed in 'ZoneServerLib.Transactions.TxCommandAddExpByHunt'");
  EXPECT_EQ(Exp(), 100);
  EXPECT_TRUE(add(INT32_MAX - 101));
  EXPECT_GT(Exp(), 100);
  log.Take();

  TxCommands_2 nothing(player);
  EXPECT_FALSE(nothing.Commit("a", "b"));
  EXPECT_EQ(log.Take(), "W TxCommands_2: a:b - m_txCommand was null\n");
}

TEST_F(TxCommandsTest, FellowsMustBeThereAndAFailureRollsBackAllThatWasApplied) {
  TxCommands_2 alone(player);
  alone.AddFellowExpByHunt(5);
  EXPECT_FALSE(alone.Commit("Npc.OnDead", "FellowExp"));

  owner.Data.Add(
      R"(<idspace id="Fellow"><class ClassId="1" ClassName="Squire" Grade="2" SpawnName="Wolf" ConsumeStamina="60"/></idspace>)");
  const WebGameService::Contracts::FellowData squire{.ClassId = 1, .Rank = 1, .Stamina = 50};
  owner.Service.With("me", [&](LocalServices::Account& account) { account.Family.FamilyFellows.Add(squire); });
  auto& fellows = *player.FellowInventory();
  fellows.Load(0, {squire});
  fellows.SummonFellow(1);
  owner.Settle();
  ASSERT_TRUE(fellows.EquipFellowInst());
  const int32_t before = fellows.EquipFellowInst()->Exp();
  EXPECT_TRUE(alone.Commit("Npc.OnDead", "FellowExp"));
  EXPECT_EQ(fellows.EquipFellowInst()->Exp(), before + 5);
  log.Take();

  TxCommands tx(player);
  tx.MustFail();
  tx.AddExpByHunt(10);
  tx.AddFellowExpByHunt(7);
  tx.AddGameMoneyByHunt(5);
  tx.AddGameMoneyByHunt(0);
  EXPECT_FALSE(tx.Commit("test", "must fail"));
  EXPECT_EQ(log.Take(), "E TxCommands: test:must fail\r\n ZoneServerLib.Transactions.TxCommandMustFail - must fail\n");
  EXPECT_EQ(player.GameMoney(), 50);
  EXPECT_EQ(Exp(), 100);
  EXPECT_EQ(fellows.EquipFellowInst()->Exp(), before + 5);
}

TEST_F(TxCommandsTest, JobsGrowUpToTheirLastLevel) {
  WebGameService::Contracts::Models::Persistency::DbJobObject record;
  record.ClassId = IES::IESTableManager::GetClass("Job", "Recruit")->ClassId();
  player.JobInventory()->Load({record}, 0);
  JobInstance& job = *player.CurrentJob();
  TxCommands_2 tx(player);
  tx.AddJobExpByHunt(5);
  EXPECT_TRUE(tx.Commit("Npc.OnDead", "JobExp"));
  EXPECT_EQ(job.JobExp(), 5);
  job.AddJobExp(&player, job.JobMaxExp - 5);
  EXPECT_TRUE(tx.Commit("Npc.OnDead", "JobExp"));
  EXPECT_EQ(job.JobExp(), job.JobMaxExp);
}
