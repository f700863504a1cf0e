/*
 * Checks how a player's experience, buffs, cooldowns, death and place get to the service. The fake
 * service notes requests as text and leaves the answers to the experience and HP saves open until
 * a test settles them, so tests can gain more during a save or let it fail. The fixture starts
 * from 90 stored experience with no gain outstanding; a gain stays unsaved until the service
 * confirms it.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "rules/PureFormula/IESCache.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Logging.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "tests/zone/FakeService.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Objects/FieldObjectTravel.h"
#include "zone/Persistency/FocPersist.h"

using namespace ZoneServerLib;

namespace {

struct Service : FakeService {
  using ExpAnswer = Web::QueryUpdateCharacterExp::Response;
  using HpMpAnswer = Web::QueryUpdateCharacterHpMp::Response;
  Promise<ExpAnswer> Exp;
  Promise<HpMpAnswer> HpMp;

  Service() {
    On([this](const Web::QueryUpdateCharacterExp& asked) {
      // A request carries the totals after the gain, so the old ones are found by subtraction: 140
      // with 50 added reads as 90+50.
      Calls += Format("exp {0}+{1} level {2}+{3} ", asked.Exp - asked.AddExp, asked.AddExp, asked.Level - asked.AddLevel, asked.AddLevel);
      // A new pending promise for each request, kept here so that the test can settle the latest
      // one.
      return Exp = {};
    });
    On([this](const Web::QueryUpdateCharacterHpMp& asked) {
      Calls += Format("hp {0} mp {1} ", asked.Hp, asked.Mp);
      return HpMp = {};
    });
    On([this](const Web::PlayerDeadLogging& log) { Calls += Format("dead by {0} at {1} ", log.Killer, log.X); });
  }
  void AnswerExp(int64_t added, int64_t current) const {
    ExpAnswer answer;
    answer.Success = true;
    answer.AddedExp = added;
    answer.CurExp = current;
    Exp.Resolve(answer);
  }
};

struct FocPersistTest : testing::Test {
  Service service;
  Tests::Fight fight;
  FieldObject& player = fight.Player;
  FocPersist& persist = *player.Persist();
  LogLines log;

  FocPersistTest() {
    fight.Client.Zone->PersistencyClient(&service);
    persist.SyncExpByWeb(90);
    persist.SaveCharacterExp();
    service.Take();
  }
};

}  // namespace

TEST_F(FocPersistTest, WhatIsGainedDuringASaveIsSavedAfterIt) {
  persist.AddExpByHunt(90, 140, 50);
  fight.Run(31, 1);
  EXPECT_TRUE(service.Take().starts_with("exp 90+50 level 1+1 hp "));
  persist.AddExpByHunt(140, 160, 20);
  fight.Run(31, 1);
  EXPECT_EQ(service.Take(), "") << "one at a time";

  // Waits for the save under way, then saves the 20 gained since, from 140 on. Its promise stays
  // open until that second round has been answered too.
  const auto saved = persist.SaveData();
  service.HpMp.Resolve({});
  service.AnswerExp(50, 140);
  EXPECT_EQ(player.Get("Exp"), 160);
  EXPECT_NE(service.Take().find("exp 140+20 level 2+0 "), std::string::npos);
  EXPECT_TRUE(saved.IsPending());
  service.AnswerExp(20, 160);
  service.HpMp.Resolve({});
  EXPECT_TRUE(saved.IsResolved());
  EXPECT_EQ(persist.OrgExp, 160);
  EXPECT_EQ(persist.AddedExp(), 0);
}

TEST_F(FocPersistTest, FailedSavesAreTriedAgain) {
  persist.AddExpByHunt(90, 95, 5);
  for (const bool isAnswered : {false, true}) {
    const auto saved = persist.SaveCharacterExp();
    EXPECT_EQ(service.Take(), "exp 90+5 level 1+0 ");
    // A rejection and an answer without Success are treated alike: the save ends, the 5 stay
    // unsaved, and the next try asks with the same numbers.
    isAnswered ? service.Exp.Resolve({}) : service.Exp.Reject(Error("no service"));
    EXPECT_TRUE(saved.IsResolved());
    EXPECT_EQ(persist.Exp(), 95);
  }
  persist.SaveCharacterExp();
  service.AnswerExp(5, 95);
  persist.SaveCharacterExp();
  EXPECT_EQ(service.Take(), "exp 90+5 level 1+0 ");
}

TEST_F(FocPersistTest, TheHighestLevelEndsAllGains) {
  const int32_t max = PureFormula::IESCache::Player().MaxExp;
  ASSERT_GT(max, 100);
  // Adding max to 90 stops at max, so just max - 90 counts as gained. Once that is confirmed, a
  // further 5 adds nothing and there is nothing to save.
  persist.AddExpByZone(max, true);
  EXPECT_EQ(player.Get("Exp"), max);
  EXPECT_EQ(persist.AddedExp(), max - 90);
  persist.SyncExpByWeb(max, max - 90);
  persist.AddExpByZone(5, true);
  EXPECT_EQ(persist.AddedExp(), 0);
  persist.SaveCharacterExp();
  EXPECT_EQ(service.Take(), "");
}

TEST_F(FocPersistTest, InTheClientKillsCountForTheLimits) {
  fight.Engine.IsLocal(true);
  persist.AddExpByHunt(90, 95, 5);
  persist.AddExpByHunt(90, 94, 4);  // from a total that is out of date
  EXPECT_EQ(persist.Exp(), 95);
  EXPECT_EQ(log.Take(), "W FocPersist: Invalid FromExp\n");
  // The outdated gain is refused for the total yet counted here: 5 + 4 = 9.
  EXPECT_EQ(player.LocalRewards()->Exp(), 9);
}

TEST_F(FocPersistTest, ADeathIsReportedOnce) {
  player.Position({3, 0});
  player.Battle()->Killer(&fight.Wolf);
  player.HP(0.5);
  player.Set("HP", 0);
  player.Set("HP", -3);
  EXPECT_EQ(service.Take(), "dead by Npc at 3 ");
}

TEST(Saves, WhatHasEndedIsOverAtTheNextLogin) {
  Tests::Owner owner;
  owner.Service.With("me", [](LocalServices::Account& account) {
    auto& stored = account.Player();
    // These are in the stored account but not on the player, so the save has to overwrite them
    // with empty lists instead of keeping them.
    stored.BuffList = {{.ClassId = 1, .Level = 1, .Duration = 60}};
    stored.Skills = Ref<DbSkillInventory>::New();
    stored.Skills->SkillList.Add({5, 60});
    stored.GroupItemCooldowns.Add({1, 60});
  });
  const Promise<> saved = FieldObjectTravel::SaveAll(owner.Player);
  while (saved.IsPending()) owner.Persistency.Update();
  owner.Service.With("me", [](LocalServices::Account& account) {
    const auto& stored = account.Player();
    EXPECT_TRUE(stored.BuffList.empty());
    EXPECT_TRUE(stored.Skills->SkillList.empty());
    EXPECT_TRUE(stored.GroupItemCooldowns.empty());
  });
}

TEST_F(FocPersistTest, PlacesAreSavedWhenTheyChange) {
  fight.Client.Zone->LocationCached = false;
  player.Position({5, 0});
  persist.SaveCharacterPosition();
  // Moved by 0.0005, which counts as the same place, so one request covers both saves.
  player.Position({5.0005, 0});
  persist.SaveCharacterPosition();
  EXPECT_EQ(service.Take(), "place 1001 ");
  // A cached destination takes precedence over where the player stands.
  fight.Client.Zone->CacheDest(77, {1, 2}, {1, 0});
  persist.SaveCharacterPosition();
  EXPECT_EQ(service.Take(), "place 77 ");
}
