/*
 * Covers signing in, creating a family and managing its characters over the web. For the answers
 * the local server is made to give, the tests read how the promise ends and what became of the
 * client's token, the family's characters and the one that represents it. An Ok from the server is
 * not enough by itself: where the client has no matching character, its data must stay as it was.
 */
#include "client/Account/CharacterInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Session/Exceptions.h"
#include "client/Web/BarrackRequests.h"
#include "client/Web/FamilyRequests.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Web/Online.h"
#include "tests/support/Tables.h"

namespace ClientLib {
namespace {

using namespace WebGameService::Contracts;
using LocalServices::Account;
using WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo;
using Code = AccountLoginResponse::ErrorCode;

struct FamilyRequestsTest : Tests::Online {
  Tests::Tables tables{R"(<idspace id="Exp"><class ClassId="1" ClassName="1" CharExp="0"/></idspace>)"};

  // The family's list and the caller share one object, so a test sees through the returned
  // reference what later requests change, even after the character has left the list.
  Ref<SimplePcLoadInfo> AddCharacter(uint64_t guid, int32_t slot) {
    const auto character = Ref<SimplePcLoadInfo>::New();
    character->Guid = guid;
    character->Slot = slot;
    character->Name = Format("c{0}", guid);
    family.Chars->AddOrUpdate(character);
    return character;
  }
};

TEST_F(FamilyRequestsTest, LoginsAndWhatTheyMean) {
  struct Case {
    Code code;
    const char* token;
    const char *login, *again;  // the error, or "ok" with a token and "none" without one
  };
  // One code can mean different things: AccountCreated is a success for a login and an error for a
  // repeated one. AccountBlocked is not rejected, but its token is not taken. AccountNotFound
  // rejects both, the second with an empty text.
  const Case cases[] = {{Code::None, "t", "ok", "ok"},
                        {Code::None, "", "None", "None"},
                        {Code::AccountCreated, "t", "ok", "AccountCreated"},
                        {Code::AccountBlocked, "t", "none", "none"},
                        {Code::AccountNotFound, "", "AccountNotFound", ""},
                        {Code::BadWorldName, "t", "BadWorldName", "BadWorldName"}};
  const auto outcome = [&](const Promise<AccountLoginResponse>& login) -> std::string {
    // ErrorOf waits for the answer, so it has to run before the promise's state is read.
    const std::string error = ErrorOf(login);
    return login.IsRejected() ? error : client.IsAuthorized() ? "ok" : "none";
  };
  for (const Case& given : cases) {
    SCOPED_TRACE(EnumName(given.code).c_str());
    const auto answer = [code = given.code, token = given.token](Account&, const auto&) {
      return AccountLoginResponse{.AccessToken = token, .Error = code, .ChattingUrl = "host:7"};
    };
    server.On<AccountLogin>(answer);
    server.On<AccountReLogin>(answer);
    client.SetAccessToken("");
    EXPECT_EQ(outcome(WebReqAccountLogin(client, "W", "me", "", "en", "", "")), given.login);
    // The token of the first login would otherwise make the second look authorized.
    client.SetAccessToken("");
    EXPECT_EQ(outcome(WebReqAccountReLogin(client, "W", "me", "", "en", "", "")), given.again);
  }
  EXPECT_EQ(client.Chat->ServiceInfo(), "tcp://host:7");
}

TEST_F(FamilyRequestsTest, WhatIsAskedAgainIsDoneOnce) {
  server.SetFaults([isFirst = true](std::string_view name) mutable {
    // The name is compared first, so only a FamilyCreate uses up isFirst. Its first answer is
    // lost, and the repeat must end in Ok rather than in an error about a family that exists.
    return name == "FamilyCreate" && std::exchange(isFirst, false) ? LocalServices::Fault::AnswerLost : LocalServices::Fault::None;
  });
  EXPECT_EQ(Wait(WebReqFamilyCreate(client, "Wolf", 0)).Error, FamilyCreateResponse::ErrorCode::Ok);
}

TEST_F(FamilyRequestsTest, TheFirstCharacterStandsForTheFamily) {
  server.On<CharacterCreate>([](Account&, const CharacterCreate& request) {
    CharacterCreate::Response answer;
    answer.IsCharCreated = true;
    answer.Info = Ref<SimplePcLoadInfo>::New();
    answer.Info->Name = request.Name == "Ada" ? "Ada" : "Bea";
    answer.Info->Guid = request.Name == "Ada" ? 1 : 2;
    answer.Info->Slot = request.Name == "Ada" ? 1 : 2;
    return answer;
  });
  for (const char* name : {"Ada", "Bea"}) {
    CharacterCreate request;
    request.Name = name;
    Wait(WebReqCharCreate(client, request));
    EXPECT_EQ(family.RepresentCharacter->Name, "Ada");
  }
  server.On<FamilyRepresentCharRequest>(
      [](Account&, const auto&) { return FamilyRepresentCharRequest::Response{FamilyRepresentCharRequest::Response::ErrorCode::Ok}; });
  Wait(WebReqFamilyRepresentChar(client, 0, 2));  // nobody stood for it
  EXPECT_EQ(family.RepresentCharacter->Name, "Ada");
  // Here 1 does match Ada, so with the same Ok from the server her mark is taken off and Bea takes
  // her place.
  Wait(WebReqFamilyRepresentChar(client, 1, 2));
  EXPECT_EQ(family.RepresentCharacter->Name, "Bea");
  EXPECT_FALSE(family.Chars->GetOrDefault(uint64_t{1})->IsRepresent);
}

TEST_F(FamilyRequestsTest, DeletionsOfCharacters) {
  using Delay = BarrackCharDelayDelete::Response;
  using Cancel = BarrackCharCancelDelete::Response;
  const auto ada = AddCharacter(1, 1);
  server.On<BarrackCharDelayDelete>([](Account&, const auto&) { return Delay{Delay::ErrorCode::OK, 60}; });
  Wait(WebReqDelayDeleteCharacterSlot(client, 1));
  Wait(WebReqDelayDeleteCharacterSlot(client, 9));
  EXPECT_TRUE(ada->Deleted);
  // The order matters: RETRY leaves the deletion pending, OK lifts it, and NO_DELAY takes the
  // character out of the family, so a case after it would find none.
  for (const auto& [code, isThere] :
       {std::pair{Cancel::ErrorCode::RETRY, true}, {Cancel::ErrorCode::OK, true}, {Cancel::ErrorCode::NO_DELAY, false}}) {
    server.On<BarrackCharCancelDelete>([code = code](Account&, const auto&) { return Cancel{code}; });
    Wait(WebReqDeleteCancelCharacterSlot(client, 1));
    EXPECT_EQ(ada->Deleted, code == Cancel::ErrorCode::RETRY);
    EXPECT_EQ(static_cast<bool>(family.Chars->GetOrDefault(uint64_t{1})), isThere);
  }
}

}  // namespace
}  // namespace ClientLib
