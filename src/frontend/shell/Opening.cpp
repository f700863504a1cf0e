#include "frontend/shell/Opening.h"

#include "client/Session/Globals.h"
#include "engine/Application.h"
#include "engine/Log.h"
#include "engine/Wait.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/shell/GameLoop.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

namespace GameManager {

using engine::Wait;

namespace {

// The scene, and the setting that keeps its last step.
constexpr char kOpening[] = "Opening", kFinished[] = "Finished";

Routine<Wait> UnloadOpeningScene() {
  if (const auto unload = WrappedSceneManager::UnloadScene(kOpening)) {
    auto untilGone = Wait::While([unload] { return !unload->IsDone(); });
    co_yield untilGone;
    FadeInOut(0.3f, 0.3f, 0.6f);
    auto pause = Wait::Seconds(1);
    co_yield pause;
  }
  IsOpeningSceneLoaded = false;
  if (!IsOverOpeningMovie()) Broadcast(UIEvent_OnEndOpeningMovie{});  // it has failed: screens that wait for its end go on
}

}  // namespace

bool IsOverOpeningMovie() {
  return engine::Application::Platform != engine::Application::PlatformKind::Phone ||
         ClientLib::Globals::Stowlet().GetStringByGlobal(kOpening, "") == kFinished;
}

bool StartOpening(bool force) {
  if (!force && (IsOverOpeningMovie() || IsOpeningSceneLoaded)) return false;
  IsOpeningSceneLoaded = true;
  FadeOut(0, 0);
  WrappedSceneManager::LoadSceneAsync(kOpening);
  return true;
}

void OnOpenningStarted() {
  FunnelLog("Tutorial_0_start");
  DrubekEventTracking("03_Tutorial_0_start");
}
void OnOpeningNextStep(const Str& step) {
  engine::Log::Warning(Format("Next : {0}", step));
  ClientLib::Globals::Stowlet().Set(kOpening, step);
  if (step == "the_first_dream02") {
    FunnelLog("Tutorial_0_Zuzev");
    DrubekEventTracking("04_Tutorial_0_Zuzev");
  }
  if (step == kFinished) Broadcast(UIEvent_OnEndOpeningMovie{});
}
void OnOpeningFinished() {
  Loop()->StartRoutine(UnloadOpeningScene());
  FunnelLog("Tutorial_0_end");
  DrubekEventTracking("05_Tutorial_0_end");
}

}  // namespace GameManager
