// How an actor comes to wear what it is asked to: each thing is asked for until it is there, then hung on the bones, and given back at the
// end.
#include <algorithm>

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "engine/Curves.h"
#include "engine/Drawing/Particles.h"
#include "engine/Figures/Controllers.h"
#include "engine/Figures/Figure.h"
#include "frontend/actors/Wears.h"
#include "frontend/effects/AnimationEventBehaviour.h"
#include "frontend/effects/AnimationEvents.h"
#include "frontend/effects/CastBehaviour.h"
#include "frontend/tools/ActorStudio.h"

using namespace engine;
using ActorResourceManager::Kind;

namespace {

// The game's own skeletons call the head's bone "Bip01 Head", some of them "Bip001 Head".
constexpr const char* kHeadBone = "Bip01 Head";
constexpr const char* kHairRoot = "actor/root/pc/hair|hair_f_set_centerpivot";
// ActiveDummyNodeEffect moves particles between these two layers.
constexpr int32_t kMovieLayer = 30, kHiddenLayer = 16;

// Effects would end up as attachments here, but IsThere and PutOn turn them aside before they ask.
Kind KindOf(Worn::Is kind) {
  switch (kind) {
    case Worn::Is::Root:
      return Kind::Root;
    case Worn::Is::Controller:
      return Kind::Controller;
    case Worn::Is::Part:
      return Kind::Part;
    default:
      return Kind::Attachment;
  }
}
// Rests on the order of the enum: the kinds of effects must stay behind the others.
bool IsEffect(const Worn& worn) { return worn.Kind >= Worn::Is::Effect; }

void SetLayer(GameObject& object, int32_t layer) {
  object.Layer = layer;
  for (const auto& child : object.Children()) SetLayer(*child, layer);
}
// Place, turn and scale are all set anew, so nothing is left of where the object hung before.
void PutAt(GameObject& object, GameObject& parent, Vector3 place = {}, Vector3 turn = {}, Vector3 scale = {1, 1, 1}) {
  object.Parent(&parent, false);
  object.LocalPosition = place, object.LocalRotation = TurnOf(turn), object.LocalScale = scale;
}

}  // namespace

Ptr<Figure> Actor::Wears::Bones() const { return Root.Object() ? Root.Object()->GetComponent<Figure>() : nullptr; }
// Empty slots are skipped, so any range of slots may be given.
std::vector<Renderer*> Actor::Wears::Renderers(std::span<Worn> slots) const {
  std::vector<Renderer*> all;
  for (const Worn& worn : slots) {
    if (!worn.Object()) continue;
    const auto own = worn.Object()->GetComponentsBelow<Renderer>();
    all.insert(all.end(), own.begin(), own.end());
  }
  return all;
}

// Wishes.

void Actor::Wear(Worn& worn, const AttachmentInfo& wish, bool again) {
  if (!wish.IsEmpty()) {
    // The same wish is dropped, whether it is on its way or already worn. With again, a worn thing
    // is asked for anew, but one that is still loading isn't asked for twice.
    if (wish.IsEqual(worn.Wish) && (worn.IsLoading || !again)) return;
    // Just the wish changes here. The old thing stays on until Dress finds the new one there and
    // PutOn swaps them, so the actor isn't bare while it loads.
    worn.Wish = wish;
    worn.IsLoading = true;
    return;
  }
  // A thing that can't be had is no longer waited for.
  if (std::exchange(worn.IsLoading, false) && !IsEffect(worn)) wears_->HasEnded = true;
  // An empty wish is fulfilled at once, without Dress. ChooseMoves comes last because it looks at
  // what is still worn.
  worn.Wish = {};
  TakeOff(worn);
  ChooseMoves();
}

