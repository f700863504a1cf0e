/*
 * Runs the tasks of TableTasks one at a time, each as the sole node of a tree loaded from XML,
 * against a fresh table with x = 5 and name = Orc. A row holds the task, its arguments, the result
 * due after one pass and the text of x afterwards, so failing tasks are also shown to leave x
 * alone.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "behavior/BehaviorTree/BTLoader.h"
#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/TableTasks.h"
#include "data/IES/IESObject.h"

using namespace BehaviorTree;
using enum ReturnCode;

TEST(TableTasks, CompareAndChange) {
  const struct {
    const char *task, *args;
    ReturnCode result;
    const char* x = "5";  // afterwards
  } cases[] = {{"IsLowerThan", "$x, 6", Success},
               {"IsLowerThan", "$x, 5", Failure},
               {"IsLowerThan", "$x", Failure},
               {"IsBiggerThan", "$x, 4.9", Success},
               {"IsSameNumber", "$x, 5", Success},
               {"IsSameNumber", "$x, 5.0000000001", Failure},
               {"IsSameString", "$name, Orc", Success},
               {"IsSameString", "$name, orc", Failure},
               {"IsStringEmptyOrNull", "$none", Success},
               {"IsStringEmptyOrNull", "$name", Failure},
               {"ContainsKey", "x", Success},
               {"ContainsKey", "none", Failure},
               {"SetNumber", "$x, 7", Success, "7"},
               {"SetNumber", "$x", Failure},
               {"SetString", "$x, $name", Success, "Orc"},
               {"IncrementNumber", "$x", Success, "6"},
               {"DecrementNumber", "$x", Success, "4"},
               {"AddAssign", "$x, $x", Success, "10"},
               {"SubtractAssign", "$x, 2", Success, "3"}};
  // This library has no tasks of its own, so a name is found only if the search goes on to
  // TableTasks behind it.
  TaskLibrary above{"Above", &TableTasks};
  for (const auto& [task, args, result, x] : cases) {
    IES::IESObject table;
    table.Set("x", 5);
    table.Set("name", "Orc");
    const auto tree = BTLoader{&above}.ParseBTObject(Format("<BTObject><Task func='{0}' arg='{1}'/></BTObject>", task, args));
    tree->DataTable(&table);
    tree->Behave({}, 0);
    EXPECT_EQ(tree->LastResult, result) << task << ' ' << args;
    // Read back as text: 5 + 5 from "$x, $x" must give "10", without decimals.
    EXPECT_EQ(table.GetString("x"), x) << task << ' ' << args;
  }
}
