#include "frontend/shell/NetworkConnectionChecker.h"

#include "data/IES/IESClass.h"
#include "data/IES/TryGet.h"
#include "engine/Application.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"
#include "frontend/shell/ServerList.h"

// This machine's own services need no network, and nor does who has chosen no world yet.
bool NetworkConnectionChecker::Check() {
  const auto world = IES::IESTableManager::TryGetClass("ServerList", ServerList::SelectedServerClassName());
  const bool isOwn = !world || world->GetStringOrDefault("WaitQueueService") == ServerList::Local.WaitQueue;
  return isOwn || engine::Application::IsInternetReachable();
}

void NetworkConnectionChecker::Update(float seconds, bool (*isReachable)()) {
  constexpr float kPeriod = 1.5f, kShown = 1;
  static float since = 0;
  since += seconds;
  if (since < kPeriod) return;
  since = 0;
  if (!isReachable()) Toast(Text(447), kShown);
}
