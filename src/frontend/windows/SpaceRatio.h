// Where screens stand on devices with notches and round corners, and the backgrounds that cover the strips beside them.
#pragma once

#include "frontend/kit/Contents.h"
#include "frontend/kit/View.h"

class UISpaceRatio final : public engine::Component {
 public:
  static UISpaceRatio& Inst();  // made when it is first asked for

  // The safe area, and the window without its strips at two sides only, or without any.
  Use<engine::Widget> Notch, NotchX, NotchY, FullScreen;
  Use<Sprite> BG_Left, BG_Right;

  engine::Vector2 FullScreenSzie() const { return FullScreen->Size(); }
  void SetActiveNotchBackground(NotchOpenType type, bool active);
  // To the widest of these areas that leaves out the strips at the sides, or above and below.
  void SetAnchor(engine::Area& area, bool applyNotchX, bool applyNotchY);

 private:
  void Awake() override;
};

// Anchors its object's panel or widget.
struct UISpaceRatioAnchor final : engine::Component {
  bool ApplyNotchX = true, ApplyNotchY = false;
  FIELDS(ApplyNotchX, ApplyNotchY)

 private:
  void Awake() override;
};
