#include "frontend/assets/ZoneData.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "client/Session/Globals.h"
#include "engine/Device/Files.h"
#include "engine/Log.h"
#include "frontend/assets/AssetBundleManager.h"
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"
#include "navigation/PathFinder/NavMeshManager.h"

namespace fs = std::filesystem;

namespace {

std::map<std::string, std::string, std::less<>> trees;

Str FileOf(std::string_view scene) { return ClientLib::Globals::GetDataPath(Format("shared_client_zone/zone_navmesh/{0}.bytes", scene)); }
Str BundleOf(std::string_view scene) { return Format("data/shared_client_zone/zone_navmesh/{0}", scene); }
bool HasBundle(const Str& bundle) {
  return AssetBundleManager::IsAssetBundleDownloaded(bundle) ||
         engine::Files::Exists(Format("{0}/{1}", AssetBundleManager::BaseDownloadingURL(), bundle));
}

struct Grounds final : PathFinder::FileMeshLoader {
  std::shared_ptr<const Meshwalk::TiledNavMesh> Load(const Str& fullPath) override {
    const std::string scene = fs::path(fullPath.view()).stem().string();
    const Str bundle = BundleOf(scene);
    if (const auto ground = HasBundle(bundle) ? Read(bundle, scene) : nullptr)
      return Meshwalk::IO::Json::NavMeshJsonSerializer::DeserializeFromBSONAsString(ground->Bytes);
    if (fs::exists(fullPath.view())) return FileMeshLoader::Load(fullPath);
    const Str missing = Format("[NavMesh][NotFound] {0}", bundle);
    engine::Log::Error(missing);
    throw FileNotFoundError(missing);
  }
  // A bundle that nobody else has open is closed again.
  static Ref<engine::Asset> Read(const Str& bundle, const std::string& scene) {
    Str error;
    if (const auto open = AssetBundleManager::GetLoadedAssetBundle(bundle, error))
      return open->m_AssetBundle->Get(scene, engine::AssetKind::Text);
    const auto file = AssetBundleManager::LoadAssetBundleFromFile(bundle);
    const auto ground = file ? file->Get(scene, engine::AssetKind::Text) : nullptr;
    AssetBundleManager::UnloadAssetBundle(bundle);
    return ground;
  }
};

}  // namespace

void ZoneData::Clear() { trees.clear(); }

void ZoneData::UseGrounds() { PathFinder::NavMeshManager::SetMeshLoader(std::make_shared<Grounds>()); }
bool ZoneData::HasGround(std::string_view scene) { return HasBundle(BundleOf(scene)) || fs::exists(FileOf(scene).view()); }

void ZoneData::AddTree(const Str& name, const Str& text) { trees[std::string(name)] = text.view(); }

std::vector<std::pair<Str, Str>> ZoneData::Trees() {
  if (!trees.empty()) return {trees.begin(), trees.end()};
  const fs::path folder = ClientLib::Globals::GetDataPath("shared_client_zone/load_when_boot/server_bt").view();
  if (!fs::is_directory(folder)) throw InvalidOperationError(Format("Unable to load {0}", folder.string()));
  std::vector<std::pair<Str, Str>> found;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.path().extension() == ".xml") found.emplace_back(entry.path().stem().string(), ReadFile(entry.path()));
  std::ranges::sort(found, {}, [](const auto& tree) { return tree.first.view(); });
  return found;
}
