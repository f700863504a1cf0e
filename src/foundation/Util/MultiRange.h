// A set of stretches of one bounded interval of real numbers. They never touch: adding one
// that touches others joins them. Meant for angles in radians, but nothing wraps.
#pragma once

#include <vector>

#include "base/Str.h"

namespace Util {

class MultiRange {
 public:
  MultiRange(double min, double max) noexcept : min_(min), max_(max) {}

  // In either order; what lies outside the bounds is cut off.
  void AddRange(double beg, double end);
  // The end of a stretch doesn't belong to it.
  bool IsOnRange(double value) const noexcept;
  // The complement of the set. Sorts this one, too.
  MultiRange Invert();
  // Every value of the set is equally likely. False, and 0, for an empty set.
  bool GetAnyValueOnRange(double& output) const;

  Str ToString() const;     // {[00.50,01.57][03.14,04.71]}
  Str AngularView() const;  // in whole degrees: {[000,090]}

 private:
  struct SubRange {
    double beg, end;
  };

  const double min_, max_;
  std::vector<SubRange> ranges_;
};

}  // namespace Util
