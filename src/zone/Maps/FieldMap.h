// One running channel of a zone: its objects, players and sectors, its frame, its
// collisions and skill areas, its monsters. Normal maps and dungeons derive from it.
//
// Objects come and go at the end of a frame, so every pass over them is a plain loop.
#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <vector>

#include "base/DateTime.h"
#include "base/Event.h"
#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Sym.h"
#include "data/IES/MessageTarget.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "rules/ServiceCommon/Fwd.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Contracts/FieldMapCheatData.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/SkillArea.h"
#include "zone/Engine/PerformanceCollector.h"
#include "zone/Fwd.h"
#include "zone/Maps/FieldLookups.h"
#include "zone/Maps/MapFog.h"
#include "zone/Maps/Sector.h"

namespace Packet::Message {
struct PKS_ZC_FIELDMAP_IES;
}

namespace ZoneServerLib {

// When a map updates its objects.
ENUM(FieldMapUpdateCondition, int32_t, Invalid, ServerDefault, Always, EntityExists, ClientExists);

class FieldMap : public IMessageTarget {
 public:
  static constexpr int32_t InvalidHandle = 0;

  struct Descriptor {
    Str name;
    int32_t classId;
    Str className;
    int32_t channel;
    Str channelCode;
    int32_t fo_count, pc_count;
    double pc_unchanged_seconds;
    ServiceCommon::ChannelStatus status;
  };

  GameCommon::FieldMapType FieldMapType{};
  ServiceCommon::ChannelStatus Status{};
  FieldMapUpdateCondition UpdateCondition = FieldMapUpdateCondition::Always;
  int32_t ClientCountLimit = 0;  // 0: no limit
  // Seconds without a client and without a reserved place.
  double NoClientTime = 0;
  double ScriptUpdateTimer = 0;
  bool IsAutoField = false, IsInited = false, CollisionEnabled = true;
  // Raised for each object that has entered, and for each that has left.
  base::Event<Ptr<FieldObject>> FieldObjectEntered, FieldObjectLeave;

  FieldMap(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId);
  ~FieldMap();

  // Called once, after the construction.
  virtual void Init();
  virtual void InitScript();
  // Removes everything from the map, which can't be used afterwards.
  void Exit();
  void OnReloadXmlData(std::string_view fullPath);
  virtual Ptr<IESTable> GetGenTable();
  virtual Vec3 GetStartPosition(int32_t playerCount, int32_t classId, Ptr<FieldObject> fo);

  // Null if it is no dungeon.
  virtual Ptr<FieldMap_Dungeon> AsDungeonMap() { return {}; }
  Ptr<GameEngine> GetEngine() const { return &engine_; }
  Str ToString() const override;
  Str Name() const;
  Descriptor Desc() const;
  int32_t ChannelId() const { return channelId_; }
  // Daemon, zone and channel: "0-1001-2".
  Str ChannelCode() { return channelCode_; }
  // Seconds that the map has run.
  double Time_Total() { return time_; }
  // Whether the map is for one group of players only.
  virtual bool IsInstanceZone();
  // False once a dungeon's script has ended; the manager then closes the map.
  virtual bool IsRunningScript() { return true; }
  Str Script() const;
  double ScriptUpdateTime() const;
  PathFinder::NavigationPoint BeginPos();
  Vec2 LookPos() const;
  int32_t XBegin() const;
  int32_t YBegin() const;
  Ptr<FieldBossData> FieldBossInfo() { return &fieldBoss_; }
  Ptr<FieldMapCheatData> CheatData() { return &cheats_; }
  World::MongenManager& MongenManager() { return *mongens_; }

  // The frames' times.
  const PerformanceCollector& Perf() const { return perf_; }

  // Sectors.
  int32_t SectorGridWidth() const { return gridWidth_; }
  int32_t SectorGridHeight() const { return gridHeight_; }
  int32_t SectorSize() { return Sector::Size; }
  void GetSectorCoordinate(Vec2 position, int32_t& i, int32_t& j);
  // Null outside the grid.
  Ptr<Sector> GetSector(int32_t col, int32_t row);
  Ptr<Sector> GetSector(Vec2 position);
  // In order of their rows.
  std::vector<Sector>& Sectors() { return grid_; }
  // Moves the object to the sector of its position. Outside the grid it keeps its sector.
  void UpdateSector(FieldObject& fo);
  int32_t GetSectorObjectCount(int32_t col, int32_t row);
  int32_t GetSectorClientCount(int32_t col, int32_t row);

