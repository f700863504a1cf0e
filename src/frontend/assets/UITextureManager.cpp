#include "frontend/assets/UITextureManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Drawing/Picture.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "frontend/assets/AssetBundleManager.h"

using namespace engine;

LAYOUT_CLASS(UITextureManager);

namespace {

constexpr float kSecondsKept = 60, kFade = 0.1f, kFadeFrom = 0.0015f;

Live<UITextureManager> instance;

// Pictures that are never let go.
constexpr struct {
  const char *Bundle, *Name;
} kImmortal[]{{"ui/inprefab/characterequipinfo", "bg_inventory_1280x720"},
              {"ui/inprefab/characterequipinfo", "img_equipment_slot"},
              {"ui/inprefab/window_worldmap", "worldmap_bg"}};

}  // namespace

Ptr<UITextureManager> UITextureManager::Ins() { return instance.get(); }

void UITextureManager::Awake() {
  instance = this;
  Texture::Request = [](Texture& widget, const Str& bundle, const Str& name) { Ins()->ReqTexture3(bundle, name, &widget); };
  Texture::Release = [](Texture& widget) { Ins()->UnLoad(widget); };
  for (const auto& each : kImmortal) ReqTexture4(each.Bundle, each.Name);
}
void UITextureManager::OnDestroy() {
  if (instance.get() != this) return;
  Texture::Request = nullptr;
  Texture::Release = nullptr;
}

void UITextureManager::ReqTexture(const Str& folder, const Str& name, Widget widget, const OnComplete& onComplete, float size) {
  if (folder.empty() || name.empty()) return Log::Warning(Format("No picture is named by \"{0}\" and \"{1}\".", folder, name));
  Ask(ToLower(Format(folder.view().ends_with('/') ? "{0}{1}" : "{0}/{1}", folder, name)), {name, widget.get(), true, size, onComplete},
      true);
}
void UITextureManager::ReqTexture2(const Str& bundle, const Str& name, Widget widget, float size) {
  Ask(ToLower(bundle), {name, widget.get(), true, size, {}});
}
void UITextureManager::ReqTexture3(const Str& bundle, const Str& name, Widget widget, const OnComplete& onComplete, float size) {
  Ask(bundle, {name, widget.get(), true, size, onComplete});
}
void UITextureManager::ReqTexture4(const Str& bundle, const Str& name, const OnComplete& onComplete) {
  Ask(ToLower(bundle), {name, nullptr, false, -1, onComplete});
}

void UITextureManager::Ask(const Str& bundle, const Request& request, bool isOptional) {
  if (request.HasWidget) {
    if (!request.Widget || !request.Widget->TextureReqValidation(bundle, request.AssetName)) return;
    // Notes what it waits for: what was asked for before comes in vain.
    request.Widget->SetAssetBundleKey(bundle, request.AssetName);
  }
  const bool isNew = !presets_.Find(bundle);
  const Ref<Preset> preset = isNew ? presets_[bundle] = Ref<Preset>::New() : presets_[bundle];
  if (preset->Is == State::NotFound) {
    const std::string text = Format("Not found AssetBundle AssetBundleName : {0} _ assetName : {1}", bundle, request.AssetName);
    return isOptional ? Log::Warning(text) : Log::Error(text);
  }
  preset->Idle = -1;
  if (preset->Is == State::Completed) {
    Deliver(bundle, *preset, request);
    return LetGo(*preset);
  }
  const bool isKnown = request.HasWidget && std::any_of(preset->Requests.begin(), preset->Requests.end(), [&](const Request& each) {
                         return each.Widget.get() == request.Widget.get() && each.AssetName == request.AssetName;
                       });
  if (!isKnown) preset->Requests.push_back(request);
  if (isNew) Begin(bundle, preset);
}

void UITextureManager::Begin(const Str& bundle, const Ref<Preset>& preset) {
  if (!AssetBundleManager::IsReady()) {
    areWaiting_ = true;
    return;
  }
  preset->Is = State::Loading;
  const auto load = AssetBundleManager::LoadAssetAsync(bundle, preset->Requests.empty() ? bundle : preset->Requests.front().AssetName,
                                                       AssetKind::Picture);
  load->Done.Then([bundle, preset] { Complete(bundle, *preset); });
}
void UITextureManager::Complete(const Str& bundle, Preset& preset) {
  Str error;
  if (const auto loaded = AssetBundleManager::GetLoadedAssetBundle(bundle, error)) preset.Bundle = loaded->m_AssetBundle;
  preset.Is = preset.Bundle ? State::Completed : State::NotFound;
  if (preset.Bundle)
    for (const Request& request : std::exchange(preset.Requests, {})) Deliver(bundle, preset, request);
  LetGo(preset);
}

