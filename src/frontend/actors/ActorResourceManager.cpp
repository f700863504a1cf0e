/*
 * Lends out loaded assets, and copies of them, for reuse. Each kind has a shelf, and each key on
 * it a stock that ties a load record to its unused copies and a count of users. Take hands out a
 * waiting copy or makes one, and Return puts it back into the stock it came from. Each frame the
 * store steps the loads, then ages the stocks.
 */
#include "frontend/actors/ActorResourceManager.h"

#include <algorithm>

namespace ActorResourceManager {

using engine::AssetKind, engine::GameObject, engine::Live;

namespace {

constexpr float kCopySeconds = 30, kKeySeconds = 60;

}  // namespace

struct Stock : Counted {
  struct Copy {
    Live<GameObject> Object;
    int32_t Priority;
  };

  Stock(Loads::Record& record, bool isShared) : Record(&record), IsShared(isShared) {}
  const Ref<Loads::Record> Record;
  const bool IsShared;
  int32_t Users = 0;  // copies, worn and unused ones; of what is shared, the actors that have it
  std::vector<Copy> Unused;
  int32_t Priority = 0;                   // of what is shared
  float CopySeconds = 0, KeySeconds = 0;  // without any use

  bool IsGone() const { return Record->State == LoadState::Nothing; }
  // Worn things don't count: unused copies with 10 and 80 give 80, so Clear(50) keeps the key,
  // while a stock with nothing unused gives 0 and goes.
  int32_t MaxPriority() const {
    int32_t most = IsShared && Users == 0 ? Priority : 0;
    for (const Copy& copy : Unused) most = std::max(most, copy.Priority);
    return most;
  }
  // Takes the longest unused first; count mustn't exceed Unused.size(). Users falls for copies
  // already destroyed too, since it still counted them.
  void DropCopies(size_t count) {
    for (size_t i = 0; i < count; ++i)
      if (Unused[i].Object) Unused[i].Object->Destroy();
    Unused.erase(Unused.begin(), Unused.begin() + static_cast<ptrdiff_t>(count));
    Users -= static_cast<int32_t>(count);
  }
  // Whether it is still of use. One copy goes each time.
  bool Age(float seconds) {
    if (!Unused.empty() && (CopySeconds += seconds) >= kCopySeconds) {
      // At frame steps this is one copy, so three unused ones go after about 30, 60 and 90
      // seconds. Only a great step, as from RemoveUnusedAssets, takes more.
      DropCopies(std::min(static_cast<size_t>(CopySeconds / kCopySeconds), Unused.size()));
      CopySeconds = 0;
      if (Users == 0) return false;
    }
    // A key that still loads or wasn't found doesn't age.
    if (Users > 0 || Record->State != LoadState::Completed) return true;
    return (KeySeconds += seconds) < kKeySeconds;
  }
};

namespace {

struct Shelf {
  Shelf(AssetKind kind, const char* notFound, bool isShared = false) : All(kind, notFound), IsShared(isShared) {}
  Loads All;
  const bool IsShared;
  OrderedMap<Str, Ref<Stock>> Stocks;

  Stock& Find(const Str& key) {
    Ref<Stock>& stock = Stocks[key];
    if (!stock) stock = Ref<Stock>::New(All.Get(key), IsShared);
    return *stock;
  }
  template <class Test>
  void Remove(Test isGone) {
    // Gathered first, as removing would disturb the loop over Stocks. These refs also keep each
    // stock, and the key read from its record, alive through both removals.
    std::vector<Ref<Stock>> gone;
    for (const auto& [key, stock] : Stocks)
      if (isGone(*stock)) gone.push_back(stock);
    for (const auto& stock : gone) {
      stock->DropCopies(stock->Unused.size());
      Stocks.Remove(stock->Record->Key);
      All.Remove(stock->Record->Key);
    }
  }
  void Age(float seconds) {
    Remove([seconds](Stock& stock) { return !stock.Age(seconds); });
  }
};

// It outlives all scenes.
struct Store final : engine::Component {
  // In the order of Kind, whose value ShelfOf takes as the index.
  Shelf Shelves[5] = {{AssetKind::Object, "[NotFound] Root : {0}"},
                      {AssetKind::Object, "[NotFound] Part : {0}"},
                      {AssetKind::Object, "[NotFound] Attachment : {0}"},
                      {AssetKind::Controller, "[NotFound] Controller : {0}", true},
                      {AssetKind::Picture, "[NotFound] Texture : {0}", true}};
  Live<GameObject> Unused;

