// Heroes: their job's body, what they wear, and how each of them has chosen to look.
#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Curves.h"
#include "engine/Figures/Figure.h"
#include "engine/Log.h"
#include "engine/Ui/Layout.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/actors/Wears.h"
#include "frontend/shell/ZelkorUtil.h"
#include "rules/PureFormula/SkinTone.h"
#include "services/WebGameService/Customize.h"

using namespace engine;
namespace IESTableManager = IES::IESTableManager;

namespace {

const Sym kHairTexture{"_HairTex"};
constexpr int32_t kMan = 1, kWoman = 2;

// Empty if no stance is known for what he has in his hand.
Str StanceWith(const Actor::Equipment& equipment) {
  // Goes by the SubCategory of what is in place 0; an empty hand looks for a set whose cell is
  // empty too. The first fitting set that is not for riding wins, so the order of the table
  // matters.
  const Actor::Item* held = equipment.Find(0);
  const auto weapon = held && held->ItemId ? IESTableManager::GetClass("Item", held->ItemId) : nullptr;
  const Str kind = weapon ? weapon->GetStringOrDefault("SubCategory") : Str("");
  const auto sets = IESTableManager::GetTable("StanceSet");
  for (const auto& set : sets ? sets->Rows() : IES::RowList())
    if (!set->GetBoolOrDefault("IsRide") && set->GetStringOrDefault("RHItemSubCategory") == kind) return set->GetStringOrDefault("Stance0");
  return "";
}

constexpr AttachmentInfo (*kFaceOf)(int32_t) = [](int32_t gender) {
  return AttachmentInfo{.modelName = gender == kMan ? "actor/attachment/pc/face/face|face_m" : "actor/attachment/pc/face/face|face_f",
                        .parentName = "Bip01 Head",
                        .rot = {0, 270, 180}};
};

// A column of its own for men and women.
Str For(int32_t gender, const IES::IESClass& row, const char* column) {
  // A gender other than kMan reads the woman's column.
  return row.GetStringOrDefault(Format(gender == kMan ? "{0}_M" : "{0}_F", column));
}
bool IsNone(const Str& name) { return name.empty() || name == "None" || name == "none"; }
Color ColorOf(const Str& html) {
  Color color;
  // The leading '#' may be missing. Text that cannot be read as a colour gives white.
  const std::string_view text = html;
  return ReadValue(color, text.starts_with('#') ? text.substr(1) : text) ? color : Color{1, 1, 1, 1};
}
Vector3 VectorIn(const IES::IESClass& row, const Str& column) { return ZelkorUtil::ToVector3(IES::GetVec3(row, column, {})); }

// {job} and {gender} stand for the hero's. An item without a preset names a model for each costume.
Str ModelFor(const IES::IESClass& item, const Str& preset, Ptr<IES::IESClass> job, int32_t gender) {
  // For a man whose job has the category "Warrior", "body_{job}_{gender}" becomes
  // "body_Warrior_M". Without a job row {job} is replaced by nothing.
  if (!preset.empty()) return Replace(Replace(preset, "{job}", job ? job->Category() : Str("")), "{gender}", gender == kMan ? "M" : "F");
  // A costume index of 3 makes this "ModelPreset_F_3" for a woman.
  const Str costume = job ? job->GetStringOrDefault("CostumeIndex") : Str("");
  return item.GetStringOrDefault(Format("ModelPreset_{0}_{1}", gender == kWoman ? "F" : "M", costume));
}

}  // namespace

