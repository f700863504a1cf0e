#include "engine/Drawing/Casts.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Meshes.h"

namespace engine {
namespace {

constexpr float kNone = 2;  // a share of the way that is never reached

std::vector<SceneCollider*>& Colliders() {
  static std::vector<SceneCollider*> all;
  return all;
}

// Where a line enters a ball around (0, 0, 0).
float MeetBall(Vector3 from, Vector3 way, float radius) {
  const float a = Dot(way, way), b = Dot(from, way), c = Dot(from, from) - radius * radius, root = b * b - a * c;
  return root < 0 || a == 0 || c < 0 ? kNone : (-b - std::sqrt(root)) / a;
}

}  // namespace

Hit SceneCollider::Cast(const Ray& ray, float reach) const {
  if (!IsActive()) return {};
  const GameObject& object = Object();
  const Vector3 from = object.ToLocal(ray.From), way = (object.ToLocal(ray.From + ray.Way) - from) * reach;
  Vector3 normal;
  const float share = Meet(from, way, normal);
  if (!(share >= 0 && share <= 1)) return {};
  normal = object.Rotation() * (normal / object.Scale());
  return {ray.At(share * reach), normal * (1 / std::max(normal.Length(), 1e-9f)), share * reach, const_cast<SceneCollider*>(this)};
}

void SceneCollider::OnEnable() { Colliders().push_back(this); }
void SceneCollider::OnDisable() { std::erase(Colliders(), this); }

Hit Cast(const Ray& ray, float reach, uint32_t layers) {
  Hit nearest;
  for (const SceneCollider* each : Colliders()) {
    if (!(layers >> each->Object().Layer & 1)) continue;
    if (const Hit hit = each->Cast(ray, reach)) nearest = hit, reach = hit.Distance;
  }
  return nearest;
}
Hit CastDown(Vector3 from, float reach, uint32_t layers) { return Cast({from, {0, -1, 0}}, reach, layers); }

constexpr int kSteps = 12;

void GroundHeights::Measure(Vector3 middle, float reach, uint32_t grounds) {
  if (!heights_.empty() && middle == middle_ && reach == reach_) return;
  middle_ = middle, reach_ = reach;
  heights_.clear();
  const auto off = [&](int k) { return (static_cast<float>(k) / kSteps * 2 - 1) * reach; };
  for (int i = 0; i <= kSteps; ++i)
    for (int j = 0; j <= kSteps; ++j) {
      const Hit ground = CastDown({middle.x + off(j), middle.y + reach, middle.z + off(i)}, 3 * reach, grounds);
      heights_.push_back(ground ? ground.Point.y : middle.y);
    }
}
float GroundHeights::At(float px, float pz) const {
  const auto place = [&](float p, float middle) { return std::clamp(((p - middle) / reach_ + 1) / 2 * kSteps, 0.f, kSteps - .001f); };
  const float x = place(px, middle_.x), z = place(pz, middle_.z), u = x - std::floor(x), v = z - std::floor(z);
  const float* at = &heights_[static_cast<int>(z) * (kSteps + 1) + static_cast<int>(x)];
  return (at[0] * (1 - u) + at[1] * u) * (1 - v) + (at[kSteps + 1] * (1 - u) + at[kSteps + 2] * u) * v;
}

float BoxCollider::Meet(Vector3 from, Vector3 way, Vector3& normal) const {
  const Vector3 start = from - Center;
  const float starts[] = {start.x, start.y, start.z}, ways[] = {way.x, way.y, way.z};
  const float sizes[] = {std::abs(Size.x) / 2, std::abs(Size.y) / 2, std::abs(Size.z) / 2};
  float enters = -1, leaves = kNone;
  int side = 0;
  for (int i = 0; i < 3; ++i) {
    if (ways[i] == 0) {
      if (std::abs(starts[i]) > sizes[i]) return kNone;
      continue;
    }
    const float near = (-std::copysign(sizes[i], ways[i]) - starts[i]) / ways[i],
                far = (std::copysign(sizes[i], ways[i]) - starts[i]) / ways[i];
    if (near > enters) enters = near, side = i;
    leaves = std::min(leaves, far);
  }
  if (enters < 0 || enters > leaves) return kNone;
  (side == 0 ? normal.x : side == 1 ? normal.y : normal.z) = ways[side] > 0 ? -1.f : 1.f;
  return enters;
}

void BoxCollider::Fit() {
  Vector3 low{1e9f, 1e9f, 1e9f}, high{-1e9f, -1e9f, -1e9f};
  const auto add = [&](Vector3 p) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
  };
  for (const MeshRenderer* mesh : Object().GetComponentsBelow<MeshRenderer>())
    if (mesh->Shape)
      for (const Vertex& vertex : mesh->Shape->Data.Vertices) add(Object().ToLocal(mesh->Object().ToWorld(vertex.Position)));
  if (low.x > high.x) return;
  Center = (low + high) * .5f, Size = high - low;
}

