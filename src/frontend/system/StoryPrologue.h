// Pages of the story, which go by while the game's data comes, and to their end. They are told once.
#pragma once

#include "frontend/kit/View.h"

struct UIElement_StoryPrologue final : View {
  Use<GameObject> Scene;  // its children "Scene1", "Scene2" ... are the pages
  FIELDS(Scene)

  // From the first page on.
  void Open();
  void Close();
  bool IsOpen() const { return Object().Active(); }
  static bool IsTold();  // or skipped

  void NextPrologue() { PlayPrologue(true); }
  void PrevPrologue() { PlayPrologue(false); }
  void OnClick_Skip();
  ACTIONS(NextPrologue, PrevPrologue, OnClick_Skip)

 private:
  void Awake() override;
  void Update() override;
  void PlayPrologue(bool isNext);

  std::vector<engine::Live<GameObject>> pages_;
  int32_t page_ = -1;
  float written_ = 0;  // seconds since all of the page stood there
};
