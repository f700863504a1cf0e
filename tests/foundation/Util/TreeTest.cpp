/*
 * Walks, prints, searches and prunes a small tree: Root holds A and B, and A holds A1. The walks
 * log every node on entering and leaving, which makes the order of visits and the effect of an
 * early stop visible as text. Look-ups go by name and value together.
 */
#include <gtest/gtest.h>

#include "foundation/Util/Tree.h"

using namespace Util::Tree;

namespace {

class Trees : public testing::Test {
 protected:
  Trees() {
    const auto a = tree.CreateNode(*tree.Root, "A", 1);
    tree.CreateNode(*a, "A1", 2);
    tree.CreateNode(*tree.Root, "B", 3);
  }
  // Writes each node's name, on leaving behind a "-"; stops at one.
  template <class Traverse>
  std::string Walk(Traverse traverse, std::string_view stopAt = "") {
    std::string log;
    traverse([&](Node& node) { return (log += node.Name.c_str()) += ' ', node.Name != stopAt; },
             [&](Node& node) { return (log += "-") += node.Name.c_str(), log += ' ', true; });
    return log;
  }
  Tree tree;
};

TEST_F(Trees, Traversals) {
  bool abort = false;
  const auto depth = [&](auto pre, auto post) { NodeTraverse::DepthFirstTraverse(*tree.Root, pre, post, abort); };
  const auto breadth = [&](auto pre, auto post) { NodeTraverse::BreadthFirstTraverse(*tree.Root, pre, post); };
  EXPECT_EQ(Walk(depth), "Root A A1 -A1 -A B -B -Root ");
  EXPECT_FALSE(abort);
  // The stopped node isn't left, but its parent still is, and the flag tells the caller of the
  // stop.
  EXPECT_EQ(Walk(depth, "A"), "Root A -Root ");
  EXPECT_TRUE(abort);
  // Breadth first, a node is left before its children are entered, so a stop at A leaves no open
  // parent behind.
  EXPECT_EQ(Walk(breadth), "Root -Root A -A B -B A1 -A1 ");
  EXPECT_EQ(Walk(breadth, "A"), "Root -Root A ");

  std::string lines;
  tree.Print([&](std::string_view line) { (lines += line) += '\n'; });
  EXPECT_EQ(lines, "Printing Tree Start.\nRoot:0\n  A:1\n    A1:2\n  B:3\nPrinting Tree End.\n");
}

TEST_F(Trees, LookUpsAndRemoval) {
  const auto a = tree.Root->Children[0], a1 = a->Children[0];
  // A second node with the name and value of an existing one, but at depth 3 instead of 1.
  tree.CreateNode(*a1, "B", 3);
  EXPECT_EQ(tree.FindNode("B", 3), tree.Root->GetChild("B"));  // the higher one
  EXPECT_EQ(tree.FindNode("B", 4), nullptr);
  EXPECT_EQ(tree.FindNode("Root", 0)->GetDepth(), 0);
  // A has the value 1, so the name alone isn't enough.
  EXPECT_EQ(tree.Root->FindChild("A", 2), nullptr);
  EXPECT_EQ(a1->GetDepth(), 2);
  // Only direct children can be removed, and A1 is a grandchild.
  EXPECT_FALSE(tree.Root->RemoveChild(a1));
  EXPECT_TRUE(tree.Root->RemoveChild(a));
  // The removed part keeps its children, but depth is no longer counted through it: A1 falls from
  // 2 to 0.
  EXPECT_EQ(a1->GetDepth(), 0);
  EXPECT_EQ(a->Children.size(), 1u);
}

}  // namespace