void UITextureManager::Deliver(const Str& bundle, Preset& preset, const Request& request) {
  const bool isStillWanted = request.Widget && request.Widget->AssetBundleName == bundle && request.Widget->AssetName == request.AssetName;
  if (request.HasWidget && !isStillWanted) return;
  Ref<Picture>& known = preset.Textures[request.AssetName];
  if (!known)
    if (const auto asset = preset.Bundle->Get(request.AssetName, AssetKind::Picture)) known = asset->ToPicture();
  const Ref<Picture> image = known;
  if (!image) return Log::Warning(Format("Not found error {0} : {1}", bundle, request.AssetName));
  if (!request.HasWidget) {
    preset.Names.push_back(request.AssetName);
  } else {
    Texture& widget = *request.Widget;
    if (std::none_of(preset.Widgets.begin(), preset.Widgets.end(), [&](const auto& each) { return each.get() == &widget; }))
      preset.Widgets.push_back(&widget);
    widget.Picture(image);
    if (request.Size > 0) {
      const float share = static_cast<float>(std::max(image->Width(), image->Height())) / request.Size;
      const Vector2 size = widget.Size();
      widget.Size({std::ceil(size.x / share), std::ceil(size.y / share)});
    }
    widget.Fade(kFade, kFadeFrom);
  }
  if (request.OnCompleteAction) request.OnCompleteAction(image);
}

// Begins to wait for its end, if nobody uses it.
void UITextureManager::LetGo(Preset& preset) {
  std::erase_if(preset.Widgets, [](const auto& widget) { return !widget; });
  if (preset.Requests.empty() && preset.Widgets.empty() && preset.Names.empty() && preset.Idle < 0) preset.Idle = 0;
}
void UITextureManager::UnLoad(const Texture& widget) {
  const auto* found = presets_.Find(widget.AssetBundleName);
  if (!found) return;
  Preset& preset = **found;
  std::erase_if(preset.Requests, [&](const Request& each) { return each.Widget.get() == &widget; });
  std::erase_if(preset.Widgets, [&](const auto& each) { return each.get() == &widget; });
  LetGo(preset);
}
void UITextureManager::UnLoad(const Str& bundle, const Str& name) {
  if (std::any_of(std::begin(kImmortal), std::end(kImmortal), [&](const auto& each) { return bundle == each.Bundle && name == each.Name; }))
    return;
  const auto* found = presets_.Find(bundle);
  if (!found) return;
  Preset& preset = **found;
  const auto waiting = std::find_if(preset.Requests.begin(), preset.Requests.end(),
                                    [&](const Request& each) { return !each.HasWidget && each.AssetName == name; });
  const auto used = std::find(preset.Names.begin(), preset.Names.end(), name);
  if (waiting != preset.Requests.end())
    preset.Requests.erase(waiting);
  else if (used != preset.Names.end())
    preset.Names.erase(used);
  LetGo(preset);
}

void UITextureManager::Update() {
  if (!areWaiting_ || !AssetBundleManager::IsReady()) return;
  areWaiting_ = false;
  for (const auto& [bundle, preset] : presets_)
    if (preset->Is == State::Nothing) Begin(bundle, preset);
}
// Lets go of one bundle a frame at most.
void UITextureManager::LateUpdate() {
  const Str* gone = nullptr;
  for (auto& [bundle, preset] : presets_) {
    if (preset->Idle < 0 || preset->Is == State::Loading) continue;
    if (preset->Idle > kSecondsKept)
      gone = &bundle;
    else
      preset->Idle += Time::deltaTime();
  }
  if (!gone) return;
  const Str bundle = *gone;
  AssetBundleManager::UnloadAssetBundle(bundle, true);
  presets_.Remove(bundle);
}
void UITextureManager::CleanUp() { presets_.clear(); }
bool UITextureManager::IsLoaded(const Str& bundle) const {
  const auto* preset = presets_.Find(bundle);
  return preset && (*preset)->Is == State::Completed;
}
bool UITextureManager::IsAwaited(const Texture& widget) const {
  const auto* found = presets_.Find(widget.AssetBundleName);
  return found && (*found)->Is != State::NotFound &&
         std::ranges::any_of((*found)->Requests, [&](const Request& each) { return each.Widget.get() == &widget; });
}
