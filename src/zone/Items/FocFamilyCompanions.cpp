/*
 * Holds the family's companions as shared objects and remembers the handle of the one that is with
 * the player. Load and Add turn the service's records into objects through Make, and packets tell
 * the client of additions and removals. The equipped companion is looked up by its handle each
 * time, so a handle without a companion simply counts as none. ChangeCompanionStatus is where a
 * request swaps one companion for another; map messages go to the equipped one alone, while
 * updates go to the whole list.
 */
#include "zone/Items/FocFamilyCompanions.h"

#include <algorithm>

#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Contracts/ActionId.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;
using NonFieldObject::CompanionInstance;

FocFamilyCompanions::FocFamilyCompanions() = default;
FocFamilyCompanions::~FocFamilyCompanions() = default;

// The list.

FocFamilyCompanions::CompanionPtr FocFamilyCompanions::FindBy(auto has) const {
  // Returns a shared pointer, so a companion that is erased from the list stays alive while the
  // caller works with it.
  const auto found = std::ranges::find_if(companions_, has);
  return found == companions_.end() ? nullptr : *found;
}
FocFamilyCompanions::CompanionPtr FocFamilyCompanions::Get(int32_t handle) const {
  return FindBy([&](const auto& companion) { return companion->Handle() == handle; });
}
Ptr<CompanionInstance> FocFamilyCompanions::Find(int32_t handle) { return Get(handle).get(); }
Ptr<CompanionInstance> FocFamilyCompanions::Find(std::string_view companionName) {
  return FindBy([&](const auto& companion) { return companion->ClassName() == companionName; }).get();
}

FocFamilyCompanions::CompanionPtr FocFamilyCompanions::Make(const DbCompanionInfo& info) {
  // Also appends to companions_, so callers must not add the result again. A class that isn't in
  // the table is logged and gives null, and the other records still load.
  if (const auto row = IES::IESTableManager::GetClass("Companion", info.ClassId))
    return companions_.emplace_back(std::make_shared<CompanionInstance>(*Parent(), *row, info));
  const auto client = Parent()->Client();
  Logger::Log::Error("CompanionFactory", "[{0}]{1} - LoadInstance - Not Found Companion Class : {2}", client ? client->FamilyName() : Str(),
                     client ? client->CharacterName : Str(), info.ClassId);
  return nullptr;
}

void FocFamilyCompanions::Load(const Seq<DbCompanionInfo>& companions) {
  companions_.clear();
  const auto self = IES::GUIDGroup::GetGUID(Parent()->Handle());
  // A copy, because the status may be changed below without touching the service's record.
  for (DbCompanionInfo info : companions) {
    // Without a GUID for the player's handle no companion follows, and the whole list gets the
    // status None.
    const bool follows = self && info.FollowCharIdx == self->Value;
    if (!follows) info.Status = static_cast<int16_t>(ECompanionStatus::None);
    const auto companion = Make(info);
    if (companion && follows) equipCompanionHandle_ = companion->Handle();
  }
  if (auto sync = Parent()->Synchronize()) sync->UpdateEquipmentCompanion(*this);
}

void FocFamilyCompanions::Add(const Seq<DbCompanionInfo>& companions) {
  PKS_ZC_FAMILY_COMPANION_ADD_LIST list;
  for (const DbCompanionInfo& info : companions) {
    // The service identifies companions by class.
    if (const auto held = FindBy([&](const auto& companion) { return companion->ClassId() == info.ClassId; })) {
      Logger::Log::Error("FocFamilyCompanions", "duplicate companion handles. {0}", held->Handle());
    } else if (const auto companion = Make(info)) {
      list.Objects.Add(*companion->GetAddPacket(true));
    }
  }
  Parent()->SendPacket(list);
}

void FocFamilyCompanions::OnEnterWorld() {
  if (companions_.empty()) return;
  PKS_ZC_FAMILY_COMPANION_ADD_LIST list;
  // Marks the list as the full one on entering; Add leaves the flag at its default.
  list.Loaded = true;
  for (const auto& companion : companions_) list.Objects.Add(*companion->GetAddPacket(true));
  Parent()->SendPacket(list);
}

void FocFamilyCompanions::LoadDbInfo(const DbCompanionInfo& info) {
  if (const auto held = FindBy([&](const auto& companion) { return companion->ClassId() == info.ClassId; })) held->LoadDbInfo(info);
}

void FocFamilyCompanions::Remove(const std::vector<CompanionPtr>& companions) {
  PKS_ZC_FAMILY_COMPANION_REMOVE_LIST list;
  for (const auto& companion : companions) {
    // Has to come before the companion leaves the list. The handle isn't reset, but Get finds
    // nothing for it afterwards, so EquipCompanion gives null.
    if (companion->Handle() == equipCompanionHandle_) companion->OnChangeStatus(ECompanionStatus::None);
    std::erase(companions_, companion);
    list.Handles.Add(companion->Handle());
  }
  Parent()->SendPacket(list);
}
bool FocFamilyCompanions::Remove(int32_t handle) {
  const auto companion = Get(handle);
  if (companion) Remove(std::vector{companion});
  return bool(companion);
}
// Passes a copy: Remove erases from companions_ while it walks through its argument, and would
// otherwise change the list under its own loop.
void FocFamilyCompanions::CleanUpCompanions() { Remove(std::vector(companions_)); }

void FocFamilyCompanions::OnDispose() { companions_.clear(); }

// The equipped companion.

void FocFamilyCompanions::ChangeCompanionStatus(int32_t handle, ECompanionStatus nextStatus) {
  const auto companion = Get(handle);
  // A request that isn't allowed is dropped without an answer, before anything has changed.
  if (!companion || !Parent()->IsAbleToUseCompanion()) return;
  if (nextStatus == ECompanionStatus::Ride) {
    auto stances = Parent()->StanceManager();
    if (!stances || !stances->HasEquipInfoStance(true)) return;
  }
  // One action id covers both changes, the old companion's dismissal and the new one's status.
  const Str actionId = NewActionId();
  const auto previous = Get(equipCompanionHandle_);
  // The old companion goes first, whatever the new status is: with 7 equipped, a request of None
  // for 9 sets both to None and leaves the handle at 0.
  if (previous && previous != companion) previous->ChangeStatus(actionId, ECompanionStatus::None, true);
  companion->ChangeStatus(actionId, nextStatus, false);
  equipCompanionHandle_ = nextStatus == ECompanionStatus::None ? 0 : handle;
  // Comes last, as it is given this component and should find the new handle in it.
  if (auto sync = Parent()->Synchronize()) sync->SyncEquipmentCompanion(*this);
}

void FocFamilyCompanions::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  const auto companion = Get(equipCompanionHandle_);
  if (!companion) return;
  if (msgId == ServerMsg::enteredMap) companion->EnterMap();
  if (msgId == ServerMsg::leavingmap) companion->LeftMap();
}

void FocFamilyCompanions::OnUpdate(double elapsedTime) {
  // Runs over the list itself, so a companion's OnUpdate must not add or remove companions.
  for (const auto& companion : companions_) companion->OnUpdate();
}

}  // namespace ZoneServerLib::Components::Family
