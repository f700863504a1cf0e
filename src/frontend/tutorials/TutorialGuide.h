// Somebody explains the screen that the guide lies on, page by page, and points at parts of it.
#pragma once

#include "frontend/kit/View.h"

class UITutorial final : public View {
 public:
  enum class EndType : uint8_t { NEXT, HIDE, HOLD };  // after its last page: the next step, the end, or the part alone stays
  enum class AlignmentType : uint8_t { RIGHT, CENTER, LEFT };
  struct Step {
    Seq<Str> textList;                 // rows of "UITutorial", or what is said itself
    engine::Live<GameObject> go = {};  // what is shown meanwhile; else the screen can't be touched
    EndType endType{};
    AlignmentType alignmentType{};
  };

  void Start(std::vector<Step> steps);
  void OnClick_Next();
  void OnClick_NextStep() { OnClick_SetStep(step_ + 1); }
  void OnClick_SetStep(size_t step);  // beyond the last one: the end
  ACTIONS(OnClick_Next)

  Use<Label> label_text;
  Use<GameObject> dialog, block;
  Use<engine::Texture> texture_portrait;
  FIELDS(label_text, dialog, block, texture_portrait)

 private:
  void ShowPage(size_t page);
  void ShowBox(bool isShown);

  std::vector<Step> steps_;
  size_t step_ = 0, page_ = 0;
};
