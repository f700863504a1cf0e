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
  // The hero is off his quest: it is done, or the player says so. Until he is steered, he fights whoever bites him, and rests again.
  void Rest();
  void EndRest();
  bool IsResting() const;
  void Defend();
  bool IsDefending() const { return restsSince_ && IsFighting(); }
  // The quest that it followed is done. In a dungeon, the next step comes; else the hero rests.
  void EndQuest();
  bool IsOn() const { return mode_ != PlayerAutoMode::None; }
  bool IsFighting() const { return mode_ == PlayerAutoMode::AutoCombat; }
  bool IsFollowing() const { return mode_ == PlayerAutoMode::AutoProgress; }

  // Around the player, or around a place, which holds only if automatic play was on.
  void Fight();
  void Fight(Util::Vec2 center);
  // The player has turned it to somebody while it followed a quest, with which it goes on once nobody is left to fight there.
  bool IsSentAside() const { return isSentAside_; }
  // Where it comes back to between two fights.
  Util::Vec2 Center() const;
  void Center(Util::Vec2 value) { center_ = value; }

  // The quest that was followed last; 0 and absent if none was.
  int32_t LastQuestId() const { return lastQuest_.second; }
  const Str& LastQuestIdspace() const { return lastQuest_.first; }
  void Follow(const Str& idspace, int32_t classId) { lastQuest_ = {idspace, classId}; }
  // Any fight brings that quest on; its end ends the fight.
  void FightFor(const Str& idspace, int32_t classId);
  bool IsFightingFor(int32_t quest) const { return isFightForQuest_ && lastQuest_.second == quest; }

  // The player has a window open, which another zone would shut: the hero waits at the gate.
  bool StaysInZone = false;
  // He has something open, or had until a moment ago: what begins at a place waits until he sees it.
  bool IsUnseen = false;
  // The player leaves the zone. In another field, but not in a dungeon, the quest that it follows goes on.
  void LeaveZone(bool toField);
  // Whether it does; asked once.
  bool TakeGoesOn() { return std::exchange(goesOn_, false); }
  // The dungeon into which a quest leads the player, who goes on with it there; 0 if he goes for himself.
  void LedInto(int32_t dungeonId) { ledInto_ = dungeonId; }
  // It has begun.
  void BeginDungeon(int32_t dungeonId) {
    if (std::exchange(ledInto_, 0) == dungeonId) Mode(PlayerAutoMode::AutoDungeon);
  }

  // In each frame: drops its last target once it has ended and the player rests.
  void DropTarget();
  void Forget(Ended what) override;

 private:
  PlayerAutoMode mode_{};
  std::optional<Util::Vec2> center_;
  std::optional<double> restsSince_;
  bool isTargetToDrop_ = false, isSentAside_ = false, isFightForQuest_ = false;
  std::pair<Str, int32_t> lastQuest_;
  bool goesOn_ = false;
  int32_t ledInto_ = 0;
};

// There are still enemies to fight or items to pick up.
bool NeedToContinueAuto(const Client& client);
// Asks to equip the first item that is better than what its slot holds; whether there was one.
bool AutoItemEquip(Client& client);

}  // namespace ClientLib