void Actor::BuildActorViaCustomize(const Str& customize, const Str& job, int32_t gender, bool nobody, bool isVirtual, const Str& hitDummy,
                                   const Str& soundDummy) {
  Is2D(true);
  DefaultScale = 1;
  const auto row = IESTableManager::GetClass("CustomizeJob", job);
  // With an unknown job the actor keeps its root, controller and clothes.
  if (!row) return;
  ChangeRoot(For(gender, *row, "Root"), 1, hitDummy, soundDummy);

  const Str group = ToLower(row->Category());
  const char* sex = gender == kMan ? "m" : "f";
  frameListName = Format(isInBarrack || isInCreate ? "pc_{0}_{1}_barrack" : "pc_{0}_{1}", group, sex);
  emotionEventName = Format("pc;emotion;{0};{1}", group, sex);
  emotionPrefix = Replace(Format("{0}_{1}_", group, sex), "scout", "warrior");
  // The order of these tests counts: the barrack goes before the creation of a hero, and that
  // before the town.
  ChangeController(For(gender, *row,
                       isInBarrack  ? "ControllerBarrack"
                       : isInCreate ? "ControllerBarrackCreate"
                       : isInTown   ? "ControllerTown"
                                    : "Controller"));
  ChangeCustomize(customize);
  // Kept even if nobody is set and the body is not put on, because BuildActorViaEquipItem falls
  // back on it when no armour or costume fills the slot.
  look_.Body = For(gender, *row, IsShowCustomize() ? "Costume" : "CostumeLow");
  if (!nobody) ChangePart(Wears::kBody, look_.Body);
  ChangeAttachment(Wears::kFace, kFaceOf(gender));
  if (isVirtual) HoldWeaponsOf(*row);
  if (IsInLoadingOperation()) HideActor();
}

// The weapons with which the job, a row of "CustomizeJob", is shown.
void Actor::HoldWeaponsOf(const IES::IESClass& job) {
  // A column the job lacks empties the slot. A column that names an unknown item leaves the slot
  // as it is. In the barrack the names run like "Attach1Battle" and "Attach1BattleDummy".
  for (const int32_t slot : {1, 2}) {
    const Str column = Format(isInBarrack ? "Attach{0}Battle" : "Attach{0}", slot);
    if (!job.ContainsKey(column)) {
      ChangeAttachment(slot, {});
    } else if (const auto item = IESTableManager::GetClass("Item", job.GetStringOrDefault(column))) {
      const float scale = static_cast<float>(item->GetOrDefault("ModelScale"));
      ChangeAttachment(slot, {.modelName = item->GetStringOrDefault("ModelPreset"),
                              .parentName = job.GetStringOrDefault(Format("{0}Dummy", column)),
                              .pos = VectorIn(job, Format("{0}Pos", column)),
                              .rot = VectorIn(job, Format("{0}Rot", column)),
                              .scl = {scale, scale, scale}});
    }
  }
  ChangePart(0, job.GetStringOrDefault("Part"));
}

Str Actor::GetControllerName(const Str& job, int32_t gender, bool isInTown) {
  const auto row = IESTableManager::GetClass("CustomizeJob", job);
  // Knows the town and the field alone; the barrack's controllers are chosen in
  // BuildActorViaCustomize.
  return row ? For(gender, *row, isInTown ? "ControllerTown" : "Controller") : Str();
}

