// What an event of an animation or a cutscene starts, and what goes on for a while: an effect, a shaking camera. Whoever has started it
// steps it, until it steps itself:
//
//   player->Fire(row, late);
//   player->OnUpdate(seconds);  // with each step of the animation
//   player->LetGo();            // at its end
#pragma once

#include "base/Func.h"
#include "data/IES/Fwd.h"
#include "engine/Scene.h"

class Actor;

class EventPlayer : public engine::Component {
 public:
  // Begins. `late`: how many seconds ago it should have done so.
  virtual void Fire(Ptr<IES::IESClass> row, float late);
  virtual void OnUpdate(float) {}

  Str m_handle;  // of its caller, for RemoveEvent
  engine::Live<Actor> actor;
  engine::Live<engine::GameObject> instanceGo;  // what it has put into the scene
  Ptr<IES::IESClass> catchedEvent = nullptr;
  bool isReady = false, selfUpdate = false;
  float elapsedTime = 0;

  // By which others find it; the event's, if it has none of its own.
  Str Handle() const;
  float LifeTime() const;  // the event's
  // Nobody steps it any more: it does so itself, or ends if its event has no time to live.
  void LetGo();
  void End() { Object().Destroy(); }

 protected:
  void Update() override;
  void OnDestroy() override;
  // Makes the effect, once it's there, and then goes on; without one it ends.
  void Load(const Str& effect, Func<void(engine::GameObject&)> then);
  // A bone of its actor, or else the actor itself.
  engine::GameObject& Place(std::string_view bone) const;
  // It has lived long enough.
  bool IsOver() const { return elapsedTime < 0 || (LifeTime() > 0 && elapsedTime > LifeTime()); }

 private:
  static base::Routine<engine::Wait> Loading(engine::Live<EventPlayer> player, Str effect, Func<void(engine::GameObject&)> then);
};
