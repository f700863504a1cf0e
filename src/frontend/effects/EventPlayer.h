// What an event of an animation or a cutscene starts, and what goes on for a while: an effect, a shaking camera. Whoever has started it
// steps it, until it steps itself.
#pragma once

#include "data/IES/Fwd.h"
#include "engine/Scene.h"

class Actor;

class EventPlayer : public engine::Component {
 public:
  // Begins. `late`: how many seconds ago it should have done so.
  virtual void Fire(Ptr<IES::IESClass> row, float late);
  virtual void OnUpdate(float) {}

  Str m_handle;  // of the one who has made it
  engine::Live<Actor> actor;
  engine::Live<engine::GameObject> instanceGo;  // what it has put into the scene
  Ptr<IES::IESClass> catchedEvent = nullptr;
  bool isReady = false, selfUpdate = false;
  float elapsedTime = 0;

  // By which others find it; the event's, if it has none of its own.
  Str Handle() const;
  float LifeTime() const;  // the event's

 protected:
  void Update() override;
  void OnDestroy() override;
};
