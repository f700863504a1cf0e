// The player's skills, and which of them is on which button.
#pragma once

#include <vector>

#include "client/Control/SkillInstance.h"
#include "foundation/Util/Clock.h"
#include "rules/GameCommon/SkillSlots.h"

namespace ClientLib {

class SkillInventory {
 public:
  explicit SkillInventory(Client& client) : client_(client) {}

  // Logged and left out if its handle is taken.
  void Add(const Ref<SkillInstance>& skill);
  bool Remove(int32_t skillHandle);
  // Ends the current skill.
  void Reset();
  void Clear();

  // Null if it isn't learned; of several the last one.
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

  GameCommon::UseSkillResult UseSkill(Ptr<SkillInstance> nextSkill);
  // The result that UseSkill would have; nothing is used, and OnChangeSkill isn't raised.
  GameCommon::UseSkillResult CanBeUseCurrentSkill(Ptr<SkillInstance> nextSkill) const;
  bool CanBeCancelCurrentSkill(const SkillInstance& nextSkill) const;
  // The current skill ends with its animation. The last one is forgotten after a while.
  void UpdateTimer(const FieldObject& caster, double timeTotal, bool casterStateValid);

  Ref<SkillInstance> CurrentSkillInstance, LastUsedSkillInstance;
  // Asked to switch to a skill, or to none.
  Func<bool(SkillInventory&, Ptr<SkillInstance>)> OnChangeSkill;
  bool NoCoolMode = false;              // cooldowns don't count
  bool CheatSkillAreaActivate = false;  // objects show the areas of all attack skills

 private:
  template <class Fits>
  Ptr<SkillInstance> Find(Fits fits) const {
    for (auto skill = skills_.rbegin(); skill != skills_.rend(); ++skill)
      if (fits(**skill)) return *skill;
    return nullptr;
  }

  Client& client_;
  std::vector<Ref<SkillInstance>> skills_;
  GameCommon::CooldownGroupManager cooldowns_;
};

class SkillManager {
 public:
  using ButtonType = GameCommon::ButtonType;
  using SkillActivateInfo = GameCommon::SkillActivateInfo;

  SkillManager(Client& client, AutoCombatSetting& autoCombatSettings)
      : SkillInven(client), client_(client), settings_(autoCombatSettings) {}

  SkillInventory SkillInven;
  Ref<SkillInstance> ReservedSkill;  // to be used next
  base::Event<> OnChangedSlotActivate;

  // The slots follow with the next Update.
  void Add(const Ref<SkillInstance>& skill);
  void Remove(int32_t skillHandle) { SkillInven.Remove(skillHandle); }
  void Clear();
  void Reset() { SkillInven.Reset(); }
  void CurrentSkillInstance(const Ref<SkillInstance>& value) {
    SkillInven.CurrentSkillInstance = value;
    if (value) SkillInven.LastUsedSkillInstance = value;
  }
  Ptr<SkillInstance> FindSkillByHandle(int32_t handle) const { return SkillInven.FindSkillByHandle(handle); }
  Ptr<SkillInstance> FindSkillByClassID(int32_t classId) const { return SkillInven.FindSkillByClassID(classId); }
  Ptr<SkillInstance> FindSkillByClassName(std::string_view className) const { return SkillInven.FindSkillByClassName(className); }
  GameCommon::UseSkillResult UseSkillByClassID(int32_t classId) { return SkillInven.UseSkill(FindSkillByClassID(classId)); }
  // Whatever stands against it.
  void ForcedUseSkill(std::string_view className);
  void Update(double timeStamp, Ptr<FieldObject> player, Ptr<JobInstance> jobInst);

  // Slots. Buttons are those of the active ones.

  void RefreshSkillSets(const Str& jobName);
  // Whether the button's skill can be used, and what it lacks.
  std::pair<GameCommon::SkillUsageMessageType, Str> IsSkillEnable(ButtonType button) const;
  Ptr<SkillInstance> FindSkillByInputButton(ButtonType button) const;
  Ptr<const SkillActivateInfo> FindSkillSlotActivateInfo(ButtonType button) const { return slots_.Find(button); }
  Ptr<const SkillActivateInfo> FindSkillSlotActivateInfo(int32_t classId) const { return slots_.Find(classId); }
  Ptr<const SkillActivateInfo> FindSkillSlotActivateInfo(std::string_view skillName) const { return slots_.Find(skillName); }
  // All of the job.
  const std::vector<SkillActivateInfo>& GetSkillActivateInfos() const { return slots_.All(); }
  const GameCommon::SkillSlots::ByButton& GetSkillSlotInfos() const { return slots_.Buttons(); }
  // Of the buttons Skill1 to Skill5: the skills' class ids, and those that are learned.
  std::vector<int32_t> GetActiveSkillSlots() const;
  std::vector<Ref<SkillInstance>> GetActiveSkills() const;
  // The attack button's; 0 if there is none.
  int32_t GetNormalAttackId() const;

 private:
  bool CheckSlotActivate(const SkillActivateInfo& info, const FieldObject& player) const;

  Client& client_;
  AutoCombatSetting& settings_;
  GameCommon::SkillSlots slots_;
  bool areSlotsOutdated_ = false;
};

// A fellow's skills. Tells by a sign over its head when one of them would profit from a buff.
class FellowSkillInventory {
 public:
  FellowSkillInventory(Client& client, FieldObject& owner);

  void Update(double deltaTime_s);
  Ptr<SkillInstance> FindSkillByClassID(int32_t classId) const;
  // The target that the fellow attacks.
  void SetTargetHandle(int32_t handle) { targetHandle_ = handle; }

 private:
  bool IsBoosted(const SkillInstance& skill) const;

  Client& client_;
  FieldObject& owner_;
  OrderedMap<int32_t, Ref<SkillInstance>> skills_;  // by class id
  GameCommon::CooldownGroupManager cooldowns_;
  int32_t targetHandle_ = 0;
  Util::Clock clock_;
};

}  // namespace ClientLib
