// How much stamina a fellow has left, and what restores it.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/partners/PartnerSlot.h"

struct StaminaBar final : View {
  Use<Label> label_stamina, label_ResumeStaminaTime;
  Use<engine::Bar> slider_stamina;
  Use<GameObject> obj_staminabutton, obj_lockMsg;
  FIELDS(label_stamina, label_ResumeStaminaTime, slider_stamina, obj_staminabutton, obj_lockMsg)

  void Show(const PartnerInfo& fellow);
};

class StaminaPopup final : public View {
 public:
  Use<Label> label_fellowStaminaCurrent, label_fellowStaminaNext, label_fellowStaminaItemNotExist, label_fellowStaminaCostItemText;
  Use<GameObject> btn_useTp, btn_stamina, Gobj_noTp, Gobj_noItem;
  Rows<UISlot_ItemView> grid_fellowStamina;
  FIELDS(label_fellowStaminaCurrent, label_fellowStaminaNext, label_fellowStaminaItemNotExist, label_fellowStaminaCostItemText, btn_useTp,
         btn_stamina, Gobj_noTp, Gobj_noItem, grid_fellowStamina)

  void Show(const PartnerInfo& fellow);

  void OnClick_UseItem();
  void OnClick_UseTp();
  ACTIONS(OnClick_UseItem, OnClick_UseTp)

 private:
  void OnHidden() override { food_ = nullptr; }
  void Tell(int32_t gain) const;

  PartnerInfo fellow_;
  Ptr<IES::IESClass> food_;
};
