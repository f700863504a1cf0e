// Takes things, scenes and whole bundles out of the bundles on the device:
//
//   const auto load = AssetBundleManager::LoadAssetAsync("effect/fire", "fire_hit", AssetKind::Object);
//   load->Done.Then(IfAlive([this, load] { if (const auto fire = load->GetAsset()) fire->MakeIn(Object()); }));
//
// A routine waits with Wait::While([load] { return !load->IsDone(); }). The bundle stays until it is unloaded as often as it was asked for;
// what was taken from it lives on.
#pragma once

#include <vector>

#include "base/Promise.h"
#include "engine/Assets/Bundles.h"

namespace AssetBundles {

using engine::Asset, engine::AssetKind;

struct Load : Counted {
  // Resolves in a later frame, also if nothing was found: that there is no asset says so.
  Promise<> Done;
  std::vector<Ref<Asset>> Assets;

  bool IsDone() const { return !Done.IsPending(); }
  float Progress() const { return IsDone() ? 1 : 0; }
  Ref<Asset> GetAsset() const { return Assets.empty() ? Ref<Asset>() : Assets.front(); }
};

struct LoadedAssetBundle {
  Ref<engine::Bundle> m_AssetBundle;
  int32_t m_ReferencedCount = 1;
};

namespace AssetBundleManager {

ENUM(LogMode, int32_t, All, JustErrors);
void ShowLog(LogMode mode);

// The folder that holds the bundles, for loads from now on.
void BaseDownloadingURL(const Str& folder);
const Str& BaseDownloadingURL();
// Endings of bundles that come in several forms, such as "hd": the best one first.
void ActiveVariants(const Seq<Str>& variants);

// Reads the list of bundles. Nothing else is loaded before it IsReady.
Ref<Load> Initialize(const Str& manifest = "");
bool IsReady();

// Null without a name.
Ref<Load> LoadAssetAsync(const Str& bundle, const Str& name, AssetKind kind);
// All of that kind in it.
Ref<Load> LoadAssetBundleAsync(const Str& bundle, AssetKind kind);
Ref<Load> LoadLevelAsync(const Str& bundle, const Str& scene, bool isAdditive);
// At once. Null, with a line in the log, if there is no such file.
Ref<engine::Bundle> LoadAssetBundleFromFile(const Str& bundle);

// Null as long as it, or one that it needs, isn't there; `error` says why it never will be.
Ptr<LoadedAssetBundle> GetLoadedAssetBundle(const Str& bundle, Str& error);
bool IsAssetBundleDownloaded(const Str& bundle);
bool IsFailedLoadAssetBundle(const Str& bundle);
Seq<Str> LoadedAssetBundles();  // in the order of the alphabet
void UnloadAssetBundle(const Str& bundle, bool isForced = false);
// Back to the beginning. Loads under way end without a result.
void Clear();

}  // namespace AssetBundleManager
}  // namespace AssetBundles

using namespace AssetBundles;
