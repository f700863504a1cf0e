// Properties of characters that raise an attacker's damage, or lower a defender's, by the kind of
// opponent and of blow, in percent.
#pragma once

#include "base/Sym.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

struct DamageModifier {
  Sym boostName, reduceName;
  double Messages::DamageMessage::*boost, Messages::DamageMessage::*reduce;
};

extern const DamageModifier kAgainstRace[5];   // Plant, Beast, Demon, Mutant, Insect
extern const DamageModifier kAgainstGrade[3];  // common, elite, boss
extern const DamageModifier kAgainstHuman[1];  // players and fellows
extern const DamageModifier kByType[3];        // melee, shoot, magic
extern const DamageModifier kByAttribute[7];   // Fire, Ice, Electro, Earth, Poison, Holy, Dark

template <class Visit>
void ForEachDamageModifier(const Visit& visit) {
  for (const auto& each : kAgainstRace) visit(each);
  for (const auto& each : kAgainstGrade) visit(each);
  visit(*kAgainstHuman);
  for (const auto& each : kByType) visit(each);
  for (const auto& each : kByAttribute) visit(each);
}

// Modifiers that hits and ticks of damage have in common. A fellow's weapon attribute is a property of its own.
void SetAttacker(FieldObject& attacker, DamageMessage& msg, std::string_view fellowAttribute, bool ignoreWeaponAttribute);
void SetDefender(FieldObject& defender, DamageMessage& msg);

}  // namespace ZoneServerLib::Scripting
