/*
 * Uncovers the fog on zone maps group by group and saves the progress in batches. LoadMapFog
 * builds a zone's state from its table and the service's answer and caches it. A group that the
 * client asks for is checked on the spot, acknowledged and put in batch_.Waiting, while the cached
 * state changes only once the service has confirmed the group. OnUpdate and SaveData send what
 * waits, with one request for each zone, and the answers open groups or make them wait again. When
 * the last group of a zone opens, the zone is marked complete.
 */
#include "zone/Quests/FocMapFog.h"

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Progress.h"
#include "wire/Packet/Message/Family.h"
#include "zone/Combat/FocCollider.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocFieldAchievement.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using Logger::Log::Error, Logger::Log::Warn, Logger::Log::Debug;
using enum PKS_ZC_MAPFOG_UPDATE::STATE;

static constexpr std::string_view kLogger = "FocMapFog", kStateLogger = "MapFogState";

static PKS_ZC_MAPFOG_UPDATE Update(PKS_ZC_MAPFOG_UPDATE::STATE state, int32_t zoneId, bool isComplete, int32_t groupId = 0) {
  PKS_ZC_MAPFOG_UPDATE packet;
  packet.state = state;
  packet.mapZoneId = zoneId;
  packet.isComplete = isComplete;
  packet.updateGroupId = groupId;
  return packet;
}

int32_t FocMapFog::MapFogState::OpenCount() const {
  int32_t count = 0;
  for (const auto& [id, isOpen] : GroupStates) count += isOpen;
  return count;
}
// A group that the zone doesn't have counts as covered.
bool FocMapFog::MapFogState::IsOpen(int32_t groupId) const {
  const bool* isOpen = GroupStates.Find(groupId);
  return isOpen && *isOpen;
}

bool FocMapFog::Groups::Has(int32_t zoneId, int32_t groupId) const {
  const auto* groups = Find(zoneId);
  return groups && groups->contains(groupId);
}
void FocMapFog::Groups::PutBack(const Groups& sent) {
  // The groups are merged in, so those that were added to the zone in the meantime are kept.
  for (const auto& [zone, groups] : sent)
    for (const int32_t group : groups) (*this)[zone].Add(group);
}

// Loading a zone's fog.

// Null if the zone has no fog.
static Ptr<IES::IESTable> FogTableOf(int32_t zoneId) {
  const auto zone = IES::IESTableManager::GetClass("Zone", zoneId);
  if (!zone) throw NullError(Format("zoneIes is NULL : {0}", zoneId));
  if (!zone->GetBoolOrDefault("UseMapFog")) return nullptr;
  const Str name = Format("{0}_mapfog", zone->ClassName());
  const auto table = IES::IESTableManager::GetTable(name);
  if (!table) throw NullError(Format("mapFogGroup is null : {0}", name));
  return table;
}

void FocMapFog::SendList(int32_t zoneId, const MapFogState& state) {
  PKS_ZC_FAMILY_MAPFOG_LIST list;
  list.zoneId = zoneId;
  list.isComplete = state.IsCompleteMapFog;
  list.groupState = state.GroupStates;
  Parent()->SendPacket(list);
}

void FocMapFog::LoadMapFog(int32_t zoneId) {
  // A cached zone is answered without asking the service again.
  if (const auto* state = _mapFogStatesByZone.Find(zoneId)) return SendList(zoneId, *state);
  const auto table = FogTableOf(zoneId);
  if (!table) {
    // A zone without fog is reported as complete, and nothing is cached for it.
    Parent()->SendPacket(Update(NOT_FOUND_MAPFOGDATA, zoneId, true));
    return;
  }
  const auto persistency = Quest::PersistencyOf(Parent());
  if (!persistency) return;
  MapFogState state{.GroupStates = empty};
  // Each group of the table starts as covered. The number of entries is thus the total against
  // which completion is measured later.
  for (const auto row : table->GetByCategory("MapFogData")) state.GroupStates.Set(row->GetIntOrDefault("GroupID"), false);
  persistency->Send(Web::GetFamilyMapFog{zoneId})
      .Then([later = Quest::Later(*this), zoneId, state](const Web::GetFamilyMapFog::Response& answer) mutable {
        const auto self = Quest::Living(later);
        if (!self || !self->Parent()->Client()) return;
        // The player may have entered the zone twice meanwhile.
        if (const auto* loaded = self->_mapFogStatesByZone.Find(zoneId)) return self->SendList(zoneId, *loaded);
        state.IsCompleteMapFog = answer.IsComplete;
        // Ids that the table doesn't have are ignored. For a complete zone the groups stay false
        // and only IsCompleteMapFog tells, so OpenCount gives 0 there.
        for (const int32_t id : answer.IdList)
          if (!answer.IsComplete && state.GroupStates.contains(id)) state.GroupStates.Set(id, true);
        self->SendList(zoneId, state);
        self->_mapFogStatesByZone[zoneId] = state;
      })
      .Catch([](const std::exception& error) { Error(kLogger, "{0}", error.what()); });
}

