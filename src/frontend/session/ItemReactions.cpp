// Items: worn, used, sold.
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"

using namespace Packet::Message;

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_EQUIP& packet) {
  using enum PKS_ZC_ITEM_EQUIP::RESULT;
  if (packet.result == SUCCESS)
    return InventoryChangedEventHandler({InventoryChangedEventArgs::E_EVT::EQUIP, packet.itemHandle, packet.equipSlotId});
  Confirm(TextOf(packet.result,
                 {{ITEM_ALREADY_EQUIPPED, 0}, {ITEM_IS_STACK, 166}, {INVALID_SLOT, 165}, {INVALID_GENDER, 102}, {EQUIPPED_TH_WEAPON, 129}},
                 168));
  // The others are no mistake of the player.
  if (packet.result != ITEM_IS_STACK && packet.result != INVALID_SLOT && packet.result != INVALID_GENDER &&
      packet.result != EQUIPPED_TH_WEAPON)
    Logger::Log::Error("ItemInventory", "OnPacketReceive PKS_ZC_ITEM_EQUIP Error {0}", packet.result);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_UNEQUIP& packet) {
  if (packet.result != PKS_ZC_ITEM_UNEQUIP::RESULT::SUCCESS) return;
  // An archer's arrows go with his bow.
  const auto& player = client_.Player;
  const auto agent = player ? FieldObjectGenerator::GetAgent(player->Handle) : nullptr;
  if (agent && player->JobClass && player->JobClass->GetStringOrDefault("StanceCategory") == "Archer_Bow") {
    if (agent->actor) agent->actor->ChangePart(2, nullptr);
    player->EquipmentRefresh = true;
  }
  InventoryChangedEventHandler({InventoryChangedEventArgs::E_EVT::UNEQUIP, packet.itemHandle, packet.unequipSlotId});
}

// Use. Screens wait for it: itemState().IsSucceedUsedItem.

namespace {

// By name, because the numbers differ. An unknown name leaves ItemUseResponse as it is.
void TellOfUse(const Str& name) {
  using enum ITEM_USE_RESULT;
  ITEM_USE_RESULT& result = itemState().ItemUseResponse;
  if (!TryParseEnum(name, result)) Logger::Log::Warn("Item", "Undefined result of its use: {0}", name);
  itemState().IsSucceedUsedItem = true;
  if (result == SUCCESS) return;
  Toast(TextOf(result,
               {{FAILED_INVALID_USEALL, 2029},
                {FAILED_COOLDOWN_ITEM, 430},
                {ABOVE_USAGE_LEVEL, 431},
                {FAILED_TIME_EXPIRED, 1472},
                {FAILED_IN_BATTLE_FIELD, 1136},
                {FAILED_USABLE, 1473}},
               427));
}

// A single partner is shown with his picture.
void AddPartners(Rewards& rewards, RewardType type, const Seq<int32_t>& partners) {
  for (const int32_t partner : partners) {
    const auto row = IES::IESTableManager::GetClass(EnumName(type), partner);
    if (!row) continue;
    if (partners.size() == 1 && type != RewardType::Companion) return PartnerRewardPopupInfo(EnumName(type), partner);
    rewards.push_back({type, 1, row});
  }
}

}  // namespace

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_USE_RESULT& packet) { TellOfUse(EnumName(packet.result)); }
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEMBOX_USE_RESULT& packet) {
  if (packet.result == PKS_ZC_ITEMBOX_USE_RESULT::RESULT::SUCCESS) {
    Rewards rewards;
    rewards.Add(RewardType::BonusTP, packet.rewardBonusTP);
    rewards.Add(RewardType::GameMoney, packet.rewardGameMoney);
    if (packet.rewardGameMoney) itemState().NewItemLog.Add("GameMoney", 0, packet.rewardGameMoney);
    rewards.Add(RewardType::ItemForJob, packet.rewardCharItems);
    rewards.Add(RewardType::FamilyItem, packet.rewardFamilyItems);
    AddPartners(rewards, RewardType::Fellow, packet.rewardFellow);
    AddPartners(rewards, RewardType::Vidaru, packet.rewardVidaru);
    AddPartners(rewards, RewardType::Companion, packet.rewardCompanion);
    ShowRewards(rewards, Text(1688));
  }
  TellOfUse(EnumName(packet.result));
}

// Sale.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_SELL_RESULT& packet) {
  using enum PKS_ZC_ITEM_SELL_RESULT::RESULT;
  const Str text = TextOf(
      packet.result,
      {{SUCCESS, 123}, {FAILED_NULL_ITEM_HANDLE, 121}, {FAILED_NULL_ITEM, 121}, {FAILED_OVER_STACK_COUNT, 121}, {DUPLICATED_REQUEST, 93}});
  Toast(text.empty() ? Text(121) : text);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEMS_SELL_RESULT& packet) {
  using enum PKS_ZC_ITEMS_SELL_RESULT::RESULT;
  Confirm(TextOf(packet.Error, {{SUCCESS, 0}, {FAILED_SELL_ITEM, 121}, {DUPLICATED_REQUEST, 93}}));
  if (packet.Error != SUCCESS) return;
  for (const auto& [handle, result] : packet.Results)
    if (result != SUCCESS) Logger::Log::Error("Item", "OnPacketReceive(PKS_ZC_ITEMS_SELL_RESULT packet) Error. {0} - {1}", result, handle);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_RECYCLE& packet) {
  using enum PKS_ZC_ITEM_RECYCLE::EErrorCode;
  if (packet.ErrorCode == Ok) return Toast(Text(1718));
  Confirm(TextOf(
      packet.ErrorCode,
      {{Fail, 1121}, {DuplicateRequest, 1324}, {NotEnoughCount, 1479}, {EquipItem, 1335}, {InvalidItem, 1947}, {NotFoundItem, 122}}));
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE& packet) {
  using enum PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE::EStatusCode;
  if (packet.StatusCode == ManyRequest) return Confirm(Format("{0}\n{1}", Text(1406), Text(1407)));
  Confirm(TextOf(packet.StatusCode, {{Ok, 0}, {Fail, 1121}, {IsBindLock, 1405}, {NotMatchItem, 1405}, {AlreadyBindUnlock, 1404}}));
}
