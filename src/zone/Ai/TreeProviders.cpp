/*
 * Fills the prototype store of BTObjectManager with behaviour trees when the engine raises
 * Initializing, and gives out instances by name. OnAdded only subscribes; the loading waits for
 * that event. ZelkorBTProvider parses texts and can reload changed files from a watched folder,
 * driven by the engine's AfterUpdate. FileSystemBTProvider collects files through the engine's
 * FileSystemProvider, one load token after another. The store is reached through static calls, so
 * engines in one process share it.
 */
#include "zone/Ai/TreeProviders.h"

#include <filesystem>

#include "base/OrderedMap.h"
#include "base/Text.h"
#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/FileSystemWatcherGroup.h"
#include "zone/Ai/BehaviorLibrary.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

using BehaviorLib::BehaviorLibrary::Library;
using namespace BehaviorTree;

namespace Modular {

ZelkorBTProvider::ZelkorBTProvider(Func<Trees()> load, Str watchedFolder) : load_(std::move(load)), watchedFolder_(watchedFolder) {}
ZelkorBTProvider::~ZelkorBTProvider() = default;

void ZelkorBTProvider::OnAdded(GameEngine& engine) {
  initializing_ = engine.Initializing.Subscribe([this] { Load(); });
  // The handler uses watcher_ unchecked. Load creates it, so Initializing must come before the
  // first AfterUpdate.
  if (!watchedFolder_.empty()) afterUpdate_ = engine.AfterUpdate.Subscribe([this](double elapsed) { watcher_->OnUpdate(elapsed); });
}

void ZelkorBTProvider::Load() {
  static OrderedSet<Str> ours;  // loaded by any engine of this process
  for (const auto& [name, text] : load_()) {
    const Str key = ToLower(Format("{0}.xml", name));
    // A key that is new to `ours` but already has a prototype was registered by someone else,
    // hence the warning. When a second engine loads the same names, Add fails and the log stays
    // quiet.
    if (ours.Add(key) && BTObjectManager::HasPrototype(key))
      Logger::Log::Warn("ZelkorBTProvider", "The zone's tree {0} takes the place of one of the client's.", name);
    BTObjectManager::ParseFromString(text, key, Library);
  }
  if (watchedFolder_.empty()) return;
  watcher_ = std::make_unique<Util::FileSystemWatcherGroup>();
  // Set before Init, so that the action is in place when the watching begins. It catches
  // exceptions itself: a file with an error costs a log line and not the engine's update.
  watcher_->ResolveAction = [](std::string_view path) {
    try {
      BTObjectManager::Parse(path, Library);
      Logger::Log::Info("FileSystemWatcherGroup", "File Reload {0}", path);
    } catch (const std::exception& error) {
      Logger::Log::Error("FileSystemWatcherGroup", "Exception {0}", error.what());
    }
  };
  watcher_->Init({&watchedFolder_, 1}, "*.xml", true);
}

Ref<IBehavior> ZelkorBTProvider::InstantiateBTObject(std::string_view name) { return BTObjectManager::Instantiate(name); }

}  // namespace Modular

namespace AI::Modules {

void FileSystemBTProvider::OnAdded(GameEngine& engine) {
  engine_ = dynamic_cast<GameEngine*>(&engine);
  initializing_ = engine.Initializing.Subscribe([this] { Load(); });
  // Without the engine, OverrideBTInterval still stores the interval but no longer looks for
  // hosts.
  closed_ = engine.Closed.Subscribe([this] { engine_ = {}; });
}

void FileSystemBTProvider::Load() {
  const auto files = engine_->ProbeForModule<FileSystemProvider>();
  for (const auto& [directory, pattern, recursive, loader] : loadTokens_) {
    for (const Str& path : files->GetFiles(directory, pattern, recursive)) {
      // Folder and extension are dropped: "Boss/Golem.xml" is registered as "golem". Files with
      // the same stem in different folders therefore share one name.
      const std::string name = std::filesystem::path(path.view()).stem().string();
      if (name.empty()) continue;
      BTObjectManager::RegisterPrototype(ToLower(name), loader.LoadBTObject(path));
    }
  }
}

Ref<IBehavior> FileSystemBTProvider::InstantiateBTObject(std::string_view name) { return BTObjectManager::Instantiate(name); }

void FileSystemBTProvider::OverrideBTInterval(double tickTime) {
  defaultTickTime_ = tickTime;
  if (!engine_) return;
  for (const auto& [code, map] : engine_->FieldMapManager().Maps())
    for (const auto& object : map->Objects())
      if (const auto host = object->BTHost()) host->BTClock.TickTime(tickTime);
}

}  // namespace AI::Modules
}  // namespace ZoneServerLib
