#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/Linq/TableQueries.h"
#include "data/IES/PropertySchema.h"
#include "data/IES/ValidatorFactory.h"
#include "data/IES/Validators/ValueValidators.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

using namespace ValidatorFactory;

const char* const kTables[] = {R"(
  <idspace id="Item">
    <category name="Weapon"><class ClassId="1" ClassName="Sword" Kind="Blade" Stack="{5,10}"/></category>
    <category name="Event"><class ClassId="2" ClassName="Cake" Kind="Food" class_group="Sweet"/></category>
  </idspace>)",
                               R"(<idspace id="Npc"><class ClassId="7" ClassName="Cat" Kind="Pet"/></idspace>)"};

// "" if the validator accepts the row's value, else what it says, or "-".
std::string Check(IESValidator& validator, const IESProperty& value, const Ref<IESClass>& row = Ref<IESClass>::New("Row", 5)) {
  std::string error;
  if (validator.IsValid(*row, value, error)) return error;
  return error.empty() ? "-" : error;
}

TEST(Validators, JudgeValues) {
  const Tests::Tables tables{kTables[0], kTables[1]};
  const struct {
    Ref<IESValidator> validator;
    IESProperty value;
    const char* says;
  } cases[] = {
      {CreateNumberValidator(5, 0), 5, ""},
      {CreateNumberValidator(0, 5), 5.5, "5.5"},
      {CreateNumberValidator(0, 5), "{1,2}", "-"},
      {CreateNumberValidator(0, 5), IESProperty::Empty, "-"},
      {CreateSymbolValidator({"Fire", "1"}), 1, "Number"},
      {CreateSymbolValidator({"Fire", "Ice"}), "{Fire:3,Ice:1}", ""},
      {CreateSymbolValidator({"Fire"}), "{Fire:3,Ice:1, ,Wind}", "Ice:1, , Wind"},
      {CreateSymbolValidator({"Fire"}), "{Fire", "{Fire"},
      {CreateSymbolValidator({"Fire"}), "", ""},
      {CreateTypeValidator("vec2"), "(1,2)", ""},
      {CreateTypeValidator("vec2"), "(1,2,3)", "-"},
      {CreateTypeValidator("version"), "1.2", ""},
      {CreateTypeValidator("dic_string_int"), "{a:1}", ""},
      {CreateTypeValidator("bool"), " tRUE", ""},
      {CreateTypeValidator("int"), 5.5, "-"},
      {CreateTupleTypeValidator("int;string"), "1:a;2:b", ""},
      {CreateTupleTypeValidator("int;string"), "1:a;x:b", "-"},
      {CreateTupleTypeValidator("int;string"), 1, ""},
      {CreateCountValidator(1, 0, 2), "{a,b}", ""},
      {CreateCountValidator(1, 0, 0), "{a}", "-"},
      {CreateCharacterLimitValidator("Name", 5), "abcdefghij", ""},
      {CreateCharacterLimitValidator("Name", 5), "가나다라마", ""},
      {CreateCharacterLimitValidator("Name", 5), "abcdefghijk", "Row, Name - abcdefghijk, 11, charLimit:5\n"},
      {CreateRequiredValidator({}), IESProperty::Empty, "비어 있을 수 없습니다. It can't be empty."},
      {CreateTextTranslateValidator("Smith"), IESProperty::Empty, ""},

      {CreateReferenceValidator("Item.ClassName"), "{Sword,Bow}", "Item의 Bow이 존재하지 않습니다. There is no \"Bow\" in Item.\n, Bow"},
      {CreateReferenceValidator("Item|Npc.ClassName"), "Cat", ""},
      {CreateReferenceValidator("Item&Npc.ClassName"), "Cat",
       "Item&Npc의 Cat이 존재하지 않습니다. There is no \"Cat\" in Item&Npc.\n, Cat"},
      {CreateReferenceValidator("Item.ClassId"), 2, ""},
      {CreateReferenceValidator("Item.ClassId"), 2.5, "Item의 2.5이 존재하지 않습니다. There is no \"2.5\" in Item.\n2.5"},
      {CreateReferenceValidator("Item.ClassName,Npc.Kind"), "Sword:Pet", ""},
      {CreateReferenceValidator("Item.ClassName,Npc.Kind"), "Sword", "Sword"},
      {CreateReferenceValidator("Item.Kind"), "Weapon|Sword", ""},
      {CreateReferenceValidator("Item.Kind"), "Event|Sword",
       "Item의 Event|Sword이 존재하지 않습니다. There is no \"Event|Sword\" in Item.\n, Event|Sword"},
      {CreateReferenceValidator("Item.class_group"), "Sweet", ""},
      {CreateReferenceValidator("Item.ClassName", {}, {}, "/"), "Sword/Cake", ""},
      {CreateStrictClsRefValidator("Item", {}, "Kind:Blade"), "Sword", ""},
      {CreateStrictClsRefValidator("Item", {}, "Kind:Blade"), "Cake", "Cake - Kind:Food"},
      {CreateStrictClsRefValidator("Item", {}, {}), "Cake", "Cake - :"},
      {CreateStrictClsRefValidator("Item", {}, {}), "Bow", "Wrong class name : Bow"},
  };
  Tests::TableErrors errors;
  for (const auto& each : cases) {
    EXPECT_EQ(Check(*each.validator, each.value), each.says) << each.validator->ToString().c_str() << " " << each.value.GetString().c_str();
  }
  EXPECT_TRUE(errors.Texts.empty());
  EXPECT_EQ(Check(*CreateReferenceValidator("Missing.ClassName"), "x"), "");
  EXPECT_EQ(errors.Take(), std::vector<std::string>{"IESTableManager: GetTable idspace 'Missing' not found"});
}

