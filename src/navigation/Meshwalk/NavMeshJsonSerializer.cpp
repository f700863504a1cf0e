/*
 * Turns navigation meshes into JSON or BSON and back by way of one Document, whose members mirror
 * the file. Reading goes from path to bytes to Document, and MeshOf then builds the mesh by
 * handing over the tiles one at a time. Writing encodes the Document as JSON text first and
 * derives both file forms from that text.
 */
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"

#include <bit>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Text.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk::IO::Json::NavMeshJsonSerializer {

namespace {

constexpr std::string_view kBinary = ".bytes", kText = ".json";

struct Document {
  std::optional<Geometry::Vector3> origin;
  // Optional, so that MeshOf can tell a value that the file lacks from one that is 0.
  std::optional<float> tileWidth, tileHeight;
  std::optional<int32_t> maxTiles, maxPolys;
  int32_t tileLookupTableSize = 0, tileLookupTableMask = 0, saltBits = 0, tileBits = 0, polyBits = 0;  // for other readers
  Seq<Pathfinding::MeshTile> tiles;
  FIELDS(origin, tileWidth, tileHeight, maxTiles, maxPolys, tileLookupTableSize, tileLookupTableMask, saltBits, tileBits, polyBits, tiles)
};

// Takes the document by value because its tiles are moved into the mesh. Callers therefore hand
// theirs over with std::move and don't use it again.
std::shared_ptr<const TiledNavMesh> MeshOf(Document document) {
  if (!document.origin || !document.tileWidth || !document.tileHeight || !document.maxTiles || !document.maxPolys)
    throw FormatError("A navigation mesh needs an origin, a tile size and its numbers of tiles and polygons.");
  const auto mesh =
      std::make_shared<TiledNavMesh>(*document.origin, *document.tileWidth, *document.tileHeight, *document.maxTiles, *document.maxPolys);
  for (Pathfinding::MeshTile& tile : document.tiles.Edit()) mesh->AddTile(std::move(tile));
  return mesh;
}

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::ostringstream content;
  // An empty file sets the failure flag of `content`, not of `file`. It thus comes back as an
  // empty string, which the callers turn into null, while a file that didn't open throws below.
  if (file) content << file.rdbuf();
  if (!file) throw FileNotFoundError(Format("Could not read file '{0}'.", path));
  return std::move(content).str();
}

void WriteFile(const std::filesystem::path& path, std::string_view content) {
  std::ofstream file(path, std::ios::binary);
  file << content;
  // Closing flushes what is still buffered, so the check has to come after it to notice a write
  // that fails only then.
  file.close();
  if (!file) throw InvalidOperationError(Format("Could not write file '{0}'.", path.string()));
}

}  // namespace

std::shared_ptr<const TiledNavMesh> DeserializeFromBSONAsString(std::string_view bytes) {
  if (bytes.empty()) return nullptr;
  Document document;
  base::Json::DecodeBson(bytes, document);
  return MeshOf(std::move(document));
}

std::shared_ptr<const TiledNavMesh> DeserializeFromJSONAsString(std::string_view text) {
  if (IsNullOrWhiteSpace(text)) return nullptr;
  Document document;
  base::Json::Decode(text, document);
  return MeshOf(std::move(document));
}

std::shared_ptr<const TiledNavMesh> Deserialize(std::string_view path) {
  if (ContainsIgnoreCase(path, kBinary)) return DeserializeFromBSONAsString(ReadFile(std::string(path)));
  if (ContainsIgnoreCase(path, kText)) return DeserializeFromJSONAsString(ReadFile(std::string(path)));
  return nullptr;
}

void Serialize(std::string_view path, const TiledNavMesh& mesh) {
  // A quarter of the tiles, rounded up to a power of two so that size - 1 works as a bit mask: 100
  // tiles give 25, then 32 and the mask 31. Fewer than 4 tiles give 0, which bit_ceil makes 1,
  // with the mask 0.
  const auto tableSize = static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(mesh.maxTiles) / 4));
  const std::string json = base::Json::Encode(Document{mesh.origin, static_cast<float>(mesh.tileWidth), static_cast<float>(mesh.tileHeight),
                                                       mesh.maxTiles, mesh.maxPolys, tableSize, tableSize - 1, mesh.saltBits, mesh.tileBits,
                                                       mesh.polyBits, Seq<Pathfinding::MeshTile>(mesh.tiles())});
  std::filesystem::path file(path);
  if (ContainsIgnoreCase(path, kText)) return WriteFile(file, base::Json::Indented(json));
  if (ContainsIgnoreCase(path, kBinary)) return WriteFile(file, base::Json::ToBson(json));
  // replace_extension changes `file` itself, and the next line starts from that: "town" becomes
  // "town.json" and then "town.bytes". An extension of another kind is replaced, not kept.
  WriteFile(file.replace_extension(kText), base::Json::Indented(json));
  WriteFile(file.replace_extension(kBinary), base::Json::ToBson(json));
}

}  // namespace Meshwalk::IO::Json::NavMeshJsonSerializer
