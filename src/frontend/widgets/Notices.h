// What lies over the field for a while: weather, signs over heads, a value that rose; and a background that turns with a figure.
#pragma once

#include "engine/Tween.h"
#include "frontend/kit/View.h"

// The zone's weather, as large as the window.
struct UIWeather final : View {
  static UIWeather& Inst();  // made when it is first asked for
  // Replaces the effect that is shown. Null: none.
  void WeatherEffect(Ptr<GameObject> effect);

 private:
  void OnShown() override;
};

// Textures that move sideways, each as far as `offset` says, as something turns.
struct UIRotateEventBg final : View {
  std::vector<engine::Live<engine::Texture>> textures;  // those below it, unless they are given
  std::vector<float> offset;
  float max = 360, angle = 0;
  FIELDS(max)

  void SetAngle(float value, float defaultValue);

 private:
  void Start() override;
  void Update() override;
  std::vector<engine::Vector3> places_;
};

// Signs that show over heads what somebody feels.
struct UISpriteEmotions final : View {
  engine::Sample<Sprite> SpriteEmotion;
  FIELDS(SpriteEmotion)

  // False if there are too many by now.
  bool PlaySpriteEmotion(GameObject& parent, const Str& spriteName, float seconds);

 private:
  void Update() override;
  struct Shown {
    engine::Live<Sprite> sprite;
    double end;
  };
  std::vector<Shown> used_;
  std::vector<engine::Live<Sprite>> unused_;
};

// "Strength_100_150": a value counts up to the new one, and beside it stands how much it gained or lost.
struct UIStatusUpdate final : View {
  Use<Sprite> spriteArrow;
  Use<Label> labelResult, labelValue;
  Use<engine::Tween> tweenAlpha;
  engine::Color color_plus{0.45f, 0.9f, 0.45f, 1}, color_minus{1, 0.35f, 0.3f, 1};
  FIELDS(spriteArrow, labelResult, labelValue, tweenAlpha, color_plus, color_minus)

  void UpdateStaus(const Str& text, bool refresh);
  void DisableObject() { Object().Active(false); }
};
