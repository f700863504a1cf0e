// A monster generator: spawns monsters, NPCs and resources on a map, and again after they
// are gone. Each row of the map's generation table is a group of them with its own limits
// and pace, and spawns at the anchors that it names, which are rows of the same table.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Range.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class IMongen {
 public:
  virtual ~IMongen() = default;

  virtual void Init(IESClass& baseClass, IESClass& genClass, const Seq<Ptr<IESClass>>& anchorInfoList) = 0;
  // Whether it spawned something.
  virtual bool OnUpdate(double deltaTime) = 0;
  // An object that it spawned has left the map.
  virtual void OnRemove() = 0;
};

// Times are in seconds of the map.
class Mongen final : public IMongen, public std::enable_shared_from_this<Mongen> {
 public:
  explicit Mongen(FieldMap& map) : map_(map) {}

  void Init(IESClass& baseClass, IESClass& genClass, const Seq<Ptr<IESClass>>& anchorInfoList) override;
  bool OnUpdate(double deltaTime) override;
  void OnRemove() override { --concurrentCount_; }

 private:
  void InitAnchorPositions();
  bool IsValidCondition() const;
  double GetRandomRespawnTime() const;
  size_t SelectAnchor() const;
  Ptr<FieldObject> GenerateNpcOrStaticNpc(const PathFinder::NavigationPoint& posToSpawn, double dirToSpawn);

  FieldMap& map_;
  Str spawnIdspace_, spawnClassName_;
  int32_t concurrentCount_ = 0, concurrentLimit_ = 0;
  int32_t totalSpawnCount_ = 0;
  std::optional<int32_t> totalSpawnLimit_;
  double nextSpawnTime_ = 0, respawnTimer_ = 0;
  Util::Range<double> respawnInterval_{1, 1};
  double spawnRange_ = 0;
  Seq<Ptr<IESClass>> anchors_;
  // Unset for an anchor off the mesh. Found at the first spawn.
  std::vector<std::optional<PathFinder::NavigationPoint>> anchorPositions_;
  std::optional<size_t> lastAnchor_;
  Contracts::AnchorSelection anchorSelection_{};
  // It spawns only while the map's property compares to the value as `predicate_` says.
  Str propertyName_, propertyValue_, predicate_;
  // Values that replace those of the spawned objects' rows.
  Ref<IESObject> overridingProperties_;
};

namespace World {

class MongenManager {
 public:
  explicit MongenManager(FieldMap& map) : map_(map) {}

  // Replaces all present groups.
  void LoadMongen(IESTable& genTable);
  void LoadMongen(IESTable& genTable, IESClass& genCls);
  void Add(const std::shared_ptr<IMongen>& mongen) { mongens_.push_back(mongen); }
  void ClearMongens();
  // At most one spawns in each call.
  void OnUpdate(double dtSec);

  // The name of the loaded table, empty without one.
  const Str& MongenFileName() const { return fileName_; }
  const Str& MongenIdspace() const { return idspace_; }
  const std::vector<std::shared_ptr<IMongen>>& Mongens() const { return mongens_; }

 private:
  FieldMap& map_;
  Str fileName_, idspace_;
  std::vector<std::shared_ptr<IMongen>> mongens_;
  size_t lastUpdateIndex_ = 0;
};

}  // namespace World

}  // namespace ZoneServerLib
