/*
 * Logs an account in, loads or creates its family, and handles the family's characters. A login
 * comes first, because it stores the access token that the other requests need, along with the
 * addresses of market and chat. The family then arrives through WebReqFamilyLogin or
 * WebReqFamilyCreate, which share LoginResponse, and is refreshed by WebReqFamilyInfo; these paths
 * end in EnterFamily. The representative character is kept twice, as a flag in Chars and as the
 * record RepresentCharacter, and code that changes one must change the other.
 */
#include "client/Web/FamilyRequests.h"

#include "client/Account/CharacterInventory.h"
#include "client/Account/ClientPlayWikiMgr.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Market/MarketOperations.h"
#include "client/Session/Exceptions.h"
#include "client/Session/Globals.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Web/WebCall.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "rules/PureFormula/Pure.h"
#include "services/WebGameService/AllRecords.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;
using WebGameService::Contracts::Models::FamilyRepresentChar;
using WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;

namespace {

// The error of a refused login by account name; the publisher's says the code too.
using PlainError = Error;

// Shared by the four logins. Refusal picks the exception type, and the request's own type tells a
// first login from a re-login: one with a field AccessToken counts as a re-login. The handler
// given to the call stays empty, since the answer is judged in Then, which either returns it or
// throws. Then holds the client by reference, so the client must outlive the promise.
template <class Refusal, class Request>
Promise<AccountLoginResponse> Login(Client& client, const Request& request) {
  using enum AccountLoginResponse::ErrorCode;
  using Exceptions::AccountLoginException;
  constexpr bool kIsAgain = requires { request.AccessToken; };
  return WebCallUnchecked(
             client, request, [](Client&, const AccountLoginResponse&) {}, Feedback::Yes)
      .Then([&client](const AccountLoginResponse& answer) {
        // A blocked account resolves like a success but sets no token, so callers must look at
        // Error before they go on.
        if (answer.Error == AccountBlocked) return answer;
        // This throws AccountLoginException even where Refusal is PlainError, so a re-login by
        // account name can fail with either type.
        if (kIsAgain && answer.Error == AccountNotFound) throw AccountLoginException("", AccountNotFound);
        // Refused is an answer without a token, even with None, and one with an error. The
        // exception is AccountCreated on a first login: with a token it passes, while the same
        // answer to a re-login throws.
        if (answer.AccessToken.empty() || (answer.Error != None && (kIsAgain || answer.Error != AccountCreated))) {
          const Str code = EnumName(answer.Error);
          if constexpr (std::is_same_v<Refusal, PlainError>)
            throw PlainError(code);
          else
            throw AccountLoginException(code, answer.Error);
        }
        // Reached only by accepted answers, so a refused login leaves the token and addresses of
        // the client as they were.
        client.SetAccessToken(answer.AccessToken);
        client.Market->Address(answer.MarketUrl);
        client.Chat->Address(answer.ChattingUrl);
        return answer;
      });
}

// Runs each time that the family's data has come.
void EnterFamily(Client& client, const Dict<int32_t, int32_t>& questWiki, uint64_t guid) {
  // FamilyData must be filled before this runs, as the family's name is read from it below.
  client.PlayWikiMgr->LoadData("QuestWiki", questWiki);
  PlaySeqLog::SetGlobalContent("FamilyName", client.FamilyData->FamilyName);
  // The guid as text becomes the account prefix of the keys: 42 gives "42".
  Globals::Stowlet().KeyMaker.SetPrefixAccount(Format("{0}", guid));
  client.TriggerUserInfo = true;
}

Ref<FamilyRepresentChar> Represent(const SimplePcLoadInfo& character) {
  // The level is worked out from the experience and the table "Exp"; the Level that the character
  // carries isn't used.
  const int32_t level = PureFormula::Pure::CalcLevel(IES::IESTableManager::GetTable("Exp"), character.Exp, "CharExp");
  return Ref<FamilyRepresentChar>::New(FamilyRepresentChar{character.Name, level, character.JobId});
}

}  // namespace

Promise<AccountLoginResponse> FamilyRequests::WebReqAccountLogin(Client& client, const Str& worldName, const Str& accountName,
                                                                 const Str& waitQueueToken, const Str& language, const Str& osVersion,
                                                                 const Str& osType) {
  // The inner braces fill the part that this request has in common with the re-login. The strings
  // there are in another order than the parameters, and as all have one type, a swap would still
  // compile.
  return Login<PlainError>(client, AccountLogin{{worldName, language, osVersion, osType}, accountName, waitQueueToken});
}
Promise<AccountLoginResponse> FamilyRequests::WebReqAccountReLogin(Client& client, const Str& worldName, const Str& accountName,
                                                                   const Str& accessToken, const Str& language, const Str& osVersion,
                                                                   const Str& osType) {
  return Login<PlainError>(client, AccountReLogin{{worldName, language, osVersion, osType}, accountName, accessToken});
}
Promise<AccountLoginResponse> FamilyRequests::WebReqAccountLogin(Client& client, const AccountLoginLumo& request) {
  // Here a refusal carries the code as a value besides its name, so callers can branch on it
  // without comparing text.
  return Login<Exceptions::AccountLoginException>(client, request);
}
Promise<AccountLoginResponse> FamilyRequests::WebReqAccountReLogin(Client& client, const AccountReLoginLumo& request) {
  return Login<Exceptions::AccountLoginException>(client, request);
}

