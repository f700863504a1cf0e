/*
 * Holds the rounding that integer ranges use, and compiles the range template for its two number
 * types.
 */
#include "foundation/Util/Range.h"

#include <string>

#include "base/Errors.h"
#include "base/Numbers.h"

namespace Util {

int32_t RoundToInt32(double value) {
  // Written as a negation so that NaN fails too. The upper limit is excluded because 2147483647.5
  // would round to the even 2147483648, which doesn't fit.
  if (!(value >= -2147483648.5 && value < 2147483647.5)) throw OverflowError();
  return ToInt(RoundHalfEven(value));
}

template <class T>
Str Range<T>::ToString() const {
  return "[" + G15(min) + ", " + G15(max) + "]";
}

template struct Range<int32_t>;
template struct Range<double>;

}  // namespace Util
