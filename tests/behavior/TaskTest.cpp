/*
 * Checks how tasks are registered and found, how a tree times, resumes and aborts them, and how
 * their argument text is split, read, written and validated. The small tasks below write to one
 * shared trace, which Tree clears before it loads a tree; a test then drives passes with Behave
 * and compares the trace or the last result. Most argument tests need no tree and bind arguments
 * straight to a table.
 */
#include <gtest/gtest.h>

#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/Task.h"
#include "behavior/BehaviorTree/TaskLibrary.h"
#include "data/IES/IESObject.h"
#include "foundation/Util/Vec3.h"
#include "tests/behavior/Play.h"
#include "tests/support/LogLines.h"

using namespace BehaviorTree;
using enum ReturnCode;

namespace {

TaskLibrary library{"TaskTest"}, fallback{"TaskTestFallback"};
std::string trace;

TASK(library, Time) {
  trace += Format("{0}{1} ", ctx.Caller->RunningTime(), ctx.Abort ? "!" : "");
  return Running;
}
TASK(library, Copy, .Arguments = {{ArgumentType::Double, "From"}, {ArgumentType::Double, "To"}}) {
  args[1].Set(args[0].Get());
  return Success;
}
// Clears the Ref that the owner points to, so Behave must be given the address of a Ref<BTObject>
// as owner.
TASK(library, DropTree) {
  *ctx.Owner.As<Ref<BTObject>>() = nullptr;
  return Success;
}
TASK(library, Alike) { return Success; }

// An update answers with the number in its first argument, so a test can steer it from the XML or,
// through a key, by changing the table between passes.
struct Stages : TaskClass {
  void OnStart(const BehaviorContext&, TaskArguments) override { trace += "start "; }
  ReturnCode OnUpdate(const BehaviorContext&, TaskArguments args) override {
    trace += "update ";
    return static_cast<ReturnCode>(args[0].GetInt());
  }
  void OnEnd(const BehaviorContext&, TaskArguments) override { trace += "end "; }
  void OnAbort(const BehaviorContext&, TaskArguments) override { trace += "abort "; }
};
TASK_CLASS(library, Stages, .Obsolete = "Stages is old");

// Cannot be constructed, which must leave its name unknown to the library instead of throwing out
// of a lookup.
struct Broken : Stages {
  Broken() { throw InvalidOperationError(); }
};
TASK_CLASS(library, Broken);

namespace other {
// The function above has already taken this name in the same library, and the lookup test expects
// that first one to stay.
struct Alike : Stages {};
TASK_CLASS(library, Alike);
TASK(fallback, Copy) { return Failure; }
TASK(fallback, Spare) { return Failure; }
}  // namespace other

Ref<BTObject> Tree(std::string_view root) {
  trace.clear();
  return BTLoader{&library}.ParseBTObject(Format("<BTObject>{0}</BTObject>", root));
}

TEST(Task, MeasuresARunAndEndsItAtItsTimeLimit) {
  // Steps of 0.5 against a limit of 2: the fourth pass stands at exactly 2 and still runs, the
  // fifth reaches 2.5, is called with the abort flag and ends as Failure. The sixth counts from
  // 0.5 again.
  const auto tree = Tree("<Task func='Time' TimeLimit='2'/>");
  for (int i = 0; i < 6; ++i) {
    tree->Behave({}, 0.5);
    EXPECT_EQ(tree->LastResult, i == 4 ? Failure : Running) << i;
  }
  EXPECT_EQ(trace, "0.5 1 1.5 2 2.5! 0.5 ");
}

TEST(Task, RunsAClassThroughItsStages) {
  const auto tree = Tree("<Task func='Stages' arg='$result' TimeLimit='1.5'/>");
  IES::IESObject table;
  tree->DataTable(&table);
  // The first two passes make one finished run. The next run reaches 0.6, 1.2 and 1.8; past 1.5 it
  // gets an abort in place of a third update, and no end.
  for (const ReturnCode result : {Running, Success, Running, Running, Running}) {
    table.Set("result", static_cast<int32_t>(result));
    tree->Behave({}, 0.6);
  }
  EXPECT_EQ(trace, "start update update end start update update abort ");
  EXPECT_EQ(tree->LastResult, Failure);
}

TEST(Task, TellsWhichTaskThrewAndWhy) {
  const auto tree = Tree("<Selector><Task func='Copy' arg='1,2'/></Selector>");
  // Gives the node named by the outer exception and the kind of its nested cause, or an empty
  // string if nothing was thrown.
  const auto fail = [&] {
    try {
      tree->Behave({}, 0.1);
    } catch (const TaskOperationFailureException& error) {
      try {
        std::rethrow_if_nested(error);
      } catch (const TaskArgumentInvalidOperationException&) {
        return Format("{0}: argument", error.NodeName);
      } catch (const IndexError&) {
        return Format("{0}: index", error.NodeName);
      }
    }
    return std::string();
  };
  // Copy writes to its second argument, and the literal 2 cannot be written to. Once the arguments
  // are cut down to "1" there is no second one, so the index fails instead.
  EXPECT_EQ(fail(), "Copy: argument");
  static_cast<Task&>(*tree->Root->FirstChild()).StrArgs("1");
  EXPECT_EQ(fail(), "Copy: index");
  EXPECT_EQ(tree->Root->FirstChild()->LastResult, Invalid);
}

TEST(Task, MayDropTheTreeThatRunsIt) {
  // The first task drops the test's reference in the middle of the pass, so Behave has to keep the
  // tree alive until the second task has ended.
  Ref<BTObject> tree = Tree("<Sequence><Task func='DropTree'/><Task func='Stages' arg='2'/></Sequence>");
  tree->Behave(&tree, 0.1);
  EXPECT_FALSE(tree);
  EXPECT_EQ(trace, "start update end ");
}

TEST(Task, RunsAnAction) {
  int runs = 0;
  // The clone outlives the temporary original, so it must carry the action itself. A normal return
  // counts as Success; the exception of the second run becomes Failure and does not leave Behave.
  const auto task = Ref<BTNode>(Task::FromAction([&] {
                      if (++runs == 2) throw InvalidOperationError();
                    }))->DeepClone();
  BTObject tree;
  tree.Root = task;
  tree.Behave({}, 0.1);
  EXPECT_EQ(tree.LastResult, Success);
  tree.Behave({}, 0.1);
  EXPECT_EQ(tree.LastResult, Failure);
}

TEST(Task, TellsWhenOtherLeavesRun) {
  Play play("<Selector> a:RRF b:RFR </Selector>");
  int changes = 0;
  const Subscription token = play.Tree->OnTransitionOccur.Subscribe([&] { ++changes; });
  // In the fourth pass b is resumed and fails without a being asked again, whose next letter would
  // be R. Having no running leaf counts as a change too, hence 3.
  const int expected[] = {1, 1, 2, 3, 4, 4};  // a, a, b, none, a, a
  for (const int count : expected) {
    play.Pass();
    EXPECT_EQ(changes, count);
  }
}

TEST(TaskLibrary, FindsTasksByTheirExactName) {
  LogLines log;
  EXPECT_EQ(library.Get(Sym("Time"))->Call, Time);
  EXPECT_FALSE(library.Get(Sym("time")));
  EXPECT_FALSE(library.Get(Sym()));
  EXPECT_FALSE(library.Get(Sym("Broken")));
  EXPECT_EQ(library.Get(Sym("Alike"))->Call, Alike);

  // Both libraries have a Copy, and the one passed first wins; Spare is found in the second.
  const auto tree = BTLoader{&library, &fallback}.ParseBTObject("<T><Selector><Task func='Copy'/><Task func='Spare'/></Selector></T>");
  EXPECT_EQ(static_cast<Task&>(*tree->Root->GetChild(0)).TaskFunc->Call, Copy);
  EXPECT_EQ(static_cast<Task&>(*tree->Root->GetChild(1)).TaskFunc->Call, other::Spare);

  log.Take();
  library.Get(Sym("Stages"));
  library.Get(Sym("Stages"));
  // An earlier test in the same process may have used up the warning, so the two lookups may log
  // it once or not at all, but not twice.
  EXPECT_LE(log.Take().size(), std::string("W : Stages is old\n").size());
}

struct Arguments : testing::Test {
  IES::IESObject table;

