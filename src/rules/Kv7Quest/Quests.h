// How a quest's row names its trigger, its targets and its conditions.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace Kv7Quest {

namespace PropertyLoader {

// "trigger" holds for all characters, else "trigger_job" for some categories of jobs. Without
// either it is the empty text.
Str GetTrigger(const IES::IESClass& quest, const Str& jobCategory);
// The default stands for a missing value only: a "trigger" that is no number is 0.
int32_t GetTriggerInt(const IES::IESClass& quest, const Str& jobCategory, int32_t defaultValue);
Seq<Str> GetTargetNames(const IES::IESClass& quest);

}  // namespace PropertyLoader

namespace ConditionChecker {

// Whether it can start at any time: a "Job" or a region alone is no condition.
bool HasNoCondition(const IES::IESClass& baseClass);

}  // namespace ConditionChecker
}  // namespace Kv7Quest
