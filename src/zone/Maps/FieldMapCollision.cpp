// FieldMap: colliders push characters out, or keep them in, and stop their dashes.
#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/FactionTable.h"
#include "zone/Combat/FocCollider.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Contracts/CollisionData.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

namespace {

// Shorter pushes are ignored.
constexpr double kMinPush = 0.1;

void Push(FieldObject& owner, FocCollider& collider, Vec2 depth, bool isReversal) {
  const double length = depth.sqrMagnitude();
  auto navigator = owner.Navigator();
  auto move = owner.Mobility();
  if (!collider.ResponseEnabled() || length < kMinPush * kMinPush || !navigator || !move) return;
  // An object that is farther outside the arena than its own radius was never in it.
  if (isReversal && length > owner.Radius() * owner.Radius()) return;

  const PathFinder::NavigationPoint place(owner.Position() + (isReversal ? -depth : depth), 0);
  const auto type = owner.IsInKnockback() ? MovementRequestType::Dir : move->CurrentMovementType();
  if (type == MovementRequestType::Dir) {
    navigator->ResetMove("Collision");
    navigator->SetPosition(place);
    move->UpdateMove();
  } else if (type == MovementRequestType::Dest) {
    move->SetDestination(place, false);
    navigator->RequestMoveTarget(place, "Collision");
  }
}

// The distance along `direction`, a unit vector, at which the way from `start` meets the circle; unset if that is beyond `length`.
std::optional<double> MeetCircle(Vec2 start, Vec2 direction, double length, double radius, bool isReversal) {
  const Vec2 end = start + direction * length;
  const double nearest = -(start * direction), height = start ^ direction;
  const double half = radius * radius - height * height;
  if (!(half >= 0)) return {};
  const double in = nearest - std::sqrt(half), out = nearest + std::sqrt(half);
  const bool startsInside = start.magnitude() < radius, endsInside = end.magnitude() < radius;
  if (isReversal) {
    if (endsInside || end.sqrMagnitude() <= start.sqrMagnitude()) return {};
    return std::clamp(out, 0.0, length);
  }
  if (!startsInside) return in >= 0 && in <= length ? std::optional(in) : std::nullopt;
  // An object inside an obstacle may leave it by a short step; else the nearer edge counts.
  if (!endsInside && length * length <= start.sqrMagnitude()) return {};
  return std::abs(in) < std::abs(out) ? in : out;
}

// The same for a box along the axes with half a side of `half`.
std::optional<double> MeetBox(Vec2 start, Vec2 direction, double length, double half) {
  double in = -std::numeric_limits<double>::infinity(), out = -in;
  for (const auto& [from, step] : {std::pair{start.X, direction.X}, {start.Y, direction.Y}}) {
    // Along an edge these are 0 / 0, that is NaN.
    const double a = (-half - from) / step, b = (half - from) / step;
    in = std::fmax(in, std::fmin(a, b));
    out = std::fmin(out, std::fmax(a, b));
  }
  if (in > out || out < 0) return {};
  return std::min(in >= 0 ? in : out, length);
}

}  // namespace

void FieldMap::RegisterCollider(FocCollider& collider) { colliders_.push_back(&collider); }

bool FieldMap::UnregisterCollider(FocCollider& collider) {
  for (auto* bodies : {&passiveColliders_, &activeColliders_})
    std::erase_if(*bodies, [&](const Body& body) { return body.collider == &collider; });
  return std::erase(colliders_, &collider) > 0;
}

void FieldMap::UpdateCollision(double) {
  if (!CollisionEnabled) return;
  passiveColliders_.clear();
  activeColliders_.clear();
  for (FocCollider* collider : colliders_) {
    FieldObject& owner = *collider->Parent();
    (collider->Passive() ? passiveColliders_ : activeColliders_).push_back({collider, &owner, owner.FactionName()});
  }
  // By index, because scripts are called. Objects that they remove stay until the end of the frame.
  for (size_t i = 0; i < activeColliders_.size(); ++i)
    for (size_t j = 0; j < passiveColliders_.size(); ++j) DoCollisionTestAndResponse(activeColliders_[i], passiveColliders_[j]);
  for (size_t i = 0; i < activeColliders_.size(); ++i)
    for (size_t j = i + 1; j < activeColliders_.size(); ++j) DoCollisionTestAndResponse(activeColliders_[i], activeColliders_[j]);
}

void FieldMap::DoCollisionTestAndResponse(Body a, Body b) {
  const auto minds = [](const Body& body, const Body& other) {
    return body.collider->CollideHostileOnly() && GameCommon::FactionTable::IsHostile(body.faction, other.faction);
  };
  if (!minds(a, b) && !minds(b, a)) return;
  const bool keepsA = b.collider->IsReversal(), keepsB = a.collider->IsReversal();
  const auto data = a.collider->Test(b.collider, keepsA || keepsB);
  if (!data.collided) return;
  b.owner->OnReceiveScriptMsg(a.owner, ScriptMsg::collided);
  Push(*a.owner, *a.collider, data.depth, keepsA);
  a.owner->OnReceiveScriptMsg(b.owner, ScriptMsg::collided);
  Push(*b.owner, *b.collider, -data.depth, keepsB);
}

Vec2 FieldMap::IsInCollisionArea(Ptr<FieldObject> user, Ptr<FieldObject> skill) {
  return IsInCollisionArea(user->Position(), skill->GetInt("MaxRangeOnSummoner"));
}

// The first collider around the place decides, even if it is one that keeps the circle inside.
Vec2 FieldMap::IsInCollisionArea(Vec2 startPos, double maxRange) {
  for (const auto& [collider, owner, faction] : activeColliders_) {
    const Vec2 from = startPos - collider->Position();
    const Str type = collider->Type();
    if (type == "Circle") {
      const double radius = collider->Radius();
      if (from.sqrMagnitude() <= radius * radius) return -from.Normalize() * (maxRange - (radius - from.magnitude()));
    } else if (type == "Obb") {
      const double half = collider->Width() / 2;
      if (std::abs(from.X) > half || std::abs(from.Y) > half) continue;
      const auto overflow = [&](double at) { return at > 0 ? std::max(0.0, at + maxRange - half) : std::min(0.0, at - maxRange + half); };
      return {-overflow(from.X), -overflow(from.Y)};
    }
  }
  return {};
}

Vec2 FieldMap::RecalcPosition(FieldObject& owner, Vec2 start, Vec2 movement) {
  const double length = movement.magnitude();
  if (length == 0) return movement;
  const Vec2 direction = movement / length;
  std::optional<double> first;
  for (const auto& [collider, other, faction] : activeColliders_) {
    const Vec2 from = start - collider->Position();
    const bool isReversal = collider->IsReversal();
    const double margin = isReversal ? -owner.Radius() : owner.Radius();
    const Str type = collider->Type();
    std::optional<double> way;
    if (type == "Circle") way = MeetCircle(from, direction, length, collider->Radius() + margin, isReversal);
    if (type == "Obb") way = MeetBox(from, direction, length, collider->Width() / 2 + margin);
    if (way && (!first || std::abs(*way) <= std::abs(*first))) first = way;
  }
  return first ? direction * *first : movement;
}

}  // namespace ZoneServerLib
