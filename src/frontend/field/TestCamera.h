// The field's camera: it looks at the player's character from always the same side, as near as the player wants it, and hears what sounds
// there.
#pragma once

#include "base/Fields.h"
#include "client/World/FieldObject.h"
#include "engine/Drawing/Camera.h"

class Agent;

// The place that the camera follows. In automatic play it goes ahead of the character.
class FollowTarget {
 public:
  void Init(Agent& agent);
  void SyncPositionViaTarget();
  void Step();
  engine::Vector3 Place;

 private:
  engine::Vector3 Ahead();
  float Height();

  engine::Live<Agent> agent_;
  engine::Vector3 speed_;
  Util::Vec2 heading_;
  float ahead_ = 0, steady_ = 0;  // metres; seconds since the character went another way
  bool hasLanded_ = true;
};

class TestCamera final : public engine::Component {
 public:
  static inline engine::Live<TestCamera> inst;
  static Ptr<engine::Camera> Eye();  // its camera; null without a field

  float zoomMin = -22, zoomDefault = -19, zoomMax = -8;
  float height = .5f;
  FIELDS(zoomMin, zoomDefault, zoomMax, height)

  void SetTarget(Agent& agent);
  Ptr<engine::GameObject> Target() const { return player_.get(); }
  // At once onto the character, wherever it is by now.
  void SyncPositionViaTarget() { target_.SyncPositionViaTarget(); }
  float Zoom() const { return Offset.z; }
  // Where it is as seen from the target, along its own axes, and the angles by which it is turned.
  engine::Vector3 Offset, Angles;

  // Nearer and lower, once a dungeon is cleared.
  void SetMissionClear();
  void ResetDefaultOffset() { isMissionClear_ = false; }

  // For photographs: what isn't at the target's distance is blurred. From 0 to 1.
  void FocusDof(bool enable, Ptr<engine::GameObject> focus);
  void SetDofAperture(float value);

  // Below it hangs what flies about the camera in some zones.
  engine::GameObject& CamEffectTr();
  void InitCamFlowEffect();

  // From where to where it sees, in metres.
  void ClipPlanes(float near = 1, float far = 150);

  // Another camera takes over, or gives back.
  void EnableCamera(bool enable);

 private:
  void Awake() override;
  void OnDestroy() override;
  void Update() override;
  void LateUpdate() override;
  void CheckZoom();
  void Listen();

  engine::Live<engine::Camera> camera_;
  engine::Live<engine::GameObject> player_, ears_, effects_;
  FollowTarget target_;
  bool isMissionClear_ = false;
  float aperture_ = .5f;
};
