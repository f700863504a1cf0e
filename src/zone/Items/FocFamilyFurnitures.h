// Bonuses that a family's furniture gives its characters.
#pragma once

#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Items/PossessionBonus.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFurnitures : public FOComponent {
 public:
  using PremiumFurniture = WebGameService::Contracts::PremiumFurniture;

  // Replaces all furniture.
  void Load(const Seq<PremiumFurniture>& furnitures);
  void Add(const Seq<PremiumFurniture>& furnitures);
  void Clear() { bonus_.Clear(); }

  void OnAdded() override;

 private:
  PossessionBonus bonus_{"FellowInventory"};
};

}  // namespace ZoneServerLib::Components::Family
