// Small panels that promise something. For having rested: RestPoints.h.
#pragma once

#include "frontend/items/ItemView.h"

// At the end of a chapter of the story.
struct Slot_EpisodeReward final : Slot {
  One<UISlot_ItemView> slotParent;
  Use<Label> Label_ItemName;
  FIELDS(slotParent, Label_ItemName)

  void Init(const Str& itemName, bool isComplete);
};

// For the first time that something is crafted. It tells more while it is pressed, and a moment longer.
struct UISlot_CraftFirstRewardView final : Slot {
  Use<Button> Btn_Show;
  Use<Label> UILabel_RewardLabel, UILabel_HoldingLabel;
  Use<engine::Texture> UITexture_TargetTexture;
  Use<GameObject> ShowObj;
  FIELDS(Btn_Show, UILabel_RewardLabel, UILabel_HoldingLabel, UITexture_TargetTexture, ShowObj)

  void SetLabel(int32_t count);  // hidden below 0
  void SetTexture(const Str& itemName, const Str& path);

 private:
  void Awake() override;
  void OnHidden() override { SetActive(ShowObj, false); }
  void Update() override;

  Subscription pressed_;
  bool isPressed_ = false;
  float left_ = 0;
};

// What to do next, as popups recommend it.
struct UISlot_RecommendPopupItem final : Slot {
  Use<Label> btnOnAction, labelTitle, labelDescription;
  Use<engine::Texture> textureIcon;
  FIELDS(btnOnAction, labelTitle, labelDescription, textureIcon)

  Str Group;
  Func<void()> Action;
  void OnClick_Slot() {
    if (Action) Action();
  }
  ACTIONS(OnClick_Slot)
};
