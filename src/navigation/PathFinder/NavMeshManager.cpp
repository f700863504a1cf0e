/*
 * Turns a file path into a query over a shared mesh. Load looks in the cache first, asks the
 * current loader on a miss, stores what comes back, and builds a new query around the mesh for
 * each call. One mutex guards both the cache and the loader, but it is not held while a mesh is
 * being read.
 */
#include "navigation/PathFinder/NavMeshManager.h"

#include <filesystem>
#include <mutex>
#include <string>
#include <unordered_map>

#include "base/Errors.h"
#include "base/Text.h"
#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

namespace PathFinder {

using Mesh = std::shared_ptr<const Meshwalk::TiledNavMesh>;

Mesh FileMeshLoader::Load(const Str& fullPath) {
  std::error_code error;
  // With the error code, a path that can't be examined counts as a missing file instead of raising
  // a filesystem error.
  if (std::filesystem::exists(std::string(fullPath), error)) return Meshwalk::IO::Json::NavMeshJsonSerializer::Deserialize(fullPath);
  Logger::Log::Error("FileMeshLoader", "NavMesh File {0} Not Found!", fullPath);
  throw FileNotFoundError(Format("NavMesh File {0} Not Found!", fullPath));
}

namespace NavMeshManager {

namespace {

std::mutex lock;
std::unordered_map<std::string, Mesh> meshes;
std::shared_ptr<IMeshLoader> loader = std::make_shared<FileMeshLoader>();

Mesh Find(const std::string& key) {
  std::lock_guard guard(lock);
  const auto found = meshes.find(key);
  return found == meshes.end() ? nullptr : found->second;
}

}  // namespace

void SetMeshLoader(std::shared_ptr<IMeshLoader> impl) {
  std::lock_guard guard(lock);
  if (impl) loader = std::move(impl);
}

Ref<Meshwalk::NavMeshQuery> Load(const Str& filePath) {
  if (filePath.IsNull()) throw ArgumentNullError("filePath", "NavMeshManager.Load() - fail. invalid parameter filPath ");
  // Both "maps/Town.json" and "old/TOWN.bin" give the key "town".
  const std::string key = ToLower(std::filesystem::path(std::string(filePath)).stem().string());
  Mesh mesh = Find(key);
  if (!mesh) {
    std::unique_lock guard(lock);
    // This copy keeps the loader alive if SetMeshLoader replaces it meanwhile, and other threads
    // can use the cache during a slow load.
    const auto from = loader;
    guard.unlock();
    // Two threads may both load it; the first one's is kept.
    mesh = from->Load(filePath);
    // Thrown before the cache is touched, so no null entry stays behind and the next call tries
    // again.
    if (!mesh) throw InvalidOperationError(Format("There is no navigation mesh in {0}.", filePath));
    guard.lock();
    meshes.emplace(key, mesh);
  }
  return Ref<Meshwalk::NavMeshQuery>::New(mesh, mesh->maxPolys);
}

}  // namespace NavMeshManager

}  // namespace PathFinder
