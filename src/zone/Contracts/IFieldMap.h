// A running map. Its properties are those of the zone's row and what its script adds.
//
// Lists come in the map's order and stay as they are when objects come and go.
// "In range" means nearer than the range and the object's radius together.
#pragma once

#include "base/Dict.h"
#include "base/Func.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "data/IES/MessageTarget.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFieldMap : public IMessageTarget {
 public:
  // Null if it is no dungeon. Ask this, never the type: every map can serve as both.
  virtual Ptr<IDungeonMap> AsDungeonMap() { return {}; }

  // Daemon, zone and channel: "0-1001-2".
  virtual Str ChannelCode() { return {}; }
  // Seconds that the map has run.
  virtual double Time_Total() { return {}; }
  // A map of its own for one group of players.
  virtual bool IsInstanceZone() { return {}; }
  Ptr<IGameEngine> GetEngine() { return EngineView(); }
  virtual Ptr<FieldBossData> FieldBossInfo() { return {}; }
  virtual Ptr<FieldMapCheatData> CheatData() { return {}; }
  virtual void Update(double elapsedTime) {}

  // The ground.
  virtual Ptr<PathFinder::NavInfo> NavInfo() { return {}; }
  virtual bool IsWalkableAt(Vec3 pos) { return {}; }
  virtual bool IsWalkableAt(Vec2 pos) { return {}; }
  virtual bool CalcNearNavPoint(const PathFinder::NavigationPoint& centerPos, PathFinder::NavigationPoint& nearest,
                                bool suppressWarning = false) {
    return {};
  }
  virtual bool FindRandomPointAroundCircle(const PathFinder::NavigationPoint& centerPos, double radius,
                                           PathFinder::NavigationPoint& resultPos, bool suppressWarning = false) {
    return {};
  }
  virtual Vec2 GetRandomPointAroundCircle(Vec2 centerPos, double min, double max) { return {}; }

  // One object. Null if it isn't here, or about to move to another map.
  virtual Ptr<IFieldObject> GetFieldObject(int32_t handle) { return {}; }
  virtual Ptr<IFieldObject> GetFieldObject(const Func<bool(IFieldObject&)>& predicate) { return {}; }
  // The one whose body covers the place.
  virtual Ptr<IFieldObject> GetOccupyingObjectAt(Vec2 pos) { return {}; }

  // Many objects.
  virtual Seq<Ptr<IFieldObject>> GetFieldObjects() { return {}; }
  virtual Seq<Ptr<IFieldObject>> GetFieldObjects(const Func<bool(IFieldObject&)>& predicate) { return {}; }
  virtual int32_t GetFieldObjectsCount(const Func<bool(IFieldObject&)>& predicate) { return {}; }
  virtual Seq<Ptr<IPC>> GetFieldPlayer() { return {}; }
  virtual Seq<Ptr<IFieldObject>> EnumerateObjectsInRange(Vec2 center, double range) { return {}; }
  virtual Seq<Ptr<IFieldObject>> GetAliveFieldObjects(Vec2 center, double range, const Func<bool(IFieldObject&)>& predicate = {}) {
    return {};
  }
  virtual Seq<Ptr<IFieldChar>> EnumerateFC(Vec2 center, double range) { return {}; }
  virtual int32_t EnumerateFCCount(Vec2 center, double range) { return {}; }
  virtual Seq<Ptr<IPC>> EnumeratePC(Vec2 center, double range) { return {}; }
  virtual int32_t EnumeratePCCount(Vec2 center, double range) { return {}; }
  // Every object in range, not only NPCs.
  virtual Seq<Ptr<IFieldChar>> EnumerateNPC(Vec2 center, double range) { return {}; }
  virtual Seq<Ptr<IFieldObject>> EnumerateFieldItem(Vec2 center, double range) { return {}; }
  virtual void ForEachFieldObjectInArea(const Util::AreaDefiner& area, const Func<void(IFieldObject&)>& method) {}
  // Until the function returns false. The second one takes all objects of the sectors that the range touches.
  virtual void ForEachFieldObject(const Func<bool(IFieldObject&)>& visit) {}
  virtual void ForEachFieldObjectInRange(Vec2 center, double range, const Func<bool(IFieldObject&)>& visit) {}

  // The grid of sectors.
  virtual int32_t SectorSize() { return {}; }
  virtual void GetSectorCoordinate(Vec2 position, int32_t& i, int32_t& j) {}

  // Objects come with the message that announces them, and leave at the end of the frame.
  virtual void AddFieldObject(Ptr<IFieldObject> fo, Ptr<EnteredMapMessage> msg = {}) {}
  virtual void RemoveFieldObject(Ptr<IFieldObject> fo) {}
  // The created object, null if that failed.
  virtual Ptr<IFieldObject> AddFieldSkill(Ptr<IFieldObject> owner, Ptr<ISkillData> skill, std::string_view skillObjectName,
                                          const Ref<SkillUseInfo>& sui) {
    return {};
  }
  virtual Ptr<IFieldObject> AddFieldSkill(Ptr<IFieldObject> owner, Ptr<IESClass> skillClass, const Ref<SkillPropertyInfo>& skillPropInfo,
                                          std::string_view skillObjectName, const Ref<SkillUseInfo>& sui) {
    return {};
  }
  // As near to the position as the mesh allows. The model is for those that look like a character.
  virtual Ptr<IFieldObject> AddSummonFieldObject(Ptr<IFieldObject> owner, Ptr<IESClass> baseClass, Vec2 position, Vec2 lookdir,
                                                 Ptr<IPropertyView> overridingProperties, Ptr<GameCommon::FieldObjectModelInfo> modelInfo) {
    return {};
  }
  // How to move the skill object out of the map's colliders.
  virtual Vec2 IsInCollisionArea(Ptr<IFieldChar> user, Ptr<IFieldObject> skill) { return {}; }

  // Monsters in waves. The overrides are set before and after the monsters' scripts begin.
  virtual void CreateWaveAroundObj(int32_t objectHandle, std::string_view waveName, const Seq<Str>& additionalTag, double rangeMin,
                                   double rangeMax, const Dict<Str, IESProperty>& preOverrideProps,
                                   const Dict<Str, IESProperty>& overrideProps) {}
  virtual void RemoveWavesByTag(const Seq<Str>& additionalTags) {}
  virtual void RemoveMinionsByOwnerHandle(int32_t ownerHandle) {}

  // Areas that skills are about to hit, for those who want to step out of them.
  virtual void AddSkillArea(const SkillArea& area) {}
  virtual bool IsTargetOnTheSkillArea(int32_t skillOwnerHandle, Vec2 skillOwnerLookDir, Vec2 targetPos, double targetRadius,
                                      Str& skillObjKey, double& totalHitTime) {
    return {};
  }
  virtual bool TryGetSkillArea(std::string_view skillObjKey, Vec2& position, double& offset, double& range) { return {}; }

  // A notice of the table, for everyone on the map or near an object.
  virtual void BroadcastNotice(std::string_view noticeMsgName, const Seq<Str>& args) {}
  virtual void BroadcastNotice(int32_t handle, std::string_view noticeMsgName, const Seq<Str>& args) {}
  virtual void BroadcastNotice_InRange(Ptr<IFieldObject> fo, std::string_view noticeMsgName, const Seq<Str>& args) {}
  // Adds a property of the map to those that clients are told of.
  virtual void AddPacketProperty(std::string_view name) {}

 protected:
  // Behind GetEngine, which the implementing class declares anew with a closer type.
  virtual Ptr<IGameEngine> EngineView() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
