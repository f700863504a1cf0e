#include "frontend/windows/SpaceRatio.h"

#include <cmath>

#include "engine/Device/Screen.h"

using namespace engine;

UISpaceRatio& UISpaceRatio::Inst() {
  static Live<UISpaceRatio> known;
  if (!known) known = &GameObject::Create("SpaceRatio", &Root::Window()).AddComponent<UISpaceRatio>();
  return *known;
}

void UISpaceRatio::Awake() {
  GameObject& window = Root::Window();
  const auto make = [&]<class W>(Use<W>& part, const char* name, Box shares, Box offsets) {
    W& widget = GameObject::Create(name, &Object()).template AddComponent<W>();
    widget.AnchorTo(window, offsets);
    widget.Anchored->Left.Share = shares.left, widget.Anchored->Bottom.Share = shares.bottom;
    widget.Anchored->Right.Share = shares.right, widget.Anchored->Top.Share = shares.top;
    part.Set(&widget);
  };
  const Box safe = Screen::SafeArea(), all{0, 0, 1, 1};
  const float x = std::trunc(safe.left * 0.5f), y = std::trunc(safe.bottom * 0.5f), overhang = 10;
  make(Notch, "Notch", all, {x, y, -x, -y});
  make(NotchX, "NotchX", all, {x, 0, -x, 0});
  make(NotchY, "NotchY", all, {0, y, 0, -y});
  make(FullScreen, "FullScreen", all, {});
  make(BG_Left, "BG_Left", {0, 0, 0, 1}, {-overhang, -y, x, y});
  make(BG_Right, "BG_Right", {1, 0, 1, 1}, {-x, -y, overhang, y});
  for (const auto& side : {BG_Left, BG_Right}) {
    side->Name = "shade";
    SetActive(side, false);
  }
}

void UISpaceRatio::SetActiveNotchBackground(NotchOpenType type, bool active) {
  using enum NotchOpenType;
  if (type == LeftActive || type == LeftActive_RightOff || type == AllActive) SetActive(BG_Left, active);
  if (type == RightActive || type == RightActive_LeftOff || type == AllActive) SetActive(BG_Right, active);
  if (type == RightActive_LeftOff || type == AllOff) SetActive(BG_Left, false);
  if (type == LeftActive_RightOff || type == AllOff) SetActive(BG_Right, false);
}

void UISpaceRatio::SetAnchor(Area& area, bool applyNotchX, bool applyNotchY) {
  area.AnchorTo((applyNotchX ? applyNotchY ? Notch : NotchX : applyNotchY ? NotchY : FullScreen)->Object());
}

void UISpaceRatioAnchor::Awake() {
  const auto panel = Object().GetComponent<Panel>();
  if (panel) panel->Clips = Panel::Clip::AreaOnly;
  const auto widget = Object().GetComponent<Widget>();
  Area& area = panel ? static_cast<Area&>(*panel) : widget ? *widget : Object().AddComponent<Widget>();
  UISpaceRatio::Inst().SetAnchor(area, ApplyNotchX, ApplyNotchY);
}
LAYOUT_CLASS(UISpaceRatioAnchor);
