#include "frontend/system/StoryPrologue.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/PlayerPrefs.h"
#include "engine/Tween.h"
#include "frontend/publisher/Publisher.h"

using engine::Tween;

namespace {

constexpr char kTold[] = "PrologueTold";

}  // namespace

void UIElement_StoryPrologue::Awake() {
  for (int32_t number = 1;; ++number) {
    const auto page = Scene ? Scene->Find(Format("Scene{0}", number)) : nullptr;
    if (!page) return;
    pages_.push_back(page);
  }
}

void UIElement_StoryPrologue::Open() {
  SetActive(Ptr<GameObject>(&Object()), true);
  page_ = -1;
  for (const auto& page : pages_) Tween::Begin(*page, Tween::What::Alpha, {0}, 0);
  PlayPrologue(true);
  FunnelLog("PrologueStart");
  DrubekEventTracking("06_PrologueStart");
}
void UIElement_StoryPrologue::Close() {
  if (!IsOpen()) return;
  Object().Active(false);
  FunnelLog("PrologueComplete");
  DrubekEventTracking("07_PrologueComplete");
}

bool UIElement_StoryPrologue::IsTold() { return engine::PlayerPrefs::GetInt(kTold) != 0; }
void UIElement_StoryPrologue::OnClick_Skip() {
  engine::PlayerPrefs::SetInt(kTold, 1);
  engine::PlayerPrefs::Save();
  Close();
}
std::vector<engine::Typewriter*> UIElement_StoryPrologue::Unwritten() const {
  auto texts = pages_[static_cast<size_t>(page_)]->GetComponentsBelow<engine::Typewriter>();
  std::erase_if(texts, [](const engine::Typewriter* text) { return !text->IsRunning(); });
  return texts;
}
void UIElement_StoryPrologue::OnClick_Page() {
  const auto texts = Unwritten();
  for (engine::Typewriter* text : texts) text->Finish();
  if (!texts.empty()) return;
  page_ + 1 < std::ssize(pages_) ? NextPrologue() : OnClick_Skip();
}
void UIElement_StoryPrologue::Update() {
  if (page_ < 0) return OnClick_Skip();
  SetActive(Hint, Unwritten().empty());
}

void UIElement_StoryPrologue::PlayPrologue(bool isNext) {
  const auto count = static_cast<int32_t>(pages_.size());
  if (count == 0) return;
  const auto fade = [this](float alpha, float seconds) {
    GameObject& page = *pages_[static_cast<size_t>(page_)];
    Tween::Begin(page, Tween::What::Alpha, {alpha}, seconds).Curves = Tween::Curve::EaseIn;
    return page.GetComponentsBelow<engine::Typewriter>();
  };
  if (page_ >= 0) fade(0, 0.5f);
  page_ = (page_ + (isNext ? 1 : -1) + count) % count;
  for (engine::Typewriter* text : fade(1, 1)) text->Restart();
}
