// A map in a record, enumerated in the order of addition: like Seq it can be
// absent, a copy is cheap, and copies part company on the first write. Reading
// never copies: write through the functions named for it.
#pragma once

#include "base/Counted.h"
#include "base/OrderedMap.h"

namespace base {

template <class K, class V>
class Dict {
 public:
  using key_type = K;
  using mapped_type = V;
  using Map = OrderedMap<K, V>;
  using KeyArg = base::KeyArg<K>;

  constexpr Dict() noexcept = default;
  constexpr Dict(std::nullptr_t) noexcept {}
  constexpr Dict(Empty) noexcept : map_(base::empty) {}
  // Takes {{key, value}, ...}. A template, so that `{empty}` doesn't look into a V that is only declared.
  template <class Item = std::pair<const K, V>>
  requires std::is_same_v<Item, std::pair<const K, V>> Dict(std::initializer_list<Item> items) : Dict(Map(items)) {}
  explicit Dict(Map map) : map_(base::empty) {
    if (!map.empty()) map_.Own() = static_cast<Map&&>(map);
  }

  bool IsNull() const noexcept { return map_.IsNull(); }
  size_t size() const noexcept { return map_.get() ? map_.get()->size() : 0; }
  bool empty() const noexcept { return size() == 0; }
  auto begin() const noexcept { return map_.get() ? map_.get()->begin() : typename Map::const_iterator(); }
  auto end() const noexcept { return map_.get() ? map_.get()->end() : typename Map::const_iterator(); }
  // The value, or null when the key is missing.
  const V* Find(KeyArg key) const { return map_.get() ? map_.get()->Find(key) : nullptr; }
  bool contains(KeyArg key) const { return Find(key); }
  // Throws KeyNotFoundError.
  const V& operator[](KeyArg key) const {
    const V* value = Find(key);
    if (!value) ThrowNoSuchKey(key);
    return *value;
  }

  // Writing. An absent map becomes an empty one first.
  V& Set(K key, V value) { return map_.Own()[static_cast<K&&>(key)] = static_cast<V&&>(value); }
  // Throws ArgumentError when the key is there already.
  V& Add(K key, V value) { return map_.Own().Add(static_cast<K&&>(key), static_cast<V&&>(value)); }
  // Throws KeyNotFoundError.
  V& At(KeyArg key) { return map_.Own().at(key); }
  bool Remove(KeyArg key) { return contains(key) && map_.Own().Remove(key); }
  void Clear() {
    if (!empty()) map_.Own().clear();
    if (IsNull()) *this = Dict(base::empty);
  }
  // The whole map, to change in place.
  Map& Edit() { return map_.Own(); }

  Dict Share() {
    map_.Share();
    return *this;
  }
  // A map of its own with the same items, also from a shared one.
  Dict Copy() const { return map_.get() ? Dict(*map_.get()) : *this; }

  // The same keys with equal values, in any order; an absent map equals an empty one.
  friend bool operator==(const Dict& a, const Dict& b) {
    return a.empty() || b.empty() ? a.size() == b.size() : *a.map_.get() == *b.map_.get();
  }

 private:
  CopyOnWrite<Map> map_;
};

}  // namespace base
