// The lists of the player's mails. Each answer replaces what the client's mailbox held.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Mail.h"

namespace ClientLib {
inline namespace Extensions {
inline namespace MailRequests {

using WebGameService::Contracts::Models::Response::LoadMailResponse;

Promise<LoadMailResponse> WebReqCharacterMailList(Client& client, uint64_t charGuid);
Promise<LoadMailResponse> WebReqFamilyMailList(Client& client);
Promise<LoadMailResponse> WebReqMarketMailList(Client& client);
Promise<WebGameService::Contracts::LoadMail::Response> WebReqMailList(Client& client);  // of all boxes

}  // namespace MailRequests
}  // namespace Extensions
}  // namespace ClientLib
