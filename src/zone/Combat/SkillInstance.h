// A skill that a character has: its numbers and its script, the times of its animations,
// its cooldown, and the skill objects that last as long as its use.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "zone/Combat/SkillData.h"
#include "zone/Contracts/ISkill.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOSelector.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class SkillInstance final : public ISkill, public std::enable_shared_from_this<SkillInstance> {
 public:
  // The cooldown is in whole seconds. Throws if a text of the row is no name of its enumeration.
  SkillInstance(GameEngine& engine, IESClass& row, int32_t cooldown = 0);
  ~SkillInstance();

  const Str& Name() const { return name_; }
  void User(Ptr<FieldObject> value) { user_ = value.get(); }
  void ButtonType(GameCommon::ButtonType value) { buttonType_ = value; }
  double RemainCoolTime() const;
  void RemainCoolTime(double value);
  void LastUsageTime(double value) { lastUsageTime_ = value; }
  // The row's columns with the skill's present numbers.
  SkillData GetSkillData();
  // A copy of all present values, for one use.
  SkillData GetUse();
  // Called when the character has the skill.
  void OnInitialize();
  void OnRecalcCp();
  // Whether its skill objects end with it.
  bool IsReferenceToFieldSkill();
  void RemoveReferencedFieldSkill(int32_t handle);
  const GameCommon::AnimEvent& GetAnimEvent(GameCommon::EAnimEventType key) const;

  using ISkill::ClassId, ISkill::ClassName, ISkill::Group;
#define SKILL_NUMBER(Type, Name) Type Name() override;
#include "zone/Contracts/SkillNumbers.def"
  Ptr<FieldObject> User() override;
  GameCommon::ButtonType ButtonType() override;
  int32_t Priority() override;
  bool IsToggle() override;
  bool IsTownUsable() override;
  Seq<Str> UsableStance() override;
  Vec2 Position() override;
  void Position(Vec2 value) override;
  int32_t TargetHandle() override;
  void TargetHandle(int32_t value) override;
  void SetCooldownStamp(double curTime) override;
  void SetCooldownStamp(double curTime, double cooldown) override;
  double GetRestCooldown(double curTime) override;
  Str NextSkillClassName(int32_t transitionKey) override;
  bool CheckUseSkill() override;
  void OnStart(double curTime) override;
  void OnCastingComplete() override;
  bool OnUpdate(double dt, GameCommon::CasterState casterState) override;
  void UseSkillMessage(Ptr<MessageBase> message) override;
  void OnEnd() override;
  int32_t SkillUseCount() override;
  void ResetSkillUseCount() override;
  Ref<CreateSkillObjects> CreateCustomSkillObjects() override;
  void AddReferencedFieldSkill(Ptr<FocFieldSkill> fieldSkill) override;
  Seq<Ptr<FocFieldSkill>> GetReferencedFieldSkillList() override;
  void RemoveAllReferencedFieldSkill() override;
  int32_t CastAnimCount() override;
  int32_t ShotAnimCount() override;
  int32_t LoopAnimCount() override;
  int32_t ChannelingAnimCount() override;
  int32_t CasterStateAnimIndex() override;
  double BoostSkillSpeed() override;
  Str GetAnimEventName(GameCommon::EAnimEventType key, int32_t index) override;
  void SetAnimEvent(GameCommon::EAnimEventType key, const GameCommon::AnimEvent& animEvent) override;
  GameCommon::AnimEvent GetAnimEvent(GameCommon::CasterState key) override;
  GameCommon::AnimEvent ApplyHitDelay(const GameCommon::AnimEvent& animEvent, int32_t hitIndex) override;
  Ref<PKS_ZC_IESOBJECT> GetAddPacket() override;
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() override;
  double LastUsageTime() const override { return lastUsageTime_; }
  double CooldownTime() const override;
  GameCommon::ECooldownActivateType CooldownActivateType() const override { return cooldownActivateType_; }

 private:
  struct Animation {
    Seq<Str> names;
    GameCommon::AnimEvent event;
  };

  // Null for the type None.
  const Animation* Find(GameCommon::EAnimEventType key) const;
  int32_t AnimCount(GameCommon::EAnimEventType key) const { return static_cast<int32_t>(Find(key)->names.size()); }

  SkillData row_;  // without the numbers of a use
  Str name_;
  Seq<Str> usableStance_;
  Util::Range<double> autoUseTargetRange_;
  GameCommon::ECooldownActivateType cooldownActivateType_{};
  FieldObject* user_ = nullptr;
  GameCommon::ButtonType buttonType_ = GameCommon::ButtonType::None;
  Vec2 position_;
  int32_t targetHandle_ = 0, casterStateAnimIndex_ = 0;
  double lastUsageTime_ = -99999;        // in the owner's seconds
  std::array<Animation, 4> animations_;  // by EAnimEventType
  std::vector<std::weak_ptr<FieldObject>> referencedFieldSkills_;
  std::unique_ptr<Scripting::ISkillScript> script_;
  PacketSyncCache packetSync_;
  Ref<SkillData::Columns> columns_;  // the present columns; null: not read since the last change
  Subscription propertyChanges_;
};

namespace SkillFactory {
// Null, and a log line, if there is no such row. The cooldown is in whole seconds.
std::shared_ptr<SkillInstance> CreateInstance(GameEngine& engine, int32_t classId, int32_t cooldown = 0);
std::shared_ptr<SkillInstance> CreateInstance(GameEngine& engine, std::string_view className, int32_t cooldown = 0);
}  // namespace SkillFactory

}  // namespace ZoneServerLib
