// Watches on the property changes of a live object or of anything else that tells of them.
// A watch ends with its life; the target must not be gone by then.
#pragma once

#include "base/Event.h"
#include "data/IES/IIESWatchTarget.h"

namespace IES {

// Hands every change to a callback, beginning with the values that are there.
class IESWatch {
 public:
  using OnSet = Func<void(Sym name, const IESProperty& from, const IESProperty& to)>;
  IESWatch() = default;
  IESWatch(IIESWatchTarget& target, const OnSet& onSet);
  void Dispose() { subscription_.End(); }

 private:
  Subscription subscription_;
};

// Keeps the value of one property. It follows the changes that the target tells of, so a
// calculated property shows its new value once somebody has read it.
class IESPropertyWatch {
 public:
  IESPropertyWatch(IIESWatchTarget& target, Key key);
  IESPropertyWatch(const IESPropertyWatch&) = delete;
  const IESProperty& Value();
  operator double() { return Value().Get(); }
  operator Str() { return Value().GetString(); }
  // Afterwards it stays at its last value.
  void Dispose() { subscription_.End(); }

 private:
  IIESWatchTarget& target_;
  const Sym key_;
  IESProperty value_;
  Subscription subscription_;
};

}  // namespace IES
