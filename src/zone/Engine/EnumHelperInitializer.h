// Reads the names of the enumerations that data rows use, so that no frame has to.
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
