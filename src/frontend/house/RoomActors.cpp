/*
 * Keeps the figures of a room, places them on the tile grid and lets them walk, wait and talk.
 * Step drives each actor through Behave: a path in progress is walked first, and otherwise the
 * state decides between standing, starting a walk and interacting. MoveActor only sets a target
 * and a state; the path is searched in BeginWalk on a later step. An actor's tile is at, which
 * changes when a step begins, while the figure glides there from prev. Changes are reported to the
 * rest of the house through FromRoomEvent.
 */
#include "frontend/house/RoomActors.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/Format.h"
#include "engine/Curves.h"
#include "engine/Drawing/Casts.h"
#include "engine/Figures/Shadows.h"
#include "foundation/Util/RAND.h"
#include "frontend/house/RoomManager.h"

using namespace engine;
using AStar::Coordinate;
using RoomProxy::FromRoomEvent;

namespace {

// Seconds for a straight step, and the factor for a diagonal one, which so takes .705 seconds.
constexpr float kTileTime = .5f, kDiagonal = 1.41f;
constexpr int32_t kFurthest = 5;                             // that one goes by oneself, and one less
constexpr float kLooksAround = 2, kIsThere = 1, kTalks = 3;  // seconds
constexpr float kToPlayer = 45;
constexpr Vector3 kSize{1, 3, 1};  // in tiles

// Degrees; 0 is along the right wall, away from the corner.
float Facing(Coordinate from, Coordinate to) {
  // X comes first in atan2, so the angle counts from the Y axis: one tile further in Y gives 0,
  // one in X gives 90, and one back in both gives -135. The factor turns radians into degrees.
  return std::round(std::atan2(static_cast<float>(to.X - from.X), static_cast<float>(to.Y - from.Y)) * 57.29578f);
}
float RandomWait() { return static_cast<float>(Util::RAND::Range(4, 6)); }
int32_t EitherWay(int32_t number) { return Util::RAND::RangeInt(0, 100) < 50 ? -number : number; }

}  // namespace

// Builds three nested objects: go carries the position, rotate the angle and the figure its scale.
// The ring hangs on go, so it doesn't turn with the figure. For x and y, -1 means the middle and
// -2 any free tile.
int32_t RoomActors::AddActor(GameObject& figure, int32_t x, int32_t y, float scale) {
  constexpr int32_t kMiddle = -1, kAnywhere = -2;
  const RoomGrid& grid = room_.Grid;
  const auto actor = Ref<RoomActor>::New();
  actor->handle = lastActorHandle_++;
  actor->go = &GameObject::Create(Format("Actor {0}", actor->handle), &room_.Object());
  BoxCollider& touched = actor->go->AddComponent<BoxCollider>();
  // The box is centred at half its height, 1.5 tiles up, so that it stands on the floor.
  touched.Size = kSize * grid.TileInterval(), touched.Center = {0, touched.Size.y / 2, 0};
  actor->rotate = &GameObject::Create("Rotation", actor->go.get());
  actor->child = &figure;
  actor->childScale = scale;
  figure.Parent(actor->rotate.get(), false);
  CorrectActorScale(*actor);

  actor->circle = &GameObject::Create("Ring", actor->go.get());
  GroundMark& ring = actor->circle->AddComponent<GroundMark>();
  ring.Stamp = "target", ring.Size = grid.TileInterval() * .8f, ring.Color = {1, .93f, .6f, .8f};
  actor->circle->Active(false);

  actor->at = {x == kMiddle ? grid.Middle().X : x, y == kMiddle ? grid.Middle().Y : y};
  // A tile that isn't part of the floor is replaced too, so a wrong position still ends on a tile
  // the grid chooses.
  if (x == kAnywhere || y == kAnywhere || !grid.floorTilesState.Contains(actor->at)) actor->at = grid.FindActorDeployableTile();
  // Equal targets keep the new actor in place; a target other than at would set him walking as
  // soon as he stands.
  actor->target = actor->planned = actor->at;
  actor->randomMoveWaitTime = RandomWait();
  UpdateActorPosition(*actor);
  all_.push_back(actor);
  return actor->handle;
}
void RoomActors::CorrectActorScale(RoomActor& actor) const {
  if (!actor.child) return;
  // A room range of 8 shows the figure at its own scale. With scale .5 and range 12 it becomes
  // .75.
  actor.child->LocalScale = Vector3{1, 1, 1} * (actor.childScale * room_.Grid.roomRange / 8);
  actor.child->LocalPosition = {};
}

