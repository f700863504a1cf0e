#include "frontend/kit/Portrait.h"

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
  if (name_ == figure && !figure.empty()) return;
  GiveBack();
  name_ = figure;
  ShowFlat(figure.empty());
  Take();
}

void Portrait::Update() {
  const bool wasThere = !!figure_;
  Take();
  if (!figure_) return;
  const auto picture = figure_->GetComponent<Texture>(), flat = place_ ? place_->GetComponent<Texture>() : nullptr;
  if (!wasThere) picture->Fade(0.1f, 0);  // what had to load
  if (flat) picture->FlipX = flat->FlipX;
}

void Portrait::Take() {
  if (name_.empty() || !place_ || figure_) return;
  using enum QuorraResourceManager::State;
  if (QuorraResourceManager::instance().GetQuorraFromAssetBundle(name_, Object(), figure_) == NotFound) return Show("");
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
  if (figure_) {
    figure_->GetComponent<Texture>()->FlipX = false;
    QuorraResourceManager::instance().ReturnQuorraFromAssetBundle(name_, figure_);
  }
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
