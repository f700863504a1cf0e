// What the family gathers while it rests, and what it changes that into: the last tab of the daily events.
#pragma once

#include "frontend/items/ItemView.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

struct RestRewardSlotViewModel final : ViewModelBase {
  int32_t RestPointPrice = 0;
  RewardInfo Reward;  // none without a row
  PROP(bool, IsRewardAble, IfChanged)
  PROP(bool, IsRewarded, IfChanged)  // just now
};

struct RestRewardViewModel final : ViewModelBase {
  PROP(int32_t, CurrentRestPoint, Always)
  PROP(Seq<Ref<RestRewardSlotViewModel>>, RestRewardSlotVmList, Always)

  void Init();
  bool CheckRestRewardAble();  // whether the points suffice for anything
  void Take();                 // all that they suffice for

 private:
  void Taken(int32_t pointsLeft);
};

}  // namespace ViewModel

struct UISlot_RestRewardView final : Follows<Slot, ViewModel::RestRewardSlotViewModel> {
  Use<Label> Label_RestPointPrice;
  Use<UISlot_ItemView> Slot_ItemView;
  Use<Sprite> Sprite_RewardPointIcon;
  Use<GameObject> Obj_IsRewarded;
  engine::Color Color_Default{1, 1, 1, 1}, Color_RewardAble{1, 1, 1, 1};
  FIELDS(Label_RestPointPrice, Slot_ItemView, Sprite_RewardPointIcon, Obj_IsRewarded, Color_Default, Color_RewardAble)

 private:
  CHANGES {
    DRAW(IsRewardAble) {
      SetLabelText(Label_RestPointPrice, vm->RestPointPrice);
      Label_RestPointPrice->Tint = Sprite_RewardPointIcon->Tint = vm->IsRewardAble() ? Color_RewardAble : Color_Default;
      if (vm->Reward.Count) Slot_ItemView->Bind(IconOf(vm->Reward));
    }
    SHOW(IsRewarded, Obj_IsRewarded);
  }
};

struct UIElement_RestRewardPopup final : Follows<UIElement, ViewModel::RestRewardViewModel> {
  Use<Label> Label_TotalRestPoint;
  Use<Sprite> Slider_TotalRestPoint;
  Rows<UISlot_RestRewardView> Table_RewardItemSlot;
  Use<GameObject> Obj_UnableMask, Reddot;
  FIELDS(Label_TotalRestPoint, Slider_TotalRestPoint, Table_RewardItemSlot, Obj_UnableMask, Reddot)

  void SetReddotActive(bool isOn) { SetActive(Reddot, isOn); }
  // A note on the device once the family has rested enough.
  void SetLocalPush() const;
  void OnClick_RequestRestReward();
  ACTIONS(OnClick_RequestRestReward)

 private:
  CHANGES;
  void OnShown() override { vm->Init(); }
};
