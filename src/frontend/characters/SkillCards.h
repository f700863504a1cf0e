// Skills outside of their job's page: as a card, on a quick slot, as an icon with its level.
#pragma once

#include "frontend/characters/Skills.h"
#include "frontend/widgets/SmallSlots.h"

// All that it does, and the job's level that opens it.
struct Slot_JobSkill final : Slot {
  ENUM(Type, int32_t, Basic, Combined, Enhanced);
  Use<engine::Texture> texture_icon;
  Use<Sprite> sprite_bg;
  Use<Label> label_name, label_desc, label_skillType;
  Use<Slot_Req> slot_Req;
  FIELDS(texture_icon, sprite_bg, label_name, label_desc, label_skillType, slot_Req)

  void UpdateSlot(const IES::IESClass& skillSlot, const ViewModel::JobInfo& job, Type type);
};

struct Slot_EquipSkill final : Slot {
  Use<GameObject> Obj_Empty, Obj_Skill, Obj_Select;
  Use<Sprite> sprite_skillIcon;
  Use<Label> label_skillName;
  FIELDS(Obj_Empty, Obj_Skill, Obj_Select, sprite_skillIcon, label_skillName)

  void UpdateInfo(Ptr<const IES::IESClass> skill, bool isEquipped);  // null: the slot is free
};

struct Slot_SkillInfo final : Slot {
  Use<Sprite> sprite_icon, sprite_Lock, sprite_equip;
  Use<Label> label_Level;
  FIELDS(sprite_icon, sprite_Lock, sprite_equip, label_Level)

  // Level 0 isn't learned yet.
  void UpdateInfo(const IES::IESClass& skill, int32_t level, const ViewModel::JobInfo& job);
};
