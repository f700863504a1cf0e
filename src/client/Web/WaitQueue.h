// The queue before the login, and what else its service is asked: the protocol's version and whether an account is valid.
#pragma once

#include <deque>

#include "base/Promise.h"
#include "client/Session/Client.h"
#include "services/WebGameService/WaitQueue.h"

namespace ClientLib {

using WebGameService::Contracts::GetPacketVersion, WebGameService::Contracts::WaitQueueEnroll, WebGameService::Contracts::WaitQueueUpdate,
    WebGameService::Contracts::WYQAValidation;

struct WaitQueueResp : WebGameService::Contracts::WaitQueueStatus {};

// The answer that lets the player in.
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
