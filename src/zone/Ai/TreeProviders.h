// The modules that load the behaviour trees when the engine starts. Hosts then take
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

// For the client: the trees are texts, which `load` gets from the program.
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
  // Does nothing: hosts in the client keep their own interval.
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

// For a server, whose trees are files below its data root.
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
  // Only for the present hosts: new ones start with the usual interval.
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
