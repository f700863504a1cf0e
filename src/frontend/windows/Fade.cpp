#include "frontend/windows/Fade.h"

#include <utility>

#include "base/Routine.h"
#include "engine/Tween.h"
#include "engine/Ui/Pictures.h"
#include "engine/Wait.h"

using namespace engine;
using base::Routine;

namespace {

// Over all but what the system has to say.
constexpr int32_t kDepth = 450'000;

struct Fading final : Component {
  bool IsClearing = false;
  RoutineHandle Running;
  Func<void()> Then;

  static Fading& Current() {
    static Live<Fading> current;
    if (!current) {
      GameObject& object = GameObject::Create("Fade", &Root::Window());
      Panel& panel = object.AddComponent<Panel>();
      panel.Depth = kDepth;
      panel.Alpha = 0;
      Sprite& cover = object.AddComponent<Sprite>();
      cover.Name = "line";
      cover.Tint = {0, 0, 0, 1};
      cover.AnchorTo(Root::Window());
      current = &object.AddComponent<Fading>();
    }
    return *current;
  }
};

struct Steps {
  float Darken = -1;  // first, at once, within so many seconds
  float Wait = 0;
  float Alpha = 0, Seconds = 0;  // then
  Func<void()> EachFrame = {};   // while it waits
};

Routine<Wait> Run(Live<Fading> fading, Steps steps) {
  const auto to = [&](float alpha, float seconds) { Tween::Begin(fading->Object(), Tween::What::Alpha, {alpha}, seconds); };
  if (steps.Darken >= 0) to(1, steps.Darken);
  for (float waited = 0; waited < steps.Wait; waited += Time::deltaTime()) {
    if (steps.EachFrame) steps.EachFrame();
    auto frame = Wait::Frame();
    co_yield frame;
  }
  to(steps.Alpha, steps.Seconds);
  auto end = Wait::Seconds(steps.Seconds);
  co_yield end;
  fading->IsClearing = false;
  if (const auto then = std::exchange(fading->Then, {})) then();
}

void Begin(const Steps& steps, Func<void()> then, bool isClearing) {
  Fading& fading = Fading::Current();
  fading.Running.Stop();
  fading.IsClearing = isClearing;
  if (then) fading.Then = then;
  fading.Running = fading.StartRoutine(Run(&fading, steps));
}

}  // namespace

void FadeOut(float wait, float seconds, Func<void()> then) { Begin({.Wait = wait, .Alpha = 1, .Seconds = seconds}, then, false); }
// A FadeIn that is under way goes on.
void FadeIn(float wait, float seconds, Func<void()> then) {
  Fading& fading = Fading::Current();
  if (!fading.IsClearing) return Begin({.Wait = wait, .Alpha = 0, .Seconds = seconds}, then, true);
  if (then) fading.Then = then;
}
void FadeInOut(float in, float out, float wait, Func<void()> then, Func<void()> eachFrame) {
  Begin({.Darken = in, .Wait = wait, .Alpha = 0, .Seconds = out, .EachFrame = eachFrame}, then, false);
}
bool IsDark() { return Fading::Current().Object().GetComponent<Panel>()->Alpha > 0.5f; }
