#include "frontend/shop/RewardSlots.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"

void Slot_EpisodeReward::Init(const Str& itemName, bool isComplete) {
  const auto row = FindRow("Item", itemName);
  const auto icon = IconOf(row);
  icon->ClickCommand = ViewModel::ClickCommand();
  icon->OnlySelected(isComplete);
  slotParent->Bind(icon);
  SetLabelText(Label_ItemName, row ? IES::GetName(*row) : Str(""));
}

void UISlot_CraftFirstRewardView::SetLabel(int32_t count) { SetLabelText(UILabel_RewardLabel, count < 0 ? Str("") : Grouped(count)); }
void UISlot_CraftFirstRewardView::SetTexture(const Str& itemName, const Str& path) {
  SetLabelText(UILabel_HoldingLabel, itemName);
  SetIcon(UITexture_TargetTexture.get(), path);
}
void UISlot_CraftFirstRewardView::Awake() {
  SetActive(ShowObj, false);
  pressed_ = Btn_Show->OnPress.Subscribe([this](bool isDown) {
    isPressed_ = isDown;
    left_ = 0.2f;
    if (isDown) SetActive(ShowObj, true);
  });
}
void UISlot_CraftFirstRewardView::Update() {
  if (isPressed_ || left_ <= 0) return;
  left_ -= engine::Time::deltaTime();
  if (left_ <= 0) SetActive(ShowObj, false);
}
