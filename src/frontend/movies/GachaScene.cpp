/*
 * Runs a loot box scene from loading to its end and leaves what happens in between to the derived
 * class. Start or a further draw calls Initialize, which starts the Init routine; it loads
 * background, window, sounds and models, waits for results, then starts the intro. Each step must
 * pass ChangeSceneState, which checks it against the roads given to the constructor. Clear brings
 * everything back to None, and OnDestroy restores the windows that were hidden.
 */
#include "frontend/movies/GachaScene.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Log.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/shell/GameManager.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/UIGlobal.h"

using namespace engine;
using kit::UIWindow;

namespace {

constexpr int32_t kMusicLayer = 2;
// Holds one scene; if a second one wakes, it takes the place of the first.
Live<GachaScene> live;

}  // namespace

Ptr<GachaScene> GachaScene::Inst() { return live.get(); }
void GachaScene::Awake() { live = this; }

bool GachaScene::ChangeSceneState(SceneState next) {
  // Allowed from anywhere, and before IsPlaying is touched. A further draw from Result passes
  // through here, so whoever waits on IsPlaying doesn't take it for the end.
  if (next == SceneState::None) return state_ = next, true;
  if (next == state_) {
    Log::Error(Format("wrong approach ChangeSceneState. sceneState : {0} // nextState : {1}", state_, next));
    return false;
  }
  if (state_ == SceneState::None) IsPlaying = true;
  if (state_ == SceneState::Result) IsPlaying = false;
  for (const Gacha::Road& road : roads_)
    if (road.From == state_ && std::ranges::find(road.To, next) != road.To.end()) return state_ = next, true;
  // A step without a road ends the play for whoever waits, while state_ stays as it was.
  IsPlaying = false;
  Log::Error(Format("Fail ChangeSceneState. sceneState : {0} // nextState : {1}", state_, next));
  return false;
}

// The beginning.

void GachaScene::SetResults(const std::vector<Gacha::GachaResult>& results, bool again) {
  results_ = results;
  // What isn't in the tables can't be shown.
  std::erase_if(results_, [](const Gacha::GachaResult& result) {
    if (!result.Row) Log::Error("IESClass is null");
    return !result.Row;
  });
  if (again) Initialize();
  // Must follow Initialize, since Clear in there sets this to false and Init would then wait
  // forever.
  hasResults_ = true;
}
void GachaScene::Initialize() {
  // Clear stops all routines, so it has to come before the new Init is started.
  if (state_ != SceneState::None) Clear();
  if (!ChangeSceneState(SceneState::Init)) return;
  SOUND::PlayPelbrinMusicGroup(kMusicLayer, Music, 0, 0, false);
  StartRoutine(Init(this));
}

// All that lies over the field, which is out of sight, too.
void GachaScene::HideOthers() {
  for (UIWindow* window : Root::Window().GetComponentsBelow<UIWindow>()) {
    // Only open windows are noted, so OnDestroy doesn't bring up one that was closed before.
    if (!window->IsOpen() || window->Object().Name == "UIWindow_UIEffect") continue;
    hidden_.push_back(window);
    window->SetActiveWindow(false);
  }
  GameManager::uiState(GameManager::UIState::Gacha);
}
Wait GachaScene::Until(Func<bool()> isSo, float seconds) {
  // The time limit counts from this call and not from the yield. Called at second 30 with the
  // default, it gives up at 40.
  return Wait::While([isSo, end = Time::time() + seconds] { return !isSo() && Time::time() < end; });
}

