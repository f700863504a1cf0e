#include "frontend/system/StoryPrologue.h"

#include "base/Format.h"
#include "engine/Tween.h"
#include "frontend/publisher/Publisher.h"

using engine::Tween;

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
