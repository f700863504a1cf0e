/*
 * Feeds small tables to the two checks of the data, one for column names and one for values, and
 * compares the complaints word for word. The name sources are registered as static objects and
 * stand for names that code knows, which a schema reaches as "code.", the source and a kind.
 * Faults() runs both checks and joins their texts in that order.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/Columns.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

// Answers for code.color.warm and knows just "Red" there.
const NameSource kColors("color", [](std::string_view kind, std::string_view name) { return kind == "warm" && name == "Red"; });
// Ignores the kind, since the schema below names code.size without one.
const NameSource kSizes("size", [](std::string_view, std::string_view name) { return name == "AddAttack"; });

std::string Faults() {
  std::string faults;
  const auto add = [&](std::string_view fault) { faults += Format("{0}\n", fault); };
  Columns::Check(add);
  IESTableManager::ValidateCheck(add, {});
  return faults;
}

TEST(Columns, AreThoseThatTheSchemaDeclares) {
  // The braces declare two columns at once. The second row has no ClassName and is therefore named
  // by its id, "(5)". A table without rows needs no schema.
  Tests::Tables tables{
      R"(<idspace id="Item"><schema><Property Name="{Price,Weight}" Type="Number" Max="9"/></schema>
           <class ClassName="Sword" Price="1" Weight="2"/><class ClassId="5" Extend="Sword" Prize="3"/></idspace>)",
      R"(<idspace id="Bare"><class A="1"/></idspace>)", "<idspace id='Empty'/>"};
  EXPECT_EQ(
      Faults(),
      "Item.(5) has a value for \"Prize\", which is no column of its table\nIES 테이블 'Bare' has no schema that declares its columns\n");
}

TEST(Columns, StandForAllThatCodeKnowsByAName) {
  // The property stands for a whole family of columns: each name that code.size knows is a column
  // with a double as its value. So "few" is a bad value for a known column, while "AddAtack" isn't
  // a column at all.
  Tests::Tables tables{R"(<idspace id="Buff"><schema><Property Name="code.size" Type="Type" ValueType="double"/></schema>
                            <class ClassName="Strong" AddAttack="5"/><class ClassName="Weak" AddAttack="few" AddAtack="-5"/></idspace>)"};
  EXPECT_EQ(Faults(),
            "Buff.Weak(2) can't have \"few\" for AddAttack\n"
            "Buff.Weak(2) has a value for \"AddAtack\", which is no column of its table\n");
}

TEST(Columns, OfManyTablesStandInOneSchema) {
  // Both tables borrow the schema of Place. "this" means the table of the row, not Place: Town has
  // a row "Gate" and Hills hasn't, so the same value passes in one and fails in the other.
  Tests::Tables tables{R"(<idspace id="Town" schema="Place"><class ClassName="Gate" Width="12" Color="Red" To="Gate"/></idspace>)",
                       R"(<idspace id="Hills" schema="Place"><class ClassName="Way" Widht="1" Color="Blue" To="Gate"/></idspace>)",
                       R"(<idspace id="Place"><schema><Property Name="Width" Type="Number" Max="9"/>
                            <Property Name="Color" Type="Reference" ForeignProperty="code.color.warm"/>
                            <Property Name="To" Type="Reference" ForeignProperty="this.ClassName"/></schema></idspace>)"};
  const auto refused = [](const char* table, const char* row, const char* column, const char* rule, const char* value) {
    return Format(
        "[{0}] 테이블의 [{1}] 클래스 {2} 컬럼 오류 \r\n\t\t스키마  : {3}\r\n\t\t오류 값 : {4}"
        "\r\n\t\tThe value of \"{2}\" in \"{1}\" (table \"{0}\") breaks this rule.\n",
        table, row, column, rule, value);
  };
  // Unknown columns come first, as Faults() checks the names before the values. Width 12 is above
  // the maximum of 9.
  EXPECT_EQ(Faults(), "Hills.Way(1) has a value for \"Widht\", which is no column of its table\n" +
                          refused("Town", "Gate", "Width", "[Number] - min:0, max:9", "12") +
                          refused("Hills", "Way", "Color", "[Reference] - code.color.warm",
                                  "code.color.warm의 Blue이 존재하지 않습니다. There is no \"Blue\" in code.color.warm.\n, Blue") +
                          refused("Hills", "Way", "To", "[Reference] - this.ClassName",
                                  "this의 Gate이 존재하지 않습니다. There is no \"Gate\" in this.\n, Gate"));
}

}  // namespace
}  // namespace IES
