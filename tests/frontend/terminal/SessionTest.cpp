// Whole sessions against the stand-in of the web game service.
#include <gtest/gtest.h>
#include <malloc.h>

#include <optional>

#include "client/Account/Character.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "frontend/terminal/Session.h"
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Dice.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocDialogManager.h"

namespace {

using Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE;
using WebGameService::Contracts::FamilyLoadToZone;

struct SessionTest : testing::Test {
  LogLines log;
  Tests::Play play;

  ClientLib::FieldObject& Player() { return *play->Client.Player; }
};

TEST_F(SessionTest, FromTheLoginToAWonFightAndTheNextLogin) {
  play.Enter();
  EXPECT_EQ(Player().HP(), 140);
  EXPECT_EQ(Player().MP(), 100);

  const int32_t wolf = play->FindMonster();
  std::vector<PKS_ZC_FIELDOBJECT_DAMAGE> blows;
  const auto listening = play->Client.OnPacketReceived.Subscribe([&](const auto& args) {
    const auto* blow = dynamic_cast<const PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
    if (blow && blow->mainTargetHandle == wolf) blows.push_back(*blow);
  });
  auto& hit = *play->Client.SkillManager->FindSkillByClassName("Hit");
  play->WalkTo(wolf, hit);
  std::optional<Tests::Dice> dice(0.5);  // now and then a blow is an accurate one
  ASSERT_TRUE(play->UseSkill(hit, wolf));
  play->WaitUntil("blow", [&] { return !blows.empty(); });
  EXPECT_EQ(blows[0].damage, 10) << "strength 10 and training against a defence of 5";
  EXPECT_EQ(blows[0].hitType, static_cast<int32_t>(GameCommon::HitType::MELEE));
  play->Run(0.1);
  EXPECT_EQ(play->Client.GetFieldObject(wolf)->HP(), 90);
  dice.reset();

  ASSERT_TRUE(play->Fight(wolf));
  float hp = 0;
  play->LeaveField([&] { hp = Player().HP(); });  // a last bite may be on its way
  EXPECT_LT(hp, 140);
  const auto gains = play->Stored();
  EXPECT_EQ(gains.Exp, 20);
  EXPECT_EQ(gains.JobExp, 20);
  play->Logout();
  EXPECT_FALSE(play->Client.IsAuthorized());

  play.Story.clear();
  play.Enter();
  EXPECT_EQ(play.Story.substr(0, play.Story.find('\n')), "Hero of the family Rovers is ready: level 1, 20 experience.");
  EXPECT_NEAR(Player().HP(), hp, 1) << "it heals slowly";
  EXPECT_EQ(play->Client.Character->Jobs().size(), 1u);
  play->LeaveField();
  const auto again = play->Stored();
  EXPECT_EQ(again.Exp, gains.Exp);
  EXPECT_EQ(again.Money, gains.Money);
  EXPECT_EQ(log.TakeErrors(), "");
}

TEST_F(SessionTest, AWolfBitesReadersButForgetsWhoWatchesAFilm) {
  constexpr int32_t kShieldbearer = 10101;
  play->EnterField(play->Login(play.Service->Url(), "operator", "Rovers", "Hero"));
  auto& client = play->Client;
  ReqFellowSummon(client, kShieldbearer);
  play->Run(1);
  ReqZoneChat(client, 0, "@@createmonster OldWhitepaw 1 2");
  const int32_t wolf = play->FindMonster("OldWhitepaw");
  int32_t bites = 0;
  const auto listening = client.OnPacketReceived.Subscribe([&](const auto& args) {
    const auto* blow = dynamic_cast<const PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
    if (blow && blow->attackerHandle == wolf) ++bites;
  });
  const auto isBitten = [&, before = 0]() mutable { return bites > std::exchange(before, bites); };
  play->WaitUntil("fight", isBitten);

  ClickOnTarget(client, play->Nearest([](const ClientLib::FieldObject& fo) { return fo.Name == "Villager"; }));
  play->WaitUntil("words", [&] { return client.TaskManager->Any(); });
  const auto words = client.TaskManager->First();
  words->Process();
  play->Run(1);  // a bite may have been on its way
  bites = 0;
  play->WaitUntil(
      "next bite", [&] { return bites > 0; }, 20);
  EXPECT_EQ(client.TaskManager->First(), words) << "He still reads";
  for (int i = 0; i < 5 && client.TaskManager->Any(); ++i, play->Run(1)) {  // he hears the rest, too
    const auto said = client.TaskManager->First();
    said->Process();
    client.TaskManager->ExitDialog(said->handle, said->name);
  }

  client.LocalServer()->GetEngine()->ClientMng().Clients().front()->Player()->DialogManager()->AddDialogMovie("bell");
  play->WaitUntil("film", [&] { return client.TaskManager->Any() && client.TaskManager->First()->type == ClientLib::TaskType::Movie; });
  play->Run(2);
  bites = 0;
  play->Run(15);
  EXPECT_EQ(bites, 0);
}

TEST_F(SessionTest, AMonsterOutOfSightIsNoVictory) {
  play.Enter();
  constexpr int32_t kGone = 999'999;
  EXPECT_TRUE(play->Fight(kGone));
  EXPECT_EQ(Player().GetIntOrDefault("Exp"), 20);
}

TEST_F(SessionTest, TheServiceDiesInTheMiddleOfAFight) {
  constexpr double kUntilSaved = 35;  // progress is stored twice a minute
  play.Enter();
  ASSERT_TRUE(play->Fight(play->FindMonster()));
  play->Run(kUntilSaved);
  EXPECT_EQ(play->Stored().Exp, 20);

  if (!Player().IsAlive()) play->Resurrect();  // another wolf has come
  const int32_t wolf = play->FindMonster();
  const int32_t port = play.Service->Port();
  play.Service.reset();
  try {
    play->Fight(wolf);
    play->WaitUntil(
        "end", [] { return false; }, kUntilSaved);
    FAIL();
  } catch (const Terminal::Disconnected& error) {
    EXPECT_STREQ(error.what(), "The zone has ended the connection: ZoneServer PersistencyClient Close");
  }
  play->Restart();

  play.StartService(port);
  play.Enter();
  play->LeaveField();
  EXPECT_EQ(play->Stored().Exp, 20);
}

TEST_F(SessionTest, WhoCantBeLoadedIsToldAndComesAgain) {
  play.Enter();
  play->LeaveField();
  const int32_t port = play.Service->Port();
  play.Service->On<FamilyLoadToZone>([](auto&, const FamilyLoadToZone&) { return FamilyLoadToZone::Response(); });
  EXPECT_THROW(play->EnterField("Hero"), Terminal::Disconnected);
  play->Restart();
  play.Service.reset();
  play.StartService(port);
  play.Enter();
  EXPECT_TRUE(Player().IsAlive());
}

TEST_F(SessionTest, TheWorldMayEndOnTheWayToAFight) {
  play.Enter();
  const int32_t wolf = play->FindMonster();
  Packet::Message::PKS_ZC_LEAVE_WORLD end;
  end.result = decltype(end.result)::BARRACK_MOVE;
  play->Client.ReceiveVirtualPacket(end);
  EXPECT_FALSE(play->Fight(wolf));
}

TEST_F(SessionTest, DeathIsNotTheEnd) {
  play.Enter();
  const int32_t wolf = play->FindMonster();
  play->WalkTo(wolf, *play->Client.SkillManager->FindSkillByClassName("Hit"));
  std::optional<Tests::Dice> dice(0.5);  // none of its bites misses
  play->WaitUntil(
      "death", [this] { return !Player().IsAlive(); }, 120);
  dice.reset();
  EXPECT_FALSE(play->Fight(wolf));
  play->Resurrect();
  EXPECT_EQ(Player().HP(), Player().MaxHP());
  play->Run(2);
  EXPECT_LT(Player().Position().magnitude(), 3) << "where the map begins";
  EXPECT_TRUE(play->Fight(play->FindMonster()));
  EXPECT_EQ(log.TakeErrors(), "");
}

// The hero fights the nearest monster, and dies now and then.
TEST_F(SessionTest, TenMinutesAmongManyMonsters) {
  Tests::Play::Populate(200, true);
  play.Enter();
  const double begin = play->Client.Clock->Now();
  size_t memory = 0;
  while (play->Client.Clock->Now() < begin + 600) {
    if (!play->Fight(play->FindMonster())) play->Resurrect();
    if (!memory && play->Client.Clock->Now() > begin + 120) memory = mallinfo2().uordblks;
  }
  EXPECT_EQ(log.TakeErrors(), "");
  EXPECT_LE(mallinfo2().uordblks, memory * 1.05);
}

}  // namespace
