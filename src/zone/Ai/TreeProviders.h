// The modules that bring the zone its behaviour trees. They load them when the engine starts; after that, hosts take
// copies by name.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/Func.h"
#include "base/Ref.h"
#include "behavior/BehaviorTree/BTLoader.h"
#include "zone/Contracts/IBTProvider.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace Util {
class FileSystemWatcherGroup;
}

namespace ZoneServerLib {

namespace Modular {

// The client's: its trees are texts, wherever the program has them from.
class ZelkorBTProvider final : public IServerModule, public IBTProvider {
 public:
  using Trees = std::vector<std::pair<Str, Str>>;  // names and texts

  // An exception from `load` or from a tree's text ends the engine's start. With a folder, XML files that change in it are loaded again.
  explicit ZelkorBTProvider(Func<Trees()> load, Str watchedFolder = {});
  ~ZelkorBTProvider() override;

  void OnAdded(GameEngine& engine) override;
  double ServerDefaultTickTime() override { return kTickTime; }
  double DefaultTickTime() override { return defaultTickTime_; }
  void DefaultTickTime(double value) override { defaultTickTime_ = value; }
  Ref<BehaviorTree::IBehavior> InstantiateBTObject(std::string_view name) override;
  // Hosts in the client keep their own period.
  void OverrideBTInterval(double) override {}

 private:
  static constexpr double kTickTime = 0.2;

  void Load();

  const Func<Trees()> load_;
  const Str watchedFolder_;
  double defaultTickTime_ = kTickTime;
  std::unique_ptr<Util::FileSystemWatcherGroup> watcher_;
  Subscription initializing_, afterUpdate_;
};

}  // namespace Modular

namespace AI::Modules {

// Of a server whose trees are files below its data root.
class FileSystemBTProvider final : public IServerModule, public IBTProvider {
 public:
  struct LoadToken {
    Str Directory, Pattern;
    bool Recursive = false;
    BehaviorTree::BTLoader Loader;
  };

  explicit FileSystemBTProvider(std::vector<LoadToken> loadTokens) : loadTokens_(std::move(loadTokens)) {}

  void OnAdded(GameEngine& engine) override;
  double ServerDefaultTickTime() override { return kTickTime; }
  double DefaultTickTime() override { return defaultTickTime_; }
  void DefaultTickTime(double value) override { defaultTickTime_ = value; }
  Ref<BehaviorTree::IBehavior> InstantiateBTObject(std::string_view name) override;
  // Objects that come later start with the usual period.
  void OverrideBTInterval(double tickTime) override;

 private:
  static constexpr double kTickTime = 0.2;

  void Load();

  const std::vector<LoadToken> loadTokens_;
  double defaultTickTime_ = kTickTime;
  Ptr<GameEngine> engine_;
  Subscription initializing_, closed_;
};

}  // namespace AI::Modules
}  // namespace ZoneServerLib
