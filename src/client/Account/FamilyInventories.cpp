#include "client/Account/FamilyInventories.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib::Family {

Ref<FamilyBuffInstance> FamilyBuffInstance::Create(int32_t classId, int32_t handle) {
  const auto row = IES::IESTableManager::GetClass("FamilyBuff", classId);
  if (row) return Ref<FamilyBuffInstance>::New(row, handle);
  Logger::Log::Error("FamilyBuffInstance", "Create error - not found familyBuff : {0}", classId);
  return nullptr;
}

}  // namespace ClientLib::Family
