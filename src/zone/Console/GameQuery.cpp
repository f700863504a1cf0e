/*
 * Answers questions about the running zone by looking things up anew on each call. Questions about
 * one object go through GetFieldObject, which finds the map and then the handle, so callers can
 * hold an FOLocation instead of the object. Names build on each other: the description uses the
 * display name, which falls back on the player's name. Work from other threads is collected in a
 * list under a lock; it takes effect only when Update fetches the list and runs it.
 */
#include "zone/Console/GameQuery.h"

#include <utility>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/TypeName.h"
#include "navigation/Meshwalk/Agent.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/RepresentData.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::Accessibility {

static Str AsText(Vec2 value) { return Format("({0}, {1})", value.X, value.Y); }

// Maps.

Seq<FieldMap::Descriptor> GameQuery::QueryFieldMapDescriptor() const {
  Seq<FieldMap::Descriptor> result{empty};
  for (const auto& [code, map] : engine_.FieldMapManager().Maps()) result.Add(map->Desc());
  return result;
}

Seq<std::pair<int32_t, int32_t>> GameQuery::QueryRunningZoneAndChannels() const {
  Seq<std::pair<int32_t, int32_t>> result{empty};
  for (const auto& [code, map] : engine_.FieldMapManager().Maps()) result.Add({map->ClassId(), map->ChannelId()});
  return result;
}

Seq<FieldObject::Descriptor> GameQuery::QueryFieldObjects(int32_t zoneId, int32_t channel) const {
  Seq<FieldObject::Descriptor> result{empty};
  if (const auto map = engine_.GetFieldMap(zoneId, channel, false))
    for (const auto& fo : map->Objects()) result.Add(fo->Desc());
  return result;
}

Seq<std::pair<int32_t, Str>> GameQuery::QueryFieldObjectHandleAndNames(int32_t zoneId, int32_t channel) const {
  Seq<std::pair<int32_t, Str>> result{empty};
  // The name is looked up through the location again, so that lists and single questions follow
  // the same rules for missing names.
  if (const auto map = engine_.GetFieldMap(zoneId, channel, false))
    for (const auto& fo : map->Objects()) result.Add({fo->Handle(), QueryDisplayName({zoneId, channel, fo->Handle()})});
  return result;
}

IES::PropertyList GameQuery::QueryFieldMapProperties(int32_t zoneId, int32_t channel) const {
  const auto map = engine_.GetFieldMap(zoneId, channel, false);
  return map ? map->IES()->InstanceProperties() : IES::PropertyList();
}

std::optional<NavMeshVizData> GameQuery::QueryNavMeshVizData(int32_t zoneId, int32_t channel) const {
  const auto map = engine_.GetFieldMap(zoneId, channel, false);
  const auto info = map ? map->NavInfo() : nullptr;
  // Only the tile at 0, 0, 0 is read. A map without navigation data, a query or that tile gives no
  // answer.
  const auto* tile = info && info->navMeshQuery ? info->navMeshQuery->NavMesh->GetTileAt(0, 0, 0) : nullptr;
  if (!tile) return std::nullopt;
  NavMeshVizData data;
  data.offset = Vec2(info->XOffset, info->YOffset);
  data.size = Vec2(info->Width, info->Height);
  // An index counts vertices, not numbers: index 4 means vb[12] to vb[14]. Both loops keep the
  // tile's order, on which this depends.
  for (const auto& poly : tile->Polys) data.ib.insert(data.ib.end(), poly.Verts.begin(), poly.Verts.begin() + 3);
  for (const auto& vertex : tile->Verts)
    for (const double each : {vertex.X, vertex.Y, vertex.Z}) data.vb.push_back(static_cast<float>(each));
  return data;
}

std::optional<GameQuery::SectorMetrics> GameQuery::QuerySectorMetrics(int32_t zoneId, int32_t channel) const {
  const auto map = engine_.GetFieldMap(zoneId, channel, false);
  if (!map) return std::nullopt;
  return SectorMetrics{static_cast<double>(map->SectorSize()), map->SectorGridWidth(), map->SectorGridHeight()};
}

