// Pages through dialogues by itself, while the player goes on.
#pragma once

#include <deque>

#include "frontend/kit/Screen.h"
#include "frontend/quests/DialogText.h"

struct UIElement_QuestHint final : UIElement {
  Use<GameObject> dialog;
  Use<engine::Texture> texture_portrait;
  Use<Label> label_name, label_text;
  FIELDS(dialog, texture_portrait, label_name, label_text)

  // Rows of "DIALOG".
  void EnqueueHint(const Str& dialogName);
  void OnClick_Next();
  ACTIONS(OnClick_Next)

 private:
  void OnShown() override;
  void Update() override;
  void Begin(const Str& dialogName);
  void ShowPage(size_t page);

  std::deque<Str> queue_;
  Str current_ = "";
  std::vector<ViewModel::TextData> pages_;
  size_t page_ = 0;
  float wait_ = 0, shown_ = 0;
};
