// What brings monsters, NPCs and resources onto a map, and brings them again after they
// are gone: the rows of the map's generation table.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Objects/Fwd.h"

namespace ZoneServerLib {

class IMongen {
 public:
  virtual ~IMongen() = default;

  virtual void Init(IESClass& baseClass, IESClass& genClass, const Seq<Ptr<IESClass>>& anchorInfoList) = 0;
  // Whether it spawned something.
  virtual bool OnUpdate(double deltaTime) = 0;
  // One of its objects has left the map.
  virtual void OnRemove() = 0;
};

namespace World {

class MongenManager {
 public:
  explicit MongenManager(FieldMap& map) : map_(map) {}

  // In place of the groups that are there.
  void LoadMongen(IESTable& genTable);
  void LoadMongen(IESTable& genTable, IESClass& genCls);
  void Add(const std::shared_ptr<IMongen>& mongen) { mongens_.push_back(mongen); }
  void ClearMongens();
  // At most one spawns in each call.
  void OnUpdate(double dtSec);

  // Of the loaded table, empty without one.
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
