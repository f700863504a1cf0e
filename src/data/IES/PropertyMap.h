// Properties by name, in the order in which they were added. Maps with the same
// names in the same order share one layout, so a row costs its values and little
// more.
#pragma once

#include "data/IES/IESProperty.h"
#include "data/IES/Key.h"

namespace IES {

class PropertyLayout;

class PropertyMap {
 public:
  struct Item {
    Sym first;
    const IESProperty& second;
  };
  class Iterator {
   public:
    Iterator(const Sym* name, const IESProperty* value) noexcept : name_(name), value_(value) {}
    Item operator*() const noexcept { return {*name_, *value_}; }
    Iterator& operator++() noexcept {
      ++name_;
      ++value_;
      return *this;
    }
    friend bool operator==(Iterator a, Iterator b) noexcept { return a.value_ == b.value_; }

   private:
    const Sym* name_;
    const IESProperty* value_;
  };

  PropertyMap() noexcept = default;
  // Takes distinct names with their values.
  PropertyMap(const Sym* names, IESProperty* values, uint32_t count);
  PropertyMap(const PropertyMap&) = delete;
  PropertyMap& operator=(const PropertyMap&) = delete;
  ~PropertyMap() { Clear(); }

  uint32_t size() const noexcept { return size_; }
  bool empty() const noexcept { return size_ == 0; }
  Iterator begin() const noexcept;
  Iterator end() const noexcept;
  // Null if it isn't there. The place stays good until a property is added or removed.
  IESProperty* Find(Sym name) const noexcept;
  // The name must be new.
  IESProperty& Add(Sym name, IESProperty value);
  bool Remove(Sym name);
  void Clear() noexcept;

 private:
  PropertyLayout* layout_ = nullptr;
  IESProperty* values_ = nullptr;
  uint32_t size_ = 0, capacity_ = 0;
};

}  // namespace IES
