// The running maps by channel code. Each frame the manager updates them, then carries out the
// exits and entries, then closes maps that are no longer needed.
//
// A dungeon is requested by a message with the key "FieldMapManager":
// "AddDungeon.{dungeon}.{channel code}.{players}".
#pragma once

#include <any>
#include <memory>
#include <optional>
#include <vector>

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/PromiseTimer.h"
#include "base/Seq.h"
#include "services/ServerConfig/Redis.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Fwd.h"

namespace ServiceCommon {
struct ChannelInfo;
}

namespace ZoneServerLib {

namespace Threading {
template <class T>
class IUpdatePolicy;
}

class FieldMapManager {
 public:
  using MapPtr = std::shared_ptr<FieldMap>;

  // Without a policy the maps run one after the other.
  explicit FieldMapManager(GameEngine& engine, Ptr<Threading::IUpdatePolicy<FieldMapManager>> updatePolicy = {});
  ~FieldMapManager();

  const OrderedMap<Str, MapPtr>& Maps() const { return maps_; }
  // The channels that are open to everyone; updated about once a second.
  const Seq<ServiceCommon::ChannelInfo>& ReportDataList() const { return report_; }
  void Update(double elapsedTime);
  void UpdateInOut();

  // Null if there is none.
  MapPtr TryGetByChannel(int32_t zoneId, int32_t channel) const;
  // `channel` is only used to find a map: a new one gets the next number, which in the client's process is always 0.
  MapPtr GetOrInit(int32_t zoneId, int32_t channel);
  // An open map of the zone with room for a player. The place is reserved for as long as the caller holds the map.
  MapPtr GetOrInitFieldMap(int32_t zoneId);
  MapPtr GetOrInitFieldMapForTest(int32_t zoneId);
  // Waits until the map exists, up to 100 seconds.
  Promise<MapPtr> GetOrWaitFieldMap(const Str& channelCode);

  // Null for a zone of another kind. A map whose code is already taken isn't registered.
  MapPtr CreateFieldMap(IESClass& zone);
  MapPtr CreateDungeonMap(const Str& channelCode, IESClass& zone, IESClass& dungeon,
                          const Seq<ServerConfig::Redis::UserChoiceData>& userChoices);
  void InitFieldMap(FieldMap& map);
  void AddDungeonInstance(std::string_view dungeonName, const Str& channelCode, std::string_view userCount, const std::any& userChoices);

  bool Remove(const Str& channelCode);
  bool Remove(int32_t zoneId, int32_t channel);
  // Removes the maps that have had no players for some time, except those of the zone to keep. Returns their number.
  int32_t RemoveUnusedMaps(int32_t zoneIdToKeep);
  void Clear();

  void ForEach(const Func<void(FieldMap&)>& action);
  void BroadcastPacket(const Packet::PKS_BASE& packet);
  void OnReloadXmlData(std::string_view fullPath);

  // Carried out after the update of all maps, exits first.
  void EnterMap(int32_t zoneId, int32_t channel, const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg);
  void ExitMap(int32_t zoneId, int32_t channel, FieldObject& fo, bool returnPool);

 private:
  struct AddToken {
    int32_t zoneId, channelId;
    std::shared_ptr<FieldObject> fo;
    std::optional<EnteredMapMessage> msg;
  };
  struct RemoveToken {
    int32_t zoneId, channelId;
    std::shared_ptr<FieldObject> fo;
    bool returnPool;
  };

  void MessageCallback(std::string_view text, const std::any& obj);
  Str CodeOf(int32_t zoneId, int32_t channel) const;
  MapPtr CreateAndInit(int32_t zoneId);
  void Report();
  void CloseUnneeded();

  GameEngine& engine_;
  const Ptr<Threading::IUpdatePolicy<FieldMapManager>> updatePolicy_;
  OrderedMap<Str, MapPtr> maps_;
  std::vector<MapPtr> closed_;                   // closed in the last frame, and kept because others may still refer to them
  OrderedMap<int32_t, int32_t> lastChannelIds_;  // by zone
  int32_t skippedFrames_ = 0;
  Seq<ServiceCommon::ChannelInfo> report_{empty};
  base::PromiseTimer promiseTimer_;
  // By handle.
  OrderedMap<int32_t, AddToken> entering_;
  OrderedMap<int32_t, RemoveToken> leaving_;
};

}  // namespace ZoneServerLib
