#include "frontend/tutorials/TutorialGuide.h"

#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Device/Screen.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Portrait.h"

LAYOUT_CLASS(UITutorial);
using Step = UITutorial::Tutorial;
LAYOUT_CLASS(Step);

// Most guides have only some of the parts.
static void ShowIfThere(const Use<GameObject>& part, bool isShown) {
  if (part) SetActive(part, isShown);
}

void UITutorial::OnShown() {
  if (client().IsTestMode()) return;
  const bool hasSteps = tutorialList.size() > 0;
  if (!hasSteps && textList.empty()) return Object().Active(false);
  if (hasSteps) return OnClick_SetStep(0);
  for (const auto* last : {&tuto, &tuto_warrior, &tuto_archer, &tuto_mage, &tuto_cleric}) ShowIfThere(*last, false);
  ShowBox(true);
  Read(textList);
}

void UITutorial::OnClick_SetStep(size_t step) {
  if (step >= tutorialList.size()) return Object().Active(false);
  step_ = step;
  for (size_t i = 0; i < tutorialList.size(); ++i) ShowIfThere(tutorialList[i]->go, i == step);
  ShowBox(true);
  SetActive(block, !tutorialList[step]->go);
  Update();
  Read(tutorialList[step]->textList);
}

void UITutorial::OnClick_Next() {
  if (page_ + 1 < pages_.size()) return ShowPage(page_ + 1);
  if (tutorialList.size() == 0) return ShowLast();
  const EndType end = tutorialList[step_]->endType;
  if (end == EndType::NEXT) return OnClick_NextStep();
  end == EndType::HIDE ? Object().Active(false) : ShowBox(false);
}
void UITutorial::ShowLast() {
  if (tutorialType == TutorialType::TEXT) return Object().Active(false);
  ShowBox(false);
  if (tutorialType == TutorialType::NORMAL) return ShowIfThere(tuto, true);
  const Str job = client().Player ? client().Player->ClassName() : Str("");
  for (const auto& [name, last] :
       {std::pair("Warrior", &tuto_warrior), {"Archer", &tuto_archer}, {"Mage", &tuto_mage}, {"Cleric", &tuto_cleric}})
    if (job == name) ShowIfThere(*last, true);
}

// What it explains may move.
void UITutorial::Update() {
  if (step_ >= tutorialList.size() || !dialog->Active()) return;
  constexpr float kPlaces[] = {340, 0, -420};  // by AlignmentType
  const auto put = [&](AlignmentType side) {
    dialog->LocalPosition = {kPlaces[static_cast<size_t>(side)], 0, 0};
    if (texture_bg) texture_bg->FlipX = side != AlignmentType::LEFT;
    if (texture_portrait) texture_portrait->FlipX = side == AlignmentType::RIGHT;
    const engine::Box box = engine::BoundsIn(*dialog, &engine::Root::Window());
    const float half = engine::Screen::InUnits().x / 2;
    return box.left >= -half && box.right <= half;
  };
  const AlignmentType wanted = tutorialList[step_]->alignmentType;
  if (!put(wanted) && wanted != AlignmentType::CENTER) put(wanted == AlignmentType::LEFT ? AlignmentType::RIGHT : AlignmentType::LEFT);
}

void UITutorial::ShowBox(bool isShown) {
  SetActive(dialog, isShown);
  SetActive(block, isShown);
}

void UITutorial::Read(const Str& pages) {
  const auto keys = Split(pages.view(), '|', true);
  if (keys.empty()) return;
  pages_.assign(keys.begin(), keys.end());
  ShowPage(0);
}
void UITutorial::ShowPage(size_t page) {
  page_ = page;
  const Str& key = pages_[page];
  const auto row = IES::IESTableManager::GetClass("UITutorial", key);
  SetLabelText(label_text, row ? row->GetStringOrDefault("Text") : key);
  if (const auto writer = label_text->Object().GetComponent<engine::Typewriter>()) writer->Restart();
  if (row && texture_portrait)
    ShowSpeaker(texture_portrait, row->GetStringOrDefault("DialogQuorra"), row->GetStringOrDefault("DialogIMG"),
                texture_portrait->Size().y);
}