void Actor::BuildActorViaEquipItem(const Equipment& equipment, const Str& job, const Str& stanceName, int32_t gender) {
  // Emptied first, since the loop sets them again only for places where something is worn.
  look_.Eye = look_.FaceCover = look_.StampEffect = "";
  look_.Weapons[0] = look_.Weapons[1] = {};
  look_.Stance = stanceName.empty() ? StanceWith(equipment) : stanceName;
  const auto stance = IESTableManager::GetClass("Stance", look_.Stance);
  const auto jobRow = IESTableManager::GetClass("Job", job);
  const bool isAtRest = IsAtRest();

  // Everything is gathered here first and put on after the loop. Places can share a slot, and the
  // later one then wins without the earlier one being loaded for nothing. What stays empty is
  // taken off.
  Str parts[10];
  AttachmentInfo things[10];
  // The costume comes last: over the armour there is only it, or the job's own clothes.
  for (const int32_t place : {0, 1, 2, 100, 101, 102, 105, 106, 107, 108, 111, 112, 115}) {
    // Without customizing, the places from 100 on are passed over, so the armour of place 2 is not
    // covered or cleared by a costume.
    if (place >= 100 && !IsShowCustomize()) continue;
    const int32_t slot = SlotOf(place);
    const Item* worn = equipment.Find(place);
    const auto item = worn && worn->ItemId ? IESTableManager::GetClass("Item", worn->ItemId) : nullptr;
    if (!item) {
      // An empty place clears its slot, even of what an earlier place has put there. An item whose
      // id has no row does not, and the earlier one stays.
      if (slot >= 0 && (!worn || !worn->ItemId)) parts[slot] = "", things[slot] = {};
      continue;
    }

    // At rest an item may have a model for the town; if it has none, the usual one is used.
    const Str ofTown = isAtRest ? item->GetStringOrDefault("ModelPresetTown") : Str("");
    const Str raw = ofTown.empty() ? item->GetStringOrDefault("ModelPreset") : ofTown;
    const Str model = ModelFor(*item, raw, jobRow, gender);
    // A bow with bones of its own hangs on the hero's.
    const bool isBow = item->GetStringOrDefault("SubCategory") == "Bow" && ofTown.empty() && model.view().starts_with("actor/part/");
    // Parts become part of the figure, while the rest hangs on a bone. Body clothes are parts, and
    // so is such a bow.
    const bool isPart = isBow || place == 2 || place == 100;
    const float scale = static_cast<float>(item->GetOrDefault("ModelScale"));
    const Vector3 turn{0, 0, static_cast<float>(-item->GetOrDefault("ModelRot"))};

    // Written before the slot is looked at, like the looks below. worn cannot be null here, as an
    // item was found through it.
    if (place < 2)
      look_.Weapons[place] = {isPart ? WeaponType::Part : WeaponType::Attachment, item->GetStringOrDefault("WeaponAttribute"),
                              item->GetIntOrDefault("Grade"), worn->Reinforce};
    // The face cover and the stamp take the name as it stands in the row. The eye takes it with
    // {job} and {gender} filled in and in small letters.
    if (place == 111) look_.FaceCover = raw;
    if (place == 112) look_.Eye = ToLower(model);
    if (place == 115) {
      look_.StampEffect = raw;
      EffectSystem::Reserve(raw);
    }
    // Places without a slot end here, so whatever they write into look_ must stay above this line.
    if (slot < 0) continue;
    // Both lists are written and one of them stays empty. A later place thus also clears what an
    // earlier one had put into the same slot as the other kind.
    parts[slot] = isPart ? model : Str("");
    // The class name is kept so that ChangeWeaponTarget can find the item again when the actor
    // enters or leaves battle.
    things[slot] = isPart ? AttachmentInfo()
                          : AttachmentInfo{.modelName = model, .className = item->ClassName(), .rot = turn, .scl = {scale, scale, scale}};
    if (isPart) continue;
    // Costume pieces name their own bone. For the others it comes from the stance, and without a
    // stance they have none.
    if (place >= 100) {
      things[slot].parentName = item->GetStringOrDefault("Dummy");
      if (slot == Wears::kHead) look_.HidesFace = item->GetBoolOrDefault("HideFace");
    } else if (stance) {
      const auto column = [&](const char* what) { return Format("{0}_{1}_{2}", what, isAtRest ? "N" : "B", place == 0 ? "Main" : "Sub"); };
      things[slot].parentName = stance->GetStringOrDefault(column("Dummy"));
      things[slot].pos = VectorIn(*stance, column("Pos"));
      // In battle the item's own turn from above is kept; at rest the stance's replaces it.
      if (isAtRest) things[slot].rot = VectorIn(*stance, column("Rotate"));
    }
  }
  if (parts[Wears::kBody].empty()) parts[Wears::kBody] = look_.Body;
  // Held aside while the slots change, then kept only if something is on the head. This also drops
  // a value left by a hat worn before.
  const bool hidesFace = look_.HidesFace;
  for (int32_t slot = 0; slot < 10; ++slot) {
    ChangePart(slot, parts[slot]);
    ChangeAttachment(slot, things[slot]);
  }
  look_.HidesFace = hidesFace && !things[Wears::kHead].IsEmpty();
  // Waits for the root and the controller alone, so clothes that are still loading do not hide the
  // actor.
  if (IsInRootLoadingOperation() || IsInControllerLoadingOperation()) HideActor();
  look_.UpdatesHair = look_.UpdatesFace = true;
}

