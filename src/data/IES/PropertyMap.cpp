#include "data/IES/PropertyMap.h"

#include <cstdlib>
#include <new>

namespace IES {

PropertyMap::PropertyMap(const Sym* names, IESProperty* values, uint32_t count) {
  if (!count) return;
  layout_ = PropertyLayout::Of(names, count);
  Reserve(count);
  for (; size_ < count; ++size_) new (values_ + size_) IESProperty(static_cast<IESProperty&&>(values[size_]));
}

IESProperty& PropertyMap::Add(Sym name, const IESProperty& value) {
  // The value may be one of the map's own.
  IESProperty copy(value);
  PropertyLayout* layout = (layout_ ? *layout_ : PropertyLayout::None()).With(name);
  if (size_ == capacity_) Reserve(capacity_ ? capacity_ * 2 : 4);
  PropertyLayout::Release(layout_);
  layout_ = layout;
  return *new (values_ + size_++) IESProperty(static_cast<IESProperty&&>(copy));
}

bool PropertyMap::Remove(Sym name) {
  IESProperty* value = Find(name);
  if (!value) return false;
  PropertyMap rest;
  for (auto [other, kept] : *this)
    if (other != name) rest.Add(other, kept);
  Swap(rest);
  return true;
}

void PropertyMap::Swap(PropertyMap& other) noexcept {
  std::swap(layout_, other.layout_);
  std::swap(values_, other.values_);
  std::swap(size_, other.size_);
  std::swap(capacity_, other.capacity_);
}

PropertyMap::~PropertyMap() {
  for (uint32_t i = 0; i < size_; ++i) values_[i].~IESProperty();
  std::free(static_cast<void*>(values_));
  PropertyLayout::Release(layout_);
}

// Properties can be moved as bytes: all that they hold is a number or a pointer.
void PropertyMap::Reserve(uint32_t capacity) {
  void* values = std::realloc(static_cast<void*>(values_), capacity * sizeof(IESProperty));
  if (!values) throw std::bad_alloc();
  values_ = static_cast<IESProperty*>(values);
  capacity_ = capacity;
}

}  // namespace IES
