// The rules of the family's house, and of the size of inventories.
#pragma once

#include "base/Dict.h"
#include "base/Ptr.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace base {
class DateTime;
}

namespace ServiceCommon::Util {

struct BarrackTaskContainer {
  IES::RowList LockTaskList, UnlockTaskList;
};

namespace BarrackUtil {

// The categories of furniture that does something: runs tasks, or can be bought.
inline constexpr char Facility[] = "Facility", Product[] = "Product";
inline bool CanTask(std::string_view type) { return type == Facility; }
inline bool IsFacilityType(std::string_view type) { return type == Facility || type == Product; }

// The furniture's tasks at the level of levelClass. KeyNotFoundError if the table "Task" lacks one.
BarrackTaskContainer GetTask(const Dict<Str, int32_t>& familyProps, const IES::IESClass& furnitureClass, const IES::IESClass& levelClass);
// Whether the furniture's level is too low, or the family lacks the property that the task asks for.
bool TaskLockCheck(const IES::IESClass& taskClass, int32_t furnitureLevel, const Dict<Str, int32_t>& familyProps);
// In seconds. An active token shortens them.
int32_t GetTaskTotalSec(const IES::IPropertyView& task, Ptr<const IES::IPropertyView> buff, bool tokenActivated);
// One TP for each hour begun until the local time endTime.
int32_t GetProgressTaskCostTP(const DateTime& endTime);
// How many of a piece of furniture a family may own.
int32_t LimitCount(const IES::IESClass& ies, int32_t familyLevel);

}  // namespace BarrackUtil

namespace InventoryUtil {

// The price of that many steps, and the resulting step. False, and zeros, if the table lacks one.
bool GetCostTp(Ptr<const IES::IESTable> invenSlotTable, int32_t currId, int32_t increase, int32_t& tp, int32_t& nextId);

// Slots of the step that was bought, of rewards and of the token. An unknown step is logged and gives none.
int32_t GetMaxInventorySlot(int32_t maxSlotId, int32_t rewardInven, int32_t tokenInven);
int32_t GetMaxInventorySlot(const IES::IPropertyView& propView, Ptr<const IES::IPropertyView> token);
int32_t GetMaxInventorySlot(const Dict<Str, int32_t>& dic, int32_t tokenInven);

}  // namespace InventoryUtil
}  // namespace ServiceCommon::Util
