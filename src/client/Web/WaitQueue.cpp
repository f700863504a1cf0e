/*
 * Gets the player a place in the queue before the login and polls until the service lets the
 * player in, over a request queue separate from the client's. Nothing moves unless Update is
 * called repeatedly: it first sends or reads the request at the head, then acts on the status that
 * the last poll left in lastResp_. DoWaitQueue enrols, Poll renews the status with the token, and
 * outcome_ carries the result to the caller. The version and account checks share the request
 * queue but not the waiting state.
 */
#include "client/Web/WaitQueue.h"

#include <algorithm>

#include "base/Json.h"
#include "client/Session/Exceptions.h"
#include "client/Session/Globals.h"
#include "client/Web/WebRequests.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Time.h"
#include "services/WebRequestHelper/RequestHelper.h"

namespace ClientLib {

using namespace Exceptions;
using WebRequestHelper::HttpStatusCode;
using WebRequestHelper::ResponseStatus;

namespace {

// Placeholders {0} to {2} are the status description, the resource and the method; further
// arguments start at {3}.
void LogError(std::string_view format, const Client::HttpRequest& request, const auto&... more) {
  Logger::Log::Error("Client", format, request.Response.StatusDescription, request.Request.Resource, request.Request.Method, more...);
}

// Between two polls: half a second for each hundred players in the queue, 1 to 5 in all.
double PollInterval(int32_t waitQueueLength) { return std::clamp(waitQueueLength / 100 * 0.5, 1.0, 5.0); }

}  // namespace

// Only stores the values. The address is read at each send, so a later call also redirects
// requests that are queued but not yet sent.
void WaitQueue::InitWaitQueue(const Str& url, const Str& worldName) {
  Globals::WaitQueueServiceUrl = url;
  Globals::WorldName = worldName;
}

// Requests.

template <class Request, class MakeError>
Promise<typename Request::Answer> WaitQueue::Ask(const Request& request, const Str& worldHeader, MakeError makeError) {
  // Copies of a promise share one state: the callbacks settle the same promise that the caller
  // gets.
  const Promise<typename Request::Answer> promise;
  const auto call = Ref<Client::HttpRequest>::New();
  call->Request = WebRequestHelper::RequestHelper::GetRequest(request);
  // A null header text means no World header at all, as for the packet version, whose request
  // names the world itself.
  if (!worldHeader.IsNull()) call->Request.Headers.Add("World", std::string(worldHeader));
  call->OnSuccess = [promise](Client&, const Str& body) {
    typename Request::Answer answer;
    Json::Decode(body, answer);
    promise.Resolve(answer);
  };
  // makeError turns whatever went wrong, a failed decoding included, into the exception type that
  // this caller promises.
  call->OnFailure = [promise, makeError](const std::exception_ptr& error) { promise.Reject(makeError(error)); };
  requests_.push_back(call);
  return promise;
}

// Rethrows the error to learn its type and status. For example, a 406 becomes InvalidWorldError
// and a 403 NotServiceTime; any other status or exception ends as InternalError.
template <class Request>
Promise<WaitQueueResp> WaitQueue::AskForPlace(const Request& request, const Str& worldName) {
  return Ask(request, worldName,
             [worldName](const std::exception_ptr& error) {
               try {
                 std::rethrow_exception(error);
               } catch (const WebRequestException& answer) {
                 if (answer.StatusCode == HttpStatusCode::NotAcceptable)
                   return WaitQRequestFailException(Format("NotFoundWorld:{0}", worldName), EWaitQueueState::InvalidWorldError);
                 if (answer.StatusCode == HttpStatusCode::Forbidden)
                   return WaitQRequestFailException("NotServiceTime", EWaitQueueState::NotServiceTime);
               } catch (...) {
               }
               return WaitQRequestFailException("Fail", EWaitQueueState::InternalError);
             })
      .Then([](const auto& status) { return WaitQueueResp{status}; });
}

Promise<int32_t> WaitQueue::WebReqPacketVersion() {
  if (Globals::WorldName.empty())
    return Promise<int32_t>::Rejected(InvalidOperationError("Not initialized worldName. Invoke InitWaitQueue function."));
  return Ask(GetPacketVersion{Globals::WorldName}, nullptr, [](const auto&) { return PacketVersionCheckException("Fail"); })
      .Then([](const GetPacketVersion::Response& answer) { return answer.PacketVersion; });
}

Promise<WYQAValidation::Response> WaitQueue::WebReqWyqaValidation(const Ref<ServiceCommon::WYQAccountInfo>& account, const Str& osType) {
  if (Globals::WorldName.empty())
    return Promise<WYQAValidation::Response>::Rejected(InvalidOperationError("Not initialized worldName. Invoke InitWaitQueue function."));
  return Ask(WYQAValidation{Globals::WorldName, account, osType}, Globals::WorldName,
             [](const auto&) { return PacketVersionCheckException("Fail"); });
}

// Takes one step per call: it sends the head, or reads its answer in a later call. Requests
// therefore go out strictly one after another, and an unanswered head holds back the rest.
void WaitQueue::ProcessRequests() {
  if (requests_.empty()) return;
  const Ref<Client::HttpRequest> head = requests_.front();
  if (head->State == Client::HttpRequest::CommandState::Created) {
    // This client has none of the default headers, timeout or token that InitWebClient sets up, so
    // Ask has to add what a request needs.
    const WebRequestHelper::HttpClient http{std::string(Globals::WaitQueueServiceUrl)};
    head->Send(http);
    return;
  }
  if (!head->IsAnswered()) return;
  // Taken off before the callbacks run, since they can queue new requests, as the answer to an
  // enrolment does with Poll. The local reference keeps the request alive.
  requests_.pop_front();

  const WebRequestHelper::HttpResponse& response = head->Response;
  if (response.StatusCode == HttpStatusCode::OK) {
    head->Succeed(client_);
  } else if (response.StatusCode == HttpStatusCode::NotFound) {
    LogError("Not found Error Status {0} - {1},{2}", *head);
    // A 404 with a JSON body counts as a real answer and is decoded like a 200. The type is
    // compared as a whole, so a value with a charset appended wouldn't match.
    if (response.ContentType == "application/json") {
      head->Succeed(client_);
    } else {
      head->Fail(std::make_exception_ptr(Error("invalid content type")));
    }
  } else if (response.StatusCode == HttpStatusCode{} || response.StatusCode == HttpStatusCode::Unauthorized ||
             response.Status == ResponseStatus::None || response.Status == ResponseStatus::Error) {
    LogError("Define Error Status {0} - {1},{2}  ({3}, {4})", *head, response.StatusCode, response.Status);
    (head->isFeedback ? client_.OnWebState : client_.OnNoticeWebState)(head->StatusName());
    // In spite of its name this clears the access token of the web game service's client.
    client_.SetOnWebStateNull();
    head->FailFinally();
  } else if (response.StatusCode == HttpStatusCode::RequestTimeout) {
    LogError("{0} - {1},{2} - retry", *head);
    // Back to Created and to the front, so that the next call sends it again ahead of the requests
    // behind it.
    head->State = Client::HttpRequest::CommandState::Created;
    requests_.push_front(head);
  } else {
    LogError("Unknown Define Error {0} - {1},{2} - StatusCode : ", *head);
    // The status code has to travel with the exception, because AskForPlace tells a wrong world
    // from a closed service by it.
    head->Fail(
        std::make_exception_ptr(WebRequestException(Format("HttpStatus is not OK. {0}", response.StatusDescription), response.StatusCode)));
  }
}

// Waiting.

Promise<WaitQResult> WaitQueue::DoWaitQueue(const Str& worldName) {
  const Promise<WaitQResult> outcome;
  outcome_ = outcome;
  if (worldName_ == worldName && (State() == EWaitQueueState::KeepWait || State() == EWaitQueueState::StartWait)) {
    Poll();
    return outcome;
  }
  // Without a status Update stays idle and State() is None until the enrolment is answered;
  // otherwise the old token would be polled for the new world.
  lastResp_.reset();
  worldName_ = worldName;
  AskForPlace(WaitQueueEnroll(), worldName)
      .Done(
          [this, outcome](const WaitQueueResp& resp) {
            if (resp.State == EWaitQueueState::StartWait) {
              lastResp_ = resp;
              // Poll sets isPolling_ at once, which keeps Update from seeing StartWait, a state
              // that it would reject.
              Poll();
            } else if (resp.State == EWaitQueueState::EndWait) {
              // The enrolment itself can let the player in; then no poll is ever made.
              outcome.Resolve({resp.Token, resp.GameServiceUrl});
            } else {
              outcome.Reject(WaitQRequestFailException("Fail", resp.State));
            }
            // The pointer is good only during the call. Listeners get null when a request has
            // failed.
            client_.OnWaitResp(&resp);
          },
          [this, outcome](const std::exception_ptr& error) {
            client_.OnWaitResp(nullptr);
            lastResp_.reset();
            outcome.Reject(error);
          });
  return outcome;
}

// Needs lastResp_, whose token stands for the place in the queue. The failure callback keeps the
// promise of this moment, so it rejects that one even if DoWaitQueue has set another since.
void WaitQueue::Poll() {
  isPolling_ = true;
  AskForPlace(WaitQueueUpdate{lastResp_->Token}, worldName_)
      .Done(
          [this](const WaitQueueResp& resp) {
            lastResp_ = resp;
            isPolling_ = false;
            client_.OnWaitResp(&resp);
          },
          [this, outcome = outcome_](const std::exception_ptr& error) {
            lastResp_.reset();
            isPolling_ = false;
            client_.OnWaitResp(nullptr);
            outcome.Reject(error);
          });
}

void WaitQueue::CancelWaitQueue() {
  // A settled outcome_ is what stops the polling in Update. The status and the world's name stay,
  // so a later DoWaitQueue for the same world can go on with the same token.
  if (!outcome_.IsNull() && lastResp_) outcome_.Reject(WaitQCancelException("Stop WaitQueue Manually"));
  // Drops every listener, so they must subscribe again before the next wait.
  client_.OnWaitResp.Clear();
}

void WaitQueue::Update() {
  // Runs even when nobody waits, because the version and account requests depend on it too.
  ProcessRequests();
  const double now = Util::Time::GetBootTime();
  if (isPolling_ || !lastResp_ || outcome_.IsNull() || !outcome_.IsPending() || now < nextPollTime_) return;
  // A copy, since the last branch resets lastResp_ and still needs the state for its error.
  const WaitQueueResp last = *lastResp_;
  if (last.State == EWaitQueueState::EndWait) {
    outcome_.Resolve({last.Token, last.GameServiceUrl});
  } else if (last.State == EWaitQueueState::KeepWait) {
    Poll();
  } else {
    lastResp_.reset();
    outcome_.Reject(WaitQRequestFailException(Format("WaitQueueRequest Invalid - {0}", last.State), last.State));
    return;
  }
  // Uses the length from before the poll just queued. With 750 players, 750 / 100 gives 7 in whole
  // numbers, so the next step waits 3.5 seconds; an EndWait that arrives earlier is also acted on
  // only then.
  nextPollTime_ = now + PollInterval(last.WaitQueueLength);
}

}  // namespace ClientLib
