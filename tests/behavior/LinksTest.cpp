/*
 * Registers small trees by name and checks how they are found, copied and linked into one another.
 * A Link is replaced by the tree it names when it is first run, while a DynamicLink looks its name
 * up in the data table and keeps the trees it has met as children. Rings of links must come to an
 * end with a warning and without endless growth. The registry is shared by the whole program, so a
 * tree stays there for later tests unless it is removed or replaced.
 */
#include <gtest/gtest.h>

#include <thread>

#include "base/Errors.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "behavior/BehaviorTree/Nodes.h"
#include "data/IES/IESObject.h"
#include "tests/behavior/Play.h"
#include "tests/support/LogLines.h"

using namespace BehaviorTree;
using enum ReturnCode;

namespace {

void Register(std::string_view name, const std::string& root) { BTObjectManager::ParseFromString(Play::Xml(root), name, Play::Library()); }

TEST(BTObjectManager, FindsATreeByAnyFormOfItsName) {
  Register("Orc_Warrior.xml", "a:S");
  // Case, folders with either slash and the ending don't matter, but the name must be whole: "orc"
  // finds nothing.
  for (const char* name : {"orc_warrior.xml", "ORC_WARRIOR.XML", "some/dir\\ORC_WARRIOR.XML", "Orc_Warrior", "orc_warrior.txt"}) {
    EXPECT_TRUE(BTObjectManager::Instantiate(name)) << name;
  }
  EXPECT_FALSE(BTObjectManager::Instantiate("orc"));
  EXPECT_THROW(BTObjectManager::Instantiate(nullptr), ArgumentNullError);
  EXPECT_TRUE(BTObjectManager::HasPrototype("Orc_Warrior.XML"));
  // Unlike Instantiate, this asks for the ending too.
  EXPECT_FALSE(BTObjectManager::HasPrototype("Orc_Warrior"));
  EXPECT_TRUE(BTObjectManager::DeregisterPrototype("orc_warrior.xml"));
  EXPECT_FALSE(BTObjectManager::DeregisterPrototype("orc_warrior.xml"));
  EXPECT_FALSE(BTObjectManager::Instantiate("orc_warrior"));
}

TEST(BTObjectManager, ServesThreadsWhileTreesAreReplaced) {
  Register("busy.xml", "<Selector desc='busy'> a:F b:F </Selector>");
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t) {
    threads.emplace_back([t] {
      for (int i = 0; i < 300; ++i) {
        // One thread replaces the tree by an equal one while the others copy it. Whichever they
        // get, it must be complete.
        if (t == 0) Register("busy.xml", "<Selector desc='busy'> a:F b:F </Selector>");
        const auto tree = BTObjectManager::Instantiate("busy");
        ASSERT_EQ(tree->Root->ChildrenCount(), 2u);
        ASSERT_EQ(tree->Root->Label.Text(), "busy");
      }
    });
  }
  for (auto& thread : threads) thread.join();
}

TEST(Link, BecomesTheTreeItNames) {
  Register("linked.xml", "<Sequence> b:S c:R </Sequence>");
  Play play("<Selector> a:F <Link BTObject='Linked'/> d:S </Selector>");
  std::vector<Ptr<BTNode>> expanded;
  const Subscription token = play.Tree->LinkExpanded.Subscribe([&](Ptr<BTNode> node) { expanded.push_back(node); });
  EXPECT_EQ(play.Passes(2), "a b c R|c+ R");
  // The event names the node that now stands in the link's place, and comes once, though two
  // passes were made.
  EXPECT_EQ(expanded, (std::vector{play.Tree->Root->GetChild(1)}));

  // A link at the root has no parent to replace it in, so the Root of the tree itself must change.
  Play root("<Link BTObject='Linked'/>");
  EXPECT_EQ(root.Passes(2), "b c R|c+ R");
  EXPECT_EQ(root.Tree->Root->Kind, NodeKind::Sequence);

  // A link whose tree is unknown fails but stays a link, so it finds the tree once that is
  // registered.
  Play unknown("<Link BTObject='appears_later'/>");
  EXPECT_EQ(unknown.Pass(), "F");
  Register("appears_later.xml", "a:S");
  EXPECT_EQ(unknown.Pass(), "a S");
}

TEST(Link, EndsARingOfTrees) {
  LogLines log;
  Register("ring_a.xml", "<Selector> a:F <Link BTObject='ring_b'/> </Selector>");
  Register("ring_b.xml", "<Link BTObject='ring_a'/>");
  Play play("<Link BTObject='ring_a'/>");
  EXPECT_TRUE(play.Pass().ends_with("a F"));
  const std::string lines = log.Take();
  // One warning for the whole ring, however many links were followed.
  EXPECT_EQ(std::count(lines.begin(), lines.end(), '\n'), 1) << lines;
  const std::string second = play.Pass();
  EXPECT_EQ(play.Pass(), second);  // the tree grows no more
  EXPECT_EQ(log.Take(), "");

  // A loop that takes its time grows the tree step by step.
  Register("loop.xml", "<Sequence> a:RS <Link BTObject='loop'/> </Sequence>");
  Play loop("<Link BTObject='loop'/>");
  // The task is running in one pass and succeeds in the next, so the link behind it is reached
  // again and again, a level deeper, until the growth is stopped with a warning.
  for (int i = 0; i < 3000; ++i) loop.Pass();
  EXPECT_NE(log.Take(), "");
}

struct DynamicLinkTest : testing::Test {
  // BTObject is here the key in the table under which the tree's name stands. The fifth run of x
  // fails and so ends the whole sequence.
  Play play{"<PSequence> <DynamicLink BTObject='Tree'/> x:SSSSF </PSequence>"};
  IES::IESObject table;
  LogLines log;

  DynamicLinkTest() {
    Register("one.xml", "<Sequence> a:S b:R </Sequence>");
    Register("two.xml", "c:R");
    play.Tree->DataTable(&table);
  }
};

TEST_F(DynamicLinkTest, SwitchesBetweenTreesAndKeepsTheirState) {
  EXPECT_EQ(play.Pass(), "F");  // no name yet
  table.Set("Tree", "nothing");
  EXPECT_EQ(play.Pass(), "F");
  table.Set("Tree", "one");
  EXPECT_EQ(play.Pass(), "a b x R");
  table.Set("Tree", "two");
  EXPECT_EQ(play.Pass(), "c x R");
  EXPECT_EQ(log.Take(), "W BehaviorTree: Dynamic Link is changed from one to two when LastResult is Running\n");
  table.Set("Tree", "one");
  // The first tree goes on at b, where it was left, and a doesn't run again.
  EXPECT_EQ(play.Pass(), "b+ x R");
  EXPECT_EQ(play.Pass(), "b+ x R");
  // Takes away the warning about switching back, so that the last check sees only what comes
  // later.
  log.Take();
  // The tree "two" was left while running, so its c is ended here as well.
  EXPECT_EQ(play.Pass(), "b+ x b+! c+! F");  // all that still run are ended
  EXPECT_EQ(play.Pass(), "a b x R");
  EXPECT_EQ(log.Take(), "");
}

TEST_F(DynamicLinkTest, ACopyKeepsTheTreesItHasMet) {
  table.Set("Tree", "two");
  play.Pass();
  play.Tree = play.Tree->DeepClone();
  play.Tree->DataTable(&table);
  table.Set("Tree", "one");
  EXPECT_EQ(play.Pass(), "a b x R");
  // One child came with the copy, the other was added by the pass after it.
  EXPECT_EQ(play.Tree->Root->FirstChild()->ChildrenCount(), 2u);
}

TEST_F(DynamicLinkTest, EndsARing) {
  // The tree reads the same key as the link that brought it in, and so names itself.
  Register("self.xml", "<DynamicLink BTObject='Tree'/>");
  table.Set("Tree", "self");
  EXPECT_EQ(play.Pass(), "F");
  EXPECT_NE(log.Take(), "");
  EXPECT_EQ(play.Pass(), "F");
  EXPECT_EQ(log.Take(), "");
}

TEST(BTObjectManager, RunsTreesSideBySide) {
  Register("left.xml", "a:RS");
  Register("right.xml", "b:S");
  Play play("");
  play.Tree = BTObjectManager::MergeAsPSequence("both", {"left", "right"});
  EXPECT_EQ(play.Tree->Name, "both");
  // While a still runs, b is run afresh in each pass, and both must succeed in the same one.
  EXPECT_EQ(play.Passes(2), "a b R|a+ b S");
}

}  // namespace