void Actor::ChangeRoot(const Str& key, float scale, const Str& hitDummy, const Str& soundDummy) {
  // Scale and dummies count at once, even if the key is the same and Wear does nothing.
  ChangeScale(scale);
  look_.HitDummy = hitDummy, look_.SoundDummy = soundDummy;
  Wear(wears_->Root, {.modelName = key});
}
void Actor::ChangeController(const Str& name, bool reload) {
  const Str key = ControllerKey(name);
  if (name.empty() || !key.empty()) Wear(wears_->Controller, {.modelName = key}, reload);  // else it keeps the one that it has
}
Str Actor::ControllerKey(const Str& name) {
  // A name with a bar is a key already; others are looked up and become category, bar and class
  // name. Empty stays empty, and an unknown name gives an empty key too.
  if (name.empty() || Contains(name, "|")) return name;
  const auto row = IES::IESTableManager::GetClass("AssetList_Controller", name);
  return row ? Format("{0}|{1}", row->Category(), row->ClassName()) : Str("");
}
void Actor::ChangePart(int32_t slot, const Str& key) {
  Worn& part = wears_->Parts[static_cast<size_t>(slot)];
  // Wear would ignore a part that is worn already, yet the weapon's attribute or reinforcement may
  // have changed, so its colours are made anew here.
  if (part.Object() && !part.IsLoading && part.Wish.modelName == key) ColorizeIfWeapon(part);
  Wear(part, {.modelName = key});
}
void Actor::ChangeAttachment(int32_t slot, const AttachmentInfo& info) {
  Worn& thing = wears_->Attachments[static_cast<size_t>(slot)];
  if (thing.Object() && !thing.IsLoading && thing.Wish.IsEqual(info)) ColorizeIfWeapon(thing);
  Wear(thing, info, slot == Wears::kFace);  // so that others hear of the end of each build
  // By now Wear has taken the thing off, so CheckHead can show again what it had hidden.
  if (!info.IsEmpty() || (slot != Wears::kHead && slot != Wears::kOtherHead)) return;
  look_.HidesFace = false;
  CheckHead();
}
void Actor::ChangeEffect(int32_t slot, const AttachmentInfo& info) {
  // The name "None" means the same as an empty wish: the effect is taken off.
  Wear(wears_->Effects[static_cast<size_t>(slot)], info.modelName == "None" ? AttachmentInfo() : info);
}
void Actor::ChangeWeaponEffect(int32_t slot, const Str& effect) {
  // Asked for again even under the same name: when a weapon is taken off its effect goes too, but
  // the wish for it stays and would block the next one.
  if (slot == 0 || slot == 1) Wear(wears_->WeaponEffects[static_cast<size_t>(slot)], {.modelName = effect}, true);
}
void Actor::ChangeHead(const Str& key) {
  ChangeAttachment(Wears::kOtherHead,
                   key.empty() ? AttachmentInfo() : AttachmentInfo{.modelName = key, .parentName = kHeadBone, .rot = {0, -90, -90}});
}
void Actor::AttachModel(const Str& key, const Str& bone, Vector3 rotation) {
  ChangeAttachment(Wears::kHeld, {.modelName = key, .parentName = bone, .rot = rotation});
}
void Actor::DetachModel() { ChangeAttachment(Wears::kHeld, {}); }

// How they come true.

// Whether it is there, or never will be.
bool Actor::IsThere(Worn& worn) {
  const Str& name = worn.Wish.modelName;
  // A root whose hair has bones of its own also waits for the hair's skeleton, since PutOnRoot
  // takes both in one go.
  if (worn.Kind == Worn::Is::Root && look_.HasOwnHair && ActorResourceManager::StateOf(Kind::Root, kHairRoot) < LoadState::Completed)
    return false;
  // States from Completed on end the waiting; PutOn then finds out whether there is something to
  // take.
  if (!IsEffect(worn)) return ActorResourceManager::StateOf(KindOf(worn.Kind), name) >= LoadState::Completed;
  // Asking for an effect also makes it: once an instance comes, it replaces the old one right
  // here. Without one, the wait ends just when the name isn't found.
  const Ref<EffectSystem::EffectInstance> effect = EffectSystem::Create(name, EffectPlace(worn));
  if (!effect) return EffectSystem::StateOf(name) == LoadState::NotFound;
  TakeOff(worn);
  worn.Effect = effect;
  return true;
}

