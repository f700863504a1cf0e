// The lobby's own screen: the next hero to play and where, what the family has, and the ways into its house.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "frontend/dots/BarrackDots.h"
#include "frontend/dots/Dot.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/house/Barrack.h"
#include "frontend/house/FurnitureStore.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/lobby/BarrackMain.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/WebView.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

struct UIElement_BarrackMainView final : Follows<UIElement, ViewModel::BarrackMainViewModel>,
                                         Hears<UIEvent_BarrackActivateUI>,
                                         Hears<UIEvent_BarrackTiltCamera>,
                                         Hears<UIEvent_RoomLoadComplete>,
                                         Hears<UIEvent_RoomChangedOutdoor>,
                                         Hears<UIEvent_CreateCharacter>,
                                         Hears<UIEvent_SelectChar_Room>,
                                         Hears<UIEvent_SelectChar_Slot>,
                                         Hears<UIEvent_LoadBarrackComplete>,
                                         Hears<UIEvent_ActiveCreateCharacter>,
                                         Hears<UIEvent_ExtendCharacterSlot>,
                                         Hears<UIEvent_CharacterDeletedInBarrack> {
  Use<GameObject> Sprite_UIOn, Sprite_UIOff, Sprite_TiltUp, Sprite_TiltDown, MainGob, BottomMenu, Obj_FurnitureBuff;
  Use<GameObject> Gob_GoToPublicChannel, Gob_GoToPrivateChannel, CharacterListOpenButton, OutdoorButton, IndoorButton;
  Use<GameObject> UnlockBGM, UnlockInOutDoor, LockObj_Cook, LockObj_Task, Btn_Help;
  Use<Label> UILabel_FurnitureBuff, UILabel_IODoor, UILabel_CharacterCurSlotCount, UILabel_CharacterMaxSlotCount;
  Use<Label> UILabel_Meet, UILabel_Grain, UILabel_Fruit, UILabel_Tp, UILabel_FamilyLevel, UILabel_FamilyName;
  FIELDS(Sprite_UIOn, Sprite_UIOff, Sprite_TiltUp, Sprite_TiltDown, MainGob, BottomMenu, Obj_FurnitureBuff, Gob_GoToPublicChannel,
         Gob_GoToPrivateChannel, CharacterListOpenButton, OutdoorButton, IndoorButton, UnlockBGM, UnlockInOutDoor, LockObj_Cook,
         LockObj_Task, Btn_Help, UILabel_FurnitureBuff, UILabel_IODoor, UILabel_CharacterCurSlotCount, UILabel_CharacterMaxSlotCount,
         UILabel_Meet, UILabel_Grain, UILabel_Fruit, UILabel_Tp, UILabel_FamilyLevel, UILabel_FamilyName)

  static constexpr char kHelp[] = "Guide_BarrackTutorial";

  UIElement_BarrackMainView() {
    OpenBannerKey = "2";
    TakesTouches = false;  // the house itself lies behind it
  }
  void SetNewDotActive(const Str& menu, bool isActive);

  CHANGES {
    const auto count = [](int32_t number) { return number < 0 ? Str("") : Grouped(number); };
    DRAW(IsIndoor) {
      SetLabelText(UILabel_IODoor, Text(vm->IsIndoor() ? 2033 : 1210));
      ShowOnly(vm->IsIndoor() ? 0 : 1, OutdoorButton, IndoorButton);
    }
    WHEN(IsIndoor) SendTo("UIWindow_BarrackMain", UIEvent_RoomChanged{vm->IsIndoor()});
    TEXT(FamilyName, UILabel_FamilyName);
    DRAW(FamilyLevel) SetLabelText(UILabel_FamilyLevel, count(vm->FamilyLevel()));
    DRAW(Meet) SetLabelText(UILabel_Meet, count(vm->Meet()));
    DRAW(Grain) SetLabelText(UILabel_Grain, count(vm->Grain()));
    DRAW(Fruit) SetLabelText(UILabel_Fruit, count(vm->Fruit()));
    DRAW(Tp) SetLabelText(UILabel_Tp, count(vm->Tp()));
    DRAW(CurSlotCount) SetLabelText(UILabel_CharacterCurSlotCount, Format("{0}", vm->CurSlotCount()));
    DRAW(MaxSlotCount) SetLabelText(UILabel_CharacterMaxSlotCount, Format("{0}", vm->MaxSlotCount()));
    DRAW(IsUnlockRoom) SetActive(UnlockInOutDoor, !vm->IsUnlockRoom());
    DRAW(IsUnlockBGM) SetActive(UnlockBGM, !vm->IsUnlockBGM());
    DRAW(IsCookFurnitureInBarrack) SetActive(LockObj_Cook, !vm->IsCookFurnitureInBarrack());
    DRAW(IsTaskFurnitureInBarrack) SetActive(LockObj_Task, !vm->IsTaskFurnitureInBarrack());
    DRAW(EnterToPublic) ShowOnly(!vm->CanChooseChanel() ? 2 : vm->EnterToPublic(), Gob_GoToPublicChannel, Gob_GoToPrivateChannel);
    WHEN(StartGame) vm->StartGame() ? SetOut() : Stay();
  }

  // Into the field.

  void OnClick_ToPublicChannel() { vm->SelectChanel(true); }
  void OnClick_ToPrivateChannel() { vm->SelectChanel(false); }
  void OnClick_GameStart() {
    // A start that has failed already has made the window bright again.
    if (vm->GameStart() && vm->ResponseStartGame) FadeOut(0, 0.5f, TellOfStart);
  }
  static void TellOfStart() {
    FunnelLog("CharacterSelect");
    DrubekEventTracking("21_CharacterSelect");
  }
  void SetOut();
  static void Stay() {
    UIGlobal::CloseWindow("UIWindow_ZoneLoading");
    FadeIn(1, 0.5f);
  }

  // What lies around the room.

  void OnClick_ActiveUI() { SendEvent(UIEvent_BarrackActivateUI{!isActiveUI_}); }
  void OnClick_TiltCamera() { SendTo("UIWindow_BarrackMain", UIEvent_BarrackTiltCamera{!isTilted_}); }
  void OnClick_OpenCharacterList() { Open("CharacterListView1", {.HidesPrevious = false}); }
  void OnClick_BackToLoginScene() { GameManager::AskLogout(); }
  void OnClick_HelpIcon() { WebViewPopup(kHelp); }
  void OnClick_OpenFurnitureBuffBoard();

  // The house.

  static void OpenPage(const char* screen, bool hidesAll = true) { Open(screen, {.HidesPrevious = hidesAll, .HidesAll = hidesAll}); }
  void Furnish(const char* screen) { Open(screen, RoomToFurnish{RoomId, vm->IsIndoor()}, {.HidesAll = true}); }
  void OnClick_OpenBarrackShop() { Furnish("BarrackShop"); }
  void OnClick_OpenBarrackInventory() { Furnish("BarrackFurnitureInventory"); }
  void OnClick_OpenWallboard() { OpenPage("BarrackWallboardMain"); }
  void OnClick_OpenEquipDisplay() { StorageDisPlayPopup(); }
  void OnClick_BarrackPartner() { Open("BarrackMainPartnerPopUp"); }
  void OnClick_OpenProgressionView() { OpenPage("ProgressionView", false); }
  void OnClick_GoToOutdoor() { vm->IsUnlockRoom() ? OpenPage("BarrackRoomListPopUp", false) : Toast(Text(691)); }
  void OnClick_GoToIndoor() { vm->IsUnlockRoom() ? vm->IsIndoor(true) : Toast(Text(691)); }
  void OnClick_OpenJukeBox() { vm->IsUnlockBGM() ? OpenPage("BarrackJukeBox", false) : Toast(Text(1786)); }
  void OnClick_OpenBarrackCook() { vm->IsCookFurnitureInBarrack() ? OpenTask(vm->CookFurnitureGuid) : Toast(Text(1986)); }
  void OnClick_OpenBarrackTask() { vm->IsTaskFurnitureInBarrack() ? OpenTask(vm->TaskFurnitureGuid) : Toast(Text(1987)); }
  static void OpenTask(uint64_t furniture) {
    if (furniture) Open("BarrackTask", Format("{0}", furniture));
  }
  ACTIONS(OnClick_ToPublicChannel, OnClick_ToPrivateChannel, OnClick_GameStart, OnClick_ActiveUI, OnClick_TiltCamera,
          OnClick_OpenCharacterList, OnClick_BackToLoginScene, OnClick_HelpIcon, OnClick_OpenFurnitureBuffBoard, OnClick_OpenBarrackShop,
          OnClick_OpenBarrackInventory, OnClick_OpenWallboard, OnClick_OpenEquipDisplay, OnClick_BarrackPartner,
          OnClick_OpenProgressionView, OnClick_GoToOutdoor, OnClick_GoToIndoor, OnClick_OpenJukeBox, OnClick_OpenBarrackCook,
          OnClick_OpenBarrackTask)

  // What the window and its screens tell.

  void On(const UIEvent_BarrackActivateUI& event) override;
  void On(const UIEvent_BarrackTiltCamera& event) override {
    isTilted_ = event.Tilt;
    ShowOnly(isTilted_ ? 0 : 1, Sprite_TiltUp, Sprite_TiltDown);
  }
  void On(const UIEvent_RoomLoadComplete& event) override { RoomId = event.RoomId; }
  void On(const UIEvent_RoomChangedOutdoor&) override { vm->IsIndoor(false); }
  void On(const UIEvent_CreateCharacter& event) override {
    if (!event.StartGame) return;
    vm->GameStart();
    TellOfStart();
  }
  void On(const UIEvent_SelectChar_Room& event) override { Choose(event.Slot); }
  void On(const UIEvent_SelectChar_Slot& event) override { Choose(event.Slot); }
  void On(const UIEvent_LoadBarrackComplete& event) override { Choose(event.LastPlayCharacterSlot); }
  void On(const UIEvent_ActiveCreateCharacter& event) override { SetActive(CharacterListOpenButton, event.Active); }
  void On(const UIEvent_ExtendCharacterSlot&) override { vm->Refresh(); }
  void On(const UIEvent_CharacterDeletedInBarrack&) override { vm->Refresh(); }

  int32_t RoomId = -1;

 private:
  bool CloseCheck() override {
    GameManager::AskLogout();
    return false;
  }
  void Start() override;
  void OnShown() override {
    vm->Init();
    SetActive(Btn_Help, HasWebView(kHelp));
    Listen(client().FamilyData->FurnitureInven->OnFurnituresChanged, [this](const auto&...) { vm->CheckHouse(); });
    ShowOnly(isTilted_ ? 0 : 1, Sprite_TiltUp, Sprite_TiltDown);
    OpenTutorialTips(TipsOf::BarrackMain);
  }
  void OnHidden() override {
    SetActive(Obj_FurnitureBuff, false);
    CloseTutorialTips(TipsOf::BarrackMain);
  }
  void Update() override { vm->BarrackUpdate(); }
  void Choose(int32_t slot) {
    if (client().FamilyData->Chars->GetOrDefault(slot)) vm->ActionToSelectedCharacter(slot);
  }

  bool isActiveUI_ = true, isTilted_ = false;
};
SCREEN(UIElement_BarrackMainView, "BarrackMain_New", "UIWindow_BarrackMain");

