/*
 * Makes, runs and closes the zone's maps, which live in one table from their creation until they
 * are removed. Ordinary maps are made on demand when a caller asks for a zone, dungeon maps when a
 * queue message names them; both get a navigation mesh, are put in the table and are then
 * initialised. Objects don't change maps at once: requests are queued by handle and carried out
 * after the maps have been updated. Closing goes by status, which is set first and acted on
 * afterwards, and a removed map is held until the next Update begins.
 */
#include "zone/Maps/FieldMapManager.h"

#include "base/EnumInfo.h"
#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "rules/ServiceCommon/Channel.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/UpdatePolicies.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Maps/FieldMap_Normal.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

using GameCommon::FieldMapType;
using ServerConfig::Redis::UserChoiceData;
using ServiceCommon::ChannelStatus;

namespace {

// Also the routing key under which the queue messages arrive, so a new text here would change more
// than the log.
constexpr std::string_view kLogger = "FieldMapManager";

// Unset for an unknown category, which only test zones may have.
std::optional<FieldMapType> TypeOf(IESClass& zone) {
  const Str name = zone.Category();
  const std::string_view category = name;
  FieldMapType type;
  if (TryParseEnum(category, type)) return type;
  // The two exceptions only keep the log quiet; the result is unset for them as well.
  if (category.find("test") == category.npos && category.find("keep") == category.npos)
    Logger::Log::Error(kLogger, "zone class has wrong category - {0}, Not matching with enum FieldMapType", category);
  return {};
}

// Throws for an unknown id, so callers can use the reference without a check.
IESClass& ZoneOf(int32_t zoneId) {
  if (const auto zone = IES::IESTableManager::GetClass("Zone", zoneId)) return *zone;
  throw KeyNotFoundError(Format("The table \"Zone\" has no class {0}.", zoneId));
}

// Loads the mesh on each call, so two channels of one zone have separate NavInfo objects. A
// failure throws before the caller has registered a map.
Ref<PathFinder::NavInfo> InitNavMesh(GameEngine& engine, const Str& scene) {
  const Str file = engine.ProbeForModule<FileSystemProvider>()->GetAbsPath(Format("shared_client_zone/zone_navmesh/{0}.bytes", scene));
  const auto navInfo = Ref<PathFinder::NavInfo>::New();
  if (!navInfo->Initialize(file, PathFinder::NavInfo::MaxFieldObjectCount)) throw Error(Format("no navigation mesh : {0}", file));
  return navInfo;
}

}  // namespace

FieldMapManager::FieldMapManager(GameEngine& engine, Ptr<Threading::IUpdatePolicy<FieldMapManager>> updatePolicy)
    : engine_(engine), updatePolicy_(updatePolicy) {
  engine.MockMQ()->EnrollRoutingKey(kLogger, [this](std::string_view text, const std::any& obj) { MessageCallback(text, obj); });
}

// Defined here, where ChannelInfo is a complete type; the header only declares it.
FieldMapManager::~FieldMapManager() = default;

// The frame.

void FieldMapManager::Update(double elapsedTime) {
  // Lets go of the maps removed since the last Update began. Those removed later in this frame
  // stay until the next one.
  closed_.clear();
  if (updatePolicy_)
    updatePolicy_->Update(*this, elapsedTime);
  else
    Threading::InlineFieldMapUpdater<FieldMapManager>().Update(*this, elapsedTime);
  UpdateInOut();
  Report();
  // Comes before CloseUnneeded, so a wait from GetOrWaitFieldMap can still find a map that closes
  // in this frame.
  promiseTimer_.Update(elapsedTime);
  CloseUnneeded();
}

void FieldMapManager::Report() {
  constexpr int32_t kMaxSkipFrames = 60;
  // Sixty calls only count and the 61st rebuilds the list. Until the first rebuild the list is
  // empty, and later it can lag behind maps_ by that many frames.
  if (skippedFrames_ < kMaxSkipFrames) {
    ++skippedFrames_;
    return;
  }
  skippedFrames_ = 0;
  report_ = empty;
  // Maps are listed whatever their status, which goes into the entry; only instance zones are left
  // out.
  for (const auto& [code, map] : maps_)
    if (!map->IsInstanceZone()) report_.Add({map->Status, map->ClassId(), map->ChannelId(), map->Clients().Count()});
}

