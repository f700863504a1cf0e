/*
 * Loads bundles, and things and scenes out of them, through one list of operations that a
 * component steps through in its Update. A request queues the reading of its bundle and of those
 * it needs, and behind them an operation that waits for all of these and then resolves the
 * caller's Load. The shared state counts who waits for a bundle that is still to be read and who
 * holds one that is loaded; unloading takes from the same counts. Initialize has to come first,
 * because the manifest tells which bundles need each other and which variants there are.
 */
#include "frontend/assets/AssetBundleManager.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "base/Dict.h"
#include "base/Errors.h"
#include "base/Fields.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/OrderedMap.h"
#include "engine/Assets/Scenes.h"
#include "engine/Assets/StandIns.h"
#include "engine/Log.h"
#include "engine/Scene.h"

namespace AssetBundles {
namespace {

constexpr const char* kPlatform = "Linux";

// What the text "AssetBundleManifest" says in the bundle that is named like the platform.
struct Manifest {
  Dict<Str, Seq<Str>> Dependencies;  // what each one needs itself
  Seq<Str> Variants;                 // bundles of which there are several forms: "texture.hd"
  FIELDS(Dependencies, Variants)

  // Also what those need in turn.
  void Collect(const Str& bundle, std::vector<Str>& all) const {
    const auto* direct = Dependencies.Find(bundle);
    if (!direct) return;
    for (const Str& each : *direct) {
      // The list is also the record of what was visited, so circles come to an end and a shared
      // need stands in it once. If a needs b and c, and b needs c, the result for a is b, c.
      if (each == bundle || std::find(all.begin(), all.end(), each) != all.end()) continue;
      all.push_back(each);
      Collect(each, all);
    }
  }
};

template <class T>
using ByName = OrderedMap<Str, T>;

// Operations under way, in the order in which they began. Those that wait for a bundle stand behind the one that reads it.
struct Operation {
  enum class Is : uint8_t { Bundle, Thing, Everything, Level, Manifest } What;
  Str Bundle, Name;
  AssetKind Kind{};
  bool IsBeside = true;
  Ref<Load> Result;  // null: only the bundle is read
  bool IsOver = false;
};

struct State {
  Str folder = "";
  bool hasFolder = true;  // else no bundle has to be looked for
  Seq<Str> variants;
  AssetBundleManager::LogMode log = AssetBundleManager::LogMode::All;
  Ref<Manifest> manifest;
  ByName<LoadedAssetBundle> loaded;
  // A failed bundle stays here until Clear. Its entry in pending stays too, so a later request
  // finds it there and doesn't read the file again.
  ByName<Str> errors;
  ByName<int32_t> pending;  // how many wait for it
  ByName<std::vector<Str>> dependencies;
  std::vector<Operation> operations;
  // Raised by each Clear, so that Update notices when a callback has taken away the list it walks
  // through.
  int32_t clears = 0;
} state;

void LogError(std::string_view text) { engine::Log::Error(Format("[AssetBundleManager] {0}", text)); }
void LogWarning(std::string_view text) {
  if (state.log == AssetBundleManager::LogMode::All) engine::Log::Warning(Format("[AssetBundleManager] {0}", text));
}
template <class... Args>
void LogInfo(const char* format, const Args&... args) {
  if (state.log == AssetBundleManager::LogMode::All) engine::Log::Message("[AssetBundleManager] " + Format(format, args...));
}

Str PathOf(const Str& bundle) { return Format(state.folder.view().ends_with('/') ? "{0}{1}" : "{0}/{1}", state.folder, bundle); }

std::string_view BeforeDot(const Str& name) { return name.view().substr(0, name.view().find('.')); }

// Takes the variant whose ending stands first among the active ones. With "hd", "sd" active and
// "texture.sd", "texture.hd" in the manifest, "texture" and "texture.sd" both become "texture.hd".
// If no ending is active, the manifest's first form is taken, with a warning; a name without
// variants stays as it is.
Str RemapVariantName(const Str& name) {
  constexpr size_t kNone = SIZE_MAX;
  const Str* best = nullptr;
  size_t bestPlace = kNone;
  for (const Str& each : state.manifest ? state.manifest->Variants : Seq<Str>()) {
    if (BeforeDot(each) != BeforeDot(name)) continue;
    // The limit is for a name without a dot: one past its length would make substr throw, and this
    // way its ending is empty.
    const std::string_view variant = each.view().substr(std::min(BeforeDot(each).size() + 1, each.size()));
    const auto at = std::find(state.variants.begin(), state.variants.end(), variant);
    const size_t place = at == state.variants.end() ? kNone : static_cast<size_t>(at - state.variants.begin());
    if (best && place >= bestPlace) continue;
    best = &each;
    bestPlace = place;
  }
  if (best && bestPlace == kNone)
    LogWarning(Format("Ambiguous asset bundle variant chosen because there was no matching active variant: {0}", *best));
  return best ? *best : name;
}

// False if it wasn't there yet, nor asked for.
bool Begin(const Str& bundle) {
  // Each request adds one, which one unloading takes away. A pending count that had already fallen
  // to 0 rises to 1 here, and the bundle then stays after it is read.
  if (const auto found = state.loaded.find(bundle); found != state.loaded.end()) return ++found->second.m_ReferencedCount;
  if (const auto found = state.pending.find(bundle); found != state.pending.end()) return ++found->second;
  state.operations.push_back({Operation::Is::Bundle, bundle});
  state.pending[bundle] = 1;
  return false;
}
void BeginDependencies(const Str& bundle) {
  std::vector<Str> all;
  state.manifest->Collect(bundle, all);
  if (all.empty()) return;
  for (Str& each : all) each = RemapVariantName(each);
  if (!state.dependencies.contains(bundle)) state.dependencies[bundle] = all;
  // Every bundle holds all that it needs, also indirectly. If a needs b and b needs c, then c is
  // counted twice, once for b and once for a. When a goes, b goes and takes one from c, and a's
  // own list takes the other.
  for (const Str& each : all)
    if (!Begin(each)) BeginDependencies(each);
}

void Release(const Str& bundle, bool isForced = false);
void ReleaseDependencies(const Str& bundle) {
  const auto found = state.dependencies.find(bundle);
  if (found == state.dependencies.end()) return;
  // Copied and erased before the first release, because Release can come back here through Drop.
  // Bundles that need each other would otherwise go round without end.
  const std::vector<Str> all = found->second;
  state.dependencies.erase(bundle);
  for (const Str& each : all) Release(each);
}
void Drop(const Str& bundle) {
  ReleaseDependencies(bundle);
  state.loaded.erase(bundle);
  LogInfo("{0} has been unloaded successfully", bundle);
}
void Release(const Str& bundle, bool isForced) {
  if (state.errors.contains(bundle)) return;
  // A bundle that is still read goes as soon as it's there, if nobody waits for it by then.
  if (const auto found = state.pending.find(bundle); found != state.pending.end()) {
    found->second = isForced ? 0 : std::max(found->second - 1, 0);
    return;
  }
  const auto found = state.loaded.find(bundle);
  if (found != state.loaded.end() && (--found->second.m_ReferencedCount < 1 || isForced)) Drop(bundle);
}

void ReadBundle(const Str& name) {
  const Str path = PathOf(name);
  Ref<engine::Bundle> bundle = state.hasFolder ? engine::Bundle::Open(path, name) : nullptr;
  // The bundle named like the platform is asked for here even when StandIns are off, so Initialize
  // under its default name doesn't depend on a folder of bundles.
  if (!bundle && (engine::StandIns::AreOn || name == kPlatform)) bundle = engine::Bundle::OfStandIns(name);
  if (!bundle) {
    state.errors[name] = Format("Failed downloading bundle {0} from {1}: {0} is not a valid asset bundle.", name, path);
    return;
  }
  const int32_t count = state.pending[name];
  state.pending.erase(name);
  state.loaded[name] = {bundle, count};
  // A count of 0 means that all who asked have let go during the wait. The bundle is entered in
  // the list before this, and Drop then also releases what it needs.
  if (count < 1) Drop(name);
}

// Whether it, or one that it needs, is still read. Else it was let go before anybody got it.
bool IsComing(const Str& bundle) {
  const auto needed = state.dependencies.find(bundle);
  // The list of needs already holds the indirect ones, so one pass over it is enough.
  return state.pending.contains(bundle) ||
         (needed != state.dependencies.end() &&
          std::any_of(needed->second.begin(), needed->second.end(), [](const Str& each) { return state.pending.contains(each); }));
}

Ref<Manifest> ReadManifest(const engine::Asset* text) {
  const auto manifest = Ref<Manifest>::New();
  // There is a manifest at the end in any case, an empty one if the text is missing or broken.
  // IsReady then turns true, and bundles load without variants or dependencies.
  try {
    if (text) Json::Decode(text->Bytes, *manifest);
  } catch (const std::exception& error) {
    LogError(Format("The list of bundles can't be read: {0}", error.what()));
    *manifest = {};
  }
  return manifest;
}

// Whether it has ended.
bool Step(const Operation& operation) {
  // Reading takes a single step, whether it succeeds or fails. Those who wait learn the outcome
  // from the state, not from this operation.
  if (operation.What == Operation::Is::Bundle) {
    ReadBundle(operation.Bundle);
    return true;
  }
  // A load that Start refused for want of a manifest is already resolved and only has to leave the
  // list.
  if (!operation.Result->Done.IsPending()) return true;
  Str error;
  const auto bundle = AssetBundleManager::GetLoadedAssetBundle(operation.Bundle, error);
  if (!error.empty()) LogError(error);
  // This is the only case that waits. After an error, or when the bundle was unloaded before it
  // came, the operation goes on without a bundle and resolves with no assets.
  if (!bundle && error.empty() && IsComing(operation.Bundle)) return false;
  std::vector<Ref<Asset>>& assets = operation.Result->Assets;
  if (bundle && operation.What == Operation::Is::Everything) {
    assets = bundle->m_AssetBundle->All(operation.Kind);
  } else if (const Ref<Asset> asset = bundle ? bundle->m_AssetBundle->Get(operation.Name, operation.Kind) : nullptr) {
    assets.push_back(asset);
  }
  // Set before Done resolves, so whoever waited for Initialize finds IsReady true.
  if (operation.What == Operation::Is::Manifest) state.manifest = ReadManifest(operation.Result->GetAsset().get());
  if (operation.What == Operation::Is::Level && !assets.empty()) {
    // The operation leaves the list now, but the caller's Load resolves only when the scene is
    // there. The callback therefore holds the result itself.
    engine::Scenes::Load(operation.Name, operation.IsBeside, assets.front()).Then([result = operation.Result] { result->Done.Resolve(); });
  } else {
    operation.Result->Done.Resolve();
  }
  return true;
}

struct Manager final : engine::Component {
  Manager() { StepOrder = INT16_MIN; }
  // A callback that hears of a result may begin the next load.
  void Update() override {
    const int32_t clears = state.clears;
    // Goes by index and works on a copy, since a callback may append to the vector and so move it.
    // What is appended still gets its step in this pass. After a Clear the index means nothing in
    // the new list, so the loop ends and marks nothing.
    for (size_t i = 0; i < state.operations.size() && clears == state.clears; ++i) {
      const Operation operation = state.operations[i];
      if (Step(operation) && clears == state.clears) state.operations[i].IsOver = true;
    }
    // Removed only after the loop, which keeps the indices valid during it; the rest stay in their
    // order, with readers ahead of those who wait.
    std::erase_if(state.operations, [](const Operation& operation) { return operation.IsOver; });
  }
};
void Awaken() {
  static engine::Live<engine::GameObject> object;
  if (object) return;
  object = &engine::GameObject::Create("AssetBundleManager");
  object->SurvivesSceneChange = true;
  object->AddComponent<Manager>();
}

Ref<Load> Start(Operation::Is what, const Str& name, const Str& asset, AssetKind kind, bool isBeside = true) {
  Awaken();
  const bool isManifest = what == Operation::Is::Manifest;
  LogInfo(isManifest ? "Loading Asset Bundle Manifest: {0}" : "Loading Asset Bundle : {0}", name);
  Operation operation{what, isManifest ? name : RemapVariantName(name), asset, kind, isBeside, Ref<Load>::New()};
  if (!isManifest && !state.manifest) {
    LogError("Please initialize AssetBundleManifest by calling AssetBundleManager.Initialize()");
    operation.Result->Done.Resolve();
  } else if (!Begin(operation.Bundle) && !isManifest) {
    // Only the request that begins a bundle asks for its needs. They are held by the bundle, not
    // by each request, and Drop releases them once.
    BeginDependencies(operation.Bundle);
  }
  // It stands behind the reads queued above, so a single Update can read the bundles and finish
  // this load.
  state.operations.push_back(operation);
  return operation.Result;
}

}  // namespace

void AssetBundleManager::ShowLog(LogMode mode) { state.log = mode; }
void AssetBundleManager::BaseDownloadingURL(const Str& folder) { state.folder = folder; }
const Str& AssetBundleManager::BaseDownloadingURL() { return state.folder; }
void AssetBundleManager::ActiveVariants(const Seq<Str>& variants) { state.variants = variants; }

Ref<Load> AssetBundleManager::Initialize(const Str& manifest) {
  std::error_code error;
  // The folder is looked up once per Initialize and so has to be set before it. With the error
  // code, a failed lookup counts as no folder instead of throwing.
  state.hasFolder = std::filesystem::is_directory(state.folder.view(), error);
  return Start(Operation::Is::Manifest, manifest.empty() ? Str(kPlatform) : manifest, "AssetBundleManifest", AssetKind::Text);
}
bool AssetBundleManager::IsReady() { return static_cast<bool>(state.manifest); }

Ref<Load> AssetBundleManager::LoadAssetAsync(const Str& bundle, const Str& name, AssetKind kind) {
  if (name.empty()) return {};
  LogInfo("Loading {0} from {1} bundle", name, bundle);
  return Start(Operation::Is::Thing, bundle, name, kind);
}
Ref<Load> AssetBundleManager::LoadAssetBundleAsync(const Str& bundle, AssetKind kind) {
  return Start(Operation::Is::Everything, bundle, "", kind);
}
Ref<Load> AssetBundleManager::LoadLevelAsync(const Str& bundle, const Str& scene, bool isAdditive) {
  LogInfo("Loading {0} from {1} bundle", scene, bundle);
  return Start(Operation::Is::Level, bundle, scene, AssetKind::Scene, isAdditive);
}

Ref<engine::Bundle> AssetBundleManager::LoadAssetBundleFromFile(const Str& bundle) {
  // Goes past the queue, and looks at neither variants nor dependencies.
  const auto opened = engine::Bundle::Open(PathOf(bundle), bundle);
  if (opened)
    state.loaded[bundle] = {opened, 1};
  else
    LogError(Format("LoadAssetBundle. FileNotFound - {0}", bundle));
  return opened;
}

Ptr<LoadedAssetBundle> AssetBundleManager::GetLoadedAssetBundle(const Str& bundle, Str& error) {
  const auto find = [&](const Str& name) -> LoadedAssetBundle* {
    // The text must come in empty, for one left over from an earlier call counts as a failure
    // here. Names are taken as they stand, so a caller has to give the full name of the variant.
    if (const auto failed = state.errors.find(name); failed != state.errors.end()) error = failed->second;
    const auto found = state.loaded.find(name);
    return error.empty() && found != state.loaded.end() ? &found->second : nullptr;
  };
  LoadedAssetBundle* const found = find(bundle);
  if (const auto needed = state.dependencies.find(bundle); found && needed != state.dependencies.end())
    for (const Str& each : needed->second)
      if (!find(each)) return nullptr;
  return found;
}
bool AssetBundleManager::IsAssetBundleDownloaded(const Str& bundle) { return state.loaded.contains(bundle); }
bool AssetBundleManager::IsFailedLoadAssetBundle(const Str& bundle) { return state.errors.contains(bundle); }
Seq<Str> AssetBundleManager::LoadedAssetBundles() {
  Seq<Str> names{empty};
  for (const auto& [name, bundle] : state.loaded) names.Add(name);
  const auto all = names.Edit();
  std::sort(all.begin(), all.end());
  return names;
}
void AssetBundleManager::UnloadAssetBundle(const Str& bundle, bool isForced) {
  // The name goes through the same choice as at the load. It reaches the same bundle only if the
  // active variants still lead to it.
  if (state.manifest && !bundle.empty()) Release(RemapVariantName(bundle), isForced);
}

void AssetBundleManager::Clear() {
  state.manifest = nullptr;
  state.loaded.clear();
  state.errors.clear();
  state.dependencies.clear();
  state.pending.clear();
  ++state.clears;
  // The loads resolve last, when the state is already empty. A callback may begin a new load at
  // once; it goes into the fresh list and isn't touched by this loop.
  for (const Operation& operation : std::exchange(state.operations, {}))
    if (operation.Result) operation.Result->Done.Resolve();
}

}  // namespace AssetBundles
