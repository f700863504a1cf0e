/*
 * The stretches lie in a vector in no fixed order, half-open and apart from one another, and
 * AddRange is what keeps them so. The other methods build on that: Invert walks the gaps between
 * them, and GetAnyValueOnRange adds up their lengths without counting a value twice.
 */
#include "foundation/Util/MultiRange.h"

#include <algorithm>
#include <numbers>

#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Util/RAND.h"

namespace Util {

void MultiRange::AddRange(double beg, double end) {
  if (beg > end) std::swap(beg, end);
  SubRange added{std::max(min_, beg), std::min(max_, end)};
  // A stretch outside the bounds ends up reversed by the cut: with bounds 0 and 6, 7 to 8 becomes
  // 7 to 6 and is dropped here.
  if (!(added.beg < added.end)) return;
  // One pass is enough. The stored stretches don't touch each other, so taking one in can't make
  // the new one reach another that it didn't touch before. With [1,2] and [4,5] stored, adding 2
  // to 4 grows to [1,4], then to [1,5].
  std::erase_if(ranges_, [&](const SubRange& range) {
    if (range.beg > added.end || range.end < added.beg) return false;
    added = {std::min(range.beg, added.beg), std::max(range.end, added.end)};
    return true;
  });
  ranges_.push_back(added);
}

bool MultiRange::IsOnRange(double value) const noexcept {
  return std::any_of(ranges_.begin(), ranges_.end(), [&](const SubRange& range) { return range.beg <= value && value < range.end; });
}

// Needs the order by start, as each gap runs from the end of one stretch to the start of the next.
// With bounds 0 and 6, [0,1] and [3,4] give [1,3] and [4,6]; the empty gap from 0 to 0 is dropped
// by AddRange.
MultiRange MultiRange::Invert() {
  std::sort(ranges_.begin(), ranges_.end(), [](const SubRange& a, const SubRange& b) { return a.beg < b.beg; });
  MultiRange rest(min_, max_);
  double from = min_;
  for (const SubRange& range : ranges_) {
    rest.AddRange(from, range.beg);
    from = range.end;
  }
  rest.AddRange(from, max_);
  return rest;
}

bool MultiRange::GetAnyValueOnRange(double& output) const {
  double total = 0;
  for (const SubRange& range : ranges_) total += range.end - range.beg;
  // A place on all stretches laid end to end. For [1,2] and [4,6] the total is 3; place 1.5 gives
  // 2.5, beyond the first stretch, then 0.5 is left and gives 4.5.
  double place = RAND::Range(0, total);
  for (const SubRange& range : ranges_) {
    output = range.beg + place;
    if (output < range.end) return true;
    place -= range.end - range.beg;
  }
  output = 0;
  return false;
}

Str MultiRange::ToString() const {
  std::string text = "{";
  for (const SubRange& range : ranges_) text += Format("[{0,5:00.00},{1,5:00.00}]", range.beg, range.end);
  return text + "}";
}

Str MultiRange::AngularView() const {
  const auto degrees = [](double radian) { return ToInt(radian / std::numbers::pi * 180); };
  std::string text = "{";
  for (const SubRange& range : ranges_) text += Format("[{0,3:000},{1,3:000}]", degrees(range.beg), degrees(range.end));
  return text + "}";
}

}  // namespace Util