void FieldMapManager::CloseUnneeded() {
  // Seconds without a client after which a map closes. The second is for dungeons, and as long as clients wait for one.
  constexpr double kNoClientMapLifeTime = 60, kUnusedDungeonLifeTime = 100;
  // Statuses change during the loop below, and this check sees that. If a zone has two maps, both
  // empty for 70 seconds, the first is marked, and the second then finds no open sibling and
  // stays.
  const auto hasOpenSibling = [this](const MapPtr& map) {
    for (const auto& [code, other] : maps_)
      if (other != map && other->ClassId() == map->ClassId() && other->Status == ChannelStatus::Open) return true;
    return false;
  };
  for (const auto& [code, map] : maps_) {
    if (map->Status != ChannelStatus::Open || map->AnyClient()) continue;
    if (map->IsInstanceZone()) {
      // With its script running, a dungeon closes in the first frame without clients. Otherwise it
      // is kept until NoClientTime passes 100.
      if (map->IsRunningScript() || map->NoClientTime > kUnusedDungeonLifeTime) map->Status = ChannelStatus::Close_EndScript;
    } else if (map->NoClientTime > kNoClientMapLifeTime && hasOpenSibling(map)) {
      map->Status = ChannelStatus::Close_NoClient;
    }
  }
  std::vector<Str> closed;
  // Also picks up maps that got a closing status elsewhere, not just those marked above.
  for (const auto& [code, map] : maps_)
    if (map->Status == ChannelStatus::Close_EndScript || map->Status == ChannelStatus::Close_NoClient) closed.push_back(code);
  // Works from copied codes, because Remove erases from maps_ and must not do so while that table
  // is being walked.
  for (const Str& code : closed) Remove(code);
}

// Finding and making maps.

Str FieldMapManager::CodeOf(int32_t zoneId, int32_t channel) const {
  // The daemon's id is part of the code, so a zone and channel number alone name a channel of this
  // daemon.
  return ServiceCommon::ChannelCodeParser::Parse(engine_.DaemonId(), zoneId, channel);
}

FieldMapManager::MapPtr FieldMapManager::TryGetByChannel(int32_t zoneId, int32_t channel) const {
  const MapPtr* map = maps_.Find(CodeOf(zoneId, channel));
  return map ? *map : nullptr;
}

FieldMapManager::MapPtr FieldMapManager::GetOrInit(int32_t zoneId, int32_t channel) {
  if (auto map = TryGetByChannel(zoneId, channel)) return map;
  // Outside a local engine this is logged as an error, but the map is still made.
  if (!engine_.IsLocal())
    Logger::Log::Error(kLogger,
                       "생성을 존서버에서 해서 채널의 핸들이 없습니다. The zone has made the map itself, so its channel has no handle.");
  return CreateAndInit(zoneId);
}

namespace {

// Counts one reserved place for its lifetime and keeps the map alive meanwhile. It must not be
// copied: a copy would give back a place that it never took.
struct ReservedPlace {
  const FieldMapManager::MapPtr Map;
  explicit ReservedPlace(const FieldMapManager::MapPtr& map) : Map(map) { Map->AddReserveClient(); }
  ~ReservedPlace() { Map->RemoveReserveClient(); }
};

}  // namespace

FieldMapManager::MapPtr FieldMapManager::GetOrInitFieldMap(int32_t zoneId) {
  const MapPtr map = GetOrInitFieldMapForTest(zoneId);
  // The pointer leads to the map but shares ownership of the ReservedPlace, so the place is given
  // back when its last copy goes. Two calls that get the same map hold two separate places.
  return MapPtr(std::make_shared<ReservedPlace>(map), map.get());
}

FieldMapManager::MapPtr FieldMapManager::GetOrInitFieldMapForTest(int32_t zoneId) {
  // The first map in table order that accepts players is taken. A new channel is made only when
  // each map of the zone is full or not open.
  for (const auto& [code, map] : maps_)
    if (map->ClassId() == zoneId && map->PlayerAcceptable()) return map;
  return CreateAndInit(zoneId);
}

// The code is captured by value, since the caller's string may be gone before the wait ends.
Promise<FieldMapManager::MapPtr> FieldMapManager::GetOrWaitFieldMap(const Str& channelCode) {
  constexpr float kLongestWait = 100;
  // The manager's own timer, so that the waits end with it.
  return promiseTimer_
      .WaitUntil([this, channelCode](const TimeData& time) { return time.ElapsedTime > kLongestWait || maps_.contains(channelCode); })
      .Then([this, channelCode]() -> MapPtr {
        // The wait ends by success or by timeout, so the table decides which it was. A map that
        // turned up at the last moment still counts.
        if (const MapPtr* map = maps_.Find(channelCode)) return *map;
        constexpr std::string_view kError = "Timeout:waiting dungeon";
        Logger::Log::Error("GetOrWaitFieldMap", kError);
        throw Error(kError);
      });
}

FieldMapManager::MapPtr FieldMapManager::CreateAndInit(int32_t zoneId) {
  const MapPtr map = CreateFieldMap(ZoneOf(zoneId));
  if (!map) throw InvalidOperationError(Format("The zone {0} is no ordinary one.", zoneId));
  InitFieldMap(*map);
  return map;
}

