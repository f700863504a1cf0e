// Assets by key, "bundle|name", for callers that ask in every frame until they have them: each answer comes at once. One load begins in a
// frame, first come first served.
#pragma once

#include "base/OrderedMap.h"
#include "frontend/assets/AssetBundleManager.h"

ENUM(LoadState, int32_t, Nothing, Waiting, Loading, Completed, NotFound);

class Loads {
 public:
  struct Record : Counted {
    Str Key, Bundle;
    LoadState State = LoadState::Nothing;
    Ref<engine::Asset> Asset;  // once it's Completed
    int32_t Priority = 0;
    Ref<AssetBundles::Load> Under;  // way
  };

  // `notFound` is written to the log with the key. Keys without a bundle stand for things in `bundle`; none: they are never found.
  Loads(engine::AssetKind kind, const char* notFound, const char* bundle = "") : kind_(kind), notFound_(notFound), bundle_(bundle) {}

  // Begins to load it, if nobody has. The greatest priority stays.
  Record& Get(const Str& key, int32_t priority = 0);
  Ptr<Record> Find(const Str& key) const;
  // The same, ahead of need: IsReserveLoading tells until all of these are there, or not found.
  void Reserve(const Str& key, int32_t priority = 0);
  bool IsReserveLoading();
  void ForgetReserved() { reserved_.clear(); }

  // In each frame.
  void Step();
  // Forgets the asset, also if it wasn't found, and gives its bundle back. Users who hold the record still have it, in the state Nothing.
  void Remove(const Str& key);
  void Clear(int32_t priority);  // those up to that priority

  const OrderedMap<Str, Ref<Record>>& All() const { return records_; }

 private:
  bool Begin(Record& record);

  const engine::AssetKind kind_;
  const char *const notFound_, *const bundle_;
  OrderedMap<Str, Ref<Record>> records_;
  std::vector<Ref<Record>> waiting_, loading_, reserved_;
};
