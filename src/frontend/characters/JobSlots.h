// What the page of a job is made of: the jobs beside it, their skills, and all that they teach.
#pragma once

#include "engine/Ui/Lists.h"
#include "frontend/characters/SkillSlots.h"
#include "frontend/widgets/SmallSlots.h"

struct Slot_Job final : Slot {
  Use<GameObject> obj_Equip, obj_Lock, ActiveObj, DeActiveObj, RedDot;
  Use<Label> label_name;
  FIELDS(obj_Equip, obj_Lock, ActiveObj, DeActiveObj, RedDot, label_name)

  Func<void()> Choose;
  void UpdateSlot(const ViewModel::JobInfo& job, bool isChosen);
  void OnClick_Job() {
    if (const auto choose = Choose) choose();  // which may fill the slot anew
  }
  ACTIONS(OnClick_Job)
};

// A skill with those that it is combined with or turns into.
struct UISlot_JobSkill final : Slot {
  Use<engine::Texture> SkillTexture;
  Use<GameObject> SelectedSkill, Block, RedDot;
  engine::Uses<UISlot_LinkSkill, 3> Links;
  FIELDS(SkillTexture, SelectedSkill, Block, RedDot, Links)

  void UpdateSlot(const ViewModel::SkillInfo& skill, bool isLocked, const Str& selected, SkillChosen choose);
  void OnClick_Skill() { Tell(choose_, skill_); }
  ACTIONS(OnClick_Skill)

 private:
  Str skill_;
  SkillChosen choose_;
};

// How far the hero is with an ability.
struct AbilityState {
  explicit AbilityState(const ViewModel::AbilityInfo& ability);

  ViewModel::AbilityInfo Ability;
  std::vector<ViewModel::Condition> Conditions;  // of its next level
  int32_t Level = 0;
  bool IsMaster = false;
  bool IsActive = false;
  bool IsOpen = false;    // nothing but materials may be missing
  bool HasItems = false;  // nor these
  // The conditions that the hero doesn't meet yet, apart from materials: "Recruit Lv.2, Endurance Lv.1".
  Str Missing() const;
  Ptr<const ViewModel::Condition> Cost() const;
};
// The abilities of a job or a skill: those that the hero is best at come first.
std::vector<AbilityState> AbilitiesOf(const IES::IESClass& owner);

// An ability in a list. A click tells all of it; the sign beside its name, when it works.
struct Slot_Ability final : Slot {
  Use<engine::Texture> texture_icon, Texture_ReqItemIcon;
  Use<Label> label_name, label_level, label_desc, label_enable, Label_StackCount, Label_RequiredInfo;
  Use<GameObject> obj_Lock, obj_Enable, obj_ActiveMask, RedDot, Btn_ActiveInfo;
  Rows<Slot_Req> grid_activeAbility;
  FIELDS(texture_icon, Texture_ReqItemIcon, label_name, label_level, label_desc, label_enable, Label_StackCount, Label_RequiredInfo,
         obj_Lock, obj_Enable, obj_ActiveMask, RedDot, Btn_ActiveInfo, grid_activeAbility)

  Func<void()> Choose;
  void UpdateSlot(const AbilityState& state);
  void OnClick_Ability() {
    if (const auto choose = Choose) choose();
  }
  void OnClick_ActiveInfo() { ShowConditions(!grid_activeAbility->Object().Active()); }
  void OnClick_OpenReqItemTooltip();
  ACTIONS(OnClick_Ability, OnClick_ActiveInfo, OnClick_OpenReqItemTooltip)

 private:
  void ShowConditions(bool areShown);

  Ptr<IES::IESClass> item_;
};