std::optional<GameQuery::SectorInfo> GameQuery::QuerySectorInfo(int32_t zoneId, int32_t channel, int32_t ix, int32_t iy) const {
  const auto map = engine_.GetFieldMap(zoneId, channel, false);
  if (!map) return std::nullopt;
  return SectorInfo{map->GetSectorObjectCount(ix, iy), map->GetSectorClientCount(ix, iy)};
}

double GameQuery::QueryTimestamp() const { return engine_.Timestamp(); }

Seq<Ptr<IESClass>> GameQuery::GetMongenData() const {
  Seq<Ptr<IESClass>> result{empty};
  // Without an Npc table the list is empty.
  if (const auto table = IES::IESTableManager::GetTable("Npc"))
    for (const auto& row : table->Rows()) result.Add(row);
  return result;
}

// Objects.

Ptr<FieldObject> GameQuery::GetFieldObject(const FOLocation& location) const {
  // The handle is searched for only in the given map and channel. An object that has moved to
  // another map is not found with its old location; GetFieldObjectLocation gives the new one.
  const auto map = engine_.GetFieldMap(location.zoneId, location.channel, false);
  return map ? map->GetFieldObject(location.fieldObjectHandle) : nullptr;
}

static FOLocation FindFirst(GameEngine& engine, const Func<bool(FieldObject&)>& isMeant) {
  // Stops at the first match in the order of the maps, and goes through every object of every map
  // if there is none. The all-zero location then stands for no object.
  for (const auto& [code, map] : engine.FieldMapManager().Maps())
    for (const auto& fo : map->Objects())
      if (isMeant(*fo)) return {map->ClassId(), map->ChannelId(), fo->Handle()};
  return {};
}

FOLocation GameQuery::GetFieldObjectLocation(int32_t handle) const {
  return FindFirst(engine_, [handle](FieldObject& fo) { return fo.Handle() == handle; });
}
FOLocation GameQuery::GetAnyPCFOLocation() const {
  // Players are told by the id space of their properties, not by a tag or their C++ class.
  return FindFirst(engine_, [](FieldObject& fo) { return fo.IES()->IdSpace() == "PC"; });
}

Str GameQuery::QueryDisplayName(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  if (!fo) return "[NULL]";
  // The presence of the key decides, not its value: an object with an empty Name shows an empty
  // text. One without the key may end up as "[UNKNOWN]".
  return fo->ContainsKey("Name") ? fo->GetStringOrDefault("Name") : QueryPlayerName(location);
}

Str GameQuery::QueryPlayerName(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  // A missing object gives an empty text here, but "[NULL]" from QueryDisplayName, which therefore
  // checks for the object itself before it calls this.
  if (!fo) return {};
  auto sync = fo->Synchronize();
  const Str name = sync ? sync->Name() : Str();
  return name.empty() ? Str("[UNKNOWN]") : name;
}

Str GameQuery::QueryFieldObjectDescription(const FOLocation& location) const {
  const Str name = QueryDisplayName(location), state = QueryFieldObjectActionState(location);
  // Without an action state the line break is left out too.
  return state.empty() ? name : Format("{0}\n{1}", name, state);
}

Seq<Sym> GameQuery::QueryFieldObjectIESPropertyKeys(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  if (!fo) return {};
  Seq<Sym> keys{empty};
  for (const auto& [name, value] : fo->IES()->InstanceProperties()) keys.Add(name);
  return keys;
}

IESProperty GameQuery::QueryFieldObjectIESProperty(const FOLocation& location, IES::Key key) const {
  IESProperty value;
  if (const auto fo = GetFieldObject(location)) fo->IES()->TryGetMember(key, value);
  return value;
}

Ref<IESObject> GameQuery::QueryFieldObjectIES(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  if (!fo) return nullptr;
  // The caller gets a deep copy, so that changing it doesn't touch the live object. TypeName is
  // added to the copy alone.
  const auto copy = Ref<IESObject>::New();
  fo->IES()->DeepCopy(*copy);
  copy->Set("TypeName", Util::TypeName(typeid(*fo)));
  return copy;
}

Str GameQuery::QueryFieldObjectType(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  return fo ? fo->IES()->IdSpace() : Str();
}

