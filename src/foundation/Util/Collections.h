// Searches that give a default instead of failing, counting maps and random picks, for
// every kind of list and map; an absent one acts as an empty one. For the rest of what
// one does with lists there is <algorithm>.
#pragma once

#include <vector>

#include "base/Dict.h"
#include "base/Errors.h"

namespace Util {

template <class List>
using ItemOf = std::remove_cvref_t<decltype(*std::declval<const List&>().begin())>;

// The index of the first match among `count` items from `start` on, or -1.
template <class List, class Match>
int32_t FindIndex(const List& list, Match match, size_t start = 0, size_t count = SIZE_MAX) {
  const size_t size = list.size();
  if (start > size || (count != SIZE_MAX && count > size - start)) throw OutOfRangeError("count");
  for (size_t i = start; i < size && i - start < count; ++i)
    if (match(list[i])) return static_cast<int32_t>(i);
  return -1;
}
template <class List, class Match>
int32_t FindLastIndex(const List& list, Match match) {
  for (size_t i = list.size(); i-- > 0;)
    if (match(list[i])) return static_cast<int32_t>(i);
  return -1;
}
template <class List, class T>
int32_t IndexOf(const List& list, const T& value, size_t start = 0, size_t count = SIZE_MAX) {
  return FindIndex(
      list, [&](const auto& item) { return item == value; }, start, count);
}
template <class List, class T>
int32_t LastIndexOf(const List& list, const T& value) {
  return FindLastIndex(list, [&](const auto& item) { return item == value; });
}
// In a sorted list: the index of an equal item, or the complement of where it belongs.
template <class List, class T>
int32_t BinarySearch(const List& list, const T& value) {
  size_t from = 0, to = list.size();
  while (from < to) {
    const size_t middle = from + (to - from) / 2;
    if (list[middle] < value)
      from = middle + 1;
    else
      to = middle;
  }
  const auto place = static_cast<int32_t>(from);
  return from < list.size() && !(value < list[from]) ? place : ~place;
}

// The first or last match, or the type's default: null, 0, the empty text.
template <class List, class Match>
ItemOf<List> Find(const List& list, Match match) {
  for (const auto& item : list)
    if (match(item)) return item;
  return {};
}
template <class List, class Match>
ItemOf<List> FindLast(const List& list, Match match) {
  const int32_t index = FindLastIndex(list, match);
  return index < 0 ? ItemOf<List>() : list[static_cast<size_t>(index)];
}
template <class List, class Match>
std::vector<ItemOf<List>> FindAll(const List& list, Match match) {
  std::vector<ItemOf<List>> found;
  for (const auto& item : list)
    if (match(item)) found.push_back(item);
  return found;
}

// Whether some item matches, or equals a value.
template <class List, class Match>
bool Exists(const List& list, const Match& match) {
  for (const auto& item : list) {
    if constexpr (std::is_invocable_v<const Match&, decltype(item)>) {
      if (match(item)) return true;
    } else {
      if (item == match) return true;
    }
  }
  return false;
}
template <class List, class T>
bool Contains(const List& list, const T& value) {
  if constexpr (std::is_pointer_v<T>) {
    if (!value) throw ArgumentNullError("value");
  }
  return Exists(list, value);
}

template <class List>
ItemOf<List> GetAt(const List& list, int32_t index) {
  return index < 0 || static_cast<size_t>(index) >= list.size() ? ItemOf<List>() : list[static_cast<size_t>(index)];
}
template <class List>
ItemOf<List> GetFirstOrDefault(const List& list) {
  return GetAt(list, 0);
}
template <class List>
ItemOf<List> GetLastOrDefault(const List& list) {
  return GetAt(list, static_cast<int32_t>(list.size()) - 1);
}
int32_t ToIntOr0(std::string_view text) noexcept;
template <class Texts>
int32_t GetAtIntOrDefault(const Texts& texts, int32_t index) {
  return ToIntOr0(GetAt(texts, index));
}

template <class List, class Select>
auto SelectToList(const List& list, Select select) {
  std::vector<std::decay_t<decltype(select(*list.begin()))>> results;
  results.reserve(list.size());
  for (const auto& item : list) results.push_back(select(item));
  return results;
}

// The items of a list and then one more, without a copy: the list must outlive it.
template <class List>
class Concat {
 public:
  Concat(const List& list, ItemOf<List> last) : list_(list), last_(static_cast<ItemOf<List>&&>(last)) {}
  Concat(const List&&, ItemOf<List>) = delete;

  class Iterator {
   public:
    const ItemOf<List>& operator*() const { return at_ != all_->list_.end() ? *at_ : all_->last_; }
    Iterator& operator++() {
      if (at_ != all_->list_.end())
        ++at_;
      else
        done_ = true;
      return *this;
    }
    bool operator==(const Iterator& other) const { return at_ == other.at_ && done_ == other.done_; }

   private:
    friend Concat;
    using At = decltype(std::declval<const List&>().begin());
    Iterator(const Concat* all, At at, bool done) : all_(all), at_(at), done_(done) {}
    const Concat* all_;
    At at_;
    bool done_;
  };
  Iterator begin() const { return {this, list_.begin(), false}; }
  Iterator end() const { return {this, list_.end(), true}; }

 private:
  const List& list_;
  const ItemOf<List> last_;
};

// Adds to the key's value, or adds the key.
template <class K, class V>
void AddOrPlus(OrderedMap<K, V>& map, const std::type_identity_t<K>& key, std::type_identity_t<V> value) {
  auto [place, added] = map.TryAdd(key, value);
  if (!added) *place += value;
}
template <class K, class V>
void AddOrPlus(Dict<K, V>& map, const std::type_identity_t<K>& key, std::type_identity_t<V> value) {
  if (!map.IsNull()) AddOrPlus(map.Edit(), key, value);
}
template <class Map, class Other>
void AddRangeOrPlus(Map& map, const Other& other) {
  for (const auto& [key, value] : other) AddOrPlus(map, key, value);
}
// Stores the other map's entries over those of the same keys.
template <class K, class V, class Other>
void AddRange(OrderedMap<K, V>& map, const Other& other) {
  for (const auto& [key, value] : other) map[key] = value;
}
template <class K, class V, class Other>
void AddRange(Dict<K, V>& map, const Other& other) {
  if (!map.IsNull()) AddRange(map.Edit(), other);
}
// Whether every item was new. Adds all in any case.
template <class T, class List>
bool AddRange(OrderedSet<T>& set, const List& items) {
  bool allNew = true;
  for (const auto& item : items) allNew &= set.Add(item);
  return allNew;
}
template <class Map>
typename Map::mapped_type GetOrDefault(const Map& map, typename Map::KeyArg key, typename Map::mapped_type defaultValue = {}) {
  const auto* value = map.Find(key);
  return value ? *value : defaultValue;
}

// -1, and a warning, for an empty one.
int32_t RandomIndex(size_t size, const char* warning);
// A random item; the type's default, and a warning, if there is none.
template <class List>
ItemOf<List> RandomSelect(const List& list) {
  if constexpr (requires { list[size_t()], list.size(); }) {
    return GetAt(list, RandomIndex(list.size(), "list is empty."));
  } else {
    const std::vector<ItemOf<List>> items(list.begin(), list.end());
    return GetAt(items, RandomIndex(items.size(), "array is empty."));
  }
}

}  // namespace Util
