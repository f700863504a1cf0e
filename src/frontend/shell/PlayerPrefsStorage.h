// Keeps the client's settings in the program's stored preferences: whole numbers, reals and texts as they are, booleans
// as 1 and 0, all else as JSON.
#pragma once

#include "foundation/Stowlet/IStowletStorage.h"

class PlayerPrefsStorage final : public Stowlet::IStowletStorage {
 public:
  void Save() override;
  void DeleteAll() override;
  void DeleteKey(std::string_view key) override;
  void Set(std::string_view key, const Type& type, const void* value) override;
  bool Get(std::string_view key, const Type& type, void* value) override;
  bool HasKey(std::string_view key) override;
};