  // The frame.
  virtual void Update(double elapsedTime);
  void UpdateNavMesh(double elapsedTime);
  // Queues the object for the end of the frame, with the message that announces it. AddFieldObjectException if the map is closed.
  void AddFieldObject(const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg = {});
  void AddFieldObject(Ptr<FieldObject> fo, Ptr<EnteredMapMessage> msg = {});
  // `returnPool`: also disposes of the object.
  void RemoveFieldObject(FieldObject& fo, bool returnPool);
  void RemoveFieldObject(Ptr<FieldObject> fo);
  void Add(FieldObject& fo, Ptr<EnteredMapMessage> msg);
  void Remove(FieldObject& fo, bool returnPool);
  // The object is on its way to another map: it stays where it is, but look-ups no longer find it.
  void MoveToOtherMapRequest(FieldObject& fo);

  // Properties that clients are told of.
  void AddPacketProperty(std::string_view name);
  const Packet::Message::PKS_ZC_FIELDMAP_IES& Packet();

  // Objects and players.
  Ptr<FieldObject> GetFieldObject(const Func<bool(FieldObject&)>& predicate);
  Ptr<FieldObject> GetFieldObject(int32_t handle) const;
  const std::vector<std::shared_ptr<FieldObject>>& Objects() const { return objects_; }
  Seq<Ptr<FieldObject>> GetFieldObjects();
  Seq<Ptr<FieldObject>> GetFieldObjects(const Func<bool(FieldObject&)>& predicate);
  int32_t GetFieldObjectsCount(const Func<bool(FieldObject&)>& predicate);
  Seq<Ptr<FieldObject>> GetAliveFieldObjects(Vec2 center, double range, const Func<bool(FieldObject&)>& predicate = {});
  // Calls the function until it returns false. The second one visits all objects of the sectors that the range touches.
  void ForEachFieldObject(const Func<bool(FieldObject&)>& visit);
  Seq<Ptr<FieldObject>> GetFieldPlayer();
  const FieldClientLookup& Clients() const { return clients_; }
  // Whether there is a client on the map, or a reserved place.
  bool AnyClient() const { return clients_.AnyClient() || ReserveClientCount() > 0; }
  // May be called from any thread.
  void AddReserveClient() { ++reserveClientCount_; }
  void RemoveReserveClient();
  int32_t ReserveClientCount() const { return reserveClientCount_; }
  bool PlayerAcceptable() const;
  virtual void OnPlayerEnter(FieldObject& fo);
  virtual void OnPlayerLeave(FieldObject& fo);
  bool ContainsMapFogData(int32_t groupId) const;
  Seq<Ptr<MapFogTile>> FindMapFogData(int32_t groupId) const;

  // Encodes the packet once, and only if there is a receiver.
  void BroadcastPacket(const Packet::PKS_BASE& packet);
  // Sends the packet to the players who see the sender.
  void BroadcastPacket_InRange(const Packet::PKS_BASE& packet, FieldObject& sender);
  // Sends a notice of the table to all players on the map, or to those near an object.
  void BroadcastNotice(std::string_view noticeMsgName, const Seq<Str>& args) { BroadcastNotice(0, noticeMsgName, args); }
  void BroadcastNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args);
  void BroadcastNotice_InRange(Ptr<FieldObject> fo, std::string_view noticeMsgName, const Seq<Str>& args);

