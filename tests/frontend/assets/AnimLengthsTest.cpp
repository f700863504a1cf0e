#include <gtest/gtest.h>

#include "engine/Figures/Controllers.h"
#include "tests/support/Tables.h"

TEST(AnimLengths, ComeFromTheControllersRow) {
  const Tests::Tables tables{R"(<idspace id='AnimList'><class ClassId='1' ClassName='Wolf' length_dead='2.5'/>
    <class ClassId='2' ClassName='Hero' length_std='4' length_sit='2'/></idspace>)"};
  const auto length = [](const char* controller, const char* state) {
    return engine::MakeController(controller)->Find(Sym(state))->Length;
  };
  EXPECT_FLOAT_EQ(length("Wolf", "dead"), 2.5f);
  EXPECT_FLOAT_EQ(length("Wolf", "unheard"), 1);
  EXPECT_FLOAT_EQ(length("Unheard", "dead"), 1);
  EXPECT_FLOAT_EQ(length("Hero", "sit"), 2);
  EXPECT_GT(length("Hero", "stand"), 2) << "nobody at home breathes that quickly";
  EXPECT_GT(length("Hero", "yawn_loop"), 2);
}
