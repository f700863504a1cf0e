// A skill that a character has.
#pragma once

#include "data/IES/MessageTarget.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Contracts/ISkillData.h"

namespace ZoneServerLib::Contracts {

class ISkill : public IMessageTarget, public ISkillData, public GameCommon::ICooldownInstance {
 public:
  int32_t ClassId() const override { return IMessageTarget::ClassId(); }
  Str ClassName() const override { return IMessageTarget::ClassName(); }
  Str Group() const override { return IMessageTarget::Group(); }

  virtual Ptr<FieldObject> User() { return {}; }
  virtual GameCommon::ButtonType ButtonType() { return {}; }
  virtual int32_t Priority() { return {}; }
  virtual bool IsToggle() { return {}; }
  virtual bool IsTownUsable() { return {}; }
  virtual Seq<Str> UsableStance() { return {}; }
  // The place and the target of a use.
  virtual Vec2 Position() { return {}; }
  virtual void Position(Vec2 value) {}
  virtual int32_t TargetHandle() { return {}; }
  virtual void TargetHandle(int32_t value) {}

  // Cooldowns. All skills of a group share one; times are the inventory's seconds.
  virtual void SetCooldownStamp(double curTime) {}
  virtual void SetCooldownStamp(double curTime, double cooldown) {}
  virtual double GetRestCooldown(double curTime) { return {}; }
  double LastUsageTime() const override { return {}; }
  double CooldownTime() const override { return {}; }
  GameCommon::ECooldownActivateType CooldownActivateType() const override { return {}; }
  const IES::IPropertyView& CooldownProperties() const override { return *this; }
  const IES::IIESEntity& CooldownEntity() const override { return static_cast<const IMessageTarget&>(*this); }
  // The next skill of a combo, absent if there is none.
  virtual Str NextSkillClassName(int32_t transitionKey) { return {}; }

  // A use, step by step. A toggle skill that is on goes off instead, and CheckUseSkill gives false.
  virtual bool CheckUseSkill() { return {}; }
  virtual void OnStart(double curTime) {}
  virtual void OnCastingComplete() {}
  // False once it is over.
  virtual bool OnUpdate(double dt, GameCommon::CasterState casterState) { return {}; }
  virtual void UseSkillMessage(Ptr<MessageBase> message) {}
  virtual void OnEnd() {}
  virtual int32_t SkillUseCount() { return {}; }
  virtual void ResetSkillUseCount() {}

  // The skill objects of its uses. CreateCustomSkillObjects: those that the script creates in place of the row's; may be null.
  virtual Ref<CreateSkillObjects> CreateCustomSkillObjects() { return {}; }
  virtual void AddReferencedFieldSkill(Ptr<FocFieldSkill> fieldSkill) {}
  virtual Seq<Ptr<FocFieldSkill>> GetReferencedFieldSkillList() { return {}; }
  virtual void RemoveAllReferencedFieldSkill() {}

  // Animations.
  virtual int32_t CastAnimCount() { return {}; }
  virtual int32_t ShotAnimCount() { return {}; }
  virtual int32_t LoopAnimCount() { return {}; }
  virtual int32_t ChannelingAnimCount() { return {}; }
  virtual int32_t CasterStateAnimIndex() { return {}; }
  virtual double BoostSkillSpeed() { return {}; }
  virtual Str GetAnimEventName(GameCommon::EAnimEventType key, int32_t index) { return {}; }
  virtual void SetAnimEvent(GameCommon::EAnimEventType key, const GameCommon::AnimEvent& animEvent) {}
  virtual GameCommon::AnimEvent GetAnimEvent(GameCommon::CasterState key) { return {}; }
  // The event with its times put off by what the data says for the n-th hit.
  virtual GameCommon::AnimEvent ApplyHitDelay(const GameCommon::AnimEvent& animEvent, int32_t hitIndex) { return {}; }

  // Packets that tell the client of the skill.
  virtual Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
