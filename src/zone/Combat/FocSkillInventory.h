// A character's skills: their sources, their buttons, and whether one
// may be used now. Times are the owner's seconds.
#pragma once

#include <memory>
#include <vector>

#include "base/Event.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/SkillSlots.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocSkillInventory : public FOComponent, public ILeaveWorldProcess {
 public:
  // A button got another skill.
  base::Event<const GameCommon::SkillSlots::ByButton&> OnChangedSlotActivate;
  GameCommon::CooldownGroupManager CooldownGroupManager;

  FocSkillInventory();
  ~FocSkillInventory();

  // With their owner's object; `sync` builds the button slots anew in the next frame. False, and a log line, for a
  // handle that is there already.
  bool AddSkill(const std::shared_ptr<SkillInstance>& instance, bool sync);
  bool RemoveSkill(SkillInstance& instance);
  void Clear();
  // Has the scripts recalculate their skills.
  void Refresh();
  void JobLevelUp(int32_t level);
  // Adds the skills of an NPC's or a fellow's row; `init` when it is created.
  void DefaultActiveSkill(bool init);
  // The rows of a job's slots.
  static Seq<Ptr<IESClass>> GetActiveSkills(Ptr<JobInstance> job);
  void SetStartSkill(int32_t key, const Str& className);

  const GameCommon::SkillSlots& SkillSlots() const { return slots_; }

  GameCommon::UseSkillResult UseSkill(Ptr<SkillInstance> skill);
  bool CanBeCancelCurrentSkill(SkillInstance& next);
  bool CancelCurrentSkillByJump();
  bool HasCooldown(SkillInstance& skill);
  bool IsInSkillRange(SkillInstance& skill);
  // The remaining cooldowns in whole seconds, by class id.
  Dict<int32_t, int32_t> GetRemainCooldownSkillList(double time);

  Promise<> SaveData() override;
  // The clock of the cooldowns, in seconds.
  double TimeTotal();
  Seq<Ptr<SkillInstance>> GetEnumerator();
  void Load(const DbSkillInventory& dbInfo, Ptr<JobInstance> jobId);
  void OnChangeJob(Ptr<JobInstance> prevJob, Ptr<JobInstance> nextJob);
  // The last added skill that fits; null if there is none.
  Ptr<SkillInstance> FindSkillByClassID(int32_t skillId);
  Ptr<SkillInstance> FindSkillByClassName(std::string_view skillName);
  Ptr<SkillInstance> FindSkillByHandle(int32_t skillHandle);
  Ptr<SkillInstance> FindSkillByButtonType(GameCommon::ButtonType type);
  GameCommon::UseSkillResult UseSkillByClassID(int32_t classid);
  GameCommon::UseSkillResult UseSkillByClassName(std::string_view className);
  GameCommon::UseSkillResult UseSkillByHandle(int32_t handle);
  GameCommon::UseSkillResult UseSkillByButtonType(GameCommon::ButtonType buttonType);
  // Uses the skill even while another is in use.
  void ForcedUseSkill(std::string_view className);
  virtual Ptr<SkillInstance> CurrentSkillInstance();
  virtual void CurrentSkillInstance(Ptr<SkillInstance> value);
  Ptr<SkillInstance> LastUsedSkillInstance();
  // Forgets the current skill.
  void Reset();
  // Whether a move, or the next skill, may end the current skill.
  bool MoveCanBeCancelCurrentSkill();
  bool CanBeCancelCurrentSkillWhenAI(Ptr<SkillInstance> nextSkill);
  bool CanSkillBeCasted(Ptr<SkillInstance> skillToCast);
  // Cancels the current skill if it is being cast or channelled.
  virtual bool RequestCurrentSkillCancellation();
  Str FindNextSkillName(Ptr<SkillInstance> skillInst, int32_t transitionKeyCount);
  // The follow-up of the current skill, else the start skill.
  Ptr<SkillInstance> GetNextSkill(int32_t transitionKey);
  Str GetStartSkillName(int32_t key);
  int32_t GetHighestTransitionKey();
  GameCommon::ButtonType FindButtonTypeByClassId(int32_t classId);
  int32_t FindClassIdByButtonTpye(GameCommon::ButtonType type);
  void UpdateActivatedSkillSlots(int32_t ownerLevel);
  // Whether an operator turned the cooldowns off.
  bool NoCoolMode();
  void NoCoolMode(bool value);
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  template <class Match>
  Ptr<SkillInstance> Find(const Match& match) const;
  // A new skill with its cooldown, in seconds, or with what is left of its group's. Null, and a log line, if that fails.
  Ptr<SkillInstance> Add(int32_t classId, int32_t cooldown, bool sync);
  void RefreshSkillSets(const Str& category);
  bool CheckSlotActivate(const GameCommon::SkillActivateInfo& slot);
  bool HasPassed(double hold) const;
  void UpdateTimer(bool isPhaseOver);
  void SendChanges();

  std::vector<std::shared_ptr<SkillInstance>> m_skillInstList;
  std::shared_ptr<SkillInstance> m_currentSkillInstance, lastUsedSkillInstance_;
  OrderedMap<int32_t, Str> m_startSkillClassNames;
  GameCommon::SkillSlots slots_;
  Str m_lastSkillSlotCategoryName;
  bool refreshSkillSets_ = false;  // in the next frame
  bool slotsAreUpdated_ = false;   // in this frame
  double timeTotal_ = 0;
  bool noCoolMode_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
