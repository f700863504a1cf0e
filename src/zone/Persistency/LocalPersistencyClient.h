// The way of the zone inside the client to the web game service. Frequent changes of the
// player's state are gathered and sent together, as a batch of commands; all else is
// queued as single requests. One exchange is under way at a time, so the service gets
// everything in order.
#pragma once

#include <deque>
#include <vector>

#include "services/Market/MarketServiceClient.h"
#include "services/WebGameService/RetryHelper.h"
#include "services/WebRequestHelper/Http.h"
#include "zone/Contracts/IPersistencyClient.h"

namespace ZoneServerLib::Persistency::Local {

class LocalPersistencyClient final : public IPersistencyClient {
 public:
  LocalPersistencyClient();

  Str AccessToken;
  // Called once, with the access token, when an exchange fails for good.
  Func<void(const Str& accessToken)> DisconnectAction;

  // May be called again, for another user or other addresses.
  void SetWebClient(const Str& secretKey, const Str& baseUrl, const Str& marketUrl, const Str& worldName);
  // Without an elapsed time nothing waits before it is tried again.
  bool Update(double elapsedTime = 0) override;
  // Sends what waits and what the answers lead to, and closes. Gives the number of steps that it took beyond the
  // first. Without a network it gives up at the first exchange.
  int32_t Drain();

  PersistencyStatus Status() override { return status_; }
  void Status(PersistencyStatus value) override { status_ = value; }
  ClientLib::Market::MarketServiceClient& Market() override { return _marketClient; }
  // Nothing waits, nothing is under way.
  bool IsIdle() const { return !exchange_ && _commandList.empty() && _requestQueue.empty(); }
  bool CommandResolved() const { return _commandList.empty() && _commandRequest.empty(); }
  int32_t CommandQueueCount() const { return static_cast<int32_t>(_commandList.size()); }
  int32_t RequestQueueCount() const { return static_cast<int32_t>(_requestQueue.size()); }

 private:
  using Settle = Func<void(std::string_view answer)>;
  using Fail = Func<void(const std::exception_ptr& error)>;
  struct HttpCommand {
    Web::CommandWrapper Command;
    Func<void()> UpdateRefValue;  // takes the newest values into the command, just before it is written
    Settle OnSuccess;             // what it throws goes to OnFailure
    Fail OnFailure;
  };
  struct HttpRequest {
    WebRequestHelper::HttpRequest Request;
    Settle OnSuccess;
    Fail OnFailure;
  };

  void Post(const DTOAttribute::Kv7DTOAttribute& route, const void* request, const Str& none, const Reply& reply) override;
  void Post(const Web::CommandWrapper& command, const Func<void()>& refresh, bool checked, const Reply& reply) override;
  void AppendCommand(HttpCommand&& cmd);
  void AppendRequest(HttpRequest&& request);
  // Sends, or handles an answer. False if the service couldn't be reached.
  bool Step();
  void SendCommands();
  void SendRequest();
  void HandleCommands(const WebRequestHelper::HttpResponse& response);
  void HandleRequest(const WebRequestHelper::HttpResponse& response);
  void Disconnect();

  PersistencyStatus status_{};
  std::vector<HttpCommand> _commandList, _commandRequest;  // those that wait, those under way
  std::deque<HttpRequest> _requestQueue;
  // Of the batch if there is one, else of the first request.
  std::optional<WebRequestHelper::HttpExchange> exchange_;
  Web::RetryHelper retryHelper;
  WebRequestHelper::HttpClient _restClient;
  ClientLib::Market::MarketServiceClient _marketClient;
};

}  // namespace ZoneServerLib::Persistency::Local
