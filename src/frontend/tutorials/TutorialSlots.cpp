#include "frontend/tutorials/TutorialSlots.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/Tween.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/tutorials/Targets.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using engine::Tween;

void UISlot_TutorialTip::SetSlot(const IES::IESClass& row, bool isOfMainUI, Func<void()> onClick) {
  GatheringNumber = row.GetIntOrDefault("GatheringNumber");
  name_ = row.ClassName();
  target_ = row.GetStringOrDefault("TargetRoot");
  lock_ = row.GetStringOrDefault("Lock");
  pointsAt_ = nullptr;
  isFocus_ = row.Category() == "FocusTip";
  isOfMainUI_ = isOfMainUI;
  onClick_ = onClick;
  SetLabelText(UILabel_TipText, row.GetStringOrDefault("Text"));
  SetActive(Obj_FocusBackSprite, isFocus_);
  SetActiveSlotPoint(true);
  ShowHideSlot(false);
  if (target_.empty()) return;

  const Str way = row.GetStringOrDefault("FocusDir");
  const float side = way.view().ends_with("Right") ? 1 : -1, height = way.view().starts_with("Bottom") ? -1 : 1;
  const engine::Vector2 size = Widget_Dialog->Size();
  // Beside the part, or farther away above or below it.
  constexpr float kBeside = 50, kEdge = 22;
  const float distance = static_cast<float>(row.GetOrDefault("Distance", kBeside));
  const float across = distance > kBeside ? size.x / 2 - kEdge : kBeside + size.x / 2;
  Widget_Dialog->Object().LocalPosition = {side * across, height * (distance + size.y / 2), 0};
  // From farther away a line leads to it.
  constexpr float kRing = 32;
  const float length = distance - kRing;
  SetActive(Way, distance > kBeside);
  if (Way) {
    Way->LocalPosition = {side * kEdge, height * kRing, 0};
    Way->LocalRotation = engine::Quaternion::Euler(0, 0, height > 0 ? 180 : 0);
    Way_Line->Size({Way_Line->Size().x, length});
    Way_Line->Object().LocalPosition = {0, -length / 2, 0};
  }
  if (!Texture_Icon) return;
  // The figure beside the text stands on its far side, and looks towards the target.
  engine::Vector3& icon = Texture_Icon->Object().LocalPosition;
  icon.x = side * std::abs(icon.x);
  Texture_Icon->FlipX = side < 0;
}

void UISlot_TutorialTip::Update() {
  const bool isThere = !pointsAt_ || pointsAt_->IsActiveInTree();  // the part may come and go
  const bool isInSight =
      isThere && (!isOfMainUI_ || (isFocus_ ? IsFieldSeen() : !IsLocked() && !IsSpokenOver() && HasHintTurn(name_, this)));
  const float left = isFocus_ ? 1 : (kReadingTime + kFading - SeenFor) / kFading;
  Widget_Base->Alpha = isInSight ? std::clamp(left, 0.f, 1.f) : 0;
  // By then what it points at has been made.
  if (const Str target = std::exchange(target_, ""); !target.empty()) {
    pointsAt_ = FindTarget(target);
    ShowHideSlot(!!pointsAt_);
    IsLost = !pointsAt_;
    if (IsLost) engine::Log::Error(Format("There is no \"{0}\" for a tip to point at.", target));
  }
  if (!pointsAt_) return;
  Obj_SlotRoot->Position(pointsAt_->Position());  // windows move their parts as they open
  if (isInSight) SeenFor += engine::Time::deltaTime();
}

bool UISlot_TutorialTip::IsLocked() const {
  const auto lock = lock_.empty() ? nullptr : FindTarget(lock_);
  return lock && lock->Active();
}
bool UISlot_TutorialTip::IsSpokenOver() const {
  return Hud::IsSpeechAt(engine::BoundsIn(Widget_Dialog->Object(), &engine::Root::Window()));
}

bool UISlot_TutorialTip::PointsAt(const engine::GameObject& touched) const {
  for (Ptr<const engine::GameObject> at = &touched; at && pointsAt_; at = at->Parent())
    if (at.get() == pointsAt_.get()) return true;
  return false;
}

void UISlot_TutorialTip::TouchPart() const {
  const auto buttons = pointsAt_ ? pointsAt_->GetComponentsBelow<engine::Button>() : std::vector<engine::Button*>();
  if (!buttons.empty()) buttons[0]->Clicked();
}

void UISlot_TutorialTip::OnClick_FocusClick() {
  if (const auto click = std::exchange(onClick_, {})) click();
}

void UISlot_TouchGuide::SetTouchGuide(const Str& slotType, engine::Vector2 place, const Str& eventKey, Func<void()> onTouched) {
  eventKey_ = eventKey;
  onTouched_ = onTouched;
  Object().LocalPosition = {place.x, place.y, 0};

  const std::string_view type = slotType;
  SetActive(Sprite_Target, type.ends_with("Target"));
  Tween::StopAll(*Sprite_Touch);
  const std::pair<const char*, const Use<GameObject>*> ways[] = {
      {"Up", &Transform_Up}, {"Down", &Transform_Down}, {"Left", &Transform_Left}, {"Right", &Transform_Right}};
  for (const auto& [name, end] : ways) {
    if (!type.starts_with(name) || !*end) continue;
    const engine::Vector3 to = (*end)->LocalPosition;
    Tween::Begin(*Sprite_Touch, Tween::What::Place, {to.x, to.y, to.z}, 1).Repeats = Tween::Repeat::Loop;
  }
}

void UISlot_TouchGuide::Update() {
  for (const engine::Touch& touch : engine::Touches::All()) {
    if (!touch.IsMoved || touch.Began.get() != Widget_Slot.get() || isDragged_) continue;
    isDragged_ = true;
    Touched();
  }
}

void UISlot_TouchGuide::Touched() {
  using enum UIEvent_TouchGuide::TouchGuideType;
  if (eventKey_ == "DragJoyStick") SendTo("UIWindow_Joystick", UIEvent_TouchGuide{DragJoyStick});
  if (const auto touched = onTouched_) touched();
}
