#include "frontend/hud/FieldPlaces.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/Scene.h"
#include "frontend/kit/OpenPopups.h"
#include "frontend/session/SessionState.h"
#include "frontend/social/ChatLog.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct Claim {
  const void* Who;
  double Last;
};

// The first one has the place.
std::vector<Claim>& QueueOf(FieldPlace place) {
  static std::array<std::vector<Claim>, 2> queues;
  auto& queue = queues[static_cast<size_t>(place)];
  const double lastFrame = engine::Time::realtime() - 1.5 * engine::Time::unscaledDeltaTime();
  std::erase_if(queue, [=](const Claim& each) { return each.Last < lastFrame; });
  return queue;
}

}  // namespace

bool IsFieldSeen() {
  return session().MainUIActived && session().MainUIAlpha > 0.85f && UIGlobal::IsOpen("UIWindow_MainUI") &&
         !UIGlobal::FocusWindowIsOpened() && !UIGlobal::IsSomethingOpen() && !IsPopupOpen() && ChatLog::Shown == CHATGROUP::NONE;
}

bool HasTurn(FieldPlace place, const void* who) {
  auto& queue = QueueOf(place);
  auto at = std::ranges::find(queue, who, &Claim::Who);
  if (at == queue.end()) at = queue.insert(at, {who, 0});
  at->Last = engine::Time::realtime();
  return at == queue.begin() && IsFieldSeen();
}
bool IsTaken(FieldPlace place) { return !QueueOf(place).empty(); }
bool HasQueue(FieldPlace place) { return QueueOf(place).size() > 1; }
