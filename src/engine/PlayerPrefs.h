// Small values that stay on the device: whole numbers, reals and texts by key. They are on disk once Save was called.
// A value reads as its default when another kind is asked for. Main thread only.
#pragma once

#include "base/Str.h"

namespace engine::PlayerPrefs {

// Reads the file, which Save will write; a missing one is empty. Until then nothing reaches the disk.
void Open(const Str& path);

int32_t GetInt(std::string_view key, int32_t defaultValue = 0);
float GetFloat(std::string_view key, float defaultValue = 0);
Str GetString(std::string_view key, const Str& defaultValue = "");
void SetInt(std::string_view key, int32_t value);
void SetFloat(std::string_view key, float value);
void SetString(std::string_view key, const Str& value);
bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();
// False, with a line in the log, if the disk refuses; the old file stays then.
bool Save();

}  // namespace engine::PlayerPrefs
