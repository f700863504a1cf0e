// FieldMap: the frame, and the entry and exit of objects.
#include <algorithm>
#include <cmath>
#include <utility>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "foundation/Util/Vec3.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Combat/FocCollider.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/Mongen.h"
#include "zone/Maps/Sector.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocMapFog.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib {

using ServiceCommon::ChannelStatus;

namespace {

constexpr std::string_view kLogger = "FieldMap";
// Seconds without clients after which the objects sleep.
constexpr double kSleepGraceTick = 5;

// Calls f for each object that neither leaves nor moves to another map. An error is logged and ends only that object's turn.
template <class F>
void ForEachStaying(const std::vector<std::shared_ptr<FieldObject>>& objects, const F& visit) {
  // Goes by index and rereads the size because a visit may call Add or Remove, which change
  // objects_ at once and would invalidate an iterator. An object removed that way is held by left_
  // until the next Update, so the reference fo outlives its own turn.
  for (size_t i = 0; i < objects.size(); ++i) {
    FieldObject& fo = *objects[i];
    if (fo.IsLeaving()) continue;
    try {
      visit(fo);
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "{0}", error.what());
    }
  }
}

}  // namespace

// Fences off one part of the frame: after a std::exception the rest of that step is lost, but the
// caller goes on with the next one. State that a step must leave consistent on failure has to be
// changed before the call or outside it.
void FieldMap::Step(const Func<void()>& step) {
  try {
    step();
  } catch (const std::exception& error) {
    Logger::Log::Error(kLogger, "{0}", error.what());
  }
}

void FieldMap::Update(double elapsedTime) {
  const ChromeProfileAspect::ChromeProfileAttribute profile("FieldMap", "Update");
  // Drops the last hold on objects that left since the previous call. Until here, callers and
  // scripts could still use references to them.
  left_.clear();
  time_ += elapsedTime;
  step_ += elapsedTime;
  // A negative step_ is a delay that is worked off first: at -0.5, a call with 0.2 gives -0.3 and
  // returns, and a following call with 0.5 runs the frame with 0.2. time_ advances in both cases.
  if (step_ < 0) return;
  if (perfName_.empty()) perfName_ = ToString();
  perf_.BeginFrame(perfName_);

  NoClientTime = AnyClient() ? 0 : NoClientTime + elapsedTime;
  if (IsInstanceZone() && dungeonUserOutTime_ && *dungeonUserOutTime_ < Util::Time::GetBootTime()) {
    // Cleared before the disconnect, so that the deadline fires once even if the step throws.
    dungeonUserOutTime_.reset();
    Step([this] { DisconnectAll(); });
  }
  Step([this] { mongens_->OnUpdate(step_); });
  if (CheckUpdateCondition(elapsedTime)) Update_FieldObjects();
  // Both queues are worked off after the objects were updated, so a newcomer gets its first Update
  // in the next frame. Removals come first, so that leaving objects are out of the lists before
  // new ones enter. What the script below requests waits for the next frame.
  ExecuteRemoval();
  ExecuteAddition();
  Step([this] { Update_Script(); });
  Step([this] { Update_FieldMapPropertySync(); });
  step_ = 0;
  UpdateClientCountStatus();
  perf_.EndFrame();
}

void FieldMap::DisconnectAll() {
  // Iterates over a copy, because a disconnect may take the player out of clients_ during the
  // loop.
  for (const auto& [x, y, player] : std::vector(clients_.GetList()))
    if (const auto client = player->Client(); client && client->IsConnected())
      client->Disconnect("FieldMap", SocketLib::SocketError::Success);
}

// Decides whether the objects are updated in this frame; mongens, queues and scripts run
// regardless. An unknown value is logged and counts as no.
bool FieldMap::CheckUpdateCondition(double elapsedTime) {
  switch (UpdateCondition) {
    case FieldMapUpdateCondition::ServerDefault:
    case FieldMapUpdateCondition::Always:
      return true;
    case FieldMapUpdateCondition::EntityExists:
      return !objects_.empty();
    case FieldMapUpdateCondition::ClientExists:
      // isAnyUpdate_ comes from the last pass over the objects, so a skill object or fellow that
      // still needs updates keeps a map without clients awake. The grace time does not run
      // meanwhile.
      if (IsAutoField || isAnyUpdate_) return true;
      if (clients_.AnyClient()) {
        sleepTime_ = 0;
        return true;
      }
      // The test precedes the addition: with frames of 1 second and sleepTime_ at 0, six more
      // frames pass (0 to 5) and the seventh is refused. A client that comes in resets the time
      // and wakes the map.
      if (sleepTime_ > kSleepGraceTick) return false;
      sleepTime_ += elapsedTime;
      return true;
    default:
      Logger::Log::Error(kLogger, "Value {0} is not a valid FieldMapUpdateCondition", UpdateCondition);
      return false;
  }
}

