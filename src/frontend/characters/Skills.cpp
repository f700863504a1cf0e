#include "frontend/characters/Skills.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"

namespace ViewModel {

using IES::IESClass, IES::IESTableManager::GetByCategory, IES::GetStringArray;

namespace {

// The owner's abilities that the job opens, in their order on the board.
std::vector<AbilityInfo> AbilitiesOf(const IESClass& owner, const IESClass& job) {
  const IES::RowList rows = GetByCategory("Ability", owner.GetStringOrDefault("AbilityCategory"));
  std::vector<Ptr<IESClass>> sorted(rows.begin(), rows.end());
  std::ranges::stable_sort(sorted, {}, [](const auto& row) { return row->GetIntOrDefault("Index"); });
  std::vector<AbilityInfo> abilities;
  for (const auto& row : sorted)
    if (const AbilityInfo ability(row); ability.ReqJobClassName == job.ClassName()) abilities.push_back(ability);
  return abilities;
}

SkillInfo SkillOf(Ptr<IESClass> slot, const IESClass& job) {
  SkillInfo info{.SkillSlotIes = slot, .SkillIes = FindRow("Skill", slot->GetStringOrDefault("SkillName"))};
  if (info.SkillIes) info.AbilityList = AbilitiesOf(*info.SkillIes, job);
  return info;
}

// Linked skills have slots of their own, which may not be shown.
void AddLinks(SkillInfo& info, const IES::RowList& slots, const IESClass& job) {
  for (const char* column : {"CombinationSkill", "EnhancedSkill"})
    for (const Str& name : GetStringArray(*info.SkillSlotIes, column)) {
      const auto slot = std::ranges::find_if(slots, [&](const auto& each) { return each->GetStringOrDefault("SkillName") == name; });
      if (slot != slots.end()) {
        info.LinkSkillInfos.push_back(SkillOf(*slot, job));
      } else {
        Logger::Log::Error("SkillInfo", "not found skill slot in linkSkill {0}", name);
      }
    }
}

}  // namespace

// Jobs.

Ptr<ClientLib::JobInstance> JobInfo::GetJobInstance() const {
  for (const auto& job : client().Character->Jobs())
    if (JobIes && job->ClassName() == JobIes->ClassName()) return job.get();
  return nullptr;
}
int32_t JobInfo::GetJobLevel() const {
  const auto job = GetJobInstance();
  return job ? job->JobLevel() : 0;
}
bool JobInfo::IsActive() const {
  const auto& player = client().Player;
  return player && JobIes && player->JobName() == JobIes->ClassName();
}
bool OwnJob::HasChanged() {
  const auto& player = client().Player;
  const Str now = player ? player->JobName() : name_;
  return std::exchange(name_, now) != now;
}
JobInfo::JobChangeType JobInfo::RequestJobChange() const {
  const auto job = GetJobInstance();
  if (client().IsBattle) return JobChangeType::IsBattle;
  if (!job) return JobChangeType::NotFoundJobInstance;
  if (IsActive()) return JobChangeType::Equal;
  ReqZoneJobChange(client(), job->Handle);
  return JobChangeType::ReqSuccess;
}

// Skills.

SkillTexts::SkillTexts(const IESClass& skill) {
  const auto describe = [&](const char* column) { return GetDescriptionCalcProperty(skill, column, 1, true); };
  Sp = describe("DescriptionSP");
  Cooldown = describe("DescriptionCooldown");
  Type = describe("DescriptionType");
  Target = describe("DescriptionTarget");
  const Str text = describe("Description"), boost = describe("DescriptionBoost");
  Description = boost.empty() ? text : Str(Format("{0}\n[FFD100][{1}][-] {2}", text, Text(1782), boost));
}

// The board.

std::vector<JobInfo> SkillViewModel::JobList() {
  std::vector<JobInfo> jobs;
  if (client().Player)
    for (const auto& job : GetByCategory("Job", client().Player->GetStringOrDefault("JobCategory")))
      if (job->GetBoolOrDefault("Create")) jobs.push_back({job});
  return jobs;
}

void SkillViewModel::OnSelectTab(std::string_view name) {
  const auto job = FindRow("Job", name);
  if (!job) return;
  SkillList = {{.SkillSlotIes = job}};
  DefaultAbilities.clear();
  const auto innate = IES::GetStringIntDictionary(*job, "DefaultAbility");
  for (const AbilityInfo& ability : AbilitiesOf(*job, *job))
    (innate.Find(ability.AbilityIes->ClassName()) ? DefaultAbilities : SkillList[0].AbilityList).push_back(ability);
  const IES::RowList slots = GetByCategory("SkillSlot", job->GetStringOrDefault("SkillSlotCategory"));
  for (const auto& slot : slots) {
    if (!slot->ContainsKey("UI_SHOW")) continue;
    SkillList.push_back(SkillOf(slot, *job));
    AddLinks(SkillList.back(), slots, *job);
  }
  CurJobInfo({job});
  ChangeView(true);
}

SkillViewModel::Boards SkillViewModel::SkillAbilityLoadMapPanels() const {
  Boards boards;
  const auto add = [&](size_t column, const std::vector<AbilityInfo>& abilities) {
    for (const AbilityInfo& ability : abilities) {
      auto& board = boards[ability.ReqJobLevel];
      board.resize(SkillList.size());
      board[column].push_back(ability);
    }
  };
  for (size_t i = 0; i < SkillList.size(); ++i) {
    add(i, SkillList[i].AbilityList);
    for (const SkillInfo& link : SkillList[i].LinkSkillInfos) add(i, link.AbilityList);
  }
  return boards;
}

void SkillViewModel::ChangeView(bool isLoadMap) {
  if (!isLoadMap && !SkillList.empty()) SelectedSkill(SkillList[0].Row().ClassName());
  IsLoadMap(isLoadMap);
}
void SkillViewModel::SelectSkill(const Str& className) {
  SelectedSkill(className);
  if (IsLoadMap()) IsLoadMap(false);
}
Ptr<const SkillInfo> SkillViewModel::SelectedSkillInfo() const {
  for (const SkillInfo& skill : SkillList) {
    if (skill.Row().ClassName() == SelectedSkill()) return &skill;
    for (const SkillInfo& link : skill.LinkSkillInfos)
      if (link.Row().ClassName() == SelectedSkill()) return &link;
  }
  return nullptr;
}

}  // namespace ViewModel
