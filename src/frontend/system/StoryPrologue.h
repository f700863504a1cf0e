// Pages of the story, which go by while the game's data comes.
#pragma once

#include "frontend/kit/View.h"

struct UIElement_StoryPrologue final : View {
  Use<GameObject> Scene;  // its children "Scene1", "Scene2" ... are the pages
  FIELDS(Scene)

  // From the first page on.
  void Open();
  void Close();
  bool IsOpen() const { return Object().Active(); }

  void NextPrologue() { PlayPrologue(true); }
  void PrevPrologue() { PlayPrologue(false); }
  void OnClick_Skip() { Close(); }
  ACTIONS(NextPrologue, PrevPrologue, OnClick_Skip)

 private:
  void Awake() override;
  void PlayPrologue(bool isNext);

  std::vector<engine::Live<GameObject>> pages_;
  int32_t page_ = -1;
};