void Actor::ChangeCustomize(const Str& customize) {
  using WebGameService::Contracts::Models::CustomizeInfo;
  // The text comes from other players, so it may be anything.
  CustomizeInfo info;
  CustomizeInfo::CustomizeTempInfo more;
  Vector3 skin;
  // What was read before an error is kept: if the skin cannot be read, hair and eyebrow still
  // count. The rest keeps its starting values, and all of it is applied below either way.
  try {
    info = CustomizeInfo(customize);
    if (!info.TempVariable.empty()) more = CustomizeInfo::ToTempInfo(info.TempVariable);
    if (!more.SkinXYZ.empty()) skin = ZelkorUtil::ToVector3ZelkorFormat(more.SkinXYZ);
  } catch (const FormatError& error) {
    Log::Warning(Format("Customize \"{0}\": {1}", customize, error.what()));
  }
  ChangeHair(info.CustomizeHairValue);
  ChangeSkinColor(skin);
  ChangeEyebrow(more.Eyebrow);
  ChangeFaceTatoo(more.FaceTatoo);
}

void Actor::ChangeHair(const Str& value) {
  auto [hair, dye] = Util::StringParserNew::ToStringString(value);
  // Without customizing, a plain hair and dye stand in for the chosen ones. Whether it is a man's
  // is told by "_m_" in the value.
  if (!IsShowCustomize()) hair = Contains(value, "_m_") ? "hair_m_messy" : "hair_f_shorthair", dye = "dye_default1";
  // An empty hair keeps the present one and still lets the dye change. A hair without a known part
  // ends here, and its dye is not applied.
  if (!hair.empty()) {
    const auto row = IESTableManager::GetClass("CustomizeHair", hair);
    const Str part = row ? row->GetStringOrDefault("Part") : Str("");
    if (part.empty()) return;
    ChangePart(Wears::kHairPart, part);
  }
  if (!IsNone(dye)) ChangeHairColor(dye);
}
void Actor::ChangeHairColor(const Str& name) {
  const auto row = IsNone(name) ? nullptr : IESTableManager::GetClass("CustomizeHairColor", name);
  // A texture and colours exclude each other. With a texture, or without a row, the colours become
  // white and black, the pair that UpdateColors takes as undyed.
  look_.HairTexture = row ? row->GetStringOrDefault("Texture") : Str("");
  look_.Hair = row && look_.HairTexture.empty() ? ColorOf(row->GetStringOrDefault("Color1")) : Color{1, 1, 1, 1};
  look_.OtherHair = row && look_.HairTexture.empty() ? ColorOf(row->GetStringOrDefault("Color2")) : Color{0, 0, 0, 1};
  look_.UpdatesHair = true;
}

void Actor::ChangeEyebrow(const Str& name) {
  // No name keeps the present eyebrow, whereas an empty name in ChangeFaceTatoo takes the tattoo
  // off.
  if (IsNone(name) || !IsShowCustomize()) return;
  const auto row = IESTableManager::GetClass("CustomizeFace", name);
  look_.Eyebrow = row ? row->GetStringOrDefault("Name") : Str("");
  look_.UpdatesFace = true;
}
void Actor::ChangeFaceTatoo(const Str& name) {
  if (!IsShowCustomize()) return;
  const auto row = name.empty() ? nullptr : IESTableManager::GetClass("CustomizeShop", name);
  look_.FaceDecal = row ? row->GetStringOrDefault("DecalName") : Str("");
  look_.UpdatesFace = true;
}

void Actor::ChangeSkinColor(float tone) { ChangeSkinColor(CalcSkinColorize(tone)); }
void Actor::ChangeSkinColor(Vector3 offset) {
  look_.Skin = offset;
  // Only noted: UpdateColors applies it once there are bones.
  look_.UpdatesSkin = true;
}
Vector3 Actor::CalcSkinColorize(float tone) {
  const Util::Vec3 offset = PureFormula::SkinTone::Colorize(tone);
  return {static_cast<float>(offset.X), static_cast<float>(offset.Y), static_cast<float>(offset.Z)};
}

