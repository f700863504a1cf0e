// One entry of an aggro table.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::AI::Component {

struct TargetInfo final {
  struct Exchange {
    double recent = 0, time = 0, total = 0;
  };

  const int32_t handle;
  Exchange damage, damageTaken;  // dealt by the table's owner, and by the target; times in the owner's seconds
  double aggro = 0;
  bool isAbleTargeting = false, isAlive = false;  // as of the table's last update

  explicit TargetInfo(int32_t targetHandle) : handle(targetHandle) {}

  int32_t Handle() { return handle; }
  double RecentDamage() { return damage.recent; }
  double RecentDamageTaken() { return damageTaken.recent; }
  double RecentDamageTime() { return damage.time; }
  double RecentDamageTakenTime() { return damageTaken.time; }
  double TotalDamage() { return damage.total; }
  double TotalDamageTaken() { return damageTaken.total; }
  double Aggro() { return aggro; }
  bool IsAbleTargeting() { return isAbleTargeting; }
};

}  // namespace ZoneServerLib::AI::Component
