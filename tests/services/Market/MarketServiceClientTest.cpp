/*
 * Runs the market client against an HTTP server on this machine and checks both the requests it
 * sends and how its promises settle. A test fills answer, calls a client method and passes the
 * promise to Run, which pumps ProcessWebRequests until a callback has fired. Meanwhile the
 * server's handler notes the request in asked. The two members have no lock, so tests touch them
 * only between requests.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <mutex>
#include <thread>

#include "base/EnumInfo.h"
#include "base/Format.h"
#include "services/LocalServices/HttpServer.h"
#include "services/Market/MarketServiceClient.h"

namespace {

using namespace ClientLib::Market;
using LocalServices::HttpServer;
using enum Market::Interfaces::EMarketServiceStatusCode;

class MarketTest : public testing::Test {
 protected:
  void SetUp() override {
    market.Log = [this](ELogLevel, const Str& text) { log.emplace_back(text); };
    // The requests expected below begin at /items, so the path given here must not reach the
    // server.
    market.Initialize(server.Url() + "/ignored");
  }
  // The promise's value, or the error as text.
  template <class T>
  std::string Run(const Promise<T>& promise, const Func<std::string(const T&)>& write) {
    // Empty means still pending. That works because success starts with "ok ", and an error is
    // noticed by its text.
    std::string result;
    promise.Done([&](const T& value) { result = "ok " + write(value); }, [&](const std::exception& error) { result = error.what(); });
    // A promise that never settles yields an empty string after a minute instead of hanging the
    // run.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (result.empty() && std::chrono::steady_clock::now() < end) {
      market.ProcessWebRequests();
      std::this_thread::yield();
    }
    return result;
  }
  static std::string Count(const Seq<MarketServiceClient::MarketItemModel>& items) { return std::to_string(items.size()); }

  // Members are destroyed in reverse order: the client goes before the log it writes to, and the
  // server before the answer and asked its handler uses.
  HttpServer::Answer answer;
  std::string asked;  // the last request
  HttpServer server{[this](const HttpServer::Request& request) {
    asked = request.Method + " " + request.Path + " " + request.Query + request.Body;
    return answer;
  }};
  std::vector<std::string> log;
  MarketServiceClient market;
};

TEST_F(MarketTest, SearchesWithWhatIsGiven) {
  // The id is 2^64 - 1, too large for a signed 64-bit number. Null props and an empty item must
  // not cost an entry, so the count is 2.
  answer.Body = R"({"RESULT":0,"ITEMLIST":[{"marketId":18446744073709551615,"props":null},{}],"more":1})";
  EXPECT_EQ(Run<Seq<MarketServiceClient::MarketItemModel>>(market.GetItems({}, "", "a b", 2, {}, {}, "한"), Count), "ok 2");
  // Null and empty filters leave no trace in the query, and text is escaped as UTF-8 bytes. Page 1
  // is left out as well, as the next request shows.
  EXPECT_EQ(asked, "GET /items subCategory=a%20b&page=2&classId=%ED%95%9C");
  answer.Body = R"({"result":0})";
  EXPECT_EQ(Run<Seq<MarketServiceClient::MarketItemModel>>(market.GetItems({}, {}, {}, 1, {}, {}, {}), Count), "ok 0");
  EXPECT_EQ(asked, "GET /items ");
  answer.Body = R"({"result":-3,"message":"closed"})";
  EXPECT_EQ(Run<Seq<MarketServiceClient::MarketItemModel>>(market.GetMyItems(), Count), "GetMyItems market service error - -3 : closed");
}

TEST_F(MarketTest, TradingResolvesWithAStatusCode) {
  const auto write = [](const MarketServiceClient::UpdateItemResponse& r) {
    return Format("{0} {1} {2}", r.StatusCode, r.CurrentMoney, r.ItemIdx);
  };
  const auto registerItem = [&](int result) {
    // Doubled braces are literal ones for Format. The money is 2^32 - 1, which comes out as -1 in
    // CurrentMoney.
    answer.Body = Format(R"({{"result":{0},"message":"m","CurrentGameMoney":4294967295,"ItemId":9}})", result);
    return Run<MarketServiceClient::UpdateItemResponse>(market.RegisterItem(1, 2, 3, 4, 5), write);
  };
  EXPECT_EQ(registerItem(0), "ok Ok -1 9");
  EXPECT_EQ(
      asked,
      R"(POST /items {"action":null,"marketId":0,"accountId":0,"characterId":1,"itemId":2,"itemClassId":3,"amount":4,"sellPrice":5})");
  // A refusal with a known code still resolves and logs nothing. The unknown code 3 resolves too,
  // as Unknown, but leaves a line in the log.
  EXPECT_EQ(registerItem(-6), "ok NotFoundItem -1 9");
  EXPECT_TRUE(log.empty());
  EXPECT_EQ(registerItem(3), "ok Unknown -1 9");
  EXPECT_EQ(log, std::vector<std::string>{"PostItems error - Unknown : m"});

  const auto update = [&](const char* action, int result) {
    answer.Body = Format(R"({{"result":{0},"ItemId":9,"CurrentGameMoney":7,"ChangeMoney":false}})", result);
    return Run<MarketServiceClient::UpdateItemResponse>(market.UpdateItem(action, 42, 1), write);
  };
  // With ChangeMoney false the 7 is not taken over and the money is 0. The refusals below give -1
  // and item 0.
  EXPECT_EQ(update("buyAll", 0), "ok Ok 0 9");
  EXPECT_EQ(asked.substr(0, 14), "PUT /items/42 ");
  // The meaning of a code depends on the action: -3 is DoNotSelf when buying but NotFoundItem when
  // cancelling. Actions are case-sensitive, so "BuyAll" ends as Unknown despite result 0.
  EXPECT_EQ(update("buySome", -3), "ok DoNotSelf -1 0");
  EXPECT_EQ(update("cancel", -3), "ok NotFoundItem -1 0");
  EXPECT_EQ(update("BuyAll", 0), "ok Unknown -1 0");
}

TEST_F(MarketTest, EveryRequestSettlesAndTheQueueGoesOn) {
  const auto write = [](const Market::Interfaces::ExpireItemsResponse& r) { return std::to_string(r.Results.size()); };
  const auto expire = [&] { return Run<Market::Interfaces::ExpireItemsResponse>(market.ExpireItems({5}), write); };
  answer = {204, ""};
  EXPECT_EQ(expire(), "ExpireItems statuscode error - NoContent");
  answer = {200, R"({"result":1,"Results":[{"ErrorMessage":"gone"},{"ErrorMessage":""},{}]})"};
  // A result of 1 does not reject here, and one of the three entries is not counted.
  EXPECT_EQ(expire(), "ok 2");
  answer.Body = "<html>";
  EXPECT_NE(expire().substr(0, 2), "ok");
  // The answer is still "<html>", yet Cheat resolves with false where ExpireItems rejects.
  EXPECT_EQ(Run<bool>(market.Cheat("x", {}), [](const bool& ok) { return std::to_string(ok); }), "ok 0");

  // A new address while a request is under way, and one where nobody answers.
  answer.Body = "{}";
  const auto first = market.ExpireItems({1});
  // One pump puts the first request under way before the address changes, so it must still get its
  // answer from the old server.
  market.ProcessWebRequests();
  market.Initialize("http://127.0.0.1:1");
  const auto second = market.ExpireItems({2});
  EXPECT_EQ(Run<Market::Interfaces::ExpireItemsResponse>(first, write), "ok 0");
  EXPECT_NE(Run<Market::Interfaces::ExpireItemsResponse>(second, write).substr(0, 2), "ok");
  EXPECT_NE(log.back().find("ProcessWebRequests - "), std::string::npos);
}

}  // namespace
