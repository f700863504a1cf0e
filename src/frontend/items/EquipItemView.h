// A place of what the hero wears: the item, or a picture of what belongs there.
#pragma once

#include "engine/Ui/Effects.h"
#include "frontend/items/Icon.h"
#include "frontend/kit/Rows.h"

// A socket of it.
struct UISlot_CardEquipInfoView final : Slot {
  Use<GameObject> Sprite_On;
  FIELDS(Sprite_On)
};

class UISlot_EquipItemView final : public Follows<Slot, ViewModel::IconViewModel> {
 public:
  Use<Label> UILabel_Reinforce, UILabel_Level;
  Use<Sprite> UISprite_Bg, UISprite_Grade;
  Use<engine::Texture> Texture_ItemIcon;
  engine::Uses<UISlot_CardEquipInfoView, 4> CardSlot;
  FIELDS(UILabel_Reinforce, UILabel_Level, UISprite_Bg, UISprite_Grade, Texture_ItemIcon, CardSlot)

  CHANGES;
  void OnClick_Select() { vm->Click(!vm->Click()); }
  ACTIONS(OnClick_Select)

 private:
  void OnHidden() override;
  void ShowEffect(engine::Live<engine::UiParticles>& effect, const Str& name);

  engine::Live<engine::UiParticles> gradeEffect_, equipedEffect_;
};
