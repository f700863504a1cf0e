#include <gtest/gtest.h>

#include <set>

#include "base/Errors.h"
#include "base/Json.h"
#include "base/Text.h"
#include "services/WebGameService/AllRecords.h"
#include "services/WebGameService/RetryHelper.h"
#include "services/WebGameService/Routes.h"
#include "services/WebRequestHelper/RequestHelper.h"

namespace {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Models::CustomizeInfo;
using WebRequestHelper::Method;
using WebRequestHelper::RequestHelper::GetRequest;

template <class T>
T Read(std::string_view json) {
  T value;
  Json::Decode(json, value);
  return value;
}

// Reading ignores the case of names, so no two of a record may differ in it alone.
void CheckNames(const Type* type, std::set<const Type*>& seen) {
  while (type && type->Item) type = type->Item;
  if (!type || !type->Record || !seen.insert(type).second) return;
  std::set<std::string> names;
  for (const Field& field : type->Record().Fields) {
    EXPECT_TRUE(names.insert(ToLower(field.Name)).second) << type->Name << "." << field.Name;
    CheckNames(field.Of, seen);
  }
}

TEST(WebRecords, TheCatalogueIsWhole) {
  std::set<std::string> routes;
  std::set<const Type*> seen;
  for (const RouteInfo& route : Routes()) {
    EXPECT_TRUE(EnumInfoOf<Method>().Find(route.Route->Method)) << route.Route->Url;
    routes.insert(std::string(route.Route->Method) + route.Route->Url);
    CheckNames(route.Request, seen);
    CheckNames(route.Answer, seen);
  }
  EXPECT_EQ(routes.size(), 187u);
  EXPECT_GT(seen.size(), 350u);
  EXPECT_NE(Util::AssemblyHelper::CollectKv7DTO().find("\n/family, POST, True, FamilyCreate\n"), std::string::npos);
  EXPECT_NE(Util::AssemblyHelper::CollectCommand().find("QueryAFK\nQueryAddCharacterItemCount\n"), std::string::npos);
}

TEST(WebRecords, RequestsTravelInTheQueryOrAsJson) {
  const auto visit = GetRequest(BarrackWallboardLoad{"a b", BarrackWallboardLoad::OrderType::New, ~0ull});
  EXPECT_EQ(visit.Method, Method::GET);
  EXPECT_EQ(visit.Query, "OwnerFamilyName=a%20b&Type=New&OrderMemoIdx=18446744073709551615");
  EXPECT_EQ(visit.ContentType + visit.Body, "");
  EXPECT_EQ(GetRequest(AccountSessionPooling()).Query, "UtcTime=False");

  CompleteTask done{CompleteTask::EType::Immediate, 3};
  EXPECT_EQ(GetRequest(done).Query, "Type=Immediate&TaskGuid=3");
  const auto enter = GetRequest(EnterZoneByChannelCode{"A", {}, 1, 0.1});
  EXPECT_EQ(enter.Body, R"({"CharName":"A","ChannelCode":null,"LookX":1.0,"LookY":0.1})");
  EXPECT_EQ(enter.ContentType, "application/json");

  for (auto [prefix, resource] : {std::pair{"", "/account"}, {"api", "api/account"}, {"api/", "api//account"}})
    EXPECT_EQ(GetRequest(AccountLogin(), prefix).Resource, resource);
  EXPECT_THROW(WebRequestHelper::RequestHelper::GetRequest({"/x", "get"}, TypeOf<AccountLogout>, &done), InvalidOperationError);
}

TEST(WebRecords, AnswersAreReadFromWhatTheServiceLeavesOut) {
  const auto family = Read<FamilyLoadResponse>(R"({"GUID":9223372036854775809,"RepresentChar":null,"Guild":{"Tags":[1]},"x":[{}]})");
  EXPECT_EQ(family.Guid, 9223372036854775809u);
  EXPECT_TRUE(family.RepresentChar.IsNull() && !family.Asset.IsNull() && !family.Titles.IsNull());
  EXPECT_THROW(Read<FamilyLoadResponse>(R"({"Guild":null})"), FormatError);
  EXPECT_EQ(Read<CharItemCraft::Response>("{}").CurrentJobExp, -1);
  EXPECT_EQ(Read<FamilyCreateResponse>(R"({"Error":"DuplicateName"})").Error, FamilyCreateResponse::ErrorCode::DuplicateName);
  const auto changed = Read<CustomizeChange::Response>(R"({"CustomizeResponse":{"Voice":8}})");
  EXPECT_EQ(changed.CustomizeResponse[Models::CustomizeType::Voice], CustomizeChange::Response::ErrorCode::FailedDb);
  EXPECT_EQ(Read<Models::UserEventData>(R"({"ExtraData":"key,text"})").ExtraData, "key,text");
  const auto progress = Read<QueryCompleteProgress::Response>(R"({"Success":true})");
  EXPECT_TRUE(progress.Success && !progress.RewardProps.IsNull() && !progress.CurrentGameMoney);
}

TEST(WebRecords, ItemsKeepTheirCountInTheirProperties) {
  DbItemObject item = Read<DbItemObject>("{}");
  EXPECT_EQ(item.Level, 1);
  EXPECT_EQ(item.StackCount(), 1);
  const DbItemObject copy = item;
  item.StackCount(5);
  EXPECT_EQ(copy.StackCount(), 1);
  const std::string json = Json::Encode(item);
  EXPECT_NE(json.find(R"("Props":{"StackCount":5})"), std::string::npos);
  EXPECT_NE(json.find(R"("StackCount":5})"), std::string::npos);
  EXPECT_EQ(Read<DbItemObject>(json).StackCount(), 5);
  EXPECT_EQ(Read<DbJobObject>(R"({"JobExp":1,"Props":{"JobExp":120}})").JobExp(), 120);
  EXPECT_THROW(DbCompanionInfo(Read<DbIESObject>(R"({"Props":{"level":1,"exp":2}})")), KeyNotFoundError);
}

TEST(WebRecords, AnEnvelopeHoldsOneCommand) {
  const CommandWrapper count(Ref<QueryAddCharacterItemCount>::New());
  EXPECT_EQ(count.Name(), "QueryAddCharacterItemCount");
  EXPECT_FALSE(count._QueryUpdateCharacterItemCount.IsNull());
  const std::string json = Json::Encode(CommandWrapper(Ref<QueryAFK>::New()));
  EXPECT_EQ(json.substr(0, 47), R"({"_QueryAFK":{},"_QueryUpdateFamilyGameMoney":n)");
  size_t nulls = 0;
  for (size_t at = 0; (at = json.find(":null", at)) != json.npos; ++at) ++nulls;
  EXPECT_EQ(nulls, 39u);
  EXPECT_EQ(Read<CommandWrapper>(json).Name(), "QueryAFK");
  EXPECT_EQ(CommandWrapper().Name(), "");
}

TEST(WebRecords, AppearanceStringsComeApartAndTogether) {
  const std::string full = "2;Bob;Skin:1 2 3;Eyebrow:4;Voice:5;FaceTatoo:6";
  const CustomizeInfo info(full);
  EXPECT_EQ(info.RawString(), full);
  EXPECT_EQ(CustomizeInfo::ToTempString(CustomizeInfo::ToTempInfo(info.TempVariable)), info.TempVariable);
  EXPECT_EQ(CustomizeInfo::ToRawString(2, "Bob", "1", "2", "3", "4", "5", "6"), full);
  EXPECT_EQ(Json::Encode(info.ToDictionary()), R"({"Hair":"Bob","Eyebrow":"4","Voice":"5","Skin":"1 2 3","FaceTatoo":"6"})");
  EXPECT_EQ(CustomizeInfo("1;Bob;Skin:1 2 3").RawString(), "1;Bob;");  // three parts lose the keyed one
  EXPECT_EQ(CustomizeInfo("").RawString(), "0;;");
  EXPECT_EQ(CustomizeInfo::ToTempInfo("Voice:1:2;voice:3;Voice:4").Voice, "4");
  EXPECT_THROW(CustomizeInfo("x;Bob"), FormatError);
}

TEST(RetryHelper, SpacesRetriesFromTheFirstWaitOn) {
  RetryHelper retry;
  std::string sent;
  for (int half = 0; half <= 24; ++half) {  // every half second, a request that always fails
    if (retry.HasRetryDelay(0.5)) continue;
    if (!retry.TryRetry("/x", "GET")) break;
    sent += std::to_string(half * 5) + " ";
  }
  EXPECT_EQ(sent, "0 10 15 20 30 50 80 ");
  EXPECT_EQ(retry.ToString(), "RetryHelper(7)");
  EXPECT_FALSE(retry.HasRetryDelay(0));
  retry.ResetRetry();
  EXPECT_FALSE(retry.HasRetryDelay(1));
  EXPECT_TRUE(retry.TryRetry("family/fellow/exp", "put"));
  EXPECT_TRUE(RetryHelper::IsSilentlyIgnore("QueryAFK"));
}

}  // namespace
