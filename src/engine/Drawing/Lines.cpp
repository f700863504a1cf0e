#include "engine/Drawing/Lines.h"

#include <algorithm>

#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Stamps.h"
#include "engine/Drawing/UiPicture.h"
#include "engine/Ui/Text.h"
#include "engine/Ui/Widget.h"

namespace engine {
namespace {

void Around(Vector3& low, Vector3& high, Vector3 p, float reach) {
  low = {std::min(low.x, p.x - reach), std::min(low.y, p.y - reach), std::min(low.z, p.z - reach)};
  high = {std::max(high.x, p.x + reach), std::max(high.y, p.y + reach), std::max(high.z, p.z + reach)};
}

}  // namespace

void DrawBand(Canvas& canvas, std::span<const BandPoint> points, Vector3 ahead, std::string_view stamp, float light) {
  if (points.size() < 2) return;
  const Tile tile = art::Stamps(canvas.Pictures).Find(stamp.empty() ? "line" : stamp);
  Vector3 side;
  const auto half = [&](size_t i) {
    const Vector3 way = points[std::min(i + 1, points.size() - 1)].Place - points[i ? i - 1 : 0].Place;
    if (const Vector3 across = Cross(ahead, way); across.Length() > 1e-5f) side = across * (1 / across.Length());
    return side * (points[i].Width / 2);
  };
  Vector3 before = half(0);
  for (size_t i = 1; i < points.size(); ++i) {
    const BandPoint &a = points[i - 1], &b = points[i];
    const Vector3 now = half(i);
    if (stamp.empty())
      canvas.Quad(tile, {a.Place - before, b.Place - now, b.Place + now, a.Place + before}, {a.Color, b.Color, b.Color, a.Color}, light,
                  true);
    else
      canvas.Quad(tile, {b.Place - now, b.Place + now, a.Place + before, a.Place - before}, {b.Color, b.Color, a.Color, a.Color}, light,
                  false);
    before = now;
  }
}

void Line::Bounds(Vector3& low, Vector3& high) const {
  low = {1e9f, 1e9f, 1e9f}, high = low * -1;
  for (const Vector3 point : Points) Around(low, high, IsInWorld ? point : Object().ToWorld(point), std::max(Width, EndWidth));
}
void Line::Draw(Canvas& canvas, const Camera& camera) {
  std::vector<BandPoint> line;
  for (size_t i = 0; i < Points.size(); ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(std::max<size_t>(Points.size() - 1, 1));
    line.push_back(
        {IsInWorld ? Points[i] : Object().ToWorld(Points[i]), Width + (EndWidth - Width) * share, Between(Color, EndColor, share)});
  }
  DrawBand(canvas, line, LiesFlat ? Vector3{0, -1, 0} : camera.Object().Rotation() * Vector3{0, 0, 1}, Stamp, Light);
}
Ref<Component> Line::Copy() const {
  const auto copy = Ref<Line>::New();
  copy->Points = Points, copy->IsInWorld = IsInWorld, copy->LiesFlat = LiesFlat, copy->Width = Width, copy->EndWidth = EndWidth;
  copy->Color = Color, copy->EndColor = EndColor, copy->Light = Light, copy->Stamp = Stamp;
  return copy;
}

void SceneText::Bounds(Vector3& low, Vector3& high) const {
  const Vector2 size = MeasureText(Text, {Size});
  low = {1e9f, 1e9f, 1e9f}, high = low * -1;
  Around(low, high, Object().Position(), (size.x + size.y) / 2);
}
void SceneText::Draw(Canvas& canvas, const Camera& camera) {
  const Vector2 size = MeasureText(Text, {Size});
  const Quaternion eye = camera.Object().Rotation();
  const Vector3 right = eye * Vector3{1, 0, 0}, up = eye * Vector3{0, 1, 0};
  canvas.Letters(Text, Object().Position() - right * (size.x / 2) + up * (size.y / 2), right * Size, up * Size, Color, IsOutlined);
}
Ref<Component> SceneText::Copy() const {
  const auto copy = Ref<SceneText>::New();
  copy->Text = Text, copy->Size = Size, copy->Color = Color, copy->IsOutlined = IsOutlined;
  return copy;
}

namespace {

struct Standing {
  Widget* What;
  Vector2 Place, X, Y;
  float Alpha;
};
void Collect(const GameObject& object, Standing above, std::vector<Standing>& found) {
  for (const auto& component : object.Components())
    if (component->UiPart() == Component::Part::Widget && component->IsActive()) {
      above.What = static_cast<Widget*>(component.get());
      above.Alpha *= above.What->Alpha;
      found.push_back(above);
    }
  for (const auto& child : object.Children()) {
    if (!child->Active()) continue;
    Standing own = above;
    own.Place = above.Place + above.X * child->LocalPosition.x + above.Y * child->LocalPosition.y;
    const Vector3 x = child->LocalRotation * Vector3{child->LocalScale.x, 0, 0},
                  y = child->LocalRotation * Vector3{0, child->LocalScale.y, 0};
    own.X = above.X * x.x + above.Y * x.y, own.Y = above.X * y.x + above.Y * y.y;
    Collect(*child, own, found);
  }
}

}  // namespace

void SceneWidgets::Bounds(Vector3& low, Vector3& high) const {
  low = {1e9f, 1e9f, 1e9f}, high = low * -1;
  Around(low, high, Object().Position(), 1);
}
void SceneWidgets::Draw(Canvas& canvas, const Camera& camera) {
  if (!canvas.Sprites || Alpha <= 0) return;
  constexpr float kFine = 2;  // pixels of a unit
  std::vector<Standing> all;
  Collect(Object(), {nullptr, {}, {kFine, 0}, {0, kFine}, Alpha}, all);
  std::ranges::stable_sort(all, {}, [](const Standing& each) { return each.What->Depth; });
  const size_t first = canvas.Vertices.size();
  for (const Standing& each : all) {
    canvas.Place(each.Place, each.X, each.Y, {-1e9f, -1e9f, 1e9f, 1e9f});
    each.What->Paint(canvas, *canvas.Sprites, each.Alpha);
  }
  const Quaternion eye = camera.Object().Rotation();
  const float unit = Unit * Object().Scale().x / kFine;
  canvas.Stand(first, Object().Position(), eye * Vector3{unit, 0, 0}, eye * Vector3{0, unit, 0});
}
Ref<Component> SceneWidgets::Copy() const {
  const auto copy = Ref<SceneWidgets>::New();
  copy->Unit = Unit, copy->Alpha = Alpha;
  return copy;
}

}  // namespace engine
