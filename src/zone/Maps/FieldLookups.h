// Look-ups of a map: the players with a client, and all objects by handle.
#pragma once

#include <unordered_map>
#include <vector>

#include "zone/Fwd.h"

namespace ZoneServerLib {

class FieldClientLookup {
 public:
  // With the player's sector, so that a broadcast can skip distant players without reading them.
  struct Entry {
    int32_t sectorX, sectorY;
    FieldObject* player;
  };

  FieldClientLookup();

  // Objects without a client are ignored.
  void Add(FieldObject& fo);
  void Remove(FieldObject& fo);
  void SectorChanged(FieldObject& fo);
  void Clear() { list_.clear(); }

  // In the order in which they came.
  const std::vector<Entry>& GetList() const { return list_; }
  int32_t Count() const { return static_cast<int32_t>(list_.size()); }
  bool AnyClient() const { return !list_.empty(); }
  // Seconds since the last player came or left.
  double UnchangedSeconds() const;
  Ptr<FieldObject> FirstOrDefault() const { return list_.empty() ? nullptr : list_.front().player; }
  Ptr<FieldObject> FindByHandle(int32_t handle) const;

 private:
  std::vector<Entry> list_;
  double lastChanged_;  // application time
};

class FieldHandleLookup {
 public:
  void Add(FieldObject& fo);
  // Removes the object that is registered under this one's handle.
  void Remove(FieldObject& fo);
  void Clear() { lookup_.clear(); }
  Ptr<FieldObject> GetFieldObject(int32_t handle) const;

 private:
  std::unordered_map<int32_t, FieldObject*> lookup_;
};

}  // namespace ZoneServerLib
