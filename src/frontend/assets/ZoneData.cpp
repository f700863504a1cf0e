#include "frontend/assets/ZoneData.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <mutex>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/Session/Globals.h"
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"
#include "navigation/PathFinder/NavMeshManager.h"

namespace fs = std::filesystem;

namespace {

std::mutex lock;  // the zone's threads load meshes, too
std::map<std::string, std::string, std::less<>> grounds, trees;

Str FileOf(std::string_view scene) { return ClientLib::Globals::GetDataPath(Format("shared_client_zone/zone_navmesh/{0}.bytes", scene)); }

struct Grounds final : PathFinder::FileMeshLoader {
  std::shared_ptr<const Meshwalk::TiledNavMesh> Load(const Str& fullPath) override {
    std::unique_lock guard(lock);
    const auto ground = grounds.find(ToLower(fs::path(fullPath.view()).stem().string()));
    if (ground != grounds.end()) return Meshwalk::IO::Json::NavMeshJsonSerializer::DeserializeFromBSONAsString(ground->second);
    guard.unlock();
    return FileMeshLoader::Load(fullPath);
  }
};

}  // namespace

void ZoneData::Clear() {
  const std::lock_guard guard(lock);
  grounds.clear();
  trees.clear();
}

void ZoneData::AddGround(const Str& scene, const Str& bytes) {
  PathFinder::NavMeshManager::SetMeshLoader(std::make_shared<Grounds>());
  const std::lock_guard guard(lock);
  grounds[ToLower(scene.view())] = bytes.view();
}

bool ZoneData::HasGround(std::string_view scene) {
  const std::lock_guard guard(lock);
  return grounds.contains(ToLower(scene)) || fs::exists(FileOf(scene).view());
}

void ZoneData::AddTree(const Str& name, const Str& text) {
  const std::lock_guard guard(lock);
  trees[std::string(name)] = text.view();
}

std::vector<std::pair<Str, Str>> ZoneData::Trees() {
  const std::lock_guard guard(lock);
  if (!trees.empty()) return {trees.begin(), trees.end()};
  const fs::path folder = ClientLib::Globals::GetDataPath("shared_client_zone/load_when_boot/server_bt").view();
  if (!fs::is_directory(folder)) throw InvalidOperationError(Format("Unable to load {0}", folder.string()));
  std::vector<std::pair<Str, Str>> found;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.path().extension() == ".xml") found.emplace_back(entry.path().stem().string(), ReadFile(entry.path()));
  std::ranges::sort(found, {}, [](const auto& tree) { return tree.first.view(); });
  return found;
}
