/*
 * Applies the rules for furniture tasks, their duration and price, and for the growth of
 * inventories. Tasks named by a piece of furniture are looked up and sorted into locked and
 * unlocked by one check, which needs the furniture's level and the family's properties. Inventory
 * sizes from property views and from dictionaries both end in the same sum.
 */
#include "rules/ServiceCommon/BarrackUtil.h"

#include <algorithm>
#include <cmath>

#include "base/DateTime.h"
#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/TableNames.h"

namespace ServiceCommon::Util {
namespace {

// A property that is missing counts as 0, so the lock check treats both alike.
int32_t ValueOr0(const Dict<Str, int32_t>& values, std::string_view name) {
  const int32_t* value = values.Find(name);
  return value ? *value : 0;
}

}  // namespace

namespace BarrackUtil {

BarrackTaskContainer GetTask(const Dict<Str, int32_t>& familyProps, const IES::IESClass& furnitureClass, const IES::IESClass& levelClass) {
  BarrackTaskContainer tasks{base::empty, base::empty};
  const int32_t level = levelClass.GetIntOrDefault("Condition");
  for (const int32_t id : GetIntArrayOrDefault(furnitureClass, "Task")) {
    const auto task = IES::IESTableManager::GetTable(IESNames::TableNames::Task)->Get(id);
    (TaskLockCheck(*task, level, familyProps) ? tasks.LockTaskList : tasks.UnlockTaskList).Add(task);
  }
  return tasks;
}

bool TaskLockCheck(const IES::IESClass& taskClass, int32_t furnitureLevel, const Dict<Str, int32_t>& familyProps) {
  if (furnitureLevel < taskClass.GetIntOrDefault("FurnitureLimitLevel")) return true;
  // Holds the name of a family property, not a level; an empty one asks for nothing.
  const Str needed = taskClass.GetStringOrDefault("QuestLimitLevel");
  return !needed.empty() && ValueOr0(familyProps, needed) == 0;
}

int32_t GetTaskTotalSec(const IES::IPropertyView& task, Ptr<const IES::IPropertyView> buff, bool tokenActivated) {
  const int32_t seconds = ToInt(task.GetOrDefault("Time"));
  if (!tokenActivated) return seconds;
  // The buff divides the time, but only with an active token: 3600 seconds and a value of 2 give
  // 1800. Without a buff or value the divisor is 1, and a stored 0 makes the task instant.
  const int64_t divisor = buff ? buff->GetIntOrDefault("MulBarrackFunctionDuration", 1) : 1;
  return divisor ? static_cast<int32_t>(seconds / divisor) : 0;
}

int32_t GetProgressTaskCostTP(const DateTime& endTime) { return ToInt(std::ceil((endTime - DateTime::Now()).TotalHours())); }

int32_t LimitCount(const IES::IESClass& ies, int32_t familyLevel) {
  const int32_t count = ies.GetIntOrDefault("LimitCount");
  // Only products grow with the family: 2 plus 0.5 per level gives 4 at level 4.
  return ies.Category() == Product ? count + ToInt(ies.GetOrDefault("LimitCountPerLevel") * familyLevel) : count;
}

}  // namespace BarrackUtil

namespace InventoryUtil {

bool GetCostTp(Ptr<const IES::IESTable> invenSlotTable, int32_t currId, int32_t increase, int32_t& tp, int32_t& nextId) {
  // Cleared first, so that every early return leaves zeros.
  tp = nextId = 0;
  if (!invenSlotTable) return false;
  // 64 bits keep the addition from overflowing near the top of the int32_t range.
  const int64_t target = int64_t{currId} + increase;
  int64_t sum = 0;
  // The current step is already owned and not priced: from 3 with an increase of 2, steps 4 and 5
  // are summed.
  for (int64_t id = int64_t{currId} + 1; id <= target; ++id) {
    const auto step = id <= INT32_MAX ? invenSlotTable->TryGet(static_cast<int32_t>(id)) : nullptr;
    if (!step) return false;
    sum += step->GetIntOrDefault("CostTP");
  }
  // A sum too large for the result is capped instead of wrapping.
  tp = static_cast<int32_t>(std::min<int64_t>(sum, INT32_MAX));
  nextId = static_cast<int32_t>(target);
  return true;
}

int32_t GetMaxInventorySlot(int32_t maxSlotId, int32_t rewardInven, int32_t tokenInven) {
  // Anything below 1, such as a missing property, counts as the first step.
  const int32_t id = std::max(1, maxSlotId);
  const auto step = IES::IESTableManager::GetClass(IESNames::TableNames::MaxInventorySlot, id);
  if (!step) Logger::Log::Error("InventoryUtil", "GetMaxInventorySlot - not found maxSlotId in MaxInventorySlot : {0}", id);
  return (step ? step->GetIntOrDefault("MaxSlotCount") : 0) + rewardInven + tokenInven;
}

int32_t GetMaxInventorySlot(const IES::IPropertyView& propView, Ptr<const IES::IPropertyView> token) {
  return GetMaxInventorySlot(propView.GetIntOrDefault("MaxInventorySlot"), propView.GetIntOrDefault("RewardInventorySlot"),
                             token ? token->GetIntOrDefault("AddInventorySlot") : 0);
}

int32_t GetMaxInventorySlot(const Dict<Str, int32_t>& dic, int32_t tokenInven) {
  return GetMaxInventorySlot(ValueOr0(dic, "MaxInventorySlot"), ValueOr0(dic, "RewardInventorySlot"), tokenInven);
}

}  // namespace InventoryUtil
}  // namespace ServiceCommon::Util