Ptr<RoomActor> RoomActors::FindActor(int32_t handle) const {
  const auto found = std::ranges::find(all_, handle, [](const auto& actor) { return actor->handle; });
  return found == all_.end() ? nullptr : found->get();
}

void RoomActors::RemoveActor(int32_t handle) {
  const auto found = FindActor(handle);
  if (!found) return;
  // Holds the actor while he leaves the list, since Destroy still needs him. His interaction ends
  // while he can still be found by handle.
  const Ref<RoomActor> actor(found.get());
  StopActorInteraction(*actor);
  std::erase(all_, actor);
  Destroy(*actor);
}
void RoomActors::ClearActors() {
  // Works on a copy, so the loop stays valid even if all_ changes meanwhile. The next loop empties
  // all_ before it destroys anyone.
  for (const auto& actor : std::vector(all_)) StopActorInteraction(*actor);
  for (const auto& actor : std::exchange(all_, {})) Destroy(*actor);
}
void RoomActors::Destroy(RoomActor& actor) {
  // The chosen and the focused actor must not go on pointing to one that is gone.
  if (current_.get() == &actor) current_ = {};
  if (focus_.get() == &actor) focus_ = {};
  if (actor.go) actor.go->Destroy();
  if (actor.targetTile) actor.targetTile->Destroy();
}

// Where they are.

void RoomActors::Place(RoomActor& actor, Vector2 tile, float height) const {
  if (!actor.go) return;
  // Tile coordinates count from the corner, and half a tile leads to the middle of it. Tile 2, 3
  // lies 2.5 and 3.5 intervals away. The height is measured in tiles as well.
  actor.go->Position(room_.Grid.GetWorldPosition(0, 0, -1) + Vector3{tile.x + .5f, height, tile.y + .5f} * room_.Grid.TileInterval());
}
void RoomActors::UpdateActorPosition(RoomActor& actor, float progress) const {
  const auto between = [&](int32_t from, int32_t to) {
    // Between tiles 2 and 3 a progress of .25 gives 2.25. From 1 on, the exact tile is used and
    // prev has no influence.
    return progress < 1 ? static_cast<float>(from) + static_cast<float>(to - from) * progress : static_cast<float>(to);
  };
  Place(actor, {between(actor.prev.X, actor.at.X), between(actor.prev.Y, actor.at.Y)});
}
void RoomActors::UpdateAll() {
  for (const auto& actor : all_) UpdateActorPosition(*actor);
}

void RoomActors::RotateActor(RoomActor& actor, float angle) {
  actor.angle = angle;
  if (actor.rotate) actor.rotate->LocalRotation = Quaternion::Euler(0, angle, 0);
}

void RoomActors::CheckActorPosition() {
  for (const auto& actor : std::vector(all_)) {
    // Moves each actor to the nearest tile that can be walked on. If there is none, he is left as
    // he is.
    const auto free = room_.Grid.FindNearestMovableTile(actor->at);
    if (!free) continue;
    actor->path.clear();
    // The target moves along with him, or he would set out for the old one as soon as he stands.
    actor->at = actor->target = *free;
    if (actor->IsMoving()) ChangeActorState(*actor, ActorState::Stand);
    UpdateActorPosition(*actor);
    TellPosition(*actor, 0, false, true);
  }
}

void RoomActors::TellPosition(RoomActor& actor, float angle, bool isFirst, bool isArrived) {
  // The lock is reported only on arrival, and the locked actor then turns to the player.
  const bool isLocked = !isFirst && isArrived && actor.isLocked;
  if (isLocked) RotateActor(actor, kToPlayer);
  FromRoomEvent(FromRoomMessage_MoveActor{actor.handle, actor.at.X, actor.at.Y, static_cast<int32_t>(angle), isFirst, isArrived, isLocked});
}

void RoomActors::ShowTargetTile(RoomActor& actor, bool isShown) {
  // The mark is made the first time it is shown, so hiding one that never existed does nothing.
  if (!actor.targetTile && !isShown) return;
  if (!actor.targetTile) actor.targetTile = &room_.Surfaces.MakeTile();
  actor.targetTile->Active(isShown);
  const Coordinate at = actor.target;
  if (isShown) room_.Surfaces.LayTile(*actor.targetTile, {at.X, 0, at.Y, at.X, 0, at.Y}, -1, {0, 0, 1, .5f});
}

