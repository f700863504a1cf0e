// A skill that a character has: its numbers and its script, the times of its animations,
// its cooldown, and the skill objects that last as long as its use.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "data/IES/MessageTarget.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Combat/SkillData.h"
#include "zone/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class SkillInstance final : public IMessageTarget, public GameCommon::ICooldownInstance, public std::enable_shared_from_this<SkillInstance> {
 public:
  // The cooldown is in whole seconds. Throws if a text of the row is no name of its enumeration.
  SkillInstance(GameEngine& engine, IESClass& row, int32_t cooldown = 0);
  ~SkillInstance();

  const Str& Name() const { return name_; }
#define SKILL_NUMBER(Type, Name) Type Name();
#include "zone/Contracts/SkillNumbers.def"
  int32_t Priority();
  bool IsToggle();
  bool IsTownUsable();
  Seq<Str> UsableStance() const { return usableStance_; }
  // A copy of all present values, for one use.
  SkillData GetUse();

  Ptr<FieldObject> User() const { return user_; }
  void User(Ptr<FieldObject> value) { user_ = value.get(); }
  GameCommon::ButtonType ButtonType() const { return buttonType_; }
  void ButtonType(GameCommon::ButtonType value) { buttonType_ = value; }
  // The place and the target of a use.
  Vec2 Position() const { return position_; }
  void Position(Vec2 value) { position_ = value; }
  int32_t TargetHandle() const { return targetHandle_; }
  void TargetHandle(int32_t value) { targetHandle_ = value; }

  // Called when the character has the skill.
  void OnInitialize();
  void OnRecalcCp();

  // Cooldowns. All skills of a group share one; times are the inventory's seconds.
  void SetCooldownStamp(double curTime);
  void SetCooldownStamp(double curTime, double cooldown);
  double GetRestCooldown(double curTime);
  double RemainCoolTime() const;
  void RemainCoolTime(double value);
  double LastUsageTime() const override { return lastUsageTime_; }
  void LastUsageTime(double value) { lastUsageTime_ = value; }
  double CooldownTime() const override;
  GameCommon::ECooldownActivateType CooldownActivateType() const override { return cooldownActivateType_; }
  const IES::IPropertyView& CooldownProperties() const override { return *this; }
  const IES::IIESEntity& CooldownEntity() const override { return *this; }
  // The next skill of a combo, absent if there is none.
  Str NextSkillClassName(int32_t transitionKey);

  // A use, step by step. A toggle skill that is on goes off instead, and CheckUseSkill gives false.
  bool CheckUseSkill();
  void OnStart(double curTime);
  void OnCastingComplete();
  // False once it is over.
  bool OnUpdate(double dt, GameCommon::CasterState casterState);
  void UseSkillMessage(Ptr<MessageBase> message);
  void OnEnd();
  int32_t SkillUseCount();
  void ResetSkillUseCount();

  // The skill objects of its uses. CreateCustomSkillObjects: those that the script creates in place of the row's; may be null.
  Ref<CreateSkillObjects> CreateCustomSkillObjects();
  // Whether its skill objects end with it.
  bool IsReferenceToFieldSkill();
  void AddReferencedFieldSkill(Ptr<FocFieldSkill> fieldSkill);
  Seq<Ptr<FocFieldSkill>> GetReferencedFieldSkillList();
  void RemoveReferencedFieldSkill(int32_t handle);
  void RemoveAllReferencedFieldSkill();

  // Animations.
  int32_t CastAnimCount() const { return AnimCount(GameCommon::EAnimEventType::Cast); }
  int32_t ShotAnimCount() const { return AnimCount(GameCommon::EAnimEventType::Shot); }
  int32_t LoopAnimCount() const { return AnimCount(GameCommon::EAnimEventType::Loop); }
  int32_t ChannelingAnimCount() const { return AnimCount(GameCommon::EAnimEventType::Channeling); }
  int32_t CasterStateAnimIndex() const { return casterStateAnimIndex_; }
  double BoostSkillSpeed();
  Str GetAnimEventName(GameCommon::EAnimEventType key, int32_t index);
  void SetAnimEvent(GameCommon::EAnimEventType key, const GameCommon::AnimEvent& animEvent);
  const GameCommon::AnimEvent& GetAnimEvent(GameCommon::EAnimEventType key) const;
  const GameCommon::AnimEvent& GetAnimEvent(GameCommon::CasterState key) const;
  // The event with its times put off by what the data says for the n-th hit.
  static GameCommon::AnimEvent ApplyHitDelay(const GameCommon::AnimEvent& animEvent, int32_t hitIndex);

  // Packets that tell the client of the skill.
  Ref<PKS_ZC_IESOBJECT> GetAddPacket();
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket();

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
