// Pages of the story, to be read while the game's data comes. Behind the last one comes the first again.
#pragma once

#include "frontend/kit/View.h"

struct UIElement_StoryPrologue final : View {
  Use<GameObject> Scene;  // its children "Scene1", "Scene2" ... are the pages
  FIELDS(Scene)

  // From the first page on.
  void Open();
  void Close();
  bool IsOpen() const { return Object().Active(); }
  bool IsSkipped = false;  // the player doesn't want to read it during this download

  void NextPrologue() { PlayPrologue(true); }
  void PrevPrologue() { PlayPrologue(false); }
  void OnClick_Skip() { IsSkipped = true, Close(); }
  ACTIONS(NextPrologue, PrevPrologue, OnClick_Skip)

 private:
  void Awake() override;
  void PlayPrologue(bool isNext);

  std::vector<engine::Live<GameObject>> pages_;
  int32_t page_ = -1;
};
