#include "client/Account/ItemInstance.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ClientLib {

Ref<ItemInstance> ItemFactory::CreateInstance(int32_t itemId, int32_t handle) {
  const auto row = IES::IESTableManager::GetClass("Item", itemId);
  if (row) return Ref<ItemInstance>::New(row, handle, PureFormula::ItemUtil::ConvertStringToItemType(row->GetStringOrDefault("ItemType")));
  Logger::Log::Error("ItemFactory", "CreateInstance error - not found item : {0}", itemId);
  return nullptr;
}

}  // namespace ClientLib
