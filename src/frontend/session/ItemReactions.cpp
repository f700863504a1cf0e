#include "foundation/Logger/Log.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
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
  if (packet.result == PKS_ZC_ITEM_UNEQUIP::RESULT::SUCCESS)
    InventoryChangedEventHandler({InventoryChangedEventArgs::E_EVT::UNEQUIP, packet.itemHandle, packet.unequipSlotId});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_GAME_MONEY&) { GameMoneyChangedHandler(); }
