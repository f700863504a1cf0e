// What the board of a job is made of: its skills, and abilities with their levels.
#pragma once

#include "engine/Ui/Lists.h"
#include "frontend/characters/Skills.h"
#include "frontend/kit/Rows.h"

// Refreshes the slots of a list that are shown.
template <class SlotType>
void RefreshRows(const Grid& list) {
  for (const auto& slot : list.Object().Children())
    if (slot->Active()) slot->template GetComponent<SlotType>()->Refresh();
}

// An ability, whose levels are dots: those that the hero has, and the one that he could learn now. A click tells all of it.
struct UISlot_SkillAbility final : Slot {
  Use<engine::Texture> AbilitySkillTexture;
  Use<GameObject> MasterFrame;
  Use<Sprite> MainFrameSprite;
  engine::Uses<Sprite, 1> Frame;
  engine::Uses<GameObject, 5> LevelSlots, LevelActiveSlots, LearnAbleSlots;
  FIELDS(AbilitySkillTexture, MasterFrame, MainFrameSprite, Frame, LevelSlots, LevelActiveSlots, LearnAbleSlots)

  void UpdateSlot(const ViewModel::AbilityInfo& ability);
  void Refresh();  // something was learned
  void OnClick_AbilityInfoPopup();
  ACTIONS(OnClick_AbilityInfoPopup)

 private:
  Ptr<IES::IESClass> ability_;
};

// The abilities that a level of the job opens, a column for each skill.
struct UISlot_SkillAbilityLoadMapBoard final : Slot {
  Use<Label> LevelLabel;
  Use<GameObject> IsLock;
  engine::Uses<Grid, 7> AbilityGroup;
  FIELDS(LevelLabel, IsLock, AbilityGroup)

  void UpdateSlot(int32_t level, bool isLocked, const std::vector<std::vector<ViewModel::AbilityInfo>>& columns);
  void Refresh();
};

// Called with the class name of the chosen skill, or of the job itself.
using SkillChosen = Func<void(const Str& skill)>;
// Takes copies, because `choose` may fill the slot anew.
inline void Tell(const SkillChosen choose, const Str skill) { choose(skill); }
struct UISlot_LinkSkill final : Slot {
  Use<engine::Texture> MainTexture;
  Use<Sprite> LinkTypeSprite;
  Use<GameObject> SelectedLink;
  FIELDS(MainTexture, LinkTypeSprite, SelectedLink)

  void UpdateSlot(const ViewModel::SkillInfo& skill, SkillChosen choose, const Str& selected = "");
  void OnClick_Button() { Tell(choose_, skill_); }
  ACTIONS(OnClick_Button)

 private:
  Str skill_;
  SkillChosen choose_;
};
struct UISlot_LoadMapSkill final : Slot {
  Use<engine::Texture> MainTexture;
  Use<Sprite> FrameSprite, RightBottomSprite;
  Use<GameObject> RightBottomSkillObj, SelectedSkill;
  engine::Uses<UISlot_LinkSkill, 2> CombinationSkillSlots;
  FIELDS(MainTexture, FrameSprite, RightBottomSprite, RightBottomSkillObj, SelectedSkill, CombinationSkillSlots)

  void UpdateSlot(const ViewModel::SkillInfo& skill, const Str& selected, SkillChosen choose);
  void OnClick_ActiveLinkSkillSlot() { Tell(choose_, skill_); }
  ACTIONS(OnClick_ActiveLinkSkillSlot)

 private:
  Str skill_;
  SkillChosen choose_;
};

// An ability that comes with a job.
struct UISlot_DefaultAbility final : Slot {
  Use<engine::Texture> AbilityTexture;
  Use<Label> Name, Description;
  Use<Sprite> BgSprite;
  FIELDS(AbilityTexture, Name, Description, BgSprite)

  void UpdateSlot(const ViewModel::AbilityInfo& ability);
};

// A skill of a field's boss, by its row of "Buff". The name may stand elsewhere.
struct UISlot_SkillSlotView final : Slot {
  Use<Label> Label_SkillName;
  Use<engine::Texture> Texture_SkillIcon;
  Use<GameObject> Obj_Selected;
  FIELDS(Label_SkillName, Texture_SkillIcon, Obj_Selected)

  void UpdateSlot(const IES::IESClass& skill, Func<void()> select);
  void OnClick_SelectSkill() { select_(); }
  ACTIONS(OnClick_SelectSkill)

 private:
  Func<void()> select_;
};
