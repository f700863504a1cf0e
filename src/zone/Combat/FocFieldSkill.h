// A skill object: a shot, a trap, an area that hits. Its row says how it moves and hits,
// and its script is told of the characters that it touches. Times are in seconds since it was made.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/Enum.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/SkillData.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldSkill : public FOComponent {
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
  // Hits once everybody in the area, or the target.
  void ProcessHit();

  // Null once the user has left the map.
  Ptr<FieldObject> Owner();
  virtual Ptr<FieldObject> Self();
  Ptr<const SkillData> SkillInfo() const { return skillInfo_ ? &*skillInfo_ : nullptr; }
  Ref<Contracts::SkillUseInfo> SkillUseInfo() const { return skillUseInfo_; }
  // The "SkillObjectEvent" row of its hits.
  int32_t SkillObjectEventClassId();
  int32_t HitFieldObjectCount();
  // Both records are copied.
  void Init(Ptr<FieldObject> owner, const SkillData& skill, const Ref<Contracts::SkillUseInfo>& sui);
  // The script's own hit message for a target, if it wants one.
  bool CreateCustomMessage(Ptr<FieldObject> targetObj, Ref<MessageBase>& msg);
  // Handles of the objects that it may not hit again.
  Seq<int32_t> GetHitTargetExclusionList();
  // False if it was there, or if the object may hit again.
  bool AddHitTargetExclusionList(int32_t handle);
  Seq<Ptr<FieldObject>> GetCollidedFieldChar();
  void Remove();
  // Seconds.
  double LifeTime();
  void OnUpdate(double deltaTime) override;
  // The skill object begins once its script is there.
  void OnChangedParentScript() override;

 private:
  // The row's "MoveType".
  ENUM(MoveType, int32_t, none, fire, arrive, move, attach, appear);

  FieldObject* FindOwner() const;
  Ptr<FieldObject> FindTarget() const;
  Vec2 StartPosition(FieldObject& owner);
  Vec2 ArrivalPosition();
  void Begin(FieldObject& owner);
  void ReadHitTimes();
  void ReadArea();
  void BeginMove();
  void Move(FieldObject& owner, double deltaTime);
  void CheckHits();
  std::vector<FieldObject*> FindInArea(FieldObject& owner) const;
  bool IsInArea(FieldObject& fo) const;
  void HitSome(FieldObject& owner, std::vector<FieldObject*> candidates);
  void UpdateCollided(const std::vector<FieldObject*>& targets);
  void BroadcastSpawn(FieldObject& owner);
  void Despawn(Ptr<FieldObject> owner);

  Scripting::IFieldSkillScript* script_ = nullptr;
  std::optional<SkillData> skillInfo_;
  Ref<Contracts::SkillUseInfo> skillUseInfo_;
  std::weak_ptr<FieldObject> owner_;
  Str ownerFaction_, effectiveRelation_;
  int32_t ownerHandle_ = 0, targetHandle_ = 0, skillObjectEventClassId_ = 0;
  Vec2 startPos_;

  MoveType moveType_{};
  double firedAngle_ = 0, speed_ = 0;
  double xAmp_ = 0, yAmp_ = 0;
  Str xt_, yt_;

  GameCommon::AreaShape areaShape_{};
  double areaMin_ = 0, areaMax_ = 0, offset_ = 0, width_ = 0, angle_ = 0;

  GameCommon::HitCheckCondition hitCheckCondition_{};
  std::vector<double> hitTimes_, hitDelays_;  // the next one first
  double elapsedTime_ = 0, arrivalTime_ = 0, nextCollisionCheck_ = 0;
  int32_t hitIndex_ = 0, hitFieldObjectCount_ = 0;
  bool usesLifeTime_ = false, isReported_ = false, hasArrived_ = false, isRemoved_ = false;

  bool excludesHitTargets_ = false;
  Seq<int32_t> hitExclusionList_{empty};
  std::vector<int32_t> collidedHandles_;
};

}  // namespace ZoneServerLib::Components::Basic
