#include "frontend/field/Daylight.h"

#include <algorithm>

#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "engine/Curves.h"
#include "engine/Ui/Layout.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/movies/MovieCameraManager.h"

using namespace engine;

Surroundings DaylightAt(std::string_view hour, const Surroundings& day) {
  const auto is = [hour](std::string_view word) { return hour.find(word) != hour.npos; };
  Surroundings light = day;
  if (is("sunset"))
    light.Sun = {1.3f, .82f, .5f}, light.FromAbove = {.62f, .48f, .55f}, light.FromBelow = {.36f, .26f, .28f},
    light.Sky = {.95f, .68f, .52f};
  if (is("night"))
    light.Sun = {.2f, .27f, .46f}, light.FromAbove = {.2f, .25f, .46f}, light.FromBelow = {.14f, .15f, .26f},
    light.Sky = {.09f, .11f, .24f};
  return light;
}

namespace {

Surroundings Between(const Surroundings& from, const Surroundings& to, float share) {
  const auto color = [&](Color Surroundings::*part) { return engine::Between(from.*part, to.*part, share); };
  Surroundings light = to;
  light.Sun = color(&Surroundings::Sun), light.Sky = color(&Surroundings::Sky);
  light.FromAbove = color(&Surroundings::FromAbove), light.FromBelow = color(&Surroundings::FromBelow);
  return light;
}

// In the field it is day, unless a quest that is under way there takes place at another hour. Dusk and dawn take a while.
class Daylight final : public Component {
  static constexpr float kSeconds = 5;

  void Update() override {
    // The next land begins by day, and so does a cutscene: one of another hour brings its own light.
    if (!ZoneBuilder::IsReady() || MovieCameraManager::GetPlayingCamera()) return BackToDay();
    const Str hour = Hour();
    if (hour != hour_) {
      if (hour_.empty() && passed_ >= kSeconds) day_ = Surroundings::Now;
      from_ = Surroundings::Now, to_ = DaylightAt(hour.view(), day_);
      hour_ = hour, passed_ = 0;
    }
    if (passed_ >= kSeconds) return;
    passed_ += Time::deltaTime();
    Surroundings::Now = Between(from_, to_, std::min(passed_ / kSeconds, 1.f));
  }
  void OnDisable() override { BackToDay(); }

  static Str Hour() {
    const Str zone = ZoneBuilder::ZoneClassName();
    Str hour = "";
    for (const auto& quest : client().Quests->Attached())
      if (quest->ContainsKey("Daylight") && quest->GetStringOrDefault("Zone") == zone) hour = quest->GetStringOrDefault("Daylight");
    return hour;
  }
  void BackToDay() {
    if (!hour_.empty() || passed_ < kSeconds) Surroundings::Now = day_;
    hour_ = "", passed_ = kSeconds;
  }

  Surroundings day_, from_, to_;
  Str hour_ = "";
  float passed_ = kSeconds;
};
LAYOUT_CLASS(Daylight);

}  // namespace
