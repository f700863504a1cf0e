// The panel where a card gains a level, and the popup that shows it.
#include "frontend/assets/Icons.h"
#include "frontend/items/CardReinforce.h"
#include "frontend/items/UpgradePanel.h"

using engine::EffectContainer, ViewModel::InventoryElement, ViewModel::InventoryViewModel;

namespace {

// Shows a finished step, the old level and description beside the new ones. SetPopup fills the
// labels from the Step handed over and keeps no reference to it.
struct UIElement_CardReinforcePopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "CardReinforcePopup", .Depth = 2300, .OnBack = Back::Blocked};
  Use<Label> Label_PrevLevel, Label_ResultLevel, Label_CardName, Label_PrevLevelDescription, Label_ResultLevelDescription;
  Use<engine::Texture> Texture_Card;
  FIELDS(Label_PrevLevel, Label_ResultLevel, Label_CardName, Label_PrevLevelDescription, Label_ResultLevelDescription, Texture_Card)

  void SetPopup(const ViewModel::CardReinforceViewModel::Step& step) {
    Show();
    SetLabelText(Label_PrevLevel, Format("Lv.{0}", step.Level));
    SetLabelText(Label_ResultLevel, Format("Lv.{0}", step.NextLevel));
    SetLabelText(Label_CardName, step.Name);
    SetLabelText(Label_PrevLevelDescription, step.Description);
    SetLabelText(Label_ResultLevelDescription, step.NextDescription);
    // A step without a picture name leaves the texture as it is.
    if (!step.Picture.empty()) SetBossCard(Texture_Card, step.Picture);
  }
  void OnClick_ClosePopup() { Close(); }
  ACTIONS(OnClick_ClosePopup)
};

}  // namespace

// The panel draws what the view model holds and sends clicks back to it. A request goes from the
// button through a possible question and the casting effect to RequestReinforce. The zone's answer
// comes back as a card change, which empties the materials and leads to the popup or to the
// failure effect.
struct UIElement_CardReinforceView final : UpgradePanel<&InventoryViewModel::CardReinforceVm> {
  Use<UISlot_ItemView> selectedIcon;
  Use<Label> UILabel_CurLevel, UILabel_NextLebel, UILabel_Cost, UILabel_TargetItemName, UILabel_MaterialCount, UILabel_CurrentDescription,
      UILabel_NextDescription, UILabel_SuccessAmount;
  Use<GameObject> UIButton_RequestReinforce, UIButton_RequestUnable, UIObj_ReinforceCoolTime, Obj_Target, UILabel_IsNull;
  Rows<UISlot_ItemView> Grid;
  Use<EffectContainer> Eff_CardSelected, Eff_CardReinforceCast, Eff_CardReinforceFail;
  FIELDS_OF(UpgradePanel, selectedIcon, UILabel_CurLevel, UILabel_NextLebel, UILabel_Cost, UILabel_TargetItemName, UILabel_MaterialCount,
            UILabel_CurrentDescription, UILabel_NextDescription, UILabel_SuccessAmount, UIButton_RequestReinforce, UIButton_RequestUnable,
            UIObj_ReinforceCoolTime, Obj_Target, UILabel_IsNull, Grid, Eff_CardSelected, Eff_CardReinforceCast, Eff_CardReinforceFail)

  UIElement_CardReinforceView() { tutorialType = Tutorial::CardReinforce; }

  CHANGES {
    WHEN(HasTarget) {
      PlayTutorial();
      if (Eff_CardSelected) Eff_CardSelected->Play();
    }
    DRAW(TargetItemInstance) DrawCards();
    DRAW(IsReady) DrawRequest(UILabel_Cost, UIButton_RequestReinforce, UIButton_RequestUnable, UIObj_ReinforceCoolTime);
  }
  void OnShown() override {
    UpgradePanel::OnShown();
    Listen(CardChangedEventHandler, [this](const CardChangedEventArgs& change) { OnCardReinforcePopupOpen(change); });
  }

  // What is missing is told first, so that nobody is asked to confirm a step that can't be done.
  // The request is handed to Cast along with the effect, and a precious material puts a question
  // before both.
  void OnClick_RequestReinforce() {
    if (const Str shortage = vm->Shortage(); !shortage.empty()) return Warn(shortage);
    const auto cast = [this] { Cast(Eff_CardReinforceCast, [this] { vm->RequestReinforce(); }); };
    vm->IsPrecious() ? Ask(Text(1748), Text(289), cast) : cast();
  }
  void OnClick_DeSelectMainCard() { vm->HasTarget() ? vm->CleanUp() : Toast(Text(2066)); }
  void OnClick_ClearAllMaterials() { vm->ClearCardMaterials(); }
  ACTIONS(OnClick_RequestReinforce, OnClick_DeSelectMainCard, OnClick_ClearAllMaterials)

 private:
  void DrawCards() {
    const auto& card = vm->Card;
    const bool isThere = vm->HasTarget();
    DrawTarget(selectedIcon, UILabel_TargetItemName, Obj_Target, UILabel_IsNull);
    // The levels are plain numbers and can't be empty, so without a target an empty text has to
    // take their place.
    SetLabelText(UILabel_CurLevel, isThere ? Str(Format("Lv.{0}", card.Level)) : Str(""));
    SetLabelText(UILabel_NextLebel, isThere ? Str(Format("Lv.{0}", card.NextLevel)) : Str(""));
    SetLabelText(UILabel_CurrentDescription, card.Description);
    SetLabelText(UILabel_NextDescription, card.NextDescription);
    // The cast cuts off the fraction instead of rounding: 99.9 shows as 99, so 100 isn't promised
    // before it is reached.
    SetLabelText(UILabel_SuccessAmount, Str(Format("{0}", static_cast<int32_t>(vm->TotalSuccessProbability))));
    SetLabelText(UILabel_MaterialCount, Str(Format("{0}", vm->CardMaterialList.size())));
    Grid.Fill(vm->CardMaterialList);
  }
  // A card change other than a fusion is passed over. The popup gets Asked, the step as it was
  // requested, since Card holds the next step and may have moved on by now.
  void OnCardReinforcePopupOpen(const CardChangedEventArgs& change) {
    if (change.eventAction != CardChangedEventArgs::E_EVT::FUSION) return;
    // Comes before the result is looked at, because the materials leave the list after a failure
    // as well as after a success.
    vm->ClearCardMaterials();
    if (change.eventResult == CardChangedEventArgs::E_RESULT::SUCCESS) return Popup<UIElement_CardReinforcePopup>().SetPopup(vm->Asked);
    if (Eff_CardReinforceFail) Eff_CardReinforceFail->Play();
  }
};
SCREEN(UIElement_CardReinforceView, "CardReinforce");

static const ViewModel::SidePanel kCardReinforce{
    ViewModel::UpgradeRow<&InventoryViewModel::CardReinforceVm>(InventoryElement::CardReinforce, {.Sorting = false})};
