// The panel where an item gains levels from others.
#include <algorithm>

#include "frontend/items/LevelUp.h"
#include "frontend/items/UpgradePanel.h"

using ViewModel::InventoryElement, ViewModel::InventoryViewModel, ViewModel::IconViewModel;

struct UIElement_LevelUpView final : UpgradePanel<&InventoryViewModel::LevelUpVm> {
  Use<UISlot_ItemView> selectedIcon;
  Use<GameObject> Obj_Target, Obj_CheckWarringPopup;
  Use<Label> UILabel_TargetItemName, UILabel_CurLevel, UILabel_NextLebel, UILabel_IsMaxLevel, UILabel_MaterialCount,
      UILabel_TargetItemIsNull, UILabel_Cost;
  Use<engine::Bar> UISlider_ProgressBar;
  Rows<UISlot_LevelUpInfo> _views;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_ItemView> Grid;
  Use<GameObject> AbleToLevelUpButton, UnAbleToLevelUpButton, TargetNotSelectedButton;
  FIELDS_OF(UpgradePanel, selectedIcon, Obj_Target, Obj_CheckWarringPopup, UILabel_TargetItemName, UILabel_CurLevel, UILabel_NextLebel,
            UILabel_IsMaxLevel, UILabel_MaterialCount, UILabel_TargetItemIsNull, UILabel_Cost, UISlider_ProgressBar, _views, ScrollView,
            Grid, AbleToLevelUpButton, UnAbleToLevelUpButton, TargetNotSelectedButton)

  UIElement_LevelUpView() { tutorialType = Tutorial::Item_LevelUp; }

  CHANGES {
    DRAW(TargetItemInstance) DrawAll();
    DRAW(IsReady) DrawRequest(UILabel_Cost, AbleToLevelUpButton, UnAbleToLevelUpButton, TargetNotSelectedButton);
    DRAW(IsShowWarring) SetActive(Obj_CheckWarringPopup, !vm->IsShowWarring());
    DRAW(AddedMasterials) {
      Grid.Fill(vm->AddedMasterials(), [](UISlot_ItemView& slot, const Ref<IconViewModel>& material) {
        slot.Has.HasTooltip = false;
        slot.Bind(material);
      });
      SetLabelText(UILabel_MaterialCount, Str(Format("{0}", vm->AddedMasterials().size())));
    }
  }
  void OnShown() override {
    IconViewModel::ShowsLastMaterials = true;
    UpgradePanel::OnShown();
    vm->ClearMaterials();
    Listen(ItemChangedEventHandler, [this](const ItemChangedEventArgs& change) {
      if (change.eventAction == ItemChangedEventArgs::E_EVT::LEVELUP) vm->ClearMaterials();
    });
  }
  void OnHidden() override {
    IconViewModel::ShowsLastMaterials = false;
    UpgradePanel::OnHidden();
  }

  void OnClick_ClearMaterialItem() {
    vm->ClearMaterials();
    ScrollView->ToStart();
  }
  void OnClick_IsShowWarring() { vm->IsShowWarring(!vm->IsShowWarring()); }
  void OnClick_LevelUpRequest() {
    if (vm->IsReady()) return vm->RequestLevelUp();
    Warn(Text(!vm->IsAffordable ? 51 : vm->HasTarget() ? 1242 : 280));
  }
  ACTIONS(OnClick_Reset, OnClick_ClearMaterialItem, OnClick_IsShowWarring, OnClick_LevelUpRequest)

 private:
  void DrawAll() {
    DrawTarget(selectedIcon, UILabel_TargetItemName, Obj_Target, UILabel_TargetItemIsNull);
    SetLabelText(UILabel_CurLevel, Str(Format("Lv.{0}", vm->TargetItemVm->Level())));
    SetLabelText(UILabel_NextLebel, vm->IsMaxLevel ? Str("") : Str(Format("Lv.{0}", vm->ItemNextLevel)));
    SetLabelText(UILabel_IsMaxLevel, vm->IsMaxLevel ? Str(Format("Lv.{0}(Max)", vm->ItemNextLevel)) : Str(""));
    _views.Fill(vm->Stats, &UISlot_LevelUpInfo::Show);
    // A level that is passed fills the bar first.
    fillsUp_ = !vm->IsMaxLevel && vm->ItemNextLevel > shownLevel_ && vm->ItemNextLevel > vm->TargetItemVm->Level() && shownLevel_ > 0 &&
               UISlider_ProgressBar->Fill > 0;
    shownLevel_ = vm->HasTarget() ? vm->ItemNextLevel : 0;
    if (vm->IsMaxLevel || vm->ExpProgressBarValue == 0) UISlider_ProgressBar->Fill = vm->ExpProgressBarValue;
  }
  void Update() override {
    UpgradePanel::Update();
    constexpr float kPerSecond = 5;
    float& fill = UISlider_ProgressBar->Fill;
    const float goal = fillsUp_ ? 1 : vm->ExpProgressBarValue, step = kPerSecond * engine::Time::deltaTime();
    if (fill == goal) return;
    fill += std::clamp(goal - fill, -step, step);
    if (fillsUp_ && fill >= 1) {
      fillsUp_ = false;
      fill = 0;
    }
  }

  int32_t shownLevel_ = 0;
  bool fillsUp_ = false;
};
SCREEN(UIElement_LevelUpView, "LevelUp");

static const ViewModel::SidePanel kLevelUp{ViewModel::UpgradeRow<&InventoryViewModel::LevelUpVm>(InventoryElement::LevelUp)};
