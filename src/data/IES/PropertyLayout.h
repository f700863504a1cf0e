// Names in order with their index, in one block that all holders of these names share.
#pragma once

#include "base/Sym.h"

namespace IES {

class PropertyLayout {
 public:
  // The layout of these names; throws IESClassPropertyDuplicationException if one stands
  // twice. The caller gets a count, to be given back with Release.
  static PropertyLayout* Of(const Sym* names, uint32_t size);
  // With one name more. It stays ready for the next holder that grows the same way.
  PropertyLayout* With(Sym name);
  static PropertyLayout& None();
  static void Release(PropertyLayout* layout) noexcept;

  uint32_t size() const noexcept { return size_; }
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
  struct Names;
  struct ByNames;
  struct Layouts;

  PropertyLayout(const Names& names, uint32_t mask) noexcept;
  static PropertyLayout* Of(const Names& names);
  static PropertyLayout* Make(const Names& names);
  // A name's address stands for it, which spares a look at the name itself.
  static uint64_t Bits(Sym name) noexcept { return __builtin_bit_cast(uint64_t, name) >> 4; }
  static uint64_t Next(uint64_t hash, Sym name) noexcept;
  uint32_t* Index() const noexcept { return reinterpret_cast<uint32_t*>(const_cast<Sym*>(names() + size_)); }
  uint32_t Start(Sym name) const noexcept { return static_cast<uint32_t>(Bits(name)) * 0x9E3779B9u >> shift_; }

  uint32_t refs_ = 1;
  const uint32_t size_, mask_, shift_;
  const uint64_t hash_;
  PropertyLayout* next_ = nullptr;  // the last one that With gave
};

}  // namespace IES
