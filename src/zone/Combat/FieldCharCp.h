// The stats of characters: formulas over a character's own properties and those of its equipment,
// abilities, buffs and the like, which are the children of its live object. A formula is bound
// under the name of the property that it computes.
//
// For a stat X, "MulX" is in percent and "AddX" in the unit of X.
#pragma once

#include "base/Seq.h"
#include "data/IES/IESObject.h"

namespace ZoneServerLib::Scripting::FieldCharCp {

using IES::IESObject;

// The kinds of children that count for a stat, without buffs, and those that count for a fellow's speed.
extern const Seq<Str> GetInChildrenDefaultFilter, GetInChildrenFellowFilter;

// Applies the modifiers of the character itself and of its children to the value.
double ApplyChildrenValue(const IESObject& ies, IES::Key mul, IES::Key add, double value, const Seq<Str>& filter);

// Bind the stats of every character, and the additional ones of players.
void BindCommon(IESObject& ies);
void BindPlayer(IESObject& ies);
// The formula of one stat, for objects with only a few. Null for an unknown name.
IESObject::CPDelegate Find(std::string_view name);

}  // namespace ZoneServerLib::Scripting::FieldCharCp
