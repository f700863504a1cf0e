// The game's tables as files, the way they are written: each folder of the root has its own below "load_when_boot/ies".
#pragma once

#include <filesystem>
#include <vector>

#include "base/Str.h"

namespace IES {

// By name, so that they come in the same order on every machine. Empty if there is no such folder.
std::vector<std::filesystem::path> XmlFilesBelow(const std::filesystem::path& folder);
std::vector<std::filesystem::path> FoldersIn(const std::filesystem::path& folder);
// Registers the tables of all files below it.
void ParseTablesBelow(const std::filesystem::path& folder);
// Reports what the registered tables' schemas refuse. To be called once all are there.
void CheckTables();
// Registers the tables of all the root's folders, and checks them.
void ParseDataFolder(const Str& root);

}  // namespace IES
