/*
 * Adds up the possession options of premium furniture by option name and keeps the totals in a
 * PossessionBonus, which is attached to the parent once the component is added.
 */
#include "zone/Items/FocFamilyFurnitures.h"

#include "services/WebGameService/Furniture.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Family {

static PossessionBonus::Options OptionsOf(const Seq<FocFamilyFurnitures::PremiumFurniture>& furnitures) {
  PossessionBonus::Options options;
  // Two pieces with the same option, worth 3 and 5, make one entry of 8.
  for (const auto& furniture : furnitures)
    if (!furniture.PossessOption.empty()) options[Sym(furniture.PossessOption)] += furniture.PossessValue;
  return options;
}

void FocFamilyFurnitures::OnAdded() { bonus_.Attach(*Parent()); }

void FocFamilyFurnitures::Load(const Seq<PremiumFurniture>& furnitures) { bonus_.Set(OptionsOf(furnitures)); }

void FocFamilyFurnitures::Add(const Seq<PremiumFurniture>& furnitures) {
  bonus_.Add(OptionsOf(furnitures));
  Parent()->RecalcByQueue({ScriptMsg::recalcStat});
}

}  // namespace ZoneServerLib::Components::Family
