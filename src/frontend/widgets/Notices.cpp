#include "frontend/widgets/Notices.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Layers.h"
#include "engine/Ui/Effects.h"
#include "frontend/kit/Counting.h"
#include "frontend/kit/Text.h"

using namespace engine;

// Weather

UIWeather& UIWeather::Inst() {
  static Live<UIWeather> known;
  if (known) return *known;
  GameObject& object = GameObject::Create("Weather", &Root::Window());
  object.AddComponent<Panel>().Depth = -100;  // behind all windows
  return *(known = &object.AddComponent<UIWeather>());
}
void UIWeather::WeatherEffect(Ptr<GameObject> effect) {
  for (const auto& old : std::vector(Object().Children()))
    if (old != effect) old->Destroy();
  if (!effect) return;
  effect->Parent(&Object(), false);
  effect->LocalPosition = {};
  effect->LocalScale = {1, 1, 1};
  const auto move = [layer = LayerOf("UIMain")](const auto& self, GameObject& object) -> void {
    object.Layer = layer;
    for (const auto& child : object.Children()) self(self, *child);
  };
  move(move, *effect);
  if (const auto widget = effect->GetComponent<Widget>()) widget->AnchorTo(Root::Window());
  OnShown();
}
void UIWeather::OnShown() {
  for (UiParticles* particles : Object().GetComponentsBelow<UiParticles>()) particles->Play();
}

// A background that turns along

void UIRotateEventBg::Start() {
  if (textures.empty())
    for (Texture* texture : Object().GetComponentsBelow<Texture>()) textures.push_back(texture);
  for (const auto& texture : textures) places_.push_back(texture ? texture->Object().LocalPosition : Vector3{});
}
void UIRotateEventBg::SetAngle(float value, float defaultValue) { angle = std::clamp(defaultValue - value, -360.f, 360.f); }
void UIRotateEventBg::Update() {
  angle = std::clamp(angle, -360.f, 360.f);
  for (size_t i = 0; i < std::min({textures.size(), places_.size(), offset.size()}); ++i)
    if (textures[i] && max != 0) textures[i]->Object().LocalPosition = {places_[i].x + offset[i] / max * angle, places_[i].y, 0};
}

// Signs over heads

bool UISpriteEmotions::PlaySpriteEmotion(GameObject& parent, const Str& spriteName, float seconds) {
  constexpr size_t kMost = 30;
  constexpr Vector3 kAboveQuestMark{0, 34, 0};
  while (!unused_.empty() && !unused_.back()) unused_.pop_back();
  if (unused_.empty() && used_.size() > kMost) return false;
  if (unused_.empty()) unused_.push_back(&SpriteEmotion.Make(Object()));
  const Live<Sprite> sprite = unused_.back();
  unused_.pop_back();
  sprite->Name = spriteName;
  GameObject& object = sprite->Object();
  object.Parent(&parent, false);
  object.LocalPosition = kAboveQuestMark;
  object.LocalScale = {1, 1, 1};
  object.Active(true);
  used_.push_back({sprite, Time::realtime() + seconds});
  return true;
}
void UISpriteEmotions::Update() {
  std::erase_if(used_, [this](const Shown& shown) {
    if (!shown.sprite) return true;  // gone with the head that it stood over
    if (Time::realtime() <= shown.end) return false;
    GameObject& object = shown.sprite->Object();
    object.Active(false);
    object.Parent(&Object(), false);
    unused_.push_back(shown.sprite);
    return true;
  });
}

// Values that changed

void UIStatusUpdate::UpdateStaus(const Str& text, bool refresh) {
  Object().Active(true);
  const auto parts = Split(text, '_');
  if (parts.size() < 3) return;
  int32_t now = 0, target = 0;
  TryParse(parts[1], now);
  TryParse(parts[2], target);
  if (!refresh) now = -1;
  const bool isRise = now < target;
  if (labelValue) labelValue->Alpha = 1, labelValue->Tint = {1, 1, 1, 1};
  if (labelResult) {
    labelResult->Alpha = 1;
    labelResult->Text = Grouped(target - now);
    labelResult->Tint = isRise ? color_plus : color_minus;
  }
  if (spriteArrow) {
    spriteArrow->Alpha = 1;
    spriteArrow->FlipY = !isRise;
    spriteArrow->Tint = isRise ? Color{1, 1, 1, 1} : Color{1, 0, 0, 1};
  }
  if (tweenAlpha) {
    tweenAlpha->OnFinish.Clear();
    tweenAlpha->OnFinish.SubscribeForever(IfAlive([this] { DisableObject(); }));
    tweenAlpha->Play();
    tweenAlpha->Reset();
  }
  StopRoutines();
  StartRoutine(SetPoint(labelValue.get(), target, now, 1));
}

// Layouts name them.
LAYOUT_CLASS(UIWeather);
LAYOUT_CLASS(UIRotateEventBg);
