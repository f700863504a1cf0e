/*
 * Checks a table row: how it finds a property among its ancestors, converts it for typed reads,
 * and changes, merges and clones. Row() gives a new row its own properties before linking it to
 * its parents. A lookup takes the row itself first, then the first parent with that one's
 * ancestors, then the next parent. Changes are made through the rows themselves, so a test can
 * alter an ancestor and read the result further down.
 */
#include <gtest/gtest.h>

#include "base/Event.h"
#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESException.h"
#include "data/IES/IESParseOptions.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

// Throws if a name is given twice, since Set() only adds.
Ref<IESClass> Row(const char* name, std::initializer_list<std::pair<const char*, IESProperty>> properties = {},
                  const Seq<Ref<IESClass>>& parents = {}) {
  auto row = Ref<IESClass>::New(name);
  for (const auto& [key, value] : properties) row->Set(key, value);
  row->Extend(parents);
  return row;
}

std::string Names(const IESClass& row) {
  std::string names;
  for (auto [name, value] : row.Properties()) names += name.view(), names += ' ';
  return names;
}

TEST(IESClass, InheritsFromTheFirstLineThatHoldsAProperty) {
  const auto c = Row("C", {{"Def", 1}, {"Hit", "x"}});
  const auto a = Row("A", {{"Atk", 9}}, {c});
  const auto b = Row("B", {{"Def", 2}, {"Empty", 3}, {"Late", 4}});
  // The lines are searched as Row, A, C, B. Def is therefore 1 from C and not 2 from B, and Late
  // is found last.
  const auto row = Row("Row", {{"Atk", 5}, {"Empty", IESProperty::Empty}}, {a, b});

  EXPECT_EQ(row->GetInt("Atk"), 5);
  EXPECT_EQ(row->GetInt("Def"), 1);  // A's ancestors come before B
  EXPECT_EQ(row->GetInt("Late"), 4);
  EXPECT_FALSE(row->ContainsKey("Nowhere"));

  // An own empty value hides the parents'.
  EXPECT_EQ(row->GetIntOrDefault("Empty", 7), 7);
  EXPECT_EQ(row->TypeOf("Empty"), ValueType::Invalid);
  EXPECT_TRUE(row->ContainsKey("Empty"));
  // The name is there but holds nothing, which a read without a default treats like a missing one.
  EXPECT_THROW(row->GetInt("Empty"), IESPropertyNotFoundException);
}

TEST(IESClass, SeesChangesOfItsAncestors) {
  const auto top = Row("Top", {{"A", 1}});
  const auto middle = Row("Middle", {}, {top});
  const auto row = Row("Row", {}, {middle});
  // Both reads come before the changes, so that a remembered value, or a remembered miss of B,
  // would show below.
  EXPECT_EQ(row->GetIntOrDefault("A"), 1);
  EXPECT_EQ(row->GetIntOrDefault("B", -1), -1);

  top->ReplaceProperty("A", 2);
  top->Set("B", 3);
  EXPECT_EQ(row->GetIntOrDefault("A"), 2);
  EXPECT_EQ(row->GetIntOrDefault("B", -1), 3);

  // Covers the top's 2 until it is removed again.
  middle->Set("A", 4);
  EXPECT_EQ(row->GetIntOrDefault("A"), 4);
  middle->RemoveProperty("A");
  EXPECT_EQ(row->GetIntOrDefault("A"), 2);
  // Cuts the line to the top, and with it every value of A.
  middle->Extend({});
  EXPECT_EQ(row->GetIntOrDefault("A", -1), -1);
}

TEST(IESClass, TypeOfPassesOverAParentsEmptyValue) {
  const auto above = Row("Above", {{"X", "text"}});
  const auto first = Row("First", {{"X", IESProperty::Empty}}, {above});
  const auto second = Row("Second", {{"X", 1}});
  // First's empty value hides the text of its own ancestor Above, but doesn't end the search:
  // Second follows and has a number.
  EXPECT_EQ(Row("Row", {}, {first, second})->TypeOf("X"), ValueType::Number);
}

