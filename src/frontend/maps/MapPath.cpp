#include "frontend/maps/MapPath.h"

#include <cmath>

#include "client/Control/Movement.h"
#include "client/World/FieldObject.h"
#include "engine/Ui/Pictures.h"
#include "frontend/field/PathSteps.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/ZelkorUtil.h"
#include "navigation/PathFinder/FindStraightPathParam.h"

using engine::Vector3;

static constexpr float kInterval = 2, kReached = 1.5f;  // metres

void MapPath::Update() {
  const auto& request = client().Movement->Destination();
  const bool hasWay = Map && client().Player && request && !request->DestPos.HasInvalidPolyId() && client().Movement->Way().numOfVerts > 0;
  if (!hasWay) return Clear();
  constexpr double kSamePlace = .0316;
  const bool isSame = drawn_ && drawn_->UseRoundabout == request->UseRoundabout &&
                      drawn_->DestPos.Point2D().DistanceTo(request->DestPos.Point2D()) < kSamePlace;
  if (!isSame) {
    Clear();
    drawn_ = request;
    return Draw();
  }
  // An arrow that the player has reached goes, with all before it.
  const Util::Vec2 place = client().Player->Position();
  for (size_t i = 0; i < shown_.size(); ++i) {
    const Vector3 arrow = shown_[i]->LocalPosition;
    if (place.DistanceTo({arrow.x, arrow.y}) >= kReached) continue;
    for (size_t gone = 0; gone <= i; ++gone) shown_[gone]->Active(false);
    shown_.erase(shown_.begin(), shown_.begin() + static_cast<ptrdiff_t>(i) + 1);
    break;
  }
}

GameObject& MapPath::Take(size_t index, const char* sign, float size) {
  if (index < arrows_.size()) {
    arrows_[index]->Active(true);
    return *arrows_[index];
  }
  GameObject& arrow = GameObject::Create(sign, &Object());
  auto& sprite = arrow.AddComponent<engine::Sprite>();
  sprite.Name = sign;
  sprite.Tint = {1, .86f, .55f, 1};
  sprite.Size({size, size});
  arrows_.push_back(&arrow);
  return arrow;
}

void MapPath::Draw() {
  Map->Put(Take(0, "icon_map", 36), drawn_->DestPos.Point2D());
  size_t count = 0;
  for (const PathStep& step : StepsAlong(client().Movement->Way(), kInterval)) {
    GameObject& arrow = Map->Put(Take(++count, "icon_next", 16), ZelkorUtil::ToVec2(step.Place));
    arrow.LocalRotation = engine::Quaternion::Euler(0, 0, std::atan2(step.Way.z, step.Way.x) * 57.29578f);
    shown_.push_back(&arrow);
  }
}

void MapPath::Clear() {
  if (!drawn_) return;
  drawn_.reset();
  shown_.clear();
  for (const auto& arrow : arrows_)
    if (arrow) arrow->Active(false);
}
