#include "frontend/dots/AbilityDots.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/dots/Rows.h"
#include "frontend/dots/Rules.h"
#include "frontend/kit/Client.h"

namespace Dots {
namespace {

// Whether the character may learn it, and hasn't looked at it yet.
bool IsNewlyOpen(const Node& node) {
  const auto& player = client().Player;
  const auto ability = RowOf("Ability", node.Name);
  if (!player || !ability || !IsUnlocked("Unlock_SkillReinforce") || kSeenAbilities.Has(node.Id)) return false;
  if (player->GetIntOrDefault("Level") < ability->GetIntOrDefault("ReqCharLevel", 1)) return false;
  const auto needed = IES::GetStringIntDictionary(*ability, "ReqJobLevel");
  return std::ranges::any_of(client().Character->Jobs(), [&](const auto& job) {
    return needed.begin() != needed.end() && job->ClassName() == needed.begin()->first && job->JobLevel() >= needed.begin()->second;
  });
}

// A job's ability is done with when it is switched on, a skill's as soon as it is learned.
NODE(JobAbilityNode) {
  const auto learned = client().Character->FindAbility(Name);
  return !(learned && learned->IsActivated()) && IsNewlyOpen(*this);
}
NODE(SkillAbilityNode) { return !client().Character->FindAbility(Name) && IsNewlyOpen(*this); }

// False if the skill has no abilities.
bool AddSkill(Tree& tree, Node& slot, const Str& name) {
  const auto skill = RowOf("Skill", name);
  if (!skill) return false;
  Node& node = tree.Add(slot, name, skill->ClassId());
  const Str category = skill->GetStringOrDefault("AbilityCategory");
  if (!category.empty()) AddRows<SkillAbilityNode>(tree, node, RowsOf("Ability", category));
  return !category.empty();
}

}  // namespace

void SetJobNode(Tree& tree, const IES::IESClass& job) {
  const auto jobs = tree.Find("Job");
  if (!jobs || jobs->Find(job.ClassName())) return;
  Node& node = tree.Add(*jobs, job.ClassName(), job.ClassId());
  AddRows<JobAbilityNode>(tree, tree.Add(node, "JobAbility"), RowsOf("Ability", job.ClassName()));

  Node& skills = tree.Add(node, "SkillAbility");
  for (int32_t slot = 1; slot <= 5; ++slot) tree.Add(skills, Format("SkillSlot{0}", slot), slot);
  for (const auto& row : RowsOf("SkillSlot", job.ClassName())) {
    const Str key = row->GetStringOrDefault("KeyBinding");
    if (row->GetBoolOrDefault("IsLinkSkill") || key == "Attack") continue;
    const auto slot = skills.Find(Replace(key, "Skill", "SkillSlot"));
    if (!slot) {
      Logger::Log::Warn("NewDotTree", "Init() - Unknown SkillSlot KeyBinding! {0}", key);
    } else if (AddSkill(tree, *slot, row->GetStringOrDefault("SkillName"))) {
      for (const Str& name : IES::GetStringArray(*row, "CombinationSkill")) AddSkill(tree, *slot, name);
      AddSkill(tree, *slot, row->GetStringOrDefault("EnhancedSkill"));
    }
  }
}

}  // namespace Dots
