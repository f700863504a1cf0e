#include <gtest/gtest.h>

#include "base/Errors.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/World.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/MapMessages.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::FieldObjectExtensions;

TEST(FieldObject, ScriptsSurviveAComponentThatIsMissing) {
  GameEngine engine;
  const auto object = FieldObject::NewInstance(engine);
  EXPECT_FALSE(object->Buffs());
  EXPECT_THROW(object->Buffs()->Count(), NullError);
}

TEST(FieldObjectExtensions, NpcsKeepWhoHurtThem) {
  Tests::Stage stage;
  const auto add = [&]() -> FieldObject& { return stage.Add("Npc", "test_boar"); };
  FieldObject &player = stage.AddPlayer().Player(), &npc = add(), &summon = add(), &fellow = add(), &resource = add();
  summon.Set("SkillCasterHandle", player.Handle());
  fellow.AddTag(EFOTag::Fellow);
  resource.RemoveTag(EFOTag::Npc);
  LogLines log;

  AddContribution(&npc, &player, 9.9);
  AddContribution(&npc, &player, -3.7);
  AddContribution(&npc, &summon, 10);
  AddContribution(&npc, &resource, 1);
  AddContribution(&npc, &fellow, 100);
  EXPECT_NE(log.Take().find("SetBattleContribution. Fellow Owner NotFound 0, fellow:"), std::string::npos);
  fellow.Set("HandleOfEmployer", fellow.Handle() + 99);  // somebody who isn't there
  AddContribution(&npc, &fellow, 100);
  fellow.Set("HandleOfEmployer", player.Handle());
  AddContribution(&npc, &fellow, 100);
  AddContribution(&npc, {}, 100);
  AddContribution(&player, &npc, 100);
  EXPECT_EQ(npc.ContributionList(), (Dict<int32_t, int32_t>{{player.Handle(), 116}, {0, 1}}));
  EXPECT_TRUE(player.ContributionList().empty());
}

TEST(FieldObjectExtensions, ContributionsAreOrderedAndForgotten) {
  Tests::Stage stage;
  FieldObject& npc = stage.Add("Npc", "test_boar");
  const int32_t player = stage.AddPlayer().Player().Handle();
  auto list = npc.ContributionList();
  for (auto [handle, damage] : {std::pair{-2, 5}, {-3, 8}, {player, 8}}) list.Set(handle, damage);
  const Seq<std::pair<int32_t, int32_t>> ordered{{-3, 8}, {player, 8}, {-2, 5}};
  EXPECT_EQ(GetContributionOrderByDescending(npc), ordered);
  RemoveContribution(npc);
  EXPECT_EQ(npc.ContributionList(), (Dict<int32_t, int32_t>{{player, 8}}));
}

TEST(FieldObjectExtensions, WarpsOnAndOffTheMesh) {
  struct Mobility : FocFieldCharMove {
    std::string trace;
    void WarpToDest(Vec2 dest, Vec2) override { trace += "warp " + std::string(dest.ToString()) + "; "; }
    void SetWarp(double range, Vec2 target, Vec2 dest, Vec2) override {
      trace += "past " + std::string(target.ToString()) + " to " + std::string(dest.ToString()) + (range == 3 ? "; " : "?");
    }
  };
  Tests::Stage stage;
  auto& client = stage.AddPlayer();
  FieldObject& player = client.Player();
  WarpDestMessage message;
  message.targetPosX = 5;
  message.range = 3;

  Warp(*FieldObject::NewInstance(stage.Engine), false, {1, 2}, {}, message);
  const auto& mobility = Tests::Replace<FocFieldCharMove, Mobility>(player);
  client.Received.clear();
  Warp(player, false, {1, 2}, {}, message);
  EXPECT_TRUE(client.Received.empty());
  Warp(player, true, {1, 2}, {}, message);
  const auto fades = client.Take<Packet::Message::PKS_ZC_FADE_IN_OUT>();
  ASSERT_EQ(fades.size(), 1u);
  EXPECT_EQ(fades[0].waitTime, 1);
  EXPECT_EQ(mobility.trace, "warp 1, 2; past 5, 0 to 1, 2; ");
}
