// Hash tables that enumerate in the order in which items were added. After
// removals the next addition takes the most recently freed place, so the order
// is the same on every machine and in every run.
//
// Changing a table while walking it is safe for the walk: removing (also the
// current item) never moves other items, and a loop goes on behind its place.
// Adding may move all items, so references to them die with it.
#pragma once

#include <initializer_list>
#include <new>
#include <utility>

#include "base/Hash.h"

namespace base {

[[noreturn]] void ThrowKeyNotFound();
[[noreturn]] void ThrowKeyNotFound(std::string_view key);
[[noreturn]] void ThrowKeyNotFound(int64_t key);
[[noreturn]] void ThrowDuplicateKey();
[[noreturn]] void ThrowTableTooLarge();

// Names the key if it is a text or a number.
template <class K>
[[noreturn]] void ThrowNoSuchKey(const K& key) {
  if constexpr (std::is_convertible_v<const K&, std::string_view>)
    ThrowKeyNotFound(std::string_view(key));
  else if constexpr (std::is_integral_v<K> || std::is_enum_v<K>)
    ThrowKeyNotFound(static_cast<int64_t>(key));
  else
    ThrowKeyNotFound();
}

// The common base of both tables. Items lie in one array in the order of their places;
// the heads of the chains follow it in the same block.
template <class K, class Item>
class OrderedTable {
 protected:
  struct Entry;

  template <class Table, class I>
  class Iter {
   public:
    using iterator_category = std::forward_iterator_tag;
    using difference_type = ptrdiff_t;
    using value_type = Item;
    using reference = I&;
    using pointer = I*;

    Iter() = default;
    Iter(Table* table, int32_t place) : table_(table), place_(place) {}
    template <class T2, class I2>
    requires std::is_convertible_v<I2*, I*> Iter(const Iter<T2, I2>& other) : table_(other.table_), place_(other.place_) {}
    I& operator*() const { return table_->entries_[place_].item; }
    I* operator->() const { return &**this; }
    Iter& operator++() {
      place_ = table_->Next(place_ + 1);
      return *this;
    }
    Iter operator++(int) {
      Iter old = *this;
      ++*this;
      return old;
    }
    bool operator==(const Iter& other) const { return place_ == other.place_; }

   private:
    template <class, class>
    friend class Iter;
    Table* table_ = nullptr;
    int32_t place_ = kNone;
  };

 public:
  using key_type = K;
  using value_type = Item;
  using size_type = size_t;
  using iterator = Iter<OrderedTable, Item>;
  using const_iterator = Iter<const OrderedTable, const Item>;
  using KeyArg = base::KeyArg<K>;

  size_t size() const noexcept { return used_ - freeCount_; }
  bool empty() const noexcept { return used_ == freeCount_; }

  iterator begin() noexcept { return {this, Next(0)}; }
  iterator end() noexcept { return {this, kNone}; }
  const_iterator begin() const noexcept { return {this, Next(0)}; }
  const_iterator end() const noexcept { return {this, kNone}; }
  iterator find(KeyArg key) { return {this, PlaceOf(key, HashOf(key))}; }
  const_iterator find(KeyArg key) const { return {this, PlaceOf(key, HashOf(key))}; }
  bool contains(KeyArg key) const { return PlaceOf(key, HashOf(key)) != kNone; }

  // Items are destroyed after they have left the table, so their destructors
  // may use it.
  bool Remove(KeyArg key) {
    if (empty()) return false;
    uint32_t hash = HashOf(key);
    for (int32_t* link = &Head(hash); *link != kNone; link = &entries_[*link].next) {
      Entry& entry = entries_[*link];
      if (entry.hash != hash || !(KeyArg(KeyOf(entry.item)) == key)) continue;
      int32_t place = *link;
      *link = entry.next;
      if constexpr (std::is_trivially_destructible_v<Item>) {
        Free(place);
      } else {
        Holder out(entry.item);
        entry.item.~Item();
        Free(place);
      }
      return true;
    }
    return false;
  }
  bool erase(KeyArg key) { return Remove(key); }

  void clear() {
    OrderedTable old;
    old.Swap(*this);
    old.DestroyItems();
    old.Reset();
    if (!entries_) old.Swap(*this);  // keep the memory, unless a destructor has added items
  }

  void reserve(size_t count) {
    if (count > capacity_) {
      OrderedTable bigger(count);
      bigger.TakeFrom(*this);
    }
  }

 protected:
  static constexpr int32_t kNone = -1;
  // A free place's `next` holds kFree - (the place freed before it, or kNone).
  static constexpr int32_t kFree = -3;

  struct Entry {
    Entry() {}
    ~Entry() {}
    union {
      Item item;
    };
    uint32_t hash;
    int32_t next;
  };

