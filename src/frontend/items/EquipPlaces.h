// The ten places of what a hero wears, in the order in which panels show them.
#pragma once

#include <cstdint>

struct EquipPlace {
  const char* Empty;  // its picture
  const char* Group;  // of the items that belong there; of the first six places
  int32_t CostumeSlot;
  const char* EmptyCostume;
};
// An item worn there has the place's number as its slot, and costumes have slots of their own.
inline constexpr EquipPlace kEquipPlaces[] = {
    {"ic_blank_1LW", "Weapon", 100, "ic_costume_Dress"},
    {"ic_blank_2RW", "SubWeapon", 101, "ic_costume_Wing"},
    {"ic_blank_3T", "Shirts", 102, "ic_costume_Armband"},
    {"ic_blank_5B", "Pants", 105, "ic_costume_Hat"},
    {"ic_blank_4G", "Gloves", 106, "ic_costume_Headdress1"},
    {"ic_blank_6S", "Boots", 107, "ic_costume_Headdress2"},
    {"ic_blank_8BR", "", 108, "ic_costume_Headdress3"},
    {"ic_blank_8BR", "", 111, "ic_costume_Glasses"},
    {"ic_blank_7N", "", 112, "ic_costume_Lens"},
    {"", "", 115, "ic_costume_Stamp"},  // a stamp, worn with costumes alone
};
inline constexpr int32_t kStampPlace = 9;
