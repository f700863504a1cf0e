// A skill without any values except those that a test overrides.
#pragma once

#include "rules/GameCommon/SkillData.h"
#include "zone/Contracts/ISkillData.h"

struct StandInSkill : ZoneServerLib::Contracts::ISkillData {
  int32_t ClassId() const override { return 7; }
  Str ClassName() const override { return "Slash"; }
  Str Group() const override { return {}; }
#define SKILL_NUMBER(Type, Name) \
  Type Name() override { return {}; }
#include "zone/Contracts/SkillNumbers.def"
};
