// The parts of a zone that are hidden on the world map until a player comes there. They
// belong to groups; a player who touches one tile uncovers its whole group.
#pragma once

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "foundation/Util/Shapes.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class MapFogTile final {
 public:
  // False, and a line in the log, if the rectangle hasn't four numbers: x, y, width, height.
  bool InitMapFogData(Vec2 centerPos, const Seq<double>& rectArray, int32_t groupId, double radius);

  int32_t GroupId() { return groupId_; }
  double Radius() { return radius_; }
  Vec2 CenterPos() { return center_; }
  Util::OvkRect Rect() { return rect_; }

 private:
  int32_t groupId_ = 0;
  double radius_ = 0;
  Vec2 center_;
  Util::OvkRect rect_{};
};

// The tiles by group.
using MapFogTiles = OrderedMap<int32_t, Seq<Ref<MapFogTile>>>;

namespace Modules {

// Builds the tiles of each zone once, for all its maps.
class FieldMapFogManager final : public IServerModule {
 public:
  // Null for a zone without fog.
  Ref<const MapFogTiles> GetOrCreateMapFogTilesByGroup(Ptr<IESClass> fieldMapClass);

 private:
  static Ref<const MapFogTiles> InitMapFogSector(IESClass& zone);

  OrderedMap<int32_t, Ref<const MapFogTiles>> zones_;
};

}  // namespace Modules

}  // namespace ZoneServerLib
