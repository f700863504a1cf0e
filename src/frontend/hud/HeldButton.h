// A button that a finger holds: as long as it is down, a button of the virtual input is, too. It also looks pressed while a key does that.
#pragma once

#include "base/Event.h"
#include "engine/Ui/Touch.h"
#include "frontend/kit/View.h"
#include "rules/GameCommon/Enums.h"

class HeldButton final : public engine::Component, public engine::Touchable {
 public:
  using ButtonType = GameCommon::ButtonType;
  static constexpr int32_t kNoFinger = -10000;

  Func<bool()> Accepts;                      // asked before a press
  bool TellsChangesOnly = false;             // else it also tells in each frame that it is held
  engine::Live<Sprite> HeldSign, PressSign;  // while a finger holds it; for a moment, at each press

  // Which one it presses; None: nothing.
  void Bind(ButtonType button);
  ButtonType Button() const { return button_; }
  bool IsDown() const { return finger_ != kNoFinger; }
  int32_t Finger() const { return finger_; }
  // As if the finger had gone.
  void Release();
  void Look(bool isPressed);

  void Pressed(bool isDown) override;

 private:
  void Awake() override;
  void OnDisable() override { Release(); }
  void Update() override;
  void Hold(int32_t finger);

  ButtonType button_ = ButtonType::None;
  int32_t finger_ = kNoFinger;
  bool hasChanged_ = false, looksPressed_ = false;
  Subscription presses_, pauses_;
};