// False while it is on its way. Where nobody has it, the hair stays as it was.
bool Actor::HasHairTexture() {
  using namespace ActorResourceManager;
  // Without a texture the key is empty. It then skips the wait but runs through the rest, so that
  // the old texture is given back and the renderers are cleared of it.
  const Str key = look_.HairTexture.empty() ? Str("") : Format("texture_hair|{0}", look_.HairTexture);
  if (!key.empty() && StateOf(Kind::Texture, key) < LoadState::Completed) return false;
  Return(wears_->HairTexture, priority);
  wears_->HairTexture = Take(Kind::Texture, key);
  const Ref<Picture> texture = wears_->HairTexture ? wears_->HairTexture.Asset->ToPicture() : nullptr;
  // Set even if null, or the hair would go on showing the texture it had before.
  for (Renderer* renderer : wears_->Renderers(wears_->Parts.subspan(Wears::kHairPart, 1))) renderer->Own.Set(kHairTexture, texture);
  if (!texture || texture->IsByName) return true;
  // Drawn simply, in the colour of its middle.
  const uint32_t pixel = texture->Pixels()[static_cast<size_t>(texture->Height() / 2 * texture->Width() + texture->Width() / 2)];
  // The lowest byte is red, then green, then blue: a byte of 51 gives .2. The result overwrites
  // look_.Hair, which UpdateColors reads right after this returns.
  const auto part = [pixel](int shift) { return static_cast<float>(pixel >> shift & 255) / 255; };
  look_.Hair = {part(0), part(8), part(16), 1};
  return true;
}

// Once its bones are there.
void Actor::UpdateColors() {
  const auto bones = wears_->Bones();
  // Nothing is lost by returning early: the marks stay set, and a later call does the work.
  if (!bones) return;
  if (look_.UpdatesFace && Face()) DrawFace();
  // The mark is cleared even if is2D_ is false. The tan comes from z alone: -.35 gives .5, -.7 or
  // less gives 1, and 0 or more gives none.
  if (std::exchange(look_.UpdatesSkin, false) && is2D_) bones->Tan(std::clamp(-look_.Skin.z / .7f, 0.f, 1.f));
  // The mark outlasts a texture that is still loading, so the next call asks again.
  if (!look_.UpdatesHair || !HasHairTexture()) return;
  look_.UpdatesHair = false;
  // White and black together: its natural colour.
  if (look_.Hair == Color{1, 1, 1, 1} && look_.OtherHair == Color{0, 0, 0, 1}) return bones->Undye("hair"), bones->Undye("dye");
  bones->Dye("hair", look_.Hair), bones->Dye("dye", look_.OtherHair);
}

void Actor::DrawFace() {
  // Needs a face, which UpdateColors has checked. Decal 0 is the tattoo and decal 1 the cover that
  // is worn.
  ActorFace& face = *Face();
  face.ChangeFace(look_.Eyebrow);
  face.ChangeFaceDecal(0, look_.FaceDecal), face.ChangeFaceDecal(1, look_.FaceCover);
  // The renderers take on the actor's visibility, so a face drawn while the actor is hidden does
  // not show by itself.
  for (Renderer* renderer : face.Object().GetComponentsBelow<Renderer>()) renderer->Enabled(isVisible_);
  colorizeBody_->CheckMaterials();
  look_.UpdatesFace = false, look_.UpdatesLooks = true;
}

// Numbers that are 0 are taken from the face's row.
void Actor::ChangeFace3D(const Str& name, int32_t eyebrow, int32_t eyeRight, int32_t eyeLeft, int32_t mouth) {
  const auto face = Face();
  if (!face) return;
  const auto row = name.empty() ? nullptr : IESTableManager::GetClass("VidaruFace", name);
  const auto cell = [&row](int32_t given, const char* column) {
    // A number given wins over the row, and the result is kept from 1 to kCells. A 0 without a
    // row, or with a 0 in the row, becomes 1.
    return std::clamp(given || !row ? given : row->GetIntOrDefault(column), 1, ActorFace::kCells);
  };
  face->ChangeCells(cell(eyeRight, "EyeRight"), cell(eyeLeft, "EyeLeft"), cell(mouth, "Mouth"));
  // The eyebrow is not among the cells handed to the face; its number is kept in the actor.
  faceEyebrowIndex = cell(eyebrow, "Eyebrow");
}
