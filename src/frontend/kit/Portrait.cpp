#include "frontend/kit/Portrait.h"

#include "base/Format.h"
#include "frontend/assets/Icons.h"
#include "frontend/assets/QuorraResourceManager.h"

using engine::GameObject, engine::Texture, engine::Vector2, engine::Widget;

namespace kit {

namespace {
Str KeyOf(const Str& figure, const Str& emotion) { return figure.empty() || emotion.empty() ? figure : Format("{0}@{1}", figure, emotion); }
}  // namespace

Portrait& Portrait::Of(GameObject& place) {
  const Str name = Format("{0}_Figure", place.Name);
  if (const auto found = place.Parent()->At(name)) return *found->GetComponent<Portrait>();
  GameObject& object = GameObject::Create(name, place.Parent());
  object.Layer = place.Layer;
  object.LocalPosition = place.LocalPosition;
  Portrait& portrait = object.AddComponent<Portrait>();
  portrait.place_ = &place;
  return portrait;
}

void Portrait::Show(const Str& figure, const Str& emotion) {
  const Str key = KeyOf(figure, emotion);
  if (key_ == key && !key.empty()) return;
  GiveBack();
  key_ = key;
  ShowFlat(key.empty());
  Take();
}
void Portrait::Prepare(const Str& figure, const Str& emotion) {
  QuorraResourceManager::instance().ReserveQuorraFromAssetBundle(KeyOf(figure, emotion));
}

void Portrait::Update() {
  if (figure_) return;
  Take();
  if (figure_) figure_->GetComponent<Texture>()->Fade(0.1f, 0);  // what had to load
}

void Portrait::Take() {
  if (key_.empty() || !place_) return;
  using State = QuorraResourceManager::State;
  if (QuorraResourceManager::instance().GetQuorraFromAssetBundle(key_, Object(), figure_) == State::NotFound) return Show("");
  if (!figure_) return;
  const auto texture = figure_->GetComponent<Texture>();
  if (const auto flat = place_->GetComponent<Widget>()) {
    // As high as the place. Wings and weapons may reach out of it.
    const Vector2 own = texture->Size();
    texture->Size(own * (flat->Size().y / own.y));
    texture->Depth = flat->Depth;
  }
}

void Portrait::GiveBack() {
  if (figure_) QuorraResourceManager::instance().ReturnQuorraFromAssetBundle(key_, figure_);
  figure_ = nullptr;
}

void Portrait::ShowFlat(bool isShown) {
  if (const auto flat = place_ ? place_->GetComponent<Widget>() : nullptr) flat->Enabled(isShown);
}

void ShowSpeaker(const engine::Use<Texture>& place, const Str& figure, const Str& picture, float height, const Str& emotion) {
  if (!place) return;
  if (picture.empty()) {
    place->Load({}, {});
  } else {
    UI::RequestTexture("ui/illust/", picture, place, {}, height);
  }
  Portrait::Of(place).Show(figure, emotion);
}

}  // namespace kit