void Actor::Dress() {
  const Ref<Wears> wears = wears_;  // a callback may destroy this actor
  for (Worn& worn : wears->All) {
    // The rest waits for the root, because it is hung on the root's bones.
    const bool isReady = worn.IsLoading && (&worn == &wears->Root || !wears->Root.IsLoading) && IsThere(worn);
    if (!isReady) continue;
    // Cleared before PutOn, whose callbacks may wish for something else in this slot; clearing it
    // afterwards would lose that wish.
    worn.IsLoading = false;
    // Effects don't count, so an effect that comes later doesn't announce a finished build.
    if (!IsEffect(worn)) wears->HasEnded = true;
    PutOn(worn);
    if (IsDestroyed) return;
  }
  // Goes on once something has ended and nothing is loading any more. Three parts that arrive in
  // different frames thus give one finished build, after the last.
  if (!wears->HasEnded || wears->IsLoading()) return;
  // Reset before the callbacks, so that what they change can lead to another finished build.
  wears->HasEnded = false;
  ChooseMoves();
  ShowActor();
  buildCallbacks.onBuildFinish(*this);
  // The list is emptied before the calls, so a callback that adds itself again waits for the next
  // build and doesn't disturb this loop.
  for (const auto& call : std::exchange(buildCallbacks.onDisposableBuildFinish, {})) call(*this);
}

void Actor::PutOn(Worn& worn) {
  if (IsEffect(worn) && !worn.Effect) {
    worn.Wish = {};  // there is none of that name
    return;
  }
  if (!IsEffect(worn)) {
    // The old thing goes just before the new one is taken. The wish is already the new one here,
    // so TakeOff must not rely on it.
    TakeOff(worn, worn.Kind == Worn::Is::Root ? priority : 0);
    worn.Thing = ActorResourceManager::Take(KindOf(worn.Kind), worn.Wish.modelName);
    if (!worn.Thing) {
      // Otherwise Wear would take the same wish for one that is fulfilled.
      worn.Wish = {};  // so that one can ask once more
      return;
    }
  }
  switch (worn.Kind) {
    case Worn::Is::Root:
      return PutOnRoot();
    case Worn::Is::Controller:
      ResetController();
      return buildCallbacks.onControllerBuildFinish(*this);
    case Worn::Is::Effect:
      worn.Effect->reusable = isVisible_;
      return worn.Object()->Active(isVisible_);
    case Worn::Is::WeaponEffect:
      return ShineFrom(worn);
    default:
      break;
  }
  // Parts and attachments alone come this far; the other kinds have returned above.
  GameObject& object = *worn.Object();
  SetLayer(object, Object().Layer);
  for (Renderer* renderer : object.GetComponentsBelow<Renderer>()) renderer->Enabled(false);  // until all is there
  Hang(worn);
  // After hanging, for UpdateLooks reaches new renderers only when something changes.
  ApplyLooks(object.GetComponentsBelow<Renderer>());
  ColorizeIfWeapon(worn);
  if (worn.Slot == Wears::kFace && worn.Kind == Worn::Is::Attachment) {
    // A head that was worn before may still have its ActorFace, as TakeOff doesn't remove it; a
    // second one would blink against it.
    if (!Face()) object.AddComponent<ActorFace>();
    look_.UpdatesFace = true;
  }
  if (worn.Slot == Wears::kOtherHead) look_.HidesFace = true;
  if (worn.Slot >= Wears::kHead) CheckHead();
}

void Actor::PutOnRoot() {
  GameObject& root = *wears_->Root.Object();
  root.Name = "Dummy_Kv7ROOT";
  PutAt(root, Object());
  // Before SetLayer, which goes down through all children and so reaches the new hair bones too.
  if (look_.HasOwnHair && !FindBone("Bone_Head01")) GrowHairBones();
  SetLayer(root, Object().Layer);
  // Things worn with the former root were left on the actor by LeaveRoot, and now go to the new
  // bones.
  for (Worn& worn : wears_->All)
    if (worn.Object() && &worn != &wears_->Root) Hang(worn);
  // Makes Dress take the controller once more, which ends in ResetController for this root's
  // animator.
  if (wears_->Controller.Thing) wears_->Controller.IsLoading = true;  // for the new animator
  look_.UpdatesSkin = look_.UpdatesHair = true;
  buildCallbacks.onRootBuildFinish(*this);
}

