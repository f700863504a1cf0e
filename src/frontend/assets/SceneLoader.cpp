#include "frontend/assets/SceneLoader.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "client/Session/Globals.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "engine/Assets/Scenes.h"
#include "engine/Log.h"
#include "engine/Wait.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/CoroutineManager.h"

using ClientLib::ServerMode;
using engine::Wait;

namespace WrappedSceneManager {

base::Event<bool> OnLoading;

namespace {

constexpr std::string_view kMain = "Main";

OrderedMap<int32_t, std::vector<SceneData>> scenes;  // by mode
std::vector<SceneData> current;
SceneData zoneScene;  // that of the last change

struct Work {
  std::vector<SceneData> scenes;
  std::vector<AssetData> assets;
  std::vector<Str> oldScenes, oldBundles;
  bool isRestart = false;  // all scenes go that are there by then
};

// Runs one change at a time.
struct SceneQueue final : SingletonScript<SceneQueue> {
  static constexpr char Name[] = "SceneQueue";

  void Begin(Work work) {
    // Scenes that the last change was still to unload go with this one, unless they are wanted again.
    for (const Str& scene : running.IsRunning() ? leaving : std::vector<Str>())
      if (std::none_of(current.begin(), current.end(), [&](const SceneData& each) { return each.Name == scene; }))
        work.oldScenes.push_back(scene);
    leaving = work.oldScenes;
    running.Stop();
    total = done = 0;
    running = StartRoutine(Run(this, std::move(work)));
  }

  Ref<Load> operation;
  int32_t done = 0, total = 0;
  std::vector<Str> leaving;
  engine::RoutineHandle running;

 private:
  // Waits for `load`. Null: there was nothing to do.
  Wait Until(const Ref<Load>& load) {
    if (load) operation = load;
    return Wait::While([load] { return load && !load->IsDone(); });
  }

