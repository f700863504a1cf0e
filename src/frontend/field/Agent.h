// What stands in the scene for one object of the client's model: it goes where the object is, and its actor shows what the object does.
// Agents outlive their objects for a while, and who stands for an object may change: keep its handle, and ask FieldObjectGenerator.
#pragma once

#include "base/Event.h"
#include "frontend/actors/Actor.h"

// What the zone's and the client's own objects have in common.
class AgentBase : public engine::Component {
 public:
  virtual int32_t Handle() const = 0;
  engine::Vector3 Position() const { return Object().Position(); }
  engine::Quaternion Rotation() const { return Object().Rotation(); }

  engine::Live<Actor> actor;  // none while it shows nothing
  GameCommon::ACTIONFSMSTATE NextActionState{}, PrevActionState{};
};

class Agent final : public AgentBase {
 public:
  static inline engine::Live<Agent> selectAgent;  // whom the player follows

  // Its object, also after that has left the client's model.
  Ref<ClientLib::FieldObject> Info;
  int32_t Handle() const override;
  Str Idspace() const;

  bool isVisible = false;  // inside the picture
  base::Event<bool> visibleChanged;
  bool isPlayDeadEffect = false;  // it lies there still

  // The player has touched it.
  void OnClick();
  // If it does that at all.
  void LookAtTarget(int32_t handle);
  void LookAtFrontAnimation(const Str& animation, float delay = 0);
  void SetShadowEnable(bool enable);

  // What others see of it has changed.
  void ChangeStance();
  void ChangeCustomize(const Str& customize);
  void ChangeActorPreset(const Str& preset);  // "": itself again
  void ChangeHead(const Str& name);
  void CheckWeaponColoring();
  void OnChangeStaticNpcState(bool isActive);

  // Buffs and blows.
  void ApplyBuffEffect(const ClientLib::BuffInstance& buff);
  void RemoveBuffEffect(int32_t buffHandle);
  void ColorizeActor(int32_t type, int32_t handle, const engine::Color& color);  // a Colorize::Type
  void DecolorizeActor(int32_t type, int32_t handle);
  void Hit(const Str& soundName, const Str& effectName, const engine::Color& glow, int32_t attackerHandle, bool isDot);

  // Objects that carry others, as buffs do that.
  void EndAttach();
  void EndAttached();
  void RemoveAttachedFieldObjectHandle(int32_t handle);
};

// Of a kupole or a companion.
class Agent_Client final : public AgentBase {
 public:
  Ref<ClientLib::FieldObject_Client> Info;
  int32_t Handle() const override;
};
