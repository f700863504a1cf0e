/*
 * Checks the helper functions that scripts call to make NPCs, to count kills for a field boss and
 * to keep the points of a sanctum war. The helpers leave their results as named properties on the
 * map or the object, so the tests read those names back. Failures show in the log, in a null
 * result or in an exception, depending on the helper.
 */
#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/ServiceCommon/Channel.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/FieldMapExtensions.h"
#include "zone/Scripting/SanctumWarExtensions.h"
#include "zone/Scripting/ScriptUtil.h"

using namespace ZoneServerLib;
using namespace ScriptLib::Util;

namespace {

// The order of the members matters: map refers into stage, so stage must be built first.
struct ScriptUtilTest : testing::Test {
  Tests::Stage stage;
  FieldMap& map = *stage.Map;
  LogLines log;
};

// A channel whose script counts.
struct Battleground : FieldMap {
  using FieldMap::FieldMap;
  // Holds whatever zone row the map is built from.
  bool IsInstanceZone() override { return true; }
};

}  // namespace

TEST_F(ScriptUtilTest, NpcsKnowTheirPlaceAndTheirSummoner) {
  FieldObject& master = stage.Add("Npc", "Wolf", {1, 0});
  // The position has two coordinates, and the second one comes back as GenPos3dZ. An angle of 90
  // looks along (0, -1).
  const auto npc = CreateNPC(master, map, "test_boar", {3, 4}, 90, 5);
  ASSERT_TRUE(npc);
  EXPECT_EQ(npc->Level(), 5);
  EXPECT_NEAR(npc->LookDirection().DistanceTo({0, -1}), 0, 1e-9);
  EXPECT_EQ(npc->Get("GenPos3dZ"), 4);
  EXPECT_EQ(npc->Get("GenAngle"), 90);
  EXPECT_NE(npc->GetInt("GenPosPolyId"), 0);
  EXPECT_EQ(npc->GetInt("HandleOfSummoner"), master.Handle());
  EXPECT_EQ(npc->GetInt("OwnerHandle"), master.Handle());
  // The new NPC isn't on the map yet; it joins in the next frame.
  EXPECT_FALSE(npc->CurrentMap());
  stage.Frame();
  EXPECT_EQ(npc->CurrentMap(), &map);

  // A property in the list wins over the handle that would come from the master.
  const auto other = CreateNPC(master, map, "test_boar", {3, 4}, 0, 5, {{Sym("HandleOfSummoner"), 77}});
  EXPECT_EQ(other->GetInt("HandleOfSummoner"), 77);
  EXPECT_FALSE(other->ContainsKey("OwnerFaction"));
  // The level is an argument already, so naming it again in the list is refused.
  EXPECT_THROW(CreateNPC(map, "test_boar", {3, 4}, 0, 5, {{Sym("Level"), 1}}), ArgumentError);
  // Drops the earlier lines, so that the exact comparison below sees the one error.
  log.Take();
  EXPECT_FALSE(CreateNPC(map, "nobody", {3, 4}, 0, 5));
  EXPECT_EQ(log.Take(), "E ZonServerLib: Not Found Npc when CreateNPC() nobody\n");
  EXPECT_FALSE(CreateNPC(map, "test_boar", {300, 4}, 0, 5));
  EXPECT_NE(log.Take().find("W ZonServerLib: Invalid position when CreateNPC()\n"), std::string::npos);
}

TEST_F(ScriptUtilTest, MinionsOfMinionsBelongToTheFirstMaster) {
  FieldObject& master = stage.Add("Npc", "Wolf");
  // The frame has to run before the new minion can be found as the last of the map's objects.
  const auto summon = [&](FieldObject& by) -> FieldObject& {
    CreateMinionNPC(by, "test_slime", {2, 2}, 0, 1);
    stage.Frame();
    return *map.Objects().back();
  };
  // The inner call makes the master's minion, and the outer one makes that minion's own. The owner
  // is still the master, not the minion in between.
  FieldObject& grandchild = summon(summon(master));
  EXPECT_TRUE(grandchild.HasTag("Minion"));
  EXPECT_EQ(grandchild.GetInt("OwnerHandle"), master.Handle());
  EXPECT_EQ(grandchild.GetString("OwnerFaction"), "Monster");
}

TEST_F(ScriptUtilTest, AClosingMapTakesNothingInButTheObjectIsWhole) {
  map.Status = ServiceCommon::ChannelStatus::Close_NoClient;
  const auto npc = CreateStaticNPC(map, "test_villager", {1, 1}, 0);
  ASSERT_TRUE(npc);
  EXPECT_EQ(npc->ClassName(), "test_villager");
  EXPECT_NE(log.Take().find("E AddFieldObject: zoneId:1001"), std::string::npos);
  // An unknown class throws here, where CreateNPC gives null and logs an error.
  EXPECT_THROW(CreateStaticNPC(map, "nobody", {1, 1}, 0), InvalidOperationError);
}

