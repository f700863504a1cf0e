// Cooldowns that several skills or items share: all that name the same group wait for one
// clock. Times are in seconds on the owner's clock.
#pragma once

#include "base/Dict.h"
#include "base/Ptr.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"
#include "rules/GameCommon/Fwd.h"

namespace GameCommon {

class CooldownGroupManager;

class ICooldownInstance {
 public:
  virtual double LastUsageTime() const = 0;
  virtual double CooldownTime() const = 0;
  virtual ECooldownActivateType CooldownActivateType() const = 0;
  // The live object of the skill or item. Its "CooldownGroup" names the group; without one it has a group of its own.
  virtual const IES::IPropertyView& CooldownProperties() const = 0;
  virtual const IES::IIESEntity& CooldownEntity() const = 0;
  // The manager with which it is registered.
  Ptr<CooldownGroupManager> CooldownGroupMgr;

 protected:
  ~ICooldownInstance() = default;
};

class CooldownGroupManager {
 public:
  // Takes the instance's times for its group.
  void Add(ICooldownInstance& inst);
  // Starts the cooldown. Without a length, the instance's "CooldownTime" is taken. Does nothing for null and for unknown groups.
  void SetCooldownStamp(Ptr<const ICooldownInstance> inst, double curTime);
  void SetCooldownStamp(Ptr<const ICooldownInstance> inst, double curTime, double cooldown);
  // The time left, 0 for unknown groups.
  double GetRestCooldown(const ICooldownInstance& inst, double curTime) const;
  double GetRestCooldown(std::string_view skillName, double curTime) const;
  // The class id of the group's first instance, or 0.
  int32_t GetClassId(std::string_view name) const;
  // Class id to the whole seconds left, for groups with at least one.
  Dict<int32_t, int32_t> GetRemainCooldownList(double curTime) const;
  void Clear() { groups_.clear(); }

 private:
  struct CooldownTimeChecker {
    int32_t ClassId = 0;
    double NextUsableTime = 0, LastUsageTime = 0;
  };
  OrderedMap<Str, CooldownTimeChecker> groups_;
};

}  // namespace GameCommon
