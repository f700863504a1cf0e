/*
 * Draws one place of the worn equipment from its icon's view model, part by part as properties
 * change. An empty place shows its background picture and no numbers, effects or sockets. The two
 * particle effects are held here: ShowEffect replaces them and OnHidden removes them.
 */
#include "frontend/items/EquipItemView.h"

#include "base/Format.h"
#include "frontend/items/ItemView.h"
#include "frontend/rules/Grades.h"
#include "frontend/widgets/UIEffects.h"

void UISlot_EquipItemView::Changed(const Change& change) {
  // Empty bears on nearly all the parts below, so they are drawn again with a default Change. That
  // one must not tell of Empty, or the call would never end.
  if (change.Tells("Empty")) return Changed(Change());
  const bool isThere = !vm->Empty();
  const auto number = [&](const char* before, int32_t value) {
    return isThere && value > 0 ? Str(Format("{0}{1}", before, value)) : Str("");
  };
  DRAW(BgSprite) UISprite_Bg->Name = vm->BgSprite();
  DRAW(Level) SetLabelText(UILabel_Level, number("Lv.", vm->Level()));
  DRAW(Reinforce) SetLabelText(UILabel_Reinforce, number("+", vm->Reinforce()));
  DRAW(IconName) {
    const bool isShown = isThere && ShowIcon(*Texture_ItemIcon, vm->IconName());
    SetActive(Texture_ItemIcon, isShown);
    SetActive(UISprite_Bg, !isShown);
  }
  DRAW(Grade) {
    SetActive(UISprite_Grade, isThere);
    UISprite_Grade->Tint = GetGradeColor(vm->Grade());
    // The first grade is nothing special.
    ShowEffect(gradeEffect_, isThere && vm->Grade() > 1 ? Str(Format("Eff_UI_Itemslot_Circle_{0}", GetGradeName(vm->Grade()))) : Str(""));
  }
  DRAW(IsEquip) ShowEffect(equipedEffect_, isThere && vm->IsEquip() ? "Eff_UI_Itemslot_Circle_Select" : "");
  DRAW(CardSlotCount) {
    // With 3 sockets and 2 cards, places 0 and 1 are lit, 2 is shown unlit and 3 is hidden.
    for (size_t i = 0; i < CardSlot.size(); ++i) {
      SetActive(CardSlot[i], isThere && static_cast<int32_t>(i) < vm->CardSlotCount());
      SetActive(CardSlot[i]->Sprite_On, static_cast<int32_t>(i) < vm->CardCount);
    }
  }
}

void UISlot_EquipItemView::OnHidden() {
  ShowEffect(gradeEffect_, "");
  ShowEffect(equipedEffect_, "");
}
void UISlot_EquipItemView::ShowEffect(engine::Live<engine::UiParticles>& effect, const Str& name) {
  // The old effect goes first, so that two don't lie over each other; an empty name just removes
  // it.
  if (effect) effect->Object().Destroy();
  effect = name.empty() ? nullptr : LoadUIEffect(name, UISprite_Grade->Object()).get();
}
