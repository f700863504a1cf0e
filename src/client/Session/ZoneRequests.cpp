/*
 * Turns what the player does into packets for the zone. Most functions pass their arguments
 * straight on to SendRequest and return at once; no answer is handled here. The requests that
 * return bool first ask the client whether a packet of that type may go out yet, and false means
 * that nothing was sent. Some void ones can also hold a request back, but without telling the
 * caller. Besides sending, a few change the client's own state: its mode on entering a zone or
 * dungeon, its ping, and the tasks for dialogues and resurrection.
 */
#include "client/Session/ZoneRequests.h"

#include <algorithm>

#include "client/Session/Request.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Ping.h"
#include "services/WebGameService/Dungeon.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/Progress.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {

using namespace Packet::Message;

namespace {

// Shared by SendThrottled and ReqZoneResurrectChoice. The client is asked per packet type, so one
// kind of request doesn't hold back another.
constexpr double kThrottle = 0.5;  // seconds

// Unless one of its kind went out a moment ago.
template <class Packet, class... Values>
bool SendThrottled(Client& client, const Values&... values) {
  // Asked before anything is sent, so a refusal leaves no trace but the false that callers pass
  // up. The values are handed on in the order given, which must be the order the packet takes them
  // in.
  if (!client.QueryAbleToSendPacket<Packet>(kThrottle)) return false;
  SendRequest<Packet>(client, values...);
  return true;
}

// The player is tested first, so without one the answer is false and nothing is dereferenced.
bool CanUseCompanions(const Client& client) { return client.Player && client.Player->IsAbleToUseCompanion(); }
// All companion status requests end here. If companions can't be used the request is dropped
// without a log line, and since nothing is returned the caller can't tell. The status is narrowed
// to 16 bits for the packet, so its values have to fit.
void SendCompanionStatus(Client& client, int32_t handle, ECompanionStatus status) {
  if (CanUseCompanions(client)) SendRequest<PKS_CZ_COMPANION_STATUS>(client, handle, static_cast<int16_t>(status));
}

}  // namespace

void ReqZonePing(Client& client) {
  // Done before the packet leaves, so that the client's ping state is ready by the time an answer
  // can arrive. The packet itself is given no values here.
  client.Ping->Generate();
  SendRequest<PKS_CZ_PING>(client);
}
void ReqZoneEnterServer(Client& client, int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, bool fromBarrack) {
  // The mode changes before the request goes out, so whatever handles the answer already finds the
  // client entering. ReqZoneEnterDungeon keeps the same order.
  client.Mode(ServerMode::ZONE_ENTERING);
  // Empty look values are passed on as they are, not replaced by zero. The packet takes the
  // channel after them, unlike this function's own parameters.
  SendRequest<PKS_CZ_ENTER_WORLD>(client, client.AccessToken(), lookX, lookY, channelId, fromBarrack);
}
void ReqZoneLoadFinish(Client& client, int32_t zoneClassId) { SendRequest<PKS_CZ_ONLOAD_ZONE>(client, zoneClassId); }
void ReqZoneLeaveWorld(Client& client, PKS_CZ_LEAVE_WORLD::REASON reason) { SendRequest<PKS_CZ_LEAVE_WORLD>(client, reason); }
// The zone answers with PKS_ZC_LEAVE_CHANNEL, which goes to DisconnectProcess. Whether another
// request to leave is under way isn't checked here; that is kept by ZoneLeave, so callers have to
// ask it first.
void ReqZoneLeaveChannel(Client& client, PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode) {
  SendRequest<PKS_CZ_LEAVE_CHANNEL>(client, moveType, channelCode);
}

