/*
 * Keeps one clock per cooldown group and works out from it how long the group still has to wait.
 * Instances are resolved to their group's name, and stamps and queries then find the clock by that
 * name. An instance must be added before a stamp can reach its group, since stamping creates none.
 * Nothing ticks here: the time left is computed from the curTime that the caller passes in.
 */
#include "rules/GameCommon/CooldownGroupManager.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/IPropertyView.h"

namespace GameCommon {
namespace {

// The fallback is the class name, so two instances of the same class share a clock even without
// the property.
Str GroupOf(const ICooldownInstance& inst) {
  const IES::IPropertyView& properties = inst.CooldownProperties();
  return properties.ContainsKey("CooldownGroup") ? properties.GetStringOrDefault("CooldownGroup") : inst.CooldownEntity().ClassName();
}

}  // namespace

void CooldownGroupManager::Add(ICooldownInstance& inst) {
  // An existing group keeps the ClassId of its first instance, but its times are overwritten by
  // whoever is added last. If the group is blocked until 20 and an instance last used at 10 with a
  // cooldown of 5 joins, NextUsableTime becomes 15.
  CooldownTimeChecker& group = *groups_.TryAdd(GroupOf(inst), CooldownTimeChecker{inst.CooldownEntity().ClassId()}).first;
  group.LastUsageTime = inst.LastUsageTime();
  group.NextUsableTime = inst.LastUsageTime() + inst.CooldownTime();
  // Clear() drops the groups but leaves this pointer set in the instances.
  inst.CooldownGroupMgr = this;
}

void CooldownGroupManager::SetCooldownStamp(Ptr<const ICooldownInstance> inst, double curTime) {
  // The null check is needed here too, as the properties are read before the other overload can
  // test the pointer.
  if (inst) SetCooldownStamp(inst, curTime, inst->CooldownProperties().GetOrDefault("CooldownTime"));
}

void CooldownGroupManager::SetCooldownStamp(Ptr<const ICooldownInstance> inst, double curTime, double cooldown) {
  CooldownTimeChecker* group = inst ? groups_.Find(GroupOf(*inst)) : nullptr;
  if (!group) return;
  group->NextUsableTime = curTime + cooldown;
  group->LastUsageTime = curTime;
}

double CooldownGroupManager::GetRestCooldown(const ICooldownInstance& inst, double curTime) const {
  return GetRestCooldown(GroupOf(inst), curTime);
}

double CooldownGroupManager::GetRestCooldown(std::string_view skillName, double curTime) const {
  const CooldownTimeChecker* group = groups_.Find(skillName);
  // NextUsableTime stays in the past once the cooldown has run out, hence the floor at 0.
  return group ? std::max(0.0, group->NextUsableTime - curTime) : 0;
}

int32_t CooldownGroupManager::GetClassId(std::string_view name) const {
  const CooldownTimeChecker* group = groups_.Find(name);
  return group ? group->ClassId : 0;
}

Dict<int32_t, int32_t> CooldownGroupManager::GetRemainCooldownList(double curTime) const {
  Dict<int32_t, int32_t> remaining(base::empty);
  for (const auto& [name, group] : groups_) {
    if (const int32_t seconds = ToInt(group.NextUsableTime - curTime); seconds >= 1) remaining.Set(group.ClassId, seconds);
  }
  return remaining;
}

}  // namespace GameCommon
