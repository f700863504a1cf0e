/*
 * Answers what the player wears, practises and can use from three containers: item handles by
 * slot, a list of jobs, and abilities by handle. Slots hold handles rather than items, so an item
 * is recognised by its Handle. The present job isn't stored; it is looked up by the player's job
 * name at each call. All three containers are emptied together when more than a zone has ended.
 */
#include "client/Account/Character.h"

#include <algorithm>

#include "client/Account/ItemInstance.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"

namespace ClientLib {

int32_t Character::SlotOf(Ptr<ItemInstance> item) const {
  if (!item || !item->CanEquip()) return -1;
  for (const auto& [slot, handle] : equipSlots_)
    if (handle == item->Handle) return slot;
  return -1;
}

int32_t Character::FreeSlotFor(Ptr<ItemInstance> item) const {
  if (!item || !item->CanEquip()) return -1;
  // Both ends of the range count: for slots 3 to 5 with 3 and 4 taken the result is 5.
  for (int32_t slot = item->EquipSlotRange.min; slot <= item->EquipSlotRange.max; ++slot)
    if (!equipSlots_.contains(slot)) return slot;
  return -1;
}

void Character::RemoveJob(int32_t handle) {
  std::erase_if(jobs_, [=](const auto& job) { return job->Handle == handle; });
}

Ref<JobInstance> Character::FindJob(int32_t handle) const {
  const auto found = std::ranges::find(jobs_, handle, [](const auto& job) { return job->Handle; });
  return found == jobs_.end() ? nullptr : *found;
}

Ptr<JobInstance> Character::Job() const {
  // Without a player the name stays empty and the result is null, even if jobs are loaded.
  const Str name = client_.Player ? client_.Player->JobName() : Str();
  if (name.empty()) return nullptr;
  const auto found = std::ranges::find_if(jobs_, [&](const auto& job) { return job->ClassName() == name; });
  return found == jobs_.end() ? nullptr : Ptr<JobInstance>(*found);
}

void Character::SetAbility(int32_t handle, const Ref<AbilityInstance>& ability) {
  if (ability) {
    abilities_[handle] = ability;
  } else {
    abilities_.Remove(handle);
  }
}

Ptr<AbilityInstance> Character::FindAbility(std::string_view className) const {
  for (const auto& [handle, ability] : abilities_)
    if (ability->ClassName() == className) return ability;
  return nullptr;
}

void Character::Forget(Ended what) {
  if (what == Ended::Zone) return;
  equipSlots_.clear();
  jobs_.clear();
  abilities_.clear();
}

}  // namespace ClientLib
