/*
 * Keeps one table of fog per zone and asks the zone to uncover the group the player stands in.
 * InitCurMapFog picks the current zone, and UpdateMapFogCollision then sends one request and
 * switches updateFlag_ off until TurnOnUpdateFlag is called. OpenMapFogState applies an opened
 * group to the current zone and raises OnMapFogChanged. A table and its MetaData share one
 * GroupStateList, so it is changed in place and not replaced.
 */
#include "client/World/MapFogInventory.h"

#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

using Logger::Log::Debug;

namespace {
constexpr char kLogger[] = "MapFogInventory";
}

void MapFogInventory::MapfogTable::Load(bool isComplete, const Dict<int32_t, bool>& groupState) {
  IsOpen = isComplete;
  if (isComplete) return;
  // Merges: groups that the report leaves out keep their state.
  for (const auto& [groupId, isOpen] : groupState) (*GroupStateList)[groupId] = isOpen;
}

void MapFogInventory::MapfogTable::Clear() {
  GroupStateList->clear();
  if (MetaData) MetaData->Clear();
}

void MapFogInventory::LoadMapFog(int32_t zoneId, bool isComplete, const Dict<int32_t, bool>& groupState) {
  if (IsLoadedMapFog(zoneId)) {
    Logger::Log::Warn(kLogger, "Already Loaded MapFog. zoneId:{0}, complete:{1}", zoneId, isComplete);
    return;
  }
  MapfogTable table;
  table.Load(isComplete, groupState);
  // Runs after Load, as Init keeps the states it finds and adds the other groups as closed: if
  // only group 3 is reported open, group 4 of the table becomes false. A complete zone gets no
  // tiles. If Init throws, the zone isn't added.
  if (!isComplete) {
    table.MetaData = Ref<MapFogMetaData>::New();
    table.MetaData->Init(zoneId, table.GroupStateList);
  }
  zones_.Add(zoneId, table);
  OnMapFogChanged(zoneId);
}

void MapFogInventory::InitCurMapFog(int32_t zoneId, bool isComplete, const Dict<int32_t, bool>& groupState) {
  const auto zone = IES::IESTableManager::GetClass("Zone", zoneId);
  if (!zone) {
    Logger::Log::Error(kLogger, "Not Found ZoneClass. zoneId:{0}", zoneId);
    updateFlag_ = false;
    return;
  }
  CurrentZoneId = zoneId;
  if (!zone->GetBoolOrDefault("UseMapFog")) {
    Debug(kLogger, "Don't Use Mapfog. zoneID:{0}", zoneId);
    updateFlag_ = false;
    return;
  }
  // A zone seen before keeps its tiles and only has its states refreshed by the Load below.
  if (!IsLoadedMapFog(zoneId)) LoadMapFog(zoneId, isComplete, groupState);
  zones_[zoneId].Load(isComplete, groupState);
}

void MapFogInventory::OpenMapFogState(int32_t groupId) {
  const MapfogTable* table = zones_.Find(CurrentZoneId);
  if (!table) return;
  if (bool* isOpen = table->GroupStateList->Find(groupId)) {
    *isOpen = true;
    // The tiles carry a flag of their own, which IsCollider reads; without this the same group
    // would be requested again.
    if (table->MetaData) table->MetaData->OpenGroup(groupId);
  }
  OnMapFogChanged(CurrentZoneId);
}

void MapFogInventory::UpdateCompleteMapFog(int32_t zoneId) {
  MapfogTable* table = zones_.Find(zoneId);
  if (!table) return;
  table->IsOpen = true;
  // The details can go, because IsOpen alone now answers for every group.
  table->Clear();
  OnMapFogChanged(zoneId);
}

void MapFogInventory::ClearCurrentMapfog() {
  if (MapfogTable* table = zones_.Find(CurrentZoneId)) table->Clear();
}

void MapFogInventory::UpdateMapFogCollision(int32_t zoneId) {
  if (!updateFlag_ || !client_.Player || IsCompletedMapFog(zoneId)) return;
  // OpenMapFogState works on CurrentZoneId, so nothing is requested while that differs from the
  // client's zone.
  if (client_.CurrentMapType != GameCommon::FieldMapType::Zone || CurrentZoneId != client_.ZoneId()) return;
  const Util::Vec2 position = client_.Player->Position();
  const int32_t groupId = GetMapFogTable(zoneId).IsCollider(position, client_.Player->Radius());
  if (groupId == -1) return;
  ReqMapFogUpdateSector(client_, groupId, position);
  // Stops a new request in each frame. When no covered tile was met, the flag stays on and the
  // next frame tries again.
  updateFlag_ = false;
}

bool MapFogInventory::IsCompletedMapFog(int32_t zoneId) const {
  const MapfogTable* table = zones_.Find(zoneId);
  return table && table->IsOpen;
}

bool MapFogInventory::IsZoneGroupState(int32_t zoneId, int32_t groupId) const {
  const MapfogTable* table = zones_.Find(zoneId);
  if (!table) {
    Debug(kLogger, "{0} : not found zoneId : {1}", "IsZoneGroupState", zoneId);
    return false;
  }
  const bool* isOpen = table->GroupStateList->Find(groupId);
  // IsOpen counts first, since a completed zone has an empty list; otherwise an unknown group is
  // closed.
  return table->IsOpen || (isOpen && *isOpen);
}

const MapFogMetaData& MapFogInventory::GetMapFogTable(int32_t zoneId) const {
  static const MapFogMetaData kNone;
  const MapfogTable* table = zones_.Find(zoneId);
  return table && table->MetaData ? *table->MetaData : kNone;
}

}  // namespace ClientLib
