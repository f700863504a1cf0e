/*
 * Checks that tables survive being written as MessagePack and read back, and that malformed bytes
 * end in an exception. Text flattens a table into a string for comparison. Packed writes a table
 * by hand, so that a test can plant a wrong index or shape. In the packed form rows hold no texts
 * but places in a list shared by the whole table, where place 0 is nil and means none.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/MsgPack.h"
#include "data/IES/IESException.h"
#include "data/IES/Serialization/MessagePackSerializer.h"
#include "tests/support/Tables.h"

namespace IES::Serialization {
namespace {

using MsgPack::Writer;
using namespace MessagePackSerializer;

// All that a row has, in one text.
std::string Text(const IESTable& table) {
  std::string text;
  for (Ptr<IESClass> row : table.Rows()) {
    text += Format("{0} {1}/{2}/{3}/{4}", row->ClassId(), row->ClassName(), row->Category(), row->SubCategory(), row->Group());
    // Lists a row's own properties, not inherited ones. Null and empty texts look alike here, so a
    // null needs a check of its own.
    for (auto [name, value] : row->Properties()) text += Format(" {0}={1}:{2}", name, value.Type(), value);
    text += "\n";
  }
  return text;
}

TEST(MessagePackSerializer, TablesComeBackThroughTheirTexts) {
  const auto table = Ref<IESTable>::New("Item", "Item.xml");
  const auto sword = Ref<IESClass>::New("Weapon", "Sword", "Melee", "Short", 7), ghost = Ref<IESClass>::New(3);
  sword->Set("Price", 1.0 / 3);
  sword->Set("IsOld", true);
  sword->Set("Short", int64_t{5});
  sword->Set("None", IESProperty::Empty);
  sword->Set("List", Seq<int32_t>{1, 2});
  ghost->Set("Extend", "Short");
  table->AddClass(sword);
  table->AddClass(ghost);

  // Values travel as texts and get their type anew on reading. Thus true comes back as the String
  // "True" and the list as the String "{1;2}", while 5 and the third, written with 17 digits, are
  // Numbers again.
  const Seq<Ref<IESTable>> tables = Deserialize(Serialize({table, Ref<IESTable>::New("Empty")}));
  ASSERT_EQ(tables.size(), 2u);
  EXPECT_EQ(Text(*tables[0]),
            "7 Short/Weapon/Sword/Melee Price=Number:0.33333333333333331 IsOld=String:True Short=Number:5 None=String: List=String:{1;2}\n"
            "3 /// Extend=String:Short\n");
  EXPECT_EQ(tables[0]->FileName, "Item.xml");
  EXPECT_TRUE(tables[0]->Get(3)->ClassName().IsNull());
  // Row 3 has no such property. The 5 comes from the row named Short that it extends, so reading
  // also resolves the links.
  EXPECT_EQ(tables[0]->Get(3)->GetInt("Short"), 5);
  EXPECT_EQ(tables[1]->Id, "Empty");
  EXPECT_EQ(Text(*DeserializeTable(SerializeTable(*table))), Text(*tables[0]));
}

// A table with one row whose texts are at `name`, and whose properties `write` adds.
template <class Write>
std::string Packed(int32_t name, Write write) {
  // The four parts are the id, the file name, the list of texts and the rows.
  Writer writer;
  writer.Array(4);
  writer.Text("Item");
  writer.Nil();
  writer.Array(3);
  writer.Nil(), writer.Text("Key"), writer.Text("5");
  writer.Array(1);
  writer.Array(7);  // one more than there are
  // The class id, then the places of name, category, subcategory and group.
  writer.Int(1), writer.Int(name), writer.Int(0), writer.Int(0), writer.Int(0);
  write(writer);
  // The extra item, which a reader has to skip.
  writer.Text("more");
  return std::string(writer.view());
}
auto Properties(std::initializer_list<std::pair<int, int>> places) {
  // Copied into a vector, because the array behind an initializer_list is gone by the time the
  // lambda runs.
  return [places = std::vector(places)](Writer& writer) {
    writer.Array(places.size());
    for (auto [key, value] : places) writer.Array(2), writer.Int(key), writer.Int(value);
  };
}

TEST(MessagePackSerializer, RefusesWhatItCantRead) {
  EXPECT_EQ(Text(*DeserializeTable(Packed(1, Properties({{1, 2}})))), "1 Key/// Key=Number:5\n");
  // The list has three texts, so places 0 to 2 exist; 3 and -1 lie just outside.
  EXPECT_THROW(DeserializeTable(Packed(3, Properties({}))), FormatError);
  EXPECT_THROW(DeserializeTable(Packed(-1, Properties({}))), FormatError);
  // Place 0 is allowed for a row's texts, but a property needs both a name and a value.
  EXPECT_THROW(DeserializeTable(Packed(1, Properties({{0, 2}}))), FormatError);
  EXPECT_THROW(DeserializeTable(Packed(1, Properties({{1, 0}}))), FormatError);
  EXPECT_THROW(DeserializeTable(Packed(1, Properties({{1, 2}, {1, 2}}))), IESClassPropertyDuplicationException);
  EXPECT_THROW(DeserializeTable(Packed(1, [](Writer& writer) { writer.Nil(); })), FormatError);
  EXPECT_THROW(DeserializeTable(Packed(1, [](Writer& writer) { writer.Array(1), writer.Nil(); })), InvalidOperationError);
  // 0xC0 is MessagePack's nil, here in place of the list of tables.
  EXPECT_THROW(Deserialize("\xC0"), InvalidOperationError);
  const std::string whole = Packed(1, Properties({{1, 2}}));
  // Cuts the bytes at each length from zero up. Even the ignored last item must be complete, and
  // any kind of Error will do.
  for (size_t size = 0; size < whole.size(); ++size) EXPECT_THROW(DeserializeTable(whole.substr(0, size)), Error) << size;
}

}  // namespace
}  // namespace IES::Serialization
