// The fog over the parts of one zone that the player hasn't seen: a grid of tiles around the zone's centre. Tiles belong
// to groups, and a group is uncovered as a whole.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "foundation/Util/Shapes.h"

namespace ClientLib {

struct MapFogTileData {
  ENUM(NearDir, int32_t, UP, RIGHT, DOWN, LEFT, RIGHT_UP, RIGHT_DOWN, LEFT_DOWN, LEFT_UP);

  bool IsOpen = false;
  int32_t TileIndex = 0;  // column + columns * row
  int32_t GroupId = 0;
  double Radius = 0;  // how near the player must come
  Util::Vec2 CenterPos;
  Util::OvkRect Rect;

  // The neighbours' indices, and the groups of those at its sides; -1 for none.
  int32_t NearTileIndex(NearDir dir) const;
  int32_t NearTileGroupId(NearDir dir) const;

 private:
  friend class MapFogMetaData;
  Seq<int32_t> sides_, corners_, groups_;
};

class MapFogMetaData {
 public:
  using GroupStates = OrderedMap<int32_t, bool>;  // whether it is open, by group id

  // In world units, but for the counts.
  int32_t TileWidth = 0, TileHeight = 0, TileWidthCount = 0, TileHeightCount = 0, Width = 0, Height = 0;
  int32_t GroupCount = 0;
  // By group id; a tile is in both maps.
  OrderedMap<int32_t, std::vector<Ref<MapFogTileData>>> GroupMapFogDataListDic;
  // The tiles that are joined to the group's first one, by rising index: what is drawn.
  OrderedMap<int32_t, std::vector<int32_t>> DynamicMeshDatas;

  // Reads the zone's table. The states are shared with the map fog's inventory; groups that aren't among them are added, closed.
  // Throws if the zone has no fog, or its table is missing or wrong.
  void Init(int32_t zoneId, const Ref<GroupStates>& states);
  void OpenGroup(int32_t groupId);
  // The map's size and its meshes stay.
  void Clear();

  // Null if there is no such tile.
  Ptr<const MapFogTileData> GetMapfogByIndex(int32_t index) const;
  // There may be no tile with that index.
  int32_t GetTileIndexFromPos(Util::Vec2 position) const;
  bool IsOpenFromId(int32_t groupId) const;
  bool IsOpenFromIndex(int32_t index) const;
  bool IsOpenFromPos(Util::Vec2 position) const { return IsOpenFromIndex(GetTileIndexFromPos(position)); }
  // Whether an open group shows the icon, one of the kinds "Apc", "Npc", "StaticNpc", "Warp" and "CollectingResource".
  bool IsVisibleIcon(std::string_view iconKind, int32_t classId) const;
  // The closed group that the circle has come to, or -1.
  int32_t IsCollider(Util::Vec2 position, double radius) const;

 private:
  void InitMapfogData(IES::IESTable& table);
  void InitIcons(const IES::IESClass& row, int32_t groupId);
  void InitDynamicMesh();

  Ref<GroupStates> states_;
  OrderedMap<int32_t, Ref<MapFogTileData>> tiles_;                                 // by index
  OrderedMap<std::string_view, OrderedMap<int32_t, std::vector<int32_t>>> icons_;  // kind and class id to groups
};

}  // namespace ClientLib
