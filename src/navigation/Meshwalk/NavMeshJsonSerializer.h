// Navigation-mesh files: the tiled mesh as JSON (".json") or as its binary form BSON
// (".bytes"). Reading throws if anything in them is malformed or missing.
#pragma once

#include <memory>
#include <string_view>

#include "navigation/Meshwalk/Fwd.h"

namespace Meshwalk::IO::Json::NavMeshJsonSerializer {

// Null, without a look at the file, for a path of neither kind. FileNotFoundError if
// there is no such file.
std::shared_ptr<const TiledNavMesh> Deserialize(std::string_view path);
// Null for an empty document.
std::shared_ptr<const TiledNavMesh> DeserializeFromBSONAsString(std::string_view bytes);
std::shared_ptr<const TiledNavMesh> DeserializeFromJSONAsString(std::string_view text);

// To a path of neither kind it writes both, side by side.
void Serialize(std::string_view path, const TiledNavMesh& mesh);

}  // namespace Meshwalk::IO::Json::NavMeshJsonSerializer