// Unlike LoadMapFog, this neither reads nor fills the cache, nor does it look at the zone's table.
// The list therefore has only uncovered groups, and for a complete zone it is empty with the flag
// set.
void FocMapFog::RequestMapFog(int32_t zoneId) {
  const auto persistency = Quest::PersistencyOf(Parent());
  if (!persistency) return;
  persistency->Send(Web::GetFamilyMapFog{zoneId})
      .Then([later = Quest::Later(*this), zoneId](const Web::GetFamilyMapFog::Response& answer) {
        const auto self = Quest::Living(later);
        if (!self || self->ClientDisposed()) return Error(kLogger, "Client Disposed");
        MapFogState state{.GroupStates = empty, .IsCompleteMapFog = answer.IsComplete};
        for (const int32_t id : answer.IdList)
          if (!answer.IsComplete) state.GroupStates.Set(id, true);
        self->SendList(zoneId, state);
      })
      .Catch([](const std::exception& error) { Error(kLogger, "{0}", error.what()); });
}

// Uncovering.

FocMapFog::State FocMapFog::CheckCollisionState(int32_t zoneId, int32_t groupId, Util::Vec2 position) const {
  auto collider = Parent()->Collider();
  if (!collider) return NOT_FOUND_CURRENT_FIELDMAP;
  const auto* state = _mapFogStatesByZone.Find(zoneId);
  // While the zone's state isn't loaded, this test is passed over, and the map's own fog data
  // decides further down.
  if (state && !state->GroupStates.contains(groupId)) {
    Warn(kLogger, "wrong ReqGroup ID : {0}", groupId);
    return INVALID_GROUPID;
  }
  // Groups that wait or are being saved count as taken, too. Otherwise a repeated request would
  // queue a group again before its answer arrives.
  if ((state && state->IsOpen(groupId)) || batch_.Sent.Has(zoneId, groupId) || batch_.Waiting.Has(zoneId, groupId)) {
    Warn(kLogger, "already checkGroup : {0}", groupId);
    return DUPLICATE_GROUPID;
  }
  const auto map = Parent()->CurrentMap();
  if (!map) {
    Warn(kLogger, "current field map is null : {0}", zoneId);
    return NOT_FOUND_CURRENT_FIELDMAP;
  }
  if (!map->ContainsMapFogData(groupId)) {
    Warn(kLogger, "can not find mapFogData, Group ID: {0}", groupId);
    return NOT_FOUND_MAPFOGDATA;
  }
  for (const auto tile : map->FindMapFogData(groupId)) {
    // Two circles must overlap, compared by squares to save the root. With a tile radius of 10 and
    // a collider radius of 1, the squared distance must be below 121; merely touching isn't
    // enough.
    const double reach = tile->Radius() + collider->Radius();
    if ((tile->CenterPos() - position).sqrMagnitude() < reach * reach) return UPDATE_GROUPID;
  }
  return FAILED_NOT_COLLISION;
}

void FocMapFog::RequestMapFogCheck(int32_t zoneId, int32_t groupId) {
  const State result = CheckCollisionState(zoneId, groupId, Parent()->Position());
  if (result == UPDATE_GROUPID) {
    // The group is only queued here and the client is told at once. GroupStates changes in Opened,
    // after the service has saved it.
    batch_.Waiting[zoneId].Add(groupId);
    Debug(kStateLogger, "AddCached - ZoneId:{0}, GroupId:{1}", zoneId, groupId);
    // The client reads only the group.
    Parent()->SendPacket(Update(UPDATE_GROUPID, 0, false, groupId));
    return;
  }
  const auto* state = _mapFogStatesByZone.Find(zoneId);
  // A refusal carries its reason as the packet's state.
  Parent()->SendPacket(Update(result, zoneId, state && state->IsCompleteMapFog, groupId));
}

void FocMapFog::UpdateCompleteMapFog(int32_t zoneId, bool complete) {
  if (auto* state = _mapFogStatesByZone.Find(zoneId)) {
    state->IsCompleteMapFog = complete;
    Parent()->SendPacket(Update(COMPLETE, zoneId, complete));
  } else {
    _mapFogStatesByZone[zoneId] = {.GroupStates = empty, .IsCompleteMapFog = true};
  }
  // Groups of the zone that still wait are dropped. Those in Sent are left to the answer that is
  // under way.
  batch_.Waiting.Remove(zoneId);
}

// Saving.

void FocMapFog::OnUpdate(double elapsedTime) {
  if (!_updateTimer.Update(elapsedTime)) return;
  _updateTimer.Reset();
  // Save handles its own failures by putting the groups back, so there is nothing left to do here.
  UpdateCachedMapFogGroup().Catch([] {});
}

