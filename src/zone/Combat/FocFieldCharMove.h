// A character's movement over the map: in a direction, to a place, or by a warp. It keeps the
// last request; the action states carry it out on the navigator.
#pragma once

#include <memory>
#include <vector>

#include "foundation/Util/Vec2.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Contracts/MoveDestRequest.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldCharMove : public FOComponent {
 public:
  using NavigationPoint = PathFinder::NavigationPoint;

  // Requests of a player's client.
  struct MoveDirMsg {
    Vec2 moveDir;
  };
  struct MoveDestMsg {
    NavigationPoint dest;
    bool useRoundAbout = false;
  };

  void OnReceiveMoveDirMsg(const MoveDirMsg& m);
  // The client is told, with that handle, that the character has arrived, or that it won't.
  void OnReceiveMoveDestMsg(const MoveDestMsg& m, int32_t reqHandle);
  // Plans a way around obstacles. False if there is none; the old one then stays.
  bool MoveRequest(int32_t polyId, Vec3 point);

  // The last accepted request. Its functions may replace it: hold on to it while they are called.
  const std::shared_ptr<const MoveDestRequest>& LastMoveDestRequest() const { return lastMoveDestRequest_; }
  void LastMoveDestRequest(const MoveDestRequest& value) { lastMoveDestRequest_ = std::make_shared<const MoveDestRequest>(value); }
  bool IsDestinationChanged() const { return destinationChanged_; }
  void CurrentMovementType(MovementRequestType value) { currentMovementType_ = value; }
  void MoveDirection(Vec2 value);
  // False if the point is nowhere near the mesh. `syncCheck`: others are told if the character turns.
  bool SetDestination(const NavigationPoint& targetDest, bool syncCheck);
  void StartMoveDest(double speed, std::string_view debugMsg);
  // Takes over the navigator's position.
  void UpdateMove();
  void OnStopMoveDest();
  // The corners of a way that a client asked for.
  size_t SubDestCount() const { return subDests_.size(); }
  void ClearSubDests() { subDests_.clear(); }
  // Tells the client that its request won't be completed.
  void MoveDestCancel(int32_t reqHandle);

  // How far the skill reaches.
  static double EvaluateAttackRangeBySkill(float distanceUnit, SkillInstance& skill);
  // The end of the knock-back, and its duration.
  Vec2 InitKnockBack(double& duration);
  // True once it is over.
  bool UpdateKnockBack(double deltaTime);

  Vec2 Position();
  MovementRequestType CurrentMovementType();
  // The destination of a move to a place; the direction of a move in one.
  PathFinder::NavigationPoint Destination();
  Vec2 MoveDirection();
  void SetSpeed(double speed);
  void StopMove();
  void MoveViaDest(Vec2 dest);
  void MoveViaDest(const PathFinder::NavigationPoint& dest);
  void MoveViaDest(const MoveDestRequest& req);
  MoveDestRequest MakeDefaultMoveDestRequest(const PathFinder::NavigationPoint& dest);
  // Turns a moving character into its direction, as default requests do.
  void LookWhereYouAreGoing(Ptr<FocFieldCharMove> m);
  // Moves into reach of the target, for the normal attack or for a skill.
  MoveRequestResult MoveForAttack(int32_t targetHandle, float distanceUnit, double speed);
  MoveRequestResult MoveForSkill(int32_t targetHandle, float distanceUnit, Ptr<SkillInstance> skill, double speed);
  // Warps within the map. A point off the mesh is replaced by the nearest polygon.
  void SetPosition(const PathFinder::NavigationPoint& posToSet);
  // Does nothing while the character is knocked back.
  virtual void WarpToDest(Vec2 dest, Vec2 lookDir);
  // Goes on from the first corner of its path that is farther from the target than `range` and nearer to it than
  // `warpDest`, then warps. Without such a corner it stops and warps at once.
  virtual void SetWarp(double range, Vec2 targetPosition, Vec2 warpDest, Vec2 lookDir);
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  bool PutOnMesh(NavigationPoint& point);
  bool HasStopped() const;
  void MarkStateChanged();
  void TriggerMove();
  // Walks along the corners.
  void SetSubDest(int32_t reqHandle);
  bool IsNearSubDest(double sqrRange) const;
  bool IsLastSubDest() const { return subDestIndex_ + 1 >= subDests_.size(); }
  bool IsAtEndOfWay() const;
  NavigationPoint NextSubDest();

  MovementRequestType currentMovementType_{};
  NavigationPoint destination_;
  bool destinationChanged_ = false;
  int32_t destHandle_ = 0;  // of the client's request
  Vec2 targetMoveDir_;
  std::shared_ptr<const MoveDestRequest> lastMoveDestRequest_ = std::make_shared<const MoveDestRequest>();
  // The corners, and which comes next.
  std::vector<NavigationPoint> subDests_;
  size_t subDestIndex_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic
