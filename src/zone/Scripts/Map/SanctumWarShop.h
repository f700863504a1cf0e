// The shop of the sanctum war: for the resources that players collect it sells buffs for themselves, their allies or
// their enemies.
#pragma once

#include <map>

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::Maps {

class SanctumWarShop {
 public:
  // False if the player can't have it, which it is told.
  bool Buy(FieldMap& map, FieldObject& pc, int32_t classId);

 private:
  using Uses = std::map<int32_t, double>;  // the last one, in engine time, by item

  // The text of the answer: empty if nothing is against it.
  Str Refuse(FieldMap& map, FieldObject& pc, const IESClass& item);
  // Null, with the text of the answer, if the item's cooldown is nobody's.
  Uses* UsesOf(FieldObject& pc, const IESClass& item, Str& error);
  static void Apply(FieldMap& map, FieldObject& pc, const IESClass& item);

  std::map<Str, Uses> teams_;  // by faction
  std::map<int32_t, Uses> players_;
};

}  // namespace ZoneServerLib::Scripting::Maps
