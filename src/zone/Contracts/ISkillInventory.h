// A character's skills. A combo begins with the start skill of a transition key
// and goes on as each skill says.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ISkillInventory {
 public:
  // Seconds: the clock of the cooldowns.
  virtual double TimeTotal() { return {}; }
  virtual Seq<Ptr<ISkill>> GetEnumerator() { return {}; }
  virtual void Load(const DbSkillInventory& dbInfo, Ptr<IJobInstance> jobId) {}
  virtual void OnChangeJob(Ptr<IJobInstance> prevJob, Ptr<IJobInstance> nextJob) {}

  // Null if there is none.
  virtual Ptr<ISkill> FindSkillByClassID(int32_t skillId) { return {}; }
  virtual Ptr<ISkill> FindSkillByClassName(std::string_view skillName) { return {}; }
  virtual Ptr<ISkill> FindSkillByHandle(int32_t skillHandle) { return {}; }
  virtual Ptr<ISkill> FindSkillByButtonType(GameCommon::ButtonType type) { return {}; }

  // Uses.
  virtual GameCommon::UseSkillResult UseSkillByClassID(int32_t classid) { return {}; }
  virtual GameCommon::UseSkillResult UseSkillByClassName(std::string_view className) { return {}; }
  virtual GameCommon::UseSkillResult UseSkillByHandle(int32_t handle) { return {}; }
  virtual GameCommon::UseSkillResult UseSkillByButtonType(GameCommon::ButtonType buttonType) { return {}; }
  // Whatever is in use.
  virtual void ForcedUseSkill(std::string_view className) {}
  virtual Ptr<ISkill> CurrentSkillInstance() { return {}; }
  virtual void CurrentSkillInstance(Ptr<ISkill> value) {}
  virtual Ptr<ISkill> LastUsedSkillInstance() { return {}; }
  // Forgets the current skill.
  virtual void Reset() {}

  // What may end the current skill.
  virtual bool MoveCanBeCancelCurrentSkill() { return {}; }
  virtual bool CanBeCancelCurrentSkillWhenAI(Ptr<ISkill> nextSkill) { return {}; }
  virtual bool CanSkillBeCasted(Ptr<ISkill> skillToCast) { return {}; }
  // While it is cast or channelled.
  virtual bool RequestCurrentSkillCancellation() { return {}; }

  // Combos. The first follow-up among the keys 0 to `transitionKeyCount`.
  virtual Str FindNextSkillName(Ptr<ISkill> skillInst, int32_t transitionKeyCount) { return {}; }
  // The follow-up of the current skill, else the start skill.
  virtual Ptr<ISkill> GetNextSkill(int32_t transitionKey) { return {}; }
  virtual Str GetStartSkillName(int32_t key) { return {}; }
  virtual int32_t GetHighestTransitionKey() { return {}; }

  // Button slots.
  virtual GameCommon::ButtonType FindButtonTypeByClassId(int32_t classId) { return {}; }
  virtual int32_t FindClassIdByButtonTpye(GameCommon::ButtonType type) { return {}; }
  virtual void UpdateActivatedSkillSlots(int32_t ownerLevel) {}

  // An operator turned the cooldowns off.
  virtual bool NoCoolMode() { return {}; }
  virtual void NoCoolMode(bool value) {}

 protected:
  ~ISkillInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
