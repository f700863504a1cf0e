// What the screens of the family's house say of furniture, food and tasks.
#pragma once

#include <utility>
#include <vector>

#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace BarrackUIUtil {

// Furniture: its kind and size ("Bed 2x3"), and what it does. Without a level, the first one counts.
Str GetDescription(const IES::IESClass& furniture, Ptr<const IES::IESClass> level = nullptr);
Str GetFurnitureWHD(const IES::IESClass& furniture);
Str GetFurnitureDescription(const IES::IESClass& furniture, Ptr<const IES::IESClass> level = nullptr);
Ptr<IES::IESClass> GetFirstLevelClass(const IES::IESClass& furniture);

// Some furniture gives a bonus to whoever has it.
Str GetPremiumBuffInfoForShop(const IES::IESClass& furniture, Ptr<const IES::IESClass> level = nullptr);
// All bonuses that the family has, a line each.
Str GetPremiumFunitureBuffString();
// How one more piece would change its bonus.
Str GetPremiumFunitureFirstLevelBuffInfo(const IES::IESClass& furniture);

// The family's food, which tasks and dishes take, as class ids of "FamilyItem".
inline constexpr int32_t kGrain = 31001, kFruits = 31011, kMeat = 31021;
// How much of it there is; 0 for what is no food.
int32_t GetBarrackTaskCost(int32_t classId);
inline int32_t GetGrainValue() { return GetBarrackTaskCost(kGrain); }
inline int32_t GetFruitsValue() { return GetBarrackTaskCost(kFruits); }
inline int32_t GetMeatValue() { return GetBarrackTaskCost(kMeat); }

// Tasks: rows of "Task".
Ptr<IES::IESClass> GetTaskTypeClass(const IES::IESClass& task);
Str GetTaskIcon(std::string_view taskType);
int32_t GetTaskTotalSec(const IES::IESClass& task);
struct TaskReward {
  Str Name;
  std::vector<std::pair<Ptr<IES::IESClass>, int32_t>> Items;  // of the family, and how many
};
// The reward of the category that comes under this condition; no name and no items if there is none.
TaskReward TryGetTaskReward(std::string_view category, int32_t condition);
// The dish that a task makes, and the buff that eating it gives.
Ptr<IES::IESClass> GetCookRewardItem(const IES::IESClass& task);
struct CookBuff {
  int32_t Level = 0;
  Ptr<IES::IESClass> Row;
};
CookBuff GetCookBuff(const IES::IESClass& dish);

}  // namespace BarrackUIUtil
