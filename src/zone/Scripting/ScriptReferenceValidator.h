// Compares the scripts that data rows name with the registered ones, and logs names without a match.
#pragma once

#include <set>
#include <typeindex>

#include "base/Event.h"
#include "base/Seq.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Modules {

// The classes that other scripts in the list derive from.
std::set<std::type_index> BasesOf(const Seq<Ptr<const Scripting::ScriptClass>>& scripts);

// Logs each script that a buff, an ability, a skill, an item or an NPC names but that is missing.
void WarnOfMissingScripts(IScriptProvider& scripts);

// Checks all references, in both directions. For an engine that checks its data: the game's own runs without this module.
class ScriptReferenceValidator final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;

 private:
  void EngineOnAfterInit() const;

  GameEngine* _engine = nullptr;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
