// A value that is made on demand, and again once it has expired.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Func.h"

namespace Util {

// Keeps the factory's last result and calls the factory again when Value() finds none, or one
// whose expiry has come. The returned reference points into the cache, so a later remake
// overwrites what it shows.
template <class T>
class ExpiryCache {
 public:
  struct Made {
    T value;
    DateTime expiry;  // local time
  };

  explicit ExpiryCache(Func<Made()> factory) : factory_(static_cast<Func<Made()>&&>(factory)) {
    if (!factory_) throw ArgumentNullError("factory");
  }

  const T& Value() const {
    // If the factory throws, the old result stays and the next call tries again.
    if (!IsValueCreated()) made_ = factory_();
    return made_->value;
  }
  bool IsValueCreated() const { return made_ && DateTime::Now() < made_->expiry; }
  std::optional<DateTime> ExpiredAt() const { return made_ ? std::optional(made_->expiry) : std::nullopt; }
  explicit operator const T&() const { return Value(); }
  Str ToString() const { return base::Format("{0}", Value()); }

 private:
  Func<Made()> factory_;
  mutable std::optional<Made> made_;
};

}  // namespace Util