TEST(Validators, JudgeAValueBesideItsRow) {
  const Tests::Tables tables{kTables[0]};
  const auto row = Ref<IESClass>::New("Event", "Row", 5);
  row->Set("Kind", "Food");
  row->Set("Names", "{a,b}");
  row->Set("Reward1", "Sword:3");
  row->Set("RewardBox", "{Cake,Bow}");
  const struct {
    Ref<IESValidator> validator;
    IESProperty value;
    const char* says;
  } cases[] = {
      {CreateNumberValidator(0, 1, "Kind:Blade"), 5, ""},
      {CreateNumberValidator(0, 1, "Kind:Food"), 5, "5"},
      {CreateRefValueCountValidator("Names"), "{1,2,3}", "count difference: 2 - 3"},
      {CreateRefValueCountValidator("None"), "1", "not found reference property"},
      {CreateRequiredValidator("!Event,Old"), IESProperty::Empty, ""},
      {CreateRequiredValidator("!Old"), IESProperty::Empty, "비어 있을 수 없습니다. It can't be empty."},
      {CreateRequiredValidator("Old"), IESProperty::Empty, ""},
      {CreateReferenceValidator("Item.ClassName", "!Event"), "None", ""},
      {CreateReferenceValidator("Item.ClassName", "Weapon"), "None", ""},
      {CreateReferenceValidator("Item.ClassName", {}, {}, {}, "Event"), "None", ""},
      {CreateReferenceValidator("Item.ClassName", "Event"), "None",
       "Item의 None이 존재하지 않습니다. There is no \"None\" in Item.\n, None"},
      {CreateReferenceRangeValidator("Reward", "Item", "ClassName", {}, {}), IESProperty::Empty, "{Cake,Bow}"},
      {CreateReferenceRangeValidator("Reward1", "Item", "ClassName", {}, {}), IESProperty::Empty, ""},
      {CreateReferenceRangeValidator("ClassId", "Item", "Sta", {}, {}), IESProperty::Empty, ""},
      {CreateUniquePropertiesValidator("Item", {"Stack"}), "Sword", "Kind"},
      {CreateUniquePropertiesValidator("Item", {"Kind"}), "Sword", ""},
      {CreateUniquePropertiesValidator("Item", {}), "None", "-"},
  };
  for (const auto& each : cases) EXPECT_EQ(Check(*each.validator, each.value, row), each.says) << each.validator->ToString().c_str();

  const auto length = CreateLengthMatchValidator("Names");
  EXPECT_EQ(Check(*length, "{1,2}", row), "");
  EXPECT_EQ(Check(*length, "{1}", row), "-");
  EXPECT_EQ(length->ToString(), "Names {a,b} 컬럼과 \"길이\"가 일치하지 않습니다. It isn't as long as Names, {a,b}.");
}

TEST(Validators, JudgeATable) {
  const struct {
    Ref<IESValidator> validator;
    const char *rows, *says;
  } cases[] = {
      {CreateExclusiveValidator({"A", "B", "C"}), R"(<class A="1"/><class ClassName="X" A="1" C="1"/><class B="1" C="1"/>)",
       "X-only one column could have value among below columns\n'A', 'C'"},
      {CreateTotalRatioValidator("R", 100),
       R"(<category name="C"><class R="50"/><class R="50"/></category><category name="D"><class X="1"/></category>)", ""},
      {CreateTotalRatioValidator("R", 100), R"(<category name="C"><class R="50"/><class R="49.5"/><class X="1"/></category>)",
       "Category 'C' - 카테고리의 일부 항목만 Ratio가 있음. Only some of its rows have a ratio.\nCategory 'C' - TotalRatio [99.5], "
       "Validator [100]\n"},
      {CreateTotalRatioValidator("R", 100),
       R"(<category name="C"><subcategory name="S"><class R="60"/></subcategory><subcategory name="T"><class R="40"/></subcategory></category>)",
       "Category 'S' - TotalRatio [60], Validator [100]\n"},
      {CreateUniqueValueValidator({}, "A"), R"(<class A="1"/><class B="1"/><class A="1.0"/><class A="1"/>)",
       "3의 A 값 중복 - : 1. An earlier row has the same A.\n"},
      {CreateUniqueValueValidator("None", "A"), R"(<class A="1"/><class A="1"/>)", ""},
      {CreateUniqueValuesValidator({}), R"(<class ClassName="X" A="1" B="2"/><class ClassName="Y" B="1" C="2"/>)",
       "중복 : Y - B:1, Y - C:2. These values stand there twice."},
  };
  for (const auto& each : cases) {
    Tests::Tables tables;
    std::string error;
    const bool good = each.validator->IsValidTable(*tables.Add("<idspace id='T'>" + std::string(each.rows) + "</idspace>"), error);
    EXPECT_EQ(error, each.says);
    EXPECT_EQ(good, error.empty()) << each.says;
  }
  EXPECT_THROW(CreateUniqueValuesValidator({})->IsValid(IESProperty(1)), NotImplementedError);
}

