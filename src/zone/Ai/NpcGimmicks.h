// The three kinds of gimmicks. Each reads its row once, in Init, which throws if the row is invalid.
#pragma once

#include <vector>

#include "base/Seq.h"
#include "foundation/Util/Vec2.h"
#include "navigation/PathFinder/Fwd.h"
#include "zone/Contracts/Enums.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components::NpcGimmick::Logic {

using Contracts::ConditionSign;

// A condition on HP or MP as a part of the maximum: "lt:50" is less than half.
struct PartCondition {
  ConditionSign sign = ConditionSign::none;
  double ratio = 0;

  static PartCondition Parse(std::string_view text);
  bool Holds(double value, double max) const;
};

// The base of gimmicks, which add special behaviour to an NPC.
class Gimmick {
 public:
  virtual ~Gimmick() = default;

  const Str& ClassName() const { return className_; }
  void ClassName(const Str& value) { className_ = value; }
  // Whether to call TargetEnteredMap and TargetLeaveMap.
  bool IsTargetEvent() const { return isTargetEvent_; }
  void IsTargetEvent(bool value) { isTargetEvent_ = value; }

  // False if the row can't be used.
  virtual bool Init(Ptr<FieldObject> owner, Ptr<IESClass> info) = 0;
  virtual void Update(Ptr<FieldObject> owner) = 0;
  virtual void Destroy(Ptr<FieldObject> owner) {}
  virtual void TargetEnteredMap(Ptr<FieldObject> owner, Ptr<FieldObject> target) {}
  virtual void TargetLeaveMap(Ptr<FieldObject> owner, Ptr<FieldObject> target) {}

 private:
  Str className_;
  bool isTargetEvent_ = false;
};

// Adds a buff while the NPC's HP and MP fulfil the row's conditions.
class BuffGimmick final : public Gimmick {
 public:
  Str BuffName, ApplyType;
  int32_t BuffLevel = 1;
  PartCondition SignHP, SignMP;
  int32_t GimmickActivationCount = 0;  // no limit at 0
  int32_t UseCount = 0;

  bool Init(Ptr<FieldObject> owner, Ptr<IESClass> info) override;
  void Update(Ptr<FieldObject> owner) override;

 private:
  bool Check(FieldObject& owner) const;
  void Activate(FieldObject& owner);
};

// Summons other NPCs, and changes the NPC's HP when one of them is gone.
class SummonGimmick final : public Gimmick {
 public:
  // The conditions and effects for one kind of summon.
  class SummonChecker {
   public:
    using Place = std::pair<Str, Vec2>;  // "l": relative to the NPC, else on the map

    Str SummonNpcName, SummonNoticeMsg;
    int32_t SummonLevel = 1;
    Place SummonAnchorPos{"l", {}}, AttackToPos;
    int32_t ActivateCondition_SummonDelay = 0;  // seconds
    bool IgnoreFirstDelay = false;
    PartCondition ActivateCondition_HP;
    // The summon waits while an object of that name is on the map or, if the flag is set, while one of the other listed names is.
    Seq<std::pair<bool, Str>> ActivateCondition_TargetName{empty};
    int32_t MaxGimmickActivationCount = 0;  // no limit at 0
    int32_t GimmickActivationCount = 0;
    std::pair<Str, double> SummonDeadEvent_HP;  // "plus" or "sub", and the part of the maximum

    bool Check(FieldObject& owner, double timestamp);
    void Activate(FieldObject& owner, const Str& gimmick);
    void Destroy(FieldObject& owner);
    void TargetEnteredMap(FieldObject& target);
    void TargetLeaveMap(FieldObject& owner, FieldObject& target);

   private:
    Ptr<FieldObject> Summon(FieldObject& owner, IESClass& row, const PathFinder::NavigationPoint& place) const;

    std::vector<Str> m_targetNames;
    std::vector<int32_t> m_summons;  // handles
  };

  int32_t ConditionSuccessCount = -1;
  double Timestemp = 0;

  bool Init(Ptr<FieldObject> owner, Ptr<IESClass> info) override;
  void Update(Ptr<FieldObject> owner) override;
  void Destroy(Ptr<FieldObject> owner) override;
  void TargetEnteredMap(Ptr<FieldObject> owner, Ptr<FieldObject> target) override;
  void TargetLeaveMap(Ptr<FieldObject> owner, Ptr<FieldObject> target) override;

 private:
  std::vector<SummonChecker> m_summonCheckerList;
};

// Kills the NPC some time after it has entered the map.
class TimerGimmick final : public Gimmick {
 public:
  bool RemoveFieldObject = false;
  double ActiveTime = 0;  // seconds

  bool Init(Ptr<FieldObject> owner, Ptr<IESClass> info) override;
  void Update(Ptr<FieldObject> owner) override;
};

}  // namespace ZoneServerLib::Components::NpcGimmick::Logic