void ReqZoneNotifyMoveDungeon(Client& client, int32_t dungeonId, bool isHost, const Seq<WebGameService::Contracts::UserChoice>& choices) {
  Seq<PKS_CZ_MOVE_DUNGEON::UserChoice> members;
  // The fields are bound by position, not by name. A field added to UserChoice stops this from
  // compiling, but swapping two of its flags would compile and send them mixed up.
  for (const auto& [familyName, characterName, isMemberHost, isAdditionalReward, reEnter] : choices)
    members.Add({familyName, characterName, isMemberHost, isAdditionalReward, reEnter});
  // The third value is false whatever the caller passes. Without choices the list goes out empty,
  // which is how a player goes alone.
  SendRequest<PKS_CZ_MOVE_DUNGEON>(client, dungeonId, isHost, false, members);
}
void ReqZoneEnterDungeon(Client& client, const Str& channelCode, bool sameDaemon) {
  client.Mode(ServerMode::ZONE_ENTERING);
  SendRequest<PKS_CZ_ENTER_DUNGEON>(client, channelCode, client.AccessToken(), sameDaemon);
}

// Dialogues, movies, videos, the offer to resurrect.

void ReqZoneDialogChoice(Client& client, const Str& id, int32_t handle) {
  SendRequest<PKS_CZ_DIALOG_CHOICE>(client, id, handle);
  // The dialogue is closed on the client right after the choice is sent, without waiting for the
  // zone. ReqZoneDialogCancel and ReqDialogEnd only send and leave the task alone.
  client.TaskManager->ExitDialog(handle, "ExitByChoice");
}
void ReqZoneDialogCancel(Client& client, int32_t handle) { SendRequest<PKS_CZ_DIALOG_CANCEL>(client, handle); }
void ReqDialogEnd(Client& client, int32_t handle) { SendRequest<PKS_CZ_DIALOG_END>(client, handle); }
void ReqMovieEnd(Client& client, int32_t handle) { SendRequest<PKS_CZ_MOVIE_END>(client, handle); }
void ReqVideoEnd(Client& client, int32_t handle) { SendRequest<PKS_CZ_VIDEO_END>(client, handle); }
bool ReqZoneResurrectChoice(Client& client, const Str& id, bool isTown) {
  int32_t handle = 0;
  // Asked here and not through SendThrottled because the task is processed before the packet is
  // sent. A refused repeat must return before it touches the task.
  if (!client.QueryAbleToSendPacket<PKS_CZ_RESURRECT_CHOICE>(kThrottle)) return false;
  // Only a resurrection in town looks for the task. Otherwise, or if there is no such task, the
  // handle stays 0 and the request still goes out with the id alone to tell the choice.
  if (const Ref<ITaskData> task = isTown ? client.TaskManager->GetTask(TaskType::Resurrect) : nullptr) {
    if (task->state == TaskState::Process) Logger::Log::Error("ReqZoneResurrectChoice", "dup req, resurrect task already process");
    task->Process();
    handle = task->handle;
  }
  SendRequest<PKS_CZ_RESURRECT_CHOICE>(client, id, handle);
  return true;
}

// Items and cards.

