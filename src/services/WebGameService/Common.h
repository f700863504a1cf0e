// Types that several web records share.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Str.h"

namespace WebGameService::Contracts {

struct CommonResult {
  bool Success{};
  Str Error;
  FIELDS(Success, Error)
};

// Further changes that a persistency command makes besides its own object.
ENUM(EBeforeProperty, int32_t, GameMoney, Exp);

}  // namespace WebGameService::Contracts
