// Objectives that the client judges itself, for the map that the player is in: places to reach, and NPCs to escort. What
// the front end is to know goes into the client's message queue.
#pragma once

#include <vector>

#include "client/Fwd.h"
#include "foundation/Util/Vec3.h"

namespace ClientLib::Quest {

// A region is its centre on the ground and, as the third number, its radius.
bool IsPlayerInTheArea(Util::Vec2 playerPos, const Util::Vec3& region);

class RegionObjectives {
 public:
  void Init(const Str& zoneName) { zoneName_ = zoneName; }
  // Tells the zone, or the local step, while the player is in a region.
  void QuestProcess(double deltaTime, const std::vector<Ref<ProgressChecker>>& checkers, Util::Vec2 playerPosition, Client& client);
  void OnFieldMapRemoved(Client& client);

 protected:
  RegionObjectives(const char* questType, double nearDistance) : questType_(questType), nearDistance_(nearDistance) {}
  ~RegionObjectives() = default;

 private:
  virtual bool IsMine(const ProgressChecker& checker) const = 0;
  virtual Seq<Util::Vec3> RegionsOf(const ProgressChecker& checker) const = 0;
  void Tell(Client& client, const char* msgId, const ProgressChecker& checker, const Str& data = {}) const;

  const char* const questType_;
  const double nearDistance_;  // from the centre of a region
  Str zoneName_;
  double updateDelay_ = 0;
  std::vector<Ref<ProgressChecker>> near_;  // those that the player is near to
};

class Quest_EnterRegion final : public RegionObjectives {
 public:
  Quest_EnterRegion() : RegionObjectives("EnterRegion", 25) {}

 private:
  bool IsMine(const ProgressChecker& checker) const override;
  Seq<Util::Vec3> RegionsOf(const ProgressChecker& checker) const override;
};

// The NPC's way has several regions, of which one after the other counts.
class Quest_EscortNpc final : public RegionObjectives {
 public:
  Quest_EscortNpc() : RegionObjectives("EscortNpc", 15) {}

 private:
  bool IsMine(const ProgressChecker& checker) const override;
  Seq<Util::Vec3> RegionsOf(const ProgressChecker& checker) const override;
};

}  // namespace ClientLib::Quest