void ReqZoneItemEquip(Client& client, int32_t itemHandle, int32_t equipSlotId) {
  SendRequest<PKS_CZ_ITEM_EQUIP>(client, itemHandle, equipSlotId);
}
void ReqZoneItemUnEquip(Client& client, int32_t slotId) { SendRequest<PKS_CZ_ITEM_UNEQUIP>(client, slotId); }
void ReqZoneItemDrop(Client& client, int32_t itemHandle) { SendRequest<PKS_CZ_ITEM_DROP>(client, itemHandle); }
bool ReqZoneItemUse(Client& client, int32_t itemHandle) { return SendThrottled<PKS_CZ_ITEM_USE>(client, itemHandle); }
// A packet type of its own, so it isn't held back by a ReqZoneItemUse sent just before.
bool ReqZoneItemUseAll(Client& client, int32_t itemHandle) { return SendThrottled<PKS_CZ_ITEM_USE_ALL>(client, itemHandle); }
void ReqZoneItemBoxUseAll(Client& client, int32_t itemHandle) { SendRequest<PKS_CZ_ITEMBOX_USE_ALL>(client, itemHandle); }
void ReqZoneItemBoxUse(Client& client, int32_t itemHandle, const Seq<int32_t>& choices) {
  SendRequest<PKS_CZ_ITEMBOX_USE>(client, itemHandle, choices);
}
void ReqZoneItemBindUnlockUse(Client& client, int32_t unlockItemHandle, int32_t targetItemHandle) {
  SendRequest<PKS_CZ_ITEM_BIND_UNLOCK_USE>(client, unlockItemHandle, targetItemHandle);
}
void ReqZoneItemRecycle(Client& client, const Dict<int32_t, int32_t>& handleCounts) {
  // With nothing to recycle no packet is sent, and the caller isn't told. ReqZoneItemsSell has no
  // such test and sends an empty map too.
  if (!handleCounts.empty()) SendRequest<PKS_CZ_ITEM_RECYCLE>(client, handleCounts);
}
void ReqZoneExtendInventorySlots(Client& client, int32_t maxSlotId, int32_t increase) {
  SendRequest<PKS_CZ_EXTEND_INVEN_SLOTS>(client, maxSlotId, increase);
}
void ReqZoneItemFusion(Client& client, int32_t mainItemHandle, int32_t targetItemHandle) {
  SendRequest<PKS_CZ_ITEM_FUSION>(client, mainItemHandle, targetItemHandle);
}
void ReqZoneItemSell(Client& client, int32_t itemHandle, int32_t count) { SendRequest<PKS_CZ_ITEM_SELL>(client, itemHandle, count); }
void ReqZoneItemsSell(Client& client, const Dict<int32_t, int32_t>& handleCounts) { SendRequest<PKS_CZ_ITEMS_SELL>(client, handleCounts); }
void ReqZoneItemTranscendence(Client& client, int32_t mainItemHandle, int32_t targetItemHandle, const Dict<int32_t, int32_t>& materials) {
  SendRequest<PKS_CZ_ITEM_TRANSCENDENCE>(client, mainItemHandle, targetItemHandle, materials);
}
void ReqZoneItemReinforce(Client& client, int32_t mainItemHandle, const Dict<int32_t, int32_t>& materials) {
  SendRequest<PKS_CZ_ITEM_REINFORCE>(client, mainItemHandle, materials);
}
bool ReqZoneItemEnchant(Client& client, int32_t itemHandle, const Seq<int32_t>& fixedOptionSlots,
                        const Dict<int32_t, int32_t>& enchantMaterials, const Dict<int32_t, int32_t>& fixedOptionMaterials) {
  // Both material maps have the same type, so swapping them would compile: those for the
  // enchantment come first, those for the fixed options second.
  return SendThrottled<PKS_CZ_ITEM_ENCHANT>(client, itemHandle, fixedOptionSlots, enchantMaterials, fixedOptionMaterials);
}
void ReqZoneItemLevelUp(Client& client, int32_t itemHandle, const Dict<int32_t, int32_t>& materials) {
  SendRequest<PKS_CZ_ITEM_LEVEL_UP>(client, itemHandle, materials);
}
void ReqZoneItemCraft(Client& client, int32_t craftId, int32_t count) { SendRequest<PKS_CZ_ITEM_CRAFT>(client, craftId, count); }
void ReqZoneCardItemFusion(Client& client, int32_t mainCardHandle, const Seq<int32_t>& materialHandles) {
  SendRequest<PKS_CZ_CARD_ITEM_FUSION>(client, mainCardHandle, materialHandles);
}
void ReqZoneCardEquip(Client& client, int32_t mainHandle, int32_t cardHandle) {
  SendRequest<PKS_CZ_CARD_ITEM_EQUIP>(client, mainHandle, cardHandle);
}
// The card is named by its 64-bit guid here, while ReqZoneCardEquip names it by its handle. A
// handle passed by mistake would be widened without an error.
void ReqZoneCardUnequip(Client& client, int32_t mainHandle, uint64_t cardGuid) {
  SendRequest<PKS_CZ_CARD_ITEM_UNEQUIP>(client, mainHandle, cardGuid);
}

// Shops.