  // Range queries.
  // The columns and rows that the square around the center touches, ends included; none if an end lies before its begin.
  void ConvertRangeToSectorRange(Vec2 center, double range, int32_t& bx, int32_t& by, int32_t& ex, int32_t& ey);
  Seq<Ptr<FieldObject>> EnumerateObjectsInRange(Vec2 center, double range);
  Seq<Ptr<FieldObject>> EnumerateFC(Vec2 center, double range);
  int32_t EnumerateFCCount(Vec2 center, double range);
  Seq<Ptr<FieldObject>> EnumeratePC(Vec2 center, double range);
  int32_t EnumeratePCCount(Vec2 center, double range);
  // Every object in range, not only NPCs.
  Seq<Ptr<FieldObject>> EnumerateNPC(Vec2 center, double range);
  Seq<Ptr<FieldObject>> EnumerateStaticNPC(Vec2 center, double range);
  Seq<Ptr<FieldObject>> EnumerateFieldItem(Vec2 center, double range);
  void ForEachFieldObjectInRange(Vec2 center, double range, const Func<bool(FieldObject&)>& visit);
  void ForEachFieldObjectInArea(const Util::AreaDefiner& area, const Func<void(FieldObject&)>& method);
  Ptr<FieldObject> SelectNearestObject(Vec2 center, double range, const Func<bool(FieldObject&)>& condition = {},
                                       const Seq<int32_t>& excluded = {});
  // The object whose body covers the place.
  Ptr<FieldObject> GetOccupyingObjectAt(Vec2 pos);

  // Collisions.
  const std::vector<FocCollider*>& ColliderList() const { return colliders_; }
  void RegisterCollider(FocCollider& collider);
  bool UnregisterCollider(FocCollider& collider);
  void UpdateCollision(double elapsedTime);
  // The movement that takes the skill object out of the map's colliders.
  Vec2 IsInCollisionArea(Ptr<FieldObject> user, Ptr<FieldObject> skill);
  Vec2 IsInCollisionArea(Vec2 startPos, double maxRange);
  // The movement from `start`, cut at the first active collider in the way.
  Vec2 RecalcPosition(FieldObject& owner, Vec2 start, Vec2 movement);

  // The ground.
  Ptr<PathFinder::NavInfo> NavInfo();
  bool IsWalkableAt(Vec3 pos);
  bool IsWalkableAt(Vec2 pos);
  bool CalcNearNavPoint(const PathFinder::NavigationPoint& centerPos, PathFinder::NavigationPoint& nearest, bool suppressWarning = false);
  bool CalcNearNavPointUnsafe(const PathFinder::NavigationPoint& centerPos, PathFinder::NavigationPoint& nearest,
                              bool suppressWarning = false);
  bool FindRandomPointAroundCircle(const PathFinder::NavigationPoint& centerPos, double radius, PathFinder::NavigationPoint& resultPos,
                                   bool suppressWarning = false);
  Vec2 GetRandomPointAroundCircle(Vec2 centerPos, double min, double max);
  // A random place on the mesh, at most `max` away. The center, with polygon 0, if there is none.
  PathFinder::NavigationPoint GetRandPos(Vec2 centerPos, double min, double max);

  // Skill areas.
  void AddSkillArea(const SkillArea& area);
  void AddSkillArea(const SkillAreaMessage& areaMsg);
  void UpdateSkillArea();
  bool IsTargetOnTheSkillArea(int32_t skillOwnerHandle, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius, Str& skillObjKey,
                              double& totalHitTime);
  static bool CheckSkillArea(const SkillArea& area, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius);
  bool TryGetSkillArea(std::string_view skillObjKey, Vec2& position, double& offset, double& range);

  // Skill objects, summons and waves.
  virtual Ptr<FieldObject> AddFieldSkill(Ptr<FieldObject> owner, const SkillData& skill, std::string_view skillObjectName,
                                         const Ref<SkillUseInfo>& sui);
  virtual Ptr<FieldObject> AddFieldSkill(Ptr<FieldObject> owner, Ptr<IESClass> skillClass, const Ref<SkillPropertyInfo>& skillPropInfo,
                                         std::string_view skillObjectName, const Ref<SkillUseInfo>& sui);
  // Placed as near to the position as the mesh allows. The model is for summons that look like a character.
  Ptr<FieldObject> AddSummonFieldObject(Ptr<FieldObject> owner, Ptr<IESClass> baseClass, Vec2 position, Vec2 lookdir,
                                        Ptr<IPropertyView> overridingProperties, Ptr<GameCommon::FieldObjectModelInfo> modelInfo);
  void RemoveMinionsByOwnerHandle(int32_t ownerHandle);
  void CreateWaveAroundTarget(int32_t senderHandle, std::string_view waveName, const Seq<Str>& additionalTags, Vec2 wavePoint);
  // Monsters in waves. The overrides are set before and after the monsters' scripts begin.
  void CreateWaveAroundObj(int32_t objectHandle, std::string_view waveName, const Seq<Str>& additionalTag, double rangeMin, double rangeMax,
                           const Dict<Str, IESProperty>& preOverrideProps, const Dict<Str, IESProperty>& overrideProps);
  Seq<Ptr<FieldObject>> CreateWaveAroundPos(IESClass& wave, const Seq<Str>& additionalTags, const Dict<Str, IESProperty>& preOverrideProps,
                                            const Dict<Str, IESProperty>& overrideProps, Vec2 center, double rangeMin, double rangeMax);
  Seq<Ptr<FieldObject>> CreateWaveByAnchor(IESClass& wave, const Seq<Str>& additionalTags, const Dict<Str, IESProperty>& preOverrideProps,
                                           const Dict<Str, IESProperty>& overrideProps, const Seq<Ptr<IESClass>>& anchors, Vec2 position,
                                           double rangeMin, double rangeMax);
  void RemoveWavesByTag(const Seq<Str>& additionalTags);

