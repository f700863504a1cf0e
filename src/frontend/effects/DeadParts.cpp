#include "frontend/effects/DeadParts.h"

#include <algorithm>
#include <cmath>

#include "engine/Assets/Library.h"
#include "engine/Assets/StandIns.h"
#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Stamps.h"
#include "engine/Figures/Figure.h"
#include "engine/Figures/Model.h"
#include "foundation/Util/RAND.h"
#include "frontend/shell/Shared.h"

using namespace engine;
using OVK::Shared::Chance;
using Util::RAND::Range, Util::RAND::RangeInt;

namespace {

constexpr float kLively = 4;  // gravity and the leap are so much stronger than the world's
constexpr float kFade = 4;    // a second

}  // namespace

void DeadPart::OnEnable() {
  Renderer::OnEnable();
  Reset();
}

void DeadPart::Reset() {
  spin_ = static_cast<float>(RangeInt(180, 360) * (Util::RAND::Bool() ? 1 : -1)), spinTime_ = 0;
  const float spread = static_cast<float>(RangeInt(2, 4)) * std::sqrt(Chance(0, 1)), way = Chance(0, 6.2831853), back = Chance(2, 5);
  const auto parent = Object().Parent();
  const Vector3 ahead = (parent ? parent->Rotation() : Quaternion()) * Vector3{0, 0, 1};
  force_ = {spread * std::cos(way) - back * ahead.x, Chance(2.5, 3.7) * kLively, spread * std::sin(way) - back * ahead.z};
  Color.a = 1;
  Object().LocalPosition = {0, Size * Object().LocalScale.y, 0};
  Object().LocalRotation = {};
  bounces_ = 0, mostBounces_ = RangeInt(3, 6);
  isPlaying_ = true;
}

void DeadPart::Update() {
  if (!isPlaying_) return;
  const float seconds = Time::deltaTime();
  GameObject& piece = Object();
  if (bounces_ < mostBounces_) spinTime_ += seconds;
  piece.LocalPosition = piece.LocalPosition + force_ * seconds;
  if (const auto camera = Camera::Main()) piece.Rotation(LookAlong(camera->Object().Position() - piece.Position()));
  const Vector3 angles = AnglesOf(piece.LocalRotation);
  piece.LocalRotation = Quaternion::Euler(angles.x, angles.y, std::fmod(spin_ * spinTime_, 360.f));

  if (const float low = Size * piece.LocalScale.y; force_.y < 0 && piece.LocalPosition.y < low) {
    piece.LocalPosition.y = low;
    ++bounces_;
    force_.y = std::abs(force_.y) / 2;
  }
  force_.y -= seconds * 9.8f * kLively;
  float drag = 1;
  if (bounces_ >= mostBounces_) {
    Color.a = std::max(Color.a - seconds * kFade, 0.f);
    isPlaying_ = Color.a > 0;
    drag += static_cast<float>(bounces_ - mostBounces_) * 3;
  }
  const float kept = std::max(1 - drag * seconds, 0.f);
  force_.x *= kept, force_.z *= kept;
}

void DeadPart::Bounds(Vector3& low, Vector3& high) const {
  const float reach = 1.5f * Size * Object().Scale().x;
  low = Object().Position() - Vector3{reach, reach, reach}, high = Object().Position() + Vector3{reach, reach, reach};
}
void DeadPart::Draw(Canvas& canvas, const Camera&) {
  if (Color.a <= 0) return;
  const Vector3 place = Object().Position();
  const Quaternion turn = Object().Rotation();
  const float size = Size * Object().Scale().x;
  const Vector3 right = turn * Vector3{size, 0, 0}, up = turn * Vector3{0, size, 0};
  canvas.Quad(art::Stamps(canvas.Pictures).Find("rock"), {place - right + up, place + right + up, place + right - up, place - right - up},
              {Color, Color, Color, Color}, 0, false);
}

bool DeadPartsEffect::IsPlaying() const {
  return std::any_of(sprites.begin(), sprites.end(), [](const auto& piece) { return piece && piece->IsActive() && piece->IsPlaying(); });
}

namespace {

// Colours of the model, of which each covers as much as any other.
std::vector<Color> ColorsOf(const MeshData& mesh, size_t count) {
  const auto vertex = [&](size_t corner) -> const Vertex& { return mesh.Vertices[mesh.Indices[corner]]; };
  std::vector<float> areas;  // up to each triangle
  for (size_t i = 0; i + 2 < mesh.Indices.size(); i += 3) {
    const Vector3 a = vertex(i + 1).Position - vertex(i).Position, b = vertex(i + 2).Position - vertex(i).Position;
    const Vector3 across{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    areas.push_back(across.Length() + (areas.empty() ? 0 : areas.back()));
  }
  std::vector<Color> colors;
  for (size_t i = 0; i < count && !areas.empty(); ++i) {
    const float at = areas.back() * (static_cast<float>(i) + .5f) / static_cast<float>(count);
    const auto triangle = std::min<size_t>(std::lower_bound(areas.begin(), areas.end(), at) - areas.begin(), areas.size() - 1);
    const auto& color = vertex(3 * triangle).Color;
    colors.push_back({static_cast<float>(color[0]) / 255, static_cast<float>(color[1]) / 255, static_cast<float>(color[2]) / 255, 1});
  }
  return colors;
}

void MakePieces(GameObject& object, std::string_view, std::string_view name) {
  art::Library& art = art::Library::OfTheGame();
  auto& effect = object.AddComponent<DeadPartsEffect>();
  for (const Color& color : ColorsOf(art.Get(art.Choose("monsters", name)).Dyed(), 16)) {
    auto& part = GameObject::Create("Piece", &object).AddComponent<DeadPart>();
    part.Color = color;
    part.Size = .07f + .03f * static_cast<float>(effect.sprites.size() % 4);
    effect.sprites.push_back(&part);
  }
}

const StandIns::Maker kPieces{AssetKind::Object, "effect/deadparts", MakePieces};

}  // namespace
