// A skill object: a shot, a trap, an area that hits. It moves and hits as its row says,
// and tells its script of whom it touches. Times are in seconds since it was made.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "rules/GameCommon/Enums.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/IFieldSkill.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldSkill : public FOComponent, public IFieldSkill {
 public:
  FocFieldSkill();
  ~FocFieldSkill();

  int32_t OwnerHandle() const { return ownerHandle_; }
  const Str& OwnerFaction() const { return ownerFaction_; }
  double FiredAngle() const { return firedAngle_; }  // radians
  int32_t CreateIndex() const;
  void LifeTime(double value);
  double GetRemainTime();
  bool ContainsHitTargetExclusionList(int32_t handle) const;
  // One pass over everybody in its area.
  void ProcessHit();

  Ptr<IFieldChar> Owner() override;
  Ptr<IFieldObject> Self() override;
  Ptr<ISkillData> SkillInfo() override;
  Ref<Contracts::SkillUseInfo> SkillUseInfo() override;
  int32_t SkillObjectEventClassId() override;
  int32_t HitFieldObjectCount() override;
  void Init(Ptr<IFieldObject> owner, Ptr<ISkillData> skill, const Ref<Contracts::SkillUseInfo>& sui) override;
  bool CreateCustomMessage(Ptr<IFieldChar> targetObj, Ref<MessageBase>& msg) override;
  Seq<int32_t> GetHitTargetExclusionList() override;
  bool AddHitTargetExclusionList(int32_t handle) override;
  Seq<Ptr<IFieldChar>> GetCollidedFieldChar() override;
  void Remove() override;
  double LifeTime() override;
  void OnUpdate(double deltaTime) override;
  // The skill object begins once its script is there.
  void OnChangedParentScript() override;

 private:
  std::optional<SkillData> skillInfo_;
  Ref<Contracts::SkillUseInfo> skillUseInfo_;
  int32_t ownerHandle_ = 0, targetHandle_ = 0, hitFieldObjectCount_ = 0, skillObjectEventClassId_ = 0;
  Str ownerFaction_;
  double firedAngle_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic
