#include "frontend/house/RoomResources.h"

#include "engine/Assets/Scenes.h"

void RoomResources::LoadScene(const Str& bundle, const Str& scene) {
  if (!bundle.empty() && !scene.empty() && !(bundle == wanted_.Bundle) && !(scene == wanted_.Scene)) Change({bundle, scene});
}
void RoomResources::Change(const Place& place) {
  wanted_ = place;
  seconds_ = 0;
  Step();
}

// A change that is under way is finished first, whatever is wanted by then.
void RoomResources::Step() {
  Models.Step();
  Textures.Step();
  seconds_ += engine::Time::deltaTime();
  if (isChanging_) {
    if (change_.IsPending()) return;
    isChanging_ = false;
    shown_ = next_;
  }
  if (!IsSceneAwaited()) return;
  isChanging_ = true;
  if (shown_.Scene.empty()) {
    next_ = wanted_;
    change_ = AssetBundleManager::LoadLevelAsync(next_.Bundle, next_.Scene, true)->Done;
  } else {
    next_ = {};
    change_ = engine::Scenes::Unload(shown_.Scene);
    AssetBundleManager::UnloadAssetBundle(shown_.Bundle);
  }
}

void RoomResources::Clear() {
  Models.Clear(INT32_MAX);
  Textures.Clear(INT32_MAX);
  if (!shown_.Scene.empty() && !isChanging_) engine::Scenes::Unload(shown_.Scene);
  // What is on its way goes once it is there.
  if (isChanging_ && !next_.Scene.empty()) change_.Then([scene = next_.Scene] { engine::Scenes::Unload(scene); }).Catch([] {});
  isChanging_ = false;
  shown_ = wanted_ = next_ = {};
}
