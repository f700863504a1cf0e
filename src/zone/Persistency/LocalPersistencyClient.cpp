/*
 * Queues requests and commands for the web game service and sends them with one exchange under way
 * at a time. The two Post methods wrap a call with its callbacks and append it; Update then calls
 * Step, which either takes in a finished answer or starts the next exchange. Waiting requests go
 * first, one by one, and then all waiting commands go as one batch. The callbacks run inside Step
 * and may append more or drain the client, so the handlers take their entries out of the shared
 * queues before calling them. Drain empties everything at the end.
 */
#include "zone/Persistency/LocalPersistencyClient.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Json.h"
#include "base/Text.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/AllRecords.h"
#include "services/WebGameService/Routes.h"
#include "services/WebRequestHelper/RequestHelper.h"

namespace ZoneServerLib::Persistency::Local {

using WebRequestHelper::HttpResponse;
using WebRequestHelper::HttpStatusCode;

namespace {

constexpr char kLogger[] = "LocalPersistencyClient";
constexpr char kCommandsPath[] = "persistency/commands";
// Only a limit for a warning; the entry is still queued. The size is checked before the entry goes
// in, so the warning starts with the 52nd.
constexpr size_t kMany = 50;

std::exception_ptr MakeError(const Str& message) { return std::make_exception_ptr(Error(message)); }
std::exception_ptr ClosedError() { return MakeError("client has closed"); }

Str DescriptionOf(const HttpResponse& response) {
  return response.StatusDescription.empty() ? response.ErrorMessage : response.StatusDescription;
}

std::string TimeStamp() { return DateTime::UtcNow().ToString("s"); }

// Log texts for the three cases in Append. {0} is the entry's name in the first two and the length
// of the queue in `many`.
struct Texts {
  const char *closing, *closed, *many;
};

// While closing, entries are still taken, because Drain goes on sending until nothing is left.
// Once closed, the entry fails at once, so its callback runs before this returns.
template <class Queue>
void Append(PersistencyStatus status, Queue& queue, typename Queue::value_type&& entry, std::string_view name, const Texts& texts) {
  if (status == PersistencyStatus::Closing) Logger::Log::Info(kLogger, texts.closing, name);
  if (status == PersistencyStatus::Closed) {
    Logger::Log::Error(kLogger, texts.closed, name);
    return entry.OnFailure(ClosedError());
  }
  if (queue.size() > kMany) Logger::Log::Warn(kLogger, texts.many, queue.size());
  queue.push_back(std::move(entry));
}

}  // namespace

LocalPersistencyClient::LocalPersistencyClient() {
  _marketClient.Log = [](ClientLib::Market::ELogLevel level, const Str& text) {
    constexpr char kMarketLogger[] = "MarketServiceClient";
    if (level == ClientLib::Market::ELogLevel::Error) {
      // The text goes in as an argument, so braces in it aren't read as placeholders.
      Logger::Log::Error(kMarketLogger, "{0}", text);
    } else {
      Logger::Log::Debug(kMarketLogger, "{0}", text);
    }
  };
}

// Has to come before the first exchange, as the address, the token and the World header are taken
// from the client set up here.
void LocalPersistencyClient::SetWebClient(const Str& secretKey, const Str& baseUrl, const Str& marketUrl, const Str& worldName) {
  _restClient.BaseUrl = baseUrl;
  _restClient.Authenticator.AccessToken = secretKey;
  _restClient.DefaultHeaders.Set("World", std::string(worldName));
  _marketClient.Initialize(marketUrl);
}

void LocalPersistencyClient::Post(const DTOAttribute::Kv7DTOAttribute& route, const void* request, const Str& none, const Reply& reply) {
  // Looks the route up by its address, so `route` must be the very object that the table points
  // to, not an equal copy.
  const auto info = std::ranges::find(Web::Routes(), &route, &Web::RouteInfo::Route);
  AppendRequest({WebRequestHelper::RequestHelper::GetRequest(route, *info->Request, request),
                 [this, &route, none, reply, answer = info->Answer](std::string_view body) {
                   reply.Resolve([&](void* to) {
                     // A blank body or a bare null is no answer. It fails with the caller's text
                     // if there is one, instead of passing as an empty result.
                     if (const auto text = Trim(body); text.empty() || text == "null") throw none.IsNull() ? NullError() : NullError(none);
                     Json::Decode(body, *answer, to);
                   });
                   // The player has left: later failures no longer disconnect it.
                   if (&route == &Web::CharacterNotifyLeave::Route) DisconnectAction = nullptr;
                 },
                 reply.Reject});
}

void LocalPersistencyClient::Post(const Web::CommandWrapper& command, const Func<void()>& refresh, bool checked, const Reply& reply) {
  AppendCommand({command, refresh,
                 [checked, reply, &answer = command.Answer()](std::string_view result) {
                   Web::CommonResult outcome;
                   if (checked) Json::Decode(result, outcome);
                   // With `checked`, a command that the service refused rejects with the service's
                   // own error text. Without it the caller gets the answer as it is and must look
                   // at its outcome itself.
                   if (checked && !outcome.Success) return reply.Reject(MakeError(outcome.Error));
                   reply.Resolve([&](void* to) { Json::Decode(result, answer, to); });
                 },
                 reply.Reject});
}

void LocalPersistencyClient::AppendCommand(HttpCommand&& cmd) {
  // The name may point into cmd. That holds because Append moves the entry only after its last use
  // of the name.
  const std::string_view name = cmd.Command.Name();
  Append(status_, _commandList, std::move(cmd), name,
         {"AppendCommand warn - Client is Closing. {0} ", "AppendCommand error - Client has Closed. {0}",
          "Persistency has too many commands. {0} "});
}

void LocalPersistencyClient::AppendRequest(HttpRequest&& request) {
  const Str path = request.Request.Resource;
  Append(status_, _requestQueue, std::move(request), path,
         {"AppenRequest warn - Client has Closing. {0} ", "AppenRequest error - Client has Closed. {0}",
          "Persistency has too many requests. {0} "});
}

bool LocalPersistencyClient::Update(double elapsedTime) {
  // During a retry delay nothing moves, not even the market's requests.
  if (retryHelper.HasRetryDelay(elapsedTime)) return false;
  Step();
  _marketClient.ProcessWebRequests();
  // True once the client is closed and has nothing left to do.
  return status_ == PersistencyStatus::Closed && IsIdle();
}

int32_t LocalPersistencyClient::Drain() {
  // Cleared first, so that failures while closing don't disconnect the player.
  DisconnectAction = nullptr;
  status_ = PersistencyStatus::Closing;
  int32_t steps = 0;
  for (; !IsIdle(); ++steps) {
    // Blocks until the answer is there. One request and one command thus take four steps: send and
    // handle, twice. Retry delays aren't waited for here.
    if (exchange_) exchange_->Wait();
    if (Step()) continue;
    // Set before the callbacks run, so that what they append fails at once and can't keep the loop
    // going.
    status_ = PersistencyStatus::Closed;
    // Emptied before the loop, because the callbacks may come back to this list.
    for (const HttpCommand& command : std::exchange(_commandList, {})) command.OnFailure(ClosedError());
    for (const HttpRequest& request : std::exchange(_requestQueue, {})) request.OnFailure(ClosedError());
  }
  status_ = PersistencyStatus::Closed;
  return steps;
}

// Does one thing per call: waits, handles or sends. False means that an exchange ended without
// completing, which makes Drain give up on the rest.
bool LocalPersistencyClient::Step() {
  if (exchange_) {
    if (!exchange_->Done()) return true;
    const HttpResponse response = std::move(exchange_->Response());
    // Freed before the handlers run, since a callback may drain this client and that needs room
    // for a new exchange.
    exchange_.reset();
    // A filled _commandRequest is the sign that the exchange was a batch. It must therefore be
    // empty while a single request is under way.
    _commandRequest.empty() ? HandleRequest(response) : HandleCommands(response);
    return response.Status == WebRequestHelper::ResponseStatus::Completed;
  }
  if (!_requestQueue.empty()) {
    SendRequest();
  } else if (!_commandList.empty()) {
    SendCommands();
  }
  return true;
}

// Calls DisconnectAction only once, not for the failures that follow.
void LocalPersistencyClient::Disconnect() {
  if (const auto action = std::exchange(DisconnectAction, nullptr)) action(AccessToken);
}

// The batch of commands.

void LocalPersistencyClient::SendCommands() {
  // Commands appended from now on wait for the next batch.
  _commandRequest = std::exchange(_commandList, {});
  WebRequestHelper::HttpRequest request{.Method = WebRequestHelper::Method::POST, .Resource = kCommandsPath};
  request.Headers.Add("TimeStamp", TimeStamp());
  request.ContentType = "application/json";
  for (const HttpCommand& command : _commandRequest) {
    try {
      // Lets a command that has waited take over the latest values, as the experience save does.
      // If that throws, the rest of the batch still goes out.
      if (command.UpdateRefValue) command.UpdateRefValue();
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "{0} goes out as it was built. {1}", command.Command.Name(), error.what());
    }
    // Builds a JSON array: the bracket before the first command, a comma before the others, as in
    // [a,b,c].
    request.Body += request.Body.empty() ? '[' : ',';
    request.Body += Json::Encode(command.Command);
  }
  request.Body += ']';
  exchange_ = _restClient.Send(std::move(request));
}

