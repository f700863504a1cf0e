#include "frontend/windows/TopBar.h"

#include <algorithm>
#include <cmath>

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/publisher/WebView.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"

void UIElement_TpInfo::Update() {
  SetLabelText(Label_PaidTp, Grouped(client().FamilyData->Tp));
  SetLabelText(Label_FreeTp, Grouped(client().FamilyData->BonusTp));
}

void UISlot_TopbarGoodsView::Bind(const ViewModel::GoodsCounter& count) {
  count_ = count;
  target_ = -1;
  SetActive(TpInfo, false);
  Update();
}

// An amount that changes is counted up or down in 0.2 seconds.
void UISlot_TopbarGoodsView::Update() {
  if (!count_) return;
  const ViewModel::Goods now = count_();
  SetActive(Frame, !now.AssetName.empty());
  SetActive(Texture_Icon, !now.AssetName.empty());
  SetActive(Label_Amount, !now.AssetName.empty());
  if (now.AssetName.empty()) return;
  if (Texture_Icon && Texture_Icon->TextureReqValidation(now.AssetBundleName, now.AssetName))
    Texture_Icon->Load(now.AssetBundleName, now.AssetName);

  if (now.Value != target_) {
    if (target_ < 0) shown_ = static_cast<double>(now.Value);
    target_ = now.Value;
    step_ = (static_cast<double>(target_) - shown_) / 0.2;
  }
  const double left = static_cast<double>(target_) - shown_, step = step_ * engine::Time::deltaTime();
  shown_ += step > 0 ? std::min(step, left) : std::max(step, left);
  if (Label_Amount) Label_Amount->Text = Grouped(std::llround(shown_));
}

void UISlot_TopbarGoodsView::OnHidden() {
  target_ = -1;
  SetActive(TpInfo, false);
}

void UISlot_TopbarGoodsView::OnClick_Goods() {
  const ViewModel::Goods now = count_();
  if (now.IsTp) {
    SetActive(TpInfo, !TpInfo->Object().Active());
  } else if (now.ItemIes) {
    ItemInfoPopup(now.ItemIes, Object().Position());
  }
}

void UIElement_TopBarView::SetTitle(const Str& title) {
  if (!title.empty()) SetLabelText(UILabel_Name, title);
}
void UIElement_TopBarView::SetUrlClass(const Str& page) {
  page_ = page;
  SetActive(WebViewButton, !page.empty());
}
void UIElement_TopBarView::SetLockLeftButton(const Str& message, bool isLocked) {
  lockedMessage_ = message;
  SetActive(LeftButtonLocked, isLocked);
}

void UIElement_TopBarView::On(const UIEvent_InitTopbar& event) {
  ChangeState(event.TopBarType);
  SetDepth(event.Depth + 1);
  SetTitle(event.Title);
  left_ = event.LeftAction;
  right_ = event.RightAction;
}
void UIElement_TopBarView::On(const UIEvent_TutorialReplay& event) {
  replay_ = event.ReplayableTutorial;
  const bool isThere = replay_ != Tutorial::None && !IES::IESTableManager::GetByCategory("UITutorial", EnumName(replay_)).empty();
  SetActive(Obj_BtnTutorialReplay, isThere);
}
// Each screen says anew what help there is.
void UIElement_TopBarView::OnShown() {
  SetUrlClass("");
  On(UIEvent_TutorialReplay{});
}

void UIElement_TopBarView::OnClick_Left() {
  if (client().Player && !client().Player->IsAlive()) {
    UIGlobal::CloseWindow("UIWindow_ContentView", {.IsForced = true});
  } else if (const auto left = left_) {
    left();
  } else {
    UIGlobal::CloseTopUI();
  }
}
void UIElement_TopBarView::OnClick_Right() {
  if (const auto right = right_) right();
}
void UIElement_TopBarView::OnClick_Help() { WebViewPopup(page_); }
void UIElement_TopBarView::OnClick_TutorialReplay() { OpenUI::Tutorial(EnumName(replay_), 0, true, true); }
