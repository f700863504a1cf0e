/*
 * Builds buffs from their rows in the Buff table and tells which skills they leave usable.
 */
#include "client/World/BuffInstance.h"

#include "data/IES/IESTableManager.h"

namespace ClientLib {

// HidingType is read once here, so later property changes leave it alone.
BuffInstance::BuffInstance(Ptr<IESClass> baseClass, int32_t handle)
    : IESProxy(baseClass, handle), HidingType(GetEnumOrDefault(PropNames::HidingType, GameCommon::BuffHidingType::None)) {}

bool BuffInstance::CheckIgnoreUnusableActiveSkill(std::string_view name) const { return IgnoreUnusableActiveSkillArray().Contains(name); }

Ref<BuffInstance> BuffFactory::CreateInstance(int32_t buffId, int32_t handle) {
  const auto row = IES::IESTableManager::GetClass("Buff", buffId);
  return row ? Ref<BuffInstance>::New(row, handle) : nullptr;
}

}  // namespace ClientLib
