/*
 * Builds the fog tiles of a zone from its table when they are first asked for and keeps them by
 * zone id, so that later calls return the same shared set. Rows that can't be used are logged and
 * skipped, and the remaining tiles are collected by group.
 */
#include "zone/Maps/MapFog.h"

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ZoneServerLib {

bool MapFogTile::InitMapFogData(Vec2 centerPos, const Seq<double>& rectArray, int32_t groupId, double radius) {
  if (rectArray.size() != 4) {
    Logger::Log::Warn("MapFogTile", "rectArray wrong data, value : {0}", rectArray.size());
    return false;
  }
  rect_ = {rectArray[0], rectArray[1], rectArray[2], rectArray[3]};
  center_ = centerPos;
  groupId_ = groupId;
  radius_ = radius;
  return true;
}

namespace Modules {

Ref<const MapFogTiles> FieldMapFogManager::GetOrCreateMapFogTilesByGroup(Ptr<IESClass> fieldMapClass) {
  if (!fieldMapClass) throw ArgumentNullError("fieldMapClass");
  const int32_t zoneId = fieldMapClass->ClassId();
  // A null result is stored as well, so a zone without fog or without a usable table isn't looked
  // up again.
  if (const auto* tiles = zones_.Find(zoneId)) return *tiles;
  const auto tiles = InitMapFogSector(*fieldMapClass);
  zones_.Add(zoneId, tiles);
  return tiles;
}

Ref<const MapFogTiles> FieldMapFogManager::InitMapFogSector(IESClass& zone) {
  if (!zone.GetBoolOrDefault("UseMapFog")) return nullptr;
  const Str tableName = Format("{0}_mapfog", zone.ClassName());
  const auto table = IES::IESTableManager::GetTable(tableName);
  if (!table) {
    Logger::Log::Fatal("FieldMap_MapFog", "mapFogTable is empty, mapFogTableName : {0}", tableName);
    return nullptr;
  }
  const auto rows = table->GetByCategory("MapFogData");
  if (rows.empty()) {
    Logger::Log::Warn("FieldMap", "mapFogDatas is empty");
    return nullptr;
  }

  const auto tiles = Ref<MapFogTiles>::New();
  // Of all tiles: from the first one whose center and corner are apart.
  double radius = 0;
  for (const auto row : rows) {
    try {
      const Seq<double> rect = GetDoubleArray(*row, "Rect");
      const Vec2 center = GetVec2(*row, "CenterPos");
      // The first usable distance is kept for the rows that follow, whatever their own size. With
      // a center of (50, 50) and a corner of (20, 10) the offset is (30, 40) and the radius 50.
      if (radius < Util::Constants::EpsilonDouble && rect.size() == 4) radius = (center - Vec2(rect[0], rect[1])).magnitude();
      const auto tile = Ref<MapFogTile>::New();
      if (tile->InitMapFogData(center, rect, row->GetIntOrDefault("GroupID"), radius)) (*tiles)[tile->GroupId()].Add(tile);
    } catch (const std::exception& error) {  // of a value that can't be read: the map does without that tile
      Logger::Log::Error("FieldMap_MapFog", "{0} {1}: {2}", tableName, row->ClassId(), error.what());
    }
  }
  // If no row was usable, this is an empty set and not null.
  return tiles;
}

}  // namespace Modules

}  // namespace ZoneServerLib
