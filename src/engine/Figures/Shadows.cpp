#include "engine/Figures/Shadows.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Drawing/Canvas.h"

namespace engine {
namespace {

constexpr float kAbove = .04f;  // the ground, or both would flicker
constexpr float kUp = 1;        // casts begin above the object, whose feet may be a little in the ground

}  // namespace

void GroundMark::Bounds(Vector3& low, Vector3& high) const {
  const float reach = Size * std::max(1.f, Aspect);
  low = Object().Position() - Vector3{reach, Reach, reach}, high = Object().Position() + Vector3{reach, reach, reach};
}

void GroundMark::Draw(Canvas& canvas, const Camera&) {
  const Vector3 place = Object().Position();
  const Hit ground = CastDown(place + Vector3{0, kUp, 0}, Reach + kUp, Grounds);
  if (!ground) return;
  const Tile whole = art::Stamps(canvas.Pictures).Find(Stamp);
  engine::Color color = Color;
  color.a *= 1 - std::max(place.y - ground.Point.y, 0.f) / std::max(Reach, 1e-3f);
  const Vector3 ahead = Quaternion::Euler(0, AnglesOf(Object().Rotation()).y, 0) * Vector3{0, 0, 1}, right = Cross({0, 1, 0}, ahead);

  // A large one follows the ground, a small one leans as the ground does below its middle.
  const int steps = std::clamp(static_cast<int>(std::ceil(Size * std::max(1.f, Aspect))), 1, 8);
  const auto at = [&](int column, int row) {
    const auto share = [&](int i) { return static_cast<float>(i) / static_cast<float>(steps) * 2 - 1; };
    const Vector3 off = right * (share(column) * Size) + ahead * (share(row) * Size * Aspect);
    Vector3 p = ground.Point + off;
    if (steps == 1) {
      p.y -= (ground.Normal.x * off.x + ground.Normal.z * off.z) / std::max(ground.Normal.y, .3f);
    } else if (const Hit hit = CastDown({p.x, ground.Point.y + Size + kUp, p.z}, 2 * Size + Reach, Grounds)) {
      p.y = hit.Point.y;
    }
    p.y += kAbove;
    return p;
  };
  std::vector<Vector3> points;
  for (int row = 0; row <= steps; ++row)
    for (int column = 0; column <= steps; ++column) points.push_back(at(column, row));
  for (int row = 0; row < steps; ++row)
    for (int column = 0; column < steps; ++column) {
      Tile part = whole;
      part.Width = static_cast<uint16_t>(whole.Width / steps), part.Height = static_cast<uint16_t>(whole.Height / steps);
      part.X = static_cast<uint16_t>(whole.X + column * part.Width);
      part.Y = static_cast<uint16_t>(whole.Y + (steps - 1 - row) * part.Height);
      const Vector3* low = &points[row * (steps + 1) + column];
      const Vector3* high = low + steps + 1;
      canvas.Quad(part, {high[0], high[1], low[1], low[0]}, {color, color, color, color}, Light, false);
    }
}

Ref<Component> GroundMark::Copy() const {
  const auto copy = Ref<GroundMark>::New();
  copy->Stamp = Stamp, copy->Color = Color, copy->Light = Light, copy->Size = Size, copy->Aspect = Aspect, copy->Reach = Reach;
  copy->Grounds = Grounds;
  return copy;
}

void AreaMark::Bounds(Vector3& low, Vector3& high) const {
  const float reach = std::max(Area.To, Area.Width);
  const Vector3 middle = Object().Position() + Area.Position;
  low = middle - Vector3{reach, reach, reach}, high = middle + Vector3{reach, reach, reach};
}

void AreaMark::Draw(Canvas& canvas, const Camera&) {
  art::Area area = Area;
  area.Position = area.Position + Object().Position();
  area.Heading += AnglesOf(Object().Rotation()).y;
  ground_.Measure(area.Position, std::max(area.To, area.Width) + .5f, Grounds);
  art::Stamps stamps(canvas.Pictures);
  art::Draw(canvas, stamps, area, [this](float x, float z) { return ground_.At(x, z); });
}

Ref<Component> AreaMark::Copy() const {
  const auto copy = Ref<AreaMark>::New();
  copy->Area = Area, copy->Grounds = Grounds;
  return copy;
}

}  // namespace engine
