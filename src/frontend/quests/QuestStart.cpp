// The banner over the field when a quest begins, and when one is complete.
#include "engine/Tween.h"
#include "engine/Wait.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/Notice.h"
#include "frontend/sound/SoundManager.h"

using engine::Tween;

namespace {

// UpdateInfo fills the banner and starts a countdown, which Update runs down every frame; the
// banner switches itself off at zero or as soon as the zone is another one.
struct UIElement_QuestStart final : View, NoticeBanner {
  Use<Tween> tweenAlpha;
  Use<GameObject> labelParent, obj_completeMsg, obj_startMsg;
  engine::Uses<Label, 2> labelObjectList;
  Use<Label> label_start;
  float showDelay = 0.5f;
  FIELDS(tweenAlpha, labelParent, obj_completeMsg, obj_startMsg, labelObjectList, label_start, showDelay)

  // Of a new quest; nothing is said of one that is complete.
  void UpdateInfo(const Str& startText) override {
    currentTime_ = 3;
    zoneName_ = ZoneBuilder::ZoneName();
    tweenAlpha->Reset();
    tweenAlpha->Play();
    // An empty text stands for a quest that is complete: object 0, obj_completeMsg, is shown then,
    // else object 1, obj_startMsg.
    ShowOnly(startText.empty() ? 0 : 1, obj_completeMsg, obj_startMsg);
    SetLabelText(label_start, startText);
    // Words of an earlier banner that are still coming in must not go on over this one, even if
    // it's for a new quest.
    StopRoutines();
    if (startText.empty()) StartRoutine(ShowComplete(this));
  }

 private:
  void Update() override {
    currentTime_ -= engine::Time::deltaTime();
    if (currentTime_ <= 0 || zoneName_ != ZoneBuilder::ZoneName()) Object().Active(false);
  }

  // Word by word.
  static Routine<engine::Wait> ShowComplete(engine::Live<UIElement_QuestStart> banner) {
    SOUND::PlayPelbrinSound("quest_success_3");
    // All words are made invisible first, or the later ones could be seen before their turn.
    for (const auto& label : banner->labelObjectList) label->Alpha = 0;
    for (const auto& label : banner->labelObjectList) {
      // Each word shrinks from 1.6 times its size while it fades in.
      label->Object().LocalScale = {1.6f, 1.6f, 1};
      Tween::Begin(label->Object(), Tween::What::Alpha, {1}, 0.2f);
      Tween::Begin(label->Object(), Tween::What::Scale, {1, 1, 1}, 0.2f);
      auto next = engine::Wait::Seconds(banner->showDelay);
      co_yield next;
    }
    auto read = engine::Wait::Seconds(2);
    co_yield read;
    for (const auto& label : banner->labelObjectList) Tween::Begin(label->Object(), Tween::What::Alpha, {0}, 0.5f);
  }

  float currentTime_ = 0;
  Str zoneName_;
};
LAYOUT_CLASS(UIElement_QuestStart);

}  // namespace