void LocalPersistencyClient::HandleCommands(const HttpResponse& response) {
  // The callbacks may append commands, or even drain this client.
  std::vector<HttpCommand> batch = std::exchange(_commandRequest, {});
  const auto fail = [&](size_t first, const Str& message) {
    for (size_t i = first; i < batch.size(); ++i) batch[i].OnFailure(MakeError(message));
  };

  if (response.StatusCode != HttpStatusCode::OK) {
    const Str description = DescriptionOf(response);
    Logger::Log::Error(kLogger, "{0} - {1},{2}", description, kCommandsPath, Format("{0} - Dispatch", kCommandsPath));
    // Without a completed response it isn't known whether the service carried out the batch.
    isInDoubt_ |= response.Status != WebRequestHelper::ResponseStatus::Completed;
    fail(0, Format("command queue request is not success. {0}", description));
    return Disconnect();
  }

  Seq<Str> results;
  try {
    Json::Decode(response.Content, results);
  } catch (const FormatError&) {
    // Null marks a body that can't be read. An empty list is different: it means that no command
    // was answered, and those may be tried again.
    results = nullptr;
  }
  const auto mismatch = [&](size_t first) {
    Logger::Log::Error(kLogger, "Miss-match value of Command and Result {0},{1}", batch.size(), results.size());
    fail(first, "miss match value of command and responses");
  };
  if (results.IsNull() || results.size() > batch.size()) return mismatch(0);

  for (size_t i = 0; i < results.size(); ++i) {
    try {
      // A null result fails just its own command; the loop goes on with the others.
      if (results[i].IsNull()) ThrowNull();
      batch[i].OnSuccess(results[i]);
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "Command dispatch error {0},{1}", batch[i].Command.Name(), error.what());
      batch[i].OnFailure(std::current_exception());
    }
  }
  if (results.size() == batch.size()) return retryHelper.ResetRetry();
  // The service has stored only the commands that it answered.
  if (!retryHelper.TryRetry()) return mismatch(results.size());
  // Example: 5 commands and 3 results. The first 3 are done, and the other 2 go back to the front
  // of the list, ahead of commands added meanwhile, so the order is kept. Their values are renewed
  // when they are sent again.
  batch.erase(batch.begin(), batch.begin() + results.size());
  Logger::Log::Warn(kLogger, "Command is Dropped. {0}, {1}", batch.size(), retryHelper.ToString());
  _commandList.insert(_commandList.begin(), std::move_iterator(batch.begin()), std::move_iterator(batch.end()));
}

