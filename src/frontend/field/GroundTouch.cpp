/*
 * Keeps the player's touch mode, in memory and in the preferences, and decides what a finger
 * lifted from the ground means. FieldTouches loads the mode when it wakes and later passes the
 * touched point to OnTouchEnd. There the touch either cancels the skill that is being cast or
 * becomes an order to walk, and the orders are spaced out by the time of the last one.
 */
#include "client/Control/Destination.h"
#include "client/Control/SkillInstance.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "engine/PlayerPrefs.h"
#include "engine/Ui/Touch.h"
#include "frontend/effects/IndicatorManager.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/field/TouchInputSetting.h"
#include "frontend/field/ZoneEventListener.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/ZelkorUtil.h"

using TouchInputSetting::TouchInputMode;

namespace {

constexpr char kMode[] = "TouchInputSetting_CurrentTouchInputMode";
TouchInputMode current = TouchInputMode::JoystickWithClickToMove;
double lastMove = -1;  // by the scene's clock

}  // namespace

TouchInputMode TouchInputSetting::CurrentTouchInputMode() { return current; }
void TouchInputSetting::CurrentTouchInputMode(TouchInputMode mode) {
  // Choosing the same mode again neither writes the preference nor tells the Hud.
  if (mode == current) return;
  current = mode;
  engine::PlayerPrefs::SetInt(kMode, static_cast<int32_t>(mode));
  Hud::OnChangeTouchInputMode();
}
void TouchInputSetting::LoadTouchInputSetting() {
  // Sets the mode directly, so loading neither writes the preference back nor tells the Hud.
  current = TouchInputMode{engine::PlayerPrefs::GetInt(kMode, static_cast<int32_t>(TouchInputMode::JoystickWithClickToMove))};
}

void ZoneEventListener::OnTouchEnd(engine::Vector3 point) {
  using GameCommon::CasterState;
  if (current != TouchInputMode::JoystickWithClickToMove && current != TouchInputMode::NoJoystick) return;
  if (!client().Player) return;

  const auto& attack = client().Player->CurrentAttackInstance;
  // During a cast the touch is used up by the cancelling: it returns below and gives no order to
  // walk.
  if (client().Player->CasterState() == CasterState::Casting && attack) {
    ReqZoneCharacterCancelSkill(client(), attack->Handle);
    client().Targets->Clear();
    ClientLib::VirtualInput& input = *client().VirtualPlayerInput;
    // The button that was used last is let go too, and aiming starts over, but only if that button
    // is found.
    if (const auto button = input.GetButtonInput(client().SkillRequests->LastButton())) {
      button->SetPressed(false, ClientLib::VirtualInput::InputMode::TouchMode);
      ClientLib::SkillUsage::ResetAiming();
      input.OnDestTouch();
    }
    return;
  }

  if (GameManager::IsDirJoystickActivated || GameManager::IsSkillBtnActivated || engine::Touches::All().size() > 1 ||
      SkillAreaIndicator::IsShown() || !client().Player->IsAlive())
    return;
  // The zone needn't hear of more than it can show.
  const double now = engine::Time::time();
  // The first order passes, as lastMove is still negative, and so does one after the clock has
  // jumped back. If the delay were .2, an order at 10.0 would hold back one at 10.1 but not one at
  // 10.3.
  if (lastMove >= 0 && lastMove <= now && now - lastMove <= client().Clock->Delay()) return;
  // Noted before the order is tried, so one that comes to nothing also starts the wait.
  lastMove = now;
  const PathFinder::NavigationPoint place(ZelkorUtil::ToVec2(point), 0);
  if (!OnDestTouch(client(), place, false, false, false)) IndicatorManager::UpdateGroundIndicator(point);
}
