/*
 * Decides who may show something over the field, and when. Each place has a main queue for HasTurn
 * and a spare one for hints, shared by all callers. Nobody signs off: asking renews a claim, and
 * QueueOf drops those that weren't renewed before anyone looks at the queue. HasHintTurn gives way
 * to both main queues and adds up in `tellings` how long a hint was seen, from which IsHintTold
 * judges whether it has been read.
 */
#include "frontend/hud/FieldPlaces.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/OrderedMap.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "engine/Ui/Widget.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/OpenPopups.h"
#include "frontend/kit/Wait.h"
#include "frontend/shell/GameManager.h"
#include "frontend/social/ChatLog.h"
#include "frontend/system/TimerPopup.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct Claim {
  const void* Who;
  double Last;
  engine::Live<engine::GameObject> Shown;
};
using Queue = std::vector<Claim>;  // the first one has the place

Queue& QueueOf(FieldPlace place, bool isSpare = false) {
  static std::array<std::array<Queue, 2>, 2> queues;
  Queue& queue = queues[static_cast<size_t>(place)][isSpare];
  // One and a half frames back, so it doesn't matter who asks first within a frame. With frames of
  // 20 ms the limit is 30 ms: a claim from the last frame stays, one from two frames ago goes.
  const double lastFrame = engine::Time::realtime() - 1.5 * engine::Time::unscaledDeltaTime();
  std::erase_if(queue, [=](const Claim& each) { return each.Last < lastFrame; });
  return queue;
}

bool IsFirst(Queue& queue, const void* who, Ptr<engine::GameObject> shown = nullptr) {
  auto at = std::ranges::find(queue, who, &Claim::Who);
  // `shown` is kept from the first call only; as long as the claim lasts, another object passed
  // later is ignored.
  if (at == queue.end()) at = queue.insert(at, {who, 0, engine::Live<engine::GameObject>(shown)});
  at->Last = engine::Time::realtime();
  return at == queue.begin();
}

// Whether it has been so for that long. `lastNot` keeps when it wasn't.
bool Lasts(bool isSo, double seconds, double& lastNot) {
  // `lastNot` moves only when this is called, so callers evaluate it before they combine
  // conditions. If it was last untrue at 10.0, a wait of 0.3 is over at 10.3.
  if (!isSo) lastNot = engine::Time::realtime();
  return engine::Time::realtime() - lastNot >= seconds;
}
// Between two talks one sees the field for a moment.
bool IsFieldSeenForLong() {
  static double lastNot = -10;
  return Lasts(IsFieldSeen(), 0.3, lastNot);
}
// A fight with several foes pauses after each.
bool IsFightOver() {
  static double lastNot = -10;
  return Lasts(!client().IsBattle, 2, lastNot);
}

// Where somebody speaks nothing comes up; what is there already, he speaks beside.
bool IsSpokenOver(engine::GameObject& part) {
  return !part.IsActiveInTree() && Hud::IsSpeechAt(engine::BoundsIn(part, &engine::Root::Window()));
}

struct Telling {
  float Seen = 0;  // seconds
  double Last = 0;
};
OrderedMap<Str, Telling> tellings;
constexpr double kRest = 15 * 60;  // seconds, before a hint is told again

}  // namespace

bool IsFieldSeen() {
  return hudState().MainUIActived && hudState().MainUIAlpha > 0.85f && UIGlobal::IsOpen("UIWindow_MainUI") &&
         !UIGlobal::IsOpen("UIWindow_ZoneLoading") && !UIGlobal::FocusWindowIsOpened() && !UIGlobal::IsSomethingOpen() && !IsPopupOpen() &&
         !IsDark() && ChatLog::Shown == CHATGROUP::NONE;
}

bool HasTurn(FieldPlace place, const void* who, Ptr<engine::GameObject> shown) {
  // Both are worked out before they are combined: the asker keeps his place in the queue while the
  // field is hidden, and the time it is seen is tracked.
  const bool isFirst = IsFirst(QueueOf(place), who, shown), isSeen = IsFieldSeenForLong();
  return isFirst && isSeen && !(place == FieldPlace::Below && shown && IsSpokenOver(*shown));
}
engine::Box BoundsOf(FieldPlace place) {
  const Queue& queue = QueueOf(place);
  const Ptr<engine::GameObject> shown = queue.empty() ? nullptr : queue.front().Shown.get();
  return shown && shown->IsActiveInTree() ? engine::BoundsOfAll(*shown, &engine::Root::Window()) : engine::Box();
}

bool IsHintTold(const Str& hint) {
  constexpr double kPause = 1;  // seconds
  constexpr float kReading = 4, kLongest = 20;
  const Telling* telling = tellings.Find(hint);
  if (!telling) return false;
  const double since = engine::Time::realtime() - telling->Last;
  // Told after 20 seconds in any case, or after 4 once it has been away for over a second, so it
  // doesn't vanish while being read. Seen for 5 seconds and gone for 2, it is told; seen for only
  // 3, it may come back.
  return since < kRest && (telling->Seen > kLongest || (telling->Seen > kReading && since > kPause));
}
bool HasHintTurn(const Str& hint, const void* who) {
  // Leaves before claiming, so a hint that is told drops out of the queue and the next one moves
  // up.
  if (IsHintTold(hint)) return false;
  // Claims a place even if the hint can't be seen now, which is why HasHint is also true for hints
  // that wait for a fight to end.
  const bool isFirst = IsFirst(QueueOf(FieldPlace::Below, true), who), isFightOver = IsFightOver();
  if (!isFirst || !isFightOver || IsTimerOn() || IsTaken(FieldPlace::Above) || IsTaken(FieldPlace::Below) || !IsFieldSeen()) return false;
  Telling& telling = tellings[hint];
  const double now = engine::Time::realtime();
  // After the rest the reading time starts from 0; otherwise the old seconds would make the hint
  // count as told again too early.
  if (now - telling.Last >= kRest) telling.Seen = 0;
  telling.Seen += engine::Time::unscaledDeltaTime();
  telling.Last = now;
  return true;
}
bool HasHint() { return !QueueOf(FieldPlace::Below, true).empty(); }
bool IsTimeToRead() {
  // As after a fall, of which other news may still come.
  const auto& hero = client().Player;
  // Dead or below 80 % of the full health: 79 of 100 is hurt, 80 isn't. Without a hero nobody is
  // hurt.
  const bool isHurt = hero && (!hero->IsAlive() || hero->HP() < .8f * hero->MaxHP());
  return IsCalm() && !GameManager::IsZoneChanging() && !UIGlobal::IsSomethingOpen() && !IsTaken(FieldPlace::Above) && !IsTimerOn() &&
         !isHurt;
}
bool IsTaken(FieldPlace place) { return !QueueOf(place).empty(); }
// The one who has the place is in the queue too, so from two on somebody is waiting.
bool HasQueue(FieldPlace place) { return QueueOf(place).size() > 1; }
