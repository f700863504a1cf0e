/*
 * Turns a flat head towards the camera and shows the one of five drawings that fits the angle
 * between the view and the body. Before that it compares the body's state and progress with those
 * of the last call, and sets off the head's own move when the body's begins anew.
 */
#include "frontend/actors/TestHeadScript.h"

#include <cmath>

#include "base/Text.h"
#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"

using namespace engine;

LAYOUT_CLASS(TestHeadScript);

constexpr float kTilt = 23;  // as all that is drawn flat

void TestHeadScript::LateUpdate() {
  const auto parent = Object().Parent();
  const auto body = parent ? parent->GetComponentAbove<Animator>() : nullptr;
  const auto camera = Camera::Main();
  if (body && body->State()) Follow(*body);
  if (!camera) return;
  const float view = AnglesOf(camera->Object().Rotation()).y, facing = AnglesOf((body ? body->Object() : Object()).Rotation()).y;
  headRoot->Rotation(LookAlong(Quaternion::Euler(kTilt, view, 0) * Vector3{0, 0, -1}));

  // 0: it looks where the camera does.
  const float away = AngleBetween(view, facing);
  // Each side covers 45 degrees around its middle: 0 gives 4, the back; 100 gives 4 - 2 = 2; 180
  // gives 4 - 4 = 0, the front.
  const int side = 4 - static_cast<int>((std::abs(away) + 22.5f) / 45);
  headRoot->LocalScale = {away > 0 && side > 0 && side < 4 ? -1.f : 1.f, 1, 1};
  for (int i = 0; i < 5; ++i) heads[static_cast<size_t>(i)]->Active(i == side);
}

// The head's moves begin with each of the body's.
void TestHeadScript::Follow(const Animator& body) {
  const Sym now = body.State()->Name;
  const float share = body.Share();
  if (now != clip_ || share < share_) {
    const char* trigger = "std";
    // The first match wins, so "arun" must stand before "run", which it contains.
    for (const auto& [word, move] : {std::pair{"astd", "astd"}, {"shot", "atk"}, {"arun", "arun"}, {"run", "run"}})
      if (Contains(now.view(), word)) {
        trigger = move;
        break;
      }
    headAnimator->Set(Sym(trigger), true);
  }
  clip_ = now, share_ = share;
}