// The passes must keep their order. Watched flags are set before Update reads them, and collisions
// are resolved once all objects had their Update. The push may reset a move or request a new
// target, so velocities are requested after it, and LateUpdate sees the result.
void FieldMap::Update_FieldObjects() {
  ForEachStaying(objects_, [](FieldObject& fo) { fo.PostUpdate(); });
  Update_ClientAroundSectors();
  isAnyUpdate_ = false;
  ForEachStaying(objects_, [this](FieldObject& fo) {
    // Skill objects and fellows are updated even where no player sees them.
    const bool needToUpdate = IsWatched(fo) || fo.HasTag(EFOTag::FieldSkill) || (fo.HasTag(EFOTag::Fellow) && fo.Fellow() && !isTestZone_);
    isAnyUpdate_ |= needToUpdate;
    // Unwatched objects are called too; the flag tells them that a full update is not needed.
    fo.Update(step_, needToUpdate);
  });
  Step([this] { UpdateCollision(step_); });
  ForEachStaying(objects_, [](FieldObject& fo) {
    if (fo.IsAsleep()) return;
    if (auto navigator = fo.Navigator()) navigator->UpdateRequestMoveVelocity();
  });
  ForEachStaying(objects_, [this](FieldObject& fo) { fo.LateUpdate(step_, IsWatched(fo) || fo.HasTag(EFOTag::FieldSkill)); });
  Step([this] { UpdateSkillArea(); });
}

// Marks the sectors of the players and those around them. All flags are cleared first, because
// areas of several players overlap and clearing inside the loop would wipe marks already set.
// Under Always nothing is marked, since IsWatched then answers without the flags.
void FieldMap::Update_ClientAroundSectors() {
  if (UpdateCondition == FieldMapUpdateCondition::Always) return;
  for (Sector& sector : grid_) sector.IsWatched = false;
  isOutsideWatched_ = false;
  for (const auto& [x, y, player] : clients_.GetList()) {
    if (player->MovesToOtherMap()) continue;
    const auto sector = player->Sector();
    if (!sector) {
      // A player without a sector watches the objects that have none either.
      isOutsideWatched_ = true;
      continue;
    }
    sector->IsWatched = true;
    for (Sector* neighbor : sector->Around()) neighbor->IsWatched = true;
  }
}

bool FieldMap::IsWatched(FieldObject& fo) const {
  if (UpdateCondition == FieldMapUpdateCondition::Always) return true;
  const auto sector = fo.Sector();
  return sector ? sector->IsWatched : isOutsideWatched_;
}

// Runs at most one script call per frame, and sequenceUpdates_ takes precedence over script_. An
// interval of 0 or less turns scripts off.
void FieldMap::Update_Script() {
  const double interval = ScriptUpdateTime();
  if (interval <= 0 || (!sequenceUpdates_ && !script_)) return;
  ScriptUpdateTimer += step_;
  if (sequenceUpdates_) mapAge_ += step_;
  if (ScriptUpdateTimer < interval) return;
  const double elapsed = ScriptUpdateTimer;
  // Subtracting instead of zeroing keeps the surplus. With an interval of 1 and a step of 2.5, 1.5
  // stays in the timer, so the next frame calls again.
  ScriptUpdateTimer -= interval;
  if (sequenceUpdates_)
    sequenceUpdates_(elapsed);
  else
    script_->OnUpdate(this, elapsed);
}

// Switches between Open and Max_ClientCount alone, so a closed channel is never reopened here.
// With a limit of 100, the 100th client fills the map and a count of 99 opens it again. A limit of
// 0 or less means none.
void FieldMap::UpdateClientCountStatus() {
  if (ClientCountLimit <= 0) return;
  const bool isFull = clients_.Count() >= ClientCountLimit;
  if (Status == ChannelStatus::Open && isFull) Status = ChannelStatus::Max_ClientCount;
  if (Status == ChannelStatus::Max_ClientCount && !isFull) Status = ChannelStatus::Open;
}

void FieldMap::UpdateNavMesh(double elapsedTime) {
  const ChromeProfileAspect::ChromeProfileAttribute profile("FieldMap", "UpdateNavMesh");
  navInfo_->Update(elapsedTime);
}

