// One entry of an aggro table. Damage is what the target did to the owner; what it took is "taken".
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ITargetInfo {
 public:
  virtual int32_t Handle() { return {}; }
  virtual double RecentDamage() { return {}; }
  virtual double RecentDamageTaken() { return {}; }
  virtual double RecentDamageTime() { return {}; }
  virtual double RecentDamageTakenTime() { return {}; }
  virtual double TotalDamage() { return {}; }
  virtual double TotalDamageTaken() { return {}; }
  virtual double Aggro() { return {}; }
  virtual bool IsAbleTargeting() { return {}; }

 protected:
  ~ITargetInfo() = default;
};

}  // namespace ZoneServerLib::Contracts
