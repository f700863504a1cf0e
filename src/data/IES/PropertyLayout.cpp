#include "data/IES/PropertyLayout.h"

#include <cstdlib>
#include <cstring>
#include <new>
#include <unordered_set>

#include "data/IES/IESException.h"

namespace IES {

struct PropertyLayout::Names {
  const Sym* names;  // all but the last
  Sym last;
  uint32_t size;
  uint64_t hash;
};

struct PropertyLayout::ByNames {
  using is_transparent = void;
  static Names Of(const PropertyLayout* layout) noexcept {
    return {layout->names(), layout->names()[layout->size_ - 1], layout->size_, layout->hash_};
  }
  static const Names& Of(const Names& names) noexcept { return names; }
  size_t operator()(const auto& names) const noexcept { return Of(names).hash; }
  bool operator()(const auto& a, const auto& b) const noexcept {
    const Names &x = Of(a), &y = Of(b);
    return x.hash == y.hash && x.size == y.size && x.last == y.last && !std::memcmp(x.names, y.names, (x.size - 1) * sizeof(Sym));
  }
};

// All layouts in use.
struct PropertyLayout::Layouts : std::unordered_set<PropertyLayout*, ByNames, ByNames> {
  static Layouts& All() {
    static Layouts& all = *new Layouts;
    return all;
  }
};

uint64_t PropertyLayout::Next(uint64_t hash, Sym name) noexcept {
  hash = (hash ^ Bits(name)) * 0x9E3779B97F4A7C15;
  return hash ^ hash >> 32;
}

PropertyLayout* PropertyLayout::Of(const Sym* names, uint32_t size) {
  if (!size) return ++None().refs_, &None();
  uint64_t hash = 0;
  for (uint32_t i = 0; i < size; ++i) hash = Next(hash, names[i]);
  return Of({names, names[size - 1], size, hash});
}

PropertyLayout* PropertyLayout::With(Sym name) {
  if (!next_ || next_->names()[size_] != name) {
    PropertyLayout* next = Of({names(), name, size_ + 1, Next(hash_, name)});
    Release(next_);
    next_ = next;
  }
  ++next_->refs_;
  return next_;
}

PropertyLayout& PropertyLayout::None() {
  static PropertyLayout& none = *Make({nullptr, Sym(), 0, 0});
  return none;
}

void PropertyLayout::Release(PropertyLayout* layout) noexcept {
  while (layout && --layout->refs_ == 0) {
    Layouts::All().erase(layout);
    PropertyLayout* next = layout->next_;
    std::free(layout);
    layout = next;
  }
}

PropertyLayout* PropertyLayout::Of(const Names& names) {
  Layouts& all = Layouts::All();
  if (auto found = all.find(names); found != all.end()) {
    ++(*found)->refs_;
    return *found;
  }
  PropertyLayout* layout = Make(names);
  all.insert(layout);
  return layout;
}

PropertyLayout* PropertyLayout::Make(const Names& names) {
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
PropertyLayout::PropertyLayout(const Names& names, uint32_t mask) noexcept
    : size_(names.size), mask_(mask), shift_(__builtin_clz(mask)), hash_(names.hash) {}

}  // namespace IES
