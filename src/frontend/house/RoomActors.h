// Who is in the room: they go about, talk with each other and use the furniture. What happens is told as messages from the room.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "engine/Scene.h"
#include "frontend/house/RoomGrid.h"
#include "frontend/house/RoomMessages.h"

class RoomManager;
struct Interaction;
struct RoomItem;

ENUM(ActorState, uint8_t, Stand, Move, Stop, InteractActor, InteractItem);  // Stop: at the next tile

struct RoomActor : Counted {
  int32_t handle = -1;
  engine::Live<engine::GameObject> go, rotate;  // the second one is turned
  engine::Live<engine::GameObject> child;       // the figure
  engine::Live<engine::GameObject> circle, targetTile;
  float childScale = 1, angle = 0;
  bool isLocked = false;
  bool selectable = true, enableInteractActor = true, enableInteractItem = true;
  ActorState state{};

  AStar::Coordinate at, prev, target;
  AStar::Coordinate planned;  // where the way leads that it goes
  std::vector<AStar::Coordinate> path;
  size_t step = 0;
  float stepTime = 0, stepLength = 0;
  bool isFirstStep = false;
  bool isMovingToItem = false;

  bool randomMove = true;
  float standProgressTime = 0, randomMoveWaitTime = 0, randomMoveWaitProgressTime = 0;

  int32_t lastInteractActorHandle = -1, lastInteractItemHandle = -1, lastInteractItemId = -1;
  InteractState interactState = InteractState::End;
  engine::Vector2 interactPoint;  // in tiles
  float interactHeight = 0, interactAngle = 0, interactExitAngle = 0, lastAngle = 0, interactTime = 0, interactProgressTime = 0;
  OrderedMap<int32_t, engine::Live<engine::GameObject>> interactAttachment;

  bool IsMoving() const { return state == ActorState::Move || state == ActorState::Stop; }
  bool IsInteracting() const { return state == ActorState::InteractActor || state == ActorState::InteractItem; }
};

class RoomActors {
 public:
  explicit RoomActors(RoomManager& room) : room_(room) {}

  // It belongs to the room from now on. x or y of -1: in the middle; -2: anywhere.
  int32_t AddActor(engine::GameObject& figure, int32_t x, int32_t y, float scale);
  void RemoveActor(int32_t handle);
  void ClearActors();
  Ptr<RoomActor> FindActor(int32_t handle) const;

  void SelectActor(int32_t handle);
  Ptr<RoomActor> Current() const { return current_.get(); }
  Ptr<RoomActor> Focus() const { return focus_.get(); }
  void Unfocus() { focus_ = {}; }
  void RotateActor(RoomActor& actor, float angle);
  void LockActor(int32_t handle, bool isLocked);
  void StopAllActors();

  // Along the floor. False if nobody can stand there.
  bool MoveActor(RoomActor& actor, AStar::Coordinate to, bool showTargetTile);
  void MoveActorToItemForInteraction(int32_t actorHandle, int32_t itemHandle);
  bool CheckMovableItemInteractionPoint(const RoomItem& item) const;
  // Actors who stand where something was put step aside.
  void CheckActorPosition();
  void UpdateAll();  // after a change of the grid

  Ptr<RoomActor> PickActor(const engine::Ray& ray, float& distance) const;
  void PickTileForActor(const engine::Ray& ray);

  // Actors end what they do with others or with furniture.
  void StopAllInteractions();
  void StopActorInteraction(RoomActor& actor);
  void StopUsesOf(const RoomItem& item);

  void Step(float seconds);

 private:
  void UpdateActorPosition(RoomActor& actor, float progress = 1) const;
  void Place(RoomActor& actor, engine::Vector2 tile, float height = 0) const;
  void Behave(RoomActor& actor, float seconds);
  void Stand(RoomActor& actor, float seconds);
  void BeginWalk(RoomActor& actor);
  void BeginStep(RoomActor& actor);
  void Walk(RoomActor& actor, float seconds);
  void RandomMoveActor(RoomActor& actor);
  void ChangeActorState(RoomActor& actor, ActorState state);
  void TellPosition(RoomActor& actor, float angle, bool isFirst, bool isArrived);
  void ShowTargetTile(RoomActor& actor, bool isShown);
  void Destroy(RoomActor& actor);

  void CheckInteractActor(RoomActor& actor);
  void CheckInteractItem(RoomActor& actor);
  void BeginUse(RoomActor& actor, RoomItem& item, int32_t id, float facing);
  void Use(RoomActor& actor);
  void Sit(RoomActor& actor, RoomItem& item, const Interaction& interaction);
  void GetUp(RoomActor& actor, RoomItem& item, Interaction& interaction, bool needsMove);
  void EndUse(RoomActor& actor);
  void UpdateItemEvent(RoomActor& actor, RoomItem& item, Interaction& interaction);
  void StopInteraction(RoomItem& item, Interaction& interaction);
  void StopInteractionMusic(int32_t itemHandle);
  void AttachActorToItem(RoomActor& actor, const RoomItem& item, const Str& part);
  void DetachActorFromItem(RoomActor& actor);
  void CorrectActorScale(RoomActor& actor) const;
  static void ClearActorAttachments(RoomActor& actor);
  std::vector<AStar::Coordinate> FindMovableInteractionPoints(const RoomItem& item) const;

  RoomManager& room_;
  int32_t lastActorHandle_ = 0;
  std::vector<Ref<RoomActor>> all_;
  Ref<RoomActor> current_, focus_;
  int32_t itemHandleInteractMusic_ = -1;
};
