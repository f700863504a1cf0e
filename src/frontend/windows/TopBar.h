// The bar above a screen: its title, the way back, and what the player has to spend there.
#pragma once

#include "frontend/windows/Goods.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/Window.h"

struct UIElement_TpInfo final : UIElement {
  Use<Label> Label_PaidTp, Label_FreeTp;
  FIELDS(Label_PaidTp, Label_FreeTp)

 private:
  void Update() override;
};

struct UISlot_TopbarGoodsView final : Slot {
  Use<GameObject> Frame{"Button"};
  Use<engine::Texture> Texture_Icon;
  Use<Label> Label_Amount;
  Use<UIElement_TpInfo> TpInfo;
  FIELDS(Frame, Texture_Icon, Label_Amount, TpInfo)

  void Bind(const ViewModel::GoodsCounter& count);
  void OnClick_Goods();
  ACTIONS(OnClick_Goods)

 private:
  void Update() override;
  void OnHidden() override;

  ViewModel::GoodsCounter count_;
  double shown_ = -1, step_ = 0;  // what the label says; how much it changes in a second
  int64_t target_ = -1;
};

class UIElement_TopBarView final : public UIElement,
                                   public Hears<UIEvent_ActiveTopBar>,
                                   public Hears<UIEvent_InitTopbar>,
                                   public Hears<UIEvent_SetTopbarTitle>,
                                   public Hears<UIEvent_SetWebView>,
                                   public Hears<UIEvent_TutorialReplay> {
 public:
  void SetTitle(const Str& title);  // an empty one changes nothing
  // In place of the back key, and what the button on the right does.
  void SetLeftAction(Func<void()> action) { left_ = action; }
  void SetRightAction(Func<void()> action) { right_ = action; }
  // A page of help; none if the name is empty.
  void SetUrlClass(const Str& page);
  // There is no way back now: a touch of the button shows the message.
  void SetLockLeftButton(const Str& message, bool isLocked);
  void ChangeState(ViewModel::TopBarType type, const Str& coin = "") { Show(ViewModel::GoodsOf(type, coin)); }
  void ChangeStateByCostItem(const Seq<Str>& costItemNames) { Show(ViewModel::GoodsOf(costItemNames)); }

  void On(const UIEvent_ActiveTopBar& event) override { Object().Active(event.Active); }
  void On(const UIEvent_InitTopbar& event) override;
  void On(const UIEvent_SetTopbarTitle& event) override { SetTitle(event.Title); }
  void On(const UIEvent_SetWebView& event) override { SetUrlClass(event.WebViewClassName); }
  void On(const UIEvent_TutorialReplay& event) override;

  void OnClick_Left();
  void OnClick_LeftLocked() { Toast(lockedMessage_); }
  void OnClick_Right();
  void OnClick_Help();
  void OnClick_TutorialReplay();
  ACTIONS(OnClick_Left, OnClick_LeftLocked, OnClick_Right, OnClick_Help, OnClick_TutorialReplay)

  Use<Label> UILabel_Name;
  Rows<UISlot_TopbarGoodsView> Grid;
  Use<GameObject> LeftButtonLocked, WebViewButton, Obj_BtnTutorialReplay;
  FIELDS(UILabel_Name, Grid, LeftButtonLocked, WebViewButton, Obj_BtnTutorialReplay)

 private:
  void Show(const std::vector<ViewModel::GoodsCounter>& goods) { Grid.Fill(goods); }
  void OnShown() override;

  Func<void()> left_, right_;
  Str lockedMessage_, page_;
  Tutorial replay_{};
};
