#include "frontend/effects/Colorize.h"

#include <algorithm>
#include <cmath>

#include "engine/Curves.h"
#include "engine/Drawing/Meshes.h"

using engine::Color, engine::Renderer;
namespace Looks = engine::Looks;

void Colorize::Layer::UpdateFactor() {
  factor = 1;
  if (fadeTime <= 0) return;
  const float at = loop ? std::fmod(elapsed, 2 * fadeTime + duration + interval) : elapsed, falls = at - fadeTime - duration;
  if (at < fadeTime) {
    factor = at / fadeTime;
  } else if (falls > 0 && (loop || duration > 0 || removing)) {
    factor = std::max(1 - falls / fadeTime, 0.f);
  }
}
// From its present strength on.
void Colorize::Layer::FadeOut() {
  loop = false, removing = true;
  elapsed = duration + fadeTime * (2 - factor);
}
void Colorize::Layer::Blend(Color& under) const { under = Between(under, color, factor); }

void Colorize::Add(Type type, const ColorInfo& info, bool overwrite) {
  const auto index = static_cast<size_t>(type);
  if (index >= kTypes) return;
  auto& layers = layers_[index];
  Layer given;
  static_cast<ColorInfo&>(given) = info;
  given.duration = std::max(info.duration, 0.f), given.fadeTime = std::max(info.fadeTime, 0.f),
  given.interval = std::max(info.interval, 0.f);
  const auto old = std::find_if(layers.begin(), layers.end(), [&](const Layer& layer) { return layer.handle == info.handle; });
  if (old == layers.end()) {
    layers.push_back(given);
  } else if (overwrite || old->removing) {
    given.elapsed = given.fadeTime * old->factor;
    given.UpdateFactor();
    *old = given;
  } else {
    return;
  }
  Enabled(true);
  for (const auto& child : children_)
    if (child) child->Enabled(true);
}

void Colorize::Remove(int32_t handle, Type type, bool immediate) {
  const auto index = static_cast<size_t>(type);
  if (index >= kTypes) return;
  auto& layers = layers_[index];
  const auto layer = std::find_if(layers.begin(), layers.end(), [&](const Layer& each) { return each.handle == handle; });
  if (layer == layers.end()) return;
  if (layer->fadeTime > 0 && !immediate) {
    layer->FadeOut();
  } else {
    layers.erase(layer);
  }
  if (!IsProgressing()) Enabled(false);
}

void Colorize::ClearList(Type type, bool immediate) {
  const auto index = static_cast<size_t>(type);
  if (index >= kTypes) return;
  std::erase_if(layers_[index], [&](Layer& layer) {
    if (immediate || layer.fadeTime <= 0) return true;
    if (!layer.removing) layer.FadeOut();
    return false;
  });
}
void Colorize::Clear(bool immediate) {
  for (const Type type : {Type::Grayscale, Type::Multiply, Type::Additive, Type::Fresnel}) ClearList(type, immediate);
  if (!immediate) return;
  std::copy(default_, default_ + kTypes, now_);
  Write(kNeutral, -1);
}

int32_t Colorize::Count(Type type) const {
  const auto index = static_cast<size_t>(type);
  return index < kTypes ? static_cast<int32_t>(layers_[index].size()) : 0;
}
bool Colorize::IsOwn() const {
  return hasDefault_ || std::any_of(layers_, layers_ + kTypes, [](const auto& layers) { return !layers.empty(); });
}
bool Colorize::IsProgressing() const { return IsOwn() || (root_ && root_->IsOwn()); }

void Colorize::SetDefault(Type type, const Color& color) {
  const auto index = static_cast<size_t>(type);
  if (index >= kTypes) return;
  default_[index] = color;
  hasDefault_ = default_[0].a > 0;
  for (int i = 1; i < kTypes; ++i) hasDefault_ |= !(default_[i] == kNeutral[i]);
  if (hasDefault_) Enabled(true);
}
void Colorize::ClearDefault() {
  hasDefault_ = false;
  std::copy(kNeutral, kNeutral + kTypes, default_);
}
void Colorize::Reset() {
  ClearDefault();
  Clear(false);
}

void Colorize::Update() {
  const float seconds = engine::Time::deltaTime();
  for (int type = 0; type < kTypes; ++type) {
    now_[type] = default_[type];
    std::erase_if(layers_[type], [&](Layer& layer) {
      layer.elapsed += seconds;
      if (layer.IsFinished()) return true;
      layer.UpdateFactor();
      layer.Blend(now_[type]);
      return false;
    });
  }
  IsProgressing() ? Apply() : Enabled(false);
}
// Nothing is left of it on what it has coloured. With its object it only rests.
void Colorize::OnDisable() {
  if (Object().IsActiveInTree()) Clear(true);
}
void Colorize::OnDestroy() {
  isRemoving_ = true;
  CheckRoot();
}

void Colorize::Apply() {
  if (!Object().IsActiveInTree()) return;
  Color colors[kTypes];
  for (int type = 0; type < kTypes; ++type) {
    colors[type] = now_[type];
    if (root_)
      for (const Layer& layer : root_->layers_[type]) layer.Blend(colors[type]);
  }
  if (!std::equal(colors, colors + kTypes, written_)) Write(colors, LayerMask);
}
void Colorize::Write(const Color (&colors)[kTypes], int32_t layers) {
  std::copy(colors, colors + kTypes, written_);
  for (const auto& renderer : renderers_) {
    if (!renderer || !(layers & 1 << renderer->Object().Layer)) continue;
    renderer->Own.Set(Looks::Grey, colors[0].a);
    renderer->Own.Set(Looks::Multiply, colors[1]);
    renderer->Own.Set(Looks::Add, colors[2]);
    renderer->Own.Set(Looks::Fresnel, colors[3]);
  }
}

void Colorize::Collect() {
  renderers_.clear(), children_.clear();
  for (Renderer* renderer : Object().GetComponentsBelow<Renderer>()) {
    if (!renderer->IsMesh) continue;
    Ptr<Colorize> nearest = renderer->Object().GetComponentAbove<Colorize>();
    while (nearest && nearest != this && nearest->isRemoving_) {
      const auto above = nearest->Object().Parent();
      nearest = above ? above->GetComponentAbove<Colorize>() : nullptr;
    }
    if (nearest == this) {
      renderers_.push_back(renderer);
    } else if (nearest && std::none_of(children_.begin(), children_.end(), [&](const auto& each) { return each.get() == nearest.get(); })) {
      children_.push_back(nearest);
    }
  }
  Write(written_, LayerMask);
}
void Colorize::CheckMaterials() {
  Collect();
  IsRoot ? Apply() : CheckRoot();
}
void Colorize::CheckRoot() {
  if (IsRoot) return;
  root_ = {};
  for (auto above = Object().Parent(); above; above = above->Parent())
    if (const auto colors = above->GetComponent<Colorize>(); colors && colors->IsRoot) {
      if (!isRemoving_) root_ = colors;
      colors->Collect();
    }
  if (!isRemoving_) Apply();
}
