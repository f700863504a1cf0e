#include "engine/Drawing/Meshes.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {
std::vector<Renderer*> renderers;
}

void Mesh::Change() {
  ++Version;
  Low = High = Data.Vertices.empty() ? Vector3{} : Data.Vertices[0].Position;
  for (const Vertex& vertex : Data.Vertices) {
    const Vector3 p = vertex.Position;
    Low = {std::min(Low.x, p.x), std::min(Low.y, p.y), std::min(Low.z, p.z)};
    High = {std::max(High.x, p.x), std::max(High.y, p.y), std::max(High.z, p.z)};
  }
}

const std::vector<Renderer*>& Renderer::All() { return renderers; }
void Renderer::OnEnable() { renderers.push_back(this); }
void Renderer::OnDisable() { std::erase(renderers, this); }

Ref<Component> MeshRenderer::Copy() const {
  const auto copy = Ref<MeshRenderer>::New();
  copy->Shape = Shape, copy->CastsShadow = CastsShadow;
  for (const auto& material : Materials) copy->Materials.push_back(material ? material->Copy() : nullptr);
  return copy;
}
Matrix4 MeshRenderer::Place() const {
  if (Hangs && !Hangs->Bones.empty()) return Hangs->Bones[0];
  Matrix4 place = Matrix4::Place(Object().Position(), Object().Rotation());
  const Vector3 scale = Object().Scale();
  for (int i = 0; i < 3; ++i) place.m[i] *= scale.x, place.m[4 + i] *= scale.y, place.m[8 + i] *= scale.z;
  return place;
}
void MeshRenderer::Bounds(Vector3& low, Vector3& high) const {
  if (!Shape) return;
  const Matrix4 place = Place();
  const Vector3 middle = place.Point((Shape->Low + Shape->High) * .5f), half = (Shape->High - Shape->Low) * .5f;
  const auto reach = [&](int axis) {
    return std::abs(place.m[axis] * half.x) + std::abs(place.m[4 + axis] * half.y) + std::abs(place.m[8 + axis] * half.z);
  };
  const Vector3 around{reach(0), reach(1), reach(2)};
  low = middle - around, high = middle + around;
}

}  // namespace engine
