// The shop of the sanctum war: for the resources that players collect it sells buffs for themselves, their allies or
// their enemies.
#pragma once

#include <map>

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::Maps {

class SanctumWarShop {
 public:
  // False if the player can't have the item; the player is told why.
  bool Buy(FieldMap& map, FieldObject& pc, int32_t classId);

 private:
  using Uses = std::map<int32_t, double>;  // by item, the engine time of its last use

  // The notice for a refusal; empty if the player may buy.
  Str Refuse(FieldMap& map, FieldObject& pc, const IESClass& item);
  // The player's uses or its team's, as the item's "CoolDownType" says. Null, and `error` set, if there are none.
  Uses* UsesOf(FieldObject& pc, const IESClass& item, Str& error);
  static void Apply(FieldMap& map, FieldObject& pc, const IESClass& item);

  std::map<Str, Uses> teams_;  // by faction
  std::map<int32_t, Uses> players_;
};

}  // namespace ZoneServerLib::Scripting::Maps
