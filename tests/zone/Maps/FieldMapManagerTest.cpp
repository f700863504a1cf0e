/*
 * Drives the map manager through the life of its channels: creating, numbering, reserving,
 * entering, leaving and closing them. The fixture subscribes to the engine's channel list event
 * and writes each list into one string, which the tests read and empty with Take. Entering and
 * leaving are requests that a frame carries out, so those tests run a frame before they look at
 * the result. Closing depends on how long a map has had no client.
 */
#include <gtest/gtest.h>

#include "base/ProjectDir.h"
#include "rules/ServiceCommon/Channel.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Maps/Mongen.h"

using namespace ZoneServerLib;
using Tests::Stage;

namespace {

constexpr int32_t kField = 1001;

struct FieldMapManagerTest : testing::Test {
  Stage stage{"test_field", {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir))}};
  GameEngine& engine = stage.Engine;
  FieldMapManager& maps = engine.FieldMapManager();
  std::string changes = "";

  FieldMapManagerTest() {
    engine.OnZoneChannelListChanged.SubscribeForever([this](const Seq<std::pair<int32_t, int32_t>>& channels) {
      // The slash ends one event, so a list without channels still leaves a mark, as after Clear.
      for (const auto& [zone, channel] : channels) changes += Format("{0}-{1} ", zone, channel);
      changes += "/ ";
    });
  }
  std::string Take() { return std::exchange(changes, ""); }
};

}  // namespace

TEST_F(FieldMapManagerTest, ChannelsCountUpExceptInTheClientsProcess) {
  LogLines log;
  for (int i = 1; i <= 3; ++i) maps.InitFieldMap(*maps.CreateFieldMap(*IES::IESTableManager::GetClass("Zone", kField)));
  EXPECT_EQ(Take(), "1001-1 / 1001-1 1001-2 / 1001-1 1001-2 1001-3 / ");
  EXPECT_EQ(maps.TryGetByChannel(kField, 2), maps.GetOrInit(kField, 2));
  EXPECT_TRUE(maps.Remove(kField, 2));
  EXPECT_EQ(Take(), "1001-1 1001-3 / ");
  EXPECT_FALSE(maps.Remove("0-1001-2"));
  EXPECT_EQ(log.Take(), "W FieldMapManager: Remove Fail. Not found channel 0-1001-2\n");
  // A missing channel is created with the next number, 4, and not with the requested 9 or the
  // freed 2. In the list below it nevertheless stands where channel 2 was.
  EXPECT_EQ(maps.GetOrInit(kField, 9)->ChannelId(), 4);
  maps.Clear();
  EXPECT_EQ(Take(), "1001-1 1001-4 1001-3 / / ");

  engine.IsLocal(true);
  // In local mode the requested channel is ignored and the map gets channel 0, so a lookup with 7
  // finds nothing.
  EXPECT_EQ(maps.GetOrInit(kField, 7)->ChannelCode(), "0-1001-0");
  EXPECT_FALSE(maps.TryGetByChannel(kField, 7));
  EXPECT_THROW(maps.GetOrInit(7, 0), KeyNotFoundError);
  EXPECT_THROW(maps.GetOrInit(2001, 0), InvalidOperationError) << "a dungeon's zone";
}

TEST_F(FieldMapManagerTest, APlaceIsKeptAsLongAsTheMapIsHeld) {
  auto place = maps.GetOrInitFieldMap(kField);
  const auto map = maps.TryGetByChannel(kField, 1);
  map->ClientCountLimit = 2;
  EXPECT_EQ(maps.GetOrInitFieldMapForTest(kField), map);
  {
    // Each held result counts as one client: place and second make 2, which reaches the limit, so
    // the next request gets another map. Leaving the block gives one back. The ForTest variant
    // above adds nothing to the count.
    const auto second = maps.GetOrInitFieldMap(kField);
    EXPECT_EQ(second, map);
    EXPECT_EQ(map->ReserveClientCount(), 2);
    EXPECT_NE(maps.GetOrInitFieldMap(kField), map) << "full";
  }
  EXPECT_EQ(map->ReserveClientCount(), 1);
  place.reset();
  EXPECT_FALSE(map->AnyClient());
}

