// Requests that nobody answers yet, by the file that their handlers go to.
#include "zone/Requests/ClientPacketDispatcher.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;

// ShopRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_SHOP_TRADE&) {}
// An empty body drops the request: no reply, no log line and no change to the player. The
// parameter has no name because nothing reads it.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_PICK_UP_TRADE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CHECK_EVENT&) {}

// MailRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_CHAR_MAILS&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_FAMILY_MAILS&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_MARKET_MAIL&) {}

// GuildRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CREATE_GUILD&) {}
// When a handler gets its body elsewhere, its line here has to go in the same change. Two
// non-inline definitions of one overload break the one-definition rule and usually fail to link.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DONATION_MONEY_GUILD&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GUILD_MEMBER_SHOP_BUY&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GUILD_RELOAD&) {}

// MarketRequests.cpp
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_MY_LOAD&) {}
// Overloads are told apart by the packet type alone, so a separate definition is needed for each
// request.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_CALCULATE_LOAD&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_CALCULATE&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_REGISTER&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_ACTION&) {}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MARKET_EXPIRE&) {}

}  // namespace ZoneServerLib::ClientPacketDispatchers
