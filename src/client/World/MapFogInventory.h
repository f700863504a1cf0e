// Which parts of each zone the player's family has seen. Where the player comes to a part that is still covered, the zone
// is asked to uncover it.
#pragma once

#include "base/Dict.h"
#include "base/Event.h"
#include "client/World/MapFogMetaData.h"

namespace ClientLib {

class Client;

class MapFogInventory {
 public:
  explicit MapFogInventory(Client& client) : client_(client) {}

  int32_t CurrentZoneId = 0;
  base::Event<int32_t> OnMapFogChanged;  // the zone's id

  // Reports of the zone: the fog of any zone, of the player's current one, and of a group there.
  void LoadMapFog(int32_t zoneId, bool isComplete, const Dict<int32_t, bool>& groupState);
  void InitCurMapFog(int32_t zoneId, bool isComplete, const Dict<int32_t, bool>& groupState);
  void OpenMapFogState(int32_t groupId);
  void UpdateCompleteMapFog(int32_t zoneId);
  // Another group may be asked for.
  void TurnOnUpdateFlag() { updateFlag_ = true; }
  // In each frame.
  void UpdateMapFogCollision(int32_t zoneId);
  void Clear() { zones_.clear(); }
  void ClearCurrentMapfog();

  bool IsLoadedMapFog(int32_t zoneId) const { return zones_.contains(zoneId); }
  bool IsCompletedMapFog(int32_t zoneId) const;
  bool IsZoneGroupState(int32_t zoneId, int32_t groupId) const;
  // An empty one for a zone that is unknown, or was complete from the start.
  const MapFogMetaData& GetMapFogTable(int32_t zoneId) const;

 private:
  struct MapfogTable {
    bool IsOpen = false;  // all of it
    Ref<MapFogMetaData::GroupStates> GroupStateList = Ref<MapFogMetaData::GroupStates>::New();
    Ref<MapFogMetaData> MetaData = {};

    void Load(bool isComplete, const Dict<int32_t, bool>& groupState);
    void Clear();
  };

  Client& client_;
  OrderedMap<int32_t, MapfogTable> zones_;
  bool updateFlag_ = false;
};

}  // namespace ClientLib
