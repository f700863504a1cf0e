#include "data/IES/IESCallback.h"

#include "base/Event.h"

namespace IES::IESCallback {
namespace {

template <class Report>
void Raise(const base::Event<Report>& event, std::string_view invoker, std::string_view format, const FormatArg* args, size_t count) {
  if (!event.IsUsed()) return;
  try {
    event.Raise({invoker, count ? Str(FormatV(format, args, count)) : Str(format)});
  } catch (...) {
    // Whoever reports a problem goes on; a broken handler must not stop it.
  }
}

}  // namespace

base::Event<NotifyError>& OnError() {
  static auto& event = *new base::Event<NotifyError>;
  return event;
}
base::Event<NotifyInfo>& OnInfo() {
  static auto& event = *new base::Event<NotifyInfo>;
  return event;
}

void ErrorV(std::string_view invoker, std::string_view format, const FormatArg* args, size_t count) {
  Raise(OnError(), invoker, format, args, count);
}
void InfoV(std::string_view invoker, std::string_view format, const FormatArg* args, size_t count) {
  Raise(OnInfo(), invoker, format, args, count);
}

}  // namespace IES::IESCallback
