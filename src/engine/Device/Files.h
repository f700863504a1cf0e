// Files on the device. The result tells of failures; paths are UTF-8.
#pragma once

#include <vector>

#include "base/Str.h"

namespace engine::Files {

// All files below the folder, as paths from there on ("effect/fire"), in the order of the alphabet.
std::vector<Str> Walk(const Str& folder);
bool Exists(const Str& path);
// The bytes; absent if there is no such file.
Str Read(const Str& path);
// Makes its folders, and replaces the file in one step: a kill in between leaves the old one. False, with a line in the log, if
// the disk refuses; then too the old one stays.
bool Write(const Str& path, std::string_view bytes);
// A file, or a folder with all in it. False: it is still there.
bool Delete(const Str& path);
// Deletes the folders below it that hold no file.
void DeleteEmptyFolders(const Str& folder);
// As zlib counts it.
uint32_t Crc32(std::string_view bytes);
// Of a file, which may be larger than memory; that of no bytes if there is none.
uint32_t Crc32OfFile(const Str& path);

}  // namespace engine::Files
