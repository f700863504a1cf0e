#include <gtest/gtest.h>

#include <list>
#include <set>
#include <span>

#include "base/Seq.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Collections.h"
#include "foundation/Util/ExpiryCache.h"

using namespace Util;

namespace {

const std::vector<int> numbers = {1, 4, 6, 4};
constexpr auto isEven = [](int n) { return n % 2 == 0; };

TEST(Collections, SearchesGiveADefault) {
  EXPECT_EQ(Find(numbers, isEven), 4);
  EXPECT_EQ(Find(Seq<int>(), isEven), 0);
  EXPECT_EQ(Find(std::vector{&numbers}, [](auto) { return false; }), nullptr);
  EXPECT_EQ(FindLast(numbers, [](int n) { return n > 4; }), 6);
  EXPECT_EQ(FindAll(numbers, isEven), (std::vector{4, 6, 4}));
  EXPECT_EQ(IndexOf(numbers, 4), 1);
  EXPECT_EQ(IndexOf(numbers, 4, 2), 3);
  EXPECT_EQ(IndexOf(numbers, 4, 2, 1), -1);
  EXPECT_THROW(IndexOf(numbers, 4, 2, 3), OutOfRangeError);
  EXPECT_EQ(LastIndexOf(numbers, 4), 3);
  const int sorted[] = {1, 3, 5};
  EXPECT_EQ(BinarySearch(std::span(sorted), 5), 2);
  EXPECT_EQ(BinarySearch(std::span(sorted), 4), -3);
  EXPECT_EQ(BinarySearch(std::span(sorted), 6), -4);
  EXPECT_TRUE(Exists(numbers, 6) && Exists(numbers, isEven));
  EXPECT_TRUE(Contains(Seq<Str>{"a", "b"}, "b"));
  EXPECT_FALSE(Contains(Seq<Str>(), "b"));
  EXPECT_EQ(GetLastOrDefault(numbers), 4);
  EXPECT_EQ(GetFirstOrDefault(Seq<int>()), 0);
  EXPECT_EQ(GetAt(numbers, -1) + GetAt(numbers, 4), 0);
  const Seq<Str> texts{"7", " 8 ", "x", "1.5"};
  std::vector<int> read;
  for (int i = -1; i < 5; ++i) read.push_back(GetAtIntOrDefault(texts, i));
  EXPECT_EQ(read, (std::vector{0, 7, 8, 0, 0, 0}));
  EXPECT_EQ(SelectToList(texts, [](const Str& t) { return t.size(); }), (std::vector<size_t>{1, 3, 1, 3}));
}

TEST(Collections, ConcatWalksAgainAndAgain) {
  const std::vector<int> none;
  std::vector<int> walked;
  const Concat all(numbers, 9), one(none, 7);
  for (const auto* each : {&all, &all, &one})
    for (int item : *each) walked.push_back(item);
  EXPECT_EQ(walked, (std::vector{1, 4, 6, 4, 9, 1, 4, 6, 4, 9, 7}));
}

TEST(Collections, MapsAddUp) {
  OrderedMap<Str, int> counts{{"a", 2}};
  AddOrPlus(counts, "a", 3);
  AddRangeOrPlus(counts, Dict<Str, int>{{"b", 1}, {"a", 1}});
  EXPECT_EQ(counts, (OrderedMap<Str, int>{{"a", 6}, {"b", 1}}));
  AddRange(counts, Dict<Str, int>{{"a", 7}});
  EXPECT_EQ(GetOrDefault(counts, "a"), 7);
  EXPECT_EQ(GetOrDefault(counts, "x", 5), 5);
  Dict<Str, int> absent;
  AddOrPlus(absent, "a", 1);
  EXPECT_TRUE(absent.IsNull());
  EXPECT_EQ(GetOrDefault(absent, "a", 5), 5);
  OrderedSet<int> set;
  EXPECT_FALSE(AddRange(set, std::vector{1, 2, 2, 3}));
  EXPECT_TRUE(AddRange(set, std::vector{4, 5}));
  EXPECT_EQ(set.size(), 5u);
}

TEST(Collections, RandomSelectWarnsOfEmptyLists) {
  struct Warnings : Logger::DefaultLogger {
    std::string text;
    void Warn(std::string_view name, std::string_view format, Logger::LogArgs) override { (text += name) += format; }
  } warnings;
  Logger::Log::logger(&warnings);
  EXPECT_EQ(RandomSelect(std::vector<int>()) + RandomSelect(std::list<int>()), 0);
  Logger::Log::logger(nullptr);
  EXPECT_EQ(warnings.text, "RandomSelectlist is empty.RandomSelectarray is empty.");
  std::set<int> drawn;
  for (int i = 0; i < 200; ++i) drawn.insert(RandomSelect(std::list{1, 2, 3}));
  EXPECT_EQ(drawn, std::set({1, 2, 3}));
}

TEST(ExpiryCache, MakesItsValueAgainOnceExpired) {
  HeldClock clock(DateTime(2024, 1, 1, 12));
  int made = 0;
  const ExpiryCache<int> cache([&] {
    if (++made == 2) throw InvalidOperationError();
    return ExpiryCache<int>::Made{made, DateTime::Now().AddHours(1)};
  });
  EXPECT_FALSE(cache.IsValueCreated());
  EXPECT_EQ(cache.Value() + cache.Value(), 2);
  clock.Advance(TimeSpan(1, 0, 0));
  EXPECT_FALSE(cache.IsValueCreated());
  EXPECT_THROW(cache.Value(), InvalidOperationError);
  EXPECT_EQ(cache.ToString(), "3");
  EXPECT_THROW(ExpiryCache<int>(nullptr), ArgumentNullError);
}

}  // namespace
