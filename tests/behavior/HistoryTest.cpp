/*
 * Covers two ways to carry the course of a behavior tree elsewhere. The first writes a range of
 * history records as XML and reads them back. The second takes the last results of one tree over
 * to a clone of it, node by node, or sets them from a plain list in depth-first order.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "behavior/BehaviorTree/History.h"
#include "tests/behavior/Play.h"

using namespace BehaviorTree;
using enum ReturnCode;

namespace {

TEST(History, IsWrittenAndReadAsXml) {
  BTObject tree;
  for (int32_t serial : {5, 6, 7, 8}) {
    tree.History.push_back({serial, "01234567-89ab-cdef-0123-456789abcdef", 10, 12, Ref<IES::IESObject>::New(), Running});
  }
  // Only this record, serial 7, has values, so it alone gets a vals element. The empty object of
  // serial 6 comes back as null.
  tree.History[2].values->Set(Sym("name"), "<Orc>");
  const Str text = BTObjectExtender::SerializeHistory(tree, 6, 7);
  EXPECT_EQ(text,
            "<BTObjectHistory><History><info>01234567-89ab-cdef-0123-456789abcdef,6,10,12,3</info></History>"
            "<History><info>01234567-89ab-cdef-0123-456789abcdef,7,10,12,3</info>"
            "<vals><p key=\"name\">&lt;Orc&gt;</p></vals></History></BTObjectHistory>");

  const auto records = BTObjectExtender::DeserializeHistory(text);
  ASSERT_EQ(records.size(), 2u);
  EXPECT_EQ(records[0].ToString(), "6, 10, 12, Running");
  EXPECT_FALSE(records[0].values);
  EXPECT_EQ(records[1].node, tree.History[2].node);
  EXPECT_EQ(records[1].values->GetString("name"), "<Orc>");

  // The records end at 8, so a range up to 9 can't be had and gives null. A range turned round is
  // merely empty.
  EXPECT_TRUE(BTObjectExtender::SerializeHistory(tree, 6, 9).IsNull());
  EXPECT_EQ(BTObjectExtender::SerializeHistory(tree, 7, 6), "<BTObjectHistory/>");
  EXPECT_THROW(BTObjectExtender::DeserializeHistory("<H><History><info>a,1,x,3,0</info></History></H>"), FormatError);
}

TEST(History, ResultsAreShownOnAnotherTree) {
  Play play("<Selector> a:F <Sequence> b:S c:R </Sequence> </Selector>");
  // Cloned before the pass, so the results seen below can only come from the mirroring.
  const auto copy = play.Tree->DeepClone();
  play.Pass();
  BTObjectManager::MirrorTreeState(play.Tree->Root, copy->Root);
  const auto results = [&] {
    std::vector<ReturnCode> all;
    for (BTNode& node : copy->Root->DepthFirstTraversal()) all.push_back(node.LastResult);
    return all;
  };
  EXPECT_EQ(results(), (std::vector{Running, Failure, Running, Success, Running}));
  // Two results for five nodes: the first two are set and the rest keep theirs.
  BTObjectExtender::SetLastResults(*copy, std::vector{Success, Success});
  EXPECT_EQ(results(), (std::vector{Success, Success, Running, Success, Running}));
}

}  // namespace
