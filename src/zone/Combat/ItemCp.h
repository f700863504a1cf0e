// Stats that equipment gives its wearer, and a companion its family.
#pragma once

#include "data/IES/Fwd.h"

namespace ZoneServerLib::Scripting {

namespace ItemCp {
// For what a player wears; other items have only what they hold. Also gives the graph.
void Bind(IES::IESObject& item);
}  // namespace ItemCp

namespace CompanionCP {
void Bind(IES::IESObject& companion);
}  // namespace CompanionCP

}  // namespace ZoneServerLib::Scripting
