// How far automatic play is with each objective.
#pragma once

#include <optional>

#include "base/OrderedMap.h"
#include "client/Quests/AutoProgressData.h"
#include "navigation/PathFinder/NavigationPoint.h"

namespace ClientLib {

class AutoProgressStatus {
 public:
  ENUM(AutoProgressResult, int32_t, Error, UnableToCrossZone, NotSupported, Success);

  AutoProgressStatus(Client& client, Ref<Shared::AutoProgressData> data) : ProgressData(data), client_(client) {}

  const Ref<Shared::AutoProgressData> ProgressData;
  std::optional<std::pair<int32_t, PathFinder::NavigationPoint>> CurrentPoint;  // zone class id and place to go to now
  int32_t CurrentProgressValue = 0;
  bool IsDone = false;

  bool IsCurrentPointValid() const { return false; }
  bool NeedToCrossZone(int32_t currentZoneId) const { return false; }
  Ptr<FieldObject> GetNearestLinkedWarp() { return {}; }
  bool MovingToCurrentPoint() { return false; }
  bool ArrivedAtCurrentPoint() { return false; }
  void UpdateCurrentPoint() {}
  void SyncProgress(const ProgressChecker& progressChecker) {}

 private:
  Client& client_;
};

class AutoProgressManager {
 public:
  explicit AutoProgressManager(Client& client) : client_(client) {}

  // Null if there is none.
  Ptr<AutoProgressStatus> GetAutoProgressStatus(const Str& idspace, int32_t classId) { return {}; }
  Ptr<AutoProgressStatus> CurrentAutoProgressStatus() { return {}; }
  // The first one throws InvalidOperationError if the objective has a status, the second replaces it.
  void AddAutoProgressStatus(const Ref<Shared::AutoProgressData>& data) {}
  void SetAutoProgressStatus(const Ref<Shared::AutoProgressData>& data) {}
  bool SwitchCurrentAutoProgress(const Str& idspace, int32_t classId, bool needToChangeMode) { return false; }
  void FinishAutoProgress(const Str& idspace, int32_t classId) {}
  void ClearCurrentAutoProgress() {}
  void Clear() {}
  void Update(double elapsedTime) {}

 private:
  Client& client_;
};

}  // namespace ClientLib
