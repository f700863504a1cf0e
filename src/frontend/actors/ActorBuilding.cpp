// Actors by the rows of "ActorPresetList": monsters, villagers, partners and things.
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Log.h"
#include "frontend/actors/Wears.h"
#include "frontend/effects/AnimationEvents.h"
#include "frontend/shell/ZelkorUtil.h"

using namespace engine;
using ActorResourceManager::Kind;
namespace IESTableManager = IES::IESTableManager;

namespace {

// The value that changes nothing, both as the scale of a thing and as the colour to multiply by.
constexpr Util::Vec3 kOnes{1, 1, 1};

// What stands in the columns of a thing or an effect: "Attach0", "Attach0Parent", "Attach0Pos", "Attach0Rot", "Attach0Scl", "Effect0Fix".
AttachmentInfo InfoIn(const IES::IESClass& row, const char* kind, int32_t slot, Util::Vec3 scale) {
  const Str name = Format("{0}{1}", kind, slot);
  const Str model = row.GetStringOrDefault(name);
  // An empty result tells the caller that the row does not name this slot. For the others, a scale
  // left out of the row is the caller's: ones for things, zeros for effects.
  if (model.empty()) return {};
  const auto vector = [&](const char* what, Util::Vec3 otherwise) {
    return ZelkorUtil::ToVector3(IES::GetVec3(row, Format("{0}{1}", name, what), otherwise));
  };
  return {.modelName = model,
          .parentName = row.GetStringOrDefault(Format("{0}Parent", name)),
          .pos = vector("Pos", {}),
          .rot = vector("Rot", {}),
          .scl = vector("Scl", scale),
          .fixRotation = row.GetBoolOrDefault(Format("{0}Fix", name))};
}

Str PartIn(const IES::IESClass& row, int32_t slot) {
  const Str part = row.GetStringOrDefault(Format("Part{0}", slot));
  // "None" and an empty cell mean the same: no part in this slot.
  return part == "None" ? Str("") : part;
}

}  // namespace

void Actor::BuildActorViaPresetName(const Str& preset, bool isItem, bool reset) {
  DefaultScale = 1;
  look_.Weapons[0] = look_.Weapons[1] = {};
  buildCallbacks.onDisposableBuildFinish.clear();  // what an earlier build would have taken off may be wanted by now
  // An unknown or empty preset leaves what the actor wears, though its scale and weapon data have
  // been set back by then.
  if (preset.empty()) return Log::Error("[ActorPreset] presetName is empty");
  const auto row = IESTableManager::TryGetClass("ActorPresetList", preset);
  if (!row && !isItem) return Log::Error(Format("[ActorPreset][NotFound] {0}", preset));
  // An item needs no row: its name is then taken as the model itself and hung in slot 0.
  if (row)
    WearPreset(*row, reset);
  else
    ChangeAttachment(0, {.modelName = preset});
  // With reset the old parts stay on until the new ones are there, so the actor can remain in
  // view. Without it, it is hidden while it loads.
  if (IsInLoadingOperation() && !reset) HideActor();
}

void Actor::WearPreset(const IES::IESClass& row, bool reset) {
  const auto text = [&row](const char* column) { return row.GetStringOrDefault(column); };
  const auto number = [&row](const char* column, double otherwise) { return static_cast<float>(row.GetOrDefault(column, otherwise)); };

  // Emptied first, so that a row without JobGender does not keep the names of the preset before.
  frameListName = emotionEventName = emotionPrefix = "";
  Is2D(row.GetIntOrDefault("Is2D") == 1);
  // "Scout_M" gives "pc_scout_m", "pc;emotion;scout;m" and the prefix "warrior_m_", since scouts
  // share the warriors' emotion clips.
  if (const Str who = ToLower(text("JobGender")); !who.empty()) {
    frameListName = Format("pc_{0}", who);
    emotionEventName = Format("pc;emotion;{0}", Replace(who, "_", ";"));
    emotionPrefix = Replace(Format("{0}_", who), "scout", "warrior");
  }
  ChangeVoice(text("Voice"));
  look_.Stance = "";  // things are where the row hangs them
  look_.DeadParts = text("DeadParts");
  look_.DeadPartsScale = number("DeadPartsScale", 1);
  EffectSystem::Reserve(look_.DeadParts);
  ColorizeByRow(row);

  const Str hair = text("Hair"), face = text("Face");
  look_.HasOwnHair = !hair.empty();
  // Has to come before ChangeRoot, which is handed the DefaultScale set here.
  ApplyScaleOf(row);
  ChangeRoot(text("Root"), DefaultScale, text("HitDummy"), text("SoundDummy"));
  ChangeController(text("Animator"));

  std::vector<int32_t> noParts, noThings, noEffects;  // which go once all else is there
  // Passes on whether the slot is named, so that the caller fills it. An unnamed slot is noted for
  // removal if reset is set; otherwise it keeps what it holds.
  const auto unless = [reset](bool isNamed, std::vector<int32_t>& others, int32_t slot) {
    if (!isNamed && reset) others.push_back(slot);
    return isNamed;
  };
  for (int32_t slot = 0; slot < 10; ++slot) {
    const Str part = PartIn(row, slot);
    if (unless(!part.empty(), noParts, slot)) ChangePart(slot, part);
    const AttachmentInfo thing = InfoIn(row, "Attach", slot, kOnes);
    if (unless(!thing.IsEmpty(), noThings, slot)) ChangeAttachment(slot, thing);
  }
  if (unless(!hair.empty(), noParts, Wears::kHairPart)) ChangePart(Wears::kHairPart, hair);
  // For a popup the effects are passed over altogether, so none is noted for removal either.
  for (int32_t slot = 0; slot < 3 && !IsPopupUI; ++slot) {
    const AttachmentInfo effect = InfoIn(row, "Effect", slot, {});
    if (unless(!effect.IsEmpty(), noEffects, slot)) ChangeEffect(slot, effect);
  }
  if (unless(!face.empty(), noThings, Wears::kFace))
    ChangeAttachment(Wears::kFace, {.modelName = face, .parentName = "Bip01 Head", .rot = {0, 270, 180}});

  // An offset of zero counts as none, and the local position is then left alone.
  if (const Vector3 offset = ZelkorUtil::ToVector3(IES::GetVec3(row, "Offset", {})); !(offset == Vector3())) ChangeLocalPosition(offset);
  ChangeHairColor(text("HairColor"));
  // The looks are only noted here. UpdateColors draws them once the bones and the face have
  // loaded.
  look_.Eye = text("Eye"), look_.Eyebrow = text("Eyebrow"), look_.Mouth = text("Mouth");
  look_.FaceDecal = text("FaceDecalSkin"), look_.FaceCover = text("FaceDecalCover");
  look_.UpdatesFace = true;
  if (row.ContainsKey("Skin")) ChangeSkinColor(number("Skin", 1));
  if (!reset) return;
  wears_->HasEnded = true;  // also if all that is named is worn already
  // The lists are copied into the callback because it runs after this method has returned. A new
  // build clears the callback first, or it could take off what that build has just put on.
  buildCallbacks.onDisposableBuildFinish.push_back([noParts, noThings, noEffects](Actor& actor) {
    for (const int32_t slot : noParts) actor.ChangePart(slot, "");
    for (const int32_t slot : noThings) actor.ChangeAttachment(slot, {});
    for (const int32_t slot : noEffects) actor.ChangeEffect(slot, {});
  });
}

