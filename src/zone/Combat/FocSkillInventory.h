// A character's skills: where they come from, on which buttons they are, and whether one
// may be used now. Times are the owner's seconds.
#pragma once

#include <memory>
#include <vector>

#include "base/Event.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/SkillSlots.h"
#include "zone/Combat/Fwd.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Contracts/ISkillInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocSkillInventory : public FOComponent, public ISkillInventory, public ILeaveWorldProcess {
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
  // Lets the scripts compute their skills anew.
  void Refresh();
  void JobLevelUp(int32_t level);
  // What an NPC's or a fellow's row gives it; `init` when it is created.
  void DefaultActiveSkill(bool init);
  // The rows of a job's slots.
  static Seq<Ptr<IESClass>> GetActiveSkills(Ptr<IJobInstance> job);
  void SetStartSkill(int32_t key, const Str& className);

  // The last one that came with that id; null if there is none.
  Ptr<SkillInstance> FindInstance(int32_t classId) const;
  const GameCommon::SkillSlots& SkillSlots() const { return slots_; }

  GameCommon::UseSkillResult UseSkill(Ptr<SkillInstance> skill);
  bool CanBeCancelCurrentSkill(SkillInstance& next);
  bool CancelCurrentSkillByJump();
  bool HasCooldown(SkillInstance& skill);
  bool IsInSkillRange(SkillInstance& skill);
  // Whole seconds by class id.
  Dict<int32_t, int32_t> GetRemainCooldownSkillList(double time);

  Promise<> SaveData() override;
  double TimeTotal() override;
  Seq<Ptr<ISkill>> GetEnumerator() override;
  void Load(const DbSkillInventory& dbInfo, Ptr<IJobInstance> jobId) override;
  void OnChangeJob(Ptr<IJobInstance> prevJob, Ptr<IJobInstance> nextJob) override;
  Ptr<ISkill> FindSkillByClassID(int32_t skillId) override;
  Ptr<ISkill> FindSkillByClassName(std::string_view skillName) override;
  Ptr<ISkill> FindSkillByHandle(int32_t skillHandle) override;
  Ptr<ISkill> FindSkillByButtonType(GameCommon::ButtonType type) override;
  GameCommon::UseSkillResult UseSkillByClassID(int32_t classid) override;
  GameCommon::UseSkillResult UseSkillByClassName(std::string_view className) override;
  GameCommon::UseSkillResult UseSkillByHandle(int32_t handle) override;
  GameCommon::UseSkillResult UseSkillByButtonType(GameCommon::ButtonType buttonType) override;
  void ForcedUseSkill(std::string_view className) override;
  Ptr<ISkill> CurrentSkillInstance() override;
  void CurrentSkillInstance(Ptr<ISkill> value) override;
  Ptr<ISkill> LastUsedSkillInstance() override;
  void Reset() override;
  bool MoveCanBeCancelCurrentSkill() override;
  bool CanBeCancelCurrentSkillWhenAI(Ptr<ISkill> nextSkill) override;
  bool CanSkillBeCasted(Ptr<ISkill> skillToCast) override;
  bool RequestCurrentSkillCancellation() override;
  Str FindNextSkillName(Ptr<ISkill> skillInst, int32_t transitionKeyCount) override;
  Ptr<ISkill> GetNextSkill(int32_t transitionKey) override;
  Str GetStartSkillName(int32_t key) override;
  int32_t GetHighestTransitionKey() override;
  GameCommon::ButtonType FindButtonTypeByClassId(int32_t classId) override;
  int32_t FindClassIdByButtonTpye(GameCommon::ButtonType type) override;
  void UpdateActivatedSkillSlots(int32_t ownerLevel) override;
  bool NoCoolMode() override;
  void NoCoolMode(bool value) override;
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