// So that hair can hang on heads that were made without: those of people, head on head.
void Actor::GrowHairBones() {
  const auto head = FindBone(kHeadBone);
  // Returns before anything is taken, so there is nothing to give back.
  if (!head) return;
  wears_->HairBones = ActorResourceManager::Take(Kind::Root, kHairRoot);
  const auto bones = wears_->HairBones.Object ? wears_->HairBones.Object->GetComponent<Figure>() : nullptr;
  const auto itsHead = bones ? bones->Bone(kHeadBone) : nullptr;
  // Moved back by the place of its own head: if that is at (0, 1.5, 0), the skeleton goes to (0,
  // -1.5, 0) below the actor's head, and both heads meet.
  if (itsHead) PutAt(bones->Object(), *head, itsHead->LocalPosition * -1);
}

// On its bone, or, without such a one, on the actor itself.
void Actor::Hang(Worn& worn) {
  GameObject& object = *worn.Object();
  const AttachmentInfo& info = worn.Wish;
  if (worn.Kind == Worn::Is::Effect) return EffectSystem::AttachToTarget(*worn.Effect, EffectPlace(worn));
  if (worn.Kind == Worn::Is::WeaponEffect) return;  // it goes along with its weapon
  if (worn.Kind == Worn::Is::Part) {
    // Without a root the part waits on the actor itself; PutOnRoot hangs it again later.
    PutAt(object, wears_->Root.Object() ? *wears_->Root.Object() : Object());
    const auto& ownBones = wears_->HairBones.Object;
    // Hair follows the grown bones if there are any, other parts the root's own.
    const auto bones = ownBones && worn.Slot == Wears::kHairPart ? ownBones->GetComponent<Figure>() : wears_->Bones();
    for (FigurePart* part : object.GetComponentsBelow<FigurePart>()) part->HangOn(bones);
    return;
  }
  const auto bone = info.parentName.empty() ? nullptr : FindBone(info.parentName);
  // A turn counts only if the wish names a bone, found or not, or if the thing is an arrow;
  // otherwise it is ignored.
  const bool isTurned = !info.parentName.empty() || info.modelName == "Arrow" || Contains(info.modelName, "|Arrow");
  PutAt(object, bone ? *bone : Object(), info.pos, isTurned ? info.rot : Vector3{}, info.scl);
  for (FigurePart* part : object.GetComponentsBelow<FigurePart>()) part->HangOn(wears_->Bones());
}

EffectSystem::Placed Actor::EffectPlace(const Worn& worn) const {
  const AttachmentInfo& info = worn.Wish;
  const bool isWeapons = worn.Kind == Worn::Is::WeaponEffect;
  // The target is the weapon for its effects and the named bone for others; if that is missing, it
  // is the actor.
  const auto bone = isWeapons ? WeaponObject(worn.Slot) : FindBone(info.parentName);
  return {.Position = info.pos,
          .Rotation = info.rot,
          .Scale = info.scl,
          .Target = bone ? bone : Ptr<GameObject>(&Object()),
          .IsAttached = true,
          .HasOwnRotation = info.fixRotation,
          .Is2D = is2D_,
          .Layer = isMovieActor && !isWeapons ? kMovieLayer : Object().Layer};
}

// The effect comes from all of the blade.
void Actor::ShineFrom(Worn& effect) {
  const auto weapon = WeaponObject(effect.Slot);
  const auto particles = effect.Object()->GetComponentsBelow<Particles>();
  // With no weapon or no particles there is nothing to shine. The wish stays, which
  // ChangeWeaponEffect allows for.
  if (!weapon || particles.empty()) return TakeOff(effect);
  // Particles start from the weapon's first mesh, or from none if it has no mesh.
  for (Particles* each : particles)
    each->From = weapon->GetComponentsBelow<MeshRenderer>().empty() ? nullptr : weapon->GetComponentsBelow<MeshRenderer>().front();
  for (Particles* each : particles) each->Enabled(isVisible_);
  ApplyLooks({particles.begin(), particles.end()});
}

