// Automatic play: fights on its own, or follows a quest or a dungeon's steps.
#pragma once

#include <optional>
#include <utility>

#include "client/Session/Client.h"
#include "client/Session/Subject.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

ENUM(PlayerAutoMode, int32_t, None, AutoDungeon, AutoCombat, AutoProgress);

class AutoPlay final : public Subject {
 public:
  using Subject::Subject;

  PlayerAutoMode Mode() const { return mode_; }
  // Leaving a quest or a dungeon ends its step.
  void Mode(PlayerAutoMode value);
  void Stop() { Mode(PlayerAutoMode::None); }
  bool IsOn() const { return mode_ != PlayerAutoMode::None; }
  bool IsFighting() const { return mode_ == PlayerAutoMode::AutoCombat; }
  bool IsFollowing() const { return mode_ == PlayerAutoMode::AutoProgress; }

  // Around the player, or around a place, which holds only if automatic play was on.
  void Fight();
  void Fight(Util::Vec2 center);
  // Where it comes back to between two fights.
  Util::Vec2 Center() const;
  void Center(Util::Vec2 value) { center_ = value; }

  // The quest that was followed last; 0 and absent if none was.
  int32_t LastQuestId() const { return lastQuest_.second; }
  const Str& LastQuestIdspace() const { return lastQuest_.first; }
  void Follow(const Str& idspace, int32_t classId) { lastQuest_ = {idspace, classId}; }
  // It acts on an enemy: for the quest, while it follows one.
  void NoteFight() {
    if (IsFollowing()) foughtFor_ = lastQuest_.second;
  }
  // The quest for which it fought last; 0 if it never did.
  int32_t FoughtForQuest() const { return foughtFor_; }

  // The player leaves the zone. In another field, but not in a dungeon, the quest that it follows goes on.
  void LeaveZone(bool toField);
  // Whether it does; asked once.
  bool TakeGoesOn() { return std::exchange(goesOn_, false); }

  // In each frame: drops its last target once it has ended and the player rests.
  void DropTarget();
  void Forget(Ended what) override;

 private:
  PlayerAutoMode mode_{};
  std::optional<Util::Vec2> center_;
  bool isTargetToDrop_ = false;
  std::pair<Str, int32_t> lastQuest_;
  int32_t foughtFor_ = 0;
  bool goesOn_ = false;
};

// There are still enemies to fight or items to pick up.
bool NeedToContinueAuto(const Client& client);
// Asks to equip the first item that is better than what its slot holds; whether there was one.
bool AutoItemEquip(Client& client);

}  // namespace ClientLib