void ReqZoneShopBuying(Client& client, const Str& category, int32_t shopId, int32_t count, const Str& stampToken) {
  SendRequest<PKS_CZ_SHOP_TRADE>(client, category, shopId, count, stampToken);
}
void ReqZonePickUpBuying(Client& client, int32_t lootBoxId, int32_t pickUpId) {
  SendRequest<PKS_CZ_PICK_UP_TRADE>(client, lootBoxId, pickUpId);
}
void ReqLootBoxOpen(Client& client, int32_t lootBoxId) { SendRequest<PKS_CZ_LOOTBOX_OPEN>(client, lootBoxId); }
void ReqZoneSanctumWarShopBuy(Client& client, int32_t shopClassId) { SendRequest<PKS_CZ_SANCTUM_WAR_SHOP_BUY>(client, shopClassId); }

// The character.

void ReqZoneStanceChange(Client& client, int32_t stanceClassId) { SendRequest<PKS_CZ_STANCE_CHNAGE>(client, stanceClassId); }
void ReqZoneJobAcquire(Client& client, int32_t jobId) { SendRequest<PKS_CZ_JOB_ACQUIRE>(client, jobId); }
void ReqZoneJobChange(Client& client, int32_t handle) { SendRequest<PKS_CZ_JOB_CHANGE>(client, handle); }
void ReqLearnAbility(Client& client, int32_t classId, const Dict<int32_t, int32_t>& materials) {
  SendRequest<PKS_CZ_LEARN_ABILITY>(client, classId, materials);
}
void ReqChangeCustomize(Client& client, const Seq<int32_t>& costumes, const Seq<PKS_CZ_CHANGE_CUSTOMIZE::CustomizeInfo>& parts, bool useTp,
                        int32_t couponItem) {
  // The packet takes useTp first, ahead of the costumes and parts, unlike the parameters above.
  SendRequest<PKS_CZ_CHANGE_CUSTOMIZE>(client, useTp, costumes, parts, couponItem);
}
void ReqZoneSetCharTitle(Client& client, int32_t titleClassId) { SendRequest<PKS_CZ_SET_CHARACTERTITLE>(client, true, titleClassId); }
// Setting and removing a title share one packet; the flag tells them apart, and the 0 only fills
// the place of the title's id.
void ReqZoneUnSetCharTitle(Client& client) { SendRequest<PKS_CZ_SET_CHARACTERTITLE>(client, false, 0); }
void ReqEmotion(Client& client, int32_t classId) { SendRequest<PKS_CZ_EMOTION>(client, classId); }
void ReqEmoticon(Client& client, const Str& iconName) { SendRequest<PKS_CZ_EMOTICON>(client, iconName); }

// Kupoles, companions and fellows.