TEST(IESClass, RefusesToExtendItself) {
  const auto a = Row("A", {{"X", 1}});
  const auto b = Row("B", {}, {a});
  Tests::TableErrors errors;
  // B already descends from A, so this link would close a ring. It is reported and left out, while
  // C is still taken as a parent. The lookup of Z shows that a search for a missing name comes to
  // an end.
  a->Extend({b, Row("C", {{"Y", 2}})});
  EXPECT_EQ(errors.Texts.size(), 1u);
  EXPECT_EQ(a->GetIntOrDefault("Y"), 2);
  EXPECT_EQ(b->GetIntOrDefault("Z", -1), -1);
}

TEST(IESClass, ALongLineOfAncestorsCostsNoStack) {
  auto row = Row("Row", {{"X", 1}});
  for (int i = 0; i < 200'000; ++i) {
    const auto child = Ref<IESClass>::New("Row");
    child->Extend({row});
    row = child;
  }
  EXPECT_EQ(row->GetIntOrDefault("X"), 1);
  // Drops the last reference, so 200,000 rows go one after another. Neither this nor the lookup
  // before it may call itself once per ancestor, or the stack would run out.
  row = nullptr;
}

TEST(IESClass, TypedGettersConvertOrFail) {
  const auto row = Row("Row", {{"Real", 2.9},
                               {"Minus", -2.9},
                               {"Text", "yes"},
                               {"Flag", "tRue "},
                               {"One", 1.5},
                               {"Two", 2},
                               {"Big", 1e30},
                               {"Vec", Util::Vec2(1, 2)},
                               {"None", ""},
                               {"Long", int64_t{4294967297}}});
  // Fractions are cut towards zero, for negative numbers too.
  EXPECT_EQ(row->GetInt("Real"), 2);
  EXPECT_EQ(row->GetInt("Minus"), -2);
  // The value is 2^32 + 1. It is held at the limit of the type, where plain truncation would give
  // 1.
  EXPECT_EQ(row->GetInt("Long"), INT32_MAX);
  EXPECT_EQ(row->GetLong("Big"), INT64_MAX);
  EXPECT_EQ(row->GetOrDefault("Text", 3), 3);
  EXPECT_EQ(row->GetString("Vec"), "(1,2)");
  // An empty text is a value that the row has, so the default isn't used.
  EXPECT_EQ(row->GetStringOrDefault("None", "default"), "");
  EXPECT_EQ(row->GetStringOrDefault("Missing", "default"), "default");

  EXPECT_THROW(row->Get("Text"), InvalidOperationError);
  // Typed reads tell a wrong type from a missing name by their exceptions, while Get() throws a
  // third kind for a text.
  EXPECT_THROW(row->GetInt("Text"), IESTypeMismatchException);
  EXPECT_THROW(row->GetLong("Missing"), IESPropertyNotFoundException);
  EXPECT_THROW(row->GetProperty(nullptr), NullError);

  // Case and the space at the end don't matter.
  EXPECT_TRUE(row->GetBool("Flag"));
  // 1.5 counts as true and 2 doesn't, as if the number were cut to a whole one and compared with
  // 1.
  EXPECT_TRUE(row->GetBool("One"));
  EXPECT_FALSE(row->GetBool("Two"));
  EXPECT_FALSE(row->GetBool("Vec"));
  // GetBool() throws for a text that is neither true nor false, where the variant with a default
  // falls back to it.
  EXPECT_THROW(row->GetBool("Text"), FormatError);
  EXPECT_TRUE(row->GetBoolOrDefault("Text", true));
  EXPECT_TRUE(row->GetBoolOrDefault("Vec", true));
  EXPECT_TRUE(row->GetBoolOrDefault("Missing", true));
  EXPECT_FALSE(row->GetBoolOrDefault("", true));

  const auto typed = Row("Row", {{"Type", "Number"}, {"Wrong", "number"}});
  EXPECT_EQ(typed->GetEnumOrDefault("Type", ValueType::Invalid), ValueType::Number);
  EXPECT_EQ(typed->GetEnumOrDefault("Wrong", ValueType::String), ValueType::String);
  // Names of enum values must match in case, unless the last argument allows any.
  EXPECT_EQ(typed->GetEnumOrDefault("Wrong", ValueType::String, true), ValueType::Number);
}

