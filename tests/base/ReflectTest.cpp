/*
 * Checks the descriptions of types that FIELDS, FIELDS_OF, COMPUTED and ENUM produce. RecordOf
 * lists stored members with their offsets and computed ones apart from them, and the Of of an
 * entry leads on to the description of its type. Values pass through callbacks: Read and Write
 * hand over a pointer to a value of the described type, and Write stores what the callback has put
 * there.
 */
#include <gtest/gtest.h>

#include "base/Reflect.h"

namespace {

struct Place {
  int X = 1, Y = 2;
};
void AppendText(std::string& out, Place place, std::string_view) { out += std::to_string(place.X) + "/" + std::to_string(place.Y); }
// The copy gives sscanf the closing zero that a string_view need not have. Both numbers must be
// read: "3/4" gives 2 and succeeds, "x" gives 0 and fails.
bool TryParse(std::string_view text, Place& place) { return sscanf(std::string(text).c_str(), "%d/%d", &place.X, &place.Y) == 2; }

struct Base {
  virtual ~Base() = default;
  int32_t Id = 7;
  FIELDS(Id)
};
struct Other {
  int64_t Weight = 9;
};
// Other has no list of fields, so Weight stays unknown to the record and untouched by Reset,
// though it is part of the object.
struct Node : Other, Base {
  ENUM(Mark, uint8_t, P, Q);
  Mark Sign = Mark::Q;
  Seq<Node> Nodes{empty};
  Dict<Str, Ref<Node>> ByName{empty};
  std::optional<double> Price = 1.5;
  base::Reserved Gap;
  Place Where;
  int32_t Count() const { return static_cast<int32_t>(Nodes.size()); }
  void Count(int32_t count) { Nodes.Resize(static_cast<size_t>(count)); }
  bool IsLeaf() const { return Nodes.empty(); }
  FIELDS_OF(Base, Sign, Nodes, ByName,  //
            Price, Gap, Where)
  COMPUTED(Count, IsLeaf)
};

TEST(Reflect, ListsMembersOfBasesFirstAtTheirPlaces) {
  const RecordInfo& record = *&RecordOf<Node>();
  std::string names;
  for (const Field& field : record.Fields) names += std::string(field.Name) + " ";
  EXPECT_EQ(names, "Id Sign Nodes ByName Price Gap Where ");
  EXPECT_EQ(TypeOf<Node>.Name, "Node");
  Node node;
  // The offset counts from the start of Node, not of Base, wherever the compiler places the two
  // bases.
  EXPECT_EQ(reinterpret_cast<char*>(&node) + record.Fields[0].Offset, reinterpret_cast<char*>(&node.Id));
  EXPECT_EQ(record.Fields[1].Kind, Kind::UInt8);
  EXPECT_EQ(record.Fields[1].Of->Enum().Text(1), "Q");
  // Find ignores case and looks among the computed members too.
  EXPECT_EQ(record.Find("nodes"), &record.Fields[2]);
  EXPECT_EQ(record.Find("count"), &record.Computed[0]);
  EXPECT_FALSE(record.Find("Weight"));
}

TEST(Reflect, ResetsToZeroWhateverTheConstructorSets) {
  Node node;
  node.Weight = 3;
  TypeOf<Node>.Reset(&node);
  EXPECT_EQ(node.Id, 0);
  EXPECT_EQ(node.Weight, 3);  // no member of the list
  EXPECT_TRUE(node.Sign == Node::Mark::P && node.Nodes.IsNull() && node.ByName.IsNull() && !node.Price);
}

TEST(Reflect, ComputedMembersGoThroughTheirFunctions) {
  Node node;
  const RecordInfo& record = RecordOf<Node>();
  // The callback fills in a 2, which then goes to the setter Count and resizes Nodes.
  record.Computed[0].Of->Write(&node, [](const Type& type, void* value) {
    ASSERT_EQ(type.Kind, Kind::Int32);
    *static_cast<int32_t*>(value) = 2;
  });
  EXPECT_EQ(node.Nodes.size(), 2u);
  record.Computed[1].Of->Read(&node, [](const Type&, void* value) { EXPECT_FALSE(*static_cast<bool*>(value)); });
  // IsLeaf has no overload that takes a value, so there is nothing to write with.
  EXPECT_FALSE(record.Computed[1].Of->Write);
  TypeOf<Place>.Write(&node.Where, [](const Type&, void* value) { *static_cast<std::string*>(value) = "3/4"; });
  EXPECT_EQ(node.Where.Y, 4);
  EXPECT_THROW(TypeOf<Place>.Write(&node.Where, [](const Type&, void* value) { *static_cast<std::string*>(value) = "x"; }), std::exception);
}

}  // namespace