 protected:
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

  // Of a dungeon: runs instead of the script's update. The map's age counts only then.
  Func<void(double)> sequenceUpdates_;
  double mapAge_ = 0;
  // The time at which clients that are still in the dungeon are disconnected.
  std::optional<double> dungeonUserOutTime_;  // by the boot clock

 private:
  struct Addition {
    std::shared_ptr<FieldObject> fo;
    std::optional<EnteredMapMessage> msg;
  };
  struct Removal {
    std::shared_ptr<FieldObject> fo;
    bool returnPool;
  };

  // A collider in a collision pass.
  struct Body {
    FocCollider* collider;
    FieldObject* owner;
    Sym faction;
  };
  static void DoCollisionTestAndResponse(Body a, Body b);
  void InitSector();
  bool CheckUpdateCondition(double elapsedTime);
  void Update_ClientAroundSectors();
  void Update_FieldObjects();
  bool IsWatched(FieldObject& fo) const;
  void Update_Script();
  void Update_FieldMapPropertySync();
  void UpdateClientCountStatus();
  void DisconnectAll();
  // Runs one step of a frame, an entry or an exit. An error is logged and ends only that step.
  static void Step(const Func<void()>& step);

  void ExecuteRemoval();
  void ExecuteAddition();
  void ExecuteRemoval(FieldObject& fo, bool returnPool);
  void ExecuteAddition(const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg);
  void PutOnMesh(FieldObject& fo);
  void PropertyValueChanged(Sym name, const IESProperty& to);

  GameEngine& engine_;
  const Ref<PathFinder::NavInfo> navInfo_;
  const int32_t channelId_;
  Str channelCode_, perfName_;
  PerformanceCollector perf_;
  std::unique_ptr<Scripting::IFieldMapScript> script_;
  std::unique_ptr<World::MongenManager> mongens_;
  PathFinder::NavigationPoint beginPos_;
  FieldBossData fieldBoss_;
  FieldMapCheatData cheats_;
  double time_ = 0, step_ = 0, sleepTime_ = 0;
  bool isAnyUpdate_ = false, isTestZone_ = false;
  std::atomic<int32_t> reserveClientCount_ = 0;

  std::vector<std::shared_ptr<FieldObject>> objects_;
  // Additions, by handle, and removals that are queued for the end of the frame.
  OrderedMap<int32_t, Addition> additions_;
  std::vector<Removal> removals_;
  // Objects that left in the last frame, kept because others may still refer to them.
  std::vector<std::shared_ptr<FieldObject>> left_;
  FieldClientLookup clients_;
  FieldHandleLookup handles_;
  std::vector<Sector> grid_;
  int32_t gridWidth_ = 0, gridHeight_ = 0;
  bool isOutsideWatched_ = false;  // a client is outside the grid
  Ref<const MapFogTiles> fog_;

  // Properties that clients are told of: all in one packet for those who enter, and what changed since the last frame.
  OrderedSet<Sym> packetProperties_;
  OrderedMap<Sym, float> changedProperties_;
  std::unique_ptr<Packet::Message::PKS_ZC_FIELDMAP_IES> packet_;
  bool isPacketUpdated_ = false;
  Subscription propertyChanges_;

  std::vector<FocCollider*> colliders_;
  std::vector<Body> passiveColliders_, activeColliders_;  // as of the last pass
  std::vector<SkillArea> skillAreas_;
};

}  // namespace ZoneServerLib
