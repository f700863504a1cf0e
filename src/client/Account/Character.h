// The equipment of the player's character, and its jobs and abilities.
#pragma once

#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/Account/CharacterInstances.h"
#include "client/Session/Subject.h"

namespace ClientLib {

class Character final : public Subject {
 public:
  using Subject::Subject;

  // Item handles by slot.
  const OrderedMap<int32_t, int32_t>& EquipSlots() const { return equipSlots_; }
  void Equip(int32_t slot, int32_t itemHandle) { equipSlots_[slot] = itemHandle; }
  void Unequip(int32_t slot) { equipSlots_.Remove(slot); }
  // The slot that the item is worn in, and the lowest free one that it fits into; -1 if there is none.
  int32_t SlotOf(Ptr<ItemInstance> item) const;
  int32_t FreeSlotFor(Ptr<ItemInstance> item) const;

  const std::vector<Ref<JobInstance>>& Jobs() const { return jobs_; }
  void AddJob(const Ref<JobInstance>& job) { jobs_.push_back(job); }
  void RemoveJob(int32_t handle);
  // Null if there is none.
  Ref<JobInstance> FindJob(int32_t handle) const;
  // The one that the player practises now, or null.
  Ptr<JobInstance> Job() const;

  const OrderedMap<int32_t, Ref<AbilityInstance>>& Abilities() const { return abilities_; }
  // Null takes it away.
  void SetAbility(int32_t handle, const Ref<AbilityInstance>& ability);
  Ptr<AbilityInstance> FindAbility(std::string_view className) const;

  void Forget(Ended what) override;

 private:
  OrderedMap<int32_t, int32_t> equipSlots_;
  std::vector<Ref<JobInstance>> jobs_;
  OrderedMap<int32_t, Ref<AbilityInstance>> abilities_;
};

}  // namespace ClientLib
