/*
 * Checks objects that lay their own values and formulas over a table row. Formulas are computed
 * when read, and the names they read are recorded, so that a later change invalidates what depends
 * on it, through several steps if need be. Objects can also form families in which a parent sums
 * over its children. The tests watch this from outside, through the notices that Changes collects,
 * the count of formula runs, and IsValid(), which looks at a formula without computing it.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "base/Errors.h"
#include "base/Format.h"
#include "data/IES/IESException.h"
#include "data/IES/IESObject.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

// What happens to an object, as "name:old>new ".
struct Changes {
  // The listener writes into this very object, so a Changes must stay where it was made.
  explicit Changes(IESObject& object)
      : subscription(object.PropertyValueChanged().Subscribe(
            [this](Sym name, const IESProperty& from, const IESProperty& to) { text += Format("{0}:{1}>{2} ", name, from, to); })) {}
  // Hands over the text and empties it, so each check sees just what happened since the last.
  std::string Take() { return std::exchange(text, {}); }
  std::string text;
  // Declared after the text and so destroyed before it: no notice can reach a text that is gone.
  Subscription subscription;
};

// The idspace is what GetChildren() and the sums below sort children by.
Ref<IESObject> Object(std::initializer_list<std::pair<const char*, IESProperty>> row = {}, const char* idspace = "Test") {
  const auto base = Ref<IESClass>::New("Row", 7);
  base->CustomTableId = idspace;
  for (const auto& [name, value] : row) base->Set(name, value);
  return Ref<IESObject>::New(base);
}

Seq<Sym> Names(std::initializer_list<const char*> names) {
  Seq<Sym> list{empty};
  for (const char* name : names) list.Add(Sym(name));
  return list;
}

int runs;  // of the formulas below
// A missing A or B counts as 0 here, while Twice throws if Sum has no value.
double Sum(IESObject& self) { return ++runs, self.GetOrDefault("A") + self.GetOrDefault("B"); }
double Twice(IESObject& self) { return ++runs, self.Get("Sum") * 2; }

TEST(IESObject, ReadsItsOwnValuesBeforeTheRows) {
  const auto object = Object({{"A", 1}, {"T", "text"}});
  Changes changes(*object);
  EXPECT_EQ(object->Get("A"), 1);
  EXPECT_EQ(object->DescribeSource("A"), "Inherited");
  EXPECT_TRUE(object->TrySetMember("A", 2));
  // 2.0 equals the 2 that is there, so nothing changes and no notice is sent.
  EXPECT_FALSE(object->TrySetMember("A", 2.0));
  object->Set("A", 3);
  EXPECT_EQ(changes.Take(), "A:>2 A:2>3 ");  // the row's value is not the object's old one
  // Uncovers the row's 1 again, without a notice.
  object->Remove("A");
  EXPECT_EQ(changes.Take(), "");
  EXPECT_EQ(object->Get("A"), 1);

  Tests::TableErrors errors;
  IESProperty value;
  EXPECT_FALSE(object->TryGetMember("Nothing", value));
  EXPECT_THROW(object->Get("Nothing"), IESPropertyNotFoundException);
  EXPECT_THROW(object->Get("T"), IESPropertyNotFoundException);
  EXPECT_EQ(object->GetOrDefault("Nothing", 5), 5);
  // Just two texts, both for the missing name: the read of "T", which exists but is no number,
  // throws without one.
  EXPECT_EQ(errors.Texts,
            std::vector<std::string>(2, "[Test]_[7 : Row] ( owned by - UNKNOWN ): Not found Property : [NO_OWNER] - 7 - Nothing"));
}

TEST(IESObject, ComputesWhenReadAndOnlyIfSomethingChanged) {
  const auto object = Object({{"A", 1}});
  object->AddCP("Sum", Sum);
  object->AddCP("Twice", Twice);
  EXPECT_THROW(object->AddCP("Sum", Twice), ArgumentError);
  EXPECT_THROW(object->Set("Sum", 1), InvalidOperationError);
  EXPECT_THROW(object->Remove("Sum"), InvalidOperationError);
  Changes changes(*object);

  runs = 0;
  EXPECT_EQ(object->Get("Twice"), 2);
  EXPECT_EQ(object->Get("Twice"), 2);
  // The first read of Twice ran both formulas and the second took the kept value.
  EXPECT_EQ(runs, 2);
  EXPECT_EQ(changes.Take(), "Sum:>1 Twice:>2 ");

  object->Set("A", 5);
  EXPECT_FALSE(object->IsValid("Twice"));
  EXPECT_EQ(changes.Take(), "A:>5 ");  // nothing is computed until it is read
  // The outdated values 1 and 2 were kept until now, and appear as the old ones in the notices.
  EXPECT_EQ(object->GetInt("Twice"), 10);
  EXPECT_EQ(changes.Take(), "Sum:1>5 Twice:2>10 ");

  // B was missing when the formula ran, and so isn't among what it depends on.
  object->Set("B", 1);
  EXPECT_EQ(object->Get("Sum"), 5);
  // Computes 5 + 1 = 6 and reaches Twice as well, which follows with 12.
  object->RecalcCP("Sum");
  EXPECT_EQ(object->Get("Twice"), 12);
}

TEST(IESObject, AFormulaThatAsksForAMissingNameDependsOnIt) {
  const auto object = Object();
  // Asking with ContainsKey() is recorded even if the answer is no, unlike the missing B in the
  // test above.
  object->AddCP("Has", [](IESObject& self) { return self.ContainsKey("Comes later") ? 1.0 : 0.0; });
  EXPECT_EQ(object->Get("Has"), 0);
  object->Set("Comes later", 1);
  EXPECT_EQ(object->Get("Has"), 1);
}

TEST(IESObject, AFormulaWithoutANumberKeepsItsLastOne) {
  const auto object = Object({{"A", NAN}});
  object->AddCP("Sum", Sum);
  Tests::TableErrors errors;
  // A NaN isn't accepted as a result, and with no earlier one to keep the formula has no value.
  // The name still exists, and the failed reads report it just once.
  EXPECT_THROW(object->Get("Sum"), IESPropertyNotFoundException);
  EXPECT_EQ(object->GetOrDefault("Sum", 3), 3);
  EXPECT_TRUE(IESProperty::IsEmpty(object->GetPropertyOrEmpty("Sum")));
  EXPECT_TRUE(object->ContainsKey("Sum"));
  EXPECT_EQ(errors.Texts.size(), 1u);
  object->Set("A", 4);
  EXPECT_EQ(object->Get("Sum"), 4);
  object->Set("A", INFINITY);
  // Infinity isn't accepted either, but now there is a 4 to fall back on.
  EXPECT_EQ(object->Get("Sum"), 4);
}

TEST(IESObject, AFailingFormulaLeavesNothingBehind) {
  const auto object = Object({{"A", 1}});
  object->AddCP("Fails", [](IESObject& self) { return self.Get("A") + self.Get("Nothing"); });
  // Itself and Other read each other. The ring is refused with an exception, whichever of them is
  // read first.
  object->AddCP("Itself", [](IESObject& self) { return self.GetOrDefault("Other") + 1; });
  object->AddCP("Other", [](IESObject& self) { return self.GetOrDefault("Itself") + 1; });
  EXPECT_THROW(object->Get("Fails"), IESPropertyNotFoundException);
  EXPECT_THROW(object->Get("Itself"), InvalidOperationError);
  EXPECT_THROW(object->Get("Other"), InvalidOperationError);
  // A plain read, outside any formula. If one of the failed formulas still counted as running, it
  // would now be recorded as a dependent of A.
  object->Get("A");
  EXPECT_EQ(object->GetDependentsOf("A"), Names({"Fails"}));
  // The failed run left its link to the missing name, so the formula is tried again: 1 + 1 = 2.
  object->Set("Nothing", 1);
  EXPECT_EQ(object->Get("Fails"), 2);
}

TEST(IESObject, AFormulaMayClearItsObject) {
  const auto object = Object({{"A", 1}});
  object->AddCP("X", [](IESObject& self) {
    // Takes away the row and the formula that is just running. Its result of 1 has no place left
    // to go, so the read gives the default.
    self.ClearAll();
    return 1.0;
  });
  EXPECT_EQ(object->GetOrDefault("X", 5), 5);
  EXPECT_FALSE(object->ContainsKey("A"));
}

// Recorded or given, a graph invalidates the same.
TEST(IESObject, AGivenGraphTakesThePlaceOfTheRecord) {
  const DependentsByName graph{{Sym("A"), Names({"Sum"})}, {Sym("Sum"), Names({"Twice"})}};
  for (const bool isGiven : {false, true}) {
    const auto object = Object({{"A", 1}, {"B", 1}});
    object->AddCP("Sum", Sum);
    object->AddCP("Twice", Twice);
    if (isGiven) object->SetDependencyGraph(Ref<ReadOnlyDependencyGraph>::New(graph));
    EXPECT_EQ(object->Get("Twice"), 4);
    object->Set("A", 2);
    EXPECT_FALSE(object->IsValid("Sum"));
    EXPECT_FALSE(object->IsValid("Twice"));
    // A is 2 and B still 1, so Twice is (2 + 1) * 2. With B at 2 the recorded graph leads to 8,
    // while the given one doesn't know of B and leaves the 6 in place.
    EXPECT_EQ(object->Get("Twice"), 6);
    object->Set("B", 2);
    EXPECT_EQ(object->Get("Twice"), isGiven ? 6 : 8);  // the graph leaves B out
  }
  EXPECT_THROW(Object()->SetDependencyGraph(nullptr), ArgumentNullError);
}

TEST(IESObject, AWalkThatIsTooLongOrMeetsAnUnknownNameFailsHalfway) {
  // Sets A and returns the text of the error. Of the formulas, stillValid alone may remain valid:
  // a failing walk doesn't take back what it has invalidated.
  const auto fails = [](const DependentsByName& graph, std::initializer_list<const char*> formulas, const char* stillValid) {
    const auto object = Object({{"A", 1}});
    for (const char* name : formulas) object->AddCP(name, [](IESObject&) { return 0.0; });
    object->SetDependencyGraph(Ref<ReadOnlyDependencyGraph>::New(graph));
    // Computes each formula once, as one that was never read couldn't become invalid.
    for (const char* name : formulas) object->Get(name);
    std::string error;
    try {
      object->Set("A", 2);
    } catch (const Error& failure) {
      error = failure.Message().c_str();
    }
    EXPECT_EQ(object->Get("A"), 2);  // the value stays
    for (const char* name : formulas) EXPECT_EQ(object->IsValid(name), std::string_view(name) == stillValid) << name;
    return error;
  };
  // X and Y lead to each other, so only the limit ends the walk. Z isn't on the way and stays
  // valid.
  EXPECT_EQ(fails({{Sym("A"), Names({"X"})}, {Sym("X"), Names({"Y"})}, {Sym("Y"), Names({"X"})}}, {"X", "Y", "Z"}, "Z"),
            "innerDependency loop count exceeded 1000. Test.Row : prop: A");
  // The last one comes first.
  EXPECT_EQ(fails({{Sym("A"), Names({"X", "No formula", "Y"})}}, {"X", "Y"}, "X"),
            "The given key 'No formula' was not present in the dictionary.");

  // Names that are reached on several ways count each time: 2^10 ways through ten layers.
  OrderedMap<Sym, Seq<Sym>> layers;
  const auto object = Object();
  for (int i = 0; i < 10; ++i) {
    for (const char* side : {"L", "R"}) {
      object->AddCP(Format("{0}{1}", side, i + 1), [](IESObject&) { return 0.0; });
      layers.Add(Sym(Format("{0}{1}", side, i)), Seq<Sym>{Sym(Format("L{0}", i + 1)), Sym(Format("R{0}", i + 1))});
    }
  }
  object->SetDependencyGraph(Ref<ReadOnlyDependencyGraph>::New(DependentsByName(layers)));
  // The ways from L0 add up to 2 + 4 + ... + 512 = 1022 steps by the ninth layer, over the limit
  // of 1000. From L2 there are eight layers left with 510 steps, which pass.
  EXPECT_THROW(object->Set("L0", 1), Error);
  EXPECT_NO_THROW(object->RecalcCP("L2"));
}

TEST(IESObject, SumsOverItsChildren) {
  const auto parent = Object({}, "PC"), sword = Object({{"Power", 5}}, "Item"), buff = Object({{"Power", 7}}, "Buff"),
             ring = Object({}, "Item");
  // With idspaces given, children of other ones are left out: the sword's 5 counts, the buff's 7
  // doesn't.
  parent->AddCP("Power", [](IESObject& self) { return self.GetInChildrenSum("Power", {"Item", "Skill"}); });
  parent->AddCP("All", [](IESObject& self) { return self.GetInChildrenSum("Power"); });
  for (const auto& child : {sword, buff, ring}) parent->AddChild(child);
  EXPECT_EQ(parent->Get("Power"), 5);
  EXPECT_EQ(parent->Get("All"), 12);
  EXPECT_EQ(parent->GetChildren("Item").size(), 2u);

  ring->Set("Power", 1);
  // The ring had no Power when the sum was first taken, but gaining one must still invalidate it:
  // 5 + 1.
  EXPECT_EQ(parent->Get("Power"), 6);
  parent->RemoveChild(sword);
  EXPECT_FALSE(sword->GetParent());
  EXPECT_EQ(parent->Get("Power"), 1);
  sword->Set("Power", 9);
  // The sword is no longer a child, so its change doesn't touch the sum.
  EXPECT_TRUE(parent->IsValid("Power"));
  parent->AddChild(sword);
  // 9 from the sword, 1 from the ring and 7 from the buff.
  EXPECT_EQ(parent->Get("All"), 17);

  // A child's own formula tells the parent as well.
  const auto axe = Object({{"A", 2}}, "Item");
  axe->AddCP("Power", Sum);
  parent->AddChild(axe);
  // The sword's 9, the ring's 1 and the axe's 2, which is computed from its A.
  EXPECT_EQ(parent->Get("Power"), 12);
  axe->Set("A", 3);
  axe->Get("Power");
  EXPECT_EQ(parent->Get("Power"), 13);
}

// Of many children the parent remembers who has what.
TEST(IESObject, SumsFollowWhatManyChildrenHave) {
  const auto parent = Object(), other = Object(), copy = Object();
  const auto row = Ref<IESClass>::New("Sword", 1);
  std::vector<Ref<IESObject>> children;
  for (int i = 0; i < 20; ++i) parent->AddChild(children.emplace_back(Ref<IESObject>::New(row)));
  // Asks for the sum directly, not through a formula, so no kept result of the parent can hide a
  // wrong one.
  const auto sum = [&] { return parent->CalcGetInChildrenSum("Power"); };
  EXPECT_EQ(sum(), 0);
  children[0]->Set("Power", 1);
  EXPECT_EQ(sum(), 1);
  children[0]->Set("Power", 2);
  EXPECT_EQ(sum(), 2);
  children[1]->AddCP("Power", [](IESObject&) { return 10.0; });
  EXPECT_EQ(sum(), 12);
  // All twenty children share this row. The two with a value or formula of their own keep it, and
  // the other 18 now count 100 each.
  row->Set("Power", 100);
  EXPECT_EQ(sum(), 2 + 10 + 18 * 100);
  row->RemoveProperty("Power");
  EXPECT_EQ(sum(), 12);
  // Gives this child alone another row: 2 + 10 + 1000.
  children[2]->SetBaseClass(Object({{"Power", 1000}})->GetBaseClass());
  EXPECT_EQ(sum(), 1012);
  children[0]->Remove("Power");
  EXPECT_EQ(sum(), 1010);
  parent->RemoveChild(children[2]);
  EXPECT_EQ(sum(), 10);
  parent->AddChild(children[2]);
  EXPECT_EQ(sum(), 1010);
  // Copies into its argument, so child 3 now has the 1000 as well: 10 + 1000 + 1000.
  children[2]->DeepCopy(*children[3]);
  EXPECT_EQ(sum(), 2010);

  // Changes of a child that has another parent now are still seen here, and by a copy.
  other->AddChild(children[4]);
  children[4]->Set("Power", 5);
  EXPECT_EQ(sum(), 2015);
  parent->DeepCopy(*copy);
  EXPECT_EQ(copy->CalcGetInChildrenSum("Power"), 2015);
  children[5]->Set("Power", 7);
  // The copy holds the same children, not copies of them, and so sees the 7 of child 5.
  EXPECT_EQ(copy->CalcGetInChildrenSum("Power"), 2022);
}

TEST(IESObject, AChildOutlivesItsParent) {
  auto parent = Object();
  const auto child = Object(), copy = Object();
  parent->AddChild(child);
  child->DeepCopy(*copy);
  // A copied child points to the same parent, though that one didn't add it.
  EXPECT_EQ(copy->GetParent(), parent.get());
  // The children don't keep their parent alive. Both pointers must be cleared as it goes, or the
  // write below would try to tell an object that is gone.
  parent = nullptr;
  EXPECT_FALSE(child->GetParent());
  EXPECT_FALSE(copy->GetParent());
  child->Set("A", 1);
}

TEST(IESObject, ACopyComputesForItself) {
  const auto source = Object({{"A", 1}}), copy = Object();
  source->AddCP("Sum", Sum);
  // Must come before the first read, so that B is recorded among what Sum depends on.
  source->Set("B", 2);
  EXPECT_EQ(source->Get("Sum"), 3);
  copy->AddCP("Other", [](IESObject&) { return 8.0; });
  copy->AddCP("Sum", [](IESObject&) { return 9.0; });
  copy->Get("Sum");
  source->DeepCopy(*copy);
  // The source's formula has replaced the one that gave 9, and works on the copied values 1 + 2.
  // Other, which the source doesn't have, is kept.
  EXPECT_EQ(copy->Get("Sum"), 3);
  EXPECT_EQ(copy->Get("Other"), 8);
  copy->Set("B", 5);
  copy->RecalcCP("Sum");
  EXPECT_EQ(copy->Get("Sum"), 6);
  EXPECT_EQ(source->Get("Sum"), 3);

  const auto flat = source->Flatten();
  // Flattening turns the result of a formula into a plain value.
  EXPECT_FALSE(flat->IsCP("Sum"));
  EXPECT_EQ(flat->Get("Sum"), 3);
  EXPECT_EQ(flat->Get("A"), 1);
}

TEST(IESObject, TypedReadsKeepWhatTheyParseWhereItCameFrom) {
  const auto object = Object({{"List", "{1,2}"}});
  object->AddCP("Sum", Sum);
  object->Set("Own", "{3}");
  EXPECT_TRUE(object->ReplaceProperty("Own", Seq<int32_t>{3}));
  // The parsed list goes back into the row, where the text came from, and so serves every object
  // of that row. "Own" stays in the object, and a formula's result can't be replaced.
  EXPECT_TRUE(object->ReplaceProperty("List", Seq<int32_t>{1, 2}));
  EXPECT_FALSE(object->ReplaceProperty("Sum", 1));
  EXPECT_EQ(object->GetBaseClass()->TypeOf("List"), ValueType::IntArray);
  EXPECT_EQ(object->InstanceProperties().size(), 1u);
}

TEST(IESObject, ListsWhatItHas) {
  const auto object = Object({{"A", 1}, {"B", 2}});
  object->AddCP("Sum", Sum);
  object->Set("A", 5);
  std::string pairs, keys;
  for (const auto& [name, value] : object->GetEnumerator()) pairs += Format("{0}={1} ", name, value);
  for (Sym name : object->EnumerateKeys()) keys += Format("{0} ", name);
  // The row comes first, then the formulas, then the object's own values, so A appears twice. The
  // keys come without repeats and in the opposite order of sources.
  EXPECT_EQ(pairs, "A=1 B=2 Sum=7 A=5 ");
  EXPECT_EQ(keys, "A Sum B ");
  // Both links exist because listing the pairs above has computed Sum.
  EXPECT_EQ(object->DumpGraph(), "digraph G {\nA->Sum\nB->Sum\n}\n");
  EXPECT_EQ(IESObject().ToString(), "[]_[UNKNOWN : ] ( owned by - UNKNOWN )");
}

}  // namespace
}  // namespace IES