  // A removed item on its way out.
  struct Holder {
    explicit Holder(Item& from) : item(Moved(from)) {}
    Item item;
  };

  OrderedTable() = default;
  OrderedTable(const OrderedTable& other) : OrderedTable() {
    if (other.empty()) return;
    Allocate(other.size());
    for (int32_t place = other.Next(0); place != kNone; place = other.Next(place + 1)) {
      const Entry& entry = other.entries_[place];
      ::new (Memory(used_)) Item(entry.item);
      Link(used_++, entry.hash);
    }
  }
  OrderedTable(OrderedTable&& other) noexcept { Swap(other); }
  OrderedTable& operator=(const OrderedTable& other) { return *this = OrderedTable(other); }
  OrderedTable& operator=(OrderedTable&& other) noexcept {
    OrderedTable taken(static_cast<OrderedTable&&>(other));
    Swap(taken);
    return *this;
  }
  ~OrderedTable() {
    if constexpr (!std::is_trivially_destructible_v<Item>) {
      while (!empty()) clear();
    }
    ::operator delete(entries_);
  }

  static const K& KeyOf(const Item& item) {
    if constexpr (std::is_same_v<Item, const K>) {
      return item;
    } else {
      return item.first;
    }
  }
  static uint32_t HashOf(KeyArg key) { return static_cast<uint32_t>(Hash<std::remove_cvref_t<KeyArg>>()(key) * hashSeeds.Factor >> 32); }

  int32_t PlaceOf(KeyArg key, uint32_t hash) const {
    if (!entries_) return kNone;
    int32_t place = Head(hash);
    while (place != kNone && !(entries_[place].hash == hash && KeyArg(KeyOf(entries_[place].item)) == key)) place = entries_[place].next;
    return place;
  }

  // Adds an item that isn't there yet. The arguments may refer into the table.
  template <class... A>
  Item& Insert(uint32_t hash, A&&... args) {
    int32_t place = free_;
    if (place != kNone) {
      int32_t before = kFree - entries_[place].next;
      ::new (Memory(place)) Item(static_cast<A&&>(args)...);
      free_ = before;
      --freeCount_;
    } else if (used_ < capacity_) {
      place = static_cast<int32_t>(used_);
      ::new (Memory(place)) Item(static_cast<A&&>(args)...);
      ++used_;
    } else {
      OrderedTable bigger(size_t{capacity_} * 2);
      place = static_cast<int32_t>(used_);
      ::new (bigger.Memory(place)) Item(static_cast<A&&>(args)...);
      bigger.TakeFrom(*this);
      ++used_;
    }
    Link(place, hash);
    return entries_[place].item;
  }

 private:
  explicit OrderedTable(size_t capacity) { Allocate(capacity); }

  void* Memory(size_t place) noexcept { return const_cast<std::remove_const_t<Item>*>(&entries_[place].item); }
  int32_t* Heads() const noexcept { return reinterpret_cast<int32_t*>(entries_ + capacity_); }
  int32_t& Head(uint32_t hash) const noexcept { return Heads()[hash >> shift_]; }

  int32_t Next(int32_t place) const noexcept {
    for (; static_cast<uint32_t>(place) < used_; ++place) {
      if (entries_[place].next >= kNone) return place;
    }
    return kNone;
  }

  // An item with its key moved out too, though the key is const to others.
  static auto Moved(Item& item) {
    if constexpr (std::is_same_v<Item, const K>) {
      return static_cast<K&&>(const_cast<K&>(item));
    } else {
      return Item(static_cast<K&&>(const_cast<K&>(item.first)), std::move(item.second));
    }
  }

