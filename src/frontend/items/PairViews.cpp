// The panels that take two items: one makes the first able to reach higher levels, the other makes a new one of both.
#include "engine/Tween.h"
#include "frontend/items/Fusion.h"
#include "frontend/items/Transcendence.h"
#include "frontend/items/UpgradePanel.h"

using engine::EffectContainer, ViewModel::InventoryElement, ViewModel::InventoryViewModel;

struct UIElement_TranscendenceView final : UpgradePanel<&InventoryViewModel::TranscendenceVm> {
  Use<UISlot_ItemView> Target, SubTarget, MaterialTarget;
  Use<GameObject> Obj_Target, Obj_NothingSelected;
  Use<Label> UILabel_TargetName, UILabel_SubTargetName, UILabel_MaterialTargetName, UILabel_MaterialCount, UILabel_CurTranscendenceLevel,
      UILabel_NextTranscendenceLevel, UILabel_RquiredMoneny;
  Use<UISlot_LevelUpInfo> info;
  Use<GameObject> AbleToTranscendenceButton, UnAbleToTranscendenceButton, TargetNotSelectedButton;
  Use<EffectContainer> StartEffect;
  FIELDS_OF(UpgradePanel, Target, SubTarget, MaterialTarget, Obj_Target, Obj_NothingSelected, UILabel_TargetName, UILabel_SubTargetName,
            UILabel_MaterialTargetName, UILabel_MaterialCount, UILabel_CurTranscendenceLevel, UILabel_NextTranscendenceLevel,
            UILabel_RquiredMoneny, info, AbleToTranscendenceButton, UnAbleToTranscendenceButton, TargetNotSelectedButton, StartEffect)

  UIElement_TranscendenceView() {
    tutorialType = Tutorial::Transcendence;
    TopBar = ViewModel::TopBarType::Transcendence;
    autoStartTutorial = false;
    OpenBannerKey = "19";
  }

  CHANGES {
    WHEN(HasTarget) PlayTutorial();
    DRAW(TargetItemInstance) DrawAll();
    DRAW(IsReady)
    DrawRequest(UILabel_RquiredMoneny, AbleToTranscendenceButton, UnAbleToTranscendenceButton, TargetNotSelectedButton);
  }
  void OnShown() override {
    UpgradePanel::OnShown();
    Listen(TranscendenceResultUpdate, [this] { vm->CleanUp(); });
  }

  void OnClick_RequestTranscendence() {
    if (!vm->HasTarget()) return Warn(Text(280));
    if (!vm->IsReady()) return Warn(vm->Shortage());
    Cast(StartEffect, [this] { vm->RequestTranscendence(); });
  }
  ACTIONS(OnClick_Reset, OnClick_RequestTranscendence)

 private:
  void DrawAll() {
    DrawTarget(Target, UILabel_TargetName, Obj_Target, Obj_NothingSelected);
    DrawMaterial(vm->Material, MaterialTarget, UILabel_MaterialTargetName, UILabel_MaterialCount);
    SubTarget->Has.HasTooltip = false;
    SubTarget->Bind(vm->SubItemVm);
    SetLabelText(UILabel_SubTargetName, vm->HasSubItem() ? vm->SubItemVm->ItemName() : Str(""));
    SetLabelText(UILabel_CurTranscendenceLevel, Text(1252, vm->CurTranscendenceLevel));
    SetLabelText(UILabel_NextTranscendenceLevel, Text(1252, vm->CurTranscendenceLevel + 1));
    info->Show(vm->Info);
  }
};
SCREEN(UIElement_TranscendenceView, "Transcendence");

static const ViewModel::SidePanel kTranscendence{
    ViewModel::UpgradeRow<&InventoryViewModel::TranscendenceVm>(InventoryElement::Transcendence)};

struct UIElement_FusionView final : UpgradePanel<&InventoryViewModel::FusionVm> {
  Use<UISlot_ItemView> TargetView, MaterialView;
  Use<GameObject> Obj_Target, Gob_WhenThereIsNoTargetItem, FusionButton;
  Use<Label> UILabel_TargetItemName, UILabel_MaterialItemName, UILabel_RequiredMoneny;
  Use<EffectContainer> LeftSlotEffect, RightSlotEffect;
  Use<engine::Tween> LeftSlotMove, RightSlotMove;  // of the two icons towards each other
  FIELDS_OF(UpgradePanel, TargetView, MaterialView, Obj_Target, Gob_WhenThereIsNoTargetItem, FusionButton, UILabel_TargetItemName,
            UILabel_MaterialItemName, UILabel_RequiredMoneny, LeftSlotEffect, RightSlotEffect, LeftSlotMove, RightSlotMove)

  UIElement_FusionView() {
    tutorialType = Tutorial::Fusion;
    autoStartTutorial = false;
  }

  CHANGES {
    WHEN(HasTarget) PlayTutorial();
    DRAW(TargetItemInstance) {
      DrawTarget(TargetView, UILabel_TargetItemName, Obj_Target, Gob_WhenThereIsNoTargetItem);
      MaterialView->Has.HasTooltip = false;
      MaterialView->Bind(vm->SubItemVm);
      SetLabelText(UILabel_MaterialItemName, vm->HasSubItem() ? vm->SubItemVm->ItemName() : Str(""));
      SetActive(FusionButton, vm->HasSubItem());
    }
    DRAW(IsReady) DrawPrice(UILabel_RequiredMoneny);
  }
  void OnHidden() override {
    UpgradePanel::OnHidden();
    EffectReset();
  }

  void OnClick_Fusion() {
    if (IsCasting()) return;
    if (!vm->IsAffordable) return Warn(Text(51));
    RightSlotEffect->Play();
    LeftSlotMove->Play();
    RightSlotMove->Play();
    Cast(LeftSlotEffect, [this] {
      vm->RequestItemFusion();
      EffectReset();
    });
  }
  ACTIONS(OnClick_Reset, OnClick_Fusion)

 private:
  void EffectReset() {
    LeftSlotMove->Reset();
    RightSlotMove->Reset();
    LeftSlotEffect->Stop();
    RightSlotEffect->Stop();
  }
};
SCREEN(UIElement_FusionView, "Fusion");

static const ViewModel::SidePanel kFusion{ViewModel::UpgradeRow<&InventoryViewModel::FusionVm>(InventoryElement::Fusion)};
