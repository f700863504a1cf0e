// The room in which the family lives: its floor and walls, the furniture, and the actors. It knows nothing of tables: these reads the
// RoomCustomizer beside it.
#pragma once

#include "frontend/house/RoomActors.h"
#include "frontend/house/RoomCamera.h"
#include "frontend/house/RoomGrid.h"
#include "frontend/house/RoomItems.h"
#include "frontend/house/RoomSurfaces.h"

namespace engine {
struct Touch;
}

// What a touch may do, and what happens by itself.
struct RoomSwitches {
  bool enableCameraControl = true, enableCameraTilt = true;
  bool enableItemSelect = true, enableItemSelectDelay = false;  // only after a while
  bool enableItemDeployment = true, enableItemDragMode = true;
  bool enableActorSelect = true, enableActorControl = false;  // the selected one goes where the floor is touched
  bool enableActorInteraction = true, enableActorRandomMove = true, enableActorFocusing = true;
};

class RoomManager final : public engine::Component {
 public:
  RoomManager() { StepOrder = 1; }

  RoomGrid Grid;
  RoomSurfaces Surfaces{*this};
  RoomCamera Camera{*this};
  RoomItems Items{*this};
  RoomActors Actors{*this};

  RoomSwitches Can;
  bool enableTouch = true;
  bool IsTouched() const { return enableTouch && isTouched_; }  // itself, and not a screen over it

  // It began on the piece that is being placed, and is meant for that.
  bool IsPressOnItem() const { return isPressOnItem_; }

  void ChangeTileCount(int32_t x, int32_t y, int32_t pillar);

  static constexpr engine::Color selectedColor{0, 1, 0, .5f}, errorColor{1, 0, 0, .5f}, deployedColor{1, 1, 1, .5f};

 private:
  void Awake() override;
  void Update() override;
  void OnDestroy() override;
  void CheckPick(const engine::Touch& touch);
  void PressItem(RoomItem& item);
  void DragItem(const engine::Touch& touch, const engine::Ray& ray);

  bool isKnown_ = false, isNew_ = false;  // the first finger: since the last frame, and in this one
  bool isPressOnItem_ = false, isTouched_ = false;
};
