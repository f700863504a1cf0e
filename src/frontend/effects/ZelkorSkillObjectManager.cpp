#include "frontend/effects/ZelkorSkillObjectManager.h"

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/actors/Actor.h"
#include "frontend/effects/ZelkorSkillObject.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "wire/Packet/Message/Combat.h"

using engine::GameObject, engine::Live, engine::Vector3;

namespace ZelkorSkillObjectManager {
namespace {

constexpr size_t kMost = 16;
Live<GameObject> root;

std::vector<ZelkorSkillObject*> All() { return root ? root->GetComponentsBelow<ZelkorSkillObject>() : std::vector<ZelkorSkillObject*>(); }

Ptr<ZelkorSkillObject> Find(int32_t handle) {
  for (ZelkorSkillObject* object : All())
    if (object->Shows(handle)) return object;
  return nullptr;
}

// Null if all are in use.
Ptr<ZelkorSkillObject> Take() {
  if (!root) root = &GameObject::Create("ZelkorSkillObjectManager");
  const auto all = All();
  for (ZelkorSkillObject* object : all)
    if (!object->Object().Active()) {
      object->Object().Active(true);
      return object;
    }
  if (all.size() >= kMost) return nullptr;
  GameObject& object = GameObject::Create("SkillObject", root.get());
  object.Layer = 8;
  return &object.AddComponent<ZelkorSkillObject>();
}

void Show(const ClientLib::SkillObjectInfo& info, Ptr<Actor> caster, Ptr<Actor> target, Vector3 start, Vector3 ground) {
  if (!info.IESClass) return;
  const auto events = ovkSkillObject::EventManager::GetEventList(info.IESClass->GetStringOrDefault("EventName"));
  if (!events || !events->IsExistedEffect()) return;
  if (const auto object = Take()) object->InitSkillEvent(info, events, caster, target, start, ground);
}

}  // namespace

void SpawnedSkillObject(Vector3 start, Vector3 ground, int32_t handle) {
  const auto object = client().SkillObjectManager->FindSkillObject(handle);
  if (!object || Find(handle)) return;
  const auto actorOf = [](int32_t owner) -> Ptr<Actor> {
    const auto agent = FieldObjectGenerator::GetAgent(owner);
    return agent ? agent->actor.get() : nullptr;
  };
  Show(object->Info, actorOf(object->Info.OwnerHandle), actorOf(object->Info.TargetHandle), start, ground);
}

void SpawnedSkillObject(const IES::IESClass& row, Ptr<Actor> caster, Ptr<Actor> target, Vector3 start, Vector3 ground) {
  Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED spawned;
  spawned.classId = row.ClassId(), spawned.handle = -1;
  spawned.remainLifeTime = static_cast<decltype(spawned.remainLifeTime)>(row.GetOrDefault("LifeTime"));
  Show(ClientLib::SkillObjectInfo(spawned), caster, target, start, ground);
}

void RemoveByHandle(int32_t handle) {
  const auto object = Find(handle);
  if (object && object->MoveType() != "arrive") object->Disable();
}
void DisableSkillObjects() {
  for (ZelkorSkillObject* object : All()) object->Disable();
}

}  // namespace ZelkorSkillObjectManager