void FamilyRequests::LoginResponse(Client& client, const FamilyLoginResponse& answer) {
  // Without Info nothing changes, neither the family nor the wiki and key prefix. With it, Init
  // has to come before EnterFamily, which reads the new name.
  if (!answer.Info) return;
  client.FamilyData->Init(client, *answer.Info);
  EnterFamily(client, answer.Info->QuestWiki, answer.Info->Guid);
}

Promise<bool> FamilyRequests::WebReqFamilyLogin(Client& client) {
  return WebCall(
             client, FamilyLogin{},
             [](Client& receiver, const FamilyLoginResponse& answer) {
               // An account without a family is no failure: the model stays untouched and the
               // promise resolves to false.
               if (answer.IsHad) LoginResponse(receiver, answer);
             },
             Feedback::Yes)
      .Then([](const FamilyLoginResponse& answer) { return answer.IsHad; });
}

Promise<FamilyCreateResponse> FamilyRequests::WebReqFamilyCreate(Client& client, const Str& familyName, uint64_t memberSerial) {
  return WebCall(
      client, FamilyCreate{familyName, memberSerial},
      [](Client& receiver, const FamilyCreateResponse& answer) {
        // Both are needed, the Ok and the login response inside the answer; a refused name leaves
        // the model alone. Callers read the reason from Error.
        if (answer.Error == FamilyCreateResponse::ErrorCode::Ok && answer.LoginResponse) LoginResponse(receiver, *answer.LoginResponse);
      },
      Feedback::Yes);
}

Promise<> FamilyRequests::WebReqFamilyInfo(Client& client) {
  return WebCall(
             client, FamilyLoadByReturnBarrack{},
             [](Client& receiver, const FamilyLoadByReturnBarrack::Response& answer) {
               // Unlike a login, this calls Update on the family instead of Init, then repeats the
               // steps of EnterFamily. The answer is dropped afterwards, so the promise tells only
               // that the work is done.
               receiver.FamilyData->Update(receiver, answer);
               EnterFamily(receiver, answer.QuestWiki, answer.Guid);
             },
             Feedback::Yes)
      .Then([](const auto&) {});
}

Promise<GetOtherFamilyResponse> FamilyRequests::WebReqOtherFamilyLoad(Client& client, const Str& familyName) {
  return WebCall(client, GetOtherFamily{familyName});
}

Promise<FamilyRepresentCharRequest::Response> FamilyRequests::WebReqFamilyRepresentChar(Client& client, uint64_t prevCharGuid,
                                                                                        uint64_t charGuid) {
  // The last field tells the service whether the client has no connection at the moment of the
  // call.
  const FamilyRepresentCharRequest request{prevCharGuid, charGuid, client.Connection() == ConnectType::None};
  return WebCall(client, request, [prevCharGuid, charGuid](Client& receiver, const FamilyRepresentCharRequest::Response& answer) {
    if (answer.Error != FamilyRepresentCharRequest::Response::ErrorCode::Ok) return;
    Family::FamilyInfo& family = *receiver.FamilyData;
    const auto previous = family.Chars->GetOrDefault(prevCharGuid), next = family.Chars->GetOrDefault(charGuid);
    // Both characters must be in the list, else nothing changes, even after an Ok.
    if (!previous || !next) return;
    // The old flag is cleared before the new one is set, and the entries are stored in the same
    // order. If both guids are the same, the character therefore ends up as the representative.
    previous->IsRepresent = false;
    next->IsRepresent = true;
    family.RepresentCharacter = Represent(*next);
    family.Chars->AddOrUpdate(previous);
    family.Chars->AddOrUpdate(next);
  });
}

Promise<CharacterCreate::Response> FamilyRequests::WebReqCharCreate(Client& client, const CharacterCreate& request) {
  return WebCall(
      client, request,
      [name = request.Name](Client& receiver, const CharacterCreate::Response& answer) {
        if (!answer.IsCharCreated || !answer.Info) return;
        Family::FamilyInfo& family = *receiver.FamilyData;
        // The new character has to be in the list before the search by name below, which could not
        // find it otherwise.
        family.Chars->AddOrUpdate(answer.Info);
        family.FurnitureInven->RefreshTask(receiver);
        receiver.TriggerUserInfo = true;
        // Only a family without a representative goes on, so the first character gets the role and
        // later ones don't take it over. A record with an empty name counts as none.
        if (family.RepresentCharacter && !family.RepresentCharacter->Name.empty()) return;
        if (const auto character = family.Chars->GetOrDefault(name.view())) {
          character->IsRepresent = true;
          family.RepresentCharacter = Represent(*character);
        }
      },
      Feedback::No);
}

Promise<CustomizeShopList::Response> FamilyRequests::WebReqStyleShop(Client& client, const Str& shopType) {
  return WebCall(client, CustomizeShopList{shopType});
}
Promise<AccountSessionPooling::Response> FamilyRequests::WebReqPooling(Client& client, const Str& noticeKey) {
  // Only the notice key is set; the other fields of the request keep their defaults.
  return WebCall(client, AccountSessionPooling{.NoticeKey = noticeKey});
}

}  // namespace Extensions
}  // namespace ClientLib
