/*
 * Plays a small sanctum war on a dungeon map: a sanctum that teams take over by standing near it,
 * and a camp that breeds guards. The fixture adds the rows, marks the map as a war zone and puts
 * both players in one faction. The tests move or kill characters, let the scripts update once a
 * second, and read the outcome from factions, from the properties of map, players and camp, and
 * from counts of objects.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "tests/support/Fight.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Contracts/Scripting/INpcScript.h"

using namespace ZoneServerLib;

namespace {

struct SanctumWarTest : testing::Test {
  Tests::Fight stage;
  FieldObject &player = stage.Player, &mate = stage.AddPlayer({12, 0}).Player();

  SanctumWarTest() {
    stage.Data.Add(R"(<idspace id="Npc" partial="true"><category name="Monster">
      <class ClassId="901" ClassName="sanctum" Extend="Wolf" Script="SanctumWarUnit" Faction="NeutralSanctum" SanctumUnitName="OuterUnit_A"
        SanctumGroup="Outer" UpdateInterval="1"/>
      <class ClassId="902" ClassName="guard" Extend="Wolf" Script="SanctumWarCommon" SanctumWarResourcePoint="7"/></category></idspace>)");
    stage.Data.Add(R"(<idspace id="StaticNpc" partial="true"><category name="War">
      <class ClassId="904" ClassName="camp" Script="SanctumWar_MongenManager" Faction="Neutral" MonsterNames="{guard}" MonsterType="Common"
        GenMaxCount="2" UpdateInterval="1"/></category></idspace>)");
    stage.Map->FieldMapType = GameCommon::FieldMapType::Dungeon;
    stage.Map->Set("SanctumWarZone", 1);
    player.Faction("GoddessSanctum");
    mate.Faction("GoddessSanctum");
  }
  int32_t Count(std::string_view name) {
    return stage.Map->GetFieldObjectsCount([&](FieldObject& fo) { return fo.ClassName() == name; });
  }
};

TEST_F(SanctumWarTest, ASanctumBelongsToWhoStandsThereAlone) {
  FieldObject& sanctum = stage.Add("Npc", "sanctum", {0, 1});
  stage.Add("StaticNpc", "SanctumWar_ControlUnit_Trigger_Outer", {0, 2});
  FieldMap& map = *stage.Map;
  // Puts the owner, both scores, the sequence count and the first team to win into one string, so
  // that one comparison covers them all.
  const auto state = [&] {
    return Format("{0} {1} {2} {3} {4}", sanctum.Faction(), map.GetIntOrDefault("GoddessTeamScore"), map.GetIntOrDefault("DemonTeamScore"),
                  map.GetIntOrDefault("GenSequenceCount"), map.GetStringOrDefault("FirstAcquireTeam"));
  };
  // While players of two teams are near, neither wins the sanctum.
  mate.Faction("DemonSanctum");
  mate.SetPosition({1, 0});
  sanctum.HP(12);
  stage.Client.Received.clear();
  // With an UpdateInterval of 1, this is long enough for one update but too short for two.
  stage.Run(1.5);
  EXPECT_GE(sanctum.HP(), 12);
  EXPECT_FALSE(stage.Client.Take<Packet::Message::PKS_ZC_NPC_NOTICE>().empty());

  // With the mate out of reach the player stands there alone, so the sanctum must change hands and
  // be back at full HP.
  mate.SetPosition({15, 0});
  sanctum.HP(12);
  stage.Run(2.5);
  EXPECT_EQ(state(), "GoddessStructureSanctum 100 0 1 GoddessSanctum");
  EXPECT_EQ(sanctum.HP(), sanctum.MaxHP());
  // The key is not the SanctumUnitName as it stands: OuterUnit_A is kept as SanctumUnit_OuterA.
  EXPECT_EQ(map.GetInt("SanctumUnit_OuterA"), player.FactionId());
  EXPECT_EQ(Count("SanctumWar_ControlUnit_Trigger_Outer"), 0);
  EXPECT_EQ(Count("SanctumWar_ControlUnit_Trigger_Outer_Goddess"), 1);

  // Now the other team is alone. The scores swap, while the sequence count and the first team stay
  // as they were.
  player.SetPosition({15, 0});
  mate.SetPosition({0, 0});
  sanctum.HP(5);
  stage.Run(2.5);
  EXPECT_EQ(state(), "DemonStructureSanctum 0 100 1 GoddessSanctum");
}

TEST_F(SanctumWarTest, MonstersPayTheTeamAndLeaveTheirPlace) {
  stage.Map->Set("SanctumWarSequence", 1);
  stage.Map->Set("DungeonLevel", 1);
  FieldObject& camp = stage.Add("StaticNpc", "camp", {5, 5});
  stage.Run(12);
  EXPECT_EQ(Count("guard"), 2);
  const auto kill = [&](Ptr<FieldObject> killer) {
    const auto guard = stage.Map->GetFieldObject([](FieldObject& fo) { return fo.ClassName() == "guard"; });
    // Calls the script directly, without dealing damage. The cast to a reference throws if the
    // guard's script has another type.
    EXPECT_EQ(dynamic_cast<Scripting::INpcScript&>(*guard->ScriptClass()).OnDead(killer), 2);
  };
  kill(&player);
  EXPECT_EQ(player.GetInt("SanctumWarResourcePoint"), 7);
  // The killer gets the full 7 points, and the mate of the same faction gets 3.
  EXPECT_EQ(mate.GetInt("SanctumWarResourcePoint"), 3);
  EXPECT_EQ(camp.GetInt("CurGenCount"), 1);
  // A death by a monster pays no player, yet it still has to free a place in the camp.
  kill(&stage.Wolf);
  EXPECT_EQ(player.GetInt("SanctumWarResourcePoint"), 7);
  EXPECT_EQ(camp.GetInt("CurGenCount"), 0);
}

}  // namespace
