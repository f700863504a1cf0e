#include "frontend/house/RoomManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Ui/Touch.h"
#include "frontend/house/RoomMessages.h"

using namespace engine;

void RoomManager::Awake() {
  Surfaces.Make();
  Camera.Make();
  Items.UpdateFloorTilesState();
}
void RoomManager::OnDestroy() {
  Items.ClearItems();
  Actors.ClearActors();
}

void RoomManager::ChangeTileCount(int32_t x, int32_t y, int32_t pillar) {
  if (!Grid.ChangeTileCount(x, y, pillar)) return;
  Surfaces.UpdateTransform();
  Items.UpdateAll();
  Actors.UpdateAll();
}

void RoomManager::Update() {
  const float seconds = Time::deltaTime();
  const auto& touches = Touches::All();
  // A quick one has ended when it is first seen.
  const bool wasKnown = std::exchange(isKnown_, !touches.empty() && touches.front().Phase != Touch::Is::Ended);
  isNew_ = !touches.empty() && (!wasKnown || touches.front().Phase == Touch::Is::New);
  if (touches.empty() || isNew_) {
    Camera.InitTouch();
    isPressOnItem_ = false;
    if (Items.IsDragged()) {
      Items.Dragged(false);
      RoomProxy::FromRoomEvent(FromRoomMessage_ChangeItemDragMode{Items.CurrentHandle(), false});
    }
  }
  if (isNew_) {
    const Vector2 start = touches.front().Start;
    // A touch that has closed a popup has no owner by now, but it began at that popup.
    isTouched_ = !touches.front().Began && !Touches::Under(start);
    // Before the camera goes on: the player has touched what he saw.
    float distance = INFINITY;
    isPressOnItem_ =
        IsTouched() && Can.enableItemDragMode && Items.IsDeploying() && Items.PickItem(Camera.mainCamera->RayAt(start), distance);
  }
  Camera.Step(seconds);
  if (IsTouched() && !touches.empty() && !Camera.IsMoved()) CheckPick(touches.front());
  if (touches.empty() || touches.front().Phase == Touch::Is::Ended) isTouched_ = false;
  Items.Step(seconds);
  Actors.Step(seconds);
}

void RoomManager::CheckPick(const Touch& touch) {
  const bool isReleased = touch.Phase == Touch::Is::Ended;
  const Ray ray = Camera.mainCamera->RayAt(touch.Place);
  float toActor = INFINITY, toItem = INFINITY;
  const auto actor = Can.enableActorSelect ? Actors.PickActor(ray, toActor) : nullptr;
  const auto item = Can.enableItemSelect ? Items.PickItem(ray, toItem) : nullptr;
  const bool hadItem = static_cast<bool>(Items.Current());

  if (Can.enableItemSelect && !Items.IsDeploying()) {
    if (isNew_ && Can.enableItemDeployment) Can.enableItemSelectDelay = false;
    if (item && toItem < toActor) {
      if (!isReleased)
        PressItem(*item);
      else if (!Can.enableItemSelectDelay)
        Items.SelectItem(item == Items.Current() ? nullptr : item);
    } else if (!item && isReleased) {
      Items.SelectItem(nullptr);
    }
  }
  if (isReleased && !Items.Current()) Items.PressItem(nullptr);
  if (Items.IsDeploying()) {
    if (Can.enableItemDeployment) DragItem(touch, ray);
    return;
  }
  if (!isReleased || (toActor >= toItem && Items.Current())) return;
  if (actor && actor != Actors.Current())
    Actors.SelectActor(actor->handle);
  else if (Can.enableActorControl && !hadItem && !Items.Current())
    Actors.PickTileForActor(ray);
}

// A finger that rests on a piece selects it, or takes it along.
void RoomManager::PressItem(RoomItem& item) {
  constexpr float kDelay = .5f;
  const float share = std::min(Camera.PressedTime() / kDelay, 1.f);
  if (Can.enableItemSelectDelay) {
    share < 1 ? Items.PressItem(&item, share) : Items.SelectItem(&item);
  } else if (Can.enableItemDragMode) {
    if (share < 1) {
      if (&item != Items.Current().get()) Items.PressItem(&item, share);
      return;
    }
    RoomProxy::FromRoomEvent(FromRoomMessage_ChangeItemDragMode{Items.CurrentHandle(), true});
    Items.SelectItem(&item);
    Items.Deploying(true);
    isPressOnItem_ = true;
  }
}

void RoomManager::DragItem(const Touch& touch, const Ray& ray) {
  const bool isReleased = touch.Phase == Touch::Is::Ended;
  const auto tell = [this](bool isOn) { RoomProxy::FromRoomEvent(FromRoomMessage_ChangeItemDragMode{Items.CurrentHandle(), isOn}); };
  if (isPressOnItem_ && !Items.IsDragged() && (isReleased ? touch.IsMoved : !isNew_)) {
    Items.Dragged(true);
    tell(true);
  }
  if (isReleased || Items.IsDragged()) Items.PickTileForItem(ray);
  if (isReleased || isNew_ || !Can.enableItemDragMode) return;
  Items.IsDragged() ? Camera.Pan(touch.Place, Time::deltaTime()) : tell(false);
}
