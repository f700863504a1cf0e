/*
 * Decides whether the fields of a client's packet hold acceptable values: ids with a row in their
 * table, handles and counts in range, known enum values, finite numbers. IsValidatePacket first
 * searches the described fields for NaN and infinity, then looks for the packet's runtime type
 * among the types that need no further check, and then among the rules. A type found in neither
 * passes with a warning, so a new request needs an entry in one of the two. Most rules depend only
 * on the packet and the tables; the equip slots are collected from the Item table once the engine
 * has been initialised.
 */
#include "zone/Requests/IncomingPacketValidator.h"

#include <algorithm>
#include <cmath>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>

#include "base/Errors.h"
#include "base/Reflect.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/Customize.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/Progress.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketClass.h"
#include "wire/Packet/PacketList.h"
#include "zone/Engine/GameEngine.h"

namespace ZoneServerLib::Modules {

using namespace Packet::Message;
using Packet::PKS_BASE;

namespace {

// The checks.

bool IsValidClassId(std::string_view table, int32_t classId) { return bool(IES::IESTableManager::GetClass(table, classId)); }
// The handle must have an id. Whether the item still exists is checked by the handler.
bool IsValidItem(int32_t handle) { return handle != 0 && IES::GUIDGroup::GetGUID(handle) != IES::GUID::Empty; }
// Zero alone is refused; a negative handle passes.
bool IsValidHandle(int32_t handle) { return handle != 0; }
// At least 1, for amounts where zero would make the request pointless. Zero is allowed only where
// a rule uses the next check.
bool IsValidCount(int32_t count) { return count > 0; }
bool IsNotNegative(int32_t count) { return count >= 0; }
// The value may be a bare number cast to the enum, which C++ lets hold values without an
// enumerator. The lookup in the enum's description is what refuses those.
template <class E>
bool IsValidEnum(E value) {
  return EnumInfoOf<E>().Find(static_cast<int64_t>(value));
}

// True for an empty list, as with std::all_of. Rules that need at least one element must say so
// themselves or use the stricter helpers below.
template <class Check>
bool All(const auto& list, Check check) {
  return std::all_of(list.begin(), list.end(), check);
}
// These also refuse an empty list.
template <class Check>
bool AreValid(const Seq<int32_t>& list, Check check) {
  return !list.empty() && All(list, check);
}
// The caller chooses the test for the counts. An entry with a count of 0 is refused for a sale,
// which passes IsValidCount, but accepted for a transcendence, which passes IsNotNegative. The key
// of each entry must be an item's handle in both cases.
bool AreValidItems(const Dict<int32_t, int32_t>& counts, bool (*isValidCount)(int32_t)) {
  return !counts.empty() && All(counts, [&](auto& item) { return IsValidItem(item.first) && isValidCount(item.second); });
}
// An empty dictionary passes, unlike in AreValidItems, which suits requests that may come without
// materials. The keys aren't looked at.
bool AreNotNegative(const Dict<int32_t, int32_t>& counts) {
  return All(counts, [](auto& item) { return IsNotNegative(item.second); });
}
// Makes a check of one argument, as All and AreValid expect. The closure keeps only a view of the
// table's name, so the name must outlive it; the string literals in the rules do.
auto InTable(std::string_view table) {
  return [table](int32_t classId) { return IsValidClassId(table, classId); };
}
// Zero means that no row is chosen. A request to summon fellow 0 therefore passes, while any other
// id needs a row in Fellow.
bool IsZeroOrRow(int32_t classId, std::string_view table) { return classId == 0 || IsValidClassId(table, classId); }

// Which ids matter depends on the type: hair needs a shop row and a colour, eyebrows and face
// tattoos need only the shop row.
bool IsValid(const PKS_CZ_CHANGE_CUSTOMIZE::CustomizeInfo& look) {
  using WebGameService::Contracts::Models::CustomizeType;
  switch (const auto type = static_cast<CustomizeType>(look.Type)) {
    case CustomizeType::Hair:
      return IsValidClassId("CustomizeShop", look.ShopId) && IsValidClassId("CustomizeHairColor", look.ColorId);
    case CustomizeType::Eyebrow:
    case CustomizeType::FaceTatoo:
      return IsValidClassId("CustomizeShop", look.ShopId);
    default:
      // Reached by the remaining enumerators and by numbers that are none. The former pass without
      // a look at their ids, the latter fail.
      return IsValidEnum(type);
  }
}

// The trigger must be an item, and the quest must name a zone, a dungeon or a quest type. With
// ZoneId 0 and DungeonId 0, QuestTypeId needs a row. With ZoneId 12, QuestTypeId isn't read, but
// 12 must be in the Zone table.
bool IsValid(const PKS_CZ_CREATE_CRAFT_QUEST::QUEST& quest) {
  return quest.TriggerIdspace == GameCommon::EIdspace::Item && IsValidClassId("Item", quest.TriggerId) &&
         IsZeroOrRow(quest.TargetNpcId, "Npc") &&
         (quest.ZoneId != 0 || quest.DungeonId != 0 || IsValidClassId("QuestType", quest.QuestTypeId)) &&
         IsZeroOrRow(quest.ZoneId, "Zone") && IsZeroOrRow(quest.DungeonId, "Dungeon");
}

// NaN would pass every later check of a distance.
bool IsFinite(const Type& type, const void* value) {
  // Walks the value by its type's description, so new fields are covered without a change here.
  // The pointer must be to the start of an object of exactly that type. An example of the harm:
  // the trigger handler skips targets when their distance is greater than 50, and a comparison of
  // NaN with 50 is false, so the target wouldn't be skipped.
  switch (type.Kind) {
    case Kind::Float:
      return std::isfinite(*static_cast<const float*>(value));
    case Kind::Double:
      return std::isfinite(*static_cast<const double*>(value));
    case Kind::Record:
      // Each field's offset counts from the start of its own record, so nested records work by
      // passing on the shifted pointer.
      return All(type.Record().Fields, [&](auto& field) { return IsFinite(*field.Of, static_cast<const char*>(value) + field.Offset); });
    case Kind::List:
    // A nullable is read like a list through the same view of first item and size. With a size of
    // 0 the loop doesn't run and the value passes.
    case Kind::Nullable: {
      const auto items = type.Get(value);
      for (size_t i = 0; i < items.Size; ++i)
        if (!IsFinite(*type.Item, static_cast<const char*>(items.First) + i * type.ItemSize)) return false;
      return true;
    }
    // Other kinds pass unread. A new kind that can contain floating-point numbers needs a case of
    // its own above.
    default:
      return true;
  }
}

// Turns a list of types into a set of their type ids. The lookup is by exact type, so a class
// derived from a listed one isn't covered by it.
template <class... Requests>
std::unordered_set<std::type_index> Types() {
  return {typeid(Requests)...};
}
// Requests whose fields aren't checked here.
const auto kAnything =
    Types<PKS_CZ_CHECK_EVENT, PKS_CZ_CREATE_GUILD, PKS_CZ_DIALOG_CANCEL, PKS_CZ_DIALOG_CHOICE, PKS_CZ_DIALOG_END, PKS_CZ_EMOTICON,
          PKS_CZ_EMOTION, PKS_CZ_ENTER_TESTMODE, PKS_CZ_FIELDACHIEVEMENT_REWARD_ALL, PKS_CZ_FIELDOBJECT_CHASE_TARGET_CHANGED,
          PKS_CZ_FIELDOBJECT_JUMP_REQUEST, PKS_CZ_FIELDOBJECT_LOOKDIR, PKS_CZ_FIELDOBJECT_MOVEDEST, PKS_CZ_FIELDOBJECT_MOVEDIR,
          PKS_CZ_FIELDOBJECT_MOVEDIR_START, PKS_CZ_FIELDOBJECT_STOP_MOVEDEST, PKS_CZ_FIELDOBJECT_WARPDEST, PKS_CZ_GET_REST_POINT_REWARD,
          PKS_CZ_GUILD_MEMBER_SHOP_BUY, PKS_CZ_LEAVE_DUNGEON, PKS_CZ_MAPFOG_TRIGGER, PKS_CZ_MARKET_ACTION, PKS_CZ_MARKET_CALCULATE,
          PKS_CZ_MARKET_CALCULATE_LOAD, PKS_CZ_MARKET_EXPIRE, PKS_CZ_MARKET_MY_LOAD, PKS_CZ_MARKET_REGISTER, PKS_CZ_MOVIE_END, PKS_CZ_PING,
          PKS_CZ_QUEST_PROGRESS_CHECK, PKS_CZ_RECEIVE_CHAR_MAILS, PKS_CZ_RESURRECT_CHOICE, PKS_CZ_VIDARU_UNEQUIP>();

using Validator = IncomingPacketValidator;
using Rule = bool (*)(const Validator& validator, const PKS_BASE& request);

// Makes one entry of the map. The lambda captures nothing, which lets it convert to the plain
// function pointer Rule; whatever a rule needs must come through `v`, the validator, or `p`. The
// static_cast is correct only because the entry is found under the packet's exact type id, so the
// key and the cast must name the same type. The variadic parameter lets an expression contain
// commas outside parentheses. A type should have one entry, since the map keeps only one for each
// key.
#define RULE(Request, ...)                                          \
  {                                                                 \
    typeid(Request), [](const Validator& v, const PKS_BASE& base) { \
      const auto& p = static_cast<const Request&>(base);            \
      return __VA_ARGS__;                                           \
    }                                                               \
  }

// The rules for the other requests. `p` is the request.
const std::unordered_map<std::type_index, Rule> kRules{
    RULE(PKS_CZ_CRAFT_QUEST_CANCEL, IsValidClassId("Item", p.questClassId)),
    RULE(PKS_CZ_DAILY_QUEST_REWARD_REQUEST, IsValidClassId("DailyQuest", p.questClass)),
    RULE(PKS_CZ_DAILY_QUEST_TOTAL_CLEAR_REWARD_REQUEST, IsValidClassId("DailyQuestReward", p.targetClass)),
    RULE(PKS_CZ_FELLOW_LOOTBOX_OPEN, IsValidClassId("FellowBox", p.lootboxId)),
    RULE(PKS_CZ_FELLOW_RANK_UP, IsValidClassId("Fellow", p.fellowId)),
    RULE(PKS_CZ_FELLOW_STAMINA_RECOVERY_TP, IsValidClassId("Fellow", p.fellowId)),
    RULE(PKS_CZ_FIELDACHIEVEMENT_REWARD, IsValidClassId("FieldAchievement", p.fieldAchieveId)),
    RULE(PKS_CZ_JOB_ACQUIRE, IsValidClassId("Job", p.jobId)),
    RULE(PKS_CZ_LEARN_ABILITY, IsValidClassId("Ability", p.classId) && AreNotNegative(p.materials)),
    RULE(PKS_CZ_LOOTBOX_OPEN, IsValidClassId("LootBox", p.lootboxId)),
    RULE(PKS_CZ_MAPFOG, IsValidClassId("Zone", p.mapZoneId)),
    RULE(PKS_CZ_MASTER_ACHIEVEMENT_RANKPOINT_REWARD_REQUEST, IsValidClassId("MasterAchievementReward", p.rewardClassId)),
    RULE(PKS_CZ_ONLOAD_ZONE, IsValidClassId("Zone", p.zone_id)),
    RULE(PKS_CZ_PICK_UP_TRADE, IsValidClassId("PickUpGroupCategory", p.PickUpId)),
    RULE(PKS_CZ_POINT_WARP, IsValidClassId("Warp", p.WarpTableClassId)),
    RULE(PKS_CZ_QUEST_CANCEL, IsValidClassId("Quest", p.questClassId)),
    RULE(PKS_CZ_RESET_DUNGEON_FEE, IsValidClassId("DungeonCategory", p.dungeonType)),
    RULE(PKS_CZ_SANCTUM_WAR_SHOP_BUY, IsValidClassId("SanctumWarShop", p.shopClassId)),
    RULE(PKS_CZ_STANCE_CHNAGE, IsValidClassId("Stance", p.stanceClassID)),
    RULE(PKS_CZ_START_SUB_QUEST, IsValidClassId("Quest", p.questId)),
    RULE(PKS_CZ_STATUE_WARP, IsValidClassId("StaticNpc", p.StatueClassId)),
    RULE(PKS_CZ_TUTORIALCLEAR, IsValidClassId("SyncFamilyProperties", p.ClassId)),
    RULE(PKS_CZ_VIDARU_BOX_OPEN, IsValidClassId("VidaruBox", p.vidaruBoxId)),
    RULE(PKS_CZ_VIDARU_EQUIP, IsValidClassId("Vidaru", p.vidaruId)),
    RULE(PKS_CZ_VIDARU_RANKUP, IsValidClassId("Vidaru", p.VidaruId)),
    RULE(PKS_CZ_WARP, IsValidClassId("Zone", p.ZoneTableClassId)),

    RULE(PKS_CZ_CARD_ITEM_EQUIP, IsValidItem(p.CardHandle) && IsValidItem(p.MainHandle)),
    RULE(PKS_CZ_ITEM_BIND_UNLOCK_USE, IsValidItem(p.TargetItemHandle) && IsValidItem(p.UnlockItemHandle)),
    RULE(PKS_CZ_ITEM_DROP, IsValidItem(p.itemHandle)),
    RULE(PKS_CZ_ITEM_ENCHANT, IsValidItem(p.itemHandle) && AreNotNegative(p.enchantMaterials) && AreNotNegative(p.fixedOptionMaterials)),
    RULE(PKS_CZ_ITEM_FUSION, IsValidItem(p.mainItemHandle) && IsValidItem(p.targetItemHandle)),
    RULE(PKS_CZ_ITEM_REINFORCE, IsValidItem(p.MainItemHandle) && AreNotNegative(p.materialHandleCounts)),
    RULE(PKS_CZ_ITEM_USE, IsValidItem(p.itemHandle)),
    RULE(PKS_CZ_ITEM_USE_ALL, IsValidItem(p.itemHandle)),
    RULE(PKS_CZ_ITEMBOX_USE, IsValidItem(p.itemHandle)),
    RULE(PKS_CZ_ITEMBOX_USE_ALL, IsValidItem(p.itemHandle)),

    RULE(PKS_CZ_ACHIEVEMENT_REWARD, AreValid(p.Achievements, InTable("Achievement"))),
    RULE(PKS_CZ_CARD_ITEM_FUSION, IsValidItem(p.MainCardHandle) && AreValid(p.TargetCardHandles, IsValidItem)),
    RULE(PKS_CZ_CARD_ITEM_UNEQUIP, IsValidItem(p.MainHandle) && p.CardGuid != 0),
    RULE(PKS_CZ_CHANGE_CUSTOMIZE, !(p.Costumes.empty() && p.Customizes.empty()) && All(p.Costumes, InTable("Item")) &&
                                      All(p.Customizes, [](auto& look) { return IsValid(look); })),
    RULE(PKS_CZ_CHAT, IsValidEnum(p.group)),
    RULE(PKS_CZ_COMPANION_FEEDING, IsValidHandle(p.handle) && IsValidClassId("FamilyItem", p.familyItemId) && IsValidCount(p.useItemCount)),
    RULE(PKS_CZ_COMPANION_STATUS,
         IsValidHandle(p.Handle) && IsValidEnum(static_cast<WebGameService::Contracts::Models::ECompanionStatus>(p.Status))),
    RULE(PKS_CZ_CREATE_CRAFT_QUEST,
         IsValidClassId("Craft", p.craftClassId) && All(p.craftQuestList, [](auto& quest) { return IsValid(quest); })),
    RULE(PKS_CZ_DONATION_MONEY_GUILD, IsValidCount(p.DonationAmount)),
    RULE(PKS_CZ_ENTER_DUNGEON, !p.AccessToken.empty() && !p.ChannelCode.empty()),
    RULE(PKS_CZ_ENTER_WORLD, !p.AccessToken.empty()),
    RULE(PKS_CZ_EXTEND_INVEN_SLOTS, IsValidCount(p.Increase) && IsValidClassId("MaxInventorySlot", p.maxInvSlotId) &&
                                        IsValidClassId("MaxInventorySlot", p.maxInvSlotId + p.Increase)),
    RULE(PKS_CZ_FAMILY_DISPLAY_SLOT_SET, p.SlotIndex == 0 || p.SlotIndex == 1),
    RULE(PKS_CZ_FAMILY_ITEM_CONTENTS, IsValidEnum(static_cast<WebGameService::Contracts::EFamilyItemContents>(p.ContentsType)) &&
                                          IsValidClassId("FamilyItem", p.FamilyItemId) && IsValidCount(p.Count)),
    RULE(PKS_CZ_FAMILY_STORAGE_UPDATE, IsValidEnum(p.Type) &&
                                           (p.Type == PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Extend || IsValidItem(p.ItemHandle)) &&
                                           IsValidCount(p.StackCount)),
    RULE(PKS_CZ_FELLOW_LEVEL_UP,
         IsValidClassId("Fellow", p.FellowId) && IsValidClassId("FamilyItem", p.FamilyItemId) && IsValidCount(p.Count)),
    RULE(PKS_CZ_FELLOW_STAMINA_RECOVERY_ITEM, IsValidClassId("Fellow", p.fellowId) && IsValidClassId("FamilyItem", p.familyItemId)),
    RULE(PKS_CZ_FELLOW_SUMMON, IsZeroOrRow(p.fellowId, "Fellow")),
    RULE(PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY, IsValidHandle(p.skillHandle)),
    RULE(PKS_CZ_FIELDOBJECT_CANCEL_SKILL, IsValidHandle(p.handleOfSkillToCancel)),
    RULE(PKS_CZ_FIELDOBJECT_CHEER_REQUEST, IsValidClassId("Cheer", p.CheerClassId) && IsValidHandle(p.TargetHandle)),
    RULE(PKS_CZ_FIELDOBJECT_TRIGGER, (IsZeroOrRow(p.targetCurrQuestId, "Quest") || IsValidClassId("Item", p.targetCurrQuestId)) &&
                                         AreValid(p.targetHandles, IsValidHandle)),
    RULE(PKS_CZ_GUILD_RELOAD, IsValidEnum(p.ReloadType)),
    RULE(PKS_CZ_ITEM_CRAFT, IsValidClassId("Craft", p.craftId) && IsValidCount(p.Count)),
    RULE(PKS_CZ_ITEM_EQUIP, IsValidItem(p.itemHandle) && v.IsValidEquipSlotIndex(p.equipslot_id)),
    RULE(PKS_CZ_ITEM_LEVEL_UP, IsValidItem(p.itemHandle) && AreValidItems(p.materialHandleCounts, IsValidCount)),
    RULE(PKS_CZ_ITEM_RECYCLE, AreValidItems(p.ItemHandleCountList, IsValidCount)),
    RULE(PKS_CZ_ITEM_SELL, IsValidItem(p.itemHandle) && IsValidCount(p.count)),
    RULE(PKS_CZ_ITEM_TRANSCENDENCE,
         IsValidItem(p.mainItemHandle) && AreValidItems(p.materialHandleCounts, IsNotNegative) && IsValidItem(p.targetItemHandle)),
    RULE(PKS_CZ_ITEM_UNEQUIP, v.IsValidEquipSlotIndex(p.slotId)),
    RULE(PKS_CZ_ITEMS_SELL, AreValidItems(p.itemHandles, IsValidCount)),
    RULE(PKS_CZ_JOB_CHANGE, IsValidHandle(p.handle)),
    RULE(PKS_CZ_LEAVE_CHANNEL, IsValidEnum(p.MoveType)),
    RULE(PKS_CZ_LEAVE_WORLD, IsValidEnum(p.reason)),
    RULE(PKS_CZ_MASTER_ACHIEVEMENT_REWARD_REQUEST,
         IsValidClassId("MasterAchievement", p.targetClassId) && IsValidClassId("MasterAchievementReward", p.rewardClassId)),
    RULE(PKS_CZ_MOVE_DUNGEON, IsValidClassId("Dungeon", p.DungeonId) && !p.UserChoices.empty()),
    RULE(PKS_CZ_QUEST_EVENT_CHECK, IsValidClassId(EnumName(p.idspace), p.classId)),
    RULE(PKS_CZ_RECEIVE_FAMILY_MAILS, !p.AnyCharacterScope || p.playerGuid != 0),
    RULE(PKS_CZ_RECEIVE_MARKET_MAIL, p.PlayerGuid != 0),
    RULE(PKS_CZ_SET_CHARACTERTITLE, !p.Set || IsValidClassId("CharacterTitle", p.Title)),
    RULE(PKS_CZ_SHOP_TRADE, IsValidCount(p.count)),
    RULE(PKS_CZ_VIDARU_PRESENT_ITEM, IsValidClassId("Vidaru", p.vidaruId) && IsValidClassId("FamilyItem", p.vidaruPresentId)),
};

}  // namespace

// The Item table is read when the engine reports the end of its initialisation, not here. The
// callback captures this, so the validator must still exist when it is called.
void IncomingPacketValidator::OnAdded(GameEngine& engine) {
  afterInit_ = engine.AfterInit.Subscribe([this] { EngineOnAfterInit(); });
}

// Collects the slots that appear on at least one item, so the data decides which slots exist and
// no list has to be kept in code.
void IncomingPacketValidator::EngineOnAfterInit() {
  const auto items = IES::IESTableManager::GetTable("Item");
  // Without the table the set simply gets no entries.
  if (!items) return;
  for (const auto& row : items->Rows()) {
    // Items that can't be equipped may lack the property, and they are passed over before the
    // range is read.
    if (!row->ContainsKey("EquipSlot")) continue;
    try {
      const auto slots = GetIntRange(*row, "EquipSlot");
      // Both ends belong to the range: 3 to 5 adds 3, 4 and 5, and a range whose ends are equal
      // adds one slot. Many items share slots, which the set absorbs. The 64-bit counter can step
      // past the largest 32-bit slot without overflowing.
      for (int64_t slot = slots.min; slot <= slots.max; ++slot) equipSlotSet.insert(static_cast<int32_t>(slot));
    } catch (const std::exception& error) {
      // The error is thrown again with the item's class name, as the message of the parser alone
      // wouldn't tell which row to correct. The first bad row ends the collection.
      throw FormatError(Format("The EquipSlot of the item {0}: {1}", row->ClassName(), error.what()));
    }
  }
}

// True lets the packet pass. The member is const and changes nothing, so the result depends on the
// packet, the tables and the slots collected earlier.
bool IncomingPacketValidator::IsValidatePacket(const PKS_BASE& packet) const {
  const auto* described = Packet::PacketList::Find(typeid(packet));
  // This comes before the lookup in kAnything, so that movement requests, which have no rule,
  // still have their numbers tested. The cast to const void* yields the address of the complete
  // object, from which the field offsets count; the address of the base part needn't be the same.
  // A type without a description skips this step.
  if (described && !IsFinite(*described->Fields, dynamic_cast<const void*>(&packet))) return false;
  if (kAnything.contains(typeid(packet))) return true;
  const auto rule = kRules.find(typeid(packet));
  // The validator hands itself over because the rules are plain functions, and those for equipping
  // and unequipping ask it about the slot.
  if (rule != kRules.end()) return rule->second(*this, packet);
  Logger::Log::Warn("IncomingPacketValidator", "PacketValidator not found. {0}", packet.ToString());
  return true;
}

}  // namespace ZoneServerLib::Modules
