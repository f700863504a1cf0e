// The engine's modules in the order in which they were added. They stay until the
// engine is gone.
#pragma once

#include <memory>
#include <vector>

#include "base/Func.h"
#include "base/Seq.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class GameEngine;

namespace Modules {

class ServerModuleManager {
 public:
  explicit ServerModuleManager(GameEngine& engine) : engine_(engine) {}

  void Push(std::shared_ptr<IServerModule> module);
  // The first module that the selector accepts, or null.
  Ptr<IServerModule> ProbeForModule(const Func<bool(IServerModule&)>& selector) const;
  Seq<Ptr<IServerModule>> CollectModules(const Func<bool(IServerModule&)>& selector) const;

  auto begin() const { return modules_.begin(); }
  auto end() const { return modules_.end(); }

 private:
  GameEngine& engine_;
  std::vector<std::shared_ptr<IServerModule>> modules_;
};

// Adds the modules that every engine has.
void PushAutoModules(ServerModuleManager& modules);

}  // namespace Modules

}  // namespace ZoneServerLib
