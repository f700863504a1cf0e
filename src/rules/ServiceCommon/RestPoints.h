// What a family gathers as time passes, whether it plays or not.
#pragma once

#include <cstdint>

namespace ServiceCommon::RestPoints {

inline constexpr int32_t Most = 50;
inline constexpr int32_t SecondsEach = 60;

}  // namespace ServiceCommon::RestPoints