void ReqOpenVidaruBox(Client& client, int32_t vidaruBoxId) { SendRequest<PKS_CZ_VIDARU_BOX_OPEN>(client, vidaruBoxId); }
void ReqVidaruPresentItem(Client& client, int32_t vidaruId, int32_t presentId, int32_t count) {
  // At least one is given: a count of 0 or -3 goes out as 1, while 5 stays 5. There is no upper
  // limit here.
  SendRequest<PKS_CZ_VIDARU_PRESENT_ITEM>(client, vidaruId, presentId, std::max(count, 1));
}
void ReqZoneVidaruRankUp(Client& client, int32_t vidaruId) { SendRequest<PKS_CZ_VIDARU_RANKUP>(client, vidaruId); }
void ReqVidaruEquip(Client& client, int32_t vidaruId) { SendRequest<PKS_CZ_VIDARU_EQUIP>(client, vidaruId); }
void ReqVidaruUnEquip(Client& client) { SendRequest<PKS_CZ_VIDARU_UNEQUIP>(client); }
void ReqCompanionStatus(Client& client, int32_t handle, ECompanionStatus status) {
  // Ride is taken for the highest status, so one added after it would be refused until this test
  // is changed. The error is logged only if companions can be used; otherwise the call ends
  // quietly, as it would for a valid status.
  if (status > ECompanionStatus::Ride) {
    if (CanUseCompanions(client))
      Logger::Log::Error("Client_Request", "컴패니언 스테이터스 변경이 enum값을 초과 했다. There is no such status.");
    return;
  }
  SendCompanionStatus(client, handle, status);
}
void ReqCompanionSpawn(Client& client, int32_t handle) { SendCompanionStatus(client, handle, ECompanionStatus::Spawn); }
void ReqCompanionDespawn(Client& client, int32_t handle) { SendCompanionStatus(client, handle, ECompanionStatus::None); }
void ReqCompanionRide(Client& client, int32_t handle) { SendCompanionStatus(client, handle, ECompanionStatus::Ride); }
// Getting off sends the same status as ReqCompanionSpawn, so the companion stays out. None is what
// ReqCompanionDespawn sends.
void ReqCompanionRideOff(Client& client, int32_t handle) { SendCompanionStatus(client, handle, ECompanionStatus::Spawn); }
void ReqCompanionFeeding(Client& client, int32_t handle, int32_t familyItemId, int32_t count) {
  SendRequest<PKS_CZ_COMPANION_FEEDING>(client, handle, familyItemId, count);
}
void ReqZoneFellowLootBoxOpen(Client& client, int32_t lootBoxId) { SendRequest<PKS_CZ_FELLOW_LOOTBOX_OPEN>(client, lootBoxId); }
bool ReqFellowSummon(Client& client, int32_t fellowId) { return SendThrottled<PKS_CZ_FELLOW_SUMMON>(client, fellowId); }
// Fellow 0 stands for none. As the packet type is the same, both share one throttle: summoning and
// then unsummoning 0.3 seconds later returns false, and the fellow isn't sent away.
bool ReqFellowUnSummon(Client& client) { return ReqFellowSummon(client, 0); }
void ReqZoneFellowLevelUp(Client& client, int32_t fellowId, int32_t familyItemId, int32_t count) {
  // Raised to at least 1, as for presents in ReqVidaruPresentItem.
  SendRequest<PKS_CZ_FELLOW_LEVEL_UP>(client, fellowId, familyItemId, std::max(count, 1));
}
void ReqZoneFellowRankUp(Client& client, int32_t fellowId) { SendRequest<PKS_CZ_FELLOW_RANK_UP>(client, fellowId); }
bool ReqFellowStaminaRecoveryByItem(Client& client, int32_t fellowId, int32_t familyItemId) {
  return SendThrottled<PKS_CZ_FELLOW_STAMINA_RECOVERY_ITEM>(client, fellowId, familyItemId);
}
bool ReqFellowStaminaRecoveryByTp(Client& client, int32_t fellowId) {
  // Paying by TP uses another packet than paying by item, so the two are throttled apart.
  return SendThrottled<PKS_CZ_FELLOW_STAMINA_RECOVERY_TP>(client, fellowId);
}

// The family's storage and items.

void ReqZoneStorageAction(Client& client, PKS_CZ_FAMILY_STORAGE_UPDATE::EType type, int32_t itemHandle, int32_t stackCount) {
  SendRequest<PKS_CZ_FAMILY_STORAGE_UPDATE>(client, type, itemHandle, stackCount);
}
void ReqZoneStorageExtend(Client& client, int32_t slotCount) {
  // The number of slots travels in the place of the stack count, and no item is meant: a slotCount
  // of 10 goes out as Extend, 0, 10.
  ReqZoneStorageAction(client, PKS_CZ_FAMILY_STORAGE_UPDATE::EType::Extend, 0, slotCount);
}
void ReqZoneFamilyItemContents(Client& client, EFamilyItemContents kind, int32_t familyItemId, int32_t count) {
  // Selling, recycling and using share this packet and differ only in the number of the kind.
  // Renumbering EFamilyItemContents would therefore change what is asked of the zone.
  SendRequest<PKS_CZ_FAMILY_ITEM_CONTENTS>(client, static_cast<int32_t>(kind), familyItemId, count);
}
void ReqZoneFamilyItemSell(Client& client, int32_t familyItemId, int32_t count) {
  ReqZoneFamilyItemContents(client, EFamilyItemContents::Sell, familyItemId, count);
}
void ReqZoneFamilyItemRecycle(Client& client, int32_t familyItemId, int32_t count) {
  ReqZoneFamilyItemContents(client, EFamilyItemContents::Recycle, familyItemId, count);
}
void ReqZoneFamilyItemUse(Client& client, int32_t familyItemId, int32_t count) {
  ReqZoneFamilyItemContents(client, EFamilyItemContents::Use, familyItemId, count);
}
void ReqZoneDisplaySlotSet(Client& client, int32_t slotIndex, int32_t storageItemHandle) {
  SendRequest<PKS_CZ_FAMILY_DISPLAY_SLOT_SET>(client, slotIndex, storageItemHandle);
}

