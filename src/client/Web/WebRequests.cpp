/*
 * Sends the client's requests to the web game service one at a time and hands each answer to the
 * request's callbacks. WebCall appends to the queue, and ProcessWebRequests, called repeatedly,
 * sends the head, waits for its answer without blocking, and then completes, retries or fails it.
 * A logout goes past the queue and holds it back until it is answered. The session poll is an
 * ordinary queued request whose events update the guild data and the notice key before listeners
 * hear of them. InitWebClient has to come first, since without an HTTP client nothing is sent.
 */
#include "client/Web/WebRequests.h"

#include <deque>

#include "base/EnumInfo.h"
#include "base/Promise.h"
#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/Market/MarketOperations.h"
#include "client/Session/Exceptions.h"
#include "client/Session/Globals.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/GuildRequests.h"
#include "client/Web/WebCall.h"
#include "client/World/FieldObject.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "rules/ServiceCommon/ExpireTime.h"
#include "services/WebGameService/RetryHelper.h"

namespace ClientLib {

using Logger::Log::Info;
using Logger::Log::Warn;
using WebGameService::Contracts::Models::UserEvent;
using WebRequestHelper::HttpStatusCode;
using WebRequestHelper::ResponseStatus;
constexpr auto LogError = [](std::string_view logger, std::string_view format, const auto&... args) {
  Logger::Log::Error(logger, format, args...);
};

namespace {

constexpr int32_t kTimeoutMilliseconds = 5000;
// Only the threshold for a warning; the queue has no upper limit.
constexpr size_t kManyRequests = 50;

// Set rather than Add, because a retried request is stamped again before each new attempt.
void AddTimeStamp(WebRequestHelper::HttpRequest& request) { request.Headers.Set("TimeStamp", DateTime::UtcNow().ToString("s")); }

}  // namespace

// Sending one request and reading its answer.

void Client::HttpRequest::Send(const WebRequestHelper::HttpClient& http) {
  State = CommandState::Waiting;
  exchange_ = http.Send(Request);
}

// Blocks until the answer is there and then takes it over. A request that was never sent returns
// at once and stays unanswered.
void Client::HttpRequest::Wait() {
  if (State == CommandState::Waiting) exchange_.Wait();
  IsAnswered();
}

// The response is moved out of the exchange exactly once per sending: the change to Dispatch keeps
// later calls away from the emptied exchange.
bool Client::HttpRequest::IsAnswered() {
  if (State == CommandState::Waiting && exchange_.Done()) {
    Response = std::move(exchange_.Response());
    State = CommandState::Dispatch;
  }
  return State == CommandState::Dispatch;
}

Str Client::HttpRequest::StatusName() const { return EnumName(Response.StatusCode); }

// True only if OnSuccess ran to its end. An ApplicationException is just logged, while any other
// exception goes to OnFailure.
bool Client::HttpRequest::Succeed(Client& client) {
  try {
    OnSuccess(client, Response.Content);
    return true;
  } catch (const Exceptions::ApplicationException& error) {
    Warn("Client", "{0}", error.what());
  } catch (...) {
    Fail(std::current_exception());
  }
  return false;
}

void Client::HttpRequest::Fail(const std::exception_ptr& error) const {
  if (OnFailure) OnFailure(error);
}

void Client::HttpRequest::FailFinally() const {
  // The transport's own message comes first; the status text serves only when there is none.
  const Str description = Response.ErrorMessage.empty() ? Response.StatusDescription : Response.ErrorMessage;
  Fail(std::make_exception_ptr(Exceptions::WebRequestException(description, Response.StatusCode)));
}

// The queue.

struct Client::WebState {
  // Empty until InitWebClient, so each use has to check it.
  std::optional<WebRequestHelper::HttpClient> http;
  // The front request is the one under way; those behind it haven't been sent.
  std::deque<Ref<HttpRequest>> queue;
  WebGameService::Contracts::RetryHelper retry;
  double nextSessionRequestTime = 0;                     // on the boot clock
  Str noticeKey;                                         // of the last notice, for the next poll
  std::optional<WebRequestHelper::HttpExchange> logout;  // under way: nothing else is sent before its answer
};

// WebState is complete only in this source file, so it has to be created here.
Ref<Client::WebState> Client::NewWebState() { return Ref<WebState>::New(); }

void Client::InitWebClient(const Str& url, const Str& worldName) {
  Globals::WebGameServiceUrl = url;
  // A second call replaces the whole HTTP client, and the access token goes with the old one. The
  // queue stays.
  auto& http = web_->http.emplace(std::string(url));
  http.TimeoutMilliseconds = kTimeoutMilliseconds;
  http.DefaultHeaders.Add("Connection", "close");
  http.DefaultHeaders.Add("World", std::string(worldName));
}

// Goes past the queue, so the caller itself has to follow the request with Wait or IsAnswered.
// False means that there is no HTTP client yet. In test mode the request stays Created, so Wait
// doesn't block and no answer comes.
bool Client::HttpRequest::SendAtOnce(Client& client) {
  if (!client.web_->http) return false;
  AddTimeStamp(Request);
  if (client.IsTestMode())
    State = CommandState::Created;
  else
    Send(*client.web_->http);
  return true;
}

Str Client::WebServiceUrl() const { return web_->http ? Str(web_->http->BaseUrl) : Str(); }
Str Client::MarketServiceUrl() const { return Market->Address(); }
int32_t Client::WebRequestQueueCount() const { return static_cast<int32_t>(web_->queue.size()); }

Str Client::AccessToken() const {
  return web_->http && !web_->http->Authenticator.AccessToken.empty() ? Str(web_->http->Authenticator.AccessToken) : Str();
}

// An empty or null token also takes the client back to the NONE mode; any other one puts it into
// BARRACK.
void Client::SetAccessToken(const Str& token) {
  if (web_->http) web_->http->Authenticator.AccessToken = token;
  Mode(token.empty() ? ServerMode::NONE : ServerMode::BARRACK);
}

// Clears the token only. Unlike SetAccessToken it leaves the mode as it is.
void Client::SetOnWebStateNull() {
  if (web_->http) web_->http->Authenticator.AccessToken.clear();
}

// Listeners of OnWebState hear of it before the exception leaves, so they are told even if the
// caller swallows it.
void Client::UnAuthorizedIfThrow() const {
  if (IsAuthorized()) return;
  const Str message = "ClientLib WebClient is unauthorized";
  OnWebState(message);
  throw Exceptions::UnAuthorizedException(message);
}

void Client::AppendRequest(const Ref<HttpRequest>& request) {
  // Checked before the new request is added: with 51 waiting, the 52nd is the first to warn.
  if (web_->queue.size() > kManyRequests) Warn("Client", "The Client has too many requests. {0}", web_->queue.size());
  web_->queue.push_back(request);
}

// Waits for the logout under way, if there is one, and frees its place. ProcessWebRequests calls
// it only once the answer is there, but WebReqAccountLogout may block here. A failed logout is
// logged and nothing more.
void Client::HttpRequest::FinishLogout(Client& client) {
  auto& logout = client.web_->logout;
  if (!logout) return;
  logout->Wait();
  const WebRequestHelper::HttpResponse& response = logout->Response();
  if (response.StatusCode != HttpStatusCode::OK) LogError("WebClient", "WebReqLogoutError {0}", response.ErrorMessage);
  logout.reset();
}

void Client::ProcessWebRequests(double elapsedTime) {
  WebState& web = *web_;
  if (isTestMode_) return web.queue.clear();  // they count as sent, and are never answered
  if (web.logout && !web.logout->Done()) return;
  HttpRequest::FinishLogout(*this);
  // HasRetryDelay comes first so that it gets the elapsed time even while the queue is empty.
  if (web.retry.HasRetryDelay(elapsedTime) || web.queue.empty()) return;
  if (!web.http) {
    LogError("ClientLib.ProcessWebRequests", "ProcessWebRequests: _clientToWebGameServ is null");
    return;
  }

  // A counted reference of its own: callbacks may empty the queue through ExitWeb, and the request
  // must outlive that.
  const Ref<HttpRequest> head = web.queue.front();
  if (head->State == HttpRequest::CommandState::Created) {
    AddTimeStamp(head->Request);
    try {
      head->Send(*web.http);
      return;
    } catch (const std::exception& error) {
      LogError("ClientLib", "ProcessWebRequests-Create {0}", error.what());
      // Send has already set Waiting, though no exchange exists to ask. A made-up error response
      // and the Dispatch state let the failure take the same way as a lost answer, retries
      // included.
      head->Response = {.Status = ResponseStatus::Error, .ErrorMessage = error.what()};
      head->State = HttpRequest::CommandState::Dispatch;
    }
  }
  if (!head->IsAnswered()) return;

  // A request stays in the queue while its callbacks run, and leaves it however they end. They may end the session, and the queue too.
  struct Leave {
    std::deque<Ref<HttpRequest>>* queue;
    const Ref<HttpRequest>& head;
    ~Leave() {
      // Compares with the head, because callbacks may have cleared the queue and added a new
      // request, which mustn't be removed in its place. A null queue means that the request stays
      // for a retry.
      if (queue && !queue->empty() && queue->front() == head) queue->pop_front();
    }
  } leave{&web.queue, head};

  const WebRequestHelper::HttpResponse& response = head->Response;
  const Str resource = head->Request.Resource, method = EnumName(head->Request.Method);
  if (response.StatusCode == HttpStatusCode::OK) {
    web.retry.ResetRetry();
    // Raised only if the callback went through; false tells an ordinary answer from a logout,
    // which passes true.
    if (head->Succeed(*this)) OnWebReqResponded(false);
    return;
  }

  // No status at all, 404, 401 and transport errors are worth another try. Anything else, such as
  // a 400 or a 500, is taken as the service's final word and fails at once.
  const bool isTransient = response.StatusCode == HttpStatusCode{} || response.StatusCode == HttpStatusCode::NotFound ||
                           response.StatusCode == HttpStatusCode::Unauthorized || response.Status == ResponseStatus::None ||
                           response.Status == ResponseStatus::Error || response.Status == ResponseStatus::TimedOut;
  if (!isTransient) {
    LogError("Client", "{0} - {1},{2} - StatusCode : ", response.StatusDescription, resource, method);
    // A plain Error without the status code, unlike the WebRequestException of FailFinally.
    head->Fail(std::make_exception_ptr(Error(Format("HttpStatus is not OK. {0}", response.StatusDescription))));
    OnNoticeWebState(head->StatusName());
    return;
  }
  if (web.retry.TryRetry(resource, method)) {
    // Still at the front and Created again, so it is sent anew before the requests behind it once
    // the retry delay is over.
    head->State = HttpRequest::CommandState::Created;
    leave.queue = nullptr;
    LogError("ProcessWebRequests", "Retry [{0}]{1}", method, resource);
    return;
  }
  LogError("Client", "{0} - {1},{2}  ({3}, {4})", response.StatusDescription, resource, method, response.StatusCode, response.Status);
  (head->isFeedback ? OnWebState : OnNoticeWebState)(head->StatusName());
  // The retries are used up. The token goes before the failure callbacks run, so whatever they do
  // next finds a client without one.
  SetOnWebStateNull();
  head->FailFinally();
}

void Client::WebReqAccountLogout() {
  Info("Client", "WebReqUserLogout");
  if (web_->http) {
    auto request = WebRequestHelper::RequestHelper::GetRequest(WebGameService::Contracts::AccountLogout());
    AddTimeStamp(request);
    // There is room for one logout only, so an earlier one has to be finished before its place is
    // taken.
    HttpRequest::FinishLogout(*this);  // the last one
    web_->logout = web_->http->Send(std::move(request));
  }
  // Only after the sending, so that the logout request still goes out with the token set.
  SetAccessToken(nullptr);
  OnWebReqResponded(true);
}

// The logout comes first, while the token is still there; the requests left over are failed
// afterwards.
void Client::ExitWeb() {
  if (IsAuthorized()) WebReqAccountLogout();
  // Requests in the queue belong to this login: they fail, so that their callers hear of it.
  const auto left = std::exchange(web_->queue, {});
  // The queue has been swapped for an empty one by now, so callbacks can append requests without
  // disturbing the loop over the old ones.
  if (left.empty()) return;
  // A delay earned by the old requests mustn't hold up the next login.
  web_->retry.ResetRetry();
  for (const Ref<HttpRequest>& request : left)
    if (request->State != HttpRequest::CommandState::Dispatch)  // else its callbacks are running
      request->Fail(std::make_exception_ptr(Exceptions::WebRequestException("The session has ended.", HttpStatusCode{})));
}

// The poll.

void Client::ProcessWebSessionPooling() {
  WebState& web = *web_;
  const double now = Util::Time::GetBootTime(), interval = ServiceCommon::ExpireTime::SessionUpdate.TotalSeconds();
  if (!IsAuthorized() || now < web.nextSessionRequestTime) return;
  // Set before the answer, so that the following calls don't queue further polls. If this one
  // fails, the next still comes after one interval.
  web.nextSessionRequestTime = now + interval;

  const WebGameService::Contracts::AccountSessionPooling request{.NoticeKey = web.noticeKey};
  WebCall(*this, request, [interval](Client& client, const auto& answer) {
    client.ApplySessionEvents(answer.UserEvents);
    // Counts again from the answer. With an interval of 60 seconds, a poll sent at 100 and
    // answered at 103 is followed by one at 163, not 160.
    client.web_->nextSessionRequestTime = Util::Time::GetBootTime() + interval;
  }).Catch([this](const std::exception& error) {
    if (IsAuthorized()) LogError("Client_Web", "WebReqSessionEvents error - {0}", error.what());  // else nobody polls any more
  });
}

// Applies the events in the order given and hands the whole batch to OnSessionEventHandler last,
// so its listeners see the changes made directly here. A null list doesn't reach them, an empty
// one does.
void Client::ApplySessionEvents(const Seq<WebGameService::Contracts::Models::UserEventData>& events) {
  using Events::GuildChangeEventArgs;
  if (events.IsNull()) return;
  for (const auto& [event, extra] : events) {
    PlaySeqLog::Debug(Format("[세션이벤트] {0}, {1}", event, extra));
    switch (event) {
      case UserEvent::GUILD_ADD_BUFF:
        ReqZoneGuildReload(*this, PKS_CZ_GUILD_RELOAD::EReloadType::BUFF);
        break;
      case UserEvent::GUILD_JOIN_ACCEPTED:
        // The empty text stands for the player's own guild. The zone and the listeners are told
        // only after the answer has replaced the guild in the model; an answer without a guild
        // name is passed over.
        WebReqGuildInfo(*this, "").Then([this](const WebGameService::Contracts::GetGuildInfoResponse& answer) {
          if (answer.GuildInfo.Name.empty()) return;
          ReqZoneGuildReload(*this, PKS_CZ_GUILD_RELOAD::EReloadType::INFO);
          OnChangeGuildInfo({GuildChangeEventArgs::EType::Refresh});
        });
        break;
      case UserEvent::GUILD_MEMBER_DISMISSED:
        // Cleared on the spot, without asking the service, and before the listeners are told. The
        // character, if there is one, carries its own copy of the name and the emblem, so both are
        // reset too.
        FamilyData->Guild = {};
        if (Player) {
          Player->GuildName("");
          Player->GuildEmblemIdx(-1);
        }
        ReqZoneGuildReload(*this, PKS_CZ_GUILD_RELOAD::EReloadType::INFO);
        OnChangeGuildInfo({GuildChangeEventArgs::EType::Refresh});
        break;
      case UserEvent::GUILD_JOIN_REQUETED:
        OnChangeGuildInfo({GuildChangeEventArgs::EType::Update});
        break;
      case UserEvent::GUILD_MEMBER_CHANGE:
        OnChangeGuildInfo({GuildChangeEventArgs::EType::MemberReload});
        break;
      case UserEvent::NOTICE:
        // The key is the text before the first comma: "17,text" gives "17", and without a comma
        // the whole text is taken. An empty text keeps the last key, which the next poll sends
        // back.
        if (!extra.empty()) web_->noticeKey = extra.view().substr(0, extra.view().find(','));
        break;
      default:
        break;
    }
  }
  OnSessionEventHandler(events);
}

}  // namespace ClientLib
