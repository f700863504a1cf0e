// The list of the family's heroes beside them: to choose one, to make another one, and to part from one.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "frontend/assets/Icons.h"
#include "frontend/items/SlotExtend.h"
#include "frontend/kit/Screen.h"
#include "frontend/lobby/HeroList.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using ClientLib::Family::CharacterInventory;

namespace {

struct UISlot_BarrackCharacterSlotView final : Follows<Slot, ViewModel::BarrackCharacterSlotViewModel> {
  Use<GameObject> NotEmptyState, EmptyState, ActiveBg, PlusAble, IsLocked, IsSelected, IsRepresent;
  Use<engine::Texture> Texture_JobIcon;
  Use<Label> Label_CharacterName, Label_Level, Label_ZoneName, Label_DeleteMessage;
  FIELDS(NotEmptyState, EmptyState, ActiveBg, PlusAble, IsLocked, IsSelected, IsRepresent, Texture_JobIcon, Label_CharacterName,
         Label_Level, Label_ZoneName, Label_DeleteMessage)

  CHANGES {
    DRAW(IsDeleted) {
      const bool isFree = vm->SlotIndex < 0, isSold = vm->AbleToExtendCharacterSlot;
      ShowOnly(isFree ? 0 : 1, EmptyState, NotEmptyState);
      SetActive(PlusAble, !isSold);
      SetActive(IsLocked, isSold);
      SetActive(ActiveBg, isSold);
      SetLabelText(Label_CharacterName, vm->CharacterName);
      SetLabelText(Label_Level, Format("Lv.{0}", vm->Level));
      SetLabelText(Label_ZoneName, vm->IsDeleted() ? Str("") : vm->ZoneName);
      if (!isFree) UI::SetJobIcon(Texture_JobIcon, vm->JobId);
    }
    TEXT(DeletDelayMessage, Label_DeleteMessage);
    SHOW(IsSelected, IsSelected);
    SHOW(IsRepresent, IsRepresent);
  }
  void OnClick_CharacterSelect() {
    if (const auto select = vm->Select) select();
  }
  void OnClick_CreateCharacter() { UIGlobal::OpenWindow("UIWindow_CreateCharacter"); }
  void OnClick_ExtendCharacterSlot() { ExtendPopup(ExtendType::Character); }
  ACTIONS(OnClick_CharacterSelect, OnClick_CreateCharacter, OnClick_ExtendCharacterSlot)

 private:
  void Update() override {
    elapsed_ += engine::Time::deltaTime();
    if (elapsed_ < 1 || !vm) return;
    elapsed_ = 0;
    vm->UpdateDeleteMessage();
  }
  float elapsed_ = 0;
};

}  // namespace

struct UIElement_BarrackCharacterListView final : Follows<UIElement, ViewModel::BarrackCharacterListViewModel>,
                                                  Hears<UIEvent_ExtendCharacterSlot>,
                                                  Hears<UIEvent_SelectChar_Room> {
  // A hero is also chosen in the room beside the list.
  UIElement_BarrackCharacterListView() { TakesTouches = false; }
  Rows<UISlot_BarrackCharacterSlotView> Grid;
  Use<engine::ScrollView> ScrollView;
  Use<GameObject> Delete, DeleteImediate, DeleteCancel, Info;
  FIELDS(Grid, ScrollView, Delete, DeleteImediate, DeleteCancel, Info)

  CHANGES {
    WHEN(CharacterList) {
      Grid.Fill(vm->CharacterList());
      ScrollView->ToStart();
    }
    DRAW(SelectedCharacterSlot) {
      const auto& chosen = vm->SelectedCharacterSlot();
      for (const auto* button : {&Delete, &Info}) SetActive(*button, chosen && !chosen->IsDeleted());
      for (const auto* button : {&DeleteImediate, &DeleteCancel}) SetActive(*button, chosen && chosen->IsDeleted());
    }
    WHEN(SelectedCharacterSlot)
    if (const auto& chosen = vm->SelectedCharacterSlot()) SendTo("UIWindow_BarrackMain", UIEvent_SelectChar_Slot{chosen->SlotIndex});
  }
  void On(const UIEvent_ExtendCharacterSlot&) override { vm->Refresh(); }
  void On(const UIEvent_SelectChar_Room& event) override { vm->Select(event.Slot); }

  void OnClick_OpenCharacterInfoView() { vm->SelectedCharacterSlot()->OpenInfo(); }
  void OnClick_CharacterDelete() { vm->SelectedCharacterSlot()->DeleteLater(); }
  void OnClick_CharacterImmediateDelete() { vm->SelectedCharacterSlot()->DeleteNow(); }
  void OnClick_CharacterDeleteCancel() { vm->SelectedCharacterSlot()->Keep(); }
  void OnClick_CloseCharacterList() { Close(); }
  ACTIONS(OnClick_OpenCharacterInfoView, OnClick_CharacterDelete, OnClick_CharacterImmediateDelete, OnClick_CharacterDeleteCancel,
          OnClick_CloseCharacterList)

 private:
  void OnShown() override {
    const auto& heroes = client().FamilyData->Chars;
    Listen(heroes->AddOrUpdateEvent, [this](const CharacterInventory::Info& hero, bool isNew) {
      if (!isNew) vm->OnChanged(*hero);
    });
    Listen(heroes->RemoveEvent, [this](const CharacterInventory::Info&) { vm->OnRemoved(); });
    vm->Refresh();
    Broadcast(UIEvent_ActiveCreateCharacter{false});
  }
  void OnHidden() override { Broadcast(UIEvent_ActiveCreateCharacter{true}); }
};
SCREEN(UIElement_BarrackCharacterListView, "CharacterListView1", "UIWindow_BarrackMain");
