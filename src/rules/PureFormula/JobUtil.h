// Limits of jobs.
#pragma once

#include <cstdint>

namespace PureFormula::JobUtil {

// 10 for a job that says nothing else, and for an unknown one, which is logged.
int32_t JobMaxLevel(int32_t jobId);

}  // namespace PureFormula::JobUtil
