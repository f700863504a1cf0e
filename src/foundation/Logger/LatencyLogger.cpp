#include "foundation/Logger/LatencyLogger.h"

#include "base/DateTime.h"
#include "base/Numbers.h"
#include "foundation/Logger/Log.h"

namespace Logger::LatencyLogger {

static bool enabled;

bool EnableLatencyLog() { return enabled; }
void EnableLatencyLog(bool value) { enabled = value; }

void Log(const DateTime& request, const DateTime& response, int32_t statusCode, std::string_view apiName) {
  if (!enabled) return;
  const int32_t microseconds = ToInt(static_cast<double>((response - request).Ticks() / 10));
  Log::Info("LatencyLogger", Format("{0:yyyy-MM-ddTHH\\:mm\\:ss.fff},{1:yyyy-MM-ddTHH\\:mm\\:ss.fff},{2},{3},{4}", request, response,
                                    apiName, statusCode >= 200 && statusCode <= 299, microseconds));
}

}  // namespace Logger::LatencyLogger
