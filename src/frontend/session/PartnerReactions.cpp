// What the zone tells of the family's partners, and what else the family gains.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Log.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Partner.h"

using namespace Packet::Message;
using IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;

// Kupoles.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FAMILY_VIDARUS& packet) {
  using E_EVT = VidaruChangedEventArgs::E_EVT;
  // With no kupoles in the packet, an equipVidaruId of 0 means that one was taken off. An empty
  // list with another id raises no event.
  if (packet.kupoles.empty()) {
    if (packet.equipVidaruId == 0) VidaruChangedEventHandler({E_EVT::UNEQUIP});
    return;
  }
  // One id may stand in the list more than once. ADDED carries the exp of its first entry, UPDATED
  // the total of its entries: 10 and then 30 for the same id give 10 in first and 40 in sum.
  Dict<int32_t, int32_t> first{empty}, sum{empty};
  for (const auto& [id, exp, rank] : packet.kupoles) {
    if (!first.contains(id)) first.Set(id, exp);
    // Null for an id not met before, whose total then starts from its own exp.
    const int32_t* before = sum.Find(id);
    sum.Set(id, before ? *before + exp : exp);
  }
  VidaruChangedEventHandler({E_EVT::ADDED, first});
  VidaruChangedEventHandler({E_EVT::UPDATED, sum});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_VIDARU_EQUIP_RESULT& packet) {
  using E_EVT = VidaruChangedEventArgs::E_EVT;
  engine::Log::Message(Format("VIDARU_EQUIP_RESULT {0}", packet.result));
  // Results other than Success go out as UPDATED, so listeners hear of a refusal too, though no
  // popup tells the player.
  VidaruChangedEventHandler({packet.result == PKS_ZC_VIDARU_EQUIP_RESULT::Result::Success ? E_EVT::EQUIP : E_EVT::UPDATED});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_VIDARU_PRESENT_ITEM_RESULT& packet) {
  using enum PKS_ZC_VIDARU_PRESENT_ITEM_RESULT::Result;
  // Kupoles, companions and fellows share this event. The number in it differs by sender: here a
  // stack count, for feeding and fellow levels the exp.
  if (packet.result == Success) return OnSuccessPartnerUpgrade({packet.resultVidaruStackCount});
  Confirm(
      TextOf(packet.result,
             {{Failed_Grade, 1418}, {Failed_Category, 1419}, {Failed_MaxLevel, 399}, {Failed_Invaild_Level_Data, 1417}, {Failed, 1417}}));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_VIDARU_RANKUP& packet) {
  // Whatever the error, the player reads text 1408. A rank-up has no number to hand on, so the
  // shared event goes out with empty arguments.
  if (packet.Error != PKS_ZC_VIDARU_RANKUP::EErrorCode::Ok) return Confirm(Text(1408));
  OnSuccessPartnerUpgrade({});
}

// Companions.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FAMILY_COMPANION_ADD_LIST& packet) {
  // The whole list makes one event that carries class ids, not the objects. Unlike the kupoles'
  // list, an empty one still raises its event.
  CompanionChangedEventArgs change{CompanionChangedEventArgs::E_EVT::ADDED};
  for (const PKS_ZC_IESOBJECT& companion : packet.Objects) change.itemList.Add(companion.classid);
  CompanionChangedEventHandler(change);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_COMPANION_FEEDING_RESULT& packet) {
  using enum PKS_ZC_COMPANION_FEEDING_RESULT::Result;
  if (packet.result == Success) return OnSuccessPartnerUpgrade({packet.CompanionResultExp});
  Confirm(TextOf(packet.result, {{Failed_MaxFeedCount, 1307}, {Failed, 1306}}));
}

// Fellows.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FELLOW_SUMMON& packet) {
  using E_EVT = FellowEquipUnEquipEventArgs::E_EVT;
  // The order decides: isSummon wins over ErrorCode, and too little stamina ends in a popup
  // without an event. What is left counts as an unequip and names the fellow.
  if (packet.isSummon) return FellowEquipEventHandler({E_EVT::EQUIP});
  if (packet.ErrorCode == PKS_ZC_FELLOW_SUMMON::EErrorCode::NotEnoughStamina) return Confirm(Text(1552));
  FellowEquipEventHandler({E_EVT::UNEQUIP, packet.fellowId});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FELLOW_LEVEL_UP& packet) {
  using enum PKS_ZC_FELLOW_LEVEL_UP::EResult;
  if (packet.Result == SUCCESS) return OnSuccessPartnerUpgrade({packet.CurrentExp});
  Confirm(TextOf(packet.Result, {{ALREADY_MAX_LEVEL, 1708}, {NOT_ENOUGH_COST, 780}}, 1121));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FELLOW_RANK_UP& packet) {
  using enum PKS_ZC_FELLOW_RANK_UP::Result;
  if (packet.result == SUCCESS) return OnSuccessPartnerUpgrade({});
  // Stands apart from the table below because text 1557 takes a second text, 1537, as its
  // argument, while the table pairs a code with a plain text id.
  if (packet.result == NOT_FOUND_FELLOW) return Toast(Text(1557, Text(1537)));
  Toast(TextOf(packet.result, {{UNKNOWN, 1554}, {NOT_ENOUGH_COST, 1556}, {ALREADY_MAX, 1555}}));
}

// The family's level, its display, its titles, the room in the bag.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FAMILY_LEVEL_UP& packet) { FamilyLevelUpEventHandler(packet); }

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FAMILY_DISPLAY_SLOT_SET& packet) {
  // A refused change raises no event and shows no message.
  if (packet.Result == PKS_ZC_FAMILY_DISPLAY_SLOT_SET::ResultCode::Success)
    DisPlayChangedEventHandler({packet.SlotIndex, packet.StorageItemHandle});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CHARACTERTITLE& packet) { CharacterTitleEventHandler({packet.Titles}); }

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_EXTEND_INVEN_SLOTS& packet) {
  using enum PKS_ZC_EXTEND_INVEN_SLOTS::RESULT;
  if (packet.result != SUCCESS)
    return Confirm(
        TextOf(packet.result, {{FAIL_INVALID_REQUEST, 1302}, {FAIL_INVALID_ID, 1300}, {FAIL_LAST_ID, 1303}, {FAIL_NOT_ENOUGH_TP, 26}}));
  // The row of the step that the bag has now reached. If it is missing, its slots count as 0 and
  // the popup still appears.
  const auto row = GetClass("MaxInventorySlot", packet.maxInventorySlotId);
  const auto token = client_.FamilyData->BuffInventory->GetToken();
  // Slots without the token's bonus. With no Player this is 0, even if the row was found.
  const int32_t own =
      client_.Player ? (row ? row->GetIntOrDefault("MaxSlotCount") : 0) + client_.Player->GetIntOrDefault("RewardInventorySlot") : 0;
  const int32_t bonus = token ? token->GetIntOrDefault("AddInventorySlot") : 0;
  // The total comes first, the part without the token in brackets. A MaxSlotCount of 100, a
  // RewardInventorySlot of 10 and a token that adds 20 show 130 (110); without a token both
  // numbers are 110.
  Confirm(Format("{0} [ [09ff32]{1}[-] [ffffff]({2})[-] ]", Text(152), own + bonus, own));
}
