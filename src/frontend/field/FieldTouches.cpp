// What the player touches in the field: people, beasts and things, or the ground that he wants to go to.
#include <deque>
#include <utility>
#include <vector>

#include "client/Control/PlayerInput.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "engine/Drawing/Casts.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Touch.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/TestCamera.h"
#include "frontend/field/TouchInputSetting.h"
#include "frontend/field/ZoneEventListener.h"
#include "frontend/kit/Client.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/rules/World.h"
#include "frontend/shell/GameManager.h"

using namespace engine;

namespace {

// People walk on, and the camera with the hero, while a finger comes down: whom it would have met so long ago is meant.
constexpr double kReaction = 0.4;  // seconds

// Who stands still is wide enough to be touched, and the hero's own company is always about.
bool IsMeant(const Agent& agent) {
  const ClientLib::FieldObject& who = *agent.Info;
  return who.IdSpace() == "Npc" && who.Faction() != "Fellow" && who.IsAlive() && !who.IgnoreTargeting();
}

}  // namespace

class FieldTouches final : public Component {
  void Awake() override { TouchInputSetting::LoadTouchInputSetting(); }

  void Update() override {
    Remember();
    const std::vector<Touch>& touches = Touches::All();
    if (touches.empty()) isGesture_ = false;
    if (touches.size() > 1) isGesture_ = true;  // until all fingers are up
    // A quick tap has ended when it is first seen.
    const bool isNew = !std::exchange(isKnown_, !touches.empty() && touches.front().Phase != Touch::Is::Ended);
    if (touches.size() != 1 || isGesture_ || !client().Player || !client().Player->IsAlive() || !IsInputActive(client())) return;
    const Touch& touch = touches.front();
    const bool isOnUi = touch.Began || touch.Over();
    if (!isOnUi && !SkillAreaIndicator::IsShown() && !TimeLinePlayer::IsPlay()) Touched(touch, isNew);
    if (touch.Phase == Touch::Is::Ended) isOnGround_ = false;
  }

  // Where everybody is, as seen from the camera.
  void Remember() {
    const auto camera = TestCamera::Eye();
    const double now = Time::time();
    if (!camera || (!moments_.empty() && moments_.back().When > now)) moments_.clear();
    while (!moments_.empty() && moments_.front().When < now - kReaction) moments_.pop_front();
    if (!camera) return;
    Moment& moment = moments_.emplace_back(now);
    for (const auto& [handle, agent] : FieldObjectGenerator::Agents())
      if (agent && agent->isVisible) moment.Places.push_back({agent, agent->Position() - camera->Object().Position()});
  }
  // Whose figure was there last, nearer than what is there now.
  Ptr<Agent> WhoWasThere(Vector3 way, float reach) const {
    for (auto moment = moments_.rbegin(); moment != moments_.rend(); ++moment)
      for (const auto& [agent, feet] : moment->Places) {
        const auto body = agent && IsMeant(*agent) ? agent->Object().GetComponent<CapsuleCollider>() : nullptr;
        if (!body) continue;
        const float half = body->Height * agent->Object().LocalScale.y / 2;
        const Vector3 middle = feet + Vector3{0, half, 0};
        const float distance = middle.Length();
        if (distance - half < reach && (way * distance - middle).Length() < half) return agent.get();
      }
    return nullptr;
  }

  void Touched(const Touch& touch, bool isNew) {
    const auto camera = TestCamera::Eye();
    const Ray ray = camera ? camera->RayAt(touch.Place) : Ray();
    const Hit hit = camera ? Cast(ray, camera->Far) : Hit();
    if (!hit || GameManager::IsDirJoystickActivated || GameManager::IsSkillBtnActivated) return;
    const bool isUp = touch.Phase == Touch::Is::Ended;
    const auto agent = hit.What->Object().GetComponentAbove<Agent>();
    if (agent && !agent->Info->IgnoreTargeting()) {
      if (isUp) agent->OnClick();
      return;
    }
    if (const auto missed = isUp ? WhoWasThere(ray.Way, hit.Distance) : nullptr) return missed->OnClick();
    if (!agent && hit.What->Object().Layer != kGroundLayer) return;
    if (!agent && TouchInputSetting::CurrentTouchInputMode() == TouchInputSetting::TouchInputMode::DynamicPositioningJoystick) return;
    if (isNew) isOnGround_ = true;
    if (isUp && isOnGround_) ZoneEventListener::OnTouchEnd(hit.Point);
  }

  struct Moment {
    double When;
    std::vector<std::pair<Live<Agent>, Vector3>> Places = {};
  };
  std::deque<Moment> moments_;  // the last ones, oldest first
  bool isKnown_ = false, isOnGround_ = false, isGesture_ = false;
};
LAYOUT_CLASS(FieldTouches);
