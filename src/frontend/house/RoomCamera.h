// Looks into the room's corner. The player moves it with one finger and zooms with two; it glides to what is of interest.
#pragma once

#include <optional>

#include "engine/Drawing/Camera.h"

class RoomManager;

class RoomCamera {
 public:
  explicit RoomCamera(RoomManager& room) : room_(room) {}
  void Make();
  engine::Live<engine::Camera> mainCamera;

  float cameraTiltMin = 12.5f, cameraTiltMax = 28;  // degrees

  // In each frame.
  void Step(float seconds);
  // Half of what is seen, in shares of the room's range.
  void See(float share);
  // The touch has moved it, and means nothing else.
  bool IsMoved() const { return isCameraChanged_; }
  float PressedTime() const { return pressedTime_; }
  void InitTouch();

  void Tilt(bool isFlat) { cameraTiltDirection_ = isFlat ? -1.f : 1.f; }
  // A place to glide to, in place of the actor that it follows; none: it stays.
  std::optional<engine::Vector3> focusPoint;
  // On while something is dragged to the edge of the picture.
  void Pan(engine::Vector2 touch, float seconds);

 private:
  void Touch(float seconds);
  void Zoom(float step);
  void TiltCamera(float seconds);
  void SyncCameraPosition();
  // As far as it may go.
  bool Move(engine::Vector2 by);
  void Glide(engine::Vector3 target, float smoothTime, float seconds);

  RoomManager& room_;
  engine::Live<engine::GameObject> pivot_;
  float size_ = 0;  // half of the height that it sees of the room's middle
  float cameraTilt_ = 1, cameraTiltDirection_ = 0;
  engine::Vector2 cameraMove_;  // across its view
  engine::Vector3 focusVelocity_;
  float pressedTime_ = 0;
  bool isCameraChanged_ = false, isCameraZooming_ = false, isCameraMoving_ = false;
};