// Leaves the wish alone, as PutOn calls this when the next wish is already in place. An empty slot
// is no error.
void Actor::TakeOff(Worn& worn, int32_t itsPriority) {
  if (worn.Effect) {
    worn.Effect->reusable = true;
    // The slot is emptied before the effect is given back, so it keeps no hold on an instance that
    // others may get.
    EffectSystem::Return(std::exchange(worn.Effect, {}), true);
  }
  if (!worn.Thing) return;
  if (worn.Kind == Worn::Is::Controller) {
    if (const auto animator = ModelController()) animator->Controls(nullptr);
  } else if (const auto object = worn.Object()) {
    // First, while the guests still hang on the root; they would go back along with it otherwise.
    if (worn.Kind == Worn::Is::Root) LeaveRoot(*object);
    // Nothing of this actor stays on what others will wear.
    if (worn.Slot < 2 && worn.Kind != Worn::Is::Root && WeaponObject(worn.Slot) == object)
      TakeOff(wears_->WeaponEffects[static_cast<size_t>(worn.Slot)]);
    if (const auto colors = object->GetComponent<Colorize>()) colors->Clear(true);
    for (Renderer* renderer : object->GetComponentsBelow<Renderer>()) renderer->Own.Clear();
    for (FigurePart* part : object->GetComponentsBelow<FigurePart>()) part->HangOn(nullptr);
  }
  // Comes after all the cleaning, for from here on the thing may be given to another actor.
  ActorResourceManager::Return(worn.Thing, itsPriority);
  if (colorizeBody_ && worn.Kind != Worn::Is::Controller) colorizeBody_->CheckMaterials();
}

// Things that hang on the bones stay with the actor; the root's animator forgets him.
void Actor::LeaveRoot(GameObject& root) {
  // The hair bones hang on the root's head, so they are given back before the root is.
  ActorResourceManager::Return(wears_->HairBones, priority);
  for (const Worn& part : wears_->Parts)
    if (part.Object()) part.Object()->Parent(&Object(), false);
  // Goes over a copy of each list, since a new parent takes the guest out of the original while
  // the loop runs.
  for (const auto& bone : root.Children())
    for (const auto& guest : std::vector(bone->Children())) guest->Parent(&Object(), false);
  if (const auto events = root.GetComponent<AnimationEventBehaviour>()) events->LetGo(), events->actor = nullptr;
  if (const auto animator = root.GetComponent<Animator>()) animator->Controls(nullptr);
  // Dye, weapon and pose belong to the leaving actor, and the next wearer must not start with
  // them.
  if (const auto figure = root.GetComponent<Figure>()) figure->Undye(), figure->Weapon = "", figure->Stand();
}

// A staff is held in another way than a sword, and a bow isn't struck with. A shield beside them changes nothing.
void Actor::ChooseMoves() {
  constexpr std::string_view kWeapons = "/weapon|";
  const auto bones = wears_->Bones();
  if (!bones) return;
  Str with = look_.Rides ? "ride" : "";
  for (const Worn& worn : wears_->All) {
    const std::string_view model = worn.Wish.modelName;
    // What follows the mark is the kind of weapon: a model "pc/weapon|staff" gives "staff". The
    // first worn thing that has it decides, and riding goes before them all.
    const size_t at = model.find(kWeapons);
    if (with.empty() && worn.Object() && at != model.npos) with = model.substr(at + kWeapons.size());
  }
  // Standing anew would break off the current move, so it is done just when the weapon really
  // changes.
  if (bones->Weapon == with) return;
  bones->Weapon = with;
  bones->Stand();
}
void Actor::Ride(bool isUp) {
  look_.Rides = isUp;
  ChooseMoves();
}

