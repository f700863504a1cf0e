#include "frontend/widgets/Buttons.h"

#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillInstance.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/publisher/WebView.h"
#include "frontend/shell/GameManager.h"
#include "frontend/sound/SoundManager.h"

using namespace engine;

namespace {

void NeedCollider(GameObject& object) {
  if (!object.GetComponent<Collider>()) object.AddComponent<Collider>();
}

}  // namespace

// UI_Button

Button& UI_Button::Pressable() {
  if (const auto button = Object().GetComponent<Button>()) return *button;
  NeedCollider(Object());
  return Object().AddComponent<Button>();
}
void UI_Button::Awake() {
  if (soundClassName.empty()) soundClassName = "button_click_big";
  if (sprite_press) sprite_press->Alpha = 0;
  SetActive(sprite_cool, false);
  Button& button = Pressable();
  button.Accepts = [self = Live<UI_Button>(this)] { return !self || !self->IsActive() || self->Accept(); };
  button.OnPress.SubscribeForever([self = Live<UI_Button>(this)](bool isDown) {
    if (self) self->LookPressed(isDown);
  });
}
void UI_Button::SetOn(bool isOn) {
  SetActive(sprite_deactive, !isOn);
  if (const auto collider = Object().GetComponent<Collider>()) collider->Enabled(isOn);
}
bool UI_Button::Accept() {
  if (IsCooling()) {
    Toast(Text(427));
    return false;
  }
  if (useSound) SOUND::PlayPelbrinSound(soundClassName);
  if (auto* effect = dynamic_cast<PlaysEffect*>(uiParticleEffectPlay.get())) effect->PlayEffect();
  cooling_ = cooldownTime;
  if (IsCooling()) SetActive(sprite_cool, true);
  return true;
}
void UI_Button::Update() {
  if (!IsCooling()) return;
  cooling_ -= Time::deltaTime();
  if (!IsCooling()) SetActive(sprite_cool, false);
}
void UI_Button::LookPressed(bool isDown) {
  if (sprite_press) Tween::Begin(sprite_press->Object(), Tween::What::Alpha, {isDown ? 1.f : 0.f}, 0.1f);
  const auto touch = Touches::Current();
  const bool isStillOver = !isDown && touch && touch->Over().get() == &Object();
  if (isStillOver) return;
  kit::SetActive(ActiveObj, true);
  kit::SetActive(DeActiveObj, false);
}

// UI_ActionButton

void UI_ActionButton::Awake() { NeedCollider(Object()); }
void UI_ActionButton::Clicked() {
  onClick();
  if (hudState().UseActionButton) GameManager::PlayerActionRequest();
}
void UI_ActionButton::Pressed(bool isDown) {
  Release = Pressed_ && !isDown;
  if (Release) onRelease();
  if (!isDown) Pressed_ = false;
  if (isDown && !LastPressState) pressStartTime_ = client().Clock->Now();
  LastPressState = isDown;
}
void UI_ActionButton::Update() {
  if (!hudState().UseActionButton) return;
  if (LastPressState && !Pressed_ && client().Clock->Now() - pressStartTime_ > PressedStartTime) {
    Pressed_ = true;
    onPress();
  }
  GameManager::ActButtonPressed = Pressed_;
}
void UI_ActionButton::OnHidden() { LastPressState = Pressed_ = Release = false; }

// UI_JumpSupporter

void UI_JumpSupporter::Awake() {
  isCooling_ = true;
  ShowCooldown(false);
  kit::SetActive(Lock, false);
}
void UI_JumpSupporter::ShowCooldown(bool isCooling) {
  if (isCooling == isCooling_) return;
  isCooling_ = isCooling;
  kit::SetActive(Sprite_Cooldown, isCooling);
  kit::SetActive(Sprite_CooldownBackground, isCooling);
  kit::SetActive(Label_CooldownText, isCooling);
}
void UI_JumpSupporter::Update() {
  const double left = client().Movement->NextJump() - client().Clock->Now(),
               elapsed = client().Clock->Now() - client().Movement->LastJump();
  if (left > 0) ShowCooldown(true);
  if (left < 0) ShowCooldown(false);
  if (!isCooling_ || elapsed == 0) return;
  const double whole = client().IsBattle ? 3 : 1.5;
  if (Sprite_Cooldown) Sprite_Cooldown->Fill = static_cast<float>(std::min(std::fabs(elapsed) / whole, 1.));
  if (Label_CooldownText) Label_CooldownText->Text = left > 0 ? Str(Format("{0:0.#}", left)) : Str("");
}

// UI_SkillTouchArea

void UI_SkillTouchArea::Awake() {
  NeedCollider(Object());
  SkillAreaIndicator::TouchArea = this;
  SetActive(false);
}
void UI_SkillTouchArea::Update() {
  if (!ClientLib::SkillUsage::IsAimingAtGroundSkill) SetActive(false);
}
void UI_SkillTouchArea::GroundTouchStart() {
  const auto& player = client().Player;
  const auto touch = Touches::Current();
  if (player && player->CurrentAttackInstance)
    SkillAreaIndicator::SetGroundSkillUIPressed(player->CurrentAttackInstance->ButtonType, touch ? touch->Finger : Touch::kMouse);
}
void UI_SkillTouchArea::GroundTouchEnd() { SkillAreaIndicator::UseGroundSkill(); }

// Others

void UI_Sound::PlaySound() { SOUND::PlayPelbrinSound(soundClassName); }
void UI_Sound::Clicked() {
  if (!soundClassName.empty()) PlaySound();
}
void UI_Sound::OnShown() {
  if (isStartSound) Clicked();
}

void UIStateButton::ChangeButtonState(ButtonState state, const Str& message) {
  ShowOnly(static_cast<size_t>(state), Obj_BtnAble, Obj_BtnUnable, Obj_BlockMask);
  warningMsg_ = message;
}
void UIStateButton::OnClick_ShowWarningMsg() { Warn(warningMsg_); }

void UIWebViewButton::OnClick_Button() {
  if (!WebViewClass.empty()) WebViewPopup(WebViewClass);
}

// Layouts name them.
LAYOUT_CLASS(UI_Button);
LAYOUT_CLASS(UI_Sound);
LAYOUT_CLASS(UI_Tooltip);
LAYOUT_CLASS(UI_SkillTouchArea);
LAYOUT_CLASS(UIWebViewButton);
