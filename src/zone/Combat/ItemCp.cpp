#include "zone/Combat/ItemCp.h"

namespace ZoneServerLib::Scripting::ItemCp {

void Bind(IES::IESObject& item) {}

}  // namespace ZoneServerLib::Scripting::ItemCp

namespace ZoneServerLib::Scripting::CompanionCP {

void Bind(IES::IESObject& companion) {}

}  // namespace ZoneServerLib::Scripting::CompanionCP
