// The running maps by channel code. Each frame the manager steps them, then moves those
// who leave and enter, then closes what nobody needs any more.
#pragma once

#include <any>
#include <memory>

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Promise.h"
#include "base/Seq.h"
#include "zone/Objects/Fwd.h"

namespace ServiceCommon {
struct ChannelInfo;
}

namespace ZoneServerLib {

class FieldMapManager {
 public:
  using MapPtr = std::shared_ptr<FieldMap>;

  explicit FieldMapManager(GameEngine& engine);
  ~FieldMapManager();

  const OrderedMap<Str, MapPtr>& Maps() const { return maps_; }
  // Brought up to date about once a second.
  const Seq<ServiceCommon::ChannelInfo>& ReportDataList() const;
  void Update(double elapsedTime);
  void UpdateInOut();

  // Null if there is none.
  MapPtr TryGetByChannel(int32_t zoneId, int32_t channel) const;
  MapPtr GetOrInit(int32_t zoneId, int32_t channel);
  // With a place reserved for the client that is to enter.
  MapPtr GetOrInitFieldMap(int32_t zoneId);
  MapPtr GetOrInitFieldMapForTest(int32_t zoneId);
  // Waits until it is there.
  Promise<MapPtr> GetOrWaitFieldMap(const Str& channelCode);
  MapPtr CreateFieldMap(IESClass& zone);
  void InitFieldMap(FieldMap& map);
  MapPtr CreateAndInitFieldMap(IESClass& zone);
  void AddDungeonInstance(const Str& dungeonName, const Str& channelCode, const Str& userCount, const std::any& userChoices);
  bool Remove(const Str& channelCode);
  bool Remove(int32_t zoneId, int32_t channel);
  // Those without players, except the zone's.
  int32_t RemoveUnusedMaps(int32_t zoneIdToKeep);
  void Clear();

  void ForEach(const Func<void(FieldMap&)>& action);
  void BroadcastPacket(const Packet::PKS_BASE& packet);
  void OnReloadXmlData(std::string_view fullPath);

  // Carried out once all maps are stepped, those who leave first.
  void EnterMap(int32_t zoneId, int32_t channel, const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg);
  void ExitMap(int32_t zoneId, int32_t channel, FieldObject& fo, bool returnPool);

 private:
  GameEngine& engine_;
  OrderedMap<Str, MapPtr> maps_;
};

}  // namespace ZoneServerLib