void Actor::ResetController() {
  const auto animator = ModelController();
  const Ref<Asset>& asset = wears_->Controller.Thing.Asset;
  if (!animator || !asset) return;
  // The behaviour stays on the root when that is given back, so finding one means that the
  // listeners are there already. Added twice, they would hear each event twice.
  if (!ModelControllerBehavior()) {
    static CastBehaviour casts;  // of all: it keeps nothing
    animator->Listeners.push_back(&animator->Object().AddComponent<AnimationEventBehaviour>());
    animator->Listeners.push_back(&casts);
  }
  // Set each time, because LeaveRoot clears it.
  ModelControllerBehavior()->actor = this;
  animator->Controls(static_cast<const ControllerAsset&>(*asset).Controls);
  // Needs the controls set above, since it reads their name; the parameters below are for those
  // controls too.
  ovkAnimation::EventManager::Reserve(animator->Controls()->Name, IsShowEffect(), voice_);
  ChangeAnimationParameter(Kv7AnimatorParameters::ISINTOWN, !ActorStudio::Globals::actorEnable && IsAtRest());
  if (ActorStudio::Globals::actorEnable) ChangeAnimationParameter(Kv7AnimatorParameters::IGNORETRANSITION, true);
  // A step of no time, so that the parameters count at once and not from the next frame.
  animator->Step(0);
}

// Another head hides all that is worn on the usual one; a hat the hair, but for long tails, and what belongs to it.
void Actor::CheckHead() {
  const auto enable = [](const Worn& worn, bool isShown) {
    if (worn.Object()) worn.Object()->Active(isShown);
  };
  const bool hasOther = static_cast<bool>(wears_->Attachments[Wears::kOtherHead].Thing);
  const bool hasHat = static_cast<bool>(wears_->Attachments[Wears::kHead].Thing);
  enable(wears_->Attachments[Wears::kHead], !hasOther);
  // These slots give way to a hat as well as to another head.
  for (const size_t slot : {6, 7, 8}) enable(wears_->Attachments[slot], !hasOther && !hasHat);
  const Worn& hair = wears_->Parts[Wears::kHairPart];
  bool isHairSeen = !hasHat;
  // BelowHat stands first in the condition so that each part hears whether there is a hat, even
  // when HidesFace already rules the hair out. With a hat on, one part that answers true keeps the
  // whole hair shown.
  if (hair.Object())
    for (FigurePart* part : hair.Object()->GetComponentsBelow<FigurePart>()) isHairSeen |= part->BelowHat(hasHat) && !look_.HidesFace;
  enable(hair, !hasOther && isHairSeen);
  // A hat alone leaves the face; it goes when HidesFace is set as well.
  enable(wears_->Attachments[Wears::kFace], !hasOther && !(hasHat && look_.HidesFace));
}

// Questions.

bool Actor::IsInRootLoadingOperation() const { return wears_->Root.IsLoading; }
bool Actor::IsInControllerLoadingOperation() const { return wears_->Controller.IsLoading; }
bool Actor::IsInLoadingOperation() const { return wears_->IsLoading(); }

// Turns an equipment slot into an index of Parts or Attachments: 100 gives 2, 102 gives 4 and 107
// gives 7. Others, such as 103, give -1, which callers must test before they use it as an index.
int32_t Actor::SlotOf(int32_t equipSlot) {
  switch (equipSlot) {
    case 0:
    case 1:
    case 2:
      return equipSlot;
    case 100:
      return 2;
    case 101:
    case 102:
      return equipSlot - 98;
    case 105:
    case 106:
    case 107:
    case 108:
      return equipSlot - 100;
    default:
      return -1;
  }
}
Ptr<GameObject> Actor::FindAttachment(int32_t equipSlot) const {
  const int32_t slot = SlotOf(equipSlot);
  return slot < 0 ? nullptr : wears_->Attachments[static_cast<size_t>(slot)].Object();
}
Ptr<GameObject> Actor::FindPart(int32_t equipSlot) const {
  const int32_t slot = SlotOf(equipSlot);
  return slot < 0 ? nullptr : wears_->Parts[static_cast<size_t>(slot)].Object();
}
void Actor::DetachAttachment(int32_t equipSlot) {
  if (const int32_t slot = SlotOf(equipSlot); slot >= 0) ChangeAttachment(slot, {});
}
Ptr<GameObject> Actor::WeaponObject(int32_t slot) const {
  // Reads Weapons without a check, so the slot must be 0 or 1, as the callers here make sure.
  const WeaponType type = look_.Weapons[slot].Type;
  return type == WeaponType::None ? nullptr : type == WeaponType::Part ? FindPart(slot) : FindAttachment(slot);
}