// Choosing an actor.

Ptr<RoomActor> RoomActors::PickActor(const Ray& ray, float& distance) const {
  Ptr<RoomActor> nearest;
  for (const auto& actor : all_) {
    const auto touched = actor->selectable && actor->go ? actor->go->GetComponent<BoxCollider>() : nullptr;
    const Hit hit = touched ? touched->Cast(ray, room_.Camera.mainCamera->Far) : Hit();
    // distance goes in as the limit and comes out as the nearest hit. An actor behind something
    // already met at a smaller distance isn't picked.
    if (hit && hit.Distance < distance) distance = hit.Distance, nearest = actor.get();
  }
  return nearest;
}

void RoomActors::SelectActor(int32_t handle) {
  const Ref<RoomActor> before = current_;
  const auto now = FindActor(handle);
  if (before) {
    // The actor chosen before may stroll again. If the same one is chosen twice, the lines below
    // take that back where the player controls actors.
    before->randomMove = true;
    if (before->circle) before->circle->Active(false);
  }
  current_ = focus_ = now ? Ref<RoomActor>(now.get()) : Ref<RoomActor>();
  // An unknown handle clears the choice and sends no event.
  if (!now) return;
  now->randomMoveWaitTime = RandomWait();
  now->randomMoveWaitProgressTime = 0;
  now->randomMove = !room_.Can.enableActorControl;
  now->circle->Active(true);
  room_.Camera.focusPoint = {};
  // An actor and a piece of furniture aren't chosen at the same time.
  room_.Items.SelectItem(nullptr);
  if (before == current_) return FromRoomEvent(FromRoomMessage_SelectActor{});
  // Turns only an idle actor, so nobody is twisted out of a walk, a talk or a piece he uses.
  if (!now->IsMoving() && !now->IsInteracting() && !now->isLocked && !room_.Can.enableItemDeployment) RotateActor(*now, kToPlayer);
  FromRoomEvent(FromRoomMessage_SelectActor{.AlreadySelected = false,
                                            .Handle = handle,
                                            .PrevHandle = before ? before->handle : -1,
                                            .IsMoving = now->IsMoving(),
                                            .IsInteracting = now->IsInteracting(),
                                            .IsLocked = now->isLocked,
                                            .IsMovingPrev = before && before->IsMoving(),
                                            .IsInteractingPrev = before && before->IsInteracting(),
                                            .IsLockedPrev = before && before->isLocked});
}

void RoomActors::PickTileForActor(const Ray& ray) {
  const RoomGrid& grid = room_.Grid;
  const auto met = grid.Meet(ray, -1);
  if (!met || !current_ || current_->isLocked || current_->IsInteracting()) return;
  // The hit is a share of the floor: .37 of 10 tiles is tile 3. A share of exactly 1 gives tile
  // 10, which lies outside and is refused below.
  const auto tile = [](float share, int32_t count) { return static_cast<int32_t>(share * static_cast<float>(count)); };
  Coordinate to{tile(met->x, grid.tileCountX), tile(met->y, grid.tileCountY)};
  if (!grid.floorTilesState.Contains(to)) return;
  // A tap on the pillar in the corner goes to the tile beside it, along the axis with the larger
  // share. With a pillar of 2 tiles and x ahead, tile 1, 0 becomes 2, 0.
  if (to.X < grid.pillarSize && to.Y < grid.pillarSize) (met->x > met->y ? to.X : to.Y) = grid.pillarSize;
  MoveActor(*current_, to, true);
}

void RoomActors::LockActor(int32_t handle, bool isLocked) {
  const auto actor = FindActor(handle);
  if (!actor) return;
  actor->isLocked = isLocked;
  // A walk isn't cut off here: Walk lets the locked actor finish his step and ends there.
  if (isLocked) StopActorInteraction(*actor);
}
void RoomActors::StopAllActors() {
  for (const auto& actor : all_)
    if (actor->state == ActorState::Move) ChangeActorState(*actor, ActorState::Stop);
}

// Walking.