// Properties of the map that clients are told of.

void FieldMap::AddPacketProperty(std::string_view name) {
  if (packetProperties_.Add(Sym(name))) isPacketUpdated_ = false;
}

// Makes the cached full packet stale and notes the change for the next sync. Several changes of
// one property before that collapse into the last value.
void FieldMap::PropertyValueChanged(Sym name, const IESProperty& to) {
  if (!packetProperties_.contains(name)) return;
  isPacketUpdated_ = false;
  changedProperties_[name] = static_cast<float>(to.Get());
}

static void AddProperty(Packet::Message::PKS_ZC_FIELDMAP_IES& packet, Sym name, float value) {
  Packet::Message::PKS_ZC_FIELDMAP_IES_PROPERTY property;
  property.name = name.Text();
  property.value = value;
  packet.Properties.Add(property);
}

// Returns the full state from a cache that is rebuilt after a change. The reference is to the
// shared packet, whose contents the next rebuild replaces.
const Packet::Message::PKS_ZC_FIELDMAP_IES& FieldMap::Packet() {
  if (!isPacketUpdated_) {
    packet_->ClassId = ClassId();
    packet_->Properties = empty;
    for (const Sym name : packetProperties_) {
      const float value = static_cast<float>(GetPropertyOrEmpty(name).Get());
      // Values near 0 are left out, so 0.0005 is skipped and -0.5 is sent. The sync of changes has
      // no such filter, because clients must also learn that a value fell to 0.
      if (std::abs(value) >= 0.001) AddProperty(*packet_, name, value);
    }
    isPacketUpdated_ = true;
  }
  return *packet_;
}

void FieldMap::Update_FieldMapPropertySync() {
  // Without clients the changes stay noted, one value per name, until someone is there to receive
  // them.
  if (changedProperties_.empty() || !clients_.AnyClient()) return;
  Packet::Message::PKS_ZC_FIELDMAP_IES packet;
  packet.ClassId = ClassId();
  for (const auto& [name, value] : changedProperties_) AddProperty(packet, name, value);
  changedProperties_.clear();
  BroadcastPacket(packet);
}

// Entry and exit.

void FieldMap::AddFieldObject(Ptr<FieldObject> fo, Ptr<EnteredMapMessage> msg) {
  // A null pointer or an object of another type is ignored. The object must already be owned by a
  // shared_ptr, or shared_from_this throws.
  if (auto* own = dynamic_cast<FieldObject*>(fo.get())) AddFieldObject(own->shared_from_this(), msg);
}

// Only queues the object; ExecuteAddition lets it in later. Closed channels throw, an object
// without a valid handle is dropped silently, and a player is reported but still queued.
void FieldMap::AddFieldObject(const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg) {
  if (Status == ChannelStatus::Close_NoClient || Status == ChannelStatus::Close_EndScript) {
    // Kept for a frame, because the caller may still use the object.
    left_.push_back(fo);
    throw AddFieldObjectException(ClassId(), fo->ClassId(), Status);
  }
  if (fo->Handle() == InvalidHandle) return;
  if (fo->Client())
    ClientSeqLog::Error(
        fo->Client(),
        "[BADREQUEST][MAP] 맵 입장 요청 - 플레이어는 필드맵 내부에서 Add가 호출 될 필요가 없다. Players come in by their client.");

  if (const auto* queued = additions_.Find(fo->Handle())) {
    Logger::Log::Error("AddFieldObject", "Add field object handle({0}) duplicated. prev_obj:{1}, curr_obj:{2}", fo->Handle(),
                       queued->fo->ClassName(), fo->ClassName());
    // Queued twice, the object keeps its first entry along with the message of that entry.
    if (queued->fo == fo) return;
    // The handle belongs to the first one.
    fo->Handle(InvalidHandle);
    fo->Dispose();
    left_.push_back(fo);
    return;
  }
  // The message is copied, because the caller's one need not live until the entry is carried out.
  additions_.Add(fo->Handle(), {fo, msg ? std::optional(*msg) : std::nullopt});
  SendMsg(fo.get(), ServerMsg::enteringMap);
}

void FieldMap::RemoveFieldObject(Ptr<FieldObject> fo) {
  if (auto* own = dynamic_cast<FieldObject*>(fo.get())) RemoveFieldObject(*own, true);
}

