/*
 * Tells the highest level in the family by comparing the player's current level with the highest
 * of the other characters, which is kept from the last load.
 */
#include "zone/Items/FocCharInventory.h"

#include <algorithm>

#include "data/IES/GUID.h"
#include "services/WebGameService/AllRecords.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

void FocCharInventory::Load(const Seq<BasicCharInfo>& characters) {
  // Without a GUID the player can't be told apart, so all characters count.
  const auto self = IES::GUIDGroup::GetGUID(Parent()->Handle());
  highestOfOthers_ = 0;
  for (const BasicCharInfo& character : characters)
    if (!self || character.Guid != self->Value) highestOfOthers_ = std::max(highestOfOthers_, character.Level);
}

int32_t FocCharInventory::HighestLevel() { return std::max(Parent()->Level(), highestOfOthers_); }

}  // namespace ZoneServerLib::Components::Basic