Ptr<GameObject> Actor::FindBone(std::string_view name) const {
  const auto bones = wears_->Bones();
  if (!bones || name.empty()) return nullptr;
  if (const auto bone = bones->Bone(name)) return bone;
  // Second try with the other spelling: "Bip01 Head" becomes "Bip001 Head". Names without "Bip01"
  // get no second try.
  return Contains(name, "Bip01") ? bones->Bone(Replace(name, "Bip01", "Bip001")) : nullptr;
}
Ptr<GameObject> Actor::ModelTransform(std::string_view bone) const {
  const auto found = FindBone(bone);
  // A bone of the root goes before a dummy of the same name.
  return found || !dummies_ ? found : dummies_->Find(bone);
}
Ptr<GameObject> Actor::ModelRoot() const { return wears_->Root.Object(); }
Ptr<GameObject> Actor::FocusTransform() const {
  const auto head = FindBone(kHeadBone);
  // Still null if there is no root yet.
  return head ? head : ModelRoot();
}
Ptr<GameObject> Actor::HitDummyTr() const {
  const auto bone = FindBone(look_.HitDummy);
  // Falls back to what the actor stands in, not to the actor itself.
  return bone ? bone : Object().Parent();
}
Ptr<GameObject> Actor::SoundDummyTr() const {
  // Unlike the hit dummy, no name gives null here; a name without a bone gives the actor's parent.
  return look_.SoundDummy.empty() ? nullptr : FindBone(look_.SoundDummy) ? FindBone(look_.SoundDummy) : Object().Parent();
}

Ptr<Animator> Actor::ModelController() const { return ModelRoot() ? ModelRoot()->GetComponent<Animator>() : nullptr; }
Ptr<AnimationEventBehaviour> Actor::ModelControllerBehavior() const {
  return ModelRoot() ? ModelRoot()->GetComponent<AnimationEventBehaviour>() : nullptr;
}

void Actor::ActiveDummyNodeEffect(bool active) {
  // Reaches particles anywhere below the actor, but leaves inactive ones on their layer.
  for (Particles* each : Object().GetComponentsBelow<Particles>())
    if (each->IsActive()) each->Object().Layer = active ? kMovieLayer : kHiddenLayer;
}

// The face.

Ptr<ActorFace> Actor::Face() const {
  const auto head = wears_->Attachments[Wears::kFace].Object();
  return head ? head->GetComponent<ActorFace>() : nullptr;
}
void Actor::EnableBlink(bool enable) {
  // The switch is kept by the head's face, so without a face the call has no effect and isn't made
  // up for later.
  if (const auto face = Face()) face->enableBlink = enable;
}
void Actor::Freeze(bool isFrozen) {
  if (const auto face = Face()) face->pauseBlink = isFrozen;
}
void Actor::ShowFace(const IES::IESClass& row) {
  // A missing column gives 1, the usual look. ActorFace reads these indices in its next
  // LateUpdate.
  faceEyeIndex = row.GetIntOrDefault("Eye", 1);
  faceEyebrowIndex = row.GetIntOrDefault("Eyebrow", 1);
  faceMouthIndex = row.GetIntOrDefault("Mouth", 1);
}
void Actor::ResetFaceLook() {
  // With the eyes at 1 they count as usual, which blinking needs besides the switch.
  faceEyeIndex = faceEyebrowIndex = faceMouthIndex = 1;
  EnableBlink(true);
}
