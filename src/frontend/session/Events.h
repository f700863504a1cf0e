// What screens hear of the zone's packets and of each other:
//
//   Listen(GameMoneyChangedHandler, [this] { DrawMoney(); });
//   Listen(PlayerJobChangedEventHandler, [this](const PKS_ZC_JOB_CHANGE& packet) { ... });
//
// The client's model has changed before they are raised.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Event.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "rules/GameCommon/Fwd.h"

namespace Packet::Message {
struct PKS_ZC_FAMILY_LEVEL_UP;
struct PKS_ZC_FIELDOBJECT_IES;
struct PKS_ZC_IESOBJECT;
struct PKS_ZC_JOB_ACQUIRE;
struct PKS_ZC_JOB_CHANGE;
}  // namespace Packet::Message

namespace UI {

using Packet::Message::PKS_ZC_FAMILY_LEVEL_UP, Packet::Message::PKS_ZC_FIELDOBJECT_IES, Packet::Message::PKS_ZC_IESOBJECT,
    Packet::Message::PKS_ZC_JOB_ACQUIRE, Packet::Message::PKS_ZC_JOB_CHANGE;

// Goods
struct InventoryChangedEventArgs {
  enum class E_EVT { ADDED, UPDATED, REMOVED, EQUIP, UNEQUIP, SORT, UIUPDATED };
  E_EVT eventAction{};
  int32_t TargetHandle = 0;  // of the item
  int32_t Slot = 0;          // where it is worn
};
struct FamilyInventoryChangedEventArgs {
  enum class E_EVT { ADDED, UPDATED, REMOVED, EQUIP, UNEQUIP, SORT };
  E_EVT eventAction{};
  Dict<int32_t, int32_t> ItemList{empty};  // counts by class id
};
struct CardChangedEventArgs {
  enum class E_EVT { ADDED, EQUIP, UNEQUIP, CHANGED, FUSION };
  enum class E_RESULT { SUCCESS, FAIL };
  E_EVT eventAction{};
  E_RESULT eventResult{};
};
struct ItemChangedEventArgs {
  enum class E_EVT { REINFORCE_SUCCESS, REINFORCE_FAILED_RATE, REINFORCE_DISASSEMBLE, REINFORCE_FAIL, ENCHANT, LEVELUP };
  E_EVT eventAction{};
};
struct ItemEnchantResultEventArgs {
  bool success = false;
};
struct NewItemLogChangedEventArgs {
  enum class E_EVT { ADDED, CLEAR };
  E_EVT eventAction{};
};
inline Event<const InventoryChangedEventArgs&> InventoryChangedEventHandler;
inline Event<const FamilyInventoryChangedEventArgs&> FamilyInventoryChangedEventHandler;
inline Event<const CardChangedEventArgs&> CardChangedEventHandler;
inline Event<const ItemChangedEventArgs&> ItemChangedEventHandler;
inline Event<const ItemEnchantResultEventArgs&> OnSuccessEnchant;
inline Event<const NewItemLogChangedEventArgs&> ItemLogChangedEventHandler;
inline Event<> TranscendenceResultUpdate;
inline Event<int32_t> FusionUpdate;  // the new item's handle, or -1
inline Event<> GameMoneyChangedHandler, CashChangedHandler, OnFamilyItemUsedHandler;

// Shop
struct ShopChangedEventArgs {
  bool Reload = false;
};
struct ShopInfoChangedEventArgs {
  int32_t shopId = 0;
  int32_t stockCount = 0;  // bought so far
  DateTime resetTime;      // none if it stays so
};
struct BattlePassChangedEventArgs {
  bool Reload = false;
};
struct CustomizeChangedEventArgs {
  Seq<Str> Customizes;
};
inline Event<const ShopChangedEventArgs&> ShopChangedEventHandler;
inline Event<const ShopInfoChangedEventArgs&> ShopInfoChangedEventHandler;
inline Event<const BattlePassChangedEventArgs&> OnPackageStateChanged;
inline Event<const CustomizeChangedEventArgs&> CustomizeChangedEventHandler;
inline Event<> OnPackageItemClick;

// Quests and achievements
struct QuestChangedEventArgs {
  enum class E_EVT { ADDED, UPDATED, CLEAR };
  E_EVT eventAction{};
};
struct QuestCheckedEventArgs {
  Str m_name, m_category;
};
struct AchievementRewardArg {
  int32_t classId = 0;
};
struct AchievementUpdatedEventArgs {
  Str CategoryName;
};
struct MasterAchievementUpdatedEventArgs {
  Seq<int32_t> ClassIdList;
};
inline Event<> PlayerQuestListChanged;  // questState().PlayerQuestList
inline Event<const QuestChangedEventArgs&> QuestChangedEventHandler, RecordChangedEventHandler, CraftQuestChangedEventHandler;
inline Event<const QuestCheckedEventArgs&> QuestCheckedEventHandler;
inline Event<const AchievementRewardArg&> OnRewardedAchievement;
inline Event<const AchievementUpdatedEventArgs&> AchieveRedDotNotifyEventHandler;
inline Event<const MasterAchievementUpdatedEventArgs&> MasterAchievementInitializeEventHandler, MasterAchievementUpdatedEventHandler,
    MasterAchievementRewardedEventHandler;
inline Event<> FieldAchieveRedDotNotifyEventHandler, NoticeRewardChangedEventHandler;

// Partners, jobs and abilities
struct VidaruChangedEventArgs {
  enum class E_EVT { ADDED, UPDATED, REMOVED, EQUIP, UNEQUIP };
  E_EVT eventAction{};
  Dict<int32_t, int32_t> itemList{empty};  // counts by class id
};
struct CompanionChangedEventArgs {
  enum class E_EVT { ADDED, UPDATED, REMOVED, EQUIP, UNEQUIP, RIDE, FEEDING };
  E_EVT eventAction{};
  int32_t handle = 0;
  Seq<int32_t> itemList{empty};  // class ids
};
struct FellowEquipUnEquipEventArgs {
  enum class E_EVT { EQUIP, UNEQUIP };
  E_EVT eventAction{};
  int32_t fellowId = 0;
};
struct PartnerUpgradedEventArgs {
  int32_t ResultExp = 0;
};
struct AbilityChangedEventArgs {
  enum class E_EVT { UNLOCK, LEARN, LEVELUP };
  E_EVT eventAction{};
  int32_t abilityId = 0, level = 0;
  bool levelUpSuccess = false;
};
struct CharacterTitleEventArgs {
  Seq<int32_t> ClassIds;
};
struct DisPlaySlotChangedEventArgs {
  int32_t slotIndex = 0, itemHandle = 0;
};
inline Event<const VidaruChangedEventArgs&> VidaruChangedEventHandler;
inline Event<const CompanionChangedEventArgs&> CompanionChangedEventHandler;
inline Event<const FellowEquipUnEquipEventArgs&> FellowEquipEventHandler;
inline Event<const PartnerUpgradedEventArgs&> OnSuccessPartnerUpgrade;
inline Event<> OnFellowRecruitClicked;
inline Event<const PKS_ZC_JOB_CHANGE&> PlayerJobChangedEventHandler;
inline Event<const PKS_ZC_JOB_ACQUIRE&> PlayerJobAcquiredEventHandler;
inline Event<const AbilityChangedEventArgs&> AbilityChangedEventHandler;
inline Event<const CharacterTitleEventArgs&> CharacterTitleEventHandler;
inline Event<const PKS_ZC_FAMILY_LEVEL_UP&> FamilyLevelUpEventHandler;
inline Event<const DisPlaySlotChangedEventArgs&> DisPlayChangedEventHandler;

// Dungeons and rewards
inline Event<> OnDungeonFeeChangedEventHandler, OnDungeonWinPose, OnRankDungeonRewardedHandler, OnRestPointRewardedHandler;

// The player's objects, those in view, and options
struct IESObjectRemovedEventArgs {
  GameCommon::EIdspace Idspace{};
  int32_t OwnerHandle = 0, ObjHandle = 0, ObjClassId = 0;
};
inline Event<const PKS_ZC_IESOBJECT&> IESObjectAddedEventHandler, IESObjectUpdatedEventHandler;
inline Event<const IESObjectRemovedEventArgs&> IESObjectRemovedEventHandler;
inline Event<const PKS_ZC_FIELDOBJECT_IES&> PlayerObjectPropertyChangedEventHandler, FieldObjectPropertyChangedEventHandler;
inline Event<> OptionChangedEventHandler;  // whose names are shown, and whether potions are used

// Dots: what they stand for has changed, or their screens have come into sight.
inline Event<> RedDotTreeInvalidateEventHandler, RedDotTreeReactivateEventHandler, NewDotTreeInvalidateEventHandler,
    NewDotTreeReactivateEventHandler, BarrackNewDotTreeInvalidateEventHandler, MainMenuBtnUpdatedEventHandler;

// The player leaves the world, or the game starts anew: before the session's state is reset.
inline Event<> SessionEnds;

}  // namespace UI

using namespace UI;
