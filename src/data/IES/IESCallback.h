// Where the data tables report what they can go on from. Reports go nowhere until
// somebody subscribes.
#pragma once

#include "base/Format.h"

namespace base {
template <class... Args>
class Event;
}

namespace IES {

struct NotifyError {
  Str invoker, message;
};
struct NotifyInfo {
  Str invoker, message;
};

namespace IESCallback {

// A handler that throws ends the report, and its error is dropped.
base::Event<NotifyError>& OnError();
base::Event<NotifyInfo>& OnInfo();

void ErrorV(std::string_view invoker, std::string_view format, const FormatArg* args, size_t count);
void InfoV(std::string_view invoker, std::string_view format, const FormatArg* args, size_t count);

inline void Error(std::string_view invoker, std::string_view message) { ErrorV(invoker, message, nullptr, 0); }
inline void Info(std::string_view invoker, std::string_view message) { InfoV(invoker, message, nullptr, 0); }
template <class... Args>
void Error(std::string_view invoker, std::string_view format, const Args&... args) {
  const FormatArg list[] = {args...};
  ErrorV(invoker, format, list, sizeof...(args));
}
template <class... Args>
void Info(std::string_view invoker, std::string_view format, const Args&... args) {
  const FormatArg list[] = {args...};
  InfoV(invoker, format, list, sizeof...(args));
}

}  // namespace IESCallback

}  // namespace IES
