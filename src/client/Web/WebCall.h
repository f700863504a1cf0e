// The common shape of a request to the web game service: it fills a record, and the answer changes the client's model
// before the promise tells of it.
#pragma once

#include "base/Json.h"
#include "base/Promise.h"
#include "client/Web/WebRequests.h"
#include "services/WebRequestHelper/RequestHelper.h"

namespace ClientLib {

enum class Feedback : bool { No, Yes };

// Without a look at the access token: for the requests that get one.
template <class Request, class Apply>
Promise<typename Request::Answer> WebCallUnchecked(Client& client, const Request& request, Apply apply, Feedback feedback = Feedback::No) {
  using Answer = typename Request::Answer;
  const Promise<Answer> promise;
  const auto call = Ref<Client::HttpRequest>::New();
  call->Request = WebRequestHelper::RequestHelper::GetRequest(request);
  call->OnSuccess = [promise, apply](Client& receiver, const Str& body) {
    Answer answer;
    Json::Decode(body, answer);
    apply(receiver, answer);
    promise.Resolve(answer);
  };
  call->OnFailure = [promise](const std::exception_ptr& error) { promise.Reject(error); };
  call->isFeedback = feedback == Feedback::Yes;
  client.AppendRequest(call);
  return promise;
}

// `apply` takes the client and the answer. Its exceptions reject the promise. Throws UnAuthorizedException without an access token.
template <class Request, class Apply>
Promise<typename Request::Answer> WebCall(Client& client, const Request& request, Apply apply, Feedback feedback = Feedback::No) {
  client.UnAuthorizedIfThrow();
  return WebCallUnchecked(client, request, apply, feedback);
}
template <class Request>
Promise<typename Request::Answer> WebCall(Client& client, const Request& request, Feedback feedback = Feedback::No) {
  return WebCall(
      client, request, [](Client&, const typename Request::Answer&) {}, feedback);
}

}  // namespace ClientLib
