// Dungeons and achievements, in the eyes of the client, the zone and the service.
#include <gtest/gtest.h>

#include <sstream>

#include "base/Format.h"
#include "client/Account/AchievementData.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/SkillManager.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Evening.h"
#include "tests/support/LogLines.h"
#include "tests/support/Play.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"

namespace {

using LocalServices::Account;

constexpr int32_t kOre = 40, kAdventures = 2;

struct DungeonStepsTest : testing::Test {
  LogLines log;
  Tests::Play play;

  ZoneServerLib::FieldObject& HeroInZone() {
    auto& engine = static_cast<ZoneServerLib::GameEngine&>(*play->Client.LocalServer->GetEngine());
    for (const auto& [code, map] : engine.FieldMapManager().Maps())
      for (const auto player : map->GetFieldPlayer()) return *map->FindFieldObject(player->Handle());
    throw Error("The zone has no hero.");
  }
  // Money, ores and potions, as each of them has them.
  std::string Goods() {
    const auto& client = play->Client;
    auto& hero = HeroInZone();
    auto& items = *hero.ItemInventoryComponent();
    const std::string stored = play.Service->With("me", [](Account& account) {
      int32_t ores = 0, potions = 0;
      for (const auto& item : account.Player().Items) (item.ClassId == kOre ? ores : potions) += item.StackCount();
      return std::string(Format("{0} {1} {2}", account.Family.CurrentGameMoney, ores, potions));
    });
    const std::string shown = Format("{0} {1} {2}", client.FamilyData->GameMoney, client.ItemInventory->GetStackCountByClassName("Ore"),
                                     client.ItemInventory->GetStackCountByClassName("Potion"))
                                  .c_str();
    EXPECT_EQ(shown, stored);
    EXPECT_EQ(shown, Format("{0} {1} {2}", hero.GameMoney(), items.GetItemStackCount("Ore"), items.GetItemStackCount("Potion")));
    return shown;
  }
  // But for those of the chat, for which there is no service, and of connections that end.
  std::string Errors() {
    std::string errors;
    std::istringstream lines(log.Take());
    for (std::string line; std::getline(lines, line);)
      if (line.starts_with("F ") ||
          (line.starts_with("E ") && !line.starts_with("E ChatClient") && !line.starts_with("E Client: Disconnect")))
        errors += line + '\n';
    return errors;
  }
};

TEST_F(DungeonStepsTest, AClearedDungeonPaysOnceAndTheHeroIsBackInTheField) {
  play.Enter();
  const int32_t field = play->Client.ZoneId();
  Terminal::ClearDungeon(*play);
  EXPECT_EQ(play->Client.ZoneId(), field);
  EXPECT_EQ(Goods(), "100 3 2");
  EXPECT_EQ(play->Client.FamilyData->DungeonFeeInven->GetDungeonFee(kAdventures)->CurFee(), 2);
  Terminal::LeaveAndComeBack(*play);
  EXPECT_EQ(Goods(), "100 3 2");
  Terminal::ClearDungeon(*play);
  EXPECT_EQ(Goods(), "200 6 2") << "the potions are for the first clear";
  EXPECT_TRUE(play->Fight(play->FindMonster()));
  EXPECT_EQ(Errors(), "");
}

TEST_F(DungeonStepsTest, ALostDungeonPaysNothingAndTheHeroGoesOn) {
  play.Enter();
  for (const bool dies : {false, true}) {
    Terminal::EnterDungeon(*play, "WolfDen");
    if (dies) {
      HeroInZone().HP(1);
      play->WalkTo(play->FindMonster(), *play->Client.SkillManager->FindSkillByClassName("Hit"));
      play->WaitUntil(
          "death", [&] { return !play->Client.Player->IsAlive(); }, 60);
      EXPECT_FALSE(Terminal::FightThroughDungeon(*play));
    }
    Terminal::LeaveDungeon(*play);
    EXPECT_EQ(Goods(), "0 0 0");
    EXPECT_EQ(play->Client.FamilyData->DungeonFeeInven->GetDungeonFee(kAdventures)->CurFee(), 3);
    EXPECT_TRUE(play->Client.Player->IsAlive());
  }
  Terminal::ClearDungeon(*play);
  EXPECT_EQ(Errors(), "");
}

TEST_F(DungeonStepsTest, AnAchievementsStepIsRewardedOnceAndRemembered) {
  // Value, level and bonus of the hunter.
  const auto hunter = [&] {
    const auto& beasts = *play->Client.AchievementDataCollection[1];
    return Format("{0} {1} {2}", beasts.Value, beasts.Level, play->Client.FamilyData->BonusTp);
  };
  play.Enter();
  EXPECT_EQ(hunter(), "0 1 0");
  Terminal::CollectAchievement(*play);
  EXPECT_EQ(hunter(), "1 2 5");
  Terminal::CollectAchievement(*play);
  EXPECT_EQ(hunter(), "2 2 5") << "the next step is far";
  play->LeaveField();
  play->Logout();
  play.Enter();
  EXPECT_EQ(hunter(), "2 2 5");
  EXPECT_EQ(Errors(), "");
}

}  // namespace
