// Where the settings store keeps its values on the device.
#pragma once

#include "base/Reflect.h"

namespace Stowlet {

// Values come with their type: numbers, texts, lists, maps and records with FIELDS.
class IStowletStorage {
 public:
  // Makes what was written durable.
  virtual void Save() = 0;
  virtual void DeleteAll() = 0;
  virtual void DeleteKey(std::string_view key) = 0;
  virtual void Set(std::string_view key, const Type& type, const void* value) = 0;
  // False, and the value stays as it is, if there is none that can be read.
  virtual bool Get(std::string_view key, const Type& type, void* value) = 0;
  virtual bool HasKey(std::string_view key) = 0;

 protected:
  ~IStowletStorage() = default;
};

// Keeps nothing.
class EmptyStorage final : public IStowletStorage {
 public:
  void Save() override {}
  void DeleteAll() override {}
  void DeleteKey(std::string_view) override {}
  void Set(std::string_view, const Type&, const void*) override {}
  bool Get(std::string_view, const Type&, void*) override { return false; }
  bool HasKey(std::string_view) override { return false; }
};

}  // namespace Stowlet
