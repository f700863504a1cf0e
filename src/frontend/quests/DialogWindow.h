// The window in which people talk. The zone's dialogues come one after the other; cutscenes show theirs in the same window.
#pragma once

#include "frontend/windows/Window.h"

// Turns a dialogue into a panel, goes on by itself if the player wants that, and ends it.
class UIElement_DialogText final : public View {
 public:
  // In each frame, with what the zone wants shown now.
  void DialogUpdate();
  // Ends the dialogue, for the zone too.
  void ExitDialog_Forced();
  bool IsTalking() const { return !!current_; }

  using Panel = Use<class UIElement_DialogUI>;
  void StartMovieDialog(const Panel& panel, const Str& dialogName, bool showsFigure, float seconds);
  void EndMovieDialog();
  bool IsMovieDiaLog = false;

  Panel normalUI, letterUI, BookUI, MovieUI, MonologueUI, StatueUI;
  FIELDS(normalUI, letterUI, BookUI, MovieUI, MonologueUI, StatueUI)

 private:
  void Update() override;
  void SetDialog();
  void GoOn();
  void Show(const Panel& panel);
  void Close();

  engine::Live<class UIElement_DialogUI> current_;
  int32_t speaker_ = -1;  // in the zone
  float movieSeconds_ = -1, movieShown_ = 0;
};

class UIWindow_Dialog final : public UIWindow {
 public:
  // In each frame, for the zone's dialogues.
  static void Step();

  Use<UIElement_DialogText> DT;
  FIELDS(DT)

 private:
  void OnHideWindow() override { DT->ExitDialog_Forced(); }
};

// For cutscenes: rows of "jq4DialogData". The cutscene stands still until all is read, or the time is over.
void StartDiaLog_TimeLine(const Str& dialogName, bool showsFigure, float seconds = -1);
void StartMonoDiaLog_TimeLine(const Str& dialogName);
void EndMovieDialog();
bool IsMovieDiaLog();
