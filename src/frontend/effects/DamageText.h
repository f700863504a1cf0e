// Numbers and signs that rise from an agent that was struck or healed, in the field's window.
#pragma once

#include "base/Str.h"
#include "engine/Scene.h"
#include "rules/GameCommon/Enums.h"

struct DamageNumber {
  int32_t Value = 0;  // damage is negative
  engine::Color Tint;
  float Size = 1, SignSize = 1, Speed = 1;
  engine::Vector3 Place;  // in the world: it stays over it
  GameCommon::HitType Type{};
  Str DefenderAttribute = "", ActionType = "";
};

// False if 50 are shown already, or if there is no field.
bool ShowNumber(const DamageNumber& number);
void ShowNumbers(bool areShown);