TEST(IESClass, WritesAddReplaceAndTell) {
  const auto row = Row("Row", {{"B", 1}}, {Row("Parent", {{"P", 1}})});
  std::string told;
  const auto added = row->PropertyAdded().Subscribe(
      [&](const IESClass::NotifyProperty& notice) { told += Format("+{0}={1} ", notice.Name, notice.Value); });
  const auto removed =
      row->PropertyRemoved().Subscribe([&](const IESClass::NotifyProperty& notice) { told += Format("-{0} ", notice.Name); });

  // Set() refuses a name that the row itself has. Changing it takes ReplaceProperty().
  EXPECT_THROW(row->Set("B", 2), IESClassPropertyDuplicationException);
  row->Set("A", 3);
  // Told as a removal and an addition. For C, which the row doesn't have yet, only the addition is
  // told.
  row->ReplaceProperty("B", 4);
  row->ReplaceProperty("C", 5);
  EXPECT_TRUE(row->RemoveProperty("A"));
  // P belongs to the parent, and a row removes only what is its own.
  EXPECT_FALSE(row->RemoveProperty("P"));
  EXPECT_EQ(told, "+A=3 -B +B=4 +C=5 -A ");
  EXPECT_EQ(Names(*row), "B C ");

  // The view's write only keeps what a typed read parsed.
  const IPropertyView& view = *row;
  // Succeeds without telling the subscribers, and refuses the inherited P.
  EXPECT_TRUE(view.ReplaceProperty("B", 6));
  EXPECT_FALSE(view.ReplaceProperty("P", 6));
  EXPECT_EQ(row->GetInt("B"), 6);
  EXPECT_EQ(row->GetInt("P"), 1);
  EXPECT_EQ(told, "+A=3 -B +B=4 +C=5 -A ");
}

TEST(IESClass, RowsWithTheSameNamesInAnotherOrderKeepTheirOwn) {
  const auto a = Row("A", {{"X", 1}, {"Y", 2}, {"Z", 3}}), b = Row("B", {{"Z", 1}, {"X", 2}, {"Y", 3}}), c = Row("C", {{"X", 4}, {"Y", 5}});
  // Y comes back at the end of the row, behind Z. Each row must go by its own order: with the
  // places of another one, the same name would give a wrong number.
  a->RemoveProperty("Y");
  a->Set("Y", 6);
  EXPECT_EQ(Names(*a), "X Z Y ");
  EXPECT_EQ(Names(*b), "Z X Y ");
  EXPECT_EQ(c->GetInt("Y"), 5);
  EXPECT_EQ(a->GetInt("Y"), 6);
}

TEST(IESClass, MergeTakesOverByPolicy) {
  using enum IESParseOptions::ResolveAction;
  const auto parent = Row("Parent", {{"Both", "inherited"}, {"New", 1}});
  const auto other = Row("Other", {{"Both", "own"}, {"Old", 2}}, {parent});
  const auto keep = Row("Row", {{"Old", 1}}), replace = Row("Row", {{"Old", 1}});
  // The inherited value of Both arrives before the own one. Merge keeps what is already there, so
  // "inherited" and the old 1 stay; Replace lets the later one win, which gives "own" and 2.
  keep->MergeClass(*other, {.PropertyResolver = Merge});
  replace->MergeClass(*other, {.PropertyResolver = Replace});
  EXPECT_EQ(keep->GetString("Both"), "inherited");
  EXPECT_EQ(keep->GetInt("Old"), 1);
  EXPECT_EQ(replace->GetString("Both"), "own");
  EXPECT_EQ(replace->GetInt("Old"), 2);
  EXPECT_EQ(replace->GetInt("New"), 1);
}

TEST(IESClass, ACloneLosesItsSubcategory) {
  const int32_t count = IESClass::InstanceCount();
  const auto row = Ref<IESClass>::New("Category", "Sub", "Group", "Name", 7);
  row->Set("X", 1);
  row->CustomTableId = "Own";
  const auto clone = row->Clone();
  // Counts live rows: the original and its clone.
  EXPECT_EQ(IESClass::InstanceCount(), count + 2);
  EXPECT_EQ(clone->GetInt("X"), 1);
  EXPECT_EQ(clone->Category(), "Category");
  EXPECT_TRUE(clone->SubCategory().IsNull());
  // The clone has no CustomTableId either, so it no longer names a table.
  EXPECT_EQ(clone->ToString(), "[[NO TABLE]].Name(7)");
  EXPECT_EQ(row->ToString(), "Own.Name(7)");
}

}  // namespace
}  // namespace IES
