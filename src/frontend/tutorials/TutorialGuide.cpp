#include "frontend/tutorials/TutorialGuide.h"

#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"

LAYOUT_CLASS(UITutorial);

void UITutorial::Start(std::vector<Step> steps) {
  if (client().IsTestMode()) return;
  steps_ = std::move(steps);
  Object().Active(true);
  OnClick_SetStep(0);
}

void UITutorial::OnClick_SetStep(size_t step) {
  step_ = step;
  for (size_t i = 0; i < steps_.size(); ++i)
    if (steps_[i].go) steps_[i].go->Active(i == step);
  if (step >= steps_.size()) return Object().Active(false);

  constexpr float kPlaces[] = {340, 0, -420};  // by AlignmentType
  const Step& now = steps_[step];
  dialog->LocalPosition.x = kPlaces[static_cast<size_t>(now.alignmentType)];
  if (texture_portrait) texture_portrait->FlipX = now.alignmentType == AlignmentType::RIGHT;
  ShowBox(true);
  SetActive(block, !now.go);
  if (!now.textList.empty()) ShowPage(0);
}

void UITutorial::OnClick_Next() {
  const Step& now = steps_.at(step_);
  if (page_ + 1 < now.textList.size()) return ShowPage(page_ + 1);
  if (now.endType == EndType::NEXT) return OnClick_NextStep();
  if (now.endType == EndType::HIDE) return Object().Active(false);
  ShowBox(false);
}

void UITutorial::ShowBox(bool isShown) {
  SetActive(dialog, isShown);
  SetActive(block, isShown);
}

void UITutorial::ShowPage(size_t page) {
  page_ = page;
  const Str& key = steps_[step_].textList[page];
  const auto row = IES::IESTableManager::GetClass("UITutorial", key);
  SetLabelText(label_text, row ? row->GetStringOrDefault("Text") : key);
  if (const auto writer = label_text->Object().GetComponent<engine::Typewriter>()) writer->Restart();
  if (!row || !texture_portrait) return;
  const Str figure = row->GetStringOrDefault("DialogQuorra"), picture = figure.empty() ? row->GetStringOrDefault("DialogIMG") : figure;
  SetActive(texture_portrait, !picture.empty());
  if (!picture.empty()) UI::RequestTexture("ui/illust/", picture, texture_portrait, {}, 440);
}
