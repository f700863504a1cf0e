#include <gtest/gtest.h>

#include "base/Errors.h"
#include "data/IES/IESObject.h"
#include "tests/support/LogLines.h"
#include "tests/zone/Fakes.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/IBuffInventory.h"
#include "zone/Contracts/IMobility.h"
#include "zone/Contracts/Messages/MapMessages.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::FieldObjectExtensions;

TEST(Contracts, WhatIsLeftOutIsNeutral) {
  FakeObject player;
  IFieldObject& object = player;
  EXPECT_EQ(object.AsPC().get(), &player);
  EXPECT_EQ(object.AsFieldChar().get(), &player);
  EXPECT_FALSE(object.IsAlive());
  EXPECT_FALSE(object.Buffs());
  EXPECT_THROW(object.Buffs()->Count(), NullError);
  EXPECT_TRUE(player.EnumerateFieldCharByRelation(5, "Enemy").empty());

  player.Set("HP", 12);
  EXPECT_EQ(player.GetIntOrDefault("HP"), 12);
}

TEST(FieldObjectExtensions, NpcsKeepWhoHurtThem) {
  LogLines log;
  FakeMap map;
  FakeObject npc(1, {EFOTag::Npc}, &map), player(2, {EFOTag::PC}, &map), summon(3, {EFOTag::Npc}, &map),
      resource(4, {EFOTag::Resource}, &map), fellow(5, {EFOTag::Fellow}, &map);
  summon.Set("SkillCasterHandle", 2);

  AddContribution(&npc, &player, 9.9);
  AddContribution(&npc, &player, -3.7);
  AddContribution(&npc, &summon, 10);
  AddContribution(&npc, &resource, 1);
  AddContribution(&npc, &fellow, 100);
  EXPECT_NE(log.Take().find("SetBattleContribution. Fellow Owner NotFound 0, fellow:"), std::string::npos);
  fellow.Set("HandleOfEmployer", 99);
  AddContribution(&npc, &fellow, 100);
  fellow.Set("HandleOfEmployer", 2);
  AddContribution(&npc, &fellow, 100);
  AddContribution(&npc, {}, 100);
  AddContribution(&player, &npc, 100);
  EXPECT_EQ(npc.contributions, (Dict<int32_t, int32_t>{{2, 116}, {0, 1}}));
  EXPECT_TRUE(player.contributions.empty());
}

TEST(FieldObjectExtensions, ContributionsAreOrderedAndForgotten) {
  FakeMap map;
  FakeObject npc(1, {EFOTag::Npc}, &map), player(4, {EFOTag::PC}, &map);
  for (auto [handle, damage] : {std::pair{2, 5}, {3, 8}, {4, 8}}) npc.contributions.Set(handle, damage);
  const Seq<std::pair<int32_t, int32_t>> ordered{{3, 8}, {4, 8}, {2, 5}};
  EXPECT_EQ(GetContributionOrderByDescending(npc), ordered);
  RemoveContribution(npc);
  EXPECT_EQ(npc.contributions, (Dict<int32_t, int32_t>{{4, 8}}));
}

TEST(FieldObjectExtensions, WarpsOnAndOffTheMesh) {
  struct Mobility : IMobility {
    std::string trace;
    void WarpToDest(Vec2 dest, Vec2) override { trace += "warp " + std::string(dest.ToString()) + "; "; }
    void SetWarp(double range, Vec2 target, Vec2 dest, Vec2) override {
      trace += "past " + std::string(target.ToString()) + " to " + std::string(dest.ToString()) + (range == 3 ? "; " : "?");
    }
  } mobility;
  struct Client : IClient {
    float wait = 0;
    void SendPacket(const Packet::PKS_BASE& msg) override { wait = static_cast<const Packet::Message::PKS_ZC_FADE_IN_OUT&>(msg).waitTime; }
  } client;
  struct Object : FakeObject {
    Ptr<IMobility> mobility;
    Ptr<IMobility> Mobility() override { return mobility; }
  } object;
  WarpDestMessage message;
  message.targetPosX = 5;
  message.range = 3;

  Warp(object, false, {1, 2}, {}, message);
  object.mobility = &mobility;
  object.client = &client;
  Warp(object, false, {1, 2}, {}, message);
  EXPECT_EQ(client.wait, 0);
  Warp(object, true, {1, 2}, {}, message);
  EXPECT_EQ(client.wait, 1);
  EXPECT_EQ(mobility.trace, "warp 1, 2; past 5, 0 to 1, 2; ");
}
