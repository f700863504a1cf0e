#include "frontend/tutorials/TutorialSlots.h"

#include "engine/Log.h"
#include "engine/Tween.h"
#include "frontend/hud/HudState.h"
#include "frontend/tutorials/Targets.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using engine::Tween;

void UISlot_TutorialTip::SetSlot(const IES::IESClass& row, bool isOfMainUI, Func<void()> onClick) {
  GatheringNumber = row.GetIntOrDefault("GatheringNumber");
  target_ = row.GetStringOrDefault("TargetRoot");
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
  constexpr float kBeside = 50;
  Widget_Dialog->Object().LocalPosition = {side * (kBeside + size.x / 2), height * (kBeside + size.y / 2), 0};
  if (!Texture_Icon) return;
  // The figure beside the text stands on its far side, and looks towards the target.
  engine::Vector3& icon = Texture_Icon->Object().LocalPosition;
  icon.x = side * std::abs(icon.x);
  Texture_Icon->FlipX = side < 0;
}

void UISlot_TutorialTip::Update() {
  // What covers the field's windows covers its tips, too.
  const bool isInSight = hudState().MainUIActived && hudState().MainUIAlpha > 0.85f && !UIGlobal::IsSomethingOpen();
  if (isOfMainUI_) Widget_Base->Alpha = isInSight ? 1 : 0;
  // By then what it points at has been made.
  if (const Str target = std::exchange(target_, ""); !target.empty()) {
    pointsAt_ = FindTarget(target);
    ShowHideSlot(!!pointsAt_);
    IsLost = !pointsAt_;
    if (IsLost) engine::Log::Error(Format("There is no \"{0}\" for a tip to point at.", target));
  }
  if (pointsAt_) Obj_SlotRoot->Position(pointsAt_->Position());  // windows move their parts as they open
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
