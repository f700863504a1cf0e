// Meshes by the name of their file, each loaded once and kept for the whole run. Safe to
// call from any thread.
#pragma once

#include <memory>

#include "base/Ref.h"
#include "base/Str.h"
#include "navigation/Meshwalk/Fwd.h"

namespace PathFinder {

// Where the meshes come from.
class IMeshLoader {
 public:
  virtual ~IMeshLoader() = default;
  // Throws if there is no such mesh.
  virtual std::shared_ptr<const Meshwalk::TiledNavMesh> Load(const Str& fullPath) = 0;
};

class FileMeshLoader : public IMeshLoader {
 public:
  std::shared_ptr<const Meshwalk::TiledNavMesh> Load(const Str& fullPath) override;
};

namespace NavMeshManager {

// Null keeps the one there is. Files, until there is another.
void SetMeshLoader(std::shared_ptr<IMeshLoader> impl);
// A new query over the mesh. Paths with the same file name share it, whatever their
// folder, extension and letter case.
Ref<Meshwalk::NavMeshQuery> Load(const Str& filePath);

}  // namespace NavMeshManager

}  // namespace PathFinder
