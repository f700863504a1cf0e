// Requests that nobody answers yet, by the file that their handlers go to.
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;

// DialogRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DIALOG_CHOICE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DIALOG_CANCEL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DIALOG_END&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MOVIE_END&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDEO_END&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDOBJECT_TRIGGER&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_QUEST_CANCEL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CRAFT_QUEST_CANCEL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_START_SUB_QUEST&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CREATE_CRAFT_QUEST&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_QUEST_EVENT_CHECK&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MAPFOG&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MAPFOG_TRIGGER&) {}

// ItemRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_USE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_USE_ALL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEMBOX_USE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEMBOX_USE_ALL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_BIND_UNLOCK_USE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_RECYCLE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CARD_ITEM_FUSION&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CARD_ITEM_EQUIP&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CARD_ITEM_UNEQUIP&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_FUSION&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_SELL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEMS_SELL&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_REINFORCE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_TRANSCENDENCE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_ENCHANT&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_LEVEL_UP&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_CRAFT&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_EQUIP&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_UNEQUIP&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CHANGE_CUSTOMIZE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_EXTEND_INVEN_SLOTS&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_LOOTBOX_OPEN&) {}

// ShopRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_SHOP_TRADE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_PICK_UP_TRADE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CHECK_EVENT&) {}

// MailRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_CHAR_MAILS&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_FAMILY_MAILS&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_MARKET_MAIL&) {}

// GuildRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CREATE_GUILD&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DONATION_MONEY_GUILD&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GUILD_MEMBER_SHOP_BUY&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GUILD_RELOAD&) {}

// StorageRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FAMILY_ITEM_CONTENTS&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FAMILY_STORAGE_UPDATE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FAMILY_DISPLAY_SLOT_SET&) {}

// MarketRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_MY_LOAD&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_CALCULATE_LOAD&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_CALCULATE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_REGISTER&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_ACTION&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_EXPIRE&) {}

}  // namespace ZoneServerLib::ClientPacketDispatchers
