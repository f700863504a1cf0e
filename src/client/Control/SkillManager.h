// The player's skills, and which of them is on which button.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "client/Control/SkillCondChecker.h"
#include "client/Control/SkillInstance.h"

namespace ClientLib {

class SkillInventory {
 public:
  explicit SkillInventory(Client& client) : client_(client) {}

  void Add(const Ref<SkillInstance>& skill) { skills_.push_back(skill); }
  bool Remove(int32_t skillHandle) {
    return std::erase_if(skills_, [=](const auto& skill) { return skill->Handle == skillHandle; });
  }
  void Clear() { skills_.clear(); }
  // Null if it isn't learned.
  Ptr<SkillInstance> FindSkillByHandle(int32_t handle) const {
    return Find([=](const SkillInstance& skill) { return skill.Handle == handle; });
  }
  Ptr<SkillInstance> FindSkillByClassID(int32_t classId) const {
    return Find([=](const SkillInstance& skill) { return skill.ClassId() == classId; });
  }
  Ptr<SkillInstance> FindSkillByClassName(std::string_view className) const {
    return Find([=](const SkillInstance& skill) { return skill.ClassName() == className; });
  }
  auto begin() const { return skills_.begin(); }
  auto end() const { return skills_.end(); }

  Ref<SkillInstance> CurrentSkillInstance, LastUsedSkillInstance;
  // Asked to switch to a skill, or to none.
  Func<bool(SkillInventory&, Ptr<SkillInstance>)> OnChangeSkill;
  bool NoCoolMode = false;              // cooldowns don't count
  bool CheatSkillAreaActivate = false;  // objects show the areas of all attack skills

 private:
  template <class Fits>
  Ptr<SkillInstance> Find(Fits fits) const {
    for (const auto& skill : skills_)
      if (fits(*skill)) return skill;
    return nullptr;
  }

  Client& client_;
  std::vector<Ref<SkillInstance>> skills_;
};

class SkillManager {
 public:
  SkillManager(Client& client, AutoCombatSetting& autoCombatSettings) : SkillInven(client), client_(client) {}

  SkillInventory SkillInven;
  ClientLib::SkillCondChecker SkillCondChecker;
  Ref<SkillInstance> ReservedSkill;  // to be used next
  base::Event<> OnChangedSlotActivate;

  void Add(const Ref<SkillInstance>& skill) { SkillInven.Add(skill); }
  void Remove(int32_t skillHandle) { SkillInven.Remove(skillHandle); }
  void Clear() { SkillInven.Clear(); }
  void Reset() {}
  void CurrentSkillInstance(const Ref<SkillInstance>& value) {
    SkillInven.CurrentSkillInstance = value;
    if (value) SkillInven.LastUsedSkillInstance = value;
  }
  Ptr<SkillInstance> FindSkillByHandle(int32_t handle) const { return SkillInven.FindSkillByHandle(handle); }
  Ptr<SkillInstance> FindSkillByClassID(int32_t classId) const { return SkillInven.FindSkillByClassID(classId); }
  Ptr<SkillInstance> FindSkillByClassName(std::string_view className) const { return SkillInven.FindSkillByClassName(className); }
  GameCommon::UseSkillResult UseSkillByClassID(int32_t classId) { return {}; }
  void ForcedUseSkill(std::string_view className) {}
  void Update(double timeStamp, Ptr<FieldObject> player, Ptr<JobInstance> jobInst) {}

  // Slots.
  void RefreshSkillSets(const Str& jobName) {}
  // Whether the button's skill can be used, and what it lacks.
  std::pair<GameCommon::SkillUsageMessageType, Str> IsSkillEnable(GameCommon::ButtonType button) const { return {}; }
  Ptr<SkillInstance> FindSkillByInputButton(GameCommon::ButtonType button) const { return {}; }
  Ptr<const GameCommon::SkillActivateInfo> FindSkillSlotActivateInfo(GameCommon::ButtonType button) const { return {}; }
  Ptr<const GameCommon::SkillActivateInfo> FindSkillSlotActivateInfo(int32_t classId) const { return {}; }
  Ptr<const GameCommon::SkillActivateInfo> FindSkillSlotActivateInfo(std::string_view skillName) const { return {}; }
  // Of the buttons Skill1 to Skill5.
  std::vector<int32_t> GetActiveSkillSlots() const { return {}; }
  std::vector<Ref<SkillInstance>> GetActiveSkills() const { return {}; }
  // 0 if there is none.
  int32_t GetNormalAttackId() const { return 0; }

 private:
  Client& client_;
};

// A fellow's skills.
class FellowSkillInventory {
 public:
  FellowSkillInventory(Client& client, FieldObject& owner) : client_(client), owner_(owner) {}

  void Init() {}
  void Update(double deltaTime_s) {}
  Ptr<SkillInstance> FindSkillByClassID(int32_t classId) const { return {}; }
  void SetTargetHandle(int32_t handle) {}

 private:
  Client& client_;
  FieldObject& owner_;
};

}  // namespace ClientLib
