// How the device's battery is shown.
#pragma once

#include <cmath>

#include "engine/Device/Device.h"

struct BatteryLook {
  const engine::Device::PowerState State = engine::Device::Power();
  const float Level = std::abs(engine::Device::Battery());  // 0 to 1
  const bool IsCharging = State == engine::Device::PowerState::Charging || State == engine::Device::PowerState::Full;
  // Else what was shown stays.
  const bool IsKnown = IsCharging || State == engine::Device::PowerState::Discharging;
  const bool IsLow = Level < 0.25f;
};