Promise<> FocMapFog::UpdateCachedMapFogGroup() {
  if (!Quest::PersistencyOf(Parent())) return Promise<>::Resolved();
  // There is one request for each zone. The groups of a failed one are put back.
  struct Answer {
    bool Success = true;
    Str Error;
  };
  const auto ask = [](FocMapFog& self, const Groups& sent) {
    Seq<Promise<>> saves{empty};
    // The loop runs over a copy, so removing zones from batch_.Sent inside it can't disturb the
    // iteration.
    for (const auto& [zone, groups] : Groups(sent)) {
      const auto* state = self._mapFogStatesByZone.Find(zone);
      if (state && !state->IsCompleteMapFog && !groups.empty()) {
        saves.Add(self.Save(zone, groups));
      } else {
        // Without a state it is unknown what is open, so the groups wait until the zone is loaded.
        // Those of a complete zone are dropped, as they need no saving.
        if (!state) self.batch_.Waiting.PutBack({{{zone, groups}}});
        self.batch_.Sent.Remove(zone);
      }
    }
    // The common answer is a plain success, and nothing is left to apply afterwards, since each
    // Save has already dealt with its own result.
    return Promise<>::All(saves).Then([] { return Answer(); });
  };
  return Quest::Batch<FocMapFog, Groups>::Send(*this, &FocMapFog::batch_, ask, [](FocMapFog&, const Answer&, const Groups&) {});
}

Promise<> FocMapFog::Save(int32_t zoneId, const OrderedSet<int32_t>& groups) {
  // The zone's state must exist here; the caller has checked it.
  const MapFogState& state = *_mapFogStatesByZone.Find(zoneId);
  Seq<int32_t> ids{empty};
  std::string list;
  for (const int32_t id : groups) {
    ids.Add(id);
    list += (list.empty() ? "" : ",") + std::to_string(id);
  }
  // Tells the service whether this request uncovers the rest of the zone. With 10 groups, 7 of
  // them open, sending 3 completes it and sending 2 doesn't.
  const bool toBeCompleted = state.OpenCount() + ids.size() == state.GroupStates.size();
  Debug(kStateLogger, "UpdateCachedMapFogGroup - ZoneID:{0}, Completed:{1}, Sectors:{2}", zoneId, toBeCompleted, list);
  const auto later = Quest::Later(*this);
  return Quest::PersistencyOf(Parent())
      ->Send(Web::QueryUpdateMapfog{zoneId, ids, toBeCompleted})
      .Then([=](const Web::QueryUpdateMapfog::Response& answer) {
        // Throwing sends a refused save down the same path as a failed request: the groups are put
        // back in Catch.
        if (!answer.Success) throw base::Error(answer.Error);
        const auto self = Quest::Living(later);
        if (!self || !self->Parent()->Client()) return;
        // The zone leaves Sent before failed groups go back to Waiting, so that none is in both.
        self->batch_.Sent.Remove(zoneId);
        self->Opened(zoneId, answer.UpdatedData);
        // Looked up after Opened, which may just have completed the zone. Failed groups then
        // needn't be sent again.
        const auto* saved = self->_mapFogStatesByZone.Find(zoneId);
        for (const int32_t id : answer.FailedData) {
          if (!saved || saved->IsCompleteMapFog || saved->IsOpen(id)) continue;
          self->batch_.Waiting[zoneId].Add(id);
          Debug(kStateLogger, "UpdateMapFog failed - ZoneId:{0}, GroupId:{1}, State:{2}", zoneId, id, false);
        }
      })
      .Catch([=](const std::exception&) {
        const auto self = Quest::Living(later);
        if (!self) return;
        self->batch_.Sent.Remove(zoneId);
        const auto* failed = self->_mapFogStatesByZone.Find(zoneId);
        // All groups of the request wait for the next batch, except those that have been opened by
        // now.
        for (const int32_t id : ids) {
          if (!failed || failed->IsOpen(id)) continue;
          self->batch_.Waiting[zoneId].Add(id);
          Debug(kStateLogger, "UpdateMapFog Cached. - ZoneId:{0}, GroupId:{1}", zoneId, id);
        }
      });
}

void FocMapFog::Opened(int32_t zoneId, const Seq<int32_t>& groups) {
  auto* state = _mapFogStatesByZone.Find(zoneId);
  if (!state) return;
  for (const int32_t id : groups)
    if (state->GroupStates.contains(id)) state->GroupStates.Set(id, true);
  const int32_t count = state->OpenCount();
  // Without the test for 0, a state that has no groups would count as complete.
  const bool isComplete = count > 0 && count == static_cast<int32_t>(state->GroupStates.size());
  if (auto achievements = Parent()->FieldAchievement()) achievements->ProcessFieldAchieveMapFog(zoneId, count, isComplete);
  // One COMPLETE packet takes the place of the updates for single groups.
  if (isComplete) return UpdateCompleteMapFog(zoneId, true);
  for (const int32_t id : groups) Parent()->SendPacket(Update(UPDATE_GROUPID, zoneId, false, id));
}

}  // namespace ZoneServerLib::Components::Basic
