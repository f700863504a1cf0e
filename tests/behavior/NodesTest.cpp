/*
 * Runs small trees written in a short notation and compares a trace of each pass. The letters
 * after a task's colon are its results in successive runs, starting over at the end. In the trace
 * a plus marks a task that was already running, an exclamation mark one that is aborted, and the
 * last letter is the result of the tree. Later tests change trees by hand and check ownership,
 * notifications and refusals, which the traces can't show.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "base/Errors.h"
#include "behavior/BehaviorTree/Nodes.h"
#include "behavior/BehaviorTree/Task.h"
#include "tests/behavior/Play.h"

using namespace BehaviorTree;
using enum ReturnCode;

namespace {

TEST(Nodes, RunTheirChildrenInTheirWay) {
  struct Case {
    const char *tree, *passes;
  };
  // For example, in the first row with PSelector a and b keep running, c succeeds and decides, so
  // d is never reached and a and b are aborted in their order. Childless nodes have fixed results:
  // a Sequence or Succeeder succeeds, and the others here fail. UntilFail turns a success into
  // running and a failure into success, so that it is run again until its child fails.
  const Case cases[] = {
      // In order; a running child is resumed, a finished run starts from the front.
      {"<Selector> a:F b:RS c:S </Selector>", "a b R|b+ S|a b R"},
      {"<Selector> a:F b:I </Selector>", "a b F"},
      {"<Selector/>", "F"},
      {"<Sequence> a:I b:S c:RF d:S </Sequence>", "a b c R|c+ F|a b c R"},
      {"<Sequence> a:S b:S </Sequence>", "a b S"},
      {"<Sequence/>", "S"},
      // Side by side; the one that decides ends those that run.
      {"<PSelector> a:R b:R c:S d:S </PSelector>", "a b c a+! b+! S|a b c a+! b+! S"},
      {"<PSelector> a:R b:F c:FS </PSelector>", "a b c R|a+ b c a+! S"},
      {"<PSelector> a:F b:I </PSelector>", "a b F"},
      {"<PSequence> a:R b:F c:S </PSequence>", "a b a+! F"},
      {"<PSequence> a:RS b:S </PSequence>", "a b R|a+ b S"},
      // An abort goes down to what runs, and the next run starts from the front.
      {"<PSequence> <Sequence> a:S b:R </Sequence> c:SF </PSequence>", "a b c R|b+ c b+! F|a b c R"},
      {"<PSequence> <Selector> a:F <Inverter> b:R </Inverter> </Selector> c:SF </PSequence>", "a b c R|b+ c b+! F|a b c R"},
      {"<PSequence> <PSequence> a:R b:S c:R </PSequence> d:F </PSequence>", "a b c d a+! c+! F"},
      {"<PSequence> <RSequence> a:R </RSequence> b:F </PSequence>", "a b a+! F"},
      // One child.
      {"<Sequence> <Inverter> a:F </Inverter> <Inverter> b:R </Inverter> </Sequence>", "a b R|b+ R"},
      {"<Inverter> a:SI </Inverter>", "a F|a R"},
      {"<Inverter/>", "F"},
      {"<Succeeder> a:FRSI </Succeeder>", "a S|a R|a+ S|a S"},
      {"<Succeeder/>", "S"},
      {"<UntilFail> a:SRFI </UntilFail>", "a R|a R|a+ S|a S"},
      {"<UntilFail/>", "F"},
      {"<Chance Ratio='1'> a:RS </Chance>", "a R|a+ S"},
      {"<Chance Ratio='0'> a:S </Chance>", "F"},
      {"<Chance Ratio='1'/>", "F"},
  };
  for (const Case& c : cases) {
    const std::string passes = c.passes;
    // The bars separate passes, so there is one pass more than there are bars. A new Play for each
    // row keeps state from leaking into the next.
    EXPECT_EQ(Play(c.tree).Passes(1 + static_cast<int>(std::count(passes.begin(), passes.end(), '|'))), passes) << c.tree;
  }
}

TEST(Nodes, AnAbortedPSelectorStillCountsAsRunning) {
  Play play("<PSequence> <PSelector> a:R </PSelector> <PSequence> b:R </PSequence> c:F </PSequence>");
  EXPECT_EQ(play.Pass(), "a b c a+! b+! F");
  // Both children were aborted in the same way, yet they end with different results. Whoever reads
  // LastResult must not take Running for proof that a task below is active.
  EXPECT_EQ(play.Tree->Root->GetChild(0)->LastResult, Running);
  EXPECT_EQ(play.Tree->Root->GetChild(1)->LastResult, Failure);
}

TEST(Nodes, RandomKindsDrawAnOrderForEachRun) {
  Play play("<RSequence> a:S b:RS c:S </RSequence>");
  std::set<std::string> orders;
  for (int i = 0; i < 200; ++i) {
    const std::string passes = play.Passes(2);
    // The task b pauses once in each run, so two passes make one run. The second pass must begin
    // with b, which shows that the order isn't drawn anew in the middle.
    ASSERT_NE(passes.find("b R|b+ "), std::string::npos) << passes;
    // The order varies but the parts don't, so a task left out or run twice would change the
    // length.
    ASSERT_EQ(passes.size(), std::string("a b R|b+ c S").size()) << passes;
    orders.insert(passes);
  }
  // Three tasks have 3 * 2 * 1 = 6 orders, and 200 runs make it next to certain that a fair draw
  // shows them all.
  EXPECT_EQ(orders.size(), 6u);

  Play selector("<RSelector> a:F b:S c:F </RSelector>");
  for (int i = 0; i < 50; ++i) ASSERT_TRUE(selector.Pass().ends_with("b S"));
}

TEST(Nodes, AChanceDrawsOnceForEachRun) {
  struct Dice : Chance::IRandomizer {
    double next = 0;
    int draws = 0;
    double GetNext() override { return ++draws, next; }
  } dice;
  Play play("<Chance Ratio='0.5'> a:RS </Chance>");
  auto& chance = static_cast<Chance&>(*play.Tree->Root);
  // The chance gets a bare pointer. The dice are declared before play and so outlive it.
  chance.Randomizer = &dice;
  // A draw equal to the ratio already fails; it must be below.
  dice.next = 0.5;
  EXPECT_EQ(play.Pass(), "F");
  EXPECT_EQ(chance.LastChance, 0.5);
  dice.next = 0.49;
  EXPECT_EQ(play.Pass(), "a R");
  // This would fail if it were drawn, but a child that is running is resumed without a draw. That
  // leaves two draws in three passes.
  dice.next = 0.9;
  EXPECT_EQ(play.Pass(), "a+ S");
  EXPECT_EQ(dice.draws, 2);
}

TEST(Nodes, ResetStateForgetsAllButWhatRuns) {
  Play play("<Selector> a:F <Sequence> b:S c:R </Sequence> </Selector>");
  play.Pass();
  // The finished a and b become Invalid. The running nodes keep their state, so the next pass goes
  // on at c and doesn't begin again at a.
  play.Tree->ResetState();
  std::vector<ReturnCode> results;
  for (BTNode& node : play.Tree->Root->DepthFirstTraversal()) results.push_back(node.LastResult);
  EXPECT_EQ(results, (std::vector{Running, Invalid, Running, Invalid, Running}));
  EXPECT_EQ(play.Pass(), "c+ R");
}

TEST(Nodes, ReportStructureChangesUpToTheRoot) {
  const Ref<BTNode> root = Ref<Selector>::New(), inner = Ref<Sequence>::New(), leaf = Ref<Task>::New();
  root->AddChild(inner);
  std::vector<BTNode*> told;
  const auto note = [&](Ptr<BTNode> node) { told.push_back(node.get()); };
  const Subscription a = root->StructureChanged.Subscribe(note), b = inner->StructureChanged.Subscribe(note);
  inner->AddChild(leaf);
  // The node that changed is told first, then its parent.
  EXPECT_EQ(told, (std::vector{inner.get(), root.get()}));
  EXPECT_TRUE(inner->RemoveChild(leaf));
  EXPECT_FALSE(inner->RemoveChild(leaf));
  EXPECT_TRUE(leaf->IsRoot());
  // Adding told two nodes and removing two more. The second removal found nothing and told no one.
  EXPECT_EQ(told.size(), 4u);
}

TEST(Nodes, RefuseWhatWouldBreakTheTree) {
  const Ref<Selector> root = Ref<Selector>::New();
  const Ref<BTNode> child = Ref<Inverter>::New(), other = Ref<Task>::New(), stranger = Ref<Task>::New();
  root->AddChild(child);
  child->AddChild(other);
  EXPECT_THROW(root->AddChild(nullptr), ArgumentNullError);
  // A node has one parent at a time, so it must be removed there before it can be added elsewhere.
  EXPECT_THROW(root->AddChild(other), InvalidOperationError);
  EXPECT_THROW(root->InsertChild(2, stranger), OutOfRangeError);
  // The Inverter already has its one child, and a Task in the next line takes none.
  EXPECT_THROW(child->AddChild(stranger), InvalidOperationError);
  EXPECT_THROW(other->AddChild(stranger), InvalidOperationError);
  EXPECT_THROW(root->ReplaceNode(stranger, Ref<Task>::New()), InvalidOperationError);
  EXPECT_THROW(root->ReplaceNode(child, other), InvalidOperationError);
  EXPECT_THROW(root->SwapChild(child, stranger), InvalidOperationError);
  // The refused calls must leave the tree as it was, so the checks come before any change.
  EXPECT_EQ(root->ChildrenCount(), 1u);
  EXPECT_EQ(other->Parent(), child.get());

  root->InsertChild(0, stranger);
  // Inserting at 0 gave stranger, child; the swap makes it child, stranger.
  root->SwapChild(child, stranger);
  EXPECT_EQ(root->IndexOf(stranger), 1);
  root->ReplaceNode(child, Ref<Selector>::New());
  // The new node takes the place of the old one, so the sibling doesn't move. The node replaced is
  // free again.
  EXPECT_EQ(root->IndexOf(stranger), 1);
  EXPECT_TRUE(child->IsRoot());
}

TEST(Nodes, AreFoundByDepth) {
  Play play("<Selector> <Sequence> a:F b:F </Sequence> c:F </Selector>");
  const Ptr<BTNode> root = play.Tree->Root, sequence = root->GetChild(0);
  std::vector<Ptr<BTNode>> found;
  BTNodeExtender::CollectNodeByDepth(root, 1, found);
  // The root is at depth 0, and nodes of equal depth come from left to right.
  EXPECT_EQ(found, (std::vector<Ptr<BTNode>>{sequence, root->GetChild(1)}));
  EXPECT_EQ(BTNodeExtender::GetDepth(sequence->GetChild(1)), 2);
  EXPECT_TRUE(BTNodeExtender::ContainsChild(root, sequence->GetChild(1)));
  EXPECT_FALSE(BTNodeExtender::ContainsChild(sequence, root->GetChild(1)));
  EXPECT_THROW(BTNodeExtender::ResetState(nullptr), ArgumentNullError);
}

TEST(Nodes, ACopyStartsAfresh) {
  Play play("<Sequence desc='all'> a:S <Chance Ratio='1'> b:R </Chance> </Sequence>");
  EXPECT_EQ(play.Pass(), "a b R");
  play.Tree->FileName("tree.xml");
  // The copy takes over the file name and labels but not the running state: b was running, yet the
  // first pass begins at a.
  play.Tree = play.Tree->DeepClone();
  EXPECT_EQ(play.Tree->FileName(), "tree.xml");
  EXPECT_EQ(play.Tree->Root->Label.view(), "all");
  EXPECT_EQ(play.Passes(2), "a b R|b+ R");
}

TEST(Nodes, OneOutlivesItsTree) {
  // The Play, its tree and the copy die at the end of this statement. The node that is kept must
  // then have no parent pointing to freed memory, while its own child lives on with it.
  Ref<BTNode> kept = Play("<Selector> <Sequence> a:S </Sequence> b:S </Selector>").Tree->DeepClone()->Root->FirstChild();
  EXPECT_TRUE(kept->IsRoot());
  EXPECT_EQ(kept->ChildrenCount(), 1u);
}

}  // namespace
