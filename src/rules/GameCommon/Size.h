// A rough estimate of a record's memory, for diagnostics.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"

namespace GameCommon::Size {

struct Summer {
  size_t avgStringSize, bytes = 0;

  template <class... Fields>
  void operator()(const char*, const Fields&... fields) {
    ((bytes += sizeof(fields) + Behind(fields)), ...);
  }
  template <class Field>
  size_t Behind(const Field&) const {
    return 0;
  }
  size_t Behind(const Str&) const { return avgStringSize; }
  template <class Item>
  size_t Behind(const Seq<Item>& list) const {
    return list.size() * (sizeof(Item) + (std::is_same_v<Item, Str> ? avgStringSize : 0));
  }
};

// In bytes, over the record's FIELDS: a list counts its elements too, and each text avgStringSize.
template <class T>
size_t GetSizeOfObject(T& obj, size_t avgStringSize = 0) {
  Summer sum{avgStringSize};
  obj.fields(sum);
  return sum.bytes;
}

}  // namespace GameCommon::Size
