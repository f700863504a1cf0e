// One request to a web service. Those to the web game service go out one after the other, each once the one before is
// answered and applied.
#pragma once

#include "client/Session/Client.h"
#include "services/WebRequestHelper/Http.h"

namespace ClientLib {

struct Client::HttpRequest {
  // Still to be sent, or again; on its way; answered.
  ENUM(CommandState, int32_t, Created, Waiting, Dispatch);

  WebRequestHelper::HttpRequest Request;
  Func<void(Client&, const Str& body)> OnSuccess;         // after an answer with status 200
  Func<void(const std::exception_ptr& error)> OnFailure;  // when it has failed for good
  bool isFeedback = false;                                // the player waits for it: see OnWebState

  CommandState State{};
  WebRequestHelper::HttpResponse Response{};

  void Send(const WebRequestHelper::HttpClient& http);
  // Past the queue, and only once. False without a service. Nobody answers in test mode.
  bool SendAtOnce(Client& client);
  void Wait();
  // The service hears of a logout while frames go on. A program that makes no more frames waits here for the answer, or for the timeout.
  static void FinishLogout(Client& client);
  // Whether there is an answer.
  bool IsAnswered();
  Str StatusName() const;
  // Runs OnSuccess. Its exceptions go to OnFailure, except an ApplicationException; false in both cases.
  bool Succeed(Client& client);
  void Fail(const std::exception_ptr& error) const;
  // Fails with the error in the answer.
  void FailFinally() const;

 private:
  WebRequestHelper::HttpExchange exchange_{};
};

}  // namespace ClientLib
