// A part of the engine that can be left out or replaced. Modules are found by what
// they implement: see GameEngine::ProbeForModule.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IServerModule {
 public:
  virtual ~IServerModule() = default;

  // The engine is still being built: only keep a reference and subscribe to its events here.
  virtual void OnAdded(GameEngine& engine) {}
};

}  // namespace ZoneServerLib::Contracts
