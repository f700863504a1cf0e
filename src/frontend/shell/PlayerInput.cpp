#include "frontend/shell/PlayerInput.h"

#include <cmath>

#include "client/Control/Acting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "engine/Device/Input.h"
#include "engine/Ui/Touch.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Screen.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/rules/Voices.h"
#include "frontend/rules/World.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shop/ShopState.h"

namespace GameManager {

using ClientLib::VirtualInput, engine::Key, engine::Vector2;
using enum VirtualInput::ButtonType;

namespace {

constexpr float kDeadZone = 0.2f, kActionPause = 0.35f, kIdleSeconds = 60;

struct Binding {
  Key PressedBy;
  VirtualInput::ButtonType Button;
};
constexpr Binding kKeys[]{{Key::A, Attack},  {Key::D1, Skill1}, {Key::D2, Skill2},  {Key::D3, Skill3},
                          {Key::D4, Skill4}, {Key::D5, Skill5}, {Key::Space, Jump}, {Key::Space, Action}};
constexpr Binding kPad[]{{Key::PadX, Attack},     {Key::PadB, Skill1},    {Key::PadY, Skill2}, {Key::PadLeft, Skill3},
                         {Key::PadRight, Skill4}, {Key::PadBack, Skill5}, {Key::PadA, Jump}};

std::vector<Subscription> hooks;
float actionHeld, idle;

// The camera looks at the field from a corner.
Util::Vec2 ToField(Vector2 stick) {
  constexpr float kHalf = 0.70710678f;
  return {(stick.y - stick.x) * kHalf, -(stick.x + stick.y) * kHalf};
}

// True while the player steers by that input, which nobody does in a talk: he would walk into the other one. Letting go of it stops the
// hero, unless another input steers him since.
bool Steer(Vector2 stick, VirtualInput::InputMode mode) {
  VirtualInput& input = *client().VirtualPlayerInput;
  const auto& last = input.GetDirectionInput();
  const bool isHeld = stick != Vector2() && !IsWatching() && !client().TaskManager->IsFirstDialogProcess();
  if (isHeld || (last.InputMode == mode && last.Dir != Util::Vec2())) input.SetDirection(isHeld ? ToField(stick) : Util::Vec2(), mode);
  return isHeld;
}
// What is asked comes first: the field below it gets no keys, as it gets no touches.
bool IsAsked() {
  const auto popup = SystemPopup::Top();
  return popup && popup->TakesTouches;
}
template <size_t kCount>
bool Press(const Binding (&bindings)[kCount], VirtualInput::InputMode mode) {
  VirtualInput& input = *client().VirtualPlayerInput;
  const bool isFree = !IsWatching() && !IsAsked();
  bool isAny = false;
  for (const auto& [key, button] : bindings) {
    const bool isHeld = engine::Keys::IsDown(key) && isFree;
    const auto known = input.GetButtonInput(button);
    if (isHeld || (known->IsPressed && known->InputMode == mode)) input.SetButtonPressed(button, isHeld, mode);
    isAny |= isHeld;
  }
  return isAny;
}

bool IsOnGround() {
  const auto agent = FieldObjectGenerator::GetPlayerAgent();
  return agent && !agent->IsHeightCalculated();
}
void PlayerJumpRequest() {
  if (hudState().UseActionButton || !IsOnGround()) return;
  client().SkillManager->ReservedSkill = nullptr;
  ReqZoneCharacterJump(client());
}
bool IsAlive() { return client().Player && client().Player->IsAlive(); }

}  // namespace

bool IsWatching() { return TimeLinePlayer::IsPlay() || shopState().isWatchingGachaMovie; }

void PlayerActionRequest() {
  if (hudState().UseActionButton && IsOnGround()) client().Acting->PressButton();
}

void HookInput() {
  VirtualInput& input = *client().VirtualPlayerInput;
  hooks.clear();
  hooks.push_back(input.GetDirectionInput().OnSet.Subscribe([](Util::Vec2, Util::Vec2 now) {
    if (now != Util::Vec2() && client().Player && client().AutoPlay->IsFollowing()) client().AutoPlay->Fight(client().Player->Position());
  }));
  const auto onTrigger = [&](VirtualInput::ButtonType button, void (*request)()) {
    hooks.push_back(input.GetButtonInput(button)->OnTriggered.Subscribe([request](VirtualInput::ButtonType, bool isTriggered) {
      if (isTriggered && IsAlive()) request();
    }));
  };
  onTrigger(Jump, PlayerJumpRequest);
  onTrigger(Action, PlayerActionRequest);
  hooks.push_back(input.GetButtonInput(Action)->OnPressed.Subscribe(
      [](VirtualInput::ButtonType, bool wasPressed, bool isPressed) { ActButtonPressed = wasPressed && isPressed; }));
}

void UpdatePlayerCharacterInput() {
  if (!IsInputActive(client()) || !IsAlive()) return;
  const float seconds = engine::Time::deltaTime();

  Vector2 stick = engine::Keys::Stick();
  if (std::abs(stick.x) <= kDeadZone) stick.x = 0;
  if (std::abs(stick.y) <= kDeadZone) stick.y = 0;
  const auto arrow = [](Key less, Key more) {
    return static_cast<float>(engine::Keys::IsDown(less) ? -1 : engine::Keys::IsDown(more) ? 1 : 0);
  };
  bool isActive = Steer(stick, VirtualInput::InputMode::JoystickMode);
  isActive |= Press(kPad, VirtualInput::InputMode::JoystickMode);
  isActive |= Steer({arrow(Key::Left, Key::Right), arrow(Key::Down, Key::Up)}, VirtualInput::InputMode::KeyboardMode);
  isActive |= Press(kKeys, VirtualInput::InputMode::KeyboardMode);
  isActive |= !engine::Touches::All().empty() || IsAutoModeActive();

  // The action goes on while its button is held.
  actionHeld = ActButtonPressed ? actionHeld + seconds : 0;
  if (actionHeld >= kActionPause) {
    actionHeld = 0;
    PlayerActionRequest();
  }

  // The kupole wonders where the player is.
  idle = isActive || uiState() != UIState::Main || TimeLinePlayer::IsPlay() ? 0 : idle + seconds;
  if (idle > kIdleSeconds) {
    idle = 0;
    PlayMyVidaruVoice("battle_nocontrol_vidaru");
  }
}

}  // namespace GameManager
