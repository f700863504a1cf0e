// What changes on maps while the hero walks.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "client/World/MapFogMetaData.h"
#include "frontend/field/PathSteps.h"
#include "frontend/maps/MapLayer.h"
#include "frontend/maps/ZonePictures.h"
#include "frontend/shell/ZelkorUtil.h"
#include "navigation/PathFinder/FindStraightPathParam.h"
#include "tests/support/Tables.h"

namespace {

// Some of it opens, tile after tile.
void FogPainted(benchmark::State& state) {
  // With 32 there are 1024 tiles, on a picture of 96 by 96 since each tile is 3 wide and high.
  // Every tile has a group of its own, so opening one group opens one tile.
  const auto side = static_cast<int32_t>(state.range(0));
  std::string rows;
  for (int32_t i = 0; i < side * side; ++i)
    rows +=
        Format(R"x(<class ClassId="{0}" ClassName="t{0}" GroupID="{1}" TileIndex="{1}" Rect="{{0,0,3,3}}" CenterPos="(1,1)"/>)x", i + 1, i);
  Tests::Tables tables{R"(<idspace id="Zone"><class ClassId="1" ClassName="wide" UseMapFog="true"/></idspace>)",
                       Format(R"(<idspace id="wide_mapfog"><class ClassId="10001" ClassName="size" TileWidth="3" TileHeight="3"
                                 TileWidthCount="{0}" TileHeightCount="{0}" Width="{1}" Height="{1}"/>
                                 <category name="MapFogData">{2}</category></idspace>)",
                              side, side * 3, rows)};
  ClientLib::MapFogMetaData fog;
  fog.Init(1, Ref<ClientLib::MapFogMetaData::GroupStates>::New());
  int32_t next = 0;
  for (auto _ : state) {
    // The number wraps after the last tile. From pass 1025 on the groups asked for are open
    // already, and only the painting is left to do.
    fog.OpenGroup(next++ % (side * side));
    benchmark::DoNotOptimize(PaintFog(fog));
  }
}
BENCHMARK(FogPainted)->Arg(32)->Unit(benchmark::kMicrosecond);

// A way of 200 metres on the ground and on a map.
void PathMarked(benchmark::State& state) {
  PathFinder::FindStraightPathParam path;
  path.numOfVerts = 11;
  // Each leg goes 16 along x and 12 along z, to and fro, which makes 20. Ten legs between 11
  // points give the 200 metres.
  for (int32_t i = 0; i < path.numOfVerts; ++i) path.pathVerts[static_cast<size_t>(i)] = {i * 16., 0, i % 2 * 12.};
  GameObject& object = GameObject::Create("map");
  MapLayer& layer = object.AddComponent<MapLayer>();
  std::vector<GameObject*> arrows;
  // One arrow for every 2 metres of the way. Should more steps come than there are arrows, at()
  // throws instead of writing past the end.
  for (int i = 0; i < 100; ++i) arrows.push_back(&GameObject::Create("arrow", &object));
  size_t count = 0;
  for (auto _ : state) {
    // Starts over each pass, so the same arrows are moved again and the counter reports one pass,
    // not the sum.
    count = 0;
    for (const PathStep& step : StepsAlong(path, 2)) layer.Put(*arrows.at(count++), ZelkorUtil::ToVec2(step.Place));
  }
  state.counters["arrows"] = static_cast<double>(count);
  object.Destroy();
}
BENCHMARK(PathMarked)->Unit(benchmark::kMicrosecond);

}  // namespace
