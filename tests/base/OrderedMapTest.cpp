/*
 * Checks a hash table that is walked in the order of its places, and the set built the same way.
 * Removing an item leaves a gap that the next addition fills, so the order is that of insertion
 * only until something is removed. The tests follow this rule by hand and against a simple model,
 * then change the table while it is walked, from its own values and from destructors of its items.
 * The last two check that keys chosen to collide stay spread out.
 */
#include <gtest/gtest.h>

#include <memory>
#include <random>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Dict.h"
#include "base/Errors.h"
#include "base/OrderedMap.h"

namespace {

// A member whose value type is only declared must compile.
struct Later;
// The constructor and destructor are only declared here, because creating and destroying the
// members needs the complete Later, which follows.
struct Owner {
  Owner();
  ~Owner();
  OrderedMap<int, Later> map;
  OrderedSet<Later*> set;
};
struct Later {
  OrderedMap<Str, Later> children;
};
Owner::Owner() = default;
Owner::~Owner() = default;

// Joins the keys in the order of the walk, so that one short text shows which place each item has.
template <class Map>
std::string Keys(const Map& map) {
  std::string keys;
  for (auto& [key, value] : map) keys += key;
  return keys;
}

TEST(OrderedMap, NextAdditionTakesTheMostRecentlyFreedPlace) {
  // Creates and destroys an Owner, so that the members declared with an incomplete type are run
  // and not just compiled.
  Owner();
  OrderedMap<char, int> map{{'a', 1}, {'b', 2}, {'c', 3}, {'d', 4}, {'e', 5}};
  EXPECT_TRUE(map.Remove('b'));
  EXPECT_TRUE(map.Remove('d'));
  EXPECT_FALSE(map.Remove('d'));
  EXPECT_EQ(Keys(map), "ace");
  auto copy = map;  // a copy has no gaps: it goes on at the end
  // The place of 'd' was freed last, so 'x' lands between 'c' and 'e', not at the end and not in
  // the older gap of 'b'.
  map.Add('x', 0);
  EXPECT_EQ(Keys(map), "acxe");
  map.reserve(100);  // growing keeps places, the free ones too
  map.Add('y', 0);
  // 'y' took the last gap, that of 'b', so 'z' goes to the end.
  map.Add('z', 0);
  EXPECT_EQ(Keys(map), "aycxez");
  copy.Add('x', 0);
  EXPECT_EQ(Keys(copy), "acex");
  // Clearing forgets the gaps as well, and filling starts again at the first place.
  map.clear();
  for (char key : {'3', '1', '2'}) map[key];
  EXPECT_EQ(Keys(map), "312");
  // Frees the places 0, 1, 2 in this order. They are reused from the last one: 'a' gets 2, 'b'
  // gets 1, 'c' gets 0, and 'd' is appended, which reads "cbad".
  for (char key : {'3', '1', '2'}) map.Remove(key);
  for (char key : {'a', 'b', 'c', 'd'}) map[key];
  EXPECT_EQ(Keys(map), "cbad");
}

// The model is a vector of places with a stack of freed indexes. It searches linearly and is easy
// to trust, and the map has to show the same keys and values in the same order.
TEST(OrderedMap, AgreesWithAPlainModelOverManyRandomSteps) {
  // A fixed seed, so that a failure can be repeated.
  std::mt19937 random(7);
  OrderedMap<std::string, std::unique_ptr<int>> map;
  struct Place {
    std::string key;
    int value;
    bool used;
  };
  std::vector<Place> places;
  std::vector<size_t> freed;
  for (int step = 0; step < 20000; ++step) {
    // Long enough not to sit inside the string object; grows, then shrinks.
    std::string key = "a key that needs memory of its own " + std::to_string(random() % 700);
    auto place = std::find_if(places.begin(), places.end(), [&](auto& p) { return p.used && p.key == key; });
    bool present = place != places.end();
    // Additions prevail in the first half and removals in the second, so the table grows and then
    // gets many gaps.
    if (random() % 100 < (step < 10000 ? 60u : 40u)) {
      EXPECT_EQ(map.TryAdd(key, std::make_unique<int>(step)).second, !present);
      // TryAdd on a key that is there must keep the old value, so the model stays as it is.
      if (present) continue;
      if (freed.empty()) {
        places.push_back({key, step, true});
      } else {
        places[freed.back()] = {key, step, true};
        freed.pop_back();
      }
    } else {
      EXPECT_EQ(map.erase(key), present);
      if (!present) continue;
      // The old key stays in the vacated place, which is why the search above looks at used too.
      place->used = false;
      freed.push_back(place - places.begin());
    }
    if (step % 50) continue;
    auto it = map.begin();
    size_t count = 0;
    for (auto& p : places) {
      if (!p.used) continue;
      ++count;
      ASSERT_TRUE(it != map.end());
      ASSERT_EQ(it->first, p.key);
      ASSERT_EQ(*it->second, p.value);
      // Looking up a key must lead to the very item that the walk reaches, not to an equal one.
      ASSERT_EQ(map.Find(p.key), &it->second);
      ++it;
    }
    ASSERT_TRUE(it == map.end());
    ASSERT_EQ(map.size(), count);
  }
}

TEST(OrderedMap, NamesTheKeyThatIsMissing) {
  // Runs the read and returns the message of the KeyNotFoundError, or an empty text if nothing was
  // thrown.
  const auto missing = [](auto read) -> std::string {
    try {
      read();
    } catch (const KeyNotFoundError& error) {
      return error.Message().c_str();
    }
    return "";
  };
  EXPECT_EQ(missing([] { OrderedMap<Str, int>().at("two"); }), "The given key 'two' was not present in the dictionary.");
  // Reading a missing key with [] throws for a Dict, whereas OrderedMap's [] adds the key.
  EXPECT_EQ(missing([] { Dict<int, int>()[-7]; }), "The given key '-7' was not present in the dictionary.");
  // A pair has no text form to show, so the message leaves the key out.
  EXPECT_EQ(missing([] { OrderedMap<std::pair<int, int>, int>().at({1, 2}); }), "The given key was not present in the dictionary.");
}

TEST(OrderedMap, LooksUpTextByAnyText) {
  OrderedMap<Str, int> names{{"one", 1}};
  OrderedMap<std::string, int> strings;
  strings[std::string_view("two")] = 2;
  EXPECT_EQ(names.at("one"), 1);
  EXPECT_EQ(*names.Find(std::string("one")), 1);
  EXPECT_EQ(strings.find(Str("two"))->second, 2);
  EXPECT_EQ(names.Find("on"), nullptr);
  EXPECT_THROW(names.at("two"), KeyNotFoundError);
  try {
    // A failed Add must not touch the value that is there; the check for 1 below would notice.
    names.Add("one", 7);
    FAIL();
  } catch (const ArgumentError& e) {
    EXPECT_STREQ(e.what(), "An item with the same key has already been added.");
  }
  EXPECT_EQ(names.at("one"), 1);
  EXPECT_EQ(names, (OrderedMap<Str, int>{{"one", 1}}));
  EXPECT_NE(names, (OrderedMap<Str, int>{{"one", 2}}));
}

TEST(OrderedMap, MayChangeWhileItIsWalked) {
  OrderedMap<int, std::string> map;
  for (int i = 0; i < 100; ++i) map.Add(i, std::to_string(i));
  int seen = 0;
  for (auto& [key, value] : map) {
    ++seen;
    // Removal moves no other item, so the walk still sees all 100. The multiples of 3 from 0 to 99
    // are 34, which leaves 66.
    if (key % 3 == 0) map.Remove(key);  // by a reference into the item itself
  }
  EXPECT_EQ(seen, 100);
  EXPECT_EQ(map.size(), 66u);
  for (auto& [key, value] : map) {
    // The condition is what ends this loop: added items behind the current place are visited as
    // well and would otherwise add more without end.
    if (key < 1000) map.Add(key + 1000, "more");  // grows, and new ones behind the place are visited
  }
  EXPECT_EQ(map.size(), 132u);
  seen = 0;
  for (auto it = map.begin(); it != map.end(); ++it) {
    // After the clear, the next step has to arrive at end() rather than at an old item.
    if (++seen == 5) map.clear();
  }
  EXPECT_EQ(seen, 5);
}

TEST(OrderedMap, TakesAValueFromItself) {
  OrderedMap<int, std::string> map;
  map.Add(0, "a text that needs memory of its own");
  // The argument refers to a value inside the map, and adding may move the items to a larger
  // block. The new value must be taken before the old block goes.
  for (int i = 1; i < 100; ++i) map.Add(i, map.at(i - 1));
  EXPECT_EQ(map.at(99), map.at(0));
}

// An item whose destructor uses the table that held it.
struct Nosy {
  OrderedMap<int, std::shared_ptr<Nosy>>* map;
  int other;
  ~Nosy() {
    map->Remove(other);
    if (other == 0) map->TryAdd(50, nullptr);
  }
};

TEST(OrderedMap, DestructorsOfItemsMayUseTheTable) {
  OrderedMap<int, std::shared_ptr<Nosy>> map;
  auto fill = [&] {
    for (int i = 0; i < 4; ++i) map.Add(i, std::make_shared<Nosy>(&map, (i + 1) % 4));
  };
  fill();
  map.Remove(0);  // takes all the others with it
  // The item that is left is 50, added by the last destructor in the chain.
  EXPECT_EQ(map.size(), 1u);
  map.clear();
  fill();
  map.clear();
  // An item that is added while clear runs survives it.
  EXPECT_EQ(map.size(), 1u);
  EXPECT_TRUE(map.contains(50));
  // Leaves the map full, so that its own destructor has to cope with the same calls.
  fill();
}

TEST(OrderedSet, KeepsOrderAndRefusesRepeats) {
  OrderedSet<std::pair<int, int>> set{{3, 1}, {1, 3}, {3, 1}};
  EXPECT_EQ(set.size(), 2u);
  EXPECT_FALSE(set.Add({1, 3}));
  set.Remove({3, 1});
  EXPECT_TRUE(set.Add({9, 9}));
  // The freed first place goes to the new pair, so it comes before {1, 3}. The comparison below
  // lists them the other way round and still holds: equality doesn't depend on order.
  EXPECT_EQ(*set.begin(), std::pair(9, 9));
  EXPECT_EQ(set, (OrderedSet<std::pair<int, int>>{{1, 3}, {9, 9}}));
  OrderedSet<Str> texts{"b", "a"};
  EXPECT_TRUE(texts.contains("a"));
  EXPECT_FALSE(texts.Add(std::string("b")));
}

}  // namespace

