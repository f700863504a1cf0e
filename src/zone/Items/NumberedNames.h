// Names of numbered properties, such as "Material1Count", which are made once.
#pragma once

#include <string>
#include <vector>

#include "base/Sym.h"

namespace ZoneServerLib {

class NumberedNames {
 public:
  explicit NumberedNames(std::string_view before, std::string_view after = "") : before_(before), after_(after) {}

  Sym operator[](size_t number) {
    while (names_.size() <= number) names_.emplace_back(std::string(before_) + std::to_string(names_.size()) + std::string(after_));
    return names_[number];
  }

 private:
  const std::string_view before_, after_;
  std::vector<Sym> names_;
};

}  // namespace ZoneServerLib
