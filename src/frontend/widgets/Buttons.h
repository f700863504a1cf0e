// What buttons do beside being clicked: sounds, waits, long presses. Their layouts' buttons stay what hears the clicks.
#pragma once

#include "frontend/kit/View.h"

// A button with looks for being off, locked, pressed and waiting; a click makes a sound.
struct UI_Button final : View {
  Use<Sprite> sprite_base, sprite_deactive, sprite_lock, sprite_cool, sprite_press;
  Use<Label> label_name, label_cost;
  Use<engine::Texture> texture;
  Use<GameObject> ActiveObj, DeActiveObj;
  bool useSound = true;
  Str soundClassName;
  float cooldownTime = 0;  // seconds after a click in which it takes no other
  FIELDS(sprite_base, sprite_deactive, sprite_lock, sprite_cool, sprite_press, label_name, label_cost, texture, ActiveObj, DeActiveObj,
         useSound, soundClassName, cooldownTime)

  engine::Live<engine::Component> uiParticleEffectPlay;  // an effect for each click
  Button& Pressable();                                   // hears the clicks and presses
  void Active() { SetOn(true); }
  void DeActive() { SetOn(false); }
  bool IsCooling() const { return cooling_ > 0; }

 private:
  void Awake() override;
  void Update() override;
  void SetOn(bool isOn);
  bool Accept();
  void LookPressed(bool isDown);

  float cooling_ = 0;
};

// Acts on what is near; held long enough, it does something else.
struct UI_ActionButton final : View, engine::Touchable {
  bool LastPressState = false, Pressed_ = false, Release = false;
  double PressedStartTime = 0.35;  // seconds
  Event<> onClick, onPress, onRelease;

  void Clicked() override;
  void Pressed(bool isDown) override;

 private:
  void Awake() override;
  void Update() override;
  void OnHidden() override;
  double pressStartTime_ = 0;
};

// How long it takes until the hero can jump again.
struct UI_JumpSupporter final : View {
  Use<Sprite> Sprite_Icon, Sprite_Cooldown, Sprite_CooldownBackground;
  Use<Label> Label_CooldownText;
  Use<GameObject> Lock;
  FIELDS(Sprite_Icon, Sprite_Cooldown, Sprite_CooldownBackground, Label_CooldownText, Lock)

 private:
  void Awake() override;
  void Update() override;
  void ShowCooldown(bool isCooling);
  bool isCooling_ = false;
};

// Where the player aims a skill at the ground: there while he does.
struct UI_SkillTouchArea final : View, engine::Touchable {
  void SetActive(bool active) { Object().Active(active); }
  void GroundTouchStart();
  void GroundTouchEnd();
  void Pressed(bool isDown) override { isDown ? GroundTouchStart() : GroundTouchEnd(); }

 private:
  void Awake() override;
  void Update() override;
};

// Sounds when it is clicked, or each time that it comes into sight.
struct UI_Sound final : View, engine::Touchable {
  Str soundClassName;
  bool isStartSound = false;
  FIELDS(soundClassName, isStartSound)

  void PlaySound();
  void Clicked() override;

 private:
  void OnShown() override;
};

// A click tells the screen that shows the tip.
struct UI_Tooltip final : View, engine::Touchable {
  Event<> onEvent;
  void ShowTip() { onEvent(); }
  void Clicked() override { onEvent(); }
};

// A button that works, doesn't work yet, or is barred; then a click tells why.
struct UIStateButton final : View {
  ENUM(ButtonState, int32_t, Able, UnAble, Block);
  ButtonState DefaultBtnState{};
  Use<GameObject> Obj_BtnAble, Obj_BtnUnable, Obj_BlockMask;
  FIELDS(DefaultBtnState, Obj_BtnAble, Obj_BtnUnable, Obj_BlockMask)

  void ChangeButtonState(ButtonState state, const Str& message);
  void OnClick_ShowWarningMsg();
  ACTIONS(OnClick_ShowWarningMsg)

 private:
  void Awake() override { ChangeButtonState(DefaultBtnState, ""); }
  void OnHidden() override { ChangeButtonState(DefaultBtnState, ""); }
  Str warningMsg_;
};

// Opens a page of help.
struct UIWebViewButton final : View {
  Str WebViewClass;  // of "WebViewUrls"
  Use<GameObject> ExclamationMark;
  FIELDS(WebViewClass, ExclamationMark)

  void SetActive(bool active) { kit::SetActive(ExclamationMark, active); }
  void SetHelpIconUrl(const Str& webViewUrlName) { WebViewClass = webViewUrlName; }
  void OnClick_Button();
  ACTIONS(OnClick_Button)
};
