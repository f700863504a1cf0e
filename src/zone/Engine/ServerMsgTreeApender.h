// The background module of a dedicated server. It wakes every 30 seconds and has
// nothing to do yet.
#pragma once

#include "base/Event.h"
#include "zone/Engine/BackgroundLoop.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Modules {

class ServerMsgTreeApender final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override {
    afterInit_ = engine.AfterInit.Subscribe([this] { loop_.Start([](const std::stop_token&) { return 30.0; }); });
    beforeExit_ = engine.BeforeExit.Subscribe([this] { loop_.Stop(); });
  }

 private:
  BackgroundLoop loop_;
  Subscription afterInit_, beforeExit_;
};

}  // namespace ZoneServerLib::Modules
