// Properties by name, in the order in which they were added. Maps with the same
// names in the same order share one layout, so a row costs its values and little
// more.
#pragma once

#include "data/IES/IESProperty.h"
#include "data/IES/PropertyLayout.h"

namespace IES {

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
  // Takes the values away. Throws IESClassPropertyDuplicationException if a name stands twice.
  PropertyMap(const Sym* names, IESProperty* values, uint32_t count);
  PropertyMap(PropertyMap&& other) noexcept { Swap(other); }
  PropertyMap& operator=(PropertyMap&& other) noexcept {
    PropertyMap old(static_cast<PropertyMap&&>(other));
    Swap(old);
    return *this;
  }
  ~PropertyMap();

  uint32_t size() const noexcept { return size_; }
  bool empty() const noexcept { return size_ == 0; }
  Iterator begin() const noexcept { return {layout_ ? layout_->names() : nullptr, values_}; }
  Iterator end() const noexcept { return {nullptr, values_ + size_}; }
  // Null if it isn't there. The place stays good until a property is added or removed.
  IESProperty* Find(Sym name) const noexcept {
    const int64_t place = layout_ ? layout_->Find(name) : -1;
    return place < 0 ? nullptr : values_ + place;
  }
  // The name must be new.
  IESProperty& Add(Sym name, const IESProperty& value);
  bool Remove(Sym name);

 private:
  void Reserve(uint32_t capacity);
  void Swap(PropertyMap& other) noexcept;

  PropertyLayout* layout_ = nullptr;
  IESProperty* values_ = nullptr;
  uint32_t size_ = 0, capacity_ = 0;
};

}  // namespace IES
