// The field objects in view, and the player's own.
#include <algorithm>

#include "base/Numbers.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/DungeonModel.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/Movement.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/PlaySeqLog.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjects.h"
#include "client/World/Follower.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

// Objects.

Ptr<FieldObject> Client::GetFieldObject(int32_t handle) const {
  // Handle 0 stands for no object, so it gives null without a search.
  const auto* fo = handle ? objects_.Find(handle) : nullptr;
  return fo ? Ptr<FieldObject>(*fo) : nullptr;
}

// Walks the list in its order and gives the first match; the player's own object is tested like
// the others if it is listed.
Ptr<FieldObject> Client::GetFieldObject(const Func<bool(FieldObject&)>& predicate) const {
  for (const auto& [handle, fo] : objects_)
    if (predicate(*fo)) return fo;
  return nullptr;
}

void Client::AddFieldObject(const Ref<FieldObject>& fo) { objects_.Add(fo->Handle, fo); }

void Client::RemoveFieldObject(int32_t handle) {
  const auto* found = handle ? objects_.Find(handle) : nullptr;
  if (!found) return;
  // `found` points into the map and is no use after the removal, so the object is held by a
  // reference of its own. OnRemove and Dispose run while it can still be found by its handle.
  const Ref<FieldObject> fo = *found;
  fo->OnRemove();
  fo->Dispose();
  objects_.Remove(handle);
}

Ptr<Follower> Client::GetFollower(int32_t handle) const {
  const auto* fo = handle ? followers_.Find(handle) : nullptr;
  return fo ? Ptr<Follower>(*fo) : nullptr;
}

void Client::AddFollower(const FollowerInfo& info) {
  // The owner must be in the list already, so a follower that is announced before its owner is
  // dropped. A second one with the same handle is ignored, and the first stays.
  if (info.Handle == 0 || !GetFieldObject(info.OwnerHandle) || followers_.contains(info.Handle)) return;
  followers_.Add(info.Handle, Follower::CreateInstance(*this, info));
}

void Client::RemoveFollower(int32_t handle) {
  const auto* found = handle ? followers_.Find(handle) : nullptr;
  if (!found) return;
  const Ref<Follower> fo = *found;
  fo->Dispose();
  followers_.Remove(handle);
}

void Client::ClearFieldObjects() {
  // The loop walks a copy, so OnRemove and Dispose may change the real list without upsetting it,
  // and the copy's references keep each object alive until the loop ends.
  for (const auto& [handle, fo] : OrderedMap(objects_)) {
    fo->OnRemove();
    fo->Dispose();
  }
  objects_.clear();
}

void Client::ClearFollowers() {
  for (const auto& [handle, fo] : OrderedMap(followers_)) fo->Dispose();
  followers_.clear();
}

// The list holds plain pointers and doesn't keep its objects alive: an object must be unregistered
// before it is destroyed, or UpdateCollider would use a dangling pointer.
void Client::RegisterActiveCollider(FieldObject& c) {
  if (c.ContainsKey(PropNames::ColliderType)) ActiveColliderList.push_back(&c);
}
// Removes every entry for the object, should it have been registered twice, and does nothing if
// there is none.
void Client::UnregisterActiveCollider(FieldObject& c) { std::erase(ActiveColliderList, &c); }

// The player.

Subscription Client::OnChangePlayer(Func<void(const Ref<FieldObject>&)> handler) {
  // A late subscriber is told of the present player at once, so it needn't ask for it separately.
  if (Player) handler(Player);
  return onChangePlayer_.Subscribe(std::move(handler));
}

// Needs Player, Character and Movement to be set, as they are used without a test. Only the job
// may be null, and then no job name is set.
void Client::OnChangedPlayer() {
  Movement->Begin(*Player);
  PlaySeqLog::SetGlobalContent("Player_Name", Player->Name);
  PlaySeqLog::SetGlobalContent("Player_Level", std::to_string(Player->Level()));
  PlaySeqLog::SetGlobalContent("Player_Exp", std::to_string(Player->GetIntOrDefault("Exp")));
  PlaySeqLog::SetGlobalContent("Player_OverAllPoint", std::to_string(Player->GetIntOrDefault("OverAllPoint")));
  if (const auto job = Character->Job()) PlaySeqLog::SetGlobalContent("Player_JobName", job->ClassName());
  Player->InitPathAgent(Player->Position());
}

