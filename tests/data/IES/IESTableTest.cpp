/*
 * Checks a single IESTable: its indexes, removal of rows, inheritance through Extend, merging,
 * renumbering and sorting. The last test covers IESCallback, through which errors are reported.
 * Table and Row build the input, and Ids turns a list of rows into text, so that membership and
 * order are compared at once. Refused rows and unknown categories give false or an empty list,
 * while Get with an unknown key and an Extend without a target throw.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/IESCallback.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

using enum IESParseOptions::ResolveAction;

// Each id is followed by a space, the last one too, so expected texts end in one and an empty list
// gives "".
std::string Ids(const RowList& rows) {
  std::string ids;
  for (Ptr<IESClass> row : rows) ids += std::to_string(row->ClassId()) + " ";
  return ids;
}

Ref<IESTable> Table(std::initializer_list<Ref<IESClass>> rows, const char* file = "file") {
  auto table = Ref<IESTable>::New("Item", file);
  // A duplicate in a test's own input shows up here. It has to be EXPECT_TRUE, as the ASSERT
  // macros work only in functions that return void.
  for (const auto& row : rows) EXPECT_TRUE(table->AddClass(row));
  return table;
}
// Takes name and id first, since they are nearly always given; the constructor wants them last.
// Fields left out are null, which isn't the same as "": a row with the group "" is found under "",
// one with a null group isn't.
Ref<IESClass> Row(const char* name, int32_t id, const char* category = nullptr, const char* subCategory = nullptr,
                  const char* group = nullptr) {
  return Ref<IESClass>::New(category, subCategory, group, name, id);
}

TEST(IESTable, IndexesRowsInOrder) {
  const auto table = Table({Row("Five", 5, "Weapon", "Sword", ""), Row(nullptr, 3, "Weapon"), Row("Nine", 9, "", "Sword", "G"),
                            Row(nullptr, 4, nullptr, "Sword"), Row("Ten", 10, "OldWeapon")});
  EXPECT_EQ(table->LastClassId, 10);
  EXPECT_EQ(Ids(table->Rows()), "5 3 9 4 10 ");
  EXPECT_EQ(table->GetByIndex(1)->ClassId(), 3);
  EXPECT_FALSE(table->GetByIndex(5));
  EXPECT_FALSE(table->GetByIndex(-1));
  EXPECT_EQ(Ids(table->GetByCategory("Weapon")), "5 3 ");
  // Rows 9 and 4 have the subcategory Sword too, but an empty and a null category, so they don't
  // count as Weapon.
  EXPECT_EQ(Ids(table->GetBySubCategory("Weapon", "Sword")), "5 ");
  EXPECT_EQ(Ids(table->GetByCategoryContains("Weap")), "5 3 10 ");
  // The empty category of row 9 isn't listed.
  EXPECT_EQ(Join(",", table->GetCategoryList()), "Weapon,OldWeapon");
  EXPECT_EQ(Ids(table->GetByGroup("")), "5 ");
  // 6 is free, yet the answer lies past both the argument and LastClassId: the larger of 6 and 10,
  // plus 1. With 20 it is 21.
  EXPECT_EQ(table->NextUnusedId(6), 11);
  EXPECT_EQ(table->NextUnusedId(10), 11);
  EXPECT_EQ(table->NextUnusedId(20), 21);
  // The search goes in row order, 5 3 9 4 10, so 9 is met before 10.
  EXPECT_EQ(table->GetOrDefault([](int32_t id, IESClass&) { return id > 5; }).first, 9);
  EXPECT_EQ(table->GetOrDefault([](int32_t, IESClass&) { return false; }).second, nullptr);

  Tests::TableErrors errors;
  // Id and name must each be unique. The id clash is reported with the row's name and the name
  // clash with its id.
  EXPECT_FALSE(table->AddClass(Row("Other", 5)));
  EXPECT_FALSE(table->AddClass(Row("Nine", 11)));
  EXPECT_TRUE(table->GetByCategory("None").empty());
  EXPECT_TRUE(table->TryGetByCategory("None").empty());
  EXPECT_TRUE(table->GetByGroup("None").empty());
  // Five calls but four texts, as TryGetByCategory is the quiet form of GetByCategory.
  EXPECT_EQ(errors.Take(), (std::vector<std::string>{"IES 테이블 'Item': class id '5' is duplicate where Item - Other",
                                                     "IES 테이블 'Item': class name 'Nine' is duplicate where Item - 11",
                                                     "IES 테이블 'Item': GetByCategory Not found Category : None",
                                                     "IES 테이블 'Item': Not found group : None"}));
  EXPECT_EQ(table->Count(), 5);
  EXPECT_THROW(table->Get("None"), KeyNotFoundError);
  EXPECT_THROW(table->Get(77), KeyNotFoundError);
}

TEST(IESTable, ARemovedRowLeavesItsPlaceToTheNext) {
  const auto table = Table({Row("A", 1), Row("B", 2, "Weapon", "Sword", "G"), Row("C", 3)});
  const Ptr<IESClass> removed = table->TryGet("B");
  // A snapshot: the removal and additions that follow must not show in it.
  const RowList before = table->Rows();
  EXPECT_TRUE(table->RemoveClass("B"));
  // The row was removed by name, and its id must be gone with it.
  EXPECT_FALSE(table->RemoveClass(2));
  // The category stays known after its last row has left; just its lists are empty.
  EXPECT_TRUE(table->HasCategory("Weapon"));
  EXPECT_TRUE(table->GetBySubCategory("Weapon", "Sword").empty());
  EXPECT_TRUE(table->GetByGroup("G").empty());
  EXPECT_EQ(Ids(table->Rows()), "1 3 ");
  table->AddClass(Row("D", 4));
  table->AddClass(Row("E", 5));
  // D took the place that B had left between 1 and 3. With no gap remaining, E went to the end.
  EXPECT_EQ(Ids(table->Rows()), "1 4 3 5 ");
  EXPECT_EQ(Ids(before), "1 2 3 ");
  EXPECT_EQ(removed->ClassName(), "B");  // still there for its holders
}

// C names two parents in one list. It gets Y from D directly, and X from A by way of B.
TEST(IESTable, ExtendsOnlyByARowsOwnLinks) {
  const auto table = Table({Row("A", 1), Row("B", 2), Row("C", 3), Row("D", 4)});
  table->Get("A")->Set("X", 1);
  table->Get("B")->Set("Extend", "A");
  table->Get("C")->Set("Extends", "{D,B}");
  table->Get("D")->Set("Y", 2);
  // The second pass finds C with parents: B's link isn't C's.
  for (int pass = 0; pass < 2; ++pass) {
    table->ResolveClassExtend();
    EXPECT_EQ(table->Get("C")->GetIntOrDefault("X"), 1);
    EXPECT_EQ(table->Get("C")->GetIntOrDefault("Y"), 2);
  }
  // The link was set as the text "{D,B}" and is held as an array by now.
  EXPECT_EQ(table->Get("C")->TypeOf("Extends"), ValueType::StringArray);

  const auto clone = table->Clone();
  clone->Get("A")->ReplaceProperty("X", 5);
  // The clone's C must inherit from the clone's A. If its links still led to the original rows,
  // this would be 1, and a change to a clone could reach the original.
  EXPECT_EQ(clone->Get("C")->GetInt("X"), 5);
  EXPECT_EQ(table->Get("C")->GetInt("X"), 1);

  table->Get("D")->Set("Extend", "Nobody");
  // Caught by hand and not with EXPECT_THROW, because the message has to name both the row and the
  // parent it lacks.
  try {
    table->ResolveClassExtend();
    ADD_FAILURE();
  } catch (const InvalidOperationError& error) {
    EXPECT_STREQ(error.what(), "IESClass 가 Extend 하려는 baseClass 를 찾을 수 없음 - : D. There is no \"Nobody\" that it could extend.");
  }
}

// B is in both tables, with id 2 and 7, and C just in the other. Merge keeps B's id and X and adds
// Y; MergeIfExist does the same but leaves C out. Ignore leaves B untouched and reports it, yet
// still takes C. Replace puts the new B, id 7, in the old one's place, which gives "1 7 3 ".
TEST(IESTable, MergesRowsByPolicy) {
  const struct {
    IESParseOptions::ResolveAction policy;
    const char *ids, *x;
    size_t reports;
  } cases[] = {{Merge, "1 2 3 ", "old", 0}, {MergeIfExist, "1 2 ", "old", 0}, {Ignore, "1 2 3 ", "old", 1}, {Replace, "1 7 3 ", "new", 0}};
  for (const auto& each : cases) {
    const auto table = Table({Row("A", 1), Row("B", 2)});
    table->Get("B")->Set("X", "old");
    const auto other = Table({Row("B", 7), Row("C", 3)}, "other");
    other->Get("B")->Set("X", "new");
    other->Get("B")->Set("Y", "new");
    Tests::TableErrors errors;
    table->MergeTable(*other, {.ClassResolver = each.policy});
    EXPECT_EQ(Ids(table->Rows()), each.ids);
    EXPECT_EQ(table->Get("B")->GetString("X"), each.x) << each.ids;
    EXPECT_EQ(table->Get("B")->GetStringOrDefault("Y", "none"), each.policy == Ignore ? "none" : "new");
    ASSERT_EQ(errors.Texts.size(), each.reports);
    for (const auto& text : errors.Texts)
      EXPECT_EQ(text, "IESTable: DUP CLASS 'Item' B(2)\r\n BASE : 'file'\r\n THIS : 'other' are ignored");
  }
}

TEST(IESTable, ARowThatCantBeReplacedStays) {
  const auto table = Table({Row("A", 1), Row("B", 2)});
  Tests::TableErrors errors;
  // The new B has id 1, which belongs to A, so it can't go in. The old B must then still be there,
  // in its old place, and not be lost halfway through the exchange.
  table->MergeTable(*Table({Row("B", 1)}), {.ClassResolver = Replace});
  EXPECT_EQ(errors.Texts.size(), 1u);
  EXPECT_EQ(table->Get("B")->ClassId(), 2);
  EXPECT_EQ(Ids(table->Rows()), "1 2 ");
}

TEST(IESTable, RowsNumberedByTheReaderGetFreshIds) {
  const auto table = Table({Row("A", 1), Row("B", 2)});
  const auto other = Table({Row("C", 1), Row("A", 2)});
  // Marks the ids 1 and 2, which are taken in the target table, as free to be changed by the
  // merge.
  for (Ptr<IESClass> row : other->Rows()) row->AutoGenClassId = true;
  table->MergeTable(*other, {.ClassResolver = Merge});
  EXPECT_EQ(Ids(table->Rows()), "1 2 3 ");
  // C got 3. A used up 4 before it was merged into the row of that name, so the ids may have gaps.
  EXPECT_EQ(table->LastClassId, 4);  // also for the row that wasn't taken
}

TEST(IESTable, SortsTheListsNotTheTable) {
  const auto table = Table({Row("A", 1, "W"), Row("B", 2, "W"), Row("C", 3, "W"), Row("D", 4, "W")});
  table->Get("A")->Set("N", 2);
  table->Get("B")->Set("N", -1);
  table->Get("D")->Set("N", NAN);
  table->SortByProperty("N", ValueType::Number);
  // NaN comes first, then -1, then row 3, whose missing N counts as 0, then 2.
  EXPECT_EQ(Ids(table->GetByCategory("W")), "4 2 3 1 ");
  EXPECT_EQ(Ids(table->Rows()), "1 2 3 4 ");
  const char* names[] = {"b", "B", "a", "C"};
  for (int i = 0; i < 4; ++i) table->Get(i + 1)->Set("T", names[i]);
  table->SortByProperty("T", ValueType::String);
  // The order is a, B, b, C: letters count before case. By character codes it would be "2 4 3 1 ".
  EXPECT_EQ(Ids(table->GetByCategory("W")), "3 2 1 4 ");
}

TEST(IESCallback, AFailingHandlerEndsTheReport) {
  // With nobody subscribed the call has to return quietly.
  IESCallback::Error("nobody", "hears {0}", 1);
  int heard = 0;
  const auto first = IESCallback::OnError().Subscribe([&](const NotifyError& error) {
    ++heard;
    EXPECT_EQ(error.invoker, "");
    // The second argument is itself "{0}" and must come out as it is: arguments aren't formatted
    // again.
    EXPECT_EQ(error.message, "1 {0}");
    throw Error("x");
  });
  const auto second = IESCallback::OnError().Subscribe([&](const NotifyError&) { heard += 10; });
  IESCallback::Error({}, "{0} {1}", 1, "{0}");
  // The first handler throws, so the second, which would add 10, isn't called, and the exception
  // doesn't reach the caller of Error.
  EXPECT_EQ(heard, 1);
}

}  // namespace
}  // namespace IES
