#include "engine/Device/Platform.h"

namespace engine {

Ref<PlatformObject> (*Platform::FindClass)(std::string_view name) = nullptr;

namespace {

struct Listener final : PlatformObject {
  using Hear = Func<void(std::string_view operation, const Values& values)>;
  explicit Listener(const Hear& hear) : hear(hear) {}
  PlatformValue Call(std::string_view operation, const Values& values) override {
    hear(operation, values);
    return {};
  }
  const Hear hear;
};

}  // namespace

Ref<PlatformObject> Platform::Listen(Func<void(std::string_view operation, const PlatformObject::Values& values)> listener) {
  return Ref<Listener>::New(listener);
}

}  // namespace engine
