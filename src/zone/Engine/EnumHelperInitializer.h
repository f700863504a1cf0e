// Reads the names of the enumerations that data rows use at the start, not during a frame.
#pragma once

#include "base/Event.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules {

class EnumHelperInitializer final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;

 private:
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
