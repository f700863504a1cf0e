/*
 * Copies properties of the attacker and the defender into a damage message. Tables pair the name
 * of a property with a pointer to its message field, and loops over them do most of the work of
 * SetAttacker. The boosts by race, grade, type and attribute go in as percentages; the reduce
 * columns of the same tables are not read here.
 */
#include "zone/Combat/DamageModifiers.h"

#include "data/IES/IESObject.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting {

using GameCommon::EWeaponAttribute;
using namespace ServiceCommon::IESNames;

// Builds both names and both fields from one word: MODIFIER(Human) pairs BoostDamageHuman and
// ReduceDamageHuman with the fields of the same names, so a name and its field cannot drift apart.
#define MODIFIER(Of) \
  { Sym("BoostDamage" #Of), Sym("ReduceDamage" #Of), &DamageMessage::BoostDamage##Of, &DamageMessage::ReduceDamage##Of }
const DamageModifier kAgainstRace[5] = {MODIFIER(PlantRace), MODIFIER(BeastRace), MODIFIER(DemonRace), MODIFIER(MutantRace),
                                        MODIFIER(InsectRace)};
const DamageModifier kAgainstGrade[3] = {MODIFIER(CommonMonster), MODIFIER(EliteMonster), MODIFIER(BossMonster)};
const DamageModifier kAgainstHuman[1] = {MODIFIER(Human)};
const DamageModifier kByType[3] = {MODIFIER(MeleeType), MODIFIER(ShootType), MODIFIER(MagicType)};
const DamageModifier kByAttribute[7] = {MODIFIER(FireAttribute),  MODIFIER(IceAttribute),    MODIFIER(ElectroAttribute),
                                        MODIFIER(EarthAttribute), MODIFIER(PoisonAttribute), MODIFIER(HolyAttribute),
                                        MODIFIER(DarkAttribute)};
#undef MODIFIER

namespace {

struct Copied {
  Sym name;
  double DamageMessage::*field;
};

// For properties whose message field has exactly the same name.
#define COPIED(Name) \
  { Sym(#Name), &DamageMessage::Name }
const Copied kAttributeLevels[] = {COPIED(FireAttributeLevel),  COPIED(IceAttributeLevel),  COPIED(ElectroAttributeLevel),
                                   COPIED(EarthAttributeLevel), COPIED(HolyAttributeLevel), COPIED(DarkAttributeLevel)};
const Copied kAgainstAttribute[] = {COPIED(BoostDamageFireDefenderAttribute),    COPIED(BoostDamageIceDefenderAttribute),
                                    COPIED(BoostDamageElectroDefenderAttribute), COPIED(BoostDamageEarthDefenderAttribute),
                                    COPIED(BoostDamageHolyDefenderAttribute),    COPIED(BoostDamageDarkDefenderAttribute)};
#undef COPIED
// Written out because these fields end in Value and their properties do not.
const Copied kStackBoosts[] = {{Sym("BoostBurningStack"), &DamageMessage::BoostBurningStackValue},
                               {Sym("BoostFreezeStack"), &DamageMessage::BoostFreezeStackValue},
                               {Sym("BoostShockStack"), &DamageMessage::BoostShockStackValue},
                               {Sym("BoostSclerosisStack"), &DamageMessage::BoostSclerosisStackValue},
                               {Sym("BoostStigmataStack"), &DamageMessage::BoostStigmataStackValue},
                               {Sym("BoostTerrorStack"), &DamageMessage::BoostTerrorStackValue}};

const Sym kRace{"Race"}, kMonsterGrade{"MonsterGrade"}, kHPCount{"HPCount"};

// None if nothing is equipped at index 0, or if the item has no WeaponAttribute.
EWeaponAttribute PlayersWeapon(FieldObject& player) {
  const auto weapon = player.EquippedItem(0);
  return weapon ? weapon->GetEnumOrDefault(PropNames::WeaponAttribute, EWeaponAttribute::None) : EWeaponAttribute::None;
}

}  // namespace

void SetAttacker(FieldObject& attacker, DamageMessage& msg, std::string_view fellowAttribute, bool ignoreWeaponAttribute) {
  const IESObject& ies = *attacker.IES();
  msg.IsAttackerPC = attacker.HasTag(EFOTag::PC);
  msg.IsAttackerFellow = attacker.HasTag(EFOTag::Fellow);
  // Factors, not percentages: they start at 1 and only a player's properties raise them, so 20
  // gives 1 + 20 * 0.01 = 1.2.
  msg.BoostDamageNormalAttack = msg.BoostDamageActiveSkill = 1;
  // Cleared first, since an attacker that is neither player nor fellow sets none.
  // ignoreWeaponAttribute matters to players only; a fellow's attribute is read regardless.
  msg.WeaponAttribute = {};
  if (msg.IsAttackerPC) {
    if (!ignoreWeaponAttribute) msg.WeaponAttribute = PlayersWeapon(attacker);
    msg.BoostDamageNormalAttack += ies.Get(PropNames::BoostDamageNormalAttack) * 0.01;
    msg.BoostDamageActiveSkill += ies.Get(PropNames::BoostDamageActiveSkill) * 0.01;
  } else if (msg.IsAttackerFellow) {
    msg.WeaponAttribute = ies.GetEnumOrDefault(fellowAttribute, EWeaponAttribute::None);
  }

  // Unlike the two factors above, these stay plain percentages. An attacker that is not a player
  // gets 0 in each field, which also clears what a reused message held.
  ForEachDamageModifier([&](const DamageModifier& each) { msg.*each.boost = msg.IsAttackerPC ? ies.Get(each.boostName) : 0; });

  // A level of 0 or less is not written, so the field keeps the value that the message came with.
  for (const auto& [name, level] : kAttributeLevels)
    if (const int32_t own = ies.GetIntOrDefault(name); own > 0) msg.*level = own;
  msg.AddBoostDamageAttribute = ies.GetIntOrDefault(PropNames::AttributeBoostDamage);
  for (const auto& [name, boost] : kStackBoosts) msg.*boost = ies.GetOrDefault(name);
  for (const auto& [name, boost] : kAgainstAttribute) msg.*boost = ies.GetIntOrDefault(name);

  msg.AttackerName = attacker.ClassName();
  msg.AttackerLevel = attacker.Level();
  // A character without the property counts as None; SetDefender does the same for the other side.
  msg.AttackerRace = ies.GetEnumOrDefault(kRace, GameCommon::ERace::None);
  msg.AttackerGrade = ies.GetEnumOrDefault(kMonsterGrade, GameCommon::EMonGrade::None);
}

// Records what the defender is and its HPCount. It leaves the fields of SetAttacker alone, so the
// two may be called in either order.
void SetDefender(FieldObject& defender, DamageMessage& msg) {
  const IESObject& ies = *defender.IES();
  msg.IsDefenderPC = defender.HasTag(EFOTag::PC);
  msg.IsDefenderFellow = defender.HasTag(EFOTag::Fellow);
  msg.DefenderRace = ies.GetEnumOrDefault(kRace, GameCommon::ERace::None);
  msg.DefenderGrade = ies.GetEnumOrDefault(kMonsterGrade, GameCommon::EMonGrade::None);
  msg.HPCount = ies.GetIntOrDefault(kHPCount);
}

}  // namespace ZoneServerLib::Scripting
