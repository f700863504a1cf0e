// Parts that fingers move, turn and enlarge, and the camera that shows the hero in a frame.
#pragma once

#include "frontend/kit/View.h"

// Takes all touches, so that none reaches what lies below.
struct Cover final : engine::Component, engine::Touchable {};

// One finger that begins on the object moves what "Moved" names; two enlarge "Zoomed".
struct UITouchDragAndZoom final : View, engine::Touchable {
  Use<GameObject> targetDragTs, targetZoomTs;
  float zoomSpeed = 0.5f;  // for a pixel that the fingers part
  bool UseDrag = true, UseZoom = true;
  FIELDS(targetDragTs, targetZoomTs, zoomSpeed, UseDrag, UseZoom)

  bool Dragged(engine::Vector2 step) override;

 private:
  void Awake() override;
  void Update() override;
};

// The handle of a sticker: it turns towards the finger, and grows as that moves away.
struct UITouchRotate final : View, engine::Touchable {
  float minScale = 64, maxScale = 256;  // its least and greatest width and height
  FIELDS(minScale, maxScale)

  engine::Live<GameObject> target;      // the object above, unless it is given
  engine::Live<engine::Widget> widget;  // of which the size changes
  Func<void()> OnResized;
  bool Dragged(engine::Vector2 step) override;

 private:
  void Awake() override;
};

// The knob of a stick, by how far the finger is off its middle: that is how far the knob goes, and `push` how far the player pushes it, up
// to 1. Near the middle it keeps the last direction, so that small moves of the finger don't matter.
struct StickReach {
  float Least = 30, Most = 40, Dead = 1;
};
engine::Vector2 PushStick(engine::Vector2& push, engine::Vector2 offset, const StickReach& reach);

// Tells of a quick step to the left or right, once a press.
struct UIDragEvent final : View, engine::Touchable {
  float minValue = 5;
  FIELDS(minValue)

  Event<> onDragUp, onDragDown;  // to the left, to the right
  static Ptr<UIDragEvent> current();
  void Pressed(bool isDown) override { isPress_ |= isDown; }
  bool Dragged(engine::Vector2 step) override;

 private:
  bool isPress_ = false;
};

namespace engine {
class Camera;
}

// Shows the hero between two markers, nearer and farther by the wheel or two fingers.
struct UICharacterCamera final : View {
  Use<GameObject> topLeft, bottomRight;
  FIELDS(topLeft, bottomRight)

  engine::Live<engine::Camera> target;
  engine::Live<GameObject> hero;  // else the one that the game follows
  std::vector<float> ZoomSize{1}, zoomOffset{0};
  float size = 1;
  engine::Vector3 offset;

 private:
  void LateUpdate() override;
  int32_t currentZoom_ = 0;
};
