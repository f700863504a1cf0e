#include "frontend/items/LevelUpResult.h"

#include <utility>

#include "frontend/assets/Icons.h"
#include "frontend/kit/Screen.h"
#include "frontend/partners/PartnerSlot.h"

namespace {

struct UIElement_LevelUpResultPopupView final : SystemPopup {
  static constexpr Place kPlace{.Name = "LevelUpResultPopup", .Depth = 1900};
  Use<Label> UILabel_PrevLevel, UILabel_PrevOptionDesc, UILabel_ResultLevel, UILabel_ResultOptionDesc, UILabel_TitleName, UILabel_IconLevel,
      UILabel_ConfirmLabel, UILabel_ItemCount;
  Use<Slot_Partner> currentSlot, nextSlot;
  Use<engine::Texture> Texture_Icon{"Icon/Texture_Icon"}, Texture_ItemIcon;
  Use<GameObject> Icon, Obj_ReqItem, Btn_Yes, Btn_No, Btn_Confirm;
  Use<engine::ScrollView> ScrollView_PrevDesc, ScrollView_NextDesc;
  FIELDS(UILabel_PrevLevel, UILabel_PrevOptionDesc, UILabel_ResultLevel, UILabel_ResultOptionDesc, UILabel_TitleName, UILabel_IconLevel,
         UILabel_ConfirmLabel, UILabel_ItemCount, currentSlot, nextSlot, Texture_Icon, Texture_ItemIcon, Icon, Obj_ReqItem, Btn_Yes, Btn_No,
         Btn_Confirm, ScrollView_PrevDesc, ScrollView_NextDesc)

  void OpenYesNoPopup(const LevelUpComparison& comparison, PartnerInfo partner, const Str& question, Func<void()> yes,
                      Ptr<const IES::IESClass> item, const Str& itemCount) {
    Open(comparison, true);
    yes_ = yes;
    SetLabelText(UILabel_ConfirmLabel, question);
    currentSlot->UpdateInfo(partner);
    ++partner.rank;
    nextSlot->UpdateInfo(partner);
    SetActive(Obj_ReqItem, !!item);
    if (item) SetItemIcon(*item, Texture_ItemIcon);
    SetLabelText(UILabel_ItemCount, itemCount);
  }
  void OpenConfirmPopup(const LevelUpComparison& comparison, const IES::IESClass& item) {
    Open(comparison, false);
    SetActive(Obj_ReqItem, false);
    SetLabelText(UILabel_ConfirmLabel, "");
    SetItemIcon(item, Texture_Icon);
  }

  void OnClick_Yes() {
    const auto yes = std::exchange(yes_, {});
    Close();
    if (yes) yes();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Yes, OnClick_Close)

 private:
  void Open(const LevelUpComparison& comparison, bool isQuestion) {
    Show();
    SetLabelText(UILabel_TitleName, comparison.Title);
    SetLabelText(UILabel_PrevLevel, comparison.Now.Level);
    SetLabelText(UILabel_PrevOptionDesc, comparison.Now.Options);
    SetLabelText(UILabel_ResultLevel, comparison.Next.Level);
    SetLabelText(UILabel_IconLevel, comparison.Next.Level);
    SetLabelText(UILabel_ResultOptionDesc, comparison.Next.Options);
    ScrollView_PrevDesc->ToStart();
    ScrollView_NextDesc->ToStart();
    for (const auto* part : {&Btn_Yes, &Btn_No}) SetActive(*part, isQuestion);
    for (const auto* part : {&currentSlot, &nextSlot}) SetActive(*part, isQuestion);
    SetActive(Btn_Confirm, !isQuestion);
    SetActive(Icon, !isQuestion);
  }
  void OnHidden() override { yes_ = {}; }

  Func<void()> yes_;
};

}  // namespace

void AskToRankUp(const LevelUpComparison& comparison, const PartnerInfo& partner, const Str& question, Func<void()> yes,
                 Ptr<const IES::IESClass> item, const Str& itemCount) {
  Popup<UIElement_LevelUpResultPopupView>().OpenYesNoPopup(comparison, partner, question, yes, item, itemCount);
}
void ShowLevelUp(const LevelUpComparison& comparison, const IES::IESClass& item) {
  Popup<UIElement_LevelUpResultPopupView>().OpenConfirmPopup(comparison, item);
}
