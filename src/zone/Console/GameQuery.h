// Lets tools look into the running zone: maps, objects, the ground, behaviour trees. Questions and the few that
// change something at once belong to the engine's thread; MediateMsg, Kill and BeginInvoke are for any thread.
#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "base/Seq.h"
#include "data/IES/IESWatch.h"
#include "data/IES/MessageBase.h"
#include "zone/Fwd.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

class GameEngine;

namespace Accessibility {

// All 0 stands for no object.
struct FOLocation {
  int32_t zoneId = 0, channel = 0, fieldObjectHandle = 0;
  friend bool operator==(const FOLocation&, const FOLocation&) = default;
};

// Triangles: three numbers for each vertex, and three indices for each polygon, even if it has more corners.
struct NavMeshVizData {
  std::vector<float> vb;
  std::vector<int32_t> ib;
  Vec2 offset, size;
};

class GameQuery {
 public:
  struct SectorMetrics {
    double cellSize;
    int32_t sectorGridWidth, sectorGridHeight;
  };
  struct SectorInfo {
    int32_t foCount, clientCount;
  };

  explicit GameQuery(GameEngine& engine) : engine_(engine) {}

  // No question makes a map. A map or object that doesn't exist gives an empty answer.
  Seq<FieldMap::Descriptor> QueryFieldMapDescriptor() const;
  Seq<std::pair<int32_t, int32_t>> QueryRunningZoneAndChannels() const;
  Seq<FieldObject::Descriptor> QueryFieldObjects(int32_t zoneId, int32_t channel) const;
  Seq<std::pair<int32_t, Str>> QueryFieldObjectHandleAndNames(int32_t zoneId, int32_t channel) const;
  // The map's own values, not those of its row.
  IES::PropertyList QueryFieldMapProperties(int32_t zoneId, int32_t channel) const;
  std::optional<NavMeshVizData> QueryNavMeshVizData(int32_t zoneId, int32_t channel) const;
  std::optional<SectorMetrics> QuerySectorMetrics(int32_t zoneId, int32_t channel) const;
  std::optional<SectorInfo> QuerySectorInfo(int32_t zoneId, int32_t channel, int32_t ix, int32_t iy) const;
  double QueryTimestamp() const;
  Seq<Ptr<IESClass>> GetMongenData() const;

  Ptr<FieldObject> GetFieldObject(const FOLocation& location) const;
  FOLocation GetFieldObjectLocation(int32_t handle) const;
  FOLocation GetAnyPCFOLocation() const;

  // "[NULL]" if there is no such object.
  Str QueryDisplayName(const FOLocation& location) const;
  // "[UNKNOWN]" if the object is no player.
  Str QueryPlayerName(const FOLocation& location) const;
  // The name and, on a second line, the current action.
  Str QueryFieldObjectDescription(const FOLocation& location) const;
  Seq<Sym> QueryFieldObjectIESPropertyKeys(const FOLocation& location) const;
  // A missing property is reported like any other.
  IESProperty QueryFieldObjectIESProperty(const FOLocation& location, IES::Key key) const;
  Ref<IESObject> QueryFieldObjectIES(const FOLocation& location) const;
  Str QueryFieldObjectType(const FOLocation& location) const;
  const std::type_info* QueryFieldObjectRawType(const FOLocation& location) const;
  Seq<Str> QueryFieldObjectSkillNames(const FOLocation& location) const;
  Vec2 QueryFieldObjectPosition(const FOLocation& location) const;
  bool QueryFieldObjectProperties(const FOLocation& location, IESObject& target) const;
  Seq<Str> QueryFieldObjectComponents(const FOLocation& location) const;
  Seq<RepresentData> QueryFieldObjectComponentKeyValues(const FOLocation& location, std::string_view componentName) const;
  Ptr<BehaviorTree::IBehavior> QueryBehaviorTree(const FOLocation& location) const;
  Seq<Str> QueryTags(const FOLocation& location) const;
  int32_t QueryTagBits(const FOLocation& location) const;
  int32_t QueryFieldObjectLevel(const FOLocation& location) const;
  bool QueryCurrentAttack(const FOLocation& location, IESObject& target) const;
  Str QueryFieldObjectPathId(const FOLocation& location) const;
  std::optional<Vec2> QueryDest(const FOLocation& location) const;
  Seq<Ptr<TargetInfo>> QueryTargetInfos(const FOLocation& location) const;
  Str QueryFieldObjectActionState(const FOLocation& location) const;

  // `onSet` gets each change until the watch is destroyed, which must happen before the object is.
  IES::IESWatch AddIESWatch(const FOLocation& location, const IES::IESWatch::OnSet& onSet) const;
  // Spawns NPCs of a row as near to the place as the mesh allows. False if there is no such map.
  bool SpawnObject(int32_t zoneId, int32_t channel, std::string_view typeName, std::string_view name, int32_t count, Vec2 where,
                   const Seq<Ptr<IPropertyView>>& overridingProperties) const;

  // These run in the next frame. They do nothing if their object is gone by then.
  // If there is no sender, the target itself is the sender.
  void MediateMsg(const FOLocation& sender, const FOLocation& target, std::string messageId, std::shared_ptr<IES::MessageBase> body);
  void Kill(const FOLocation& location);
  void BeginInvoke(Func<void()> action);
  // Runs the queued actions; one that fails doesn't stop the others. Actions that they queue run in the next frame.
  void Update();

 private:
  GameEngine& engine_;
  std::mutex invocationListLock_;
  std::vector<Func<void()>> invocationList_;  // under the lock
};

}  // namespace Accessibility
}  // namespace ZoneServerLib
