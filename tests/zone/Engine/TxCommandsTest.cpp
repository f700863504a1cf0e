#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "tests/support/LogLines.h"
#include "tests/zone/Fakes.h"
#include "zone/Contracts/IEquipFellow.h"
#include "zone/Contracts/IExpByHunt.h"
#include "zone/Contracts/IFellowInstance.h"
#include "zone/Contracts/IJobInstance.h"
#include "zone/Contracts/IJobInventory.h"
#include "zone/Contracts/IPersist.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/TxCommands.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::Transactions;

namespace {

struct ExpByHunt : Components::IExpByHunt {
  int64_t exp = 100;
  void AddExpByHunt(int64_t from, int64_t to, int32_t added) override {
    if (from == exp) exp = to;
    exp += added;
  }
};

struct Player : FakeObject {
  struct Persistence : IPersist, ExpByHunt {
  } persist;
  struct Jobs : IJobInventory, ExpByHunt {
  } jobs;
  struct Job : IJobInstance {
    int32_t level = 1;
    int32_t JobLevel() override { return level; }
    int32_t JobExp() override { return 100; }
  } job;
  struct Fellow : IEquipFellow, ExpByHunt {
    struct Instance : IFellowInstance {
      int32_t Exp() override { return 100; }
    } instance;
    int32_t handle = 0;
    int32_t EquipFellowHandle() override { return handle; }
    Ptr<IFellowInstance> EquipFellowInst() override { return &instance; }
  } fellow;
  int32_t money = 50;

  using FakeObject::FakeObject;
  int64_t Exp() override { return persist.exp; }
  Ptr<IPersist> Persist() override { return &persist; }
  Ptr<IJobInventory> JobInventory() override { return &jobs; }
  Ptr<IJobInstance> CurrentJob() override { return &job; }
  Ptr<IEquipFellow> FellowInventory() override { return &fellow; }
  int32_t GameMoney() override { return money; }
  void SetGameMoneyByZone(int32_t gameMoney) override { money = gameMoney; }
};

}  // namespace

TEST(TxCommands, OnlyTheLastCommandOfASingleOneCounts) {
  GameEngine engine;
  Player pc;
  pc.engine = &engine;
  auto tx = Modules::TransactionFactoryUtil::CreateTx(pc);
  tx->AddExpByHunt(10);
  tx->AddGameMoneyByHunt(5);
  EXPECT_TRUE(tx->Commit("Npc.OnDead", "Exp"));
  EXPECT_EQ(pc.persist.exp, 100);
  EXPECT_EQ(pc.money, 55);
}

TEST(TxCommands, SumsMustStayInRange) {
  LogLines log;
  Player pc;
  const auto add = [&](int32_t exp) {
    TxCommands_2 tx(pc);
    tx.AddExpByHunt(exp);
    return tx.Commit("Npc.OnDead", "Exp");
  };
  EXPECT_FALSE(add(INT32_MAX));
  EXPECT_FALSE(add(INT32_MAX - 100));
  EXPECT_FALSE(add(-101));
  EXPECT_EQ(log.Take().substr(0, 109),
            "W TxCommands_2: Npc.OnDead:Exp - pre checking is failed in 'ZoneServerLib.Transactions.TxCommandAddExpByHunt'");
  EXPECT_EQ(pc.persist.exp, 100);
  EXPECT_TRUE(add(INT32_MAX - 101));
  EXPECT_EQ(pc.persist.exp, INT32_MAX - 1);

  TxCommands_2 nothing(pc);
  EXPECT_FALSE(nothing.Commit("a", "b"));
  EXPECT_EQ(log.Take(), "W TxCommands_2: a:b - m_txCommand was null\n");
}

TEST(TxCommands, AFailureRollsBackAllThatWasApplied) {
  LogLines log;
  FakeMap map;
  Player pc(1, {EFOTag::PC}, &map);
  FakeObject fellow(7, {EFOTag::Fellow}, &map);
  pc.fellow.handle = 7;
  TxCommands tx(pc);
  tx.MustFail();
  tx.AddFellowExpByHunt(3);
  tx.AddExpByHunt(10);
  tx.AddGameMoneyByHunt(5);
  tx.AddGameMoneyByHunt(0);
  EXPECT_FALSE(tx.Commit("test", "must fail"));
  EXPECT_EQ(log.Take(), "E TxCommands: test:must fail\r\n ZoneServerLib.Transactions.TxCommandMustFail - must fail\n");
  EXPECT_EQ(pc.money, 50);
  EXPECT_EQ(pc.persist.exp, 100);
  EXPECT_EQ(pc.fellow.exp, 100);
}

TEST(TxCommands, FellowsMustBeThereAndJobsBelowTheirLastLevel) {
  LogLines log;
  IES::IESTableManager::ParseFromString(
      R"(<idspace id="Job"><category id="Job"><class ClassId="3" ClassName="Archer" JobMaxLevel="2"/></category></idspace>)");
  FakeMap map;
  Player pc(1, {EFOTag::PC}, &map);
  TxCommands_2 fellow(pc);
  fellow.AddFellowExpByHunt(5);
  EXPECT_FALSE(fellow.Commit("Npc.OnDead", "FellowExp"));
  FakeObject there(7, {EFOTag::Fellow}, &map);
  pc.fellow.handle = 7;
  EXPECT_TRUE(fellow.Commit("Npc.OnDead", "FellowExp"));
  EXPECT_EQ(pc.fellow.exp, 105);

  pc.job.IES(Ref<IES::IESObject>::New(IES::IESTableManager::GetClass("Job", 3)));
  TxCommands_2 job(pc);
  job.AddJobExpByHunt(5);
  EXPECT_TRUE(job.Commit("Npc.OnDead", "JobExp"));
  EXPECT_EQ(pc.jobs.exp, 105);
  pc.jobs.exp = 100;
  pc.job.level = 2;
  EXPECT_TRUE(job.Commit("Npc.OnDead", "JobExp"));
  EXPECT_EQ(pc.jobs.exp, 100);
  IES::IESTableManager::Drop("Job");
}