// The player must not be null. A change of either slot property only raises a flag on the item
// inventory; the slots aren't counted here.
void Client::SetPlayer(const Ref<FieldObject>& fo) {
  Player = fo;
  playerProperties_ = Player->PropertyValueChanged().Subscribe([this](Sym key, const IESProperty&, const IESProperty&) {
    if (key.view() == "MaxInventorySlot" || key.view() == "RewardInventorySlot") ItemInventory->MaxSlotChangeDetection = true;
  });
}

void Client::ZoneId(int32_t value) {
  // The old id has to be saved before it is overwritten: going from zone 5 to 7 leaves 5 here.
  // Setting 7 again makes both 7.
  LastSyncZoneIdOfPlayer = zoneId_;
  zoneId_ = value;
}

// Lists of field objects.

std::vector<Ptr<FieldObject>> GetAvailableFieldObjects(const Client& client) {
  std::vector<Ptr<FieldObject>> found;
  for (const auto& [handle, fo] : client.GetFieldObjectList())
    if (!fo->IsMyPlayer() && fo->IdSpace() != "Warp" && fo->IdSpace() != "Item" && fo->IsAlive()) found.push_back(fo);
  return found;
}

namespace {

// Calls `visit` for each object that passes until it gives false.
template <class Visit>
void ForEachAliveByRelation(const Client& client, Util::Vec2 center, const Str& relation, double range, const char* caller, Visit visit) {
  // The row has a yes-or-no column for each relation, found by the relation's name.
  const auto allowed = IES::IESTableManager::GetClass("RelationGroup", relation);
  for (const auto& [handle, fo] : client.GetFieldObjectList()) {
    // The range counts from the object's edge: with a radius of 1 and a range of 5, a centre 6
    // away still passes and one 6.5 away doesn't.
    if (!fo->ContainsKey(PropNames::Faction) || fo->Position().DistanceTo(center) > fo->Radius() + range) continue;
    // An unknown relation is reported only when an object with a faction is in range, and the
    // return keeps it to one message per call.
    if (!allowed) {
      Logger::Log::Error(caller, "Invalid Data - SkillRelation:{0}", relation);
      return;
    }
    if (allowed->GetBoolOrDefault(EnumName(fo->RelationWithPlayer())) && fo->IsAlive() && !visit(fo)) return;
  }
}

}  // namespace

// Gives the first match in the list's order, which needn't be the nearest: the visitor stops the
// walk by returning false.
Ptr<FieldObject> GetAliveFieldObjByRelation(const Client& client, Util::Vec2 center, const Str& relation, double range) {
  Ptr<FieldObject> found;
  ForEachAliveByRelation(client, center, relation, range, "GetAliveFieldObjByRelation", [&](Ptr<FieldObject> fo) {
    found = fo;
    return false;
  });
  return found;
}

std::vector<Ptr<FieldObject>> GetAliveFieldObjsByRelation(const Client& client, Util::Vec2 center, const Str& relation, double range) {
  std::vector<Ptr<FieldObject>> found;
  ForEachAliveByRelation(client, center, relation, range, "GetAliveFieldObjsByRelation", [&](Ptr<FieldObject> fo) {
    found.push_back(fo);
    return true;
  });
  return found;
}

Ptr<FieldObject> GetFieldObjectHavingAggro(const Client& client, int32_t aggroTargetHandle) {
  return client.GetFieldObject([=](FieldObject& fo) { return fo.GetIntOrDefault(PropNames::AggroTarget) == aggroTargetHandle; });
}

// Class id 0 means none. The id space is compared too, so an object of another kind with the same
// class id doesn't match.
Ptr<FieldObject> FindStaticNpc(const Client& client, int32_t classId) {
  if (classId == 0) return nullptr;
  return client.GetFieldObject([=](FieldObject& fo) { return fo.ClassId() == classId && fo.IdSpace() == "StaticNpc"; });
}

}  // namespace ClientLib
