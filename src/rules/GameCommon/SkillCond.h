// The conditions under which automatic combat uses each skill: the rows of the table "BT_SkillSet".
#pragma once

#include "base/Dict.h"
#include "base/Ptr.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "rules/GameCommon/Fwd.h"

namespace GameCommon {

struct SkillCond {
  int32_t ClassId = 0;
  Str SkillName;
  // Condition to operator and percentage.
  Dict<Str, std::pair<Str, double>> HPPercentageCondition, MPPercentageCondition;
  // Relation to how many there must be nearby, and to the buffs that they must have or lack.
  Dict<Str, int32_t> RelationsAndNumbersNearbyChecklist;
  Dict<Str, Seq<Str>> RelationsAndBuffsNearbyChecklist, RelationsAndNoBuffsNearbyChecklist;
  Dict<Str, Str> TargetPropertyChecklist;
  std::pair<Str, int32_t> HasStackBuff;
  int32_t IsTargetInRange = 0;
  std::pair<double, int32_t> HitCondition;
  int32_t TargetedAtMe_count = 0, TargetedAtOwner_count = 0;
  Seq<Str> CombinationSkillList;
  bool UnusedFirstAttack = false;
  // When to end a channelled skill: seconds, loops, operator and percentage.
  double Channeling_MaxDuration = 0;
  int32_t Channeling_MaxCount = 0;
  std::pair<Str, int32_t> Channeling_CancelMP, Channeling_CancelHP;

  explicit SkillCond(const IES::IESClass& row);
};

// The client and the zone check the conditions each in its own way.
class ISkillUseCondition {
 public:
  virtual bool HPPercentageCondition(const SkillCond& cond) = 0;
  virtual bool MPPercentageCondition(const SkillCond& cond) = 0;
  virtual bool RelationsAndNumbersNearbyChecklist(const SkillCond& cond) = 0;
  virtual bool RelationsAndBuffsNearbyChecklist(const SkillCond& cond) = 0;
  virtual bool RelationsAndNoBuffsNearbyChecklist(const SkillCond& cond) = 0;
  virtual bool CombinationSkillList(const SkillCond& cond) = 0;
  virtual bool TargetedAtMe(const SkillCond& cond) = 0;
  virtual bool TargetedAtOwner(const SkillCond& cond) = 0;
  virtual bool TargetPropertyChecklist(const SkillCond& cond) = 0;
  virtual bool IsTargetInRange(const SkillCond& cond) = 0;
  virtual bool UnusedFirstAttack(const SkillCond& cond) = 0;
  virtual bool HitCondition(const SkillCond& cond) = 0;

 protected:
  ~ISkillUseCondition() = default;
};

class ISkillCancelCondition {
 public:
  virtual bool Channeling_CancelMaxDuration(const SkillCond& cond) = 0;
  virtual bool Channeling_CancelMaxCount(const SkillCond& cond) = 0;
  virtual bool Channeling_CancelMP(const SkillCond& cond) = 0;
  virtual bool Channeling_CancelHP(const SkillCond& cond) = 0;

 protected:
  ~ISkillCancelCondition() = default;
};

class ISkillCondChecker : public ISkillUseCondition, public ISkillCancelCondition {
 public:
  virtual bool ChannelingCancel(const SkillCond& cond) = 0;
  virtual bool SkillUseCondition(const SkillCond& cond) = 0;

 protected:
  ~ISkillCondChecker() = default;
};

class ISkillCaster {
 public:
  virtual Ptr<IES::IESClass> AnimList() = 0;
  virtual Ptr<IES::IESTable> AnimEventTable() = 0;
  virtual GameCommon::CasterState CasterState() = 0;

 protected:
  ~ISkillCaster() = default;
};

namespace SkillCondUtil {

// The conditions of a set in their order. A set is read once and kept, whatever happens to the table.
Seq<SkillCond> GetSkillSet(std::string_view btSkillSetName);

// Compares by "lt", "le", "eq", "nq", "ge" or "gt"; false for any other operator. A current value that is NaN counts as 0.
bool CompareCondition(std::string_view compareCondition, double currentValue, double compareValue);
inline bool PercentageCondition(std::string_view percentageCondition, double currentPercent, double comparePercent) {
  return CompareCondition(percentageCondition, currentPercent, comparePercent);
}

}  // namespace SkillCondUtil
}  // namespace GameCommon
