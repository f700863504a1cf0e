#include "frontend/field/WinnerView.h"

#include <algorithm>
#include <iterator>

#include "engine/Device/Screen.h"
#include "engine/Drawing/Casts.h"

using namespace engine;

namespace {

constexpr float kHalfHeight = .268f;  // of what the camera sees, a metre away

// On foot or riding: how he is seen alone, and the room that he takes.
struct Winner {
  Vector3 Angles, Offset;
  float Radius, Height;
};
constexpr Winner kOnFoot{{15, 124, 0}, {0, .77f, -8.15f}, .4f, 1.4f}, kRider{{27, 124, 0}, {0, 1.15f, -10.5f}, .8f, 2.2f};

SeenWhole Around(Vector3 place, float radius, float height) {
  SeenWhole corners;
  for (const float x : {-radius, radius})
    for (const float z : {-radius, radius})
      for (const float y : {0.f, height}) corners.push_back(place + Vector3{x, y, z});
  return corners;
}
Vector3 Middle(const SeenWhole& corners) {
  Vector3 sum;
  for (const Vector3 corner : corners) sum = sum + corner;
  return sum * (1 / static_cast<float>(corners.size()));
}

// What is high stands where nobody can walk.
bool IsOpen(Vector3 from, Vector3 way) {
  const float far = way.Length();
  for (float at = 0; at <= far; at += .5f)
    if (const Vector3 place = from + way * (at / far); !CastDown({place.x, 100, place.z}, 500)) return false;
  return true;
}

// Where the camera may be along one of its axes, to see all.
struct Axis {
  float Below, Above;              // how far it sees to both sides, a metre away
  float Low = -1e9f, High = 1e9f;  // from as far as the winner
  void Add(float place, float away) { Low = std::max(Low, place - away * Above), High = std::min(High, place + away * Below); }
  float Nearest() const { return (High - Low) / (Below + Above); }
  float From(float away, float usual) const { return std::max(Low + away * Above, std::min(usual, High - away * Below)); }
};

// The camera's place: as far away as it takes to see all of them below the words, and then aside as little as possible.
Vector3 StepBack(const std::vector<SeenWhole>& seen, Vector3 usual) {
  constexpr float kBelow = .92f * kHalfHeight, kAbove = .37f * kHalfHeight, kClosest = 2;
  const Vector2 screen = Screen::Size();
  const float side = kBelow * (screen.y > 0 ? screen.x / screen.y : 16.f / 9);
  Axis across{side, side}, up{kBelow, kAbove};
  float away = usual.z;
  for (const SeenWhole& each : seen)
    for (const Vector3 at : each) across.Add(at.x, at.z), up.Add(at.y, at.z), away = std::min(away, at.z - kClosest);
  away = std::min({away, across.Nearest(), up.Nearest()});
  return {across.From(away, usual.x), up.From(away, usual.y), away};
}

struct Range {
  float Low = 1e9f, High = -1e9f;
  void Add(float value) { Low = std::min(Low, value), High = std::max(High, value); }
  float Shared(const Range& other) const { return std::max(0.f, std::min(High, other.High) - std::max(Low, other.Low)); }
};
// The shares of each that others before it cover, together, as the camera sees them.
float Hidden(const std::vector<SeenWhole>& seen) {
  struct Area {
    float Away;
    Range Across, Up;
    float Shared(const Area& other) const { return Across.Shared(other.Across) * Up.Shared(other.Up); }
  };
  std::vector<Area> areas;
  for (const SeenWhole& each : seen) {
    Area& area = areas.emplace_back(Area{Middle(each).z, {}, {}});
    for (const Vector3 at : each) area.Across.Add(at.x / at.z), area.Up.Add(at.y / at.z);
  }
  float hidden = 0;
  for (const Area& each : areas)
    for (const Area& other : areas)
      if (other.Away < each.Away) hidden += each.Shared(other) / (each.Shared(each) + 1e-6f);
  return hidden;
}

}  // namespace

WinnerView FindWinnerView(Vector3 winner, bool isRiding, const std::vector<SeenWhole>& others) {
  constexpr float kStep = 15, kSide = .9f, kOpen = 5, kSides = 2, kNear = 1, kBefore = .9f;
  const Winner& kind = isRiding ? kRider : kOnFoot;
  std::vector<SeenWhole> all{Around(winner, kind.Radius, kind.Height)};
  std::ranges::copy_if(others, std::back_inserter(all), [](const SeenWhole& each) { return !each.empty(); });

  WinnerView best;
  float most = -1e9f;
  for (int i = 0; i < 24; ++i) {  // the turns next to the usual one come first
    const float turn = kind.Angles.y + kStep * static_cast<float>(i % 2 ? (i + 1) / 2 : -i / 2);
    const Quaternion view = Quaternion::Euler(kind.Angles.x, turn, 0), onGround = Quaternion::Euler(0, turn, 0);
    std::vector<SeenWhole> seen = all;
    for (SeenWhole& each : seen)
      for (Vector3& at : each) at = view.Inverse() * (at - winner);
    const Vector3 offset = StepBack(seen, kind.Offset), right = onGround * Vector3{1, 0, 0}, back = onGround * Vector3{0, 0, -1};
    const float far = -offset.z;
    float nearest = far;
    for (SeenWhole& each : seen)
      for (Vector3& at : each) at = at - offset, nearest = std::min(nearest, at.z);

    float points = -3 * Hidden(seen) - .3f * far;
    for (const float side : {-kSide, kSide}) points += IsOpen(winner + right * side, back * kOpen);
    for (const SeenWhole& each : all) points += IsOpen(Middle(each), back * kOpen);
    if (points <= most + 1e-3f) continue;
    most = points;
    // So low, it looks through what stands before the ground that it sees, if there is anything.
    const float ground = (view * offset).y / -(view * Vector3{0, -kHalfHeight, 1}).y;
    const auto isFree = [&](float side) { return IsOpen(winner + right * side, back * far); };
    const bool isAllFree = isFree(0) && isFree(kSides) && isFree(-kSides);
    best = {offset, {kind.Angles.x, turn, 0}, isAllFree ? kNear : std::max(kNear, std::min(ground * kBefore, nearest - .3f))};
  }
  return best;
}
