#include "client/Market/MarketOperations.h"

#include "base/EnumInfo.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Request.h"
#include "rules/ServiceCommon/Services.h"
#include "services/Market/MarketServiceClient.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {

using namespace Packet::Message;
using Listings = Seq<::Market::Interfaces::MarketItemModel>;

void InitMarketClient(Client& client, const Str& conn) { client._clientToMarketServ->Initialize(conn); }
void ProcessMarketRequests(Client& client) { client._clientToMarketServ->ProcessWebRequests(); }

Promise<Listings> MarketReqLoad(Client& client, const Str& group, const Str& subCategory, int32_t page, const Str& orderby,
                                const Str& grade, const Str& classId) {
  if (client._marketLoad) return Promise<Listings>::Rejected(Error("dup request"));
  client._marketLoad = true;
  return client._clientToMarketServ->GetItems(client.FamilyData->FamilyName, group, subCategory, page, orderby, grade, classId)
      .Then(
          [&client](const Listings& found) {
            client._marketLoad = false;
            return found;
          },
          [&client](const std::exception_ptr& error) -> Listings {
            client._marketLoad = false;
            client.OnMarketClientReject();
            std::rethrow_exception(error);
          });
}

void ReqZoneMarketMyLoad(Client& client) { SendRequest<PKS_CZ_MARKET_MY_LOAD>(client); }
void ReqZoneMarketCalculateLoad(Client& client) { SendRequest<PKS_CZ_MARKET_CALCULATE_LOAD>(client); }
void ReqZoneMarketCalculate(Client& client, const Seq<uint64_t>& calcIds) { SendRequest<PKS_CZ_MARKET_CALCULATE>(client, calcIds); }
void ReqZoneMarketRegister(Client& client, int32_t handle, int32_t price, int32_t amount) {
  SendRequest<PKS_CZ_MARKET_REGISTER>(client, handle, price, amount);
}
void ReqZoneMarketAction(Client& client, ServiceCommon::EMarketServiceAction action, uint64_t marketIdx, int32_t amount) {
  SendRequest<PKS_CZ_MARKET_ACTION>(client, EnumName(action), marketIdx, amount);
}
void ReqZoneMarketExpire(Client& client, const Seq<uint64_t>& marketIds) { SendRequest<PKS_CZ_MARKET_EXPIRE>(client, marketIds); }
void ReqZoneRecvMarketMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids) {
  SendRequest<PKS_CZ_RECEIVE_MARKET_MAIL>(client, mailGuids, playerGuid);
}

}  // namespace ClientLib
