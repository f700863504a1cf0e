// One entry of an aggro table.
#pragma once

#include "zone/Contracts/ITargetInfo.h"

namespace ZoneServerLib::AI::Component {

struct TargetInfo final : ITargetInfo {
  struct Exchange {
    double recent = 0, time = 0, total = 0;
  };

  const int32_t handle;
  Exchange damage, damageTaken;  // by the table's owner, from the target; times in the owner's seconds
  double aggro = 0;
  bool isAbleTargeting = false, isAlive = false;  // when the table last looked

  explicit TargetInfo(int32_t targetHandle) : handle(targetHandle) {}

  int32_t Handle() override { return handle; }
  double RecentDamage() override { return damage.recent; }
  double RecentDamageTaken() override { return damageTaken.recent; }
  double RecentDamageTime() override { return damage.time; }
  double RecentDamageTakenTime() override { return damageTaken.time; }
  double TotalDamage() override { return damage.total; }
  double TotalDamageTaken() override { return damageTaken.total; }
  double Aggro() override { return aggro; }
  bool IsAbleTargeting() override { return isAbleTargeting; }
};

}  // namespace ZoneServerLib::AI::Component
