// The HTTP client of the player market. Each operation queues one request and gives
// a promise; ProcessWebRequests, called in every frame, works on one at a time. Tests
// of the zone override what they answer themselves.
#pragma once

#include <deque>

#include "base/Func.h"
#include "base/Promise.h"
#include "services/Market/Records.h"
#include "services/WebRequestHelper/Http.h"

namespace ClientLib::Market {

ENUM(ELogLevel, int32_t, Debug, Error);

class MarketServiceClient {
 public:
  using MarketItemModel = ::Market::Interfaces::MarketItemModel;
  using UpdateItemResponse = ::Market::Interfaces::UpdateItemResponse;

  virtual ~MarketServiceClient() = default;

  // May be called again with another address. Headers set before are gone, queued
  // requests go to the new one. The prefix stands in front of every route.
  void Initialize(std::string_view serviceUrl, std::string_view prefixUri = {});
  // Every later request carries it; the same name twice gives it two values.
  void SetHeader(std::string_view header, std::string_view value);
  const Str& ServiceUrl() const { return serviceUrl_; }
  void ProcessWebRequests();

  // Empty texts, and pages below 2, are left out of the search.
  Promise<Seq<MarketItemModel>> GetItems(std::string_view familyName, std::string_view group, std::string_view subCategory, int32_t page,
                                         std::string_view orderby, std::string_view grade, std::string_view classId);
  virtual Promise<Seq<MarketItemModel>> GetMyItems();
  // These two resolve with a status code also when the service refuses.
  virtual Promise<UpdateItemResponse> RegisterItem(uint64_t charIdx, uint64_t itemIdx, int32_t itemClassId, int32_t amount,
                                                   int32_t sellPrice);
  // The action is "buyAll", "buySome" or "cancel".
  virtual Promise<UpdateItemResponse> UpdateItem(Str action, uint64_t marketId, int32_t amount);
  // Resolves with the listings that were taken back.
  virtual Promise<::Market::Interfaces::ExpireItemsResponse> ExpireItems(Seq<uint64_t> marketIds);
  virtual Promise<Seq<::Market::Interfaces::CalculateModel>> GetCalculate();
  virtual Promise<::Market::Interfaces::CalculateConsumeResponse> DeleteCalculate(Seq<uint64_t> calculateIds);
  Promise<bool> Cheat(Str cmd, Seq<Str> args);

  Func<void(ELogLevel, const Str&)> Log;  // else lines go to the standard output

 private:
  struct HttpRequest {
    const char* Caller;
    WebRequestHelper::HttpRequest Request;
    Func<void(std::string_view body)> Action;
    Func<void(const std::exception_ptr&)> Reject;
    enum class EState { Async, Await, Exception } State{};
    WebRequestHelper::HttpExchange Exchange;
  };

  template <class Result, class Read>
  Promise<Result> Ask(const char* caller, WebRequestHelper::Method method, std::string path, std::string query, std::string body,
                      Read read);
  template <class Answer, class List>
  Promise<List> AskList(const char* caller, std::string path, std::string query, List Answer::*list);
  template <class Answer>
  Answer Parse(std::string_view body);
  void LogError(const Str& text);

  Str serviceUrl_, prefix_;
  WebRequestHelper::HttpClient http_;
  std::deque<HttpRequest> queue_;
};

}  // namespace ClientLib::Market
