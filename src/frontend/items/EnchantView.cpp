// The panel where an item's options are drawn anew, and the list of all that it can get.
#include "frontend/items/Enchant.h"
#include "frontend/items/UpgradePanel.h"

using engine::EffectContainer, ViewModel::EnchantOption, ViewModel::InventoryElement, ViewModel::InventoryViewModel;

struct UISlot_EnchantInfo final : Slot {
  Use<Sprite> SelecteSprite, DeSelecteSprite;
  Use<Label> UILabel_Str;
  Use<GameObject> Obj_Free;
  Use<Button> FixButton;
  Use<engine::EffectContainer> EffectContainer;
  Use<engine::UiParticles> Shine;
  FIELDS(SelecteSprite, DeSelecteSprite, UILabel_Str, Obj_Free, FixButton, EffectContainer, Shine)

  EnchantOption Option;
  Func<void(const EnchantOption& option)> Fix;

  // An option without text is shown as a free place, and one with an Index below 0 gets no lock
  // button.
  void Show(const EnchantOption& option) {
    Option = option;
    SetLabelText(UILabel_Str, option.Text);
    SetActive(Obj_Free, option.Text.empty());
    SetActive(SelecteSprite, option.IsLocked);
    SetActive(DeSelecteSprite, !option.IsLocked);
    SetActive(FixButton, option.Index >= 0);
    if (Shine) Shine->Tint = option.IsLegend ? engine::Color{1, 0.92f, 0.02f} : engine::Color{1, 1, 1};
  }
  void OnClick_Fix() {
    // Hands over a copy: a lock can lead to a redraw, and Show would overwrite Option while the
    // callback still refers to it.
    if (Fix) Fix(EnchantOption(Option));
  }
  ACTIONS(OnClick_Fix)
};

struct UISlot_AttachableEnchantInfo final : Slot {
  Use<Label> UILabel_EnchantInfo;
  FIELDS(UILabel_EnchantInfo)
  void SetInfo(const Str& option) { SetLabelText(UILabel_EnchantInfo, option); }
};
struct UIElement_AttachableEnchantInfoView final : Slot {
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_AttachableEnchantInfo> Grid;
  FIELDS(ScrollView, Grid)

  void Show(const std::vector<Str>& options) {
    Object().Active(true);
    Grid.Fill(options, &UISlot_AttachableEnchantInfo::SetInfo);
    // The view is used again for each opening and may still be scrolled to where it was left.
    ScrollView->ToStart();
  }
  void OnClick_ActiveSelf() { Object().Active(false); }
  ACTIONS(OnClick_ActiveSelf)
};

// Clicks go out to FixAction and ReqEnchant, and the lines are drawn again when the view model
// tells of a change to the target item. IsRequestRunning spans the effect, the request and the
// wait for the zone's answer, and bars a second click meanwhile.
struct UIElement_EnchantView final : UpgradePanel<&InventoryViewModel::EnchantVM> {
  Use<UISlot_ItemView> TargetItemView, MaterialItemView, FixedCostItemView;
  Use<GameObject> Obj_Target, Obj_FixedCost, GObj_CoolTimeMask;
  Use<Label> UILabel_TagetName, UILabel_MaterialName, UILabel_MaterialCount, UILabel_FixedCostName, UILabel_FixedMaterialCount,
      UILabel_RequiredMoney, UILabel_Empty;
  Rows<UISlot_EnchantInfo> infoList;
  Use<GameObject> AbleToEnchantButton, UnAbleToEnchantButton, TargetNotSelectedButton;
  Use<UIElement_AttachableEnchantInfoView> AttachAbleInfoView;
  Use<EffectContainer> StartEffect;
  FIELDS_OF(UpgradePanel, TargetItemView, MaterialItemView, FixedCostItemView, Obj_Target, Obj_FixedCost, GObj_CoolTimeMask,
            UILabel_TagetName, UILabel_MaterialName, UILabel_MaterialCount, UILabel_FixedCostName, UILabel_FixedMaterialCount,
            UILabel_RequiredMoney, UILabel_Empty, infoList, AbleToEnchantButton, UnAbleToEnchantButton, TargetNotSelectedButton,
            AttachAbleInfoView, StartEffect)

