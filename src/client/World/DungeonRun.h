// The course of the dungeon that the player is in, as the zone tells it.
#pragma once

#include <optional>
#include <utility>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "client/Session/Subject.h"

namespace ClientLib {

namespace Models {
ENUM(DungeonPopUpType, int32_t, None, StartInfo, EndInfo, Failed, Waiting, QuestClear);
}

class DungeonRun final : public Subject {
 public:
  using Subject::Subject;

  void Begin() { start_ = DateTime::Now(); }
  void Leave() { start_.reset(); }
  double ElapsedSeconds() const { return start_ ? (DateTime::Now() - *start_).TotalSeconds() : 0; }

  // What the zone has told last, and a popup shows.
  Models::DungeonPopUpType Phase() const { return phase_; }
  void Phase(Models::DungeonPopUpType value) {
    phase_ = value;
    ShowAgain();
  }
  // Whether the phase waits to be shown, which it does no more.
  bool TakeNews() { return std::exchange(isNew_, false); }
  void ShowAgain() { isNew_ = true; }

  void Forget(Ended) override {
    Leave();
    Phase({});
  }

 private:
  std::optional<DateTime> start_;
  Models::DungeonPopUpType phase_{};
  bool isNew_ = true;
};

}  // namespace ClientLib
