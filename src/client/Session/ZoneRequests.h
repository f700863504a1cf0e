// Requests to the zone. Functions that return bool refuse a request within half a second of the last one of its kind.
#pragma once

#include <optional>

#include "base/Dict.h"
#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"

namespace ClientLib {

using Packet::Message::PKS_CZ_CHANGE_CUSTOMIZE;
using Packet::Message::PKS_CZ_FAMILY_STORAGE_UPDATE;
using Packet::Message::PKS_CZ_GUILD_RELOAD;
using Packet::Message::PKS_CZ_LEAVE_CHANNEL;
using Packet::Message::PKS_CZ_LEAVE_WORLD;
using WebGameService::Contracts::EFamilyItemContents;
using WebGameService::Contracts::Models::ECompanionStatus;

// The session.
void ReqZonePing(Client& client);
// The two look values are separate optionals, so a missing direction can be told from a direction
// of 0. Pass std::nullopt when there is none.
void ReqZoneEnterServer(Client& client, int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, bool fromBarrack);
// The front end shows the zone: from now on the zone takes moves.
void ReqZoneLoadFinish(Client& client, int32_t zoneClassId);
// The reasons are the packet's own enum, so a new reason has to be added to the wire message and
// not here.
void ReqZoneLeaveWorld(Client& client, PKS_CZ_LEAVE_WORLD::REASON reason);
// A request apart from ReqZoneLeaveWorld, with a message of its own. The channel is named by a
// text code here, while ReqZoneEnterServer takes a number.
void ReqZoneLeaveChannel(Client& client, PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode);

// Dungeons.
void ReqZoneNotifyMoveDungeon(Client& client, int32_t dungeonId, bool isHost, const Seq<WebGameService::Contracts::UserChoice>& choices);
// Takes the dungeon's channel as a text code, like ReqZoneLeaveChannel, and not the dungeonId that
// ReqZoneNotifyMoveDungeon works with.
void ReqZoneEnterDungeon(Client& client, const Str& channelCode, bool sameDaemon);

// Dialogues, movies, videos, the offer to resurrect.
void ReqZoneDialogChoice(Client& client, const Str& id, int32_t handle);
// A cancel carries no choice, so the handle alone says which dialogue is meant.
void ReqZoneDialogCancel(Client& client, int32_t handle);
// The ends of dialogues, movies and videos are three requests with the same parameters, so the
// compiler won't notice if one is called for another.
void ReqDialogEnd(Client& client, int32_t handle);
void ReqMovieEnd(Client& client, int32_t handle);
void ReqVideoEnd(Client& client, int32_t handle);
// After a death: "1" here, for a crystal, "2" where the map begins, "3" here, after a while. In a field or town the offer is under way
// until the zone has answered.
bool ReqZoneResurrectChoice(Client& client, const Str& id, bool isTown);

// Items and cards. Maps name materials, or the items themselves, by handle, with how many of each.
void ReqZoneItemEquip(Client& client, int32_t itemHandle, int32_t equipSlotId);
// Takes the slot, not the item's handle that ReqZoneItemEquip takes first. Both are int32_t, so a
// handle passed here by mistake still compiles.
void ReqZoneItemUnEquip(Client& client, int32_t slotId);
void ReqZoneItemDrop(Client& client, int32_t itemHandle);
// Under the half-second rule: after a request at 0.0 s, one at 0.3 s is refused, and one at 0.6 s
// is no longer refused for that reason. Code that uses several items in a row has to look at the
// result.
bool ReqZoneItemUse(Client& client, int32_t itemHandle);
// These two use up the whole stack.
bool ReqZoneItemUseAll(Client& client, int32_t itemHandle);
// Returns nothing, unlike ReqZoneItemUseAll, so the caller can't tell from the call whether a
// request was refused.
void ReqZoneItemBoxUseAll(Client& client, int32_t itemHandle);
void ReqZoneItemBoxUse(Client& client, int32_t itemHandle, const Seq<int32_t>& choices);
// The item that unlocks comes first, the item to be unlocked second. Swapped handles still
// compile.
void ReqZoneItemBindUnlockUse(Client& client, int32_t unlockItemHandle, int32_t targetItemHandle);
// A handle is a key and so occurs once, with its total: 3 of handle 12 and 5 of handle 40 are {12:
// 3, 40: 5}. A caller that collects picks one at a time has to add up the counts.
void ReqZoneItemRecycle(Client& client, const Dict<int32_t, int32_t>& handleCounts);
void ReqZoneExtendInventorySlots(Client& client, int32_t maxSlotId, int32_t increase);
void ReqZoneItemFusion(Client& client, int32_t mainItemHandle, int32_t targetItemHandle);
void ReqZoneItemSell(Client& client, int32_t itemHandle, int32_t count);
// Takes many stacks in one call, where ReqZoneItemSell takes a single handle and its count.
void ReqZoneItemsSell(Client& client, const Dict<int32_t, int32_t>& handleCounts);
// The materials are a map of their own, apart from the main item and the target item, which are
// passed as single handles.
void ReqZoneItemTranscendence(Client& client, int32_t mainItemHandle, int32_t targetItemHandle, const Dict<int32_t, int32_t>& materials);
void ReqZoneItemReinforce(Client& client, int32_t mainItemHandle, const Dict<int32_t, int32_t>& materials);
// The materials for the enchantment and those for keeping options fixed are two maps of the same
// type, so their order matters and a swap still compiles. The result has to be checked, because
// the half-second rule holds here too.
bool ReqZoneItemEnchant(Client& client, int32_t itemHandle, const Seq<int32_t>& fixedOptionSlots,
                        const Dict<int32_t, int32_t>& enchantMaterials, const Dict<int32_t, int32_t>& fixedOptionMaterials);
void ReqZoneItemLevelUp(Client& client, int32_t itemHandle, const Dict<int32_t, int32_t>& materials);
// Names a craft by its id, not an item by its handle; the materials aren't passed.
void ReqZoneItemCraft(Client& client, int32_t craftId, int32_t count);
// Materials are plain handles without counts, unlike the maps that the item requests take.
void ReqZoneCardItemFusion(Client& client, int32_t mainCardHandle, const Seq<int32_t>& materialHandles);
void ReqZoneCardEquip(Client& client, int32_t mainHandle, int32_t cardHandle);
// The card goes by its 64-bit guid here, but by its handle in ReqZoneCardEquip. A handle would be
// widened silently and compile.
void ReqZoneCardUnequip(Client& client, int32_t mainHandle, uint64_t cardGuid);

// Shops.
void ReqZoneShopBuying(Client& client, const Str& category, int32_t shopId, int32_t count, const Str& stampToken);
void ReqZonePickUpBuying(Client& client, int32_t lootBoxId, int32_t pickUpId);
void ReqLootBoxOpen(Client& client, int32_t lootBoxId);
void ReqZoneSanctumWarShopBuy(Client& client, int32_t shopClassId);

// The character.
void ReqZoneStanceChange(Client& client, int32_t stanceClassId);
void ReqZoneJobAcquire(Client& client, int32_t jobId);
// Takes a handle, where ReqZoneJobAcquire takes a job id; the two numbers can't stand in for each
// other.
void ReqZoneJobChange(Client& client, int32_t handle);
void ReqLearnAbility(Client& client, int32_t classId, const Dict<int32_t, int32_t>& materials);
void ReqChangeCustomize(Client& client, const Seq<int32_t>& costumes, const Seq<PKS_CZ_CHANGE_CUSTOMIZE::CustomizeInfo>& parts, bool useTp,
                        int32_t couponItem);
void ReqZoneSetCharTitle(Client& client, int32_t titleClassId);
// Taking the title off is a request of its own, so there is no need to pass a special id to
// ReqZoneSetCharTitle.
void ReqZoneUnSetCharTitle(Client& client);
void ReqEmotion(Client& client, int32_t classId);
void ReqEmoticon(Client& client, const Str& iconName);

// Kupoles, companions and fellows.
void ReqOpenVidaruBox(Client& client, int32_t vidaruBoxId);
void ReqVidaruPresentItem(Client& client, int32_t vidaruId, int32_t presentId, int32_t count);
void ReqZoneVidaruRankUp(Client& client, int32_t vidaruId);
void ReqVidaruEquip(Client& client, int32_t vidaruId);
void ReqVidaruUnEquip(Client& client);
void ReqCompanionStatus(Client& client, int32_t handle, ECompanionStatus status);
void ReqCompanionSpawn(Client& client, int32_t handle);
void ReqCompanionDespawn(Client& client, int32_t handle);
void ReqCompanionRide(Client& client, int32_t handle);
void ReqCompanionRideOff(Client& client, int32_t handle);
// The companion goes by handle, the food by its family item id.
void ReqCompanionFeeding(Client& client, int32_t handle, int32_t familyItemId, int32_t count);
void ReqZoneFellowLootBoxOpen(Client& client, int32_t lootBoxId);
bool ReqFellowSummon(Client& client, int32_t fellowId);
bool ReqFellowUnSummon(Client& client);
void ReqZoneFellowLevelUp(Client& client, int32_t fellowId, int32_t familyItemId, int32_t count);
void ReqZoneFellowRankUp(Client& client, int32_t fellowId);
// This and the next function are both limited by the half-second rule; they differ in what pays
// for the recovery, an item or TP.
bool ReqFellowStaminaRecoveryByItem(Client& client, int32_t fellowId, int32_t familyItemId);
bool ReqFellowStaminaRecoveryByTp(Client& client, int32_t fellowId);

// The family's storage and items.
void ReqZoneStorageAction(Client& client, PKS_CZ_FAMILY_STORAGE_UPDATE::EType type, int32_t itemHandle, int32_t stackCount);
void ReqZoneStorageExtend(Client& client, int32_t slotCount);
// The kind comes from the contracts of the web game service, not from a wire message as the type
// in ReqZoneStorageAction does.
void ReqZoneFamilyItemContents(Client& client, EFamilyItemContents kind, int32_t familyItemId, int32_t count);
// Family items go by familyItemId, not by the handle that ReqZoneItemSell takes.
void ReqZoneFamilyItemSell(Client& client, int32_t familyItemId, int32_t count);
void ReqZoneFamilyItemRecycle(Client& client, int32_t familyItemId, int32_t count);
void ReqZoneFamilyItemUse(Client& client, int32_t familyItemId, int32_t count);
// 0 empties the slot.
void ReqZoneDisplaySlotSet(Client& client, int32_t slotIndex, int32_t storageItemHandle);

// Guild.
void ReqZoneCreateGuild(Client& client, const Str& guildName, const Str& notice, int32_t emblemId, bool isPublic, bool isAccept,
                        int32_t tagId1, int32_t tagId2);
// The amount is an int32_t, so one donation can't exceed 2,147,483,647.
void ReqZoneDonationPlayerMoneyGuild(Client& client, int32_t donationAmount);
void ReqZoneGuildMemberShopBuy(Client& client, int32_t goodsClassId);
// After changes that were made through the web game service.
void ReqZoneGuildReload(Client& client, PKS_CZ_GUILD_RELOAD::EReloadType reloadType);

// Mail.
void ReqZoneRecvMails(Client& client, const Seq<uint64_t>& mailGuids);
// For that character, if the mails carry something for one.
void ReqZoneRecvFamilyMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids, bool anyCharacterScope);

// Progress, events, tutorials, the fog over maps.
void ReqAchievementReward(Client& client, const Seq<int32_t>& achievements, bool all);
void ReqZoneFieldAchievementReward(Client& client, int32_t fieldAchievementId);
// Field achievements have a separate request for all of them, where ReqAchievementReward has a
// flag.
void ReqZoneFieldAchievementRewardAll(Client& client);
void ReqZoneCheckEvent(Client& client, int32_t eventId);
void ReqZoneGetRestPointReward(Client& client);
void ReqZoneTutorialClear(Client& client, std::string_view name);
void ReqMapFogUpdateSector(Client& client, int32_t mapFogGroupId, Util::Vec2 position);
// Takes a zone id, while ReqMapFogUpdateSector takes the id of a fog group.
void ReqMapfogLoad(Client& client, int32_t zoneId);

}  // namespace ClientLib
