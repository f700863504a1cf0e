/*
 * Reads a zone's fog tiles from its table and answers which group covers a place and whether an
 * icon may be seen. Init must run first: it takes the shared states, then the sizes, then the
 * tiles and icons, and last joins neighbouring tiles, which needs both sizes and tiles. Openness
 * is held twice, per group in states_ and per tile in IsOpen; IsCollider uses the tile's flag, the
 * other questions the group's state.
 */
#include "client/World/MapFogMetaData.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

using Logger::Log::Error;
using Logger::Log::Warn;
using Util::Vec2;

namespace {

constexpr char kLogger[] = "MapFogMetaData";
constexpr int32_t kSizeRow = 10001;
constexpr double kMargin = 5;  // around a tile
// Serve both as column names of a tile's row and as keys of icons_, so IsVisibleIcon must be asked
// with the same names.
constexpr const char* kIconKinds[] = {"Apc", "Npc", "StaticNpc", "Warp", "CollectingResource"};

// A list that is too short gives -1, which stands for no neighbour.
int32_t EntryOf(const Seq<int32_t>& list, size_t index) { return index < list.size() ? list[index] : -1; }

}  // namespace

// Directions before RIGHT_UP index the sides; from there on they index the corners, counted anew,
// so RIGHT_UP reads corners_[0].
int32_t MapFogTileData::NearTileIndex(NearDir dir) const {
  return dir < NearDir::RIGHT_UP ? EntryOf(sides_, static_cast<size_t>(dir))
                                 : EntryOf(corners_, static_cast<size_t>(dir) - static_cast<size_t>(NearDir::RIGHT_UP));
}
// Here sides and corners share one list, so the direction is used as it is.
int32_t MapFogTileData::NearTileGroupId(NearDir dir) const { return EntryOf(groups_, static_cast<size_t>(dir)); }

// Reading.

void MapFogMetaData::Init(int32_t zoneId, const Ref<GroupStates>& states) {
  states_ = states;
  const auto zone = IES::IESTableManager::GetClass("Zone", zoneId);
  if (!zone) throw NullError(Format("not found zone : {0}", zoneId));
  if (!zone->GetBoolOrDefault("UseMapFog")) throw OutOfRangeError("zoneId", Format("UseMapFog value is false - {0}", zoneId));
  const Str idspace = Format("{0}_mapfog", zone->ClassName());
  const auto table = IES::IESTableManager::GetTable(idspace);
  if (!table) throw NullError(Format("not found mapfogTable : {0}", idspace));

  if (const auto size = table->TryGet(kSizeRow)) {
    TileHeight = size->GetIntOrDefault("TileHeight");
    TileWidth = size->GetIntOrDefault("TileWidth");
    TileHeightCount = size->GetIntOrDefault("TileHeightCount");
    TileWidthCount = size->GetIntOrDefault("TileWidthCount");
    Height = size->GetIntOrDefault("Height");
    Width = size->GetIntOrDefault("Width");
    GroupCount = size->GetIntOrDefault("GroupCount");
  } else {
    // Not fatal: the tiles are still read, and GetTileIndexFromPos returns -1 while a tile size is
    // zero.
    Error(kLogger, "mapFogInfo is null - {0}", idspace);
  }
  InitMapfogData(*table);
  InitDynamicMesh();
}

void MapFogMetaData::InitMapfogData(IES::IESTable& table) {
  const auto rows = table.GetByCategory("MapFogData");
  if (rows.empty()) {
    Error(kLogger, "not found MapFogData : {0}", table.Id);
    return;
  }
  double radius = 0;  // of all tiles: half the diagonal of the first one, and a margin
  for (const auto row : rows) {
    const int32_t groupId = row->GetIntOrDefault("GroupID"), index = row->GetIntOrDefault("TileIndex");
    // TryAdd keeps a state the zone has already reported and enters a closed one for a new group.
    const bool isOpen = *states_->TryAdd(groupId, false).first;
    const auto tile = Ref<MapFogTileData>::New();
    tile->groups_ = IES::GetIntArrayOrDefault(*row, "NearTile_GroupId");
    tile->sides_ = IES::GetIntArrayOrDefault(*row, "NearTile_IndexId");
    tile->corners_ = IES::GetIntArrayOrDefault(*row, "NearTile_CrossId");
    const Seq<double> rect = IES::GetDoubleArrayOrDefault(*row, "Rect");
    const Vec2 center = IES::GetVec2(*row, "CenterPos");
    if (rect.size() == 4) {
      // Taken once, from the first row with a valid Rect, and reused for the later ones, which
      // presumes tiles of equal size. With the centre at (0, 0) and the corner at (-30, -40) the
      // distance is 50 and the radius 55.
      if (radius == 0) radius = center.DistanceTo({rect[0], rect[1]}) + kMargin;
      tile->IsOpen = isOpen;
      tile->TileIndex = index;
      tile->GroupId = groupId;
      tile->Radius = radius;
      tile->CenterPos = center;
      tile->Rect = {rect[0], rect[1], rect[2], rect[3]};
    } else {
      Warn("MapFogInventory", "rectArray wrong data, value : {0}", rect.size());
    }
    tiles_.Add(index, tile);
    // The same tile object is in both containers, so a flag set through the group is seen when
    // looking up by index.
    GroupMapFogDataListDic[groupId].push_back(tile);
    InitIcons(*row, groupId);
  }
}