// Single requests.

void LocalPersistencyClient::SendRequest() {
  auto& request = _requestQueue.front().Request;
  // Set and not Add, because a repeated request already has the stamp of its last try. The request
  // stays at the front of the queue until its answer is handled.
  request.Headers.Set("TimeStamp", TimeStamp());
  exchange_ = _restClient.Send(request);
}

void LocalPersistencyClient::HandleRequest(const HttpResponse& response) {
  const Str path = _requestQueue.front().Request.Resource, method = EnumName(_requestQueue.front().Request.Method);
  const bool isBusy = response.StatusCode == HttpStatusCode::RequestTimeout || response.StatusCode == HttpStatusCode::ServiceUnavailable;
  // The request is still at the front, so returning is enough to have it sent again before the
  // others. When no retry is left, it fails below like any other status.
  if (isBusy && retryHelper.TryRetry(path, method)) {
    Logger::Log::Warn(kLogger, "Request is Dropped. {0}", retryHelper.ToString());
    return;
  }
  // Taken out before the callbacks, which may append requests or drain the queue.
  const HttpRequest request = std::move(_requestQueue.front());
  _requestQueue.pop_front();
  if (response.StatusCode == HttpStatusCode::OK) {
    retryHelper.ResetRetry();
    try {
      request.OnSuccess(response.Content);
    } catch (const std::exception&) {
      // An answer that can't be used fails this request alone and doesn't disconnect the player.
      request.OnFailure(std::current_exception());
    }
    return;
  }
  const Str description = DescriptionOf(response);
  Logger::Log::Error(kLogger, "{0} - {1},{2}", description, path, method);
  request.OnFailure(MakeError(Format("HttpStatus is not OK. {0}", description)));
  Disconnect();
}

}  // namespace ZoneServerLib::Persistency::Local
