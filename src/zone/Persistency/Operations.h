// What the operations of the persistence client have in common. For their .cpp files.
#pragma once

#include "base/Json.h"
#include "base/Text.h"
#include "services/WebGameService/AllRecords.h"
#include "services/WebRequestHelper/RequestHelper.h"
#include "zone/Persistency/LocalPersistencyClient.h"

namespace ZoneServerLib::Persistency::Local {

using Self = LocalPersistencyClient;

// A command of the next batch. A refusal of the service rejects the promise with its text, unless the caller wants to
// check the answer itself.
template <class Command>
Promise<typename Command::Response> LocalPersistencyClient::Query(const Ref<Command>& command, const Func<void()>& refresh, bool checked) {
  const Promise<typename Command::Response> promise;
  AppendCommand({Web::CommandWrapper(command), refresh,
                 [promise, checked](std::string_view result) {
                   typename Command::Response answer;
                   Json::Decode(result, answer);
                   if (checked && !answer.Success) return promise.Reject(Error(answer.Error));
                   promise.Resolve(std::move(answer));
                 },
                 [promise](const std::exception_ptr& error) { promise.Reject(error); }});
  return promise;
}

// A request of its own. Resolves with whatever the service answers; an answer that isn't there rejects it with `none`.
template <class Request, class None>
Promise<typename Request::Answer> LocalPersistencyClient::Send(const Request& request, const None& none) {
  using Answer = typename Request::Answer;
  const Promise<Answer> promise;
  AppendRequest({WebRequestHelper::RequestHelper::GetRequest(request),
                 [promise, none](std::string_view body) {
                   if constexpr (std::is_void_v<Answer>) {
                     promise.Resolve();
                   } else {
                     body = Trim(body);
                     if (body.empty() || body == "null") throw none;
                     Answer answer;
                     Json::Decode(body, answer);
                     promise.Resolve(std::move(answer));
                   }
                 },
                 [promise](const std::exception_ptr& error) { promise.Reject(error); }});
  return promise;
}

}  // namespace ZoneServerLib::Persistency::Local
