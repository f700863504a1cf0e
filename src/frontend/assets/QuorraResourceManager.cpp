#include "frontend/assets/QuorraResourceManager.h"

#include "base/Format.h"
#include "engine/Application.h"
#include "engine/Ui/Pictures.h"
#include "frontend/assets/AssetBundleManager.h"

using namespace engine;

namespace {

constexpr float kSecondsKept = 10;
constexpr Vector2 kSize{420, 640};  // of one whose picture is drawn by its name

std::string_view LastPart(const Str& path) { return path.view().substr(path.view().rfind('/') + 1); }
Str Folder(const Str& path) { return path.view().substr(0, path.view().size() - LastPart(path).size()); }

}  // namespace

Promise<Ref<Asset>> QuorraResourceManager::LoadFromAssetBundle(const Str& key) {
  const Promise<Ref<Asset>> figure;
  const auto load = [key, figure] {
    const Str bundle = Format("quorra/{0}", key);
    const auto load = AssetBundleManager::LoadAssetAsync(bundle, LastPart(key), AssetKind::Picture);
    if (!load) return figure.Reject(Error(Format("\"{0}\" names no figure.", key)));
    load->Done.Then([load, bundle, figure] {
      AssetBundleManager::UnloadAssetBundle(bundle);  // what was taken stays
      if (const auto asset = load->GetAsset())
        figure.Resolve(asset);
      else
        figure.Reject(Error(Format("There is no {0}.", bundle)));
    });
  };
  if (AssetBundleManager::IsReady())
    load();
  else
    CoroutineManager::instance().YieldThenCallback([] { return !AssetBundleManager::IsReady(); }, load);
  return figure;
}
Promise<Ref<Asset>> QuorraResourceManager::LoadFromResource(const Str& path) {
  const auto bundle = Bundle::Open(Format("{0}/resources/{1}", Application::DataPath, Folder(path)), Folder(path));
  const auto asset = (bundle ? bundle : Bundle::OfStandIns(Folder(path)))->Get(LastPart(path), AssetKind::Picture);
  return asset ? Promise<Ref<Asset>>::Resolved(asset) : Promise<Ref<Asset>>::Rejected(Error(Format("There is no {0}.", path)));
}

QuorraResourceManager::State QuorraResourceManager::Get(Cache& cache, const Str& key, GameObject& parent, Instance& instance) {
  instance = nullptr;
  if (key.empty()) return State::NotFound;
  const Promise<Ref<Asset>> figure = cache.Get(key);
  if (figure.IsPending()) return State::Loading;
  State state = State::NotFound;
  figure
      .Then([&](const Ref<Asset>& asset) {
        GameObject& object = GameObject::Create(key, &parent);
        object.Layer = parent.Layer;
        const Building building(object);
        auto& texture = object.AddComponent<Texture>();
        const Ref<Picture> picture = asset->ToPicture();
        texture.Size(picture->IsByName ? kSize : Vector2{static_cast<float>(picture->Width()), static_cast<float>(picture->Height())});
        texture.Picture(picture);
        cache.Use(key);
        instance = &object;
        state = State::Completed;
      })
      .Catch([] {});
  return state;
}
void QuorraResourceManager::Return(Cache& cache, const Str& key, const Instance& instance) {
  if (key.empty()) return;
  if (instance) instance->Destroy();
  cache.Return(key);
}
void QuorraResourceManager::Update() {
  for (Cache* cache : {&fromAssetBundle_, &fromResource_}) cache->Step(Time::deltaTime(), kSecondsKept);
}
void QuorraResourceManager::Clear() {
  fromAssetBundle_.Clear();
  fromResource_.Clear();
}
