// Fills new characters: players with what the service stored, NPCs with the skills, the
// items and the look that their data gives them. Data for a component that the character lacks
// is passed over.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Extensions::FieldObjectLoader {

void LoadPc(FieldObject& character, const FamilyLoadInfo& familyLoadInfo, const PcLoadInfo& charInfo);
// Sets the look of an NPC.
void SetCharLoadInfo(FieldObject& character, const CharLoadInfo& info);
void DefaultActiveSkillFromData(FieldObject& fo, bool init);
void TakeAndEquipDefaultItems(FieldObject& fo);

}  // namespace ZoneServerLib::Extensions::FieldObjectLoader
