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
inline Promise<Contracts::AccountLoginResponse> WebReqAccountLogin(Client& client, const Str& worldName, const Str& accountName,
                                                                   const Str& waitQueueToken, const Str& language, const Str& osVersion,
                                                                   const Str& osType) {
  return {};
}
inline Promise<Contracts::AccountLoginResponse> WebReqAccountReLogin(Client& client, const Str& worldName, const Str& accountName,
                                                                     const Str& accessToken, const Str& language, const Str& osVersion,
                                                                     const Str& osType) {
  return {};
}
inline Promise<Contracts::AccountLoginResponse> WebReqAccountLogin(Client& client, const Contracts::AccountLoginLumo& request) {
  return {};
}
inline Promise<Contracts::AccountLoginResponse> WebReqAccountReLogin(Client& client, const Contracts::AccountReLoginLumo& request) {
  return {};
}

// Whether the account has a family.
inline Promise<bool> WebReqFamilyLogin(Client& client) { return {}; }
inline Promise<Contracts::FamilyCreateResponse> WebReqFamilyCreate(Client& client, const Str& familyName, uint64_t memberSerial) {
  return {};
}
// On the return to the barrack.
inline Promise<> WebReqFamilyInfo(Client& client) { return Promise<>::Resolved(); }
inline Promise<Contracts::GetOtherFamilyResponse> WebReqOtherFamilyLoad(Client& client, const Str& familyName) { return {}; }
inline Promise<Contracts::FamilyRepresentCharRequest::Response> WebReqFamilyRepresentChar(Client& client, uint64_t prevCharGuid,
                                                                                          uint64_t charGuid) {
  return {};
}
inline Promise<Contracts::CharacterCreate::Response> WebReqCharCreate(Client& client, const Contracts::CharacterCreate& request) {
  return {};
}
inline Promise<Contracts::CustomizeShopList::Response> WebReqStyleShop(Client& client, int32_t shopType) { return {}; }
inline Promise<Contracts::AccountSessionPooling::Response> WebReqPooling(Client& client, const Str& noticeKey) { return {}; }

}  // namespace FamilyRequests
}  // namespace Extensions
}  // namespace ClientLib
