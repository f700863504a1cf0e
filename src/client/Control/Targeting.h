// The player's targets: to fight, to touch and to chase; and searches for objects nearby. No target: handle 0, object null.
#pragma once

#include <vector>

#include "client/Session/Client.h"
#include "client/Session/Subject.h"
#include "foundation/Util/Vec2.h"

namespace ClientLib {

class Targets final : public Subject {
 public:
  using Subject::Subject;

  Ptr<FieldObject> Main() const { return client_.GetFieldObject(main_); }
  int32_t MainHandle() const { return main_; }
  // Tells the zone and the screens. The handle of an absent object, or of one that can't be a target, clears the target.
  void Choose(int32_t handle);
  void Choose(Ptr<FieldObject> target);
  // The main target's new handle. Gone with the player.
  base::Event<int32_t> OnMain;
  // Whether the stick may go on to another one: not twice in a moment.
  bool MaySwitch();

  // Fights stay in the area around the place where the player chose the main target.
  static constexpr double kArea = 15;
  Util::Vec2 Center() const { return center_; }
  void Center(Util::Vec2 value) { center_ = value; }

  // The object that the player has tapped, to fight it or to walk up to it.
  Ptr<FieldObject> Touched() const { return client_.GetFieldObject(touched_); }
  int32_t TouchedHandle() const { return touched_; }
  void Touch(int32_t handle) { touched_ = handle; }
  // Whether an object may be dealt with now that the player is there; else the front end has done so.
  Func<bool(FieldObject&)> OnCheckTriggerTarget;

  // The target that the player chases until the skill reaches it.
  Ptr<FieldObject> Chased() const { return client_.GetFieldObject(chased_); }
  int32_t ChasedHandle() const { return chased_; }
  int32_t ChaseSkillId() const { return chaseSkill_; }  // 0: none
  void Chase(int32_t handle, int32_t skillClassId);
  void EndChase() { Chase(0, 0); }

  void Clear();
  void Forget(Ended what) override;

 private:
  void Main(int32_t handle);

  int32_t main_ = 0, touched_ = 0, chased_ = 0, chaseSkill_ = 0;
  Util::Vec2 center_;
  double lastSwitch_ = 0;  // by the clock of the device
};

// Whether the tap was meant for an object.
bool ClickOnTarget(Client& client, Ptr<FieldObject> target);
void RecordTargetContext(Client& client, int32_t attackerHandle, int32_t mainTargetHandle, int32_t damage, double timestamp);

// The object that hit the player last, else the one that the player hit last.
Ptr<FieldObject> MostThreatenTarget(const Client& client);

// The nearest of a kind on foot, never the player. Unless it is given, the range is that of automatic combat.

Ptr<FieldObject> GetNearestTargetInList(const Client& client, const std::vector<Ptr<FieldObject>>& targets);
Ptr<FieldObject> NearestHostileFo(const Client& client);
// Outside dungeons no boss.
Ptr<FieldObject> NearestCommonEliteHostileNpc(const Client& client);
Ptr<FieldObject> NearestCommonEliteHostileTarget(const Client& client);
Ptr<FieldObject> NearestFieldItem(const Client& client);
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className);
Ptr<FieldObject> GetNearestTarget(const Client& client, std::string_view className, float searchRange);
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, std::string_view className);
Ptr<FieldObject> GetNearestAliveTarget(const Client& client, const std::vector<Str>& classNames);
Ptr<FieldObject> GetNearTargetWithDialogExtend(const Client& client, std::string_view dialogExtend);
// The nearest in a straight line.
Ptr<FieldObject> GetNearestNotHostileFieldObj(const Client& client, int32_t exceptHandle, Util::Vec2 center, const Str& faction,
                                              double range);

// The NPC that a quest has the player escort, and how near (-1: there is none). Only while automatic play follows a quest.
Ptr<FieldObject> EscortNpc(const Client& client);
double EscortRange(const Client& client);

// The target that is chosen automatically: best of all one near and ahead. Null while the current target is to be kept.
Ptr<FieldObject> GetTargetByAutoTargeting(const Client& client);

// In each frame.
void PlayModeAutoTargeting(Client& client);

}  // namespace ClientLib