  static Routine<Wait> Run(engine::Live<SceneQueue> self, Work work) {
    // The load that the last change has begun is finished, so that it can be unloaded.
    if (self->operation && !self->operation->IsDone()) {
      auto untilThere = self->Until(self->operation);
      co_yield untilThere;
    }
    if (work.isRestart)
      for (const Str& scene : engine::Scenes::Loaded())
        if (scene != kMain) work.oldScenes.push_back(scene);
    self->total = static_cast<int32_t>(work.scenes.size() + work.assets.size() + work.oldScenes.size());
    OnLoading(true);
    for (const Str& scene : work.oldScenes) {
      if (const auto load = UnloadScene(scene)) {
        auto untilGone = self->Until(load);
        co_yield untilGone;
      }
      ++self->done;
    }
    for (const Str& bundle : work.oldBundles) AssetBundleManager::UnloadAssetBundle(bundle);
    const Promise<> freed = engine::Scenes::FreeUnused();
    auto untilFreed = Wait::While([freed] { return freed.IsPending(); });
    co_yield untilFreed;
    for (const SceneData& scene : work.scenes) {
      if (const auto load = LoadSceneAsync(scene.Name, scene.BundleName)) {
        auto untilThere = self->Until(load);
        co_yield untilThere;
      }
      ++self->done;
    }
    for (const AssetData& asset : work.assets) {
      const auto load = AssetBundleManager::LoadAssetAsync(asset.BundleName, asset.Name, asset.ObjectType);
      if (asset.OnLoadStart) asset.OnLoadStart(load);
      auto untilThere = self->Until(load);
      co_yield untilThere;
      ++self->done;
    }
    OnLoading(false);
  }
};

Ref<Load> LoadOf(const Promise<>& done) {
  const auto load = Ref<Load>::New();
  load->Done = done;
  return load;
}

// The zone's scene goes with whatever comes next.
void LeaveZone(Work& work) {
  if (!zoneScene.Name.empty()) work.oldScenes.push_back(zoneScene.Name);
  if (!zoneScene.BundleName.empty()) work.oldBundles.push_back(zoneScene.BundleName);
  zoneScene = {};
}

}  // namespace

void GenerateSceneList() {
  scenes.clear();
  const auto table = IES::IESTableManager::GetTable("SceneData");
  if (!table) return;
  for (const Ptr<IES::IESClass> row : table->Rows()) {
    ServerMode mode{};
    bool isCached = false;
    if (!TryParseEnum(row->GetStringOrDefault("ServerMode"), mode, true)) {
      engine::Log::Error(Format("{0} names no ServerMode.", row->ToString()));
      continue;
    }
    try {
      isCached = row->GetBoolOrDefault("Cached");
    } catch (const std::exception& error) {
      engine::Log::Error(Format("{0}, Cached: {1}", row->ToString(), error.what()));
      continue;
    }
    scenes[static_cast<int32_t>(mode)].push_back(
        {row->GetStringOrDefault("SceneName"), row->GetStringOrDefault("AssetBundleName"), isCached});
  }
}
const std::vector<SceneData>& GetCurrentScene() { return current; }
bool ExistsSceneAtCurrentServerMode(std::string_view scene) {
  const auto* list = scenes.Find(static_cast<int32_t>(client().Mode()));
  return list && std::any_of(list->begin(), list->end(), [&](const SceneData& each) { return each.Name == scene; });
}

Ref<Load> LoadSceneAsync(const Str& scene, const Str& bundle) {
  if (engine::Scenes::IsLoaded(scene)) return {};
  return bundle.empty() ? LoadOf(engine::Scenes::Load(scene)) : AssetBundleManager::LoadLevelAsync(bundle, scene, true);
}
Ref<Load> UnloadScene(const Str& scene) {
  const Promise<> done = engine::Scenes::Unload(scene);
  return done.IsNull() ? Ref<Load>() : LoadOf(done);
}

Changes GetLoadingQueue(ServerMode mode) {
  const std::vector<SceneData> before = std::exchange(current, scenes[static_cast<int32_t>(mode)]);
  const auto isIn = [](const std::vector<SceneData>& list, const SceneData& scene) {
    return std::any_of(list.begin(), list.end(), [&](const SceneData& each) { return each.Name == scene.Name; });
  };
  Changes changes;
  for (const SceneData& scene : before)
    if (!scene.IsCached && !isIn(current, scene)) changes.ToUnload.push_back(scene.Name);
  for (const SceneData& scene : current)
    if (!isIn(before, scene) || !engine::Scenes::IsLoaded(scene.Name)) changes.ToLoad.push_back(scene);
  return changes;
}

void LoadSceneByServerMode(ServerMode mode, const SceneData* zone, const std::vector<AssetData>& assets) {
  if (mode == ServerMode::NEWBARRACK || mode == ServerMode::ZONE_ENTERING)
    throw InvalidOperationError(Format("{0} has no scenes.", EnumName(mode)));
  const Changes changes = GetLoadingQueue(mode);
  Work work{changes.ToLoad, assets, changes.ToUnload, {}};
  LeaveZone(work);
  if (zone) {
    work.scenes.push_back(*zone);
    zoneScene = *zone;
  }
  SceneQueue::instance().Begin(std::move(work));
}
void LoadSceneOfMovieTool(const SceneData* zone, const std::vector<AssetData>& assets) {
  Work work{{}, assets, {}, {}};
  LeaveZone(work);
  if (zone) {
    work.scenes.push_back(*zone);
    zoneScene.Name = zone->Name;
  }
  SceneQueue::instance().Begin(std::move(work));
}
void RestartGame_LoginScene() { SceneQueue::instance().Begin({scenes[static_cast<int32_t>(ServerMode::NONE)], {}, {}, {}, true}); }

float Progress() {
  const SceneQueue& queue = SceneQueue::instance();
  return queue.total > 0 ? static_cast<float>(queue.done) / static_cast<float>(queue.total) : 0;
}
bool IsLoading() { return SceneQueue::instance().running.IsRunning(); }

}  // namespace WrappedSceneManager