FieldMapManager::MapPtr FieldMapManager::CreateFieldMap(IESClass& zone) {
  // A category that TypeOf can't match counts as an ordinary zone, so test zones get a map too.
  if (TypeOf(zone).value_or(FieldMapType::Zone) != FieldMapType::Zone) return nullptr;
  // Loaded before a channel number is drawn, so a missing mesh uses up no number.
  const auto navInfo = InitNavMesh(engine_, zone.GetString("Scene"));
  // Each zone counts for itself: its first map gets 1, the next 2. Numbers of closed channels are
  // not given out again, not even after Clear.
  const int32_t channelId = engine_.IsLocal() ? 0 : ++lastChannelIds_[zone.ClassId()];
  const auto map = std::make_shared<FieldMap_Normal>(engine_, navInfo, zone, channelId);
  maps_.TryAdd(map->ChannelCode(), map);
  return map;
}

// Called after the map has been offered to maps_, so that Init and whoever hears of the change can
// look it up there.
void FieldMapManager::InitFieldMap(FieldMap& map) {
  map.Init();
  engine_.InvokeOnZoneChannelChanged();
}

// Dungeons.

void FieldMapManager::MessageCallback(std::string_view text, const std::any& obj) {
  // The dot separates the fields, so neither the dungeon name nor the code may contain one.
  // "AddDungeon.D1.3-1001-2.4" gives the dungeon D1, the code 3-1001-2 and the count 4.
  const auto fields = Split(text, '.');
  if (fields[0] != "AddDungeon") return;
  if (fields.size() < 4) throw FormatError(Format("\"{0}\" lacks a field.", text));
  // Only an error about the channel code ends here. Others, such as a missing navigation mesh, go
  // on to whoever delivered the message.
  try {
    AddDungeonInstance(fields[1], fields[2], fields[3], obj);
  } catch (const FieldMapChannelCodeException& error) {
    Logger::Log::Error(kLogger, "MessageCallback.{0} {1}", fields[0], error.what());
  }
}

void FieldMapManager::AddDungeonInstance(std::string_view dungeonName, const Str& channelCode, std::string_view userCount,
                                         const std::any& userChoices) {
  constexpr std::string_view kCaller = "AddDungeonInstance";
  const auto dungeon = IES::IESTableManager::GetClass("Dungeon", dungeonName);
  if (!dungeon) return Logger::Log::Error(kCaller, "not found dungeon - {0}", dungeonName);
  const Str zoneName = dungeon->GetString("ZoneName");
  const auto zone = IES::IESTableManager::GetClass("Zone", zoneName);
  if (!zone) return Logger::Log::Error(kCaller, "not found zone - {0}, {1}", dungeonName, zoneName);
  ParseInt32(userCount);  // only checked: the players come from the choices
  // The pointer form of any_cast gives null instead of throwing when the message carries nothing
  // or another type. The dungeon then gets an empty list.
  const auto* choices = std::any_cast<Seq<UserChoiceData>>(&userChoices);
  if (const auto map = CreateDungeonMap(channelCode, *zone, *dungeon, choices ? *choices : Seq<UserChoiceData>(empty))) InitFieldMap(*map);
}

FieldMapManager::MapPtr FieldMapManager::CreateDungeonMap(const Str& channelCode, IESClass& zone, IESClass& dungeon,
                                                          const Seq<UserChoiceData>& userChoices) {
  // An unset category is refused here, whereas CreateFieldMap lets it pass as an ordinary zone.
  if (TypeOf(zone) != FieldMapType::Dungeon) return nullptr;
  const auto fail = [](const Str& error) {
    Logger::Log::Error(kLogger, "{0}", error);
    return nullptr;
  };
  if (channelCode.empty()) return fail("channelCode is null or empty");
  const auto parts = Split(channelCode, '-');
  int32_t channelId;
  // The third part is the channel number: 3-1001-2 gives 2. Further parts are not looked at.
  if (parts.size() < 3 || !TryParse(parts[2], channelId)) return fail(Format("channelCode is wrong value : {0}", channelCode));
  const auto navInfo = InitNavMesh(engine_, zone.GetString("Scene"));
  const auto map = std::make_shared<FieldMap_Dungeon>(engine_, navInfo, zone, channelId, dungeon, userChoices);
  // The key is the map's own code, so a wait for the requested code ends only if the two are
  // equal.
  maps_.TryAdd(map->ChannelCode(), map);
  return map;
}

// Closing maps.

bool FieldMapManager::Remove(const Str& channelCode) {
  const MapPtr* found = maps_.Find(channelCode);
  if (!found) {
    Logger::Log::Warn(kLogger, "Remove Fail. Not found channel {0}", channelCode);
    return false;
  }
  // Must come before the erasure: maps_ may hold the last reference, and found can't be used
  // afterwards.
  const MapPtr& map = closed_.emplace_back(*found);
  maps_.Remove(channelCode);
  // The map is already out of the table, so a lookup by code from within Exit doesn't find it.
  map->Exit();
  engine_.InvokeOnZoneChannelChanged();
  return true;
}

