#include "frontend/kit/Portrait.h"

#include "base/Format.h"
#include "frontend/assets/Icons.h"
#include "frontend/assets/QuorraResourceManager.h"

using engine::GameObject, engine::Texture, engine::Vector2, engine::Widget;

namespace kit {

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

void Portrait::Show(const Str& figure) {
  if (key_ == figure && !figure.empty()) return;
  GiveBack();
  key_ = figure;
  ShowFlat(figure.empty());
  Update();
}

void Portrait::Update() {
  if (figure_ || key_.empty() || !place_) return;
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
  texture->Fade(0.1f, 0);
}

void Portrait::GiveBack() {
  if (figure_) QuorraResourceManager::instance().ReturnQuorraFromAssetBundle(key_, figure_);
  figure_ = nullptr;
}

void Portrait::ShowFlat(bool isShown) {
  if (const auto flat = place_ ? place_->GetComponent<Widget>() : nullptr) flat->Enabled(isShown);
}

void ShowSpeaker(const engine::Use<Texture>& place, const Str& figure, const Str& picture, float height) {
  if (!place) return;
  if (picture.empty()) {
    place->Load({}, {});
  } else {
    UI::RequestTexture("ui/illust/", picture, place, {}, height);
  }
  Portrait::Of(place).Show(figure);
}

}  // namespace kit
