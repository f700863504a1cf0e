// The picture of one skill object: it flies, joins caster and target, or lies on the ground, with its effects. The zone decides
// whom it strikes. When it has ended it is inactive, and free for the next one.
#pragma once

#include <optional>
#include <vector>

#include "client/World/SkillObjectManager.h"
#include "engine/Wait.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/effects/SkillObjectEvents.h"

class Actor;

class ZelkorSkillObject final : public engine::Component {
 public:
  ZelkorSkillObject();

  // Start and ground are points of the map.
  void InitSkillEvent(const ClientLib::SkillObjectInfo& object, const Ref<const ovkSkillObject::EventList>& events, Ptr<Actor> caster,
                      Ptr<Actor> target, engine::Vector3 start, engine::Vector3 ground);
  // It ends: what flies vanishes, the rest fades.
  void Disable();

  bool Shows(int32_t handle) const { return info_ && info_->Handle == handle; }
  Str MoveType() const { return info_ ? info_->MoveType : Str(); }

 private:
  // What it shows while it flies, along a chain, where it strikes or lies, and at its end.
  enum Kind : uint8_t { Flight, Chain, Hit, End, Kinds };
  struct Group {
    std::vector<engine::RoutineHandle> Routines;
    std::vector<Ref<EffectSystem::EffectInstance>> Effects;
    bool IsRunning() const;
    void Return(bool immediate);
  };

  void Update() override;
  void OnDestroy() override;
  void Play(Kind kind, const ovkSkillObject::EffectInfo& effect, Ptr<engine::GameObject> parent, engine::Vector3 position);
  static base::Routine<engine::Wait> Playing(engine::Live<ZelkorSkillObject> object, Kind kind, ovkSkillObject::EffectInfo effect,
                                             engine::Live<engine::GameObject> parent, engine::Vector3 position);

  void BeginFlight(engine::Vector3 start, engine::Vector3 ground);
  void BeginChain(engine::Vector3 start);
  void Lie(engine::Vector3 start, engine::Vector3 ground);
  void Fly(float seconds);
  void Arrive();
  void Face(engine::Vector3 point);
  void Recycle();

  std::optional<ClientLib::SkillObjectInfo> info_;  // none while it's idle
  Ref<const ovkSkillObject::EventList> events_;
  engine::Live<Actor> caster_, target_;
  Str targetType_;
  enum class Phase : uint8_t { Lies, Flies, Strikes } phase_ = Phase::Lies;
  bool disable_ = false;

  engine::Vector3 start_, end_, arc_;  // the arc: how far off the line it is halfway, in the world
  engine::Vector3 aim_;                // the target's place that it flies to, before a flat target moves it
  float elapsed_ = 0, duration_ = 0;
  Group groups_[Kinds];
};
