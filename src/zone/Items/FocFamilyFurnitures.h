// What a family's furniture gives its characters.
#pragma once

#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFurnitures : public FOComponent {
 public:
  using PremiumFurniture = WebGameService::Contracts::PremiumFurniture;

  void Load(const Seq<PremiumFurniture>& furnitures) {}
  void Add(const Seq<PremiumFurniture>& furnitures) {}
  void Clear() {}
};

}  // namespace ZoneServerLib::Components::Family
