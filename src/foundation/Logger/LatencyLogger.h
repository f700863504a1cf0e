// Logs the duration of each call to a web service.
#pragma once

#include <cstdint>
#include <string_view>

namespace base {
class DateTime;
}

namespace Logger::LatencyLogger {

// Off at first.
bool EnableLatencyLog();
void EnableLatencyLog(bool value);

// request time, response time, API name, success, microseconds
void Log(const base::DateTime& request, const base::DateTime& response, int32_t statusCode, std::string_view apiName = {});

}  // namespace Logger::LatencyLogger