  Arguments() {
    table.Set("hp", 12.7);
    table.Set("name", "Orc");
    table.Set("pos", "(1, 2.5)");
    table.Set("x", 3);
  }
  // The argument points to the fixture's table, so it must not outlive the test.
  TaskArgument Make(std::string_view text) {
    TaskArgument arg(text);
    arg.Table = &table;
    return arg;
  }
};

TEST_F(Arguments, ReadLiteralsAndTheBlackboard) {
  struct Case {
    const char* text;
    char kind;  // key, value or mixed
    const char* string;
    double number;
    int32_t integer;
    bool isTrue;
  };
  // Blanks around the text are trimmed, 12.7 is cut to 12, and 1e12 is held at INT32_MAX. A
  // missing key reads as empty, 0 and false, and a lone $ is neither key nor value.
  const Case cases[] = {
      {" 12.7 ", 'v', "12.7", 12.7, 12, false},
      {"+5", 'v', "+5", 5, 5, false},
      {"-1e3", 'v', "-1e3", -1000, -1000, false},
      {"1e12", 'v', "1e12", 1e12, INT32_MAX, false},
      {"abc", 'v', "abc", 0, 0, false},
      {"True", 'v', "True", 0, 0, true},
      {"", 'v', "", 0, 0, false},
      {" $hp ", 'k', "12.7", 12.7, 12, false},
      {"$name", 'k', "Orc", 0, 0, false},
      {"$missing", 'k', "", 0, 0, false},
      {"$", 'm', "", 0, 0, false},
      {"($x, 5)", 'm', "", 0, 0, false},
  };
  for (const Case& c : cases) {
    const TaskArgument arg = Make(c.text);
    EXPECT_EQ(arg.IsKey() ? 'k' : arg.IsValue() ? 'v' : arg.IsMixed() ? 'm' : '?', c.kind) << c.text;
    EXPECT_EQ(arg.GetString(), c.string) << c.text;
    EXPECT_EQ(arg.Get(), c.number) << c.text;
    EXPECT_EQ(arg.GetInt(), c.integer) << c.text;
    EXPECT_EQ(arg.GetBool(), c.isTrue) << c.text;
  }
  EXPECT_EQ(TaskArgument("$hp").GetInt(), 0);  // without a blackboard
}

TEST_F(Arguments, ReadVectors) {
  EXPECT_EQ(Make("(1, 2)").GetVec2(), Util::Vec2(1, 2));
  EXPECT_EQ(Make("$pos").GetVec2(), Util::Vec2(1, 2.5));
  // The literal beside the key is not read: x is 3, the 5 counts as 0.
  EXPECT_EQ(Make("($x, 5)").GetVec2(), Util::Vec2(3, 0));
  EXPECT_EQ(Make("(0, $x, $hp)").GetVec3(), Util::Vec3(0, 3, 12.7));
  EXPECT_ANY_THROW(Make("$missing").GetVec2());
  EXPECT_ANY_THROW(Make("($missing, 1)").GetVec2());
  EXPECT_ANY_THROW(Make("(1, 2, $x)").GetVec2());
  EXPECT_ANY_THROW(Make("12").GetVec2());
  EXPECT_EQ(Make("($x, $hp)").Keys(), (std::vector{Sym("x"), Sym("hp")}));
}

// Keys that the table lacks are created. A literal has nowhere to store a value, and a group with
// a key inside is no key itself, so both throw.
TEST_F(Arguments, WriteThroughKeysOnly) {
  Make("$a").Set(7);
  Make("$b").Set("text");
  Make("$c").Set(Util::Vec3(1, 2, 3.5));
  Make("$d").Set(Str());
  EXPECT_EQ(table.Get("a"), 7);
  EXPECT_EQ(table.GetString("b"), "text");
  EXPECT_EQ(Make("$c").GetVec3(), Util::Vec3(1, 2, 3.5));
  EXPECT_EQ(table.GetString("d"), "");
  EXPECT_THROW(Make("5").Set(1), TaskArgumentInvalidOperationException);
  EXPECT_THROW(Make("($a, 1)").Set(1), TaskArgumentInvalidOperationException);
}

TEST_F(Arguments, SplitOutsideOfGroups) {
  // Commas part arguments only outside of () and {}. One comma at the end adds nothing, two add
  // one empty argument, and an unclosed group takes the rest of the text.
  const std::pair<const char*, const char*> cases[] = {
      {" 3, $speed, (1.5, $y), {a,b} ", "3/$speed/(1.5, $y)/{a,b}/"},
      {"a,,b", "a//b/"},
      {"a,", "a/"},
      {"a,,", "a//"},
      {"(1,2),3", "(1,2)/3/"},
      {"(1,2", "(1,2/"},
      {"a,(1,2", "a/(1,2/"},
      {"  ", ""},
  };
  for (const auto& [text, parts] : cases) {
    std::string joined;
    for (const TaskArgument& arg : TaskArgument::SplitArgumentList(text)) joined += std::string(arg.Content()) + "/";
    EXPECT_EQ(joined, parts) << text;
    // Written and read again they are the same.
    const Task task(nullptr, text), again(nullptr, task.StrArgs());
    // The empty last argument of "a,," is the hard case: written as "a," it would come back as one
    // argument instead of two.
    EXPECT_EQ(again.Args().size(), task.Args().size()) << text;
  }
}

TEST_F(Arguments, AreValidatedForTheirType) {
  using enum ArgumentType;
  // A key passes without being looked up. A vector may have more components than its type needs
  // but not fewer, and empty text is valid for Bool but not for Int.
  const std::tuple<const char*, ArgumentType, bool> cases[] = {
      {" $x", Int, true},      {"5", Int, true},       {"5.5", Int, false},      {"", Int, false},      {"5.5", Double, true},
      {"(1, $y)", Vec2, true}, {"(1)", Vec2, false},   {"1, 2", Vec2, false},    {"(1,)", Vec2, false}, {"(1,a)", Vec2, false},
      {"(1,2,3)", Vec2, true}, {"(1,2)", Vec3, false}, {"(1,2,$z)", Vec3, true}, {"any", String, true}, {"", Bool, true},
  };
  for (const auto& [text, type, isValid] : cases) EXPECT_EQ(TaskArgument::ValidateArgument(text, type), isValid) << text;
}

}  // namespace
