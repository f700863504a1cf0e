#include <gtest/gtest.h>

#include "client/World/FieldMap.h"
#include "client/World/MapFogInventory.h"
#include "data/IES/IESTableManager.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Reward.h"

namespace ClientLib {
namespace {

using Util::Vec2;

// 4 by 3 tiles of 10 units; the groups, from the lowest row up: 0 0 1 1 / 0 2 2 1 / 2 0 3 3.
std::string FogTable() {
  constexpr int groups[] = {0, 0, 1, 1, 0, 2, 2, 1, 2, 0, 3, 3};
  std::string xml = R"(<idspace id="Wood_mapfog"><class ClassId="10001" ClassName="size" TileWidth="10" TileHeight="10" TileWidthCount="4"
      TileHeightCount="3" Width="40" Height="30" GroupCount="4"/><category name="MapFogData">)";
  for (int i = 0; i < 12; ++i) {
    const int x = i % 4 * 10 - 20, y = i / 4 * 10 - 15;
    xml += Format(
        R"x(<class ClassId="{0}" ClassName="t{0}" TileIndex="{0}" GroupID="{1}" Rect="{{{2},{3},10,10}}" CenterPos="({4},{5})" {6}/>)x", i,
        groups[i], x, y, x + 5, y + 5, i == 2 ? R"(Npc="{7}" NearTile_IndexId="{6,3,-1,1}")" : "");
  }
  return xml + "</category></idspace>";
}

struct MapFogTest : testing::Test {
  Tests::Meadow field{
      R"(<idspace id="Zone"><class ClassId="5" ClassName="Wood" UseMapFog="true"/><class ClassId="6" ClassName="Town"/></idspace>)",
      FogTable()};
  Client& client = field.client;
  MapFogInventory& fog = *client.MapFogInventory;
  std::string changed;
  Subscription changes = fog.OnMapFogChanged.Subscribe([this](int32_t zoneId) { changed += std::to_string(zoneId) + ' '; });

  // The groups that the zone was asked to uncover.
  std::string Asked() {
    field.Run(0.02);
    std::string groups;
    for (const auto& request : std::exchange(field.zone.Last->Requests, {}))
      if (const auto* trigger = dynamic_cast<const Packet::Message::PKS_CZ_MAPFOG_TRIGGER*>(request.get()))
        groups += std::to_string(trigger->mapFogGroupId) + ' ';
    return groups;
  }
};

TEST_F(MapFogTest, TheGrid) {
  fog.LoadMapFog(5, false, {{1, true}});
  const MapFogMetaData& grid = fog.GetMapFogTable(5);
  EXPECT_EQ(grid.GetTileIndexFromPos({0, 0}), 6);
  EXPECT_EQ(grid.GetTileIndexFromPos({-20, -15}), 0);
  EXPECT_EQ(grid.GetTileIndexFromPos({-25, -15}), 0);
  EXPECT_EQ(grid.GetTileIndexFromPos({19, 14}), 11);
  EXPECT_FALSE(grid.IsOpenFromPos({0, 200}));
  EXPECT_EQ(grid.DynamicMeshDatas.Find(0)[0], (std::vector{0, 1, 4}));  // the tile that stands alone isn't drawn
  EXPECT_EQ(grid.DynamicMeshDatas.Find(2)[0], (std::vector{5, 6}));
  EXPECT_NEAR(grid.GetMapfogByIndex(7)->Radius, 12.071, 0.001);
  using Dir = MapFogTileData::NearDir;
  EXPECT_EQ(grid.GetMapfogByIndex(2)->NearTileIndex(Dir::RIGHT), 3);
  EXPECT_EQ(grid.GetMapfogByIndex(2)->NearTileIndex(Dir::LEFT_UP), -1);
  EXPECT_TRUE(grid.IsVisibleIcon("Npc", 7));
  EXPECT_FALSE(grid.IsVisibleIcon("Npc", 8));

  EXPECT_EQ(grid.IsCollider({5, -10}, 0.5), -1);  // open
  EXPECT_EQ(grid.IsCollider({-15, -10}, 0.5), 0);
  EXPECT_THROW(fog.LoadMapFog(6, false, {}), OutOfRangeError);
  EXPECT_FALSE(fog.IsLoadedMapFog(6));
  EXPECT_EQ(fog.GetMapFogTable(6).Width, 0);
}

TEST_F(MapFogTest, TheZoneIsAskedOncePerAnswer) {
  client.ZoneId(5);
  field.Player().MoveTo({-15, -10});
  fog.LoadMapFog(5, false, {});
  EXPECT_EQ(Asked(), "");
  fog.InitCurMapFog(5, false, {{3, true}});  // was known
  fog.TurnOnUpdateFlag();
  EXPECT_EQ(Asked(), "0 ");
  EXPECT_EQ(Asked(), "");
  fog.TurnOnUpdateFlag();
  EXPECT_EQ(Asked(), "0 ");
  fog.OpenMapFogState(0);
  fog.TurnOnUpdateFlag();
  EXPECT_EQ(Asked(), "");
  EXPECT_TRUE(fog.IsZoneGroupState(5, 3));
  field.Player().MoveTo({-5, 0});
  client.CurrentMapType = GameCommon::FieldMapType::Dungeon;
  EXPECT_EQ(Asked(), "");
  client.CurrentMapType = GameCommon::FieldMapType::Zone;
  EXPECT_EQ(Asked(), "2 ");
  fog.UpdateCompleteMapFog(5);
  fog.TurnOnUpdateFlag();
  EXPECT_EQ(Asked(), "");
  EXPECT_TRUE(fog.IsZoneGroupState(5, 77));
  EXPECT_EQ(fog.GetMapFogTable(5).Width, 40);
  EXPECT_EQ(changed, "5 5 5 ");

  fog.InitCurMapFog(6, false, {});  // without fog
  EXPECT_EQ(fog.CurrentZoneId, 6);
  EXPECT_FALSE(fog.IsLoadedMapFog(6));
}

TEST_F(MapFogTest, WhatTheZoneSays) {
  using namespace Packet::Message;
  using STATE = PKS_ZC_MAPFOG_UPDATE::STATE;
  const auto say = [&](const auto& packet) {
    field.zone.Say(packet);
    client.Update(0.01);
  };
  PKS_ZC_FAMILY_MAPFOG_LIST list;
  list.zoneId = 5;
  list.groupState = {{1, false}, {2, true}};
  for (const int32_t current : {6, 5}) {
    fog.Clear();
    client.CurrentFieldMap = Ref<FieldMap>::New(IES::IESTableManager::GetClass("Zone", current), client);
    say(list);
    EXPECT_TRUE(fog.IsLoadedMapFog(5));
    EXPECT_EQ(fog.CurrentZoneId == 5, current == 5);
  }
  PKS_ZC_MAPFOG_UPDATE update;
  update.mapZoneId = 5;
  update.updateGroupId = 1;
  say(update);
  EXPECT_TRUE(fog.IsZoneGroupState(5, 1));
  field.log.Take();
  update.state = STATE::INVALID_GROUPID;
  say(update);
  EXPECT_EQ(field.log.Take(), "W ClientPacketDispatcher: MapFog UpdateFailed. state:INVALID_GROUPID, mapZoneId:5, mapFogGroupId:1\n");
  update.state = STATE::COMPLETE;
  say(update);
  EXPECT_FALSE(fog.IsCompletedMapFog(5));
  update.isComplete = true;
  say(update);
  EXPECT_TRUE(fog.IsCompletedMapFog(5));
}

}  // namespace
}  // namespace ClientLib
