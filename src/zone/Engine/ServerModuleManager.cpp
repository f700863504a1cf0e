/*
 * Owns the engine's modules and finds them by a predicate, in the order in which they were added.
 * Push stores a module and then lets it attach itself to the engine through OnAdded.
 * PushAutoModules fills the manager from a fixed table of factory functions, one module at a time,
 * so a lookup made in an early module's OnAdded doesn't see the later ones.
 */
#include "zone/Engine/ServerModuleManager.h"

#include "foundation/Logger/Log.h"
#include "zone/Console/CheatHandlerModule.h"
#include "zone/Engine/EnumHelperInitializer.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/MapFog.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Quests/PlayWikiLookupModule.h"
#include "zone/Requests/IncomingPacketValidator.h"

namespace ZoneServerLib::Modules {

void ServerModuleManager::Push(std::shared_ptr<IServerModule> module) {
  // Refers to the module, not to its slot, so it stays valid if OnAdded pushes another module and
  // the vector grows.
  IServerModule& added = *modules_.emplace_back(std::move(module));
  added.OnAdded(engine_);
}

Ptr<IServerModule> ServerModuleManager::ProbeForModule(const Func<bool(IServerModule&)>& selector) const {
  for (auto& module : modules_)
    if (selector(*module)) return module.get();
  return {};
}

Seq<Ptr<IServerModule>> ServerModuleManager::CollectModules(const Func<bool(IServerModule&)>& selector) const {
  Seq<Ptr<IServerModule>> found{empty};
  for (auto& module : modules_)
    if (selector(*module)) found.Add(module.get());
  return found;
}

namespace {

struct AutoModule {
  const char* name;
  std::shared_ptr<IServerModule> (*create)();
};
// Gives each class a plain function of the same signature, which the constexpr table can hold.
template <class T>
std::shared_ptr<IServerModule> Create() {
  return std::make_shared<T>();
}

// The modules' handlers for the engine's events run in this order.
constexpr AutoModule kAutoModules[] = {
    {"CheatHandlerModule", Create<CheatHandlerModule>},
    {"EnumHelperInitializer", Create<EnumHelperInitializer>},
    {"FieldMapFogManager", Create<FieldMapFogManager>},
    {"IncomingPacketValidator", Create<IncomingPacketValidator>},
    {"LookupModule", Create<LookupModule>},
    {"PlayWikiLookupModule", Create<PlayWikiLookupModule>},
};

}  // namespace

void PushAutoModules(ServerModuleManager& modules) {
  for (auto& [name, create] : kAutoModules) {
    std::shared_ptr<IServerModule> module;
    // Covers construction only: a module that fails here is logged and left out, while an
    // exception from OnAdded leaves the whole loop.
    try {
      module = create();
    } catch (const std::exception&) {
      Logger::Log::Error("GameEngine", "Auto Module {0} could not be instantiated. Maybe it is missing default constructor.", name);
      continue;
    }
    modules.Push(std::move(module));
  }
}

}  // namespace ZoneServerLib::Modules