// These meet in any hash that multiplies by a known number: a sender of such keys would keep the reader busy.
TEST(OrderedMap, TextsMadeToMeetDont) {
  // The inputs differ in their second half only. Any two that hashed alike would leave the set
  // with fewer than 1000 entries.
  std::set<uint64_t> hashes;
  for (int i = 0; i < 1000; ++i) {
    const uint64_t halves[] = {0xE7037ED1A0B428DBull, static_cast<uint64_t>(i)};
    hashes.insert(base::HashBytes(halves, sizeof halves));
  }
  EXPECT_EQ(hashes.size(), 1000u);
}

// Counts how often two have to be compared.
struct Chosen {
  uint64_t Number;
  static inline int compared = 0;
  bool operator==(const Chosen& other) const { return ++compared, Number == other.Number; }
};
// Hands the number over unchanged, so spreading such keys is up to the table.
template <>
struct std::hash<Chosen> {
  size_t operator()(const Chosen& chosen) const { return chosen.Number; }
};

TEST(OrderedMap, NumbersMadeToMeetDont) {
  uint64_t inverse = 1;  // of the golden ratio's factor
  // Newton's method for an inverse modulo 2^64: each round doubles the number of correct low bits,
  // from 1 to 64 in six rounds.
  for (int i = 0; i < 6; ++i) inverse *= 2 - 0x9E3779B97F4A7C15ull * inverse;
  ASSERT_EQ(inverse * 0x9E3779B97F4A7C15ull, 1u);
  OrderedMap<Chosen, int> map;
  // Multiplied by the factor, each key gives just i, below 1000, so the upper bits of all products
  // are zero. A table that relied on that product would put them all together.
  for (uint64_t i = 0; i < 1000; ++i) map[Chosen{i * inverse}] = 1;
  // If every key met all earlier ones, this would be about 500,000 comparisons.
  EXPECT_LT(Chosen::compared, 100);
}
