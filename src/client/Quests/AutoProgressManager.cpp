/*
 * Leads automatic play through objectives, each with a status that holds the next place to walk
 * to. UpdateCurrentPoint picks that place: a warp if the objective lies in another zone, else an
 * event position, else a check point. SyncProgress marks a status as done from the values of its
 * checker. The manager keeps the statuses and remembers the current one by key, so a lookup gives
 * null once that status is gone. Forget and Update work as a pair: one saves what was going on,
 * the other takes it up again.
 */
#include "client/Quests/AutoProgressManager.h"

#include <algorithm>

#include "base/Errors.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/Targeting.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjects.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/ServiceCommon/ZoneLinkGraph.h"

namespace ClientLib {

using IES::IESTableManager::GetClass;
using Shared::AutoProgressData;
using Util::Vec2;
namespace Types = Shared::ProgressTypes;

// The state of one objective.

AutoProgressStatus::AutoProgressStatus(Client& client, const Ref<AutoProgressData>& data) : ProgressData(data), client_(client) {
  if (!data) throw ArgumentNullError("autoProgressData");
}

bool AutoProgressStatus::IsAt(Vec2 place) const {
  return client_.Player && Util::MATH::IsInRadialRange(client_.Player->Position(), place, client_.Player->Radius());
}
bool AutoProgressStatus::IsCurrentPointValid() const {
  // The point is stored with its zone, since the same coordinates mean another place after a zone
  // change.
  return CurrentPoint && CurrentPoint->first == client_.ZoneId() && !CurrentPoint->second.HasInvalidPolyId();
}
bool AutoProgressStatus::ArrivedAtCurrentPoint() const { return IsCurrentPointValid() && IsAt(CurrentPoint->second.Point2D()); }
bool AutoProgressStatus::MovingToCurrentPoint() const {
  // The distance is squared, so 0.001 allows the two points to be about 0.03 apart.
  return client_.Player && IsCurrentPointValid() && client_.Movement->Destination() &&
         CurrentPoint->second.Point2D().SqrDistanceTo(client_.Movement->Destination()->DestPos.Point2D()) <= 0.001;
}

void AutoProgressStatus::ClearCurrentPoint() {
  CurrentPoint.reset();
  // Event positions start again from the first one, while the marks on visited check points stay.
  eventPosIdx_ = 0;
}

void AutoProgressStatus::UpdateCurrentPoint() {
  // A valid point is kept until the player gets there. Past this line the old point is dropped, so
  // none is left if no new place can be reached. Needs a player, whose position GoToCheckPoint
  // reads.
  if (IsCurrentPointValid() && !ArrivedAtCurrentPoint()) return;
  CurrentPoint.reset();
  if (NeedToCrossZone(client_.ZoneId())) {
    GoToWarp();
  } else if (!GoToEvent()) {
    GoToCheckPoint();
  }
}

bool AutoProgressStatus::GoTo(Vec2 place) {
  PathFinder::NavigationPoint point;
  // Moves the place to a nearby point of the navigation data. On failure CurrentPoint is left as
  // it was, and callers with a list try the next place.
  const bool isReachable = client_.NavInfo->CalcNearNavPoint({place, 0}, point);
  if (isReachable) {
    CurrentPoint.emplace(client_.ZoneId(), point);
  } else {
    Logger::Log::Error("AutoProgressStatus", "{0}: Unable to calc NavPoint from {1}", "CalcNearNavPoint", place);
  }
  return isReachable;
}

bool AutoProgressStatus::GoToEvent() {
  const auto& positions = ProgressData->EventPositions;
  for (size_t i = eventPosIdx_; i < positions.size(); ++i) {
    if (IsAt(positions[i]) || !GoTo(positions[i])) continue;
    // The index is that of the place now headed for, not of the next one. With places A, B and C
    // it is 0 on the way to A; once the player stands at A, that one is skipped and the index
    // becomes 1 for B.
    eventPosIdx_ = i;
    return true;
  }
  return false;
}

void AutoProgressStatus::GoToCheckPoint() {
  const auto& points = ProgressData->GetCheckPoints();
  // When every point is marked, a new round begins. The IsAt test below keeps it from starting
  // with the point where the player stands.
  if (visitedCheckPointIdxs_.size() >= points.size()) visitedCheckPointIdxs_.clear();
  std::vector<std::pair<double, int32_t>> nearest;  // by distance, the first ones first
  for (int32_t i = 0; const Vec2 point : points) {
    if (!visitedCheckPointIdxs_.contains(i) && !IsAt(point)) nearest.emplace_back(point.SqrDistanceTo(client_.Player->Position()), i);
    ++i;
  }
  std::ranges::sort(nearest);
  // Points at squared distances 9, 4 and 25 are tried in the order 1, 0, 2. A point is marked when
  // it is chosen, not on arrival, and one that can't be reached is passed over without a mark.
  for (const auto& [distance, i] : nearest) {
    if (!GoTo(points[static_cast<size_t>(i)])) continue;
    visitedCheckPointIdxs_.Add(i);
    return;
  }
}

// Between zones.

bool AutoProgressStatus::NeedToCrossZone(int32_t currentZoneId) const {
  // An NPC of this kind needs no crossing in the zones listed by class name, and none anywhere if
  // the list is empty. In other zones the target zone decides, as for the other steps.
  if (const auto* npc = dynamic_cast<const Types::TriggerNpc*>(ProgressData.get()); npc && npc->IsApc) {
    const auto zone = GetClass("Zone", currentZoneId);
    const auto& zones = npc->FollowApcZone;
    if (zones.empty() || (zone && std::ranges::find(zones, zone->ClassName()) != zones.end())) return false;
  }
  return ProgressData->TargetZoneId && *ProgressData->TargetZoneId != currentZoneId;
}

void AutoProgressStatus::GoToWarp() {
  const int32_t here = client_.ZoneId();
  if (!linkToNextZone_ || linkToNextZone_->fromZoneId != here) {
    // Stored before the search, so that a zone without a way is remembered too and the path isn't
    // searched again on each update.
    linkToNextZone_ = Link{here, {}};
    const auto graph = Globals::ZoneLinkGraph();
    const auto from = GetClass("Zone", here), to = GetClass("Zone", *ProgressData->TargetZoneId);
    const Seq<Str> way = graph && from && to ? graph->FindPath(from->ClassName(), to->ClassName()) : Seq<Str>();
    ServiceCommon::ZoneLinkGraph::LinkPosition link;
    // The path begins with the current zone, so a single entry leaves nothing to cross. Only the
    // first link is used: on the way from A through B to C this gives the warp to B, and in B the
    // link is worked out anew.
    if (way.size() > 1 && graph->GetData(way[0], way[1], link)) linkToNextZone_->warp.emplace(link.warpId, link.from);
  }
  if (linkToNextZone_->warp) GoTo(linkToNextZone_->warp->second);
}

std::optional<Util::Vec2> AutoProgressStatus::WarpAhead() const {
  if (!linkToNextZone_ || linkToNextZone_->fromZoneId != client_.ZoneId() || !linkToNextZone_->warp) return {};
  return linkToNextZone_->warp->second;
}

std::optional<Ptr<FieldObject>> AutoProgressStatus::GetNearestLinkedWarp() const {
  // An empty optional means that no warp is known; otherwise the result is what the search for the
  // NPC gives.
  if (!linkToNextZone_ || !linkToNextZone_->warp) return std::nullopt;
  return FindStaticNpc(client_, linkToNextZone_->warp->first);
}

void AutoProgressStatus::SyncProgress(const ProgressChecker& progressChecker) {
  // Checkers of other objectives are ignored, and so is everything while automatic play follows no
  // quest.
  if (!client_.AutoPlay->IsFollowing() || ProgressData->ProgressInfo != std::pair(progressChecker.IdSpace(), progressChecker.ClassId()))
    return;
  using enum AutoProgressData::AutoProgressType;
  switch (ProgressData->ProgressType) {
    case KillAny:
    case KillNpc:
    case KillGroup:
    case KillZone:
    case GatherStack:
    case GatherItem:
    case CollectStack:
    case EnterRegion:
    case EscortNpc:
      CurrentProgressValue = progressChecker.GetIntOrDefault("Value");
      // With a goal of 5, a value of 4 leaves the step open and 5 completes it. Without a goal
      // only the value is recorded. A later drop in the value doesn't undo IsDone.
      if (ProgressData->Goal && CurrentProgressValue >= *ProgressData->Goal) IsDone = true;
      break;
    case DungeonClear: {
      const auto dungeon = GetClass("Dungeon", dynamic_cast<const Types::DungeonClear&>(*ProgressData).DungeonClassName);
      // The dungeon's class id is compared with the id of the zone where the player is.
      if (dungeon && dungeon->ClassId() == client_.ZoneId()) IsDone = true;
      break;
    }
    case EnterZone:
      IsDone = true;
      break;
    default:
      break;
  }
}

// All of them.

Ref<AutoProgressStatus> AutoProgressManager::Find(const Key& key) const {
  const auto found = std::ranges::find(statuses_, key, [](const auto& status) { return status->ProgressData->ProgressInfo; });
  return found == statuses_.end() ? nullptr : *found;
}

Ptr<AutoProgressStatus> AutoProgressManager::GetAutoProgressStatus(const Str& idspace, int32_t classId) {
  if (idspace.empty()) return nullptr;
  // A missing status is made on demand from the quest's checker. Null if the idspace is empty,
  // there is no such checker, or it yields no data.
  if (const auto status = Find({idspace, classId})) return status;
  const auto checker = FindProgressChecker(client_, idspace, classId);
  const auto data = checker ? checker->GenerateAutoProgressData() : nullptr;
  if (!data) return nullptr;
  Logger::Log::Warn(
      "AutoProgressManager",
      "Can't find AutoProgress data.({0}-{1}) Created AutoProgressStatus data instantly. Refreshed AutoProgresses dictionary.", idspace,
      classId);
  AddAutoProgressStatus(data);
  return statuses_.back();
}

void AutoProgressManager::AddAutoProgressStatus(const Ref<AutoProgressData>& data) {
  if (!data) return;
  // Keys must stay unique, because Find returns the first match. To replace a status, use
  // SetAutoProgressStatus.
  if (Find(data->ProgressInfo)) throw InvalidOperationError();
  statuses_.push_back(Ref<AutoProgressStatus>::New(client_, data));
}

void AutoProgressManager::SetAutoProgressStatus(const Ref<AutoProgressData>& data) {
  if (!data) return;
  // Replacing discards the old status with its visited points and its done mark. If there is none,
  // Find gives null, which matches nothing in the list.
  std::erase(statuses_, Find(data->ProgressInfo));
  AddAutoProgressStatus(data);
}

bool AutoProgressManager::SwitchCurrentAutoProgress(const Str& idspace, int32_t classId, bool needToChangeMode) {
  if (!GetAutoProgressStatus(idspace, classId)) return false;
  current_ = {idspace, classId};
  // Without needToChangeMode the objective is only noted while automatic play is off, and play
  // doesn't start.
  if (needToChangeMode || client_.AutoPlay->IsOn()) client_.AutoPlay->Mode(PlayerAutoMode::AutoProgress);
  return true;
}

void AutoProgressManager::FinishAutoProgress(const Str& idspace, int32_t classId) {
  const Key key(idspace, classId);
  const auto status = Find(key);
  if (!status) return;
  // Set although the status is removed below, so that whoever still holds it sees that it is done.
  status->IsDone = true;
  // Finishing another objective leaves the target and automatic play as they are.
  if (key == current_) {
    client_.Targets->Choose(0);
    client_.AutoPlay->Stop();
    current_ = {};
  }
  std::erase(statuses_, status);
}

void AutoProgressManager::ClearCurrentAutoProgress() {
  const auto status = Find(current_);
  if (!status) return;
  // The status stays in the list, so the objective can be made current again.
  status->ClearCurrentPoint();
  current_ = {};
}

bool AutoProgressManager::TakeJourneyAlong() {
  const auto status = Find(current_);
  const bool isJourney = status && status->ProgressData->ProgressType == AutoProgressData::AutoProgressType::EnterZone &&
                         !FindProgressChecker(client_, current_.first, current_.second);
  // A journey has no checker from which its status could be made again, so its data is kept here
  // past the clearing in Forget. Any other objective drops an earlier journey.
  journey_ = isJourney ? status->ProgressData : nullptr;
  return isJourney;
}

void AutoProgressManager::Forget(Ended what) {
  if (what == Ended::Zone) return;
  if (what == Ended::Session) journey_ = nullptr;
  interrupted_.reset();
  // Must come before the lines below, which empty the list and the key that it reads. The
  // character's slot is saved too, so that another character doesn't take up the quest.
  if (what == Ended::Stay && client_.AutoPlay->IsFollowing() && Find(current_))
    interrupted_.emplace(client_.LastPlayedCharacterSlot, current_);
  statuses_.clear();
  current_ = {};
}

void AutoProgressManager::Update(double) {
  if (!client_.Player) return;
  // Taken out at the first update with a player, whatever follows. If the player is already in the
  // target zone, the journey is simply dropped.
  if (const auto journey = std::exchange(journey_, nullptr); journey && journey->TargetZoneId != client_.ZoneId()) {
    SetAutoProgressStatus(journey);
    SwitchCurrentAutoProgress(journey->ProgressInfo.first, journey->ProgressInfo.second, true);
  }
  if (!interrupted_) return;
  const auto [slot, key] = *interrupted_;
  // Returning here keeps the saved quest, so each update tries again until the same character is
  // back and both the status and the checker exist.
  if (slot != client_.LastPlayedCharacterSlot || !Find(key) || key.second < 0 || !FindProgressChecker(client_, key.first, key.second))
    return;
  OnClickProgressChecker(client_, key.first, key.second, true);
  interrupted_.reset();
}

}  // namespace ClientLib
