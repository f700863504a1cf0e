// The phone's own classes, such as those of its publisher, by name: their operations are called by name too, and call listeners back.
//
//   if (const auto login = Platform::Find("com.publisher.Login")) login->Call("start", {"ann", Platform::Listen([](auto name, auto& values)
//   { ... })});
//
// Here there are none; a test brings its own.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace engine {

class PlatformObject;

struct PlatformValue {
  enum class Is : uint8_t { None, Truth, Whole, Real, Text, Object } What = Is::None;
  int64_t Whole = 0;  // also 1 for true
  double Real = 0;
  Str Text;
  Ref<PlatformObject> Object;

  PlatformValue() = default;
  PlatformValue(bool value) : What(Is::Truth), Whole(value) {}
  PlatformValue(int32_t value) : What(Is::Whole), Whole(value) {}
  PlatformValue(int64_t value) : What(Is::Whole), Whole(value) {}
  PlatformValue(double value) : What(Is::Real), Real(value) {}
  PlatformValue(const char* value) : What(Is::Text), Text(value) {}
  PlatformValue(const Str& value) : What(Is::Text), Text(value) {}
  PlatformValue(const Ref<PlatformObject>& value);
};

// A class, on which "new" makes an object, or an object. Others throw their errors.
class PlatformObject : public Counted {
 public:
  using Values = std::vector<PlatformValue>;
  virtual ~PlatformObject() = default;
  virtual PlatformValue Call(std::string_view operation, const Values& values = {}) = 0;
  virtual PlatformValue Get(std::string_view field) { return {}; }
};

inline PlatformValue::PlatformValue(const Ref<PlatformObject>& value) : What(Is::Object), Object(value) {}

namespace Platform {

// Null if there is no such class.
extern Ref<PlatformObject> (*FindClass)(std::string_view name);
inline Ref<PlatformObject> Find(std::string_view name) { return FindClass ? FindClass(name) : nullptr; }
// A listener for the platform, in place of an interface of its own. It may be called on any thread: see RunOnMainThread.
Ref<PlatformObject> Listen(Func<void(std::string_view operation, const PlatformObject::Values& values)> listener);

}  // namespace Platform
}  // namespace engine