Routine<Wait> GachaScene::Init(Live<GachaScene> self) {
  Actor::OnChangeCamera(self->Camera->Eye.get());
  auto ready = Until([] { return AssetBundleManager::IsReady(); });
  co_yield ready;
  if (!self->hasBackground_) {
    const auto names = Split(self->Background.view(), '|');
    // A key like "a|b" gives bundle and name. With any other number of parts nothing is loaded and
    // the scene goes on without a background.
    if (const auto load = names.size() == 2 ? AssetBundleManager::LoadAssetAsync(names[0], names[1], AssetKind::Object) : nullptr) {
      auto loaded = Until([load] { return load->IsDone(); });
      co_yield loaded;
      if (const auto asset = load->GetAsset()) self->ShowBackground(asset);
    }
    // Set even after a failed load, so further draws don't try again.
    self->hasBackground_ = true;
    self->IsLoadingIntro = false;
  }

  // True for the first draw only. Later the box's own window could be among the open ones and
  // would be hidden with them.
  if (!self->window_) self->HideOthers();
  self->window_ = &self->OpenWindow();

  self->Effects->Reserve();
  const auto banks = PELBRINStudioBankAssetBundleLoader::instance();
  if (banks) banks->LoadSoundBank(self->Bank);
  self->introActor_ = self->Models.Load(self->IntroActor, false);
  // Effects, models and sounds load side by side and share one limit of 10 seconds.
  auto built = Until([self, banks] {
    return !EffectSystem::IsReserveLoading() && self->Models.AreBuilt() && !(banks && banks->IsLoadingSoundBank(self->Bank));
  });
  co_yield built;
  self->Models.GiveUp();
  if (self->introActor_ && self->introActor_->Root) self->OnActorBuilt();

  // This wait has no time limit, because it depends on when the caller hands in the results.
  auto drawn = Wait::While([self] { return !self->hasResults_; });
  co_yield drawn;
  self->Load(self->results_);
  auto loaded = Until([self] { return self->Models.AreBuilt() && !self->IsLoading(); });
  co_yield loaded;
  self->Models.GiveUp();
  self->results_.empty() ? self->StartResult() : self->StartIntro();
}

// The end.

void GachaScene::OnClickAgain() {
  if (state_ != SceneState::Result) return Log::Error("wrong approach");
  // Starts nothing by itself; the new draw begins when the caller uses SetResults with again set.
  if (onUseAgain) onUseAgain();
}
void GachaScene::StartDissolve() {
  if (!ChangeSceneState(SceneState::Dissolve)) return;
  // Routines end before the window is cleared, so none of them goes on changing it during the
  // dissolve.
  StopRoutines();
  ClearWindow();
  Sequences->PlaySequence("Dissolve", [this] { Clear(); });
}
void GachaScene::Clear() {
  // Closed first, so that no sequence calls a handler while its objects are being put away.
  Sequences->Close();
  StopRoutines();
  if (window_) ClearWindow();
  introActor_ = {};
  Models.ReturnAll();
  Effects->Return("");
  for (const auto& [name, handle] : sounds_) SOUND::StopPelbrinSound(handle, true);
  sounds_.clear();
  SOUND::StopSystemVoice(true);
  hasResults_ = false;
  // Comes last, as Initialize relies on None to enter Init.
  ChangeSceneState(SceneState::None);
}
void GachaScene::OnDestroy() {
  if (window_) UIGlobal::CloseWindow(window_->Object().Name, {.IsForced = true});
  // A window may have been destroyed while the scene was playing, hence the test.
  for (const auto& window : hidden_)
    if (window) window->SetActiveWindow(true);
  GameManager::uiState(UIGlobal::IsOpen("UIWindow_ContentView") ? GameManager::UIState::Menu : GameManager::UIState::Main);
  // Unloading needs the bundle alone: "a" out of "a|b".
  if (hasBackground_) AssetBundleManager::UnloadAssetBundle(Split(Background.view(), '|').front());
}

void GachaScene::Update() {
  // Models stand still during Init, while they are still being built.
  if (state_ != SceneState::None && state_ != SceneState::Init) Models.Update(Time::deltaTime());
  Camera->ApplyAspect();
}

// Sounds.

void GachaScene::Sound(std::string_view ending) { sounds_[ending] = SOUND::PlayPelbrinSound(Format("{0}{1}", stem_, ending)); }
void GachaScene::StopSounds(std::initializer_list<std::string_view> endings) {
  for (const std::string_view ending : endings) {
    // Endings that haven't sounded are passed over, so a caller may list all that could be
    // playing.
    if (!HasSounded(ending)) continue;
    SOUND::StopPelbrinSound(HandleOf(ending), true);
    sounds_.Remove(ending);
  }
}
void GachaScene::Voice(const Str& name, const Seq<Str>& arguments) { SOUND::PlaySystemVoice(name, 1, arguments); }
