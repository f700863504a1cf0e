// An escort NPC on its way from one rally point to the next.
#pragma once

#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IRallyRunner {
 public:
  virtual int32_t RallyIndex() { return {}; }
  // False if there is no such route.
  virtual bool SetRally(std::string_view rallyName) { return {}; }
  // False without a route.
  virtual bool GetCurrentRallyPoint(Vec2& output) { return {}; }
  virtual void MoveRallyIndex(int32_t i) {}
  virtual bool HasRally() { return {}; }
  virtual void ForgetRally() {}

 protected:
  ~IRallyRunner() = default;
};

}  // namespace ZoneServerLib::Contracts
