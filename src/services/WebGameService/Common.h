// What the web records have in common.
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

// What a persistency command changes besides its own object.
ENUM(EBeforeProperty, int32_t, GameMoney, Exp);

}  // namespace WebGameService::Contracts
