// How an actor looks beyond what it wears: colours that come and go, outlines, weapons that shine, its shadow.
#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Figures/Shadows.h"
#include "engine/Layers.h"
#include "frontend/actors/Wears.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/shell/ZelkorUtil.h"

using namespace engine;
using enum Colorize::Type;

namespace {

constexpr int32_t kTranslucence = 1000000;  // the handle of its layers
constexpr float kSeenThrough = 5, kLies = 3, kHidden = 1;
constexpr Color kFullLight{1, 1, 1, 1}, kTargetOutline{.75f, 0, 0, 1};
constexpr float kTargetOutlineScale = 2.5f;
const Sym kGlowOffset{"_GlowOffset"};

// The column's colour, or the given one where the row has none.
Color ColorIn(const IES::IESClass& row, const char* column, Util::Vec3 otherwise) {
  return ZelkorUtil::ToColor(IES::GetVec3(row, column, otherwise));
}

}  // namespace

// Of what has just been put on, and of all of it after a change.
void Actor::ApplyLooks(const std::vector<Renderer*>& renderers) const {
  // Also called by PutOn for a single new thing, since UpdateLooks does nothing until something
  // changes and would leave that thing without its looks.
  ApplyShaderKeyword(renderers);
  ApplyShaderProperties(renderers);
  const bool isThing = wears_->Root.Wish.IsEmpty();  // it has no bones
  for (Renderer* renderer : renderers) {
    // The order counts: a missing silhouette beats lying, and lying beats being a thing, so a
    // thing that lies gets kLies and not kHidden.
    renderer->Own.Set(Looks::Silhouette, !hasSilhouette_ ? kHidden : look_.Lies ? kLies : isThing ? kHidden : kSeenThrough);
    renderer->CastsShadow = look_.CastsShadow;
  }
}
void Actor::ApplyShaderKeyword(const std::vector<Renderer*>& renderers) const {
  for (Renderer* renderer : renderers)
    for (const auto& material : renderer->Materials) material->Keyword(Looks::IsFlat, is2D_);
}
void Actor::ApplyShaderProperties(const std::vector<Renderer*>& renderers) const {
  // Divided by the actor's scale, so that a big actor gets no thicker outline: at scale 2 it is
  // .5, and 1.25 as a target. A scale of 0 or less counts as 1, which avoids a division by zero.
  const float scale = (DefaultScale > 0 ? 1 / DefaultScale : 1) * (look_.IsTarget ? kTargetOutlineScale : 1);
  for (Renderer* renderer : renderers) {
    if (is2D_) renderer->Own.Set(Looks::Flat, flat_);
    // Full light needs no value of its own, so an earlier one is taken away.
    light_ == kFullLight ? renderer->Own.Remove(Looks::Light) : renderer->Own.Set(Looks::Light, light_);
    renderer->Own.Set(Looks::OutlineScale, scale);
    renderer->Own.Set(Looks::OutlineColor, look_.IsTarget ? kTargetOutline : Color{0, 0, 0, 0});
  }
}
// Renderers keep their properties until something changes.
void Actor::UpdateLooks() {
  // Both are called before the test below, because they also store the new matrix and light;
  // inside the condition, one could be skipped.
  const bool hasMoved = Update2DMatrix(), isLit = UpdateLight();
  // The exchange stands first so that the flag is cleared whatever the other two say.
  if (!std::exchange(look_.UpdatesLooks, false) && !hasMoved && !isLit) return;
  // From the parts to the end of All; what stands before the parts is left out.
  ApplyLooks(wears_->Renderers({wears_->Parts.data(), std::end(wears_->All)}));
}

// That of the place where it stands, by the zone's map of it. Whether that has changed.
bool Actor::UpdateLight() {
  // Without a light map it is full light, which makes ApplyShaderProperties drop the value set
  // before.
  const Color light = applyLightMap ? ZoneBuilder::GetLightMapColor(Object().Position()) : kFullLight;
  // The exchange stores the new light and gives back the old one for the comparison.
  return !(std::exchange(light_, light) == light);
}

void Actor::EnableSilhouette(bool value) {
  // Or-ed in, so that setting the same value again doesn't lose a change that still waits for
  // UpdateLooks.
  look_.UpdatesLooks |= hasSilhouette_ != value;
  hasSilhouette_ = value;
}
void Actor::Lies(bool value) {
  look_.UpdatesLooks |= look_.Lies != value;
  look_.Lies = value;
}
void Actor::ColorizeTargetIndicator() { look_.IsTarget = look_.UpdatesLooks = true; }
void Actor::DecolorizeTargetIndicator() {
  look_.IsTarget = false;
  look_.UpdatesLooks = true;
}

// Without a colorizeBody_ the request is dropped, not kept for later.
void Actor::ColorizeBody(Colorize::Type type, int32_t handle, const Color& color, float duration, float fadeTime, bool overwrite) {
  if (colorizeBody_) colorizeBody_->Add(type, {.handle = handle, .color = color, .duration = duration, .fadeTime = fadeTime}, overwrite);
}
void Actor::DecolorizeBody(Colorize::Type type, int32_t handle) {
  if (colorizeBody_) colorizeBody_->Remove(handle, type);
}
// The four layers share one handle and differ by type, so taking them away by type and handle
// leaves the layers of others alone.
void Actor::MakeTranslucent(bool enable) {
  constexpr std::pair<Colorize::Type, Color> layers[] = {
      {Grayscale, {1, 1, 1, 1}}, {Multiply, {.392f, .588f, .784f, 1}}, {Additive, {0, .059f, .157f, 1}}, {Fresnel, {0, .196f, .392f, 1}}};
  for (const auto& [type, color] : layers)
    enable ? ColorizeBody(type, kTranslucence, color, 0, .2f, false) : DecolorizeBody(type, kTranslucence);
}
// For a weapon this also takes off its effect, even where the weapon has no Colorize.
void Actor::ClearColoring(bool body, bool mainWeapon, bool subWeapon, bool immediate) {
  if (body && colorizeBody_) colorizeBody_->Clear(immediate);
  for (const int32_t slot : {0, 1}) {
    if (slot == 0 ? !mainWeapon : !subWeapon) continue;
    ChangeWeaponEffect(slot, "");
    const auto weapon = WeaponObject(slot);
    if (const auto colors = weapon ? weapon->GetComponent<Colorize>() : nullptr) colors->Clear(immediate);
  }
}

