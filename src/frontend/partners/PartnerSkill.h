// What a partner can do: an icon, and what it says of itself.
#pragma once

#include "engine/Ui/Pictures.h"
#include "frontend/kit/View.h"

// The row with a fellow's values at that level, for the texts of his skills. Null if there is none.
Ptr<const IES::IESClass> StatusRowOf(const IES::IESClass& fellow, int32_t level = 1);

struct Slot_FellowSkill final : Slot {
  Use<engine::Texture> texture_icon;
  Use<Sprite> sprite_cooldown, sprite_enable;
  Use<Label> label_cooldown;
  FIELDS(texture_icon, sprite_cooldown, sprite_enable, label_cooldown)

  Func<void()> Choose;
  void OnClick_SkillInfo() {
    if (const auto choose = Choose) choose();
  }
  ACTIONS(OnClick_SkillInfo)

  void Show(const IES::IESClass& skill, bool isLocked = false);
  // It rests as long as the player has that buff, which takes so many seconds.
  void RestsBy(const Str& buff, double seconds) { buff_ = buff, seconds_ = seconds; }

 private:
  void Update() override;
  Str buff_ = "";
  double seconds_ = 0;
};
