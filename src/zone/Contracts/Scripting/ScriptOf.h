// The base of all scripts: it holds the one object that the script belongs to,
// from when the engine makes the script until its end.
#pragma once

#include <string_view>

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

template <class T>
class ScriptOf {
 public:
  virtual ~ScriptOf() = default;

  Ptr<T> Self() const { return self_; }
  virtual void Self(Ptr<T> value) { self_ = value; }

 private:
  Ptr<T> self_;
};

}  // namespace ZoneServerLib::Scripting