void MapFogMetaData::InitIcons(const IES::IESClass& row, int32_t groupId) {
  // A group is entered once per tile that lists the icon; duplicates don't matter to
  // IsVisibleIcon, which needs only one open group.
  for (const char* kind : kIconKinds)
    for (const int32_t classId : IES::GetIntArrayOrDefault(row, kind)) icons_[kind][classId].push_back(groupId);
}

// Collects for each group the tiles connected to its first one. The list joined is both the queue
// and the record of what was visited: join appends only known tiles of the same group that aren't
// in it yet, so the loop ends.
void MapFogMetaData::InitDynamicMesh() {
  for (const auto& [groupId, tiles] : GroupMapFogDataListDic) {
    std::vector<int32_t>& joined = DynamicMeshDatas[groupId];
    const auto join = [&, group = groupId](int32_t index) {
      const auto tile = index < 0 ? nullptr : GetMapfogByIndex(index);
      if (tile && tile->GroupId == group && std::ranges::find(joined, index) == joined.end()) joined.push_back(index);
    };
    joined.push_back(tiles.front()->TileIndex);
    // Goes by index and rereads the size, because join appends while the loop runs and may move
    // the storage. With 10 tiles to a row, tile 23 tries 22, 33, 24 and 13.
    for (size_t i = 0; i < joined.size(); ++i)
      for (const int32_t step : {-1, TileWidthCount, 1, -TileWidthCount}) join(joined[i] + step);
    std::ranges::sort(joined);
  }
}

// Changes.

void MapFogMetaData::OpenGroup(int32_t groupId) {
  // Sets only the tiles' flags; the group's entry in states_ is left to the caller, as
  // OpenMapFogState does.
  if (const auto* tiles = GroupMapFogDataListDic.Find(groupId))
    for (const auto& tile : *tiles) tile->IsOpen = true;
}

void MapFogMetaData::Clear() {
  GroupMapFogDataListDic.clear();
  tiles_.clear();
  icons_.clear();
}

// Questions.

Ptr<const MapFogTileData> MapFogMetaData::GetMapfogByIndex(int32_t index) const {
  const auto* tile = tiles_.Find(index);
  return tile ? tile->get() : nullptr;
}

int32_t MapFogMetaData::GetTileIndexFromPos(Vec2 position) const {
  // Avoids a division by zero when no sizes were read.
  if (TileWidth == 0 || TileHeight == 0) return -1;
  const auto place = [](int32_t extent, double at, int32_t size) {
    return ToInt((static_cast<float>(extent) * 0.5f + static_cast<float>(at)) / static_cast<float>(size));
  };
  // Positions count from the middle of the map, so half the extent is added first. With a map of
  // 1000 by 800, tiles of 100 by 100 and 10 to a row, (-300, 100) gives column 2, row 5 and index
  // 52.
  return place(Width, position.X, TileWidth) + TileWidthCount * place(Height, position.Y, TileHeight);
}

bool MapFogMetaData::IsOpenFromId(int32_t groupId) const {
  // An object that was never initialised, such as the empty one GetMapFogTable returns, has no
  // states; its groups count as closed.
  const bool* isOpen = states_ ? states_->Find(groupId) : nullptr;
  return isOpen && *isOpen;
}

bool MapFogMetaData::IsOpenFromIndex(int32_t index) const {
  const auto tile = GetMapfogByIndex(index);
  return tile && IsOpenFromId(tile->GroupId);
}

bool MapFogMetaData::IsVisibleIcon(std::string_view iconKind, int32_t classId) const {
  const auto* byClass = icons_.Find(iconKind);
  const auto* groups = byClass ? byClass->Find(classId) : nullptr;
  // One open group is enough: an icon listed in groups 2 and 5 shows as soon as 5 is open. An
  // unknown kind or class stays hidden.
  return groups && std::ranges::any_of(*groups, [this](int32_t groupId) { return IsOpenFromId(groupId); });
}

// Gives the group of the covered tile at the position, or -1 if there is no tile or it is open.
int32_t MapFogMetaData::IsCollider(Vec2 position, double radius) const {
  const auto tile = GetMapfogByIndex(GetTileIndexFromPos(position));
  if (!tile || tile->IsOpen) return -1;
  // Checks the tile found by index against its own centre: with a tile radius of 55 and a player
  // radius of 10, up to 65 is accepted. Beyond that, the sizes and the tile's data disagree, so it
  // is logged and nothing is requested.
  if (position.DistanceTo(tile->CenterPos) <= tile->Radius + radius) return tile->GroupId;
  Warn(kLogger, "collision Fail. Pos:{0}, Rad:{1}/mapFogPos:{2}, mapFogRad:{3}", position, radius, tile->CenterPos, tile->Radius);
  return -1;
}

}  // namespace ClientLib
