// What a family has of things that belong to all its characters.
#pragma once

#include "services/WebGameService/Fwd.h"
#include "zone/Contracts/IFamilyItemInventory.h"
#include "zone/Items/Confirming.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyItems : public Confirming<FocFamilyItems>, public IFamilyItemInventory {
 public:
  static constexpr std::string_view kLogger = "FocFamilyItems";

  void Load(const Seq<DbFamilyItem>& familyItems) {}
  // Sells, recycles or uses them; answers the client itself.
  void Use(WebGameService::Contracts::EFamilyItemContents type, int32_t classId, int32_t count) {}
};

}  // namespace ZoneServerLib::Components::Family
