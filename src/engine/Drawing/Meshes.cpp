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
Ref<Component> MeshRenderer::Copy() const {
  const auto copy = Ref<MeshRenderer>::New();
  copy->Shape = Shape, copy->CastsShadow = CastsShadow;
  for (const auto& material : Materials) copy->Materials.push_back(material ? material->Copy() : nullptr);
  return copy;
}

}  // namespace engine
