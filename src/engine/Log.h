// The program's own log. Any thread may write.
#pragma once

#include <string_view>

#include "base/Enum.h"
#include "base/Func.h"

namespace engine::Log {

ENUM(Severity, int32_t, Message, Warning, Error);

void Write(Severity severity, std::string_view text);
inline void Message(std::string_view text) { Write(Severity::Message, text); }
inline void Warning(std::string_view text) { Write(Severity::Warning, text); }
inline void Error(std::string_view text) { Write(Severity::Error, text); }

// Whether lines of the severity come with the calls that led to them; at first none do.
void StackTrace(Severity severity, bool enable);

// Gets all lines in place of stderr; null brings that back. It runs on the thread that writes, one line at a time.
void Sink(Func<void(Severity, std::string_view text)> sink);

}  // namespace engine::Log