void FieldMap::RemoveFieldObject(FieldObject& fo, bool returnPool) {
  if (fo.Client())
    ClientSeqLog::Error(
        fo.Client(),
        "[BADREQUEST][MAP] 맵 퇴장 요청 - 플레이어는 필드맵 내부에서 Remove가 호출 될 필요가 없다. Players leave by their client.");
  if (fo.CurrentMap() != this) {
    // The object is still queued for its entry: call that off.
    const auto* queued = additions_.Find(fo.Handle());
    // Compared by object and not just by handle, so that an object cannot call off the entry of
    // another that holds the same handle.
    if (!queued || queued->fo.get() != &fo) return;
    // Must precede the removal from the queue, which may hold the last owner of fo.
    left_.push_back(queued->fo);
    additions_.Remove(fo.Handle());
    if (const auto generator = fo.Generator.lock()) Step([&] { generator->OnRemove(); });
    if (returnPool) fo.Dispose();
    return;
  }
  // The flag keeps an object from being queued twice, so the returnPool of the first request
  // counts.
  if (fo.RemovalQueued()) return;
  fo.RemovalQueued(true);
  removals_.push_back({fo.shared_from_this(), returnPool});
  SendMsg(&fo, ServerMsg::leavingmap);
}

void FieldMap::Add(FieldObject& fo, Ptr<EnteredMapMessage> msg) { ExecuteAddition(fo.shared_from_this(), msg); }

// Takes effect at once, without the queue. A removal that is still queued for the object becomes
// void, because ExecuteRemoval clears its flag.
void FieldMap::Remove(FieldObject& fo, bool returnPool) {
  fo.MovesToOtherMap(false);
  ExecuteRemoval(fo, returnPool);
}

void FieldMap::MoveToOtherMapRequest(FieldObject& fo) { fo.MovesToOtherMap(true); }

void FieldMap::ExecuteRemoval() {
  Seq<int32_t> handles{empty};
  // Removals that are requested meanwhile wait for the next frame.
  for (const auto& [fo, returnPool] : std::exchange(removals_, {})) {
    // The flag is gone if the object was taken out directly in the meantime. Without this check,
    // an old request could throw out an object that has come back.
    if (!fo->RemovalQueued()) continue;
    handles.Add(fo->Handle());
    Step([&] { ExecuteRemoval(*fo, returnPool); });
  }
  if (!handles.empty()) Step([&] { engine_.InvokeOnFieldObjectListChanged(ClassId(), channelId_, handles, {}); });
}

void FieldMap::ExecuteAddition() {
  // The handles stay taken until the batch is done. One entry may call off another.
  const std::vector<std::pair<int32_t, Addition>> batch(additions_.begin(), additions_.end());
  // Tests again before each use, since callbacks of an earlier entry may have called this one off,
  // and its handle may by now belong to a new object. Such a new entry is not in the batch and
  // stays queued for the next frame.
  const auto isQueued = [&](int32_t handle, const Addition& addition) {
    const auto* queued = additions_.Find(handle);
    return queued && queued->fo == addition.fo;
  };
  Seq<int32_t> handles{empty};
  for (const auto& [handle, addition] : batch) {
    if (!isQueued(handle, addition)) continue;
    handles.Add(handle);
    auto msg = addition.msg;
    Step([&] { ExecuteAddition(addition.fo, msg ? &*msg : nullptr); });
  }
  if (!handles.empty()) Step([&] { engine_.InvokeOnFieldObjectListChanged(ClassId(), channelId_, {}, handles); });
  for (const auto& [handle, addition] : batch)
    if (isQueued(handle, addition)) additions_.Remove(handle);
}

