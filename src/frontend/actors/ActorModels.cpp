#include "frontend/actors/Actor.h"

bool Actor::IsInRootLoadingOperation() const { return false; }
bool Actor::IsInControllerLoadingOperation() const { return false; }
bool Actor::IsInLoadingOperation() const { return false; }
void Actor::ChangeRoot(const Str&, float, const Str&, const Str&) {}
void Actor::ChangeController(const Str&, bool) {}
void Actor::ChangePart(int32_t, const Str&) {}
void Actor::ChangeAttachment(int32_t, const AttachmentInfo&) {}
void Actor::ChangeEffect(int32_t, const AttachmentInfo&) {}
void Actor::ChangeWeaponEffect(int32_t, const Str&) {}
void Actor::ChangeHead(const Str&) {}
void Actor::AttachModel(const Str&, const Str&, engine::Vector3) {}
void Actor::DetachModel() {}
Ptr<engine::GameObject> Actor::FindAttachment(int32_t) const { return nullptr; }
Ptr<engine::GameObject> Actor::FindPart(int32_t) const { return nullptr; }
void Actor::DetachAttachment(int32_t) {}
Ptr<engine::GameObject> Actor::ModelTransform(std::string_view) const { return nullptr; }
Ptr<engine::GameObject> Actor::ModelRoot() const { return nullptr; }
Ptr<engine::GameObject> Actor::FocusTransform() const { return nullptr; }
Ptr<engine::GameObject> Actor::HitDummyTr() const { return nullptr; }
Ptr<engine::GameObject> Actor::SoundDummyTr() const { return nullptr; }
void Actor::SetAttachedDummyModelTransforms(Ptr<engine::Figure>) {}
Ptr<engine::Animator> Actor::ModelController() const {
  return Object().GetComponentsBelow<engine::Animator>().empty() ? nullptr : Object().GetComponentsBelow<engine::Animator>().front();
}
Ptr<AnimationEventBehaviour> Actor::ModelControllerBehavior() const { return nullptr; }
void Actor::ActiveDummyNodeEffect(bool) {}
