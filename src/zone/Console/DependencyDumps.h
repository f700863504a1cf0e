// Writes to files which calculated properties read which others, for work on formulas: the console's commands
// "cp_defs", "cp_defs2" and "cp_defs3". The frame waits for them.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"

namespace ZoneServerLib {

class GameEngine;
class ICommandOutput;

// Writes a file for each object and each of its children.
void DumpEachObject(GameEngine& engine, const Seq<Str>& args, ICommandOutput& output);
// Writes a file for each graph that differs from the others of its kind.
void DumpEachKind(GameEngine& engine, const Seq<Str>& args, ICommandOutput& output);
// Writes all graphs of a kind as one table, in source text.
void DumpMerged(GameEngine& engine, const Seq<Str>& args, ICommandOutput& output);

}  // namespace ZoneServerLib
