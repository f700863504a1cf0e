// Compares the scripts that data rows name with those that there are, and logs what has no
// match. For an engine that checks its data: the game's own runs without this module.
#pragma once

#include "base/Event.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules {

class ScriptReferenceValidator final : public IServerModule {
 public:
  void OnAdded(IGameEngine& engine) override;

 private:
  void EngineOnAfterInit() const;

  IGameEngine* _engine = nullptr;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
