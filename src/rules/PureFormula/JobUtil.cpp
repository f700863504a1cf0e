/*
 * Reads a job's highest level from its row in the "Job" table, with one default for a missing row
 * and a missing column.
 */
#include "rules/PureFormula/JobUtil.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace PureFormula::JobUtil {

int32_t JobMaxLevel(int32_t jobId) {
  constexpr int32_t defaultLevel = 10;
  if (const auto job = IES::IESTableManager::GetClass("Job", jobId)) return job->GetIntOrDefault("JobMaxLevel", defaultLevel);
  Logger::Log::Fatal("JobUtil", "not found job : {0}", jobId);
  return defaultLevel;
}

}  // namespace PureFormula::JobUtil