const std::type_info* GameQuery::QueryFieldObjectRawType(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  // The dynamic class of the object. Type information lives as long as the program, so the pointer
  // stays valid after the object is gone.
  return fo ? &typeid(*fo) : nullptr;
}

Seq<Str> GameQuery::QueryFieldObjectSkillNames(const FOLocation& location) const {
  Seq<Str> names{empty};
  const auto fo = GetFieldObject(location);
  if (auto skills = fo ? fo->SkillInventory() : nullptr)
    for (const auto skill : skills->GetEnumerator()) names.Add(skill->ClassName());
  return names;
}

Vec2 GameQuery::QueryFieldObjectPosition(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  // A missing object gives a default position, which the caller can't tell from a real one;
  // GetFieldObject answers that question.
  return fo ? fo->Position() : Vec2();
}

bool GameQuery::QueryFieldObjectProperties(const FOLocation& location, IESObject& target) const {
  const auto fo = GetFieldObject(location);
  if (!fo) return false;
  target.Set("Position", AsText(fo->Position()));
  target.Set("LookDirection", AsText(fo->LookDirection()));
  target.Set("Radius", fo->Radius());
  // Objects that can't move get no MoveDirection. A target that was filled for another object
  // would keep the old entry, so callers should pass a fresh one.
  if (auto move = fo->Mobility()) target.Set("MoveDirection", AsText(move->MoveDirection()));
  return true;
}

Seq<Str> GameQuery::QueryFieldObjectComponents(const FOLocation& location) const {
  Seq<Str> names{empty};
  if (const auto fo = GetFieldObject(location))
    for (const auto& component : fo->GetCompList()) names.Add(Util::TypeName(typeid(*component)));
  return names;
}

Seq<RepresentData> GameQuery::QueryFieldObjectComponentKeyValues(const FOLocation& location, std::string_view componentName) const {
  if (const auto fo = GetFieldObject(location))
    for (const auto& component : fo->GetCompList())
      if (Util::TypeName(typeid(*component)) == componentName) return component->DataList();
  return empty;
}

Ptr<BehaviorTree::IBehavior> GameQuery::QueryBehaviorTree(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  auto host = fo ? fo->BTHost() : nullptr;
  return host ? host->BT() : nullptr;
}

Seq<Str> GameQuery::QueryTags(const FOLocation& location) const {
  Seq<Str> tags{empty};
  if (const auto fo = GetFieldObject(location))
    for (const Str& tag : fo->Tags()) tags.Add(tag);
  return tags;
}

int32_t GameQuery::QueryTagBits(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  // No bits set can mean an object without flags or no object at all; the level below uses 0 in
  // the same way.
  return fo ? fo->TagBitFlags() : 0;
}

int32_t GameQuery::QueryFieldObjectLevel(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  return fo ? fo->GetIntOrDefault("Level") : 0;
}

bool GameQuery::QueryCurrentAttack(const FOLocation& location, IESObject& target) const {
  const auto fo = GetFieldObject(location);
  if (!fo) return false;
  // The two limits are copied as numbers and the other four values as text. If there is no object,
  // the target is left untouched.
  for (const char* name : {"AreaMin", "AreaMax"}) target.Set(name, fo->GetOrDefault(name));
  for (const char* name : {"AreaShape", "AreaAngle", "AreaOffset", "AreaWidth"}) target.Set(name, fo->GetStringOrDefault(name));
  return true;
}

Str GameQuery::QueryFieldObjectPathId(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  // Both the navigator and its path agent may be missing; either gives an empty text.
  const auto agent = fo && fo->Navigator() ? fo->Navigator()->PathAgent() : nullptr;
  return agent ? Format("{0}", agent->Agent()->agentId) : Str();
}

std::optional<Vec2> GameQuery::QueryDest(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  auto move = fo ? fo->Mobility() : nullptr;
  // Only a move towards a fixed point has a destination to show. For any other kind of movement
  // the stored one is not reported. The height is dropped.
  if (!move || move->CurrentMovementType() != MovementRequestType::Dest) return std::nullopt;
  return move->Destination().Point2D();
}

Seq<Ptr<TargetInfo>> GameQuery::QueryTargetInfos(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  auto aggro = fo ? fo->AggroTable() : nullptr;
  return aggro ? aggro->GetTargetInfos() : Seq<Ptr<TargetInfo>>();
}

