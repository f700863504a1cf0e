#include "data/IES/IESCallback.h"

#include <unordered_set>
#include <utility>

#include "base/Event.h"

namespace IES::IESCallback {
namespace {

template <class Report>
void Raise(const base::Event<Report>& event, std::string_view invoker, std::string_view format, const FormatArg* args, size_t count) {
  if (!event.IsUsed()) return;
  try {
    event.Raise({invoker, count ? Str(FormatV(format, args, count)) : Str(format)});
  } catch (...) {
    // A broken handler must not stop the code that reports a problem.
  }
}

thread_local const At* innermost = nullptr;

}  // namespace

base::Event<NotifyError>& OnError() {
  static auto& event = *new base::Event<NotifyError>;
  return event;
}
base::Event<NotifyInfo>& OnInfo() {
  static auto& event = *new base::Event<NotifyInfo>;
  return event;
}
base::Event<NotifyMissing>& OnMissing() {
  static auto& event = *new base::Event<NotifyMissing>;
  return event;
}

void ErrorV(std::string_view invoker, std::string_view format, const FormatArg* args, size_t count) {
  Raise(OnError(), invoker, format, args, count);
}
void InfoV(std::string_view invoker, std::string_view format, const FormatArg* args, size_t count) {
  Raise(OnInfo(), invoker, format, args, count);
}

void Missing(std::string_view table, std::string_view row) {
  if (row.empty() || !OnMissing().IsUsed()) return;
  // Names may come from outside: there is an end to how many are kept.
  constexpr size_t kMost = 10000;
  static auto& told = *new std::unordered_set<size_t>;
  const std::hash<std::string_view> hash;
  if (told.size() >= kMost || !told.insert(hash(table) * 31 + hash(row)).second) return;
  try {
    OnMissing().Raise({table, row});
  } catch (...) {
    // As for the other reports.
  }
}

At::At(Place place) noexcept : place_(std::move(place)), around_(innermost) { innermost = this; }
At::~At() { innermost = around_; }
const Place* At::Current() noexcept { return innermost && !innermost->place_.File.empty() ? &innermost->place_ : nullptr; }

}  // namespace IES::IESCallback