TEST(PropertySchema, ChecksEveryRowAndReportsWithoutBraces) {
  Tests::Tables tables;
  const auto table = tables.Add(R"(
    <idspace id="T">
      <schema>
        <Property Name="A" Type="Symbol" AllowedValues="{x}"/>
        <Property Name="N" Type="Number" Max="5"/><Property Name="N" Type="Required"/>
        <Property Name="U" Type="Number" Max="5"/><Property Name="U" Type="UniqueValues"/>
        <Property Name="CLASSNAME" Type="Symbol" AllowedValues="{Good}"/>
        <Property Name="Never" Type="Type" ValueType="int"/>
      </schema>
      <class ClassName="Good" A="{a,x}" N="9"/><class ClassId="12" N="1"/>
      <class ClassId="13" Extend="Good" A="x"/>
    </idspace>)");
  std::string reports, warnings;
  IESTableManager::ValidateCheck([&](std::string_view text) { reports += Format("{0}\n", text); },
                                 [&](std::string_view text) { warnings += Format("{0}\n", text); });
  const auto row = [](const char* name, const char* column, const char* schema, const char* value) {
    return Format(
        "[T] 테이블의 [{0}] 클래스 {1} 컬럼 오류 \r\n\t\t스키마  : {2}\r\n\t\t오류 값 : {3}"
        "\r\n\t\tThe value of \"{1}\" in \"{0}\" (table \"T\") breaks this rule.\n",
        name, column, schema, value);
  };
  EXPECT_EQ(reports, row("Good", "A", "[Symbol] - x", "a") + row("Good", "N", "[Number] - min:0, max:5", "9"));
  EXPECT_EQ(
      warnings,
      "Table 'T' - Number (U) is never used.\nTable 'T' - UniqueValues (U) is never used.\nTable 'T' - Type (Never) is never used.\n");
  EXPECT_TRUE(table->IsValidProp("A", {}, "x"));
  EXPECT_FALSE(table->IsValidProp("A", {}, "y"));
  EXPECT_TRUE(table->IsValidProp("Free", {}, "y"));
}

TEST(ValidatorFactory, ReportsAWrongTypeOnce) {
  static int run = 0;  // what was reported is known for the rest of the process
  const Str wrong = Format("wrong{0}", ++run), worse = Format("worse{0}", run);
  Tests::TableErrors errors;
  for (const Str& name : {wrong, wrong, worse}) EXPECT_FALSE(CreateTypeValidator(name));
  if (run == 1) {
    EXPECT_TRUE(errors.Texts.at(0).starts_with(": CreateTypeValidator - supported types : int,double,string,bool,version,range_int"));
    errors.Texts.erase(errors.Texts.begin());
  }
  EXPECT_EQ(errors.Texts, (std::vector<std::string>{Format(": CreateTypeValidator - {0} is not a valid type name.", wrong),
                                                    Format(": CreateTypeValidator - {0} is not a valid type name.", worse)}));
  EXPECT_FALSE(CreateTupleTypeValidator({}));
  EXPECT_EQ(CreateTupleTypeValidator("int;wrong;int")->ToString(), "[TupleType] - int,wrong,int");
  EXPECT_THROW(CreateReferenceValidator({}), ArgumentNullError);
}

TEST(Linq, SplitsCellsAndListsColumns) {
  using namespace Linq;
  EXPECT_TRUE(LinqToIESProperty::ToPropertyList(" _ ").empty());
  EXPECT_TRUE(LinqToIESProperty::ToPropertyList("  ").empty());
  EXPECT_EQ(LinqToIESProperty::ToStringList("{1.50,a}"), (Seq<Str>{"1.5", "a"}));
  EXPECT_EQ(LinqToIESProperty::ToDoubleList("{1.50,a}"), (Seq<double>{1.5, 0}));
  EXPECT_EQ(LinqToIESProperty::ToPropertyList("a|b,c", "|").size(), 2u);
  Tests::Tables tables;
  std::string columns;
  for (Sym name : LinqToIESTable::Columns(*tables.Add(R"(<idspace id="T"><class B="1" A="1"/><class C="1" B="1"/></idspace>)")))
    columns += Format("{0} ", name);
  EXPECT_EQ(columns, "B A C ");
}

}  // namespace
}  // namespace IES