// Its colours as long as nothing else lies over them.
void Actor::ColorizeByRow(const IES::IESClass& row) {
  if (!colorizeBody_) return;
  const auto color = [&row](const char* column, Util::Vec3 otherwise) { return ZelkorUtil::ToColor(IES::GetVec3(row, column, otherwise)); };
  const float grey = static_cast<float>(row.GetOrDefault("Grayscale"));
  Color fresnel = color("FresnelColor", {});
  // The alpha of this colour carries the strength: FresnelPower where the row has a FresnelColor,
  // 2 if either is missing.
  fresnel.a = row.ContainsKey("FresnelColor") ? static_cast<float>(row.GetOrDefault("FresnelPower", 2)) : 2;
  colorizeBody_->SetDefault(Colorize::Type::Grayscale, {grey, grey, grey, grey});
  colorizeBody_->SetDefault(Colorize::Type::Multiply, color("MultiplyColor", kOnes));
  colorizeBody_->SetDefault(Colorize::Type::Additive, color("AdditiveColor", {}));
  colorizeBody_->SetDefault(Colorize::Type::Fresnel, fresnel);
}

void Actor::ApplyScaleOf(const IES::IESClass& row) {
  DefaultScale = static_cast<float>(row.GetOrDefault("Scale", 1));
  // The shadow grows with the actor: a Scale of 2 and a ShadowSize of .5 give 1. Without the
  // column the earlier size stays.
  if (row.ContainsKey("ShadowSize")) shadowSize = DefaultScale * static_cast<float>(row.GetOrDefault("ShadowSize"));
}
void Actor::ApplyScaleViaPresetName(const Str& preset) {
  if (preset.empty()) return;
  DefaultScale = 1;
  const auto row = IESTableManager::TryGetClass("ActorPresetList", preset);
  if (!row) return;
  // For an actor that already stands: the scale is applied directly and not by way of a new root.
  ApplyScaleOf(*row);
  ChangeScale(DefaultScale);
}

void Actor::ReservePreset(const Str& preset) {
  const auto row = preset.empty() ? nullptr : IESTableManager::TryGetClass("ActorPresetList", preset);
  if (!row) return;
  // Asks ahead for what WearPreset will want, by the same columns. A model column added there
  // belongs here too, or it will be loaded only when the actor is built.
  ActorResourceManager::Reserve(Kind::Controller, ControllerKey(row->GetStringOrDefault("Animator")));
  ovkAnimation::EventManager::Reserve(row->GetStringOrDefault("Animator"), true, row->GetStringOrDefault("Voice"));
  ActorResourceManager::Reserve(Kind::Root, row->GetStringOrDefault("Root"));
  for (int32_t slot = 0; slot < 10; ++slot) {
    ActorResourceManager::Reserve(Kind::Part, PartIn(*row, slot));
    ActorResourceManager::Reserve(Kind::Attachment, row->GetStringOrDefault(Format("Attach{0}", slot)));
  }
  ActorResourceManager::Reserve(Kind::Part, row->GetStringOrDefault("Hair"));
}