TEST_F(ScriptUtilTest, SpecialMonstersLeadToTheFieldBoss) {
  using namespace FieldMapExtensions;
  stage.Data.Add(
      R"(<idspace id="FieldBossSPK"><class ClassId="1" ClassName="test_field" SPKType="{MonsterKill}" CountTarget_Npc="{test_boar}"/></idspace>)");
  stage.Data.Add(R"(<idspace id="NoticeMsg"><class ClassId="9" ClassName="FieldBoss_Phase2"/></idspace>)");
  Tests::FakeClient& client = stage.AddPlayer();
  FieldBossData& boss = *map.FieldBossInfo();
  boss.FieldBossEnable = true;
  boss.SPKMaxCountPhase = {3, 5};
  boss.MaxPhase = 3;
  ResetSPKPhase(map);
  FieldObject &boar = stage.Add("Npc", "test_boar"), &slime = stage.Add("Npc", "test_slime"),
              &herb = stage.Add("CollectingResource", "test_herb");
  // Even a listed monster is refused until SPKCountCheckReady is set.
  EXPECT_FALSE(SetSPKCount(map, boar)) << "not open yet";
  boss.SPKCountCheckReady = true;
  // True doesn't mean counted: the slime is accepted although it isn't in CountTarget_Npc, and the
  // count stays 0. The herb, which is no NPC, is refused.
  EXPECT_TRUE(SetSPKCount(map, slime));
  EXPECT_FALSE(SetSPKCount(map, herb));
  EXPECT_EQ(boss.SPKCount, 0);
  EXPECT_TRUE(SetSPKCount(map, boar));
  NextSPKPhase(map);
  EXPECT_EQ(boss.SPKPhase, 1);
  map.CheatData()->MulSPKCount = 250;
  SetSPKCount(map, boar);
  NextSPKPhase(map);
  // After the second step the phase is 2, its limit is the second entry of SPKMaxCountPhase, 5,
  // and the count begins again at 0.
  EXPECT_EQ(map.GetInt("SPKPhase"), 2);
  EXPECT_EQ(map.GetInt("SPKMaxCount"), 5);
  EXPECT_EQ(map.GetInt("SPKCount"), 0);
  EXPECT_EQ(client.Take<Packet::Message::PKS_ZC_NPC_NOTICE>().size(), 1u);
  stage.Engine.IsLocal(true);
  // The same boar was taken before; on a local engine it is refused.
  EXPECT_FALSE(SetSPKCount(map, boar));
}

TEST_F(ScriptUtilTest, TheDeadOfTheSanctumWarLoseHalfTheirResources) {
  using namespace Kv7::Script::SanctumWarExtensions;
  Battleground war(stage.Engine, map.NavInfo(), *IES::IESTableManager::GetClass("Zone", "test_cave_zone"), 3);
  war.Set("SanctumWarZone", 1);
  // The war's entries carry the player's index in their names, as in
  // SanctumPlayer_2_ResourcePoint, so map and index are set before the points.
  const auto enter = [&](const char* faction, int32_t index) {
    const auto player = stage.Make("PC", "Warrior");
    player->CurrentMap(&war);
    player->Faction(faction);
    player->Set("SanctumWar_PlayerIndex", index);
    SanctumWar_SetResourcePoint(*player, 7);
    SanctumWar_SetKillPoint(*player, 0);
    SanctumWar_SetDeathPoint(*player, 0);
    return player;
  };
  const auto goddess = enter("GoddessSanctum", 1), demon = enter("DemonSanctum", 2);
  // The first argument is the one who dies, the second the killer. The demon goes from 7 to 10
  // points, half of 7 rounded down being 3.
  SanctumWar_Setting(*goddess, *demon);
  // A death by a monster raises the deaths to 2 but gives nobody a kill.
  SanctumWar_Setting(*goddess, *stage.Make("Npc", "test_boar"));
  EXPECT_EQ(goddess->GetInt("SanctumWarResourcePoint"), 3);
  EXPECT_EQ(war.GetInt("SanctumPlayer_2_ResourcePoint"), 10);
  EXPECT_EQ(war.GetInt("SanctumPlayer_2_KillPoint"), 1);
  EXPECT_EQ(war.GetInt("SanctumPlayer_1_DeathPoint"), 2);
  EXPECT_EQ(war.GetInt("SanctumWar_KillPoint_Demon"), 1);
  EXPECT_EQ(war.GetInt("SanctumWar_DeathPoint_Goddess"), 2);
  // The war is a local object, so the players leave it before it is gone.
  for (const auto& player : {goddess, demon}) player->CurrentMap(nullptr);
}
