#include "frontend/characters/SkillSlots.h"

#include <algorithm>

#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/characters/AbilityInfoView.h"
#include "frontend/dots/Seen.h"

using ViewModel::AbilityInfo, ViewModel::SkillInfo;

namespace {

constexpr engine::Color kLearned{1, 1, 1, 1}, kReady{1, 0.86f, 0.55f, 1}, kClosed{0.5f, 0.5f, 0.5f, 1};

// Its levels stand around the middle one of five places.
int32_t FirstPlace(int32_t maxLevel) {
  if (maxLevel < 1 || maxLevel > 5) Logger::Log::Error("UISlot_SkillAbility", "There are no places for {0} levels.", maxLevel);
  return std::clamp((5 - maxLevel) / 2, 0, 2);
}
void ShowLink(const SkillInfo& skill, const Use<Sprite>& sign) { sign->Name = skill.LinkSkillInfos.empty() ? "icon_link" : "icon_plus"; }

}  // namespace

void UISlot_SkillAbility::UpdateSlot(const AbilityInfo& ability) {
  ability_ = ability.AbilityIes;
  SetIcon(AbilitySkillTexture, ability.TexturePath());
  Refresh();
}
void UISlot_SkillAbility::Refresh() {
  using enum AbilityInfo::Step;
  const AbilityInfo ability(ability_);
  const AbilityInfo::Step step = ability.NextStep();
  // The player may learn it now, or has done so: then it has told him all that is new.
  if (step != Closed) Dots::kSeenAbilities.Add(ability_->ClassId());
  const int32_t level = ability.AbilityCurLevel(), most = ability.AbilityMaxLevel(), first = FirstPlace(most);
  for (int32_t i = 0; i < 5; ++i) {
    const int32_t place = i - first;
    SetActive(LevelSlots[i], place >= 0 && place < most);
    SetActive(LevelActiveSlots[i], place >= 0 && place < level);
    SetActive(LearnAbleSlots[i], place >= 0 && place == level && step == Ready);
  }
  SetActive(MasterFrame, step == Last);
  const engine::Color tint = level > 0 ? kLearned : step == Ready ? kReady : kClosed;
  AbilitySkillTexture->Tint = MainFrameSprite->Tint = tint;
  for (const auto& sprite : Frame) sprite->Tint = tint;
}
void UISlot_SkillAbility::OnClick_AbilityInfoPopup() { ShowAbility(ability_); }

void UISlot_SkillAbilityLoadMapBoard::UpdateSlot(int32_t level, bool isLocked, const std::vector<std::vector<AbilityInfo>>& columns) {
  SetLabelText(LevelLabel, Format("Lv. {0}", level));
  SetActive(IsLock, isLocked);
  for (size_t i = 0; i < AbilityGroup.size(); ++i) {
    Rows<UISlot_SkillAbility> column;
    column.Set(AbilityGroup[i].get());
    column.Fill(i < columns.size() ? columns[i] : std::vector<AbilityInfo>(), &UISlot_SkillAbility::UpdateSlot);
  }
}

void UISlot_SkillAbilityLoadMapBoard::Refresh() {
  for (const auto& group : AbilityGroup) RefreshRows<UISlot_SkillAbility>(*group);
}

void UISlot_LinkSkill::UpdateSlot(const SkillInfo& skill, SkillChosen choose, const Str& selected) {
  skill_ = skill.Row().ClassName();
  choose_ = choose;
  SetItemIcon(skill.Row(), MainTexture);
  SetActive(SelectedLink, skill_ == selected);
}

void UISlot_LoadMapSkill::UpdateSlot(const SkillInfo& skill, const Str& selected, SkillChosen choose) {
  skill_ = skill.Row().ClassName();
  choose_ = choose;
  SetItemIcon(skill.Row(), MainTexture);
  const auto& links = skill.LinkSkillInfos;
  SetActive(RightBottomSkillObj, !links.empty() || skill.IsEnhance());
  ShowLink(skill, RightBottomSprite);
  bool isSelected = skill_ == selected;
  for (size_t i = 0; i < CombinationSkillSlots.size(); ++i) {
    SetActive(CombinationSkillSlots[i], i < links.size());
    if (i >= links.size()) continue;
    CombinationSkillSlots[i]->UpdateSlot(links[i], choose);
    isSelected |= links[i].Row().ClassName() == selected;
  }
  SetActive(SelectedSkill, isSelected);
}

void UISlot_DefaultAbility::UpdateSlot(const AbilityInfo& ability) {
  SetIcon(AbilityTexture, ability.TexturePath());
  SetLabelText(Name, ability.AbilityName());
  SetLabelText(Description, ability.Description(1));
}

void UISlot_SkillSlotView::UpdateSlot(const IES::IESClass& skill, Func<void()> select) {
  select_ = select;
  if (Label_SkillName) SetLabelText(Label_SkillName, IES::GetName(skill));
  SetItemIcon(skill, Texture_SkillIcon);
}
