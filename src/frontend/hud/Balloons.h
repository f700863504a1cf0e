// What floats over somebody's head for a while, below the root of his plate: what he says, the name of his skill, a picture of his mood,
// what a partner would like, and how the player may greet him. Each goes by itself.
#pragma once

#include "engine/Tween.h"
#include "frontend/kit/Rows.h"
#include "frontend/widgets/Emoticon.h"
#include "frontend/windows/UIEvents.h"

struct UIElement_SpeechBalloon final : View {
  Use<Sprite> sprite;
  Use<GameObject> Tail;
  Use<Label> label_message;
  Use<UISlot_Emoticon> Emoticon;
  Use<engine::Tween> tw;
  float TextureWidthSize = 18, TextureHeightSize = 25;  // around an emoticon
  FIELDS(sprite, Tail, label_message, Emoticon, tw, TextureWidthSize, TextureHeightSize)

  void Set(const Str& message, float seconds = 5);
  // Each frame, once the head below it has moved.
  void KeepInSight();

 private:
  void Awake() override;
  void Update() override;
  float seconds_ = 0;
  bool isBegun_ = false;
};

struct UIElement_SkillBalloon final : View {
  Use<Sprite> sprite;
  Use<Label> label_message;
  Use<engine::Tween> tw;
  FIELDS(sprite, label_message, tw)

  void Set(const Str& skill);

 private:
  void Awake() override;
};

// Pictures that take turns: "Smile-1", "Smile-2" ...
struct UIElement_PlayEmotion final : View {
  int32_t frameRate = 7;  // pictures a second
  float showTime = 5;     // seconds
  Use<Sprite> sprite_emoticon;
  Use<engine::Tween> ta;
  FIELDS(frameRate, showTime, sprite_emoticon, ta)

  void Play(const Str& icon);

 private:
  void Awake() override;
  void Update() override;
  Str NameOf(int32_t picture) const { return Format("{0}-{1}", icon_, picture); }

  Str icon_ = "";
  int32_t count_ = 1;
  float frameTime_ = 0, time_ = 0;
};

// There is one for all partners: the newest wish counts.
struct Slot_PartnerSpeechBalloon final : View {
  Use<engine::Texture> TargetTexture;
  Use<engine::Tween> tw;
  FIELDS(TargetTexture, tw)

  void SetPartnerRequestEmotion(const PartnerWish& wish);
  void OnClick_Button();
  ACTIONS(OnClick_Button)

 private:
  void Awake() override;
  void Update() override;
  PartnerWish wish_;
};

struct UIElement_InteractiveCircle final : View {
  Use<Label> Name;
  FIELDS(Name)

  void Init(const Str& name, Func<void()> action);
  void OnClick_Touch();
  ACTIONS(OnClick_Touch)

 private:
  Func<void()> action_;
};

// Greetings for another player, which all around can read.
struct UIElement_Community final : View {
  engine::Uses<UIElement_InteractiveCircle, 3> circles;
  Use<engine::Tween> tw{"circles"};
  float FadeOutDuration = 8;  // seconds that they wait for a touch
  FIELDS(circles, tw, FadeOutDuration)

  void Init(const ClientLib::FieldObject& owner);

 private:
  void Update() override;
  float left_ = 0;
};
