// Whatever a player can reach from the field by buttons: each is pressed once, on the shortest way there, and the back key leads home.
#include <set>

#include "tests/support/Ways.h"

namespace {

// A part of them each, by what begins in the field.
struct EveryButtonTest : Tests::Ways, testing::WithParamInterface<size_t> {
  static constexpr size_t kParts = 3;
};

TEST_P(EveryButtonTest, LeadsBackToTheField) {
  constexpr size_t kFarthest = 3;
  std::set<std::string> known;
  std::vector<Way> ways{{}};
  for (size_t i = 0; i < ways.size(); ++i) {
    const Way way = ways[i];
    bool isThere = true;
    for (const std::string& button : way) isThere = isThere && Press(button);
    if (isThere && way.size() < kFarthest)
      for (size_t number = 0; const auto& [button, object] : Buttons()) {
        if (!known.insert(button).second || (way.empty() && number++ % kParts != GetParam())) continue;
        ways.push_back(way);
        ways.back().push_back(button);
      }
    const std::string open = Left();
    const bool isBack = Return();
    EXPECT_TRUE(isBack) << testing::PrintToString(way) << " " << open;
    EXPECT_EQ(Errors(), "") << testing::PrintToString(way);
    errors.clear();
    if (!isBack) break;
  }
  EXPECT_GT(ways.size(), 50u);
}
INSTANTIATE_TEST_SUITE_P(Each, EveryButtonTest, testing::Range<size_t>(0, EveryButtonTest::kParts));

}  // namespace