float CapsuleCollider::Meet(Vector3 from, Vector3 way, Vector3& normal) const {
  const Vector3 start = from - Center;
  const float half = std::max(Height / 2 - Radius, 0.f);  // of its straight part
  const auto put = [&](float share, float middle) {
    const Vector3 point = start + way * share;
    normal = point - Vector3{0, middle, 0};
    return share;
  };
  // Nothing is met from within.
  if ((start - Vector3{0, std::clamp(start.y, -half, half), 0}).Length() < Radius) return kNone;
  const float share = [&] {
    const Vector3 flatStart{start.x, 0, start.z}, flatWay{way.x, 0, way.z};
    return MeetBall(flatStart, flatWay, Radius);
  }();
  if (const float y = start.y + way.y * share; share >= 0 && share <= 1 && std::abs(y) <= half) return put(share, y);
  const float low = MeetBall(start + Vector3{0, half, 0}, way, Radius), high = MeetBall(start - Vector3{0, half, 0}, way, Radius);
  const bool isLow = low >= 0 && (low < high || high < 0);
  return put(isLow ? low : high, isLow ? -half : half);
}

// Triangles by the squares of the ground that they lie over.
struct MeshCollider::Grid : Counted {
  struct Triangle {
    Vector3 Corner, A, B;  // sides that begin there
  };
  std::vector<Triangle> Triangles;
  std::vector<uint32_t> First, Listed;  // those of a square, one after the other
  float Left = 0, Near = 0, Cell = 1;
  int Columns = 1, Rows = 1;

  explicit Grid(std::span<const Vector3> points) {
    if (points.size() < 3) points = {};
    Vector3 low{1e9f, 0, 1e9f}, high{-1e9f, 0, -1e9f};
    for (const Vector3 p : points)
      low = {std::min(low.x, p.x), 0, std::min(low.z, p.z)}, high = {std::max(high.x, p.x), 0, std::max(high.z, p.z)};
    for (size_t i = 0; i + 2 < points.size(); i += 3)
      Triangles.push_back({points[i], points[i + 1] - points[i], points[i + 2] - points[i]});
    First.assign(2, 0);
    if (Triangles.empty()) return;

    // As many squares as triangles.
    const float width = high.x - low.x, depth = high.z - low.z;
    Cell = std::max({std::sqrt(width * depth / static_cast<float>(Triangles.size())), width / 1000, depth / 1000, 1e-3f});
    Left = low.x, Near = low.z;
    Columns = static_cast<int>(width / Cell) + 1, Rows = static_cast<int>(depth / Cell) + 1;
    First.assign(static_cast<size_t>(Columns) * Rows + 1, 0);
    Fill([&](size_t square, uint32_t) { ++First[square + 1]; });
    for (size_t i = 1; i < First.size(); ++i) First[i] += First[i - 1];
    Listed.resize(First.back());
    std::vector<uint32_t> next(First.begin(), First.end() - 1);
    Fill([&](size_t square, uint32_t triangle) { Listed[next[square]++] = triangle; });
  }

  int Column(float x) const { return std::clamp(static_cast<int>((x - Left) / Cell), 0, Columns - 1); }
  int Row(float z) const { return std::clamp(static_cast<int>((z - Near) / Cell), 0, Rows - 1); }

  template <class Add>
  void Fill(Add add) const {
    for (uint32_t i = 0; i < Triangles.size(); ++i) {
      const Triangle& t = Triangles[i];
      const auto [x0, x1] = std::minmax({t.Corner.x, t.Corner.x + t.A.x, t.Corner.x + t.B.x});
      const auto [z0, z1] = std::minmax({t.Corner.z, t.Corner.z + t.A.z, t.Corner.z + t.B.z});
      for (int row = Row(z0); row <= Row(z1); ++row)
        for (int column = Column(x0); column <= Column(x1); ++column) add(static_cast<size_t>(row) * Columns + column, i);
    }
  }