void Actor::ColorizeIfWeapon(const Worn& worn) {
  // A part and an attachment can have the same slot number; the weapon is the one that
  // WeaponObject finds by the weapon's type.
  if (worn.Slot < 2 && worn.Object() && WeaponObject(worn.Slot) == worn.Object()) ColorizeWeapon(worn.Slot);
}
// By what it is made of and how far it is reinforced.
void Actor::ColorizeWeapon(int32_t slot) {
  // Clears first, so a weapon without a row in the table ends up plain instead of keeping its
  // former colours. For slots other than 0 and 1 nothing is cleared, and the return below follows.
  ClearColoring(false, slot == 0, slot == 1, true);
  const auto weapon = slot == 0 || slot == 1 ? WeaponObject(slot) : nullptr;
  if (!weapon) return;
  const auto setLayer = [&weapon](int32_t layer) {
    for (Renderer* renderer : weapon->GetComponentsBelow<Renderer>()) renderer->Object().Layer = layer;
  };
  // Back to the actor's layer, as an earlier call may have left the weapon on the glowing one.
  setLayer(Object().Layer);
  const Weapon& about = look_.Weapons[slot];
  // The row's name is the attribute, an underscore and the degree of reinforcement.
  const auto row = IES::IESTableManager::TryGetClass("WeaponReinforceEffect", Format("{0}_{1}", about.Attribute, about.Reinforce));
  if (!row) return;

  const auto number = [&row](const char* column, double otherwise = 0) { return static_cast<float>(row->GetOrDefault(column, otherwise)); };
  auto colors = weapon->GetComponent<Colorize>();
  const auto add = [&](Colorize::Type type, const char* column, Util::Vec3 otherwise, const char* fades) {
    if (!row->ContainsKey(column)) return;
    // The component is made at the first colour that the row really has.
    if (!colors) colors = &weapon->AddComponent<Colorize>();
    Colorize::ColorInfo info{.handle = 0, .color = ColorIn(*row, column, otherwise)};
    // The alpha of this layer carries the power, 2 if the row names none.
    if (type == Fresnel) info.color.a = number("FresnelPower", 2);
    // A missing column counts as true. With all three times at 0 the layer doesn't loop but stays
    // as it is.
    if (row->GetBoolOrDefault(fades, true)) {
      info.duration = number("Duration"), info.fadeTime = number("FadeTime"), info.interval = number("Interval");
      info.loop = info.duration > 0 || info.fadeTime > 0 || info.interval > 0;
    }
    colors->Add(type, info, true);
  };
  add(Multiply, "MultiplyColor", {1, 1, 1}, "FadeMultiply");
  add(Additive, "AdditiveColor", {0, 0, 0}, "FadeAdditive");
  add(Fresnel, "FresnelColor", {0, 0, 0}, "FadeFresnel");
  ChangeWeaponEffect(slot, row->GetStringOrDefault("Effect"));

  const Color glow = ColorIn(*row, "GlowColor", {0, 0, 0});
  // Power, offset and at least one colour channel must be above 0.
  const bool glows = number("GlowPower") > 0 && number("GlowOffset") > 0 && (glow.r > 0 || glow.g > 0 || glow.b > 0);
  // The colours and the effect above still count for these actors; just the glow is left out.
  if (!glows || IsUI || IsPopupUI || isInBarrack || isMovieActor) return;
  for (Renderer* renderer : weapon->GetComponentsBelow<Renderer>()) {
    renderer->Own.Set(Looks::GlowColor, glow);
    renderer->Own.Set(Looks::GlowPower, number("GlowPower"));
    renderer->Own.Set(kGlowOffset, number("GlowOffset"));
  }
  setLayer(LayerOf("Glow"));
}

void Actor::ShowWeapon(bool main, bool sub) {
  // A false leaves that weapon as it is and doesn't hide it. Weapons worn as parts aren't touched,
  // for only attachments are looked at.
  for (const int32_t slot : {0, 1})
    if (const auto weapon = wears_->Attachments[static_cast<size_t>(slot)].Object(); weapon && (slot == 0 ? main : sub))
      weapon->Active(true);
}
void Actor::HideWeapon(bool main, bool sub) {
  for (const int32_t slot : {0, 1})
    if (const auto weapon = wears_->Attachments[static_cast<size_t>(slot)].Object(); weapon && (slot == 0 ? main : sub))
      weapon->Active(false);
}

void Actor::CastShadow(bool enable) {
  // Remembered too, so that ApplyLooks gives it to things put on later.
  look_.CastsShadow = enable;
  // From the parts up to the effects, which are left out.
  for (Renderer* renderer : wears_->Renderers({wears_->Parts.data(), wears_->Effects.data()})) renderer->CastsShadow = enable;
}
void Actor::EnableShadow(bool enable) {
  // Without a shadow object the renderers keep their setting as well.
  if (!shadow) return;
  shadow->Active(enable);
  CastShadow(enable);
}
