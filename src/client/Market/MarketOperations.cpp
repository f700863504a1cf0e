#include "client/Market/MarketOperations.h"

#include "client/Session/Request.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {

void ReqZoneRecvMarketMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids) {
  SendRequest<Packet::Message::PKS_CZ_RECEIVE_MARKET_MAIL>(client, mailGuids, playerGuid);
}

}  // namespace ClientLib
