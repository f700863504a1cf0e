#include "frontend/quests/QuestHintPanel.h"

#include "frontend/kit/Portrait.h"
#include "frontend/kit/Tables.h"
#include "frontend/movies/TimeLinePlayer.h"

LAYOUT_CLASS(UIElement_QuestHint);

void UIElement_QuestHint::EnqueueHint(const Str& dialogName) {
  queue_.push_back(dialogName);
  Object().Active(true);
}

void UIElement_QuestHint::OnShown() {
  wait_ = 0.5f;
  SetActive(dialog, false);
}
void UIElement_QuestHint::Update() {
  constexpr float kSecondsPerPage = 5;
  wait_ -= engine::Time::deltaTime();
  if (wait_ > 0) return;
  if (queue_.empty()) return Object().Active(false);
  if (!TimeLinePlayer::IsPlay() && !(current_ == queue_.front())) Begin(queue_.front());
  shown_ += engine::Time::deltaTime();
  if (shown_ > kSecondsPerPage) OnClick_Next();
}

void UIElement_QuestHint::Begin(const Str& dialogName) {
  current_ = dialogName;
  pages_.clear();
  SetActive(dialog, true);
  if (const auto row = FindRow("DIALOG", dialogName)) {
    pages_ = ViewModel::ReadDialog(*row);
    SetLabelText(label_name, row->GetStringOrDefault("Caption"));
    ShowSpeaker(texture_portrait, row->GetStringOrDefault("DialogQuorra"), row->GetStringOrDefault("DialogIMG"), 340);
  }
  ShowPage(0);
}
void UIElement_QuestHint::ShowPage(size_t page) {
  page_ = page;
  shown_ = 0;
  SetLabelText(label_text, page < pages_.size() ? pages_[page].Text : Str(""));
}

// The last page stays while a cutscene plays.
void UIElement_QuestHint::OnClick_Next() {
  if (page_ + 1 < pages_.size()) return ShowPage(page_ + 1);
  if (queue_.empty() || TimeLinePlayer::IsPlay()) return;
  queue_.pop_front();
  current_ = "";
}
