#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "base/Dict.h"
#include "base/EnumInfo.h"
#include "base/Errors.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Sym.h"

namespace {

enum class Late : short;
ENUM(Late, short, X = 3, Y);
ENUM(Colour, int, Red = 1 << 2, Green, Blue = Red | 1, Last = Blue, Neg = -4);

struct Node;
struct Holder {  // usable while Node is only declared
  ENUM(Mark, uint8_t, P, Q);
  Seq<Node> Nodes{empty};
  Dict<Str, Node> ByName{empty};
  Ref<Node> First;
};
Holder CopyOf(const Holder& holder) { return holder; }
struct Node {
  int Value = 0;
  Seq<Node> Nodes;
};

TEST(Str, AbsentReadsAsEmptyButIsToldApart) {
  const Str absent, none = "", text = "a";
  EXPECT_TRUE(absent.IsNull());
  EXPECT_FALSE(none.IsNull());
  EXPECT_EQ(absent, none);
  EXPECT_STREQ(absent.c_str(), "");
  EXPECT_NE(text, absent);
  EXPECT_LT(absent, text);
}

TEST(Errors, SayWhichLineMadeTheMistake) {
  const auto told = [](auto mistake) -> std::string {
    try {
      mistake();
    } catch (const Error& error) {
      return error.what();
    }
    return "";
  };
  const std::string line = std::to_string(__LINE__ + 1);
  EXPECT_EQ(told([] { return Ptr<Node>()->Value; }),
            "Object reference not set to an instance of an object. (tests/base/GroundTest.cpp:" + line + ")");
  EXPECT_TRUE(told([] { return Seq<int>()[2]; }).ends_with("GroundTest.cpp:" + std::to_string(__LINE__) + ")"));
}

TEST(Sym, NamesAreOneEntryAlsoWhileTheTableGrows) {
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t)
    threads.emplace_back([] {
      for (int i = 0; i < 30000; ++i) {
        const std::string text = "name " + std::to_string(i);
        const Sym name(text);
        ASSERT_EQ(name, Sym::Find(text));
        const Str copy = name.Text();
        ASSERT_EQ(copy, text);
      }
    });
  for (auto& thread : threads) thread.join();
  const uint32_t count = Sym::Count();
  EXPECT_FALSE(Sym::Find("name that nobody declared"));
  EXPECT_EQ(Sym::Count(), count);
}

TEST(Seq, CopiesPartCompanyOnTheFirstWriteUnlessShared) {
  Seq<int> a{1, 2, 3};
  Seq<int> copy = a;
  copy.Add(4);
  EXPECT_EQ(a, (Seq<int>{1, 2, 3}));
  Seq<int> shared = a.Share();
  shared.Insert(1, 9);
  EXPECT_EQ(a, (Seq<int>{1, 9, 2, 3}));
  Seq<int> own = a.Copy();
  own.RemoveAt(0);
  EXPECT_EQ(a.size(), 4u);
  EXPECT_THROW(a[4], IndexError);
}

TEST(Seq, AbsentAndEmptyDiffer) {
  EXPECT_TRUE(Seq<int>().IsNull());
  EXPECT_FALSE(Seq<int>(empty).IsNull());
  Seq<int> list;
  list.Clear();
  EXPECT_FALSE(list.IsNull());
}

TEST(Seq, TakesAnElementOfItself) {
  Seq<std::string> list{"a long text that lives on the heap"};
  for (int i = 0; i < 10; ++i) list.Add(list[0]);
  EXPECT_EQ(list.back(), list.front());
}

TEST(Dict, CopiesPartCompanyOnTheFirstWriteUnlessShared) {
  Dict<Str, int> a{{"b", 1}, {"a", 2}};
  Dict<Str, int> copy = a;
  copy.Set("c", 3);
  copy.Remove("b");
  EXPECT_EQ(a, (Dict<Str, int>{{"a", 2}, {"b", 1}}));
  EXPECT_EQ(a.begin()->first, "b");
  Dict<Str, int> shared = a.Share(), own = a.Copy();
  shared.At("a") = 9;
  EXPECT_EQ(a["a"], 9);
  EXPECT_EQ(own["a"], 2);
  EXPECT_THROW(a["c"], KeyNotFoundError);
  EXPECT_THROW(a.Add("a", 1), ArgumentError);
}

TEST(Dict, AbsentAndEmptyDiffer) {
  Dict<int, Str> map;
  EXPECT_TRUE(map.IsNull() && !map.Find(1) && !map.Remove(1));
  for (auto& [key, value] : map) FAIL() << key << value.view();
  EXPECT_FALSE((Dict<int, Str>(empty).IsNull()));
  map.Clear();
  EXPECT_FALSE(map.IsNull());
  map.Set(1, "x");
  EXPECT_EQ(map.size(), 1u);
}

TEST(Ref, HoldersSeeOneRecordAndNullThrows) {
  Holder holder;
  holder.First = Ref<Node>::New();
  const Holder copy = CopyOf(holder);
  holder.First->Value = 5;
  EXPECT_EQ(copy.First->Value, 5);
  EXPECT_THROW(Ref<Node>()->Value = 1, NullError);
  EXPECT_THROW(Ptr<Node>()->Value = 1, NullError);
}

TEST(Ref, APointerToACountedTypeHoldsIt) {
  struct Base : Counted {};
  struct Row : Base {
    explicit Row(bool& g) : gone(g) {}
    ~Row() { gone = true; }
    bool& gone;
  };
  bool gone = false;
  Ref<Row> first = Ref<Row>::New(gone);
  Ref<Base> second(Ptr<Row>(first.get()));
  first = nullptr;
  EXPECT_FALSE(gone);
  second = nullptr;
  EXPECT_TRUE(gone);
}

TEST(Enum, KeepsOrderAliasesAndExpressions) {
  EXPECT_EQ(EnumName(Late::Y), "Y");
  EXPECT_EQ(EnumName(Holder::Mark::Q), "Q");
  std::string listing;
  for (const auto& member : EnumInfoOf<Colour>().Members())
    listing += std::string(member.Name.view()) + "=" + std::to_string(member.Value) + " ";
  EXPECT_EQ(listing, "Red=4 Green=5 Blue=5 Last=5 Neg=-4 ");
  EXPECT_EQ(EnumName(static_cast<Colour>(77)), "77");
  Colour value{};
  EXPECT_TRUE(TryParseEnum(" Neg ", value) && value == Colour::Neg);
  EXPECT_TRUE(TryParseEnum("+5", value) && value == Colour::Green);
  EXPECT_FALSE(TryParseEnum("green", value));
  EXPECT_TRUE(TryParseEnum("green", value, true));
  EXPECT_FALSE(TryParseEnum("", value));
}

// Also I/O threads log enumerations.
TEST(Enum, NamesMayBeCopiedOnAnyThread) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([] {
      for (int n = 0; n < 200'000; ++n) ASSERT_EQ(EnumName(Colour::Green), "Green");
    });
  for (auto& thread : threads) thread.join();
}

}  // namespace
