// An ability beside the page of its job: what it does now and on its next level, and what that takes.
#pragma once

#include "frontend/characters/JobSlots.h"

class AbilityPanel final : public View {
 public:
  Use<engine::Texture> texture_abilityIcon, texture_abilityReqItemIcon;
  Use<Label> label_abilityName, label_learnLevel, label_learnDesc, label_abilityLevel, label_abilityCurrentDesc, label_abilityNextLevel,
      label_abilityNextDesc, label_reqTitleName, label_levelupAbleMsg, label_abilityReqItemCount, label_ButtonStateMsg;
  Use<GameObject> obj_levelupInfo, obj_learnInfo, LayOutObj_ReqItemInfo, button_abilityLevelup, Obj_UnableBtn, Obj_DeactiveMask,
      ActiveCaption;
  Rows<Slot_Req> grid_reqAbility, grid_activeAbility;
  FIELDS(texture_abilityIcon, texture_abilityReqItemIcon, label_abilityName, label_learnLevel, label_learnDesc, label_abilityLevel,
         label_abilityCurrentDesc, label_abilityNextLevel, label_abilityNextDesc, label_reqTitleName, label_levelupAbleMsg,
         label_abilityReqItemCount, label_ButtonStateMsg, obj_levelupInfo, obj_learnInfo, LayOutObj_ReqItemInfo, button_abilityLevelup,
         Obj_UnableBtn, Obj_DeactiveMask, ActiveCaption, grid_reqAbility, grid_activeAbility)

  void Open(Ptr<IES::IESClass> ability);
  void Refresh();  // if it is open

  void OnClick_CloseAbility() { Object().Active(false); }
  void OnClick_LevelupAbility();
  void OnClick_ShowUnableMsgWarning() { Warn(label_levelupAbleMsg->Text); }
  void OnClick_ReqItem();
  ACTIONS(OnClick_CloseAbility, OnClick_LevelupAbility, OnClick_ShowUnableMsgWarning, OnClick_ReqItem)

 private:
  Ptr<IES::IESClass> ability_, item_;
};
