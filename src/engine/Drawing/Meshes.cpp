#include "engine/Drawing/Meshes.h"

#include <algorithm>

namespace engine {

void Mesh::Change() {
  ++Version;
  Low = High = Data.Vertices.empty() ? Vector3{} : Data.Vertices[0].Position;
  for (const Vertex& vertex : Data.Vertices) {
    const Vector3 p = vertex.Position;
    Low = {std::min(Low.x, p.x), std::min(Low.y, p.y), std::min(Low.z, p.z)};
    High = {std::max(High.x, p.x), std::max(High.y, p.y), std::max(High.z, p.z)};
  }
}

void Renderer::OnEnable() {}
void Renderer::OnDisable() {}

void MeshRenderer::Bounds(Vector3& low, Vector3& high) const {}

}  // namespace engine
