// Functions that Client's entries and moves share.
#pragma once

#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Engine/Client.h"

namespace ZoneServerLib {

template <class F>
auto Client::Marked(bool Client::*mark, F operation) {
  this->*mark = true;
  decltype(operation()) result;
  try {
    result = operation();
  } catch (...) {
    result.Reject(std::current_exception());
  }
  return result.Finally([self = shared_from_this(), mark] { (*self).*mark = false; });
}

// The place on the mesh next to the wanted one, else one around the map's start, else any.
Vec2 FindPlace(FieldMap& map, const PathFinder::NavigationPoint* wanted);

}  // namespace ZoneServerLib
