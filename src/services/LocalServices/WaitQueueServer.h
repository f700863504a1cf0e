// The stand-in for the service that players meet first: it tells the protocol's version, checks accounts, and lets players in one by one.
#pragma once

#include <mutex>

#include "base/Func.h"
#include "services/LocalServices/HttpServer.h"
#include "services/WebGameService/WaitQueue.h"

namespace LocalServices {

class WaitQueueServer {
 public:
  // How it treats those who ask: tests change it.
  struct Manner {
    int32_t Places = 3;  // before a new player
    int32_t PacketVersion;
    ServiceCommon::StringNames::EWaitQueueState Refusal{};                     // of those who come, if it is one
    WebGameService::Contracts::WYQAValidation::Response::ErrorCode Account{};  // of those who are checked
    int32_t Status = 200;                                                      // of all answers
    Manner();
  };

  // Whom it lets in, it sends to that web game service.
  explicit WaitQueueServer(std::string gameServiceUrl);
  std::string Url() const { return server_.Url(); }
  void Behave(const Manner& manner);

 private:
  HttpServer::Answer Handle(const HttpServer::Request& request);

  const std::string gameServiceUrl_;
  std::mutex mutex_;
  Manner manner_;
  HttpServer server_;  // last: its thread uses the rest
};

}  // namespace LocalServices