  void Allocate(size_t count) {
    if (count > size_t{1} << 30) ThrowTableTooLarge();
    uint32_t capacity = 4, shift = 30;
    for (; capacity < count; capacity *= 2) --shift;
    static_assert(alignof(Entry) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    entries_ = static_cast<Entry*>(::operator new(capacity*(sizeof(Entry) + sizeof(int32_t))));
    capacity_ = capacity;
    shift_ = shift;
    Reset();
  }
  void Reset() noexcept {
    used_ = freeCount_ = 0;
    free_ = kNone;
    for (uint32_t i = 0; i < capacity_; ++i) Heads()[i] = kNone;
  }

  // Moves the other table's items to the same places here and then trades with
  // it. Places and free places stay what they were.
  void TakeFrom(OrderedTable& other) noexcept {
    for (uint32_t place = 0; place < other.used_; ++place) {
      Entry& from = other.entries_[place];
      if (from.next < kNone) {
        entries_[place].next = from.next;
        continue;
      }
      ::new (Memory(place)) Item(Moved(from.item));
      from.item.~Item();
      Link(place, from.hash);
    }
    used_ = other.used_;
    free_ = other.free_;
    freeCount_ = other.freeCount_;
    other.used_ = other.freeCount_ = 0;
    other.free_ = kNone;
    Swap(other);
  }

  void Link(size_t place, uint32_t hash) noexcept {
    int32_t& head = Head(hash);
    entries_[place].hash = hash;
    entries_[place].next = head;
    head = static_cast<int32_t>(place);
  }
  void Free(int32_t place) noexcept {
    entries_[place].next = kFree - free_;
    free_ = place;
    ++freeCount_;
  }
  void DestroyItems() noexcept {
    if constexpr (!std::is_trivially_destructible_v<Item>) {
      for (int32_t place = Next(0); place != kNone; place = Next(place + 1)) entries_[place].item.~Item();
    }
  }
  void Swap(OrderedTable& other) noexcept {
    std::swap(entries_, other.entries_);
    std::swap(capacity_, other.capacity_);
    std::swap(shift_, other.shift_);
    std::swap(used_, other.used_);
    std::swap(freeCount_, other.freeCount_);
    std::swap(free_, other.free_);
  }

  Entry* entries_ = nullptr;
  uint32_t capacity_ = 0, shift_ = 0;
  uint32_t used_ = 0, freeCount_ = 0;  // places ever used, and free ones among them
  int32_t free_ = kNone;               // the most recently freed place
};

template <class K, class V>
class OrderedMap : public OrderedTable<K, std::pair<const K, V>> {
  using Table = OrderedTable<K, std::pair<const K, V>>;

 public:
  using mapped_type = V;
  using typename Table::KeyArg;

  OrderedMap() = default;
  // Throws ArgumentError on a repeated key.
  OrderedMap(std::initializer_list<std::pair<const K, V>> items) {
    this->reserve(items.size());
    for (auto& [key, value] : items) Add(key, value);
  }

  // The value, or null when the key is missing.
  V* Find(KeyArg key) { return ValueAt(this->PlaceOf(key, this->HashOf(key))); }
  const V* Find(KeyArg key) const { return const_cast<OrderedMap*>(this)->Find(key); }

  // Throws KeyNotFoundError.
  V& at(KeyArg key) {
    V* value = Find(key);
    if (!value) ThrowNoSuchKey(key);
    return *value;
  }
  const V& at(KeyArg key) const { return const_cast<OrderedMap*>(this)->at(key); }

  template <class Q = K>
  V& operator[](Q&& key) {
    KeyArg look = key;
    uint32_t hash = this->HashOf(look);
    if (V* value = ValueAt(this->PlaceOf(look, hash))) return *value;
    return this->Insert(hash, K(static_cast<Q&&>(key)), V()).second;
  }

  // Throws ArgumentError when the key is there already.
  template <class Q = K, class W = V>
  requires std::is_convertible_v<W&&, V> V& Add(Q&& key, W&& value) {
    auto [place, added] = TryAdd(static_cast<Q&&>(key), static_cast<W&&>(value));
    if (!added) ThrowDuplicateKey();
    return *place;
  }

  // The value under the key, and whether it was added now. A value that isn't
  // needed is left untouched.
  template <class Q = K, class W = V>
  requires std::is_convertible_v<W&&, V> std::pair<V*, bool> TryAdd(Q&& key, W&& value) {
    KeyArg look = key;
    uint32_t hash = this->HashOf(look);
    if (V* present = ValueAt(this->PlaceOf(look, hash))) return {present, false};
    return {&this->Insert(hash, K(static_cast<Q&&>(key)), static_cast<W&&>(value)).second, true};
  }

  // The same keys with equal values, in any order.
  friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
    if (a.size() != b.size()) return false;
    for (auto& [key, value] : a) {
      const V* other = b.Find(key);
      if (!other || !(value == *other)) return false;
    }
    return true;
  }

 private:
  V* ValueAt(int32_t place) { return place == Table::kNone ? nullptr : &typename Table::iterator(this, place)->second; }
};

template <class T>
class OrderedSet : public OrderedTable<T, const T> {
  using Table = OrderedTable<T, const T>;

 public:
  using typename Table::KeyArg;

  OrderedSet() = default;
  OrderedSet(std::initializer_list<T> items) {
    this->reserve(items.size());
    for (auto& item : items) Add(item);
  }

  // False when the item was there already.
  template <class Q = T>
  bool Add(Q&& item) {
    KeyArg look = item;
    uint32_t hash = this->HashOf(look);
    if (this->PlaceOf(look, hash) != Table::kNone) return false;
    this->Insert(hash, T(static_cast<Q&&>(item)));
    return true;
  }

  // The same items, in any order.
  friend bool operator==(const OrderedSet& a, const OrderedSet& b) {
    if (a.size() != b.size()) return false;
    for (auto& item : a) {
      if (!b.contains(item)) return false;
    }
    return true;
  }
};

}  // namespace base

using namespace base;
