// Somebody explains what to do, page by page, and points at parts of the screen. It stands in a screen's layout, which also has what is
// said; the screen shows and hides it:
//
//   <UITutorial name="Guide" active="false">
//     <Group name="tutorialList">
//       <Group name="0" class="Tutorial" textList="Craft1|Craft2"/>
//       <Group name="1" class="Tutorial" textList="Craft3" endType="HIDE"><Sprite name="go" at="70,-64" sprite="icon_right"/></Group>
//     </Group>
//   </UITutorial>
//
// Pages are rows of "UITutorial", or what is said itself.
#pragma once

#include <vector>

#include "frontend/kit/View.h"

class UITutorial final : public View {
 public:
  ENUM(EndType, uint8_t, NEXT, HIDE, HOLD);  // after a step's last page: the next step, the end, or `go` alone stays
  ENUM(AlignmentType, uint8_t, RIGHT, CENTER, LEFT);
  ENUM(TutorialType, uint8_t, NORMAL, JOB, TEXT);  // without steps, after the last page: `tuto`, that of the player's job, or the end

  struct Tutorial final : engine::Component {
    Str textList;  // without pages the last one stays
    EndType endType{};
    AlignmentType alignmentType{};  // where there is no room, it stands at the other side
    Use<GameObject> go;             // what is shown meanwhile; without it the screen can't be touched
    FIELDS(textList, endType, alignmentType, go)
  };

  void OnClick_Next();
  void OnClick_NextStep() { OnClick_SetStep(step_ + 1); }
  void OnClick_SetStep(size_t step);  // beyond the last one: the end
  ACTIONS(OnClick_Next)

  Str textList;
  TutorialType tutorialType{};
  engine::Uses<Tutorial, 0> tutorialList;
  Use<Label> label_text;
  Use<GameObject> dialog, block, tuto, tuto_warrior, tuto_archer, tuto_mage, tuto_cleric;
  Use<Sprite> texture_bg;
  Use<engine::Texture> texture_portrait;
  FIELDS(textList, tutorialType, tutorialList, label_text, dialog, block, tuto, tuto_warrior, tuto_archer, tuto_mage, tuto_cleric,
         texture_bg, texture_portrait)

 private:
  void OnShown() override;
  void Update() override;
  void Read(const Str& pages);
  void ShowPage(size_t page);
  void ShowBox(bool isShown);
  void ShowLast();

  std::vector<Str> pages_;
  size_t step_ = 0, page_ = 0;
};