// Lets the object in at once. A player's client must be in Loading and ends in Completed; in
// another state the object is disposed of instead. After that a failing step is logged, and the
// object still stays in the map.
void FieldMap::ExecuteAddition(const std::shared_ptr<FieldObject>& fo, Ptr<EnteredMapMessage> msg) {
  const auto client = fo->Client();
  if (client && client->EnterState() != ClientState::Loading) {
    Logger::Log::Error("ExecuteAddition", "ClientState has changed. - ExecuteAddition {0}", client->EnterState());
    fo->Dispose();
    left_.push_back(fo);
    return;
  }
  objects_.push_back(fo);
  fo->CurrentMap(this);
  fo->RemovalQueued(false);
  // Runs before the enter callbacks and UpdateSector, so that they work with the corrected
  // position. Skill objects may stand off the mesh.
  if (!fo->HasTag(EFOTag::FieldSkill)) Step([&] { PutOnMesh(*fo); });
  fo->StopSend = fo->StopReceive = false;

  Step([&] { OnPlayerEnter(*fo); });
  clients_.Add(*fo);
  handles_.Add(*fo);
  Step([&] { FieldObjectEntered(fo.get()); });

  if (!IsInstanceZone() && fo->HasTag(EFOTag::PC)) {
    if (auto quests = fo->QuestSub()) quests->RemoveTempQuests();
    if (auto fog = fo->MapFog()) Step([&] { fog->LoadMapFog(ClassId()); });
  }
  if (client) {
    ClientSeqLog::Info(client, Format("[MAP] 입장 완료 - {0}", ClassName()));
    client->EnterState(ClientState::Completed);
  }
  // The quests of this map decide which objects the player sees first.
  if (auto sync = client ? fo->Synchronize() : nullptr) Step([&] { sync->RefreshVisibleListByCurrQuest(); });
  Step([&] { UpdateSector(*fo); });
  Step([&] { SendMsg(fo.get(), ServerMsg::enteredMap, msg); });
  NotifyProgressMessage progress;
  progress.ClassNameOfTarget = ClassName();
  Step([&] { fo->OnReceiveQuestMsg(this, QuestMsg::NotifyEnteredMap, &progress); });
  if (auto wiki = fo->PlayWiki()) wiki->OnReceiveWikiMsg(PlayWikiMsg::ZoneWiki, ClassName());
  if (auto collider = fo->Collider()) RegisterCollider(*collider);
}

// Moves an object from an unwalkable place in three stages: a random point within 15 of it, else a
// random point of the mesh, and DefaultPos of the map if the search throws.
void FieldMap::PutOnMesh(FieldObject& fo) {
  constexpr double kSearchRadius = 15;
  const Vec2 position = fo.Position();
  if (IsWalkableAt(position)) return;
  try {
    PathFinder::NavigationPoint point;
    if (!FindRandomPointAroundCircle({position, 0}, kSearchRadius, point)) {
      Logger::Log::Warn("ZoneServerLib", "begin position is invalid(FieldMap.AddFieldObject)");
      navInfo_->FindRandomPoint(point);
    }
    Logger::Log::Warn("AddFieldObject", "Pos is not walkable recalc {0} -> {1}, fo:{2}, map : {3}", position, point.Point2D(),
                      fo.ToString(), ToString());
    fo.Position(point.Point2D());
  } catch (const std::exception& error) {
    fo.Position(GetVec3(*this, "DefaultPos").XZ());
    Logger::Log::Debug("ExecuteAddition", "invalid fo position. new Pos : {0} \n{1}", fo.Position(), error.what());
  }
}

// Takes the object out at once, and does nothing if it is not in this map. The leave packet goes
// out while the object still has its map and sector, and the flags that stop messages are set
// after the last callbacks.
void FieldMap::ExecuteRemoval(FieldObject& fo, bool returnPool) {
  const auto place = std::find_if(objects_.begin(), objects_.end(), [&](const auto& object) { return object.get() == &fo; });
  if (place == objects_.end()) return;
  // objects_ may be the last owner, and fo is used to the end of the method, so this hold must
  // come before the erase.
  left_.push_back(*place);

  if (!fo.HasTag(EFOTag::FieldSkill)) {
    Packet::Message::PKS_ZC_FIELDOBJECT_LEAVE leave;
    leave.handle = fo.Handle();
    Step([&] { BroadcastPacket_InRange(leave, fo); });
  }
  if (const auto sector = fo.Sector()) {
    if (auto sync = fo.Synchronize()) Step([&] { sync->ForgetInSector(*sector); });
    sector->Remove(fo);
  }
  fo.CurrentMap(nullptr);
  Step([&] { SendMsg(&fo, ServerMsg::leavedMap); });
  if (auto collider = fo.Collider()) UnregisterCollider(*collider);
  Step([&] { OnPlayerLeave(fo); });
  clients_.Remove(fo);
  handles_.Remove(fo);
  Step([&] { FieldObjectLeave(&fo); });
  fo.StopReceive = fo.StopSend = true;
  fo.RemovalQueued(false);
  // Searched anew, because the callbacks above may have changed objects_ and invalidated place.
  std::erase_if(objects_, [&](const auto& object) { return object.get() == &fo; });
  if (fo.Client()) ClientSeqLog::Info(fo.Client(), Format("[MAP] 맵 퇴장 완료 - {0}", ClassName()));
  if (const auto generator = fo.Generator.lock()) Step([&] { generator->OnRemove(); });
  // Comes last, as the steps above still need the handle, sector and components of the object.
  if (returnPool) fo.Dispose();
}

}  // namespace ZoneServerLib
