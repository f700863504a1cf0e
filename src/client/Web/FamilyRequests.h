// Web requests for the start of a session, and for the family as a whole. The answers are applied to the client's model before the promises
// resolve; all but the logins throw UnAuthorizedException without an access token.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Account.h"
#include "services/WebGameService/Character.h"
#include "services/WebGameService/Customize.h"
#include "services/WebGameService/Family.h"

namespace ClientLib {
inline namespace Extensions {
inline namespace FamilyRequests {

namespace Contracts = WebGameService::Contracts;

// A successful login makes the client authorised. The token is that of the wait queue, for a re-login the access token
// of the session before.
Promise<Contracts::AccountLoginResponse> WebReqAccountLogin(Client& client, const Str& worldName, const Str& accountName,
                                                            const Str& waitQueueToken, const Str& language, const Str& osVersion,
                                                            const Str& osType);
Promise<Contracts::AccountLoginResponse> WebReqAccountReLogin(Client& client, const Str& worldName, const Str& accountName,
                                                              const Str& accessToken, const Str& language, const Str& osVersion,
                                                              const Str& osType);
Promise<Contracts::AccountLoginResponse> WebReqAccountLogin(Client& client, const Contracts::AccountLoginLumo& request);
Promise<Contracts::AccountLoginResponse> WebReqAccountReLogin(Client& client, const Contracts::AccountReLoginLumo& request);

// Takes over the family that a login or a creation answers with.
void LoginResponse(Client& client, const Contracts::FamilyLoginResponse& answer);
// Whether the account has a family.
Promise<bool> WebReqFamilyLogin(Client& client);
Promise<Contracts::FamilyCreateResponse> WebReqFamilyCreate(Client& client, const Str& familyName, uint64_t memberSerial);
// On the return to the barrack.
Promise<> WebReqFamilyInfo(Client& client);
Promise<Contracts::GetOtherFamilyResponse> WebReqOtherFamilyLoad(Client& client, const Str& familyName);
Promise<Contracts::FamilyRepresentCharRequest::Response> WebReqFamilyRepresentChar(Client& client, uint64_t prevCharGuid,
                                                                                   uint64_t charGuid);
Promise<Contracts::CharacterCreate::Response> WebReqCharCreate(Client& client, const Contracts::CharacterCreate& request);
Promise<Contracts::CustomizeShopList::Response> WebReqStyleShop(Client& client, const Str& shopType);
Promise<Contracts::AccountSessionPooling::Response> WebReqPooling(Client& client, const Str& noticeKey);

}  // namespace FamilyRequests
}  // namespace Extensions
}  // namespace ClientLib
