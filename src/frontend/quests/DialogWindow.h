// The window in which people talk. The zone's dialogues come one after the other, also while the window is closed; cutscenes show theirs in
// the same window.
#pragma once

#include "frontend/windows/Window.h"

// Turns a dialogue into panels: begins the one whose turn it is, goes on by itself if the player wants that, and ends it.
class UIElement_DialogText final : public UIElement {
 public:
  void DialogUpdate();
  void ExitDialog_Forced();
};

class UIWindow_Dialog final : public UIWindow {
 public:
  // From now on, a cutscene has the window, until Hide.
  void IsMovie() { movieDialogPlay_ = true; }
  void Hide();

  // In each frame, for the zone's dialogues.
  static void Step();

  Use<UIElement_DialogText> DT;
  FIELDS(DT)

 private:
  void Show();
  void OnShowWindow() override;
  void OnHideWindow() override { Hide(); }
  void Update() override;

  bool movieDialogPlay_ = false;
  int32_t targetHandle_ = -1;  // who talks
};
