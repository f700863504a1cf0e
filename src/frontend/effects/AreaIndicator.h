// One area on the ground where a skill will strike: a circle, a fan or a rectangle, which fills until the blow falls.
#pragma once

#include "client/World/SkillObjectManager.h"
#include "engine/Scene.h"

class Agent;
namespace engine {
class AreaMark;
}

class AreaIndicator final : public engine::Component {
 public:
  AreaIndicator();

  // Around its owner. With `fills` it does so by the area's time, and is gone at its end; else it stays as it is.
  void Init(Agent& owner, const ClientLib::Events::SkillAreaDrawEventArgs& area, bool fills);
  void Hide() { Object().Active(false); }
  bool IsShown() const { return Object().Active(); }
  void SetColor(const engine::Color& color);
  void SetFill(float share);

  // On the ground; turned so that it lies ahead in that direction of the map.
  void Place(engine::Vector3 place, Util::Vec2 ahead);

 private:
  void Awake() override;
  void Update() override;

  engine::Live<engine::AreaMark> mark_;
  engine::Live<Agent> owner_;
  float seconds_ = 0;  // until the blow; 0: it's there at once
  bool fills_ = false;
};
