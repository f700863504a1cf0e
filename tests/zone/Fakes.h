// Small stand-ins for the things of the zone. Properties and messages work as in the
// real ones; all else does nothing unless a test says so.
#pragma once

#include <set>

#include "base/OrderedMap.h"
#include "zone/Contracts/IClient.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IGameEngine.h"
#include "zone/Contracts/IPC.h"

struct FakeMap : ZoneServerLib::IFieldMap {
  OrderedMap<int32_t, ZoneServerLib::IFieldObject*> objects;

  Ptr<ZoneServerLib::IFieldObject> GetFieldObject(int32_t handle) override {
    auto* found = objects.Find(handle);
    return found ? *found : nullptr;
  }
};

// A player, or with other tags anything else on a map.
struct FakeObject : ZoneServerLib::IPC {
  std::set<ZoneServerLib::EFOTag> tags;
  FakeMap* map = nullptr;
  ZoneServerLib::IGameEngine* engine = nullptr;
  ZoneServerLib::IClient* client = nullptr;
  Dict<int32_t, int32_t> contributions = Dict<int32_t, int32_t>(empty).Share();

  explicit FakeObject(int32_t handle = 1, std::set<ZoneServerLib::EFOTag> kinds = {ZoneServerLib::EFOTag::PC}, FakeMap* place = nullptr)
      : tags(std::move(kinds)), map(place) {
    Handle(handle);
    if (map) map->objects.Add(handle, this);
  }
  bool HasTag(ZoneServerLib::EFOTag tag) override { return tags.contains(tag); }
  Dict<int32_t, int32_t> ContributionList() override { return contributions; }

 protected:
  Ptr<ZoneServerLib::IFieldMap> CurrentMapView() override { return map; }
  Ptr<ZoneServerLib::IGameEngine> EngineView() override { return engine; }
  Ptr<ZoneServerLib::IClient> ClientView() override { return client; }
};
