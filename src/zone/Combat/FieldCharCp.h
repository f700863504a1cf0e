// The stats of characters: formulas over a character's own properties and those of what it
// wears, knows and has on it, which are the children of its live object. A formula is bound
// under the name of the property that it computes.
//
// For a stat X, "MulX" is in percent and "AddX" in the unit of X.
#pragma once

#include "base/Seq.h"
#include "data/IES/IESObject.h"

namespace ZoneServerLib::Scripting::FieldCharCp {

using IES::IESObject;

// Children that count: all but buffs, and those of a fellow.
extern const Seq<Str> GetInChildrenDefaultFilter, GetInChildrenFellowFilter;

// The value with the multiplier and the addition of the character itself and of its children.
double ApplyChildrenValue(const IESObject& ies, IES::Key mul, IES::Key add, double value, const Seq<Str>& filter);

// Those of every character, and those that only players have besides, in the order in which they are bound.
Seq<Sym> CommonStats();
Seq<Sym> PlayerStats();
// Null for an unknown name.
IESObject::CPDelegate Find(Sym name);

}  // namespace ZoneServerLib::Scripting::FieldCharCp
