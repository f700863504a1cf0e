#include "frontend/effects/AreaIndicator.h"

#include <cmath>

#include "client/World/FieldObject.h"
#include "engine/Figures/Shadows.h"
#include "frontend/effects/AreaIndicatorLoader.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"

using engine::art::Area, engine::GameObject, engine::Live, engine::Vector3;

namespace {

constexpr int32_t kLayer = 10;
constexpr float kNoGround = 99;  // heights above it say that there is none

Area::Shapes ShapeOf(std::string_view name) {
  return name.starts_with("fan") ? Area::Fan : name.starts_with("rectangle") ? Area::Rectangle : Area::Circle;
}

}  // namespace

AreaIndicator::AreaIndicator() = default;

void AreaIndicator::Awake() {
  Object().Layer = kLayer;
  mark_ = &Object().AddComponent<engine::AreaMark>();
}

void AreaIndicator::Init(Agent& owner, const ClientLib::Events::SkillAreaDrawEventArgs& area, bool fills) {
  owner_ = &owner, fills_ = fills, seconds_ = area.HitTime;
  Area& mark = mark_->Area;
  mark.Shape = ShapeOf(area.AreaShape);
  mark.From = area.AreaMin, mark.To = area.AreaMax, mark.Width = area.AreaWidth, mark.Angle = area.AreaAngle;
  // Rectangles are turned as the zone turns them: from x towards the map's y.
  mark.Heading = mark.Shape == Area::Rectangle ? -area.AreaAngle : 0;
  SetFill(0);
  const Util::Vec2 ahead = owner.Info ? owner.Info->LookDir() : Util::Vec2(0, 1), middle = area.AreaPos + ahead * area.AreaOffset;
  Vector3 place = ClientUtil::GetGroundPosition(middle);
  if (place.y > kNoGround) place.y = owner.Position().y;
  Place(place, ahead);
}

void AreaIndicator::Place(Vector3 place, Util::Vec2 ahead) {
  Object().Position(place);
  Object().Rotation(engine::Quaternion::Euler(0, static_cast<float>(std::atan2(ahead.X, ahead.Y)) * 57.29578f, 0));
}

void AreaIndicator::SetColor(const engine::Color& color) { mark_->Area.Color = color; }
void AreaIndicator::SetFill(float share) { mark_->Area.Fill = share; }

void AreaIndicator::Update() {
  if (!fills_) return;
  float& fill = mark_->Area.Fill;
  if (!owner_ || !owner_->Info || !owner_->Info->IsAbleToAreaIndicatorShow() || fill >= 1) return Hide();
  if (!owner_->Info->IsFreeze()) fill = seconds_ > 0 ? fill + engine::Time::deltaTime() / seconds_ : 1;
}

namespace AreaIndicatorLoader {
namespace {

constexpr size_t kMost = 31;
Live<GameObject> root;

}  // namespace

Ptr<AreaIndicator> FindUnusedAreaIndicator() {
  if (!root) root = &GameObject::Create("AreaIndicatorLoader");
  const auto all = root->GetComponentsBelow<AreaIndicator>();
  for (AreaIndicator* indicator : all)
    if (!indicator->IsShown()) {
      indicator->Object().Active(true);
      return indicator;
    }
  if (all.size() >= kMost) return nullptr;
  return &GameObject::Create("AreaIndicator", root.get()).AddComponent<AreaIndicator>();
}

void Show(const ClientLib::Events::SkillAreaDrawEventArgs& area) {
  const auto owner = FieldObjectGenerator::GetAgent(area.OwnerHandle);
  if (!owner) return;
  if (const auto indicator = FindUnusedAreaIndicator()) indicator->Init(*owner, area, true);
}

}  // namespace AreaIndicatorLoader
