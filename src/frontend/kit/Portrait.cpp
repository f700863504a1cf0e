#include "frontend/kit/Portrait.h"

#include "base/Format.h"
#include "frontend/assets/Icons.h"
#include "frontend/assets/PictureArrival.h"
#include "frontend/assets/QuorraResourceManager.h"

using engine::GameObject, engine::Texture, engine::Vector2, engine::Widget;

namespace kit {

namespace {
Str KeyOf(const Str& figure, const Str& emotion) { return figure.empty() || emotion.empty() ? figure : Format("{0}@{1}", figure, emotion); }
std::string_view FigureOf(const Str& key) { return key.view().substr(0, key.view().find('@')); }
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
  if (FigureOf(key) != FigureOf(key_)) GiveBack();
  key_ = key;
  ShowFlat(key.empty());
  Take();
}
void Portrait::Prepare(const Str& figure, const Str& emotion) {
  QuorraResourceManager::instance().ReserveQuorraFromAssetBundle(KeyOf(figure, emotion));
}
bool Portrait::IsComing() const { return !key_.empty() && !(figure_ && HasPicture(*figure_->GetComponent<Texture>())); }

void Portrait::Update() {
  const bool wasThere = !!figure_;
  Take();
  if (!figure_) return;
  const auto picture = figure_->GetComponent<Texture>(), flat = place_ ? place_->GetComponent<Texture>() : nullptr;
  if (!wasThere) picture->Fade(0.1f, 0);  // what had to load
  if (flat) picture->FlipX = flat->FlipX;
}

void Portrait::Take() {
  if (key_.empty() || !place_ || (figure_ && shown_ == key_)) return;
  auto& figures = QuorraResourceManager::instance();
  engine::Live<GameObject> next;
  Str key = key_;
  if (figures.GetQuorraFromAssetBundle(key, Object(), next) == QuorraResourceManager::State::NotFound) return Show("");
  // Until this face is there, the last one stays or comes again.
  if (!next && !figure_ && FigureOf(shown_) == FigureOf(key_)) figures.GetQuorraFromAssetBundle(key = shown_, Object(), next);
  if (!next) return;
  GiveBack();
  figure_ = next;
  shown_ = key;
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
    QuorraResourceManager::instance().ReturnQuorraFromAssetBundle(shown_, figure_);
  }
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