TEST_F(FieldMapManagerTest, PlayersMoveBetweenMapsAtTheEndOfTheFrame) {
  const auto from = maps.GetOrInitFieldMapForTest(kField), to = maps.CreateFieldMap(*IES::IESTableManager::GetClass("Zone", kField));
  maps.InitFieldMap(*to);
  // Without this, generated monsters could appear in the counts below and in the final check for
  // an empty map.
  for (const auto& map : {from, to}) map->MongenManager().ClearMongens();
  engine.OnFieldObjectListChanged.SubscribeForever([&](int32_t, int32_t channel, const Seq<int32_t>& left, const Seq<int32_t>& came) {
    changes += Format("{0}:-{1}+{2} ", channel, left.size(), came.size());
  });
  const auto fo = stage.Make("Npc", "test_boar");
  Take();
  LogLines log;
  maps.EnterMap(kField, 1, fo, {});
  maps.EnterMap(kField, 2, fo, {});
  // The second request for the same object is refused while the first is pending, so the frame
  // takes it to channel 1.
  EXPECT_EQ(log.Take(), "E FieldMapManager: EnterMap dup req\n");
  EXPECT_FALSE(fo->CurrentMap());
  stage.Frame();
  EXPECT_EQ(fo->CurrentMap(), from.get());

  maps.EnterMap(kField, 2, fo, {});
  // Entry is requested before exit, yet the frame handles the exit first: the object leaves
  // channel 1 and then appears in channel 2.
  maps.ExitMap(kField, 1, *fo, false);
  stage.Frame();
  EXPECT_EQ(fo->CurrentMap(), to.get());
  EXPECT_EQ(Take(), "1:-0+1 1:-1+0 2:-0+1 ");

  // If the map doesn't exist, the object stays where it is; a disposed one enters no map.
  maps.EnterMap(kField, 7, stage.Make("Npc", "test_boar"), {});
  const auto gone = stage.Make("Npc", "test_boar");
  maps.EnterMap(kField, 1, gone, {});
  gone->Dispose();
  stage.Frame();
  EXPECT_EQ(Take(), "7:-0+1 1:-0+1 ");
  EXPECT_TRUE(from->Objects().empty());
}

TEST_F(FieldMapManagerTest, ClosesWhatNobodyNeeds) {
  const auto create = [&] {
    const auto map = maps.CreateFieldMap(*IES::IESTableManager::GetClass("Zone", kField));
    maps.InitFieldMap(*map);
    return map;
  };
  const auto first = create(), second = create();
  const auto place = maps.GetOrInitFieldMap(kField);
  Take();
  // Sixty updates change nothing; the 61st closes the second map and fills the report. That report
  // has two entries although one map is left.
  for (int i = 0; i < 60; ++i) engine.UpdateFrame(1);
  EXPECT_EQ(Take(), "");
  EXPECT_TRUE(maps.ReportDataList().empty());
  engine.UpdateFrame(1);
  EXPECT_EQ(Take(), "1001-1 / ") << "the second has no client";
  EXPECT_EQ(maps.ReportDataList().size(), 2u);

  // The client calls this while its player is in some zone.
  EXPECT_EQ(maps.RemoveUnusedMaps(7), 0) << "somebody is on the way";
  first->RemoveReserveClient();
  EXPECT_EQ(maps.RemoveUnusedMaps(7), 0) << "not long enough";
  stage.Frame(11);
  // The argument is the zone the player is in, and its maps are kept. With 7 the same idle map is
  // removed.
  EXPECT_EQ(maps.RemoveUnusedMaps(kField), 0);
  EXPECT_EQ(maps.RemoveUnusedMaps(7), 1);
  EXPECT_EQ(Take(), "/ ");
}