bool FieldMapManager::Remove(int32_t zoneId, int32_t channel) { return Remove(CodeOf(zoneId, channel)); }

int32_t FieldMapManager::RemoveUnusedMaps(int32_t zoneIdToKeep) {
  constexpr double kUnusedSeconds = 10;
  std::vector<Str> unused;
  for (const auto& [code, map] : maps_) {
    // A player is about to enter a dungeon that hasn't begun.
    const bool isAwaited = map->IsInstanceZone() && !map->IsRunningScript();
    // No open sibling is needed here, unlike in CloseUnneeded, so a zone can lose its last map.
    // The next request for the zone makes a new one.
    if (map->ClassId() != zoneIdToKeep && !map->AnyClient() && !isAwaited && map->Clients().UnchangedSeconds() > kUnusedSeconds)
      unused.push_back(code);
  }
  for (const Str& code : unused) Remove(code);
  return static_cast<int32_t>(unused.size());
}

void FieldMapManager::Clear() {
  // The table is emptied before the first Exit, so code that runs in it finds none of these maps,
  // and a map it adds is not closed by this loop.
  for (const auto& [code, map] : std::exchange(maps_, {})) closed_.emplace_back(map)->Exit();
  engine_.InvokeOnZoneChannelChanged();
}

// All maps.

void FieldMapManager::ForEach(const Func<void(FieldMap&)>& action) {
  // A copy, because the action may close maps and open new ones.
  std::vector<MapPtr> maps;
  // The copied pointers also keep the maps alive: one that an earlier action removes is still
  // visited.
  for (const auto& [code, map] : maps_) maps.push_back(map);
  for (const auto& map : maps) action(*map);
}

void FieldMapManager::BroadcastPacket(const Packet::PKS_BASE& packet) {
  for (const auto& [code, map] : maps_) map->BroadcastPacket(packet);
}

// Walks maps_ itself, unlike ForEach, so a map's handler must not add or remove maps.
void FieldMapManager::OnReloadXmlData(std::string_view fullPath) {
  for (const auto& [code, map] : maps_) map->OnReloadXmlData(fullPath);
}

// Entering and leaving.

void FieldMapManager::EnterMap(int32_t zoneId, int32_t channel, const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg) {
  // The first request for a handle wins; a second one before the next UpdateInOut is logged and
  // dropped. The message is copied, as the caller's may not last until then.
  if (!entering_.TryAdd(fo->Handle(), {zoneId, channel, fo, msg ? std::optional(*msg) : std::nullopt}).second)
    Logger::Log::Error(kLogger, "EnterMap dup req");
}

// Exits have their own table, so an object can queue an exit and an entry in one frame and so
// change maps. The token shares ownership, which keeps the object alive until its turn.
void FieldMapManager::ExitMap(int32_t zoneId, int32_t channel, FieldObject& fo, bool returnPool) {
  if (!leaving_.TryAdd(fo.Handle(), {zoneId, channel, fo.shared_from_this(), returnPool}).second)
    Logger::Log::Error(kLogger, "LeaveMap dup req");
}

void FieldMapManager::UpdateInOut() {
  // Entries and exits that are requested meanwhile wait for the next frame. A failure ends only that object's turn.
  const auto carryOut = [this](const auto& token, int32_t handle, const auto& act) {
    try {
      if (const auto map = TryGetByChannel(token.zoneId, token.channelId)) act(*map);
      // The token's type tells the two uses apart. The handle goes into the first list for an exit
      // and into the second for an entry.
      constexpr bool isLeaving = std::is_same_v<std::decay_t<decltype(token)>, RemoveToken>;
      engine_.InvokeOnFieldObjectListChanged(token.zoneId, token.channelId, isLeaving ? Seq<int32_t>{handle} : Seq<int32_t>(),
                                             isLeaving ? Seq<int32_t>() : Seq<int32_t>{handle});
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "{0}", error.what());
    }
  };
  // Swapping in an empty table first means that an exit requested during the loop doesn't alter
  // what is being walked. An entry requested here is still picked up by the loop below, in the
  // same call.
  for (const auto& [handle, token] : std::exchange(leaving_, {}))
    carryOut(token, handle, [&](FieldMap& map) { map.Remove(*token.fo, token.returnPool); });
  for (auto& [handle, token] : std::exchange(entering_, {}))
    carryOut(token, handle, [&](FieldMap& map) {
      // The object may have been disposed of meanwhile.
      if (token.fo->Handle() == handle) map.Add(*token.fo, token.msg ? &*token.msg : nullptr);
    });
}

}  // namespace ZoneServerLib
