// The queue before the login, and what else its service is asked: the protocol's version and whether an account is valid.
#pragma once

#include <deque>

#include "base/Promise.h"
#include "client/Session/Client.h"
#include "rules/ServiceCommon/Services.h"
#include "rules/ServiceCommon/StringNames.h"
#include "services/WebGameService/Route.h"

namespace ClientLib {

// The answer to enrolment and polls.
struct WaitQueueResp {
  Str GameServiceUrl;
  int32_t WaitQueueLength{};
  ServiceCommon::StringNames::EWaitQueueState State{};
  Str Token;
  FIELDS(GameServiceUrl, WaitQueueLength, State, Token)
};
struct WaitQueueEnroll {
  NO_FIELDS
  WEB_ROUTE(POST, "/waitqueue/user", WaitQueueResp)
};
struct WaitQueueUpdate {
  Str Token;
  FIELDS(Token)
  WEB_ROUTE(POST, "/waitqueue/status", WaitQueueResp)
};

struct GetPacketVersion {
  struct Response {
    int32_t PacketVersion{};
    FIELDS(PacketVersion)
  };
  Str WorldName;
  FIELDS(WorldName)
  WEB_ROUTE(GET, "/packet/version", Response)
};

// Whether the publisher's account may log in.
struct WYQAValidation {
  struct Response {
    ENUM(ErrorCode, int32_t, None, AppVersionError, WyqTokenError, WyqTokenRequestFail, WyqTokenResponseException, WyqTokenRequestTimout);
    ErrorCode Error{};
    int32_t PacketVersion{};
    FIELDS(Error, PacketVersion)
  };
  Str WorldName;
  Ref<ServiceCommon::WYQAccountInfo> Wyqa;
  Str OsType;
  FIELDS(WorldName, Wyqa, OsType)
  WEB_ROUTE(POST, "/account/validate", Response)
};

// What lets the player in.
struct WaitQResult {
  Str token, gameServerUrl;
};

class WaitQueue {
 public:
  using EWaitQueueState = ServiceCommon::StringNames::EWaitQueueState;

  explicit WaitQueue(Client& client) : client_(client) {}

  void InitWaitQueue(const Str& url, const Str& worldName);
  // Resolves once the player is let in. For the same world it goes on with the place that it has.
  Promise<WaitQResult> DoWaitQueue(const Str& worldName);
  void CancelWaitQueue();
  EWaitQueueState State() const { return lastResp_ ? lastResp_->State : EWaitQueueState::None; }

  // These need InitWaitQueue.
  Promise<int32_t> WebReqPacketVersion();
  Promise<WYQAValidation::Response> WebReqWyqaValidation(const Ref<ServiceCommon::WYQAccountInfo>& account, const Str& osType);

  void Update();

 private:
  template <class Request, class MakeError>
  Promise<typename Request::Answer> Ask(const Request& request, const Str& worldHeader, MakeError makeError);
  template <class Request>
  Promise<WaitQueueResp> AskForPlace(const Request& request, const Str& worldName);
  void Poll();
  void Apply(const std::optional<WaitQueueResp>& resp);
  void Reject(const std::exception_ptr& error);
  void ProcessRequests();

  Client& client_;
  std::deque<Ref<Client::HttpRequest>> requests_;
  Promise<WaitQResult> outcome_ = nullptr;
  std::optional<WaitQueueResp> lastResp_;
  Str worldName_;
  bool isPolling_ = false;
  double nextPollTime_ = 0;  // on the boot clock
};

}  // namespace ClientLib
