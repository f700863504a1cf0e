// The button of one of the hero's skills: what it is, how long until it is ready, and whether it can be used at all.
#pragma once

#include "data/IES/IESClass.h"
#include "engine/Ui/Effects.h"
#include "frontend/hud/HeldButton.h"
#include "frontend/kit/Screen.h"

struct UIElement_Skill final : UIElement {
  using ButtonType = GameCommon::ButtonType;

  Use<HeldButton> Btn_Hold;
  Use<engine::Texture> texture_icon, texture_stackBuff;
  Use<Sprite> sprite_enable, sprite_cooldown, sprite_press, spritePress;
  Use<engine::Bar> Sprite_Gaugebar;
  Use<Label> label_cooldown, label_StackCount, Label_UseCount;
  Use<GameObject> skillLock, StackBuff;
  Use<engine::UiParticles> DeActiveEffect, ActiveEffect, BoostbyBuffActiveEffect, ReservedSkillEffect;
  FIELDS(Btn_Hold, texture_icon, texture_stackBuff, sprite_enable, sprite_cooldown, sprite_press, spritePress, Sprite_Gaugebar,
         label_cooldown, label_StackCount, Label_UseCount, skillLock, StackBuff, DeActiveEffect, ActiveEffect, BoostbyBuffActiveEffect,
         ReservedSkillEffect)

  // Shows the skill that is on it now.
  void Bind(ButtonType button);
  // To be called when something has changed that may keep the skill from being used.
  void UpdateSkillEnable();

 private:
  void Awake() override;
  void OnHidden() override { wasReady_ = true; }
  void Update() override;

  Ptr<ClientLib::SkillInstance> Skill() const;
  bool IsLocked(const ClientLib::SkillInstance& skill) const;
  void UpdateViewStackBuff();
  bool IsBoosted() const;
  void ShowChanneling(const ClientLib::SkillInstance& skill);
  void Triggered();
  void Pressed(bool isDown);

  ButtonType button_ = ButtonType::None;
  int32_t skillId_ = 0;
  Ptr<IES::IESClass> boostRelation_;  // whose buff makes it stronger
  Str boostTag_;
  bool isStackFull_ = false;
  bool wasReady_ = true, wasReserved_ = false;
  Subscription triggers_, presses_;
};