DOT(BarrackMenuHandler, UIElement_BarrackMainView, Exists, SetNewDotActive(name, on))

void UIElement_BarrackMainView::Start() {
  const auto dots = BarrackDots();
  if (!dots || !BottomMenu) return;
  for (const auto& menu : BottomMenu->Children())
    if (const auto node = dots->Find("Menu", menu->Name)) dots->Bind(node, Ref<BarrackMenuHandler>::New(this));
}
void UIElement_BarrackMainView::SetNewDotActive(const Str& menu, bool isActive) {
  if (const auto button = BottomMenu ? BottomMenu->Find(menu) : nullptr) SetActive(button->At("RedDot/new"), isActive);
}

void UIElement_BarrackMainView::SetOut() {
  if (const auto hero = client().FamilyData->Chars->GetOrDefault(vm->SelectedCharacterSlotIndex)) {
    ZoneBuilder::myJobID = hero->JobId;
    ZoneBuilder::myGender = hero->Gender;
    ZoneBuilder::myFellowID = ZoneBuilder::myVidaruID = -1;
    SendTo("UIWindow_BarrackMain", UIEvent_EnterZone{hero->Slot});
  }
}

void UIElement_BarrackMainView::OnClick_OpenFurnitureBuffBoard() {
  const bool isShown = !Obj_FurnitureBuff->Active();
  SetActive(Obj_FurnitureBuff, isShown);
  if (!isShown) return;
  const Str bonus = BarrackUIUtil::GetPremiumFunitureBuffString();
  SetLabelText(UILabel_FurnitureBuff, bonus.empty() ? Text(1919) : bonus);
}

void UIElement_BarrackMainView::On(const UIEvent_BarrackActivateUI& event) {
  isActiveUI_ = event.Activate;
  SetActive(MainGob, isActiveUI_);
  ShowOnly(isActiveUI_ ? 0 : 1, Sprite_UIOn, Sprite_UIOff);
  isActiveUI_ ? OpenTutorialTips(TipsOf::BarrackMain) : CloseTutorialTips(TipsOf::BarrackMain);
}
