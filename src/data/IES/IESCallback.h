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
// Code has asked for a row by its name, and the table has none.
struct NotifyMissing {
  Str table, row;
};

namespace IESCallback {

// A handler that throws ends the report, and its error is dropped.
base::Event<NotifyError>& OnError();
base::Event<NotifyInfo>& OnInfo();
base::Event<NotifyMissing>& OnMissing();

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

// Cheap while nobody listens, and told once for each name.
void Missing(std::string_view table, std::string_view row);

// A line of a file; line 0 stands for the whole of it.
struct Place {
  Str File = "";
  int32_t Line = 0;
};
// While it exists, all reports on this thread get this place.
class At {
 public:
  explicit At(Place place) noexcept;
  At(const At&) = delete;
  ~At();

  // Of the report in progress; null if it concerns no file.
  static const Place* Current() noexcept;

 private:
  const Place place_;
  const At* const around_;
};

}  // namespace IESCallback

}  // namespace IES
