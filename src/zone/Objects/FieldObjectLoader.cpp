#include "zone/Objects/FieldObjectLoader.h"

namespace ZoneServerLib::Extensions::FieldObjectLoader {

void LoadPc(FieldObject& character, const FamilyLoadInfo& familyLoadInfo, const PcLoadInfo& charInfo) {}
void SetCharLoadInfo(FieldObject& character, const CharLoadInfo& info) {}
void DefaultActiveSkillFromData(FieldObject& fo, bool init) {}
void TakeAndEquipDefaultItems(FieldObject& fo) {}

}  // namespace ZoneServerLib::Extensions::FieldObjectLoader
