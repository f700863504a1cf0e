// Pages of the story, to be read while the game's data comes: a touch turns them, the last one ends it. They are told once.
#pragma once

#include "frontend/kit/View.h"

struct UIElement_StoryPrologue final : View {
  Use<GameObject> Scene;  // its children "Scene1", "Scene2" ... are the pages
  Use<GameObject> Hint;   // that a touch goes on
  FIELDS(Scene, Hint)

  // From the first page on.
  void Open();
  void Close();
  bool IsOpen() const { return Object().Active(); }
  static bool IsTold();  // or skipped

  void NextPrologue() { PlayPrologue(true); }
  void PrevPrologue() { PlayPrologue(false); }
  void OnClick_Page();  // writes it to its end, then turns it
  void OnClick_Skip();
  ACTIONS(NextPrologue, PrevPrologue, OnClick_Page, OnClick_Skip)

 private:
  void Awake() override;
  void Update() override;
  void PlayPrologue(bool isNext);
  std::vector<engine::Typewriter*> Unwritten() const;  // texts of the page

  std::vector<engine::Live<GameObject>> pages_;
  int32_t page_ = -1;
};