bool RoomActors::MoveActor(RoomActor& actor, Coordinate to, bool showTargetTile) {
  const RoomGrid& grid = room_.Grid;
  to = {std::clamp(to.X, 0, grid.tileCountX - 1), std::clamp(to.Y, 0, grid.tileCountY - 1)};
  // Being there or on the way already counts as success, and the current walk goes on undisturbed.
  if (to == actor.at || to == actor.target) return true;
  if (!grid.CheckMovable(to)) return false;
  if (actor.IsInteracting()) StopActorInteraction(actor);
  actor.target = to;
  if (showTargetTile) ShowTargetTile(actor, true);
  // At the next tile he looks for a new way.
  ChangeActorState(actor, actor.state == ActorState::Move ? ActorState::Stop : ActorState::Move);
  return true;
}

void RoomActors::ChangeActorState(RoomActor& actor, ActorState state) {
  const bool isBack = actor.state == ActorState::InteractItem && state != ActorState::InteractItem;
  actor.state = state;
  // Each state starts with its timers at zero.
  actor.standProgressTime = actor.randomMoveWaitProgressTime = actor.interactProgressTime = 0;
  // Leaving a piece of furniture puts the figure back on its own tile.
  if (isBack) UpdateActorPosition(actor);
}

void RoomActors::Step(float seconds) {
  for (const auto& actor : std::vector(all_))
    if (actor->go) Behave(*actor, seconds);
}

void RoomActors::Behave(RoomActor& actor, float seconds) {
  // Comes before the lock and the state, so that an actor ends up on a tile and never halts
  // between two.
  if (!actor.path.empty()) return Walk(actor, seconds);
  if (actor.isLocked) return;
  using enum ActorState;
  if (actor.state == Stop) ChangeActorState(actor, Stand);
  // The using enum above hides the method of the same name, hence this->.
  if (actor.state == Stand) return this->Stand(actor, seconds);
  if (actor.state == Move) return BeginWalk(actor);
  if (actor.state == InteractItem) {
    Use(actor);
  } else if (actor.interactProgressTime >= kTalks || actor.lastInteractActorHandle == -1) {
    ChangeActorState(actor, Stand);
    FromRoomEvent(FromRoomMessage_InteractActor{actor.handle, -1});
  }
  actor.interactProgressTime += seconds;
}

void RoomActors::Stand(RoomActor& actor, float seconds) {
  if (room_.Can.enableActorInteraction) {
    actor.standProgressTime += seconds;
    // On his way to a piece he looks around after 1 second instead of 2. Furniture is tried first,
    // and another actor only if that led to nothing.
    if (actor.standProgressTime > (actor.isMovingToItem ? kIsThere : kLooksAround)) {
      actor.standProgressTime = 0;
      CheckInteractItem(actor);
      if (!actor.IsInteracting()) CheckInteractActor(actor);
    }
    if (actor.IsInteracting()) return;
  }
  if (room_.Can.enableActorRandomMove && actor.randomMove) {
    actor.randomMoveWaitProgressTime += seconds;
    if (actor.randomMoveWaitProgressTime > actor.randomMoveWaitTime) {
      actor.randomMoveWaitTime = RandomWait();
      actor.randomMoveWaitProgressTime = 0;
      RandomMoveActor(actor);
    }
  }
  // Picks up a target that was set while he walked elsewhere. The state is tested again because
  // the random move may have changed it already.
  if (actor.state == ActorState::Stand && !(actor.target == actor.at)) ChangeActorState(actor, ActorState::Move);
}

void RoomActors::RandomMoveActor(RoomActor& actor) {
  // If he goes 0 tiles across, he goes at least 1 along, so the chosen offset is never zero. At
  // the edge of the room the clamp below may still lead back to his own tile, and MoveActor then
  // does nothing.
  const int32_t across = Util::RAND::RangeInt(0, kFurthest), along = Util::RAND::RangeInt(across ? 0 : 1, kFurthest);
  const RoomGrid& grid = room_.Grid;
  Coordinate to{actor.at.X + EitherWay(across), actor.at.Y + EitherWay(along)};
  to = {std::clamp(to.X, 0, grid.tileCountX - 1), std::clamp(to.Y, 0, grid.tileCountY - 1)};
  if (!grid.CheckMovable(to)) {
    const auto free = grid.FindNearestMovableTile(to);
    if (!free) return;
    to = *free;
  }
  MoveActor(actor, to, false);
  actor.isMovingToItem = false;
}

