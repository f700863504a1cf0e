#include "client/Market/MarketOperations.h"

#include "client/Session/Request.h"
#include "services/Market/MarketServiceClient.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {

void InitMarketClient(Client& client, const Str& conn) { client._clientToMarketServ->Initialize(conn); }
void ProcessMarketRequests(Client& client) { client._clientToMarketServ->ProcessWebRequests(); }

void ReqZoneRecvMarketMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids) {
  SendRequest<Packet::Message::PKS_CZ_RECEIVE_MARKET_MAIL>(client, mailGuids, playerGuid);
}

}  // namespace ClientLib
