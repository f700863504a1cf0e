// How far automatic play is with each objective, and where it goes next.
#pragma once

#include <optional>
#include <vector>

#include "base/OrderedMap.h"
#include "client/Quests/AutoProgressData.h"
#include "client/Session/Subject.h"
#include "navigation/PathFinder/NavigationPoint.h"

namespace ClientLib {

class AutoProgressStatus : public Counted {
 public:
  ENUM(AutoProgressResult, int32_t, Error, UnableToCrossZone, NotSupported, Success);

  // ArgumentNullError without a step.
  AutoProgressStatus(Client& client, const Ref<Shared::AutoProgressData>& data);

  const Ref<Shared::AutoProgressData> ProgressData;
  std::optional<std::pair<int32_t, PathFinder::NavigationPoint>> CurrentPoint;  // zone class id and place to go to now
  int32_t CurrentProgressValue = 0;
  bool IsDone = false;

  // In this zone, and on its mesh.
  bool IsCurrentPointValid() const;
  bool MovingToCurrentPoint() const;
  bool ArrivedAtCurrentPoint() const;
  // Chooses the next point if the last one is reached: the event positions in their order, then the nearest check point that
  // wasn't visited yet. In another zone it is the warp on the way.
  void UpdateCurrentPoint();
  // Begins with the first event position again.
  void ClearCurrentPoint();

  bool NeedToCrossZone(int32_t currentZoneId) const;
  // The warp on the way to the step's zone, null while it isn't in view; absent if no way is known.
  std::optional<Ptr<FieldObject>> GetNearestLinkedWarp() const;

  // For a look at it: the next event position, the check points that were visited, and the warp out of this zone on the way.
  size_t EventPosIdx() const { return eventPosIdx_; }
  const OrderedSet<int32_t>& VisitedCheckPointIdxs() const { return visitedCheckPointIdxs_; }
  std::optional<Util::Vec2> WarpAhead() const;

  // The zone has changed the objective.
  void SyncProgress(const ProgressChecker& progressChecker);

 private:
  struct Link {
    int32_t fromZoneId;
    std::optional<std::pair<int32_t, Util::Vec2>> warp;  // class id and place
  };
  bool IsAt(Util::Vec2 place) const;
  bool GoTo(Util::Vec2 place);
  bool GoToEvent();
  void GoToCheckPoint();
  void GoToWarp();

  Client& client_;
  std::optional<Link> linkToNextZone_;
  size_t eventPosIdx_ = 0;
  OrderedSet<int32_t> visitedCheckPointIdxs_;
};

class AutoProgressManager final : public Subject {
 public:
  using Subject::Subject;

  // Null if there is no such objective. For one of the player's that has no status yet, it is made.
  Ptr<AutoProgressStatus> GetAutoProgressStatus(const Str& idspace, int32_t classId);
  Ptr<AutoProgressStatus> CurrentAutoProgressStatus() { return GetAutoProgressStatus(current_.first, current_.second); }
  // The first one throws InvalidOperationError if the objective has a status, the second replaces it. Null does nothing.
  void AddAutoProgressStatus(const Ref<Shared::AutoProgressData>& data);
  void SetAutoProgressStatus(const Ref<Shared::AutoProgressData>& data);
  // Follows the objective; with automatic play, or if that is wanted. False if there is none.
  bool SwitchCurrentAutoProgress(const Str& idspace, int32_t classId, bool needToChangeMode);
  // Ends automatic play if it follows the objective.
  void FinishAutoProgress(const Str& idspace, int32_t classId);
  void ClearCurrentAutoProgress();
  // Whether it leads to a land for no quest's sake. Then it goes on behind the gate.
  bool TakeJourneyAlong();
  // Goes on with the quest, or the journey, that was followed in the last zone.
  void Update(double elapsedTime);

  const std::vector<Ref<AutoProgressStatus>>& AutoProgresses() const { return statuses_; }

  void Forget(Ended what) override;

 private:
  using Key = std::pair<Str, int32_t>;
  Ref<AutoProgressStatus> Find(const Key& key) const;

  std::vector<Ref<AutoProgressStatus>> statuses_;
  Key current_;
  // The quest that automatic play followed when the last zone ended, and the character's slot.
  std::optional<std::pair<int32_t, Key>> interrupted_;
  Ref<Shared::AutoProgressData> journey_;
};

}  // namespace ClientLib
