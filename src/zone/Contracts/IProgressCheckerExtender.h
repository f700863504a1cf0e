// Places of a quest's step.
#pragma once

#include <optional>

#include "base/Str.h"
#include "foundation/Util/Vec3.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IProgressCheckerExtender {
 public:
  virtual std::optional<Vec3> GetQuestPosition(std::string_view questName, int32_t index) = 0;
  // -1 if there is none.
  virtual double GetEscortRange(std::string_view questName, int32_t index) = 0;

 protected:
  ~IProgressCheckerExtender() = default;
};

}  // namespace ZoneServerLib::Contracts
