#include "frontend/characters/SkillCards.h"

#include <algorithm>

#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"

void Slot_JobSkill::UpdateSlot(const IES::IESClass& skillSlot, const ViewModel::JobInfo& job, Type type) {
  const auto skill = FindRow("Skill", skillSlot.GetStringOrDefault("SkillName"));
  if (!skill) return Object().Active(false);
  Object().Active(true);
  const int32_t needed = skillSlot.GetIntOrDefault("UnlockJobLv");
  const bool isOpen = job.GetJobLevel() >= needed, isBasic = type == Type::Basic;
  SetItemIcon(*skill, texture_icon);
  texture_icon->Tint = isOpen ? engine::Color{1, 1, 1, 1} : engine::Color{.5f, .5f, .5f, 1};
  texture_icon->Object().LocalScale = isBasic ? engine::Vector3{1, 1, 1} : engine::Vector3{.8f, .8f, .8f};
  sprite_bg->Name = isBasic ? "row_on" : "row";
  constexpr int32_t kTypes[] = {TextId(1381), TextId(1382), TextId(1383)};
  SetLabelText(label_skillType, Text(kTypes[static_cast<int32_t>(type)]));
  SetLabelText(label_name, IES::GetName(*skill));
  slot_Req->UpdateSlot(Text(1267, IES::GetName(*job.JobIes), needed), isOpen);
  std::string text;
  for (int32_t i = 0; i < 5; ++i) {
    const Str line = GetDescriptionCalcProperty(*skill, Format("Description{0}", i), 1, true);
    if (!line.empty()) text += Format("{0}{1}", text.empty() ? "" : "\n", line);
  }
  SetLabelText(label_desc, text);
}

void Slot_EquipSkill::UpdateInfo(Ptr<const IES::IESClass> skill, bool isEquipped) {
  ShowOnly(!skill, Obj_Skill, Obj_Empty);
  SetActive(Obj_Select, skill && isEquipped);
  if (!skill) return;
  sprite_skillIcon->Name = skill->GetStringOrDefault("Icon");
  SetLabelText(label_skillName, IES::GetName(*skill));
}

void Slot_SkillInfo::UpdateInfo(const IES::IESClass& skill, int32_t level, const ViewModel::JobInfo& job) {
  sprite_icon->Name = skill.GetStringOrDefault("Icon");
  SetActive(sprite_Lock, false);
  const auto used = client().SkillManager->GetActiveSkills();
  SetActive(sprite_equip,
            level > 0 && std::ranges::any_of(used, [&](const auto& each) { return each && each->ClassId() == skill.ClassId(); }));
  const bool isTooEarly = job.GetJobLevel() < skill.GetIntOrDefault("UsableLevel");
  SetLabelText(label_Level, level > 0    ? Str(Format("[ffd76c]Lv. {0}[-]", level))
                            : isTooEarly ? Str(Format("[e60d0d]{0}[-]", Text(723)))
                                         : Str(Format("[3dc636]{0}[-]", Text(722))));
}
