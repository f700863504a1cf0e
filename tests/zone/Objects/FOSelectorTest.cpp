/*
 * Applies selectors to one boar and compares the answer, and the number of nested conditions
 * called on the way, with a table of cases.
 */
#include <gtest/gtest.h>

#include "foundation/Util/AreaDefiner.h"
#include "tests/support/Stage.h"
#include "zone/Objects/FOSelector.h"

using namespace ZoneServerLib;

TEST(FOSelector, ConditionsCombine) {
  Tests::Stage stage;
  FieldObject& boar = stage.Add("Npc", "test_boar", {5, 0});
  for (const char* tag : {"fierce", "hungry"}) boar.AddTag(tag);
  int32_t asked = 0;
  // Builds a condition with a fixed answer that counts its calls, which reveals whether a
  // combination stops early.
  const auto says = [&asked](bool answer) {
    return FOSelector::Func([&asked, answer](FieldObject&) {
      ++asked;
      return answer;
    });
  };
  // The boar stands at the centre. The case with another point looks at (7,0), 2 away and so
  // outside the radius of 1.
  const auto area = Util::AreaDefiner::CreateRadial(5, 0, 1);
  const struct {
    const char* name;
    IFOSelector selector;
    bool isSelected;
    int32_t asks = 0;
  } cases[] = {
      {"and asks all", FOSelector::And({says(false), says(true)}), false, 2},
      {"or asks until one agrees", FOSelector::Or({says(true), says(true)}), true, 1},
      {"or of none", FOSelector::Or({}), false},
      {"all tags", FOSelector::Tag({"hungry", "fierce"}), true},
      {"one tag is missing", FOSelector::Tag({"fierce", "tame"}), false},
      {"no tags", FOSelector::Tag({}), true},
      {"its place", FOSelector::Areal(area), true},
      {"another point", FOSelector::Areal(area, [](FieldObject& fo) { return fo.Position() + Vec2(2, 0); }), false},
      {"an unknown skill", FOSelector::Skill({}, {1, 0}, 1, -1), false},
  };
  for (const auto& each : cases) {
    // The cases share one counter.
    asked = 0;
    EXPECT_EQ(each.selector(boar), each.isSelected) << each.name;
    EXPECT_EQ(asked, each.asks) << each.name;
  }
  // With nothing to combine, And throws, whereas Or answers false and Tag answers true.
  EXPECT_THROW(FOSelector::And({})(boar), InvalidOperationError);
}
