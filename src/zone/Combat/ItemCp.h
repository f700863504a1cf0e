// Stats that equipment gives its wearer, and a companion its family.
#pragma once

#include "data/IES/Fwd.h"

namespace ZoneServerLib::Scripting {

namespace ItemCp {
// Binds the formulas of equipment; other items only have values. Also installs the dependency graph.
void Bind(IES::IESObject& item);
}  // namespace ItemCp

namespace CompanionCP {
void Bind(IES::IESObject& companion);
}  // namespace CompanionCP

}  // namespace ZoneServerLib::Scripting
