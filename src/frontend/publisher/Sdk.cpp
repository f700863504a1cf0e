/*
 * Finds the publisher's classes by name and calls operations on their bridge. Call lines up the
 * account's instance, the activity if needed, and then the caller's values. Listener makes an
 * object to pass among those values, whose callbacks reach the given function on the main thread.
 * If a class isn't found, the result is empty.
 */
#include "frontend/publisher/Sdk.h"

#include <memory>

namespace WYQA {

PlatformValue Activity() {
  const auto player = engine::Platform::Find("engine.Player");
  return player ? player->Get("currentActivity") : PlatformValue();
}

PlatformValue Call(const char* operation, Needs needs, PlatformObject::Values values) {
  const auto account = engine::Platform::Find("wyqa.WYQAccount"), bridge = engine::Platform::Find("wyqa.WYQAccountBridge");
  if (!account || !bridge) return {};
  PlatformObject::Values all{account->Call("getInstance")};
  if (needs == Needs::Activity) all.push_back(Activity());
  all.insert(all.end(), values.begin(), values.end());
  return bridge->Call(operation, all);
}

Ref<PlatformObject> Listener(Heard heard) {
  // Shared between threads, which only hand it on.
  const auto shared = std::make_shared<Heard>(static_cast<Heard&&>(heard));
  return engine::Platform::Listen([shared](std::string_view operation, const PlatformObject::Values& values) {
    // Name and text are copied before the callback returns.
    engine::RunOnMainThread([shared, operation = std::string(operation),
                             json = std::string(values.empty() ? "{}" : values[0].Text.view())] { (*shared)(operation, json); });
  });
}

}  // namespace WYQA