  void Awake() override {
    Unused = &GameObject::Create("Unused", &Object());
    Unused->Active(false);
  }
  void Update() override {
    for (Shelf& shelf : Shelves) shelf.All.Step(), shelf.Age(engine::Time::deltaTime());
  }
  void OnDestroy() override { Clear(INT32_MAX); }
  void Clear(int32_t priority) {
    for (Shelf& shelf : Shelves) {
      shelf.Remove([priority](Stock& stock) { return stock.MaxPriority() <= priority; });
      shelf.All.ForgetReserved();
    }
  }
};

Store& TheStore() {
  static Live<Store> store;
  if (!store) {
    GameObject& object = GameObject::Create("Actor Builder");
    object.SurvivesSceneChange = true;
    store = &object.AddComponent<Store>();
  }
  return *store;
}
Shelf& ShelfOf(Kind kind) { return TheStore().Shelves[static_cast<int>(kind)]; }

}  // namespace

LoadState StateOf(Kind kind, const Str& key) { return key.empty() ? LoadState::NotFound : ShelfOf(kind).Find(key).Record->State; }

Lent Take(Kind kind, const Str& key) {
  if (StateOf(kind, key) != LoadState::Completed) return {};
  Stock& stock = ShelfOf(kind).Find(key);
  Lent lent{&stock, {}, stock.Record->Asset};
  stock.KeySeconds = 0;
  // Users counts unused copies too, so lending one again leaves it as it is. With Users 3 and two
  // unused, the first of them destroyed, Users becomes 2 and the second is lent.
  while (!stock.IsShared && !lent.Object && !stock.Unused.empty()) {
    lent.Object = stock.Unused.front().Object;
    stock.Unused.erase(stock.Unused.begin());
    if (!lent.Object) --stock.Users;  // somebody has destroyed it
  }
  stock.CopySeconds = 0;
  if (!stock.IsShared && lent.Object) {
    lent.Object->Active(true);
    return lent;
  }
  ++stock.Users;
  if (!stock.IsShared) lent.Object = &lent.Asset->MakeIn(*TheStore().Unused);
  return lent;
}

void Return(Lent& lent, int32_t priority) {
  // Emptying the caller's Lent at once makes a second Return of it do nothing.
  const Lent back = std::exchange(lent, {});
  if (!back) return;
  Stock& stock = *back.From;
  const bool isKept = !stock.IsGone() && !stock.IsShared && back.Object;
  if (isKept) {
    back.Object->Active(false);
    back.Object->Parent(TheStore().Unused.get(), false);
    stock.Unused.push_back({back.Object, priority});
    return;
  }
  // Shared things come here, and copies that are destroyed or whose key is gone. For shared ones
  // the last return sets the priority.
  --stock.Users;
  stock.Priority = priority;
  if (back.Object) back.Object->Destroy();
}

void Reserve(Kind kind, const Str& key) {
  if (key.empty() || ShelfOf(kind).Stocks.contains(key)) return;
  ShelfOf(kind).All.Reserve(key);
  ShelfOf(kind).Find(key);
}
bool IsReserveLoading() {
  return std::ranges::any_of(TheStore().Shelves, [](Shelf& shelf) { return shelf.All.IsReserveLoading(); });
}

void Clear(int32_t priority) { TheStore().Clear(priority); }
void RemoveUnusedAssets() {
  // A hundred times kCopySeconds and fifty times kKeySeconds: one call drops up to 100 unused
  // copies of each key, and finished keys without users.
  for (Shelf& shelf : TheStore().Shelves) shelf.Age(3000);
}

Counts CountsOf(Kind kind) {
  Counts counts{.Keys = ShelfOf(kind).Stocks.size()};
  for (const auto& [key, stock] : ShelfOf(kind).Stocks) {
    // Includes the unused: Copies 5 and Unused 2 mean that three are worn.
    counts.Copies += stock->Users;
    counts.Unused += static_cast<int32_t>(stock->Unused.size());
  }
  return counts;
}

}  // namespace ActorResourceManager
