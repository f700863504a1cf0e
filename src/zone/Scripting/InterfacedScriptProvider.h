// The catalogue of scripts: all classes that are registered with SCRIPT.
#pragma once

#include <map>
#include <unordered_map>

#include "base/Event.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Scripting {

class InterfacedScriptProvider final : public IServerModule, public IScriptProvider {
 public:
  // Finds nothing before the engine has started.
  void OnAdded(GameEngine& engine) override;
  Ptr<const ScriptClass> GetScriptFunc(std::string_view category, std::string_view className) override;
  Seq<Ptr<const ScriptClass>> GetScriptFuncs(std::string_view category) override;

 private:
  struct Category {
    Seq<Ptr<const ScriptClass>> classes{empty};
    std::unordered_map<std::string_view, const ScriptClass*> byName;
  };

  void Init();

  std::map<std::string_view, Category> categorizedTypes;
  Subscription initializing_;
};

}  // namespace ZoneServerLib::Scripting
