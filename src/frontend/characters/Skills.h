// The board of a job: what its skills do, and the abilities that a hero learns level by level.
#pragma once

#include <map>

#include "frontend/characters/Abilities.h"
#include "frontend/kit/ViewModelBase.h"

namespace ClientLib {
class JobInstance;
}

namespace ViewModel {

// A job that the hero can have.
struct JobInfo {
  ENUM(JobChangeType, int32_t, ReqSuccess, Equal, NotFoundJobInstance, IsBattle);

  Ptr<IES::IESClass> JobIes;

  Ptr<ClientLib::JobInstance> GetJobInstance() const;  // null if he hasn't got it
  int32_t GetJobLevel() const;                         // 0 without it
  bool IsActive() const;                               // it is his job now
  JobChangeType RequestJobChange() const;
};

// Notices that the hero has another job: he gets it some time after the zone has agreed to it.
class OwnJob {
 public:
  bool HasChanged();  // since it was last asked

 private:
  Str name_;
};

// A skill of the job with the abilities that change it; or, without a skill, the job with abilities of its own.
struct SkillInfo {
  Ptr<IES::IESClass> SkillSlotIes, SkillIes;
  std::vector<SkillInfo> LinkSkillInfos;  // what it can be combined with, or turns into
  std::vector<AbilityInfo> AbilityList;

  const IES::IESClass& Row() const { return SkillIes ? *SkillIes : *SkillSlotIes; }
  bool IsEnhance() const { return !SkillSlotIes->GetStringOrDefault("EnhancedSkill").empty(); }
};

// What a skill does, in words.
struct SkillTexts {
  Str Sp, Cooldown, Type, Target, Description;
  explicit SkillTexts(const IES::IESClass& skill);
};

class SkillViewModel final : public ViewModelBase {
 public:
  // The jobs of the hero's kind.
  static std::vector<JobInfo> JobList();

  // The job whose board is shown, told with all that it has.
  PROP(JobInfo, CurJobInfo, Always)
  std::vector<SkillInfo> SkillList;  // the job itself first
  std::vector<AbilityInfo> DefaultAbilities;
  void OnSelectTab(std::string_view job);
  void Refresh() { CurJobInfo(JobInfo(CurJobInfo())); }  // something was learned

  // The abilities by the job's level that opens them; then a list for each entry of SkillList, where those of its links stand too.
  using Boards = std::map<int32_t, std::vector<std::vector<AbilityInfo>>>;
  Boards SkillAbilityLoadMapPanels() const;

  // Boards, or one of the skills: the list's first one, if none was asked for.
  PROP(bool, IsLoadMap, Always, true)
  PROP(Str, SelectedSkill, Always)
  void ChangeView(bool isLoadMap);
  void SelectSkill(const Str& className);
  Ptr<const SkillInfo> SelectedSkillInfo() const;
};

}  // namespace ViewModel
