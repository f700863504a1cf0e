#include "services/Market/MarketServiceClient.h"

#include <cstdio>

#include "base/EnumInfo.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Text.h"

namespace ClientLib::Market {

using namespace ::Market::Interfaces;
using WebRequestHelper::Method;
using enum EMarketServiceStatusCode;

namespace {

// The meaning of the service's results 0, -1, -2 and so on.
constexpr EMarketServiceStatusCode kRegister[] =
    {Ok,           AmountZero,         SellPriceZero, NotFoundFamily,     NotFoundCharacter, NotFoundItem,
     NotFoundItem, ShortageStackCount, NotFoundItem,  AlreadyStoreMarket, ShortageMoney,     TooManyStoreMarket},
                                   kBuy[] = {Ok,           NotFoundFamily, NotFoundMarket, DoNotSelf,      NotFoundItem,   NotFoundItem,
                                             NotFoundItem, ShortageMoney,  NotFoundMarket, OverDailyPrice, NotFoundMarket, NotFoundItem},
                                   kCancel[] = {Ok, NotFoundFamily, NotFoundMarket, NotFoundItem, NotFoundItem, NotFoundItem};

template <size_t N>
EMarketServiceStatusCode Convert(const EMarketServiceStatusCode (&table)[N], int32_t result) {
  return result <= 0 && result > -static_cast<int32_t>(N) ? table[-result] : Unknown;
}

EMarketServiceStatusCode ConvertUpdate(std::string_view action, int32_t result) {
  if (action == "buyAll" || action == "buySome") return Convert(kBuy, result);
  return action == "cancel" ? Convert(kCancel, result) : Unknown;
}

}  // namespace

void MarketServiceClient::Initialize(std::string_view serviceUrl, std::string_view prefixUri) {
  serviceUrl_ = serviceUrl;
  prefix_ = prefixUri;
  // Routes begin with "/", so they take the place of any path in the address.
  const size_t host = serviceUrl.find("://");
  const size_t path = serviceUrl.find('/', host == serviceUrl.npos ? 0 : host + 3);
  http_ = WebRequestHelper::HttpClient(std::string(serviceUrl.substr(0, path)));
  SetHeader("Connection", "close");
  SetHeader("Accept", "application/json");
}

void MarketServiceClient::SetHeader(std::string_view header, std::string_view value) {
  http_.DefaultHeaders.Add(std::string(header), std::string(value));
}

void MarketServiceClient::LogError(const Str& text) {
  if (Log) return Log(ELogLevel::Error, text);
  std::puts(Format("[{0}] {1} : {2}", ELogLevel::Error, "MarketServiceClient", text).c_str());
}

void MarketServiceClient::ProcessWebRequests() {
  if (queue_.empty()) return;
  // Callbacks may queue requests; references to others of a deque stay good.
  HttpRequest& head = queue_.front();
  const auto fail = [&](const Str& error) {
    LogError(Format("ProcessWebRequests - {0}", error));
    head.State = HttpRequest::EState::Exception;
    head.Reject(std::make_exception_ptr(Error(error)));
  };
  switch (head.State) {
    case HttpRequest::EState::Async:
      if (serviceUrl_.IsNull()) return fail("The client has no address yet.");
      head.State = HttpRequest::EState::Await;
      head.Exchange = http_.Send(std::move(head.Request));
      return;
    case HttpRequest::EState::Await: {
      if (!head.Exchange.Done()) return;
      const auto& response = head.Exchange.Response();
      if (response.Status != WebRequestHelper::ResponseStatus::Completed) return fail(response.ErrorMessage);
      if (response.StatusCode == WebRequestHelper::HttpStatusCode::OK) {
        head.Action(response.Content);
      } else {
        LogError(Format("{0} StatusCode error - {1}", head.Caller, response.StatusCode));
        head.Reject(std::make_exception_ptr(Error(Format("{0} statuscode error - {1}", head.Caller, response.StatusCode))));
      }
      break;
    }
    case HttpRequest::EState::Exception:
      break;
  }
  queue_.pop_front();
}

template <class Result, class Read>
Promise<Result> MarketServiceClient::Ask(const char* caller, Method method, std::string path, std::string query, std::string body,
                                         Read read) {
  HttpRequest request{.Caller = caller};
  request.Request.Method = method;
  request.Request.Resource = prefix_.empty() ? std::move(path) : Replace(Format("/{0}/{1}", prefix_, path), "//", "/");
  request.Request.Query = std::move(query);
  if (!body.empty()) {
    request.Request.Body = std::move(body);
    request.Request.ContentType = "application/json; charset=utf-8";
  }
  Promise<Result> promise;
  request.Action = [promise, read](std::string_view content) {
    try {
      promise.Resolve(read(content));
    } catch (...) {
      promise.Reject(std::current_exception());
    }
  };
  request.Reject = [promise](const std::exception_ptr& error) { promise.Reject(error); };
  queue_.push_back(std::move(request));
  return promise;
}

template <class Answer>
Answer MarketServiceClient::Parse(std::string_view body) {
  try {
    Answer answer{};
    Json::Decode(body, answer);
    return answer;
  } catch (const std::exception& error) {
    LogError(error.what());
    throw;
  }
}

template <class Answer, class List>
Promise<List> MarketServiceClient::AskList(const char* caller, std::string path, std::string query, List Answer::*list) {
  return Ask<List>(caller, Method::GET, std::move(path), std::move(query), {}, [this, caller, list](std::string_view body) {
    const Answer answer = Parse<Answer>(body);
    if (answer.result == 0) return answer.*list;
    LogError(answer.message);
    throw Error(Format("{0} market service error - {1} : {2}", caller, answer.result, answer.message));
  });
}

auto MarketServiceClient::GetItems(std::string_view familyName, std::string_view group, std::string_view subCategory, int32_t page,
                                   std::string_view orderby, std::string_view grade, std::string_view classId)
    -> Promise<Seq<MarketItemModel>> {
  std::string query;
  const auto add = [&](std::string_view name, std::string_view value) {
    if (!value.empty()) query += Format("{0}{1}={2}", query.empty() ? "" : "&", name, Json::PercentEncoded(value));
  };
  add("familyName", familyName);
  add("group", group);
  add("subCategory", subCategory);
  if (page > 1) add("page", std::to_string(page));
  add("orderby", orderby);
  add("grade", grade);
  add("classId", classId);
  return AskList("GetItems", std::string(MarketUrl::Item), query, &ItemGetModel::ItemList);
}

auto MarketServiceClient::GetMyItems() -> Promise<Seq<MarketItemModel>> {
  return AskList("GetMyItems", Format("{0}/mine", MarketUrl::Item), {}, &ItemGetModel::ItemList);
}

Promise<Seq<CalculateModel>> MarketServiceClient::GetCalculate() {
  return AskList("GetCalculate", std::string(MarketUrl::Calculate), {}, &CalculateGetModel::CalculateList);
}

auto MarketServiceClient::RegisterItem(uint64_t charIdx, uint64_t itemIdx, int32_t itemClassId, int32_t amount, int32_t sellPrice)
    -> Promise<UpdateItemResponse> {
  ItemRequest request;
  request.characterId = charIdx;
  request.itemId = itemIdx;
  request.itemClassId = static_cast<uint32_t>(itemClassId);
  request.amount = static_cast<uint32_t>(amount);
  request.sellPrice = static_cast<uint32_t>(sellPrice);
  return Ask<UpdateItemResponse>("RegisterItem", Method::POST, std::string(MarketUrl::Item), {}, Json::Encode(request),
                                 [this](std::string_view body) {
                                   const auto answer = Parse<ItemResponseModel>(body);
                                   const auto code = Convert(kRegister, answer.result);
                                   if (code == Unknown) LogError(Format("PostItems error - {0} : {1}", code, answer.message));
                                   return UpdateItemResponse{.MarketIdx = answer.MarketId,
                                                             .SellerIdx = answer.SellerId,
                                                             .CurrentMoney = static_cast<int32_t>(answer.CurrentGameMoney),
                                                             .ChangeMoney = true,
                                                             .ItemIdx = answer.ItemId,
                                                             .StatusCode = code};
                                 });
}

auto MarketServiceClient::UpdateItem(Str action, uint64_t marketId, int32_t amount) -> Promise<UpdateItemResponse> {
  ItemRequest request;
  request.action = action;
  request.marketId = marketId;
  request.amount = static_cast<uint32_t>(amount);
  return Ask<UpdateItemResponse>("UpdateItem", Method::PUT, Format("{0}/{1}", MarketUrl::Item, marketId), {}, Json::Encode(request),
                                 [this, action](std::string_view body) {
                                   const auto answer = Parse<ItemResponseModel>(body);
                                   const auto code = ConvertUpdate(action, answer.result);
                                   if (code != Ok) {
                                     LogError(Format("PutItems error - {0} : {1}", code, answer.message));
                                     return UpdateItemResponse{.CurrentMoney = -1, .StatusCode = code};
                                   }
                                   return UpdateItemResponse{
                                       .MarketIdx = answer.MarketId,
                                       .SellerIdx = answer.SellerId,
                                       .CurrentMoney = answer.ChangeMoney ? static_cast<int32_t>(answer.CurrentGameMoney) : 0,
                                       .ChangeMoney = answer.ChangeMoney,
                                       .ItemIdx = answer.ItemId,
                                       .MailId = answer.MailId,
                                       .StatusCode = code};
                                 });
}

Promise<ExpireItemsResponse> MarketServiceClient::ExpireItems(Seq<uint64_t> marketIds) {
  return Ask<ExpireItemsResponse>("ExpireItems", Method::PUT, Format("{0}/expire", MarketUrl::Item), {},
                                  Json::Encode(ItemExpireRequest{marketIds}), [this](std::string_view body) {
                                    const auto answer = Parse<ExpireItemsResponse>(body);
                                    if (answer.result != 0) LogError(Format("ExpireItems error - {0}", answer.message));
                                    ExpireItemsResponse expired;
                                    for (auto& result : answer.Results) {
                                      if (result.ErrorMessage.empty()) {
                                        expired.Results.Add(result);
                                      } else {
                                        LogError(Format("\tExpireItems error - {0}", result.ErrorMessage));
                                      }
                                    }
                                    return expired;
                                  });
}

Promise<CalculateConsumeResponse> MarketServiceClient::DeleteCalculate(Seq<uint64_t> calculateIds) {
  return Ask<CalculateConsumeResponse>("DeleteCalculate", Method::POST, Format("{0}/consume", MarketUrl::Calculate), {},
                                       Json::Encode(CalculateRequest{calculateIds}),
                                       [this](std::string_view body) { return Parse<CalculateConsumeResponse>(body); });
}

Promise<bool> MarketServiceClient::Cheat(Str cmd, Seq<Str> args) {
  return Ask<bool>("Cheat", Method::POST, Format("{0}/cheat", MarketUrl::Test), {}, Json::Encode(CheatRequest{cmd, args}),
                   [this](std::string_view body) {
                     try {
                       return Parse<bool>(body);
                     } catch (const std::exception&) {
                       return false;
                     }
                   });
}

}  // namespace ClientLib::Market
