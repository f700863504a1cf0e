// The stand-in for the service that players meet first: it tells the protocol's version, checks accounts, and lets players in one by one.
#pragma once

#include <mutex>

#include "base/Func.h"
#include "services/LocalServices/HttpServer.h"
#include "services/WebGameService/WaitQueue.h"

namespace LocalServices {

class WaitQueueServer {
 public:
  // How it treats clients: tests change it.
  struct Manner {
    int32_t Places = 3;  // before a new player
    int32_t PacketVersion;
    ServiceCommon::StringNames::EWaitQueueState Refusal{};                     // the answer to clients that enter, if it is a refusal
    WebGameService::Contracts::WYQAValidation::Response::ErrorCode Account{};  // the answer to clients that are checked
    int32_t Status = 200;                                                      // of all answers
    Manner();
  };

  // Clients that it lets in get the address of that web game service.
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
