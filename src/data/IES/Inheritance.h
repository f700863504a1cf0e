// Counts the changes of rows that others inherit from: other rows, and live objects. What
// these remember of a row's names is worth nothing after the next one.
#pragma once

#include <cstdint>

namespace IES {

inline uint32_t inheritance = 0;

}  // namespace IES
