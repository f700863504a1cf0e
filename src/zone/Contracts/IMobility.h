// A character's movement over the map.
#pragma once

#include "zone/Contracts/Enums.h"
#include "zone/Contracts/MoveDestRequest.h"

namespace ZoneServerLib::Contracts {

class IMobility {
 public:
  virtual Vec2 Position() { return {}; }
  virtual MovementRequestType CurrentMovementType() { return {}; }
  // Of a move to a place, of a move in a direction.
  virtual PathFinder::NavigationPoint Destination() { return {}; }
  virtual Vec2 MoveDirection() { return {}; }
  virtual void SetSpeed(double speed) {}
  virtual void StopMove() {}

  virtual void MoveViaDest(Vec2 dest) {}
  virtual void MoveViaDest(const PathFinder::NavigationPoint& dest) {}
  virtual void MoveViaDest(const MoveDestRequest& req) {}
  virtual MoveDestRequest MakeDefaultMoveDestRequest(const PathFinder::NavigationPoint& dest) { return {}; }
  // Turns a character that moves: what a default request does on its way.
  virtual void LookWhereYouAreGoing(Ptr<IMobility> m) {}
  // Into reach of the target, for the usual attack or for a skill.
  virtual MoveRequestResult MoveForAttack(int32_t targetHandle, float distanceUnit, double speed) { return {}; }
  virtual MoveRequestResult MoveForSkill(int32_t targetHandle, float distanceUnit, Ptr<ISkill> skill, double speed) { return {}; }

  // Elsewhere on the map at once. A point off the mesh goes to the nearest polygon.
  virtual void SetPosition(const PathFinder::NavigationPoint& posToSet) {}
  // Not while the character is knocked back.
  virtual void WarpToDest(Vec2 dest, Vec2 lookDir) {}
  // Goes on from the first corner of its path that is farther from the target than `range` and nearer to it than
  // `warpDest`, then warps. Without such a corner it stops and warps at once.
  virtual void SetWarp(double range, Vec2 targetPosition, Vec2 warpDest, Vec2 lookDir) {}

 protected:
  ~IMobility() = default;
};

}  // namespace ZoneServerLib::Contracts
