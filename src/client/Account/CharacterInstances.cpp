/*
 * Builds jobs, abilities and companions from rows of the IES tables. The three factories share one
 * template that finds the row by class id and joins it with the handle; they differ in the table
 * and in whether a missing row is logged.
 */
#include "client/Account/CharacterInstances.h"

#include "client/Account/ItemInstance.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {
namespace {

template <class T>
Ref<T> Create(const char* table, int32_t classId, int32_t handle) {
  const Ptr<IESClass> row = IES::IESTableManager::GetClass(table, classId);
  return row ? Ref<T>::New(row, handle) : nullptr;
}

}  // namespace

Ref<JobInstance> JobFactory::CreateInstance(int32_t jobId, int32_t handle) {
  const auto job = Create<JobInstance>("Job", jobId, handle);
  if (!job) Logger::Log::Error("JobFactory", "CreateInstance error - not found job : {0}", jobId);
  return job;
}

Ref<AbilityInstance> AbilityFactory::CreateInstance(int32_t classId, int32_t handle) {
  // The null reaches the caller without a line in the log. Character::SetAbility would take it as
  // an order to remove the ability of that handle.
  return Create<AbilityInstance>("Ability", classId, handle);
}

Ref<CompanionInstance> CompanionFactory::CreateInstance(int32_t companionId, int32_t handle) {
  const auto companion = Create<CompanionInstance>("Companion", companionId, handle);
  if (!companion) Logger::Log::Error("CompanionInstance", "CreateInstance error - not found companion : {0}", companionId);
  return companion;
}

}  // namespace ClientLib