Str GameQuery::QueryFieldObjectActionState(const FOLocation& location) const {
  const auto fo = GetFieldObject(location);
  const auto agent = fo ? fo->ActionAgent() : nullptr;
  const auto* fsm = agent ? agent->ActionFsm() : nullptr;
  // An empty text means no object, no action agent or no state machine.
  // QueryFieldObjectDescription relies on that.
  return fsm ? EnumName(fsm->StateKey()) : Str();
}

IES::IESWatch GameQuery::AddIESWatch(const FOLocation& location, const IES::IESWatch::OnSet& onSet) const {
  const auto fo = GetFieldObject(location);
  // The watch is attached to the live properties, not to a copy, hence the rule about its
  // lifetime. A missing object gives a watch that is attached to nothing.
  return fo ? IES::IESWatch(*fo->IES(), onSet) : IES::IESWatch();
}

bool GameQuery::SpawnObject(int32_t zoneId, int32_t channel, std::string_view typeName, std::string_view name, int32_t count, Vec2 where,
                            const Seq<Ptr<IPropertyView>>& overridingProperties) const {
  const auto map = engine_.GetFieldMap(zoneId, channel, false);
  if (!map) return false;
  IES::PropertyDictionaryView early;
  // The first view that names a key wins: if one view sets a key to 10 and a later one to 20, the
  // object gets 10.
  for (const auto& view : overridingProperties)
    for (const auto& [key, value] : view->GetEnumerator())
      if (!early.ContainsKey(key)) early.Add(key, value);
  FOCreationSettings settings;
  // The settings only point to the merged properties, so these must live until the last object is
  // added.
  settings.OverridingPropertiesEarly = &early;
  PosInfo place;
  // The place is searched for once and shared, so all objects start at the same point. With a
  // count of 0 or less the search is skipped and the answer is still true.
  if (count > 0) map->CalcNearNavPoint({where, 0}, place.pos);
  for (int32_t i = 0; i < count; ++i)
    FieldMapExtensions::AddFieldObject(*map, "Npc", IES::IESTableManager::GetClass(typeName, name), place, &settings);
  return true;
}

// Actions and messages that are queued for the next frame.

void GameQuery::MediateMsg(const FOLocation& sender, const FOLocation& target, std::string messageId,
                           std::shared_ptr<IES::MessageBase> body) {
  // Keeps locations and not objects, since either object may be gone when this runs; they are
  // looked up then. The shared pointer keeps the body alive until the message has been handled,
  // because the receiver gets only a plain pointer.
  BeginInvoke([this, sender, target, messageId = std::move(messageId), body = std::move(body)] {
    const auto receiver = GetFieldObject(target), from = GetFieldObject(sender);
    if (!receiver) return;
    if (from)
      from->SendMsg(receiver, messageId, body.get());
    else
      receiver->HandleMsg(messageId, body.get());
  });
}

void GameQuery::Kill(const FOLocation& location) {
  BeginInvoke([this, location] {
    // Killing means taking the object off its map. It was just found on a map, so it has a current
    // one.
    if (const auto fo = GetFieldObject(location)) fo->CurrentMap()->RemoveFieldObject(*fo, true);
  });
}

void GameQuery::BeginInvoke(Func<void()> action) {
  // The lock covers only the push, so a calling thread never waits for actions to run.
  const std::lock_guard guard(invocationListLock_);
  invocationList_.push_back(std::move(action));
}

void GameQuery::Update() {
  std::vector<Func<void()>> actions;
  {
    const std::lock_guard guard(invocationListLock_);
    if (invocationList_.empty()) return;
    // Takes the whole list under the lock and runs it after the lock is released. An action may
    // thus call BeginInvoke itself; with the lock still held it would block on the mutex that its
    // own thread owns.
    actions.swap(invocationList_);
  }
  // The try is inside the loop, so each failure is logged and the next action still runs. Only
  // std::exception is caught, so actions must not throw other types.
  for (const auto& action : actions) try {
      action();
    } catch (const std::exception& error) {
      Logger::Log::Error("GameQuery", "{0}", error.what());
    }
}

}  // namespace ZoneServerLib::Accessibility
