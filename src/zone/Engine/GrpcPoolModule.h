// The addresses of the other daemons' remote-call endpoints in a world that runs on
// several, as a configuration service lists them.
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "zone/Contracts/IServerModule.h"
#include "zone/Engine/BackgroundLoop.h"

namespace ZoneServerLib::Modules {

class GrpcPoolModule final : public IServerModule {
 public:
  // In seconds.
  struct Waits {
    double refresh = 5, retry = 1;
  };

  // Without scaleOut it does nothing.
  GrpcPoolModule(std::string configServerUri, std::string worldName, bool scaleOutFlag, Waits waits = {5, 1});
  void OnAdded(GameEngine& engine) override;
  // From any thread.
  std::vector<std::string> GrpcList() const;

 private:
  double Refresh(const std::stop_token& stop);

  const std::string configServerUri_, worldName_;
  const bool scaleOutFlag_;
  const Waits waits_;
  mutable std::mutex lock_;
  std::vector<std::string> addresses_;
  BackgroundLoop loop_;  // the last member: it ends before the others do
};

}  // namespace ZoneServerLib::Modules
