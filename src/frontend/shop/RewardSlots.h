// Small panels that promise something.
#pragma once

#include "frontend/items/ItemView.h"

namespace ViewModel {

// What one gets for having rested.
struct RestRewardSlotViewModel final : ViewModelBase {
  PROP(int32_t, RestPointPrice, IfChanged)
  PROP(bool, IsRewarded, Always)
  PROP(bool, IsRewardAble, Always)
  PROP(Ref<IconViewModel>, RewardItem, Always)
};

}  // namespace ViewModel

struct UISlot_RestRewardView final : Follows<Slot, ViewModel::RestRewardSlotViewModel> {
  Use<UISlot_ItemView> Slot_ItemView;
  Use<GameObject> Obj_IsRewarded;
  Use<Sprite> Sprite_RewardPointIcon;
  Use<Label> Label_RestPointPrice;
  engine::Color Color_Default{0.71f, 0.73f, 0.81f, 1}, Color_RewardAble{0.62f, 0.94f, 0.82f, 1};
  FIELDS(Slot_ItemView, Obj_IsRewarded, Sprite_RewardPointIcon, Label_RestPointPrice, Color_Default, Color_RewardAble)

  CHANGES;
};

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