  UIElement_EnchantView() {
    tutorialType = Tutorial::Enchant;
    TopBar = ViewModel::TopBarType::Enchant;
    // The tutorial waits for a target; the WHEN below starts it.
    autoStartTutorial = false;
  }

  CHANGES {
    WHEN(HasTarget) PlayTutorial();
    DRAW(TargetItemInstance) DrawAll();
    DRAW(IsReady) DrawRequest(UILabel_RequiredMoney, AbleToEnchantButton, UnAbleToEnchantButton, TargetNotSelectedButton);
    SHOW(IsRequestRunning, GObj_CoolTimeMask);
  }
  void OnShown() override {
    UpgradePanel::OnShown();
    SetActive(AttachAbleInfoView, false);
    // The flag is lowered whatever the result. Refresh comes before PlayChanges, which goes
    // through the lines and the options they hold.
    Listen(OnSuccessEnchant, [this](const ItemEnchantResultEventArgs& result) {
      vm->IsRequestRunning(false);
      vm->Refresh();
      if (result.success) PlayChanges();
    });
  }
  void OnHidden() override {
    UpgradePanel::OnHidden();
    // An answer may still be due when the panel goes; without this the flag could stay on and
    // block the button the next time.
    vm->IsRequestRunning(false);
  }
  // The list of options lies over the panel, so the first attempt to close shuts the list and
  // returns false; with the list gone, the next one passes.
  bool CloseCheck() override {
    if (!AttachAbleInfoView->Object().Active()) return true;
    AttachAbleInfoView->OnClick_ActiveSelf();
    return false;
  }

  void OnClick_ShowAttachAbleInfo() { AttachAbleInfoView->Show(vm->AttachableOptions()); }
  void OnClick_Enchant() {
    if (vm->IsRequestRunning()) return;
    if (!vm->IsReady()) return Warn(vm->HasTarget() ? vm->Shortage() : Text(280));
    // Set here already, since ReqEnchant is left to Cast to run; a click during the effect would
    // otherwise start a second request.
    vm->IsRequestRunning(true);
    Cast(StartEffect, [this] { vm->ReqEnchant(); });
  }
  ACTIONS(OnClick_Reset, OnClick_ShowAttachAbleInfo, OnClick_Enchant)

 private:
  void DrawAll() {
    DrawTarget(TargetItemView, UILabel_TagetName, Obj_Target, UILabel_Empty);
    DrawMaterial(vm->Material, MaterialItemView, UILabel_MaterialName, UILabel_MaterialCount);
    DrawMaterial(vm->FixedCost, FixedCostItemView, UILabel_FixedCostName, UILabel_FixedMaterialCount);
    // With nothing needed for locks, this part of the panel is hidden.
    SetActive(Obj_FixedCost, vm->FixedCost.Needed > 0);
    infoList.Fill(vm->OptionInfos, [this](UISlot_EnchantInfo& line, const EnchantOption& option) {
      line.Fix = IfAlive([this](const EnchantOption& clicked) { vm->FixAction(clicked); });
      line.Show(option);
    });
  }
  void PlayChanges() {
    // Plays on the lines that were open to the draw: shown, with a slot number, and not locked.
    // Fixed options, empty places and locked lines stay still.
    for (const auto& line : infoList->Object().GetComponentsBelow<UISlot_EnchantInfo>())
      if (line->IsActive() && line->Option.Index >= 0 && !line->Option.IsLocked && line->EffectContainer) line->EffectContainer->Play();
  }
};
SCREEN(UIElement_EnchantView, "Enchant");

static const ViewModel::SidePanel kEnchant{ViewModel::UpgradeRow<&InventoryViewModel::EnchantVM>(InventoryElement::Enchant)};