  void Test(int column, int row, Vector3 from, Vector3 way, float& nearest, Vector3& normal) const {
    const size_t square = static_cast<size_t>(row) * Columns + column;
    for (uint32_t i = First[square]; i < First[square + 1]; ++i) {
      const Triangle& t = Triangles[Listed[i]];
      const Vector3 across = Cross(way, t.B);
      const float whole = Dot(t.A, across);
      if (whole == 0) continue;
      const Vector3 start = from - t.Corner;
      const float u = Dot(start, across) / whole;
      if (u < -1e-5f || u > 1 + 1e-5f) continue;
      const Vector3 other = Cross(start, t.A);
      const float v = Dot(way, other) / whole, share = Dot(t.B, other) / whole;
      if (v < -1e-5f || u + v > 1 + 1e-5f || share < 0 || share >= nearest) continue;
      nearest = share;
      normal = Cross(t.A, t.B);
      if (Dot(normal, way) > 0) normal = normal * -1;
    }
  }

  float Meet(Vector3 from, Vector3 way, Vector3& normal) const {
    float nearest = kNone;
    if (way.x == 0 && way.z == 0) {
      const float x = (from.x - Left) / Cell, z = (from.z - Near) / Cell;
      if (x >= 0 && z >= 0 && x <= static_cast<float>(Columns) && z <= static_cast<float>(Rows))
        Test(Column(from.x), Row(from.z), from, way, nearest, normal);
      return nearest;
    }
    // The part of the way that lies over the squares.
    float begin = 0, end = 1;
    const auto cut = [&](float start, float step, float low, float high) {
      if (step == 0) return start >= low && start <= high;
      const float a = (low - start) / step, b = (high - start) / step;
      begin = std::max(begin, std::min(a, b)), end = std::min(end, std::max(a, b));
      return begin <= end;
    };
    if (!cut(from.x, way.x, Left, Left + Cell * static_cast<float>(Columns)) ||
        !cut(from.z, way.z, Near, Near + Cell * static_cast<float>(Rows)))
      return kNone;
    int column = Column(from.x + way.x * begin), row = Row(from.z + way.z * begin);
    // The share at which the next column or row begins.
    const auto next = [&](int at, float start, float step, float low) {
      return step == 0 ? 1e9f : (low + static_cast<float>(at + (step > 0)) * Cell - start) / step;
    };
    while (column >= 0 && column < Columns && row >= 0 && row < Rows) {
      Test(column, row, from, way, nearest, normal);
      const float x = next(column, from.x, way.x, Left), z = next(row, from.z, way.z, Near);
      const float leaves = std::min(x, z);
      if (nearest <= leaves || leaves > end) break;
      if (x <= z)
        column += way.x > 0 ? 1 : -1;
      else
        row += way.z > 0 ? 1 : -1;
    }
    return nearest;
  }
};

void MeshCollider::Set(std::span<const Vector3> triangles) { grid_ = Ref<Grid>::New(triangles); }
void MeshCollider::Set(const MeshData& mesh) {
  std::vector<Vector3> points;
  points.reserve(mesh.Indices.size());
  for (const uint32_t i : mesh.Indices) points.push_back(mesh.Vertices[i].Position);
  Set(points);
}
float MeshCollider::Meet(Vector3 from, Vector3 way, Vector3& normal) const { return grid_ ? grid_->Meet(from, way, normal) : kNone; }

Ref<Component> BoxCollider::Copy() const {
  const auto copy = Ref<BoxCollider>::New();
  copy->Center = Center, copy->Size = Size;
  return copy;
}
Ref<Component> CapsuleCollider::Copy() const {
  const auto copy = Ref<CapsuleCollider>::New();
  copy->Center = Center, copy->Radius = Radius, copy->Height = Height;
  return copy;
}
Ref<Component> MeshCollider::Copy() const {
  const auto copy = Ref<MeshCollider>::New();
  copy->grid_ = grid_;
  return copy;
}

}  // namespace engine
