#include "data/IES/PropertyMap.h"

#include <cstdlib>
#include <cstring>
#include <new>
#include <unordered_set>

#include "data/IES/IESException.h"

namespace IES {

// Names in order with their index, in one block that all maps with these names use.
class PropertyLayout {
 public:
  // The layout of these names, at least one; throws if one stands twice. The caller gets a count.
  static PropertyLayout* Of(const Sym* names, uint32_t size) {
    uint64_t hash = 0;
    for (uint32_t i = 0; i < size; ++i) hash = Next(hash, names[i]);
    return Of({names, names[size - 1], size, hash});
  }
  // The layout with one name more. It stays ready for the next map that grows the same way.
  PropertyLayout* With(Sym name) {
    if (!next_ || next_->names()[size] != name) {
      PropertyLayout* next = Of({names(), name, size + 1, Next(hash_, name)});
      Release(next_);
      next_ = next;
    }
    ++next_->refs_;
    return next_;
  }
  static void Release(PropertyLayout* layout) noexcept {
    while (layout && --layout->refs_ == 0) {
      All().erase(layout);
      PropertyLayout* next = layout->next_;
      std::free(layout);
      layout = next;
    }
  }
  static PropertyLayout& None() {
    static PropertyLayout& none = *Make({nullptr, Sym(), 0, 0});
    return none;
  }

  const uint32_t size;
  const Sym* names() const noexcept { return reinterpret_cast<const Sym*>(this + 1); }
  // The name's place, or -1.
  int64_t Find(Sym name) const noexcept {
    const uint32_t* index = Index();
    for (uint32_t at = Start(name);; at = (at + 1) & mask_) {
      if (!index[at]) return -1;
      if (names()[index[at] - 1] == name) return index[at] - 1;
    }
  }

 private:
  struct Names {
    const Sym* names;  // all but the last
    Sym last;
    uint32_t size;
    uint64_t hash;
  };
  struct ByNames {
    using is_transparent = void;
    static Names Of(const PropertyLayout* layout) noexcept {
      return {layout->names(), layout->names()[layout->size - 1], layout->size, layout->hash_};
    }
    static const Names& Of(const Names& names) noexcept { return names; }
    size_t operator()(const auto& names) const noexcept { return Of(names).hash; }
    bool operator()(const auto& a, const auto& b) const noexcept {
      const Names &x = Of(a), &y = Of(b);
      return x.hash == y.hash && x.size == y.size && x.last == y.last && !std::memcmp(x.names, y.names, (x.size - 1) * sizeof(Sym));
    }
  };

  using Layouts = std::unordered_set<PropertyLayout*, ByNames, ByNames>;
  static Layouts& All() {
    static Layouts& all = *new Layouts;
    return all;
  }
  // A name's address stands for it, which spares a look at the name itself.
  static uint64_t Bits(Sym name) noexcept { return __builtin_bit_cast(uint64_t, name) >> 4; }
  static uint64_t Next(uint64_t hash, Sym name) noexcept {
    hash = (hash ^ Bits(name)) * 0x9E3779B97F4A7C15;
    return hash ^ hash >> 32;
  }

  static PropertyLayout* Of(const Names& names) {
    if (auto found = All().find(names); found != All().end()) {
      ++(*found)->refs_;
      return *found;
    }
    PropertyLayout* layout = Make(names);
    All().insert(layout);
    return layout;
  }
  static PropertyLayout* Make(const Names& names) {
    uint32_t cells = 4;
    while (cells < names.size * 2) cells *= 2;
    void* memory = std::calloc(1, sizeof(PropertyLayout) + names.size * sizeof(Sym) + cells * sizeof(uint32_t));
    if (!memory) throw std::bad_alloc();
    auto* layout = new (memory) PropertyLayout(names, cells - 1);
    for (uint32_t i = 0; i < names.size; ++i) {
      const Sym name = i + 1 < names.size ? names.names[i] : names.last;
      if (layout->Find(name) >= 0) {
        std::free(memory);
        throw IESClassPropertyDuplicationException(name);
      }
      const_cast<Sym*>(layout->names())[i] = name;
      uint32_t at = layout->Start(name);
      while (layout->Index()[at]) at = (at + 1) & layout->mask_;
      layout->Index()[at] = i + 1;
    }
    return layout;
  }
  PropertyLayout(const Names& names, uint32_t mask) : size(names.size), mask_(mask), shift_(__builtin_clz(mask)), hash_(names.hash) {}

  uint32_t* Index() const noexcept { return reinterpret_cast<uint32_t*>(const_cast<Sym*>(names() + size)); }
  uint32_t Start(Sym name) const noexcept { return static_cast<uint32_t>(Bits(name)) * 0x9E3779B9u >> shift_; }

  uint32_t refs_ = 1;
  const uint32_t mask_, shift_;
  const uint64_t hash_;
  PropertyLayout* next_ = nullptr;  // the last one that With gave
};

PropertyMap::PropertyMap(const Sym* names, const IESProperty* values, uint32_t count) {
  if (!count) return;
  layout_ = PropertyLayout::Of(names, count);
  Reserve(count);
  for (; size_ < count; ++size_) new (values_ + size_) IESProperty(values[size_]);
}

PropertyMap::Iterator PropertyMap::begin() const noexcept { return {layout_ ? layout_->names() : nullptr, values_}; }
PropertyMap::Iterator PropertyMap::end() const noexcept { return {nullptr, values_ + size_}; }

IESProperty* PropertyMap::Find(Sym name) const noexcept {
  if (!layout_) return nullptr;
  const int64_t place = layout_->Find(name);
  return place < 0 ? nullptr : values_ + place;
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
