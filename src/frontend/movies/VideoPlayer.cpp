// A film over the whole window, from the bundle "video". Without a file its name stands there for a moment.
#include <utility>

#include "engine/Log.h"
#include "engine/Ui/Video.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/kit/Screen.h"
#include "frontend/rules/Items.h"

namespace {

struct UIElement_VideoPlayer final : UIElement, Hears<Str> {
  static constexpr float kNameSeconds = 2, kRest = 0.5f;  // after the last picture it stays a little
  Use<engine::Texture> Texture;
  Use<Label> Label_Name;
  FIELDS(Texture, Label_Name)

  void On(const Str& name) override { LoadVideo(name); }
  void OnClick_Skip() { Close(); }
  ACTIONS(OnClick_Skip)

 private:
  void LoadVideo(const Str& name) {
    StopVideo();
    SetLabelText(Label_Name, "");
    load_ = AssetBundleManager::LoadAssetAsync("video", name, AssetKind::Film);
    if (!load_) return ShowName(name);
    load_->Done.Then(IfAlive([this, name, load = load_] {
      if (load != load_) return;  // another one was asked for, or it was skipped
      const auto asset = load->GetAsset();
      const Ref<engine::Film> film = asset && !asset->IsStandIn ? engine::Film::Read(asset->Bytes) : nullptr;
      if (!film) return ShowName(name);
      auto& video = Player();
      video.Shown = film;
      video.Play();
      left_ = film->Seconds() + kRest;
    }));
  }
  // The table "Dictionary" may have words in place of the film.
  void ShowName(const Str& name) {
    const Str words = GetDictionaryName(name);
    if (words == name) engine::Log::Message(Format("Not found video assetBundle video / {0}", name));
    SetLabelText(Label_Name, words);
    left_ = kNameSeconds;
  }
  void StopVideo() {
    left_ = 0;
    if (Texture) Player().Stop();
    if (std::exchange(load_, nullptr)) AssetBundleManager::UnloadAssetBundle("video");
  }
  engine::Video& Player() {
    const auto player = Texture->Object().GetComponent<engine::Video>();
    return player ? *player : Texture->Object().AddComponent<engine::Video>();
  }
  void OnHidden() override { StopVideo(); }
  void Update() override {
    if (left_ <= 0) return;
    left_ -= engine::Time::unscaledDeltaTime();
    if (left_ <= 0) Close();
  }

  Ref<AssetBundles::Load> load_;
  float left_ = 0;
};
SCREEN(UIElement_VideoPlayer, "VideoPlayer", "UIWindow_Video");

}  // namespace