void RoomActors::BeginWalk(RoomActor& actor) {
  // Once he walks on, he may talk to the same actor or use the same piece again.
  actor.lastInteractActorHandle = actor.lastInteractItemHandle = actor.lastInteractItemId = -1;
  // Remembers which target this path is for. A different target at the end of the walk means that
  // a new order came in between.
  actor.planned = actor.target;
  const auto path = AStar::PathFinder::FindPath(room_.Grid.floorTilesState, actor.at, actor.target, true);
  if (!path || path->empty()) {
    // Gives up the target. If it stayed, Stand would send him into the same failed search again
    // and again.
    actor.target = actor.at;
    ShowTargetTile(actor, false);
    ChangeActorState(actor, ActorState::Stand);
    return TellPosition(actor, 0, false, true);
  }
  actor.path = *path;
  actor.step = 0;
  actor.stepTime = 0;
  actor.isFirstStep = true;
  if (!actor.randomMove) ShowTargetTile(actor, true);
  BeginStep(actor);
}
void RoomActors::BeginStep(RoomActor& actor) {
  // He counts as being on the next tile from the start of the step, so others who look for
  // neighbours see him there. prev is kept for the gliding.
  actor.prev = std::exchange(actor.at, actor.path[actor.step++]);
  const bool isDiagonal = actor.prev.X != actor.at.X && actor.prev.Y != actor.at.Y;
  actor.stepLength = kTileTime * (isDiagonal ? kDiagonal : 1);
  RotateActor(actor, Facing(actor.prev, actor.at));
  // The flag is cleared as it is read, so only the first step of a walk is reported as first.
  TellPosition(actor, actor.angle, std::exchange(actor.isFirstStep, false), false);
}
void RoomActors::Walk(RoomActor& actor, float seconds) {
  actor.stepTime += seconds;
  UpdateActorPosition(actor, std::min(actor.stepTime / actor.stepLength, 1.f));
  if (actor.stepTime < actor.stepLength) return;
  if (actor.state != ActorState::Stop && !actor.isLocked && actor.step < actor.path.size()) {
    // Time left over goes into the next step: .55 seconds on a step of .5 leave .05, so the speed
    // doesn't depend on the length of a frame.
    actor.stepTime -= actor.stepLength;
    return BeginStep(actor);
  }
  actor.path.clear();
  if (actor.target == actor.planned) actor.target = actor.at;  // he was stopped, and goes nowhere else
  if (actor.target == actor.at) ShowTargetTile(actor, false);
  ChangeActorState(actor, ActorState::Stand);
  TellPosition(actor, actor.angle, false, true);
}

// Talking.

void RoomActors::CheckInteractActor(RoomActor& actor) {
  // Once he has talked, he must walk again before he starts another talk, because BeginWalk resets
  // the handle.
  if (actor.isMovingToItem || actor.lastInteractActorHandle != -1 || !actor.enableInteractActor) return;
  const auto other = std::ranges::find_if(all_, [&](const auto& one) {
    const int32_t x = std::abs(one->at.X - actor.at.X), y = std::abs(one->at.Y - actor.at.Y);
    // The larger of the two distances must be 1, so diagonal neighbours count and one on the same
    // tile doesn't.
    return one.get() != &actor && !one->isLocked && one->enableInteractActor && one->state == ActorState::Stand && std::max(x, y) == 1;
  });
  if (other == all_.end()) return;
  RoomActor& partner = **other;
  // The partner faces the actor, and the actor gets the opposite angle. With the partner at 2, 2
  // and the actor at 3, 2 these are 90 and 270.
  const float angle = Facing(partner.at, actor.at);
  const auto talk = [this](RoomActor& one, const RoomActor& with, float facing) {
    ChangeActorState(one, ActorState::InteractActor);
    one.lastInteractActorHandle = with.handle;
    RotateActor(one, facing);
  };
  talk(partner, actor, angle);
  talk(actor, partner, angle + 180);
  FromRoomEvent(FromRoomMessage_InteractActor{actor.handle, partner.handle});
}

void RoomActors::StopAllInteractions() {
  // Actors are released first, then the pieces of furniture end whatever is still going on at
  // them.
  for (const auto& actor : std::vector(all_)) StopActorInteraction(*actor);
  for (const auto& item : room_.Items.All()) item->StopInteraction();
}