// Guild.

void ReqZoneCreateGuild(Client& client, const Str& guildName, const Str& notice, int32_t emblemId, bool isPublic, bool isAccept,
                        int32_t tagId1, int32_t tagId2) {
  SendRequest<PKS_CZ_CREATE_GUILD>(client, guildName, notice, emblemId, isPublic, isAccept, tagId1, tagId2);
}
void ReqZoneDonationPlayerMoneyGuild(Client& client, int32_t donationAmount) {
  SendRequest<PKS_CZ_DONATION_MONEY_GUILD>(client, donationAmount);
}
void ReqZoneGuildMemberShopBuy(Client& client, int32_t goodsClassId) { SendRequest<PKS_CZ_GUILD_MEMBER_SHOP_BUY>(client, goodsClassId); }
void ReqZoneGuildReload(Client& client, PKS_CZ_GUILD_RELOAD::EReloadType reloadType) {
  SendRequest<PKS_CZ_GUILD_RELOAD>(client, reloadType);
}

// Mail.

void ReqZoneRecvMails(Client& client, const Seq<uint64_t>& mailGuids) { SendRequest<PKS_CZ_RECEIVE_CHAR_MAILS>(client, mailGuids); }
void ReqZoneRecvFamilyMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids, bool anyCharacterScope) {
  // The packet takes the mails before the player's guid, the reverse of the parameters.
  SendRequest<PKS_CZ_RECEIVE_FAMILY_MAILS>(client, mailGuids, playerGuid, anyCharacterScope);
}

// Progress, events, tutorials, the fog over maps.

void ReqAchievementReward(Client& client, const Seq<int32_t>& achievements, bool all) {
  SendRequest<PKS_CZ_ACHIEVEMENT_REWARD>(client, achievements, all);
}
void ReqZoneFieldAchievementReward(Client& client, int32_t fieldAchievementId) {
  SendRequest<PKS_CZ_FIELDACHIEVEMENT_REWARD>(client, fieldAchievementId);
}
void ReqZoneFieldAchievementRewardAll(Client& client) { SendRequest<PKS_CZ_FIELDACHIEVEMENT_REWARD_ALL>(client); }
void ReqZoneCheckEvent(Client& client, int32_t eventId) { SendRequest<PKS_CZ_CHECK_EVENT>(client, eventId); }
void ReqZoneGetRestPointReward(Client& client) { SendRequest<PKS_CZ_GET_REST_POINT_REWARD>(client); }
void ReqZoneTutorialClear(Client& client, std::string_view name) {
  const auto row = IES::IESTableManager::TryGetClass("SyncFamilyProperties", name);
  // The name must be found in the table and belong to a tutorial, as the table holds other
  // categories as well. Anything else is dropped without a log line. What goes out is the row's
  // class id, not the name.
  if (row && row->Category() == "Tutorial") SendRequest<PKS_CZ_TUTORIALCLEAR>(client, row->ClassId());
}
void ReqMapFogUpdateSector(Client& client, int32_t mapFogGroupId, Util::Vec2 position) {
  SendRequest<PKS_CZ_MAPFOG_TRIGGER>(client, mapFogGroupId, position.X, position.Y);
}
// Asks by zone, while ReqMapFogUpdateSector goes by fog group. Both are plain integers, so the
// compiler won't notice if they are mixed up.
void ReqMapfogLoad(Client& client, int32_t zoneId) { SendRequest<PKS_CZ_MAPFOG>(client, zoneId); }

}  // namespace ClientLib
