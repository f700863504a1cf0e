// What windows and screens tell each other (frontend/kit/Hears.h).
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "data/IES/IESClass.h"
#include "engine/Math.h"
#include "frontend/kit/Contents.h"
#include "frontend/kit/Hears.h"

namespace ServiceCommon {
struct SimpleChannelInfo;
}
namespace kit {
class UIElement;
}

// The channels of the field.
struct UIEvent_SetChannelIndex {
  int32_t serverIndex = 0;
};
struct UIEvent_ChannelEvent {
  const Seq<ServiceCommon::SimpleChannelInfo>& serverList;
};
struct UIEvent_SetDungeonName {
  int32_t dungeonId = 0;
};

// The content window: its bars and tabs.
struct UIEvent_ContentViewTab {
  ViewModel::UIContentName ContentsName{};
};
struct UIEvent_ActiveBackground {
  bool Active = false;
};
struct UIEvent_ActiveTopBar {
  bool Active = false;
};
struct UIEvent_InitTopbar {
  ViewModel::TopBarType TopBarType{};
  int32_t Depth = 0;
  Str Title;
  Func<void()> LeftAction, RightAction;
};
struct UIEvent_SetTopbarTitle {
  Str Title;
};
struct UIEvent_SetWebView {
  Str WebViewClassName;
};
struct UIEvent_InitTabByTable {
  ViewModel::UIContentName ContentName{};
};
struct UIEvent_OnClickedTab {
  Str Key;
};
struct UIEvent_ClickTabByKey {
  Str Key;
};
struct UIEvent_ClickTabByIndexer {
  int32_t Index = 0;
};
struct UIEvent_SetTabState {
  Str Key;
};
// The second row of tabs: those of "UISubTab", or any. Empty: the first one is chosen.
struct UIEvent_SubTabSet {
  Str Category, FirstInitFilterValue;
};
struct UIEvent_SubTabSetToList {
  IES::RowList TasList;
  Str FirstInitFilterValue;
};
struct UIEvent_SubTabClear {};
struct UIEvent_ClickSubTab {
  Str FilterValue;
};
struct UIEvent_RefreshSubTab {
  Str FilterValue;
};

// The family's house and its heroes.
struct UIEvent_BarrackVisit {
  Str FamilyName;
};
struct UIEvent_BarrackMode {
  enum class EMode : uint8_t { Mine, Visit } Mode{};
};
struct UIEvent_BarrackActivateUI {
  bool Activate = false, All = false;
};
struct UIEvent_BarrackTiltCamera {
  bool Tilt = false;
};
struct UIEvent_RoomLoadComplete {
  int32_t RoomId = 0;
};
struct UIEvent_RoomChanged {
  bool IsInDoor = false;
};
struct UIEvent_RoomChangedOutdoor {};
struct UIEvent_RoomChangedSlot {
  int32_t RoomId = 0;
};
struct UIEvent_CreateCharacter {
  int32_t Slot = 0;
  bool StartGame = false;
};
struct UIEvent_DeleteCancel {
  int32_t Slot = 0;
};
struct UIEvent_SelectChar_Room {
  int32_t Slot = 0;
};
struct UIEvent_SelectChar_Slot {
  int32_t Slot = 0;
};
struct UIEvent_EnterZone {
  int32_t Slot = 0;
};
struct UIEvent_LoadBarrack {
  bool Init = false;
};
struct UIEvent_LoadBarrackComplete {
  int32_t LastPlayCharacterSlot = 0;
  const OrderedMap<int32_t, engine::Live<engine::GameObject>>& Actors;
  bool Clear = false;
};
struct UIEvent_ActiveCreateCharacter {
  bool Active = false;
};
struct UIEvent_ExtendCharacterSlot {};
struct UIEvent_CharacterDeletedInBarrack {};
struct UIEvent_ChangeWeaponStand {};
struct UIEvent_ChangeArmorStand {};

// Its furniture.
struct UIEvent_SelectItem {
  uint64_t Guid = 0;
  engine::Vector3 ViewportPoint;
  bool Interactable = false, IsLockedInteraction = false;
};
struct UIEvent_DeselectItem {};
struct UIEvent_ChangeItemTransform {
  uint64_t Guid = 0;
  bool Deployable = false;
  engine::Vector3 ViewportPoint;
};
struct UIEvent_PackageBuySuccess {
  Str PackageClassName;
};
struct UIEvent_DeployFurniture {
  uint64_t Guid = 0;
};
struct UIEvent_UpdateFurniturePosition {};
struct UIEvent_CollectSelectedItem {
  Seq<uint64_t> GuidList;
};
struct UIEvent_ChangeItemDragMode {
  bool IsDragMode = false;
};
struct UIEvent_TaskRefresh {
  uint64_t FurnitureGuid = 0;
  int32_t TaskId = 0;
};
struct UIEvent_TaskInit {
  uint64_t FurnitureGuid = 0;
};
struct UIEvent_PlayMusic {
  Str MusicName;
  float Volume = 1;
};

// A partner asks for one of the family's items, above his head.
struct PartnerWish {
  int32_t Handle = 0;
  const char* Partner = "";  // "Vidaru", "Fellow" or "Companion"
  float DurationTime = 5;
  bool IsRankUp = false;
  Ptr<IES::IESClass> Item;
};
struct UIEvent_PartnerHud {
  PartnerWish Info;
};

// A cutscene begins or is over: what stands over the figures changes.
struct UIEvent_MovieMode {
  bool IsMovie = false;
};

// Guides to a craft, and to a screen.
struct UIEvent_FirstCraft {
  int32_t Target = 0;
};
struct UIEvent_Shortcut {
  Str TargetElementName;
  Seq<Str> Shortcut;
};
struct UIEvent_EmoticonEvent {
  Str EmoticonStr;
};
struct UIEvent_SelectSkill {
  Str SkillClassName;
  int32_t Index = 0;
  Str preViewString;
};
struct UIEvent_OnEndOpeningMovie {};
struct UIEvent_RecommendQuestChanged {};
// To the screens of the HUD's quest window: the quests have changed, or their progress.
struct UIEvent_UpdateQuests {};
struct UIEvent_TouchGuide {
  enum class TouchGuideType : uint8_t { None, DragJoyStick } GuideType{};
};
ENUM(TutorialTipEventType, int32_t, None, ClickMenu, ClickMenuCraft, ClickMenuCard, ClickMenuEvent, ClickMenuRank, ClickMenuDungeon,
     ClickMenuFieldAchievement, ClickMenuRevelation, ClickMenuLootBox, ClickMenuMasterAchievement, ClickMenuItemLevelUp, ClickMenuMarket,
     ClickFieldAchievementReward, ClickInventoryQuickBtn, ClickJobQuickBtn);
struct UIEvent_TutorialTip {
  TutorialTipEventType EventType{};
};
struct UIEvent_TutorialReplay {
  Tutorial ReplayableTutorial{};
};
ENUM(TutorialTouchEventType, int32_t, None, SelectFirstLevelUpItem, MoveToBarrack, SelectFirstCostumeInCharacterEquipInfo);
struct UIEvent_Tutorial {
  TutorialTouchEventType EventType{};
};
