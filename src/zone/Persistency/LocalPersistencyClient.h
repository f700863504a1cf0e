// The connection of the zone inside the client to the web game service. Frequent changes of the
// player's state are gathered and sent together, as a batch of commands; all other requests are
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
  // Another session.
  void Begin(const Str& accessToken) {
    AccessToken = accessToken;
    status_ = PersistencyStatus::Ready;
    isInDoubt_ = false;
  }
  // Without an elapsed time failed exchanges are repeated at once.
  bool Update(double elapsedTime = 0) override;
  // Sends everything that waits, and requests that follow from the answers, and closes. Returns the number of steps beyond the
  // first. Without a network it gives up at the first exchange.
  int32_t Drain();

  PersistencyStatus Status() override { return status_; }
  void Status(PersistencyStatus value) override { status_ = value; }
  // Not after commands without an answer: they may be stored already, and would count twice.
  void Reopen() override {
    if (!isInDoubt_) IPersistencyClient::Reopen();
  }
  ClientLib::Market::MarketServiceClient& Market() override { return _marketClient; }
  // Whether nothing waits and nothing is under way.
  bool IsIdle() const { return !exchange_ && _commandList.empty() && _requestQueue.empty(); }
  bool CommandResolved() const { return _commandList.empty() && _commandRequest.empty(); }
  int32_t CommandQueueCount() const { return static_cast<int32_t>(_commandList.size()); }
  int32_t RequestQueueCount() const { return static_cast<int32_t>(_requestQueue.size()); }

 private:
  using Settle = Func<void(std::string_view answer)>;
  using Fail = Func<void(const std::exception_ptr& error)>;
  struct HttpCommand {
    Web::CommandWrapper Command;
    Func<void()> UpdateRefValue;  // puts the newest values into the command, just before it is written
    Settle OnSuccess;             // its exceptions go to OnFailure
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
  // Sends a request, or handles an answer. False if the service couldn't be reached.
  bool Step();
  void SendCommands();
  void SendRequest();
  void HandleCommands(const WebRequestHelper::HttpResponse& response);
  void HandleRequest(const WebRequestHelper::HttpResponse& response);
  void Disconnect();

  PersistencyStatus status_{};
  bool isInDoubt_ = false;                                 // what this session's last commands have done
  std::vector<HttpCommand> _commandList, _commandRequest;  // waiting commands, and those of the batch under way
  std::deque<HttpRequest> _requestQueue;
  // The exchange of the batch if there is one, else of the first request.
  std::optional<WebRequestHelper::HttpExchange> exchange_;
  Web::RetryHelper retryHelper;
  WebRequestHelper::HttpClient _restClient;
  ClientLib::Market::MarketServiceClient _marketClient;
};

}  // namespace ZoneServerLib::Persistency::Local
