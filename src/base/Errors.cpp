/*
 * Throws the errors for misuse of the base types, as a derived class that handlers for the plain
 * kind still match. The calls are recorded when the error is constructed, but turned into text
 * only when what() is first asked, and then kept.
 */
#include "base/Errors.h"

#include <mutex>

#include "base/Calls.h"
#include "base/Format.h"
#include "base/OrderedMap.h"

namespace base {
namespace {

// An error in how code uses the ground's types. Whoever reads what() is told the line that made it.
template <class Kind>
struct Mistake final : Kind {
  using Kind::Kind;
  const char* what() const noexcept override {
    try {
      static std::mutex lock;
      const std::lock_guard guard(lock);
      // Null means not built yet. The text is set once, under the lock, so pointers returned
      // earlier stay good.
      if (text_.IsNull()) {
        const std::string line = calls_.Line();
        text_ = line.empty() ? this->Message() : Str(Format("{0} ({1})", this->Message(), line));
      }
      return text_.c_str();
    } catch (...) {
      // what() must not throw, so if building the text fails, the plain message has to do.
      return Kind::what();
    }
  }

 private:
  const Calls calls_;
  mutable Str text_;
};

}  // namespace

void ThrowNull() { throw Mistake<NullError>(); }
void ThrowIndex() { throw Mistake<IndexError>(); }
void ThrowKeyNotFound() { throw Mistake<KeyNotFoundError>(); }
void ThrowKeyNotFound(std::string_view key) {
  throw Mistake<KeyNotFoundError>(Format("The given key '{0}' was not present in the dictionary.", key));
}
void ThrowKeyNotFound(int64_t key) {
  throw Mistake<KeyNotFoundError>(Format("The given key '{0}' was not present in the dictionary.", key));
}

}  // namespace base
