/*
 * Sends market searches to the web service and trades to the zone. Search returns a promise with
 * the listings and holds a flag while it runs. The other functions only send a packet and return
 * nothing, so a caller learns the outcome from the events of MarketLink.
 */
#include "client/Market/MarketOperations.h"

#include "base/EnumInfo.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Request.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Services.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {

using namespace Packet::Message;
using Listings = Seq<::Market::Interfaces::MarketItemModel>;

MarketLink::MarketLink(Client& client) : client_(client) {
  service_.Log = [](Market::ELogLevel level, const Str& line) {
    // The line is passed as an argument, not as the format, so braces in it aren't read as
    // placeholders.
    level == Market::ELogLevel::Error ? Logger::Log::Error("UIElement_Market", "{0}", line)
                                      : Logger::Log::Debug("UIElement_Market", "{0}", line);
  };
}

Promise<Listings> MarketLink::Search(const Str& group, const Str& subCategory, int32_t page, const Str& orderby, const Str& grade,
                                     const Str& classId) {
  // This rejection doesn't raise OnReject and leaves the flag alone, since the flag belongs to the
  // search that is still running.
  if (isSearching_) return Promise<Listings>::Rejected(Error("dup request"));
  isSearching_ = true;
  return service_.GetItems(client_.FamilyData->FamilyName, group, subCategory, page, orderby, grade, classId)
      .Then(
          [this](const Listings& found) {
            isSearching_ = false;
            return found;
          },
          [this](const std::exception_ptr& error) -> Listings {
            // Cleared before OnReject, so that a handler may start a new search at once.
            // Rethrowing keeps the promise rejected for the caller; a plain return would turn the
            // failure into a result.
            isSearching_ = false;
            OnReject();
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
  // The action travels as its name, not as its number.
  SendRequest<PKS_CZ_MARKET_ACTION>(client, EnumName(action), marketIdx, amount);
}
void ReqZoneMarketExpire(Client& client, const Seq<uint64_t>& marketIds) { SendRequest<PKS_CZ_MARKET_EXPIRE>(client, marketIds); }
void ReqZoneRecvMarketMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids) {
  // The packet takes the mails first and the player second, the reverse of the parameters.
  SendRequest<PKS_CZ_RECEIVE_MARKET_MAIL>(client, mailGuids, playerGuid);
}

}  // namespace ClientLib
