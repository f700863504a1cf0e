// The question before a partner rises by a rank.
#include "frontend/items/LevelUpResult.h"
#include "frontend/kit/Tables.h"
#include "frontend/partners/PartnerSlot.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"

namespace {

struct LevelUpResultTest : Tests::Screens {
  ~LevelUpResultTest() override { UIGlobal::CloseAllUI(); }
};

TEST_F(LevelUpResultTest, YesIsMeantForTheLastQuestion) {
  for (const char* table : {R"(<idspace id="Fellow"><class ClassId="1" ClassName="Ann" Name="Ann"/></idspace>)",
                            R"(<idspace id="Vidaru"><class ClassId="1" ClassName="Fay" Name="Fay"/></idspace>)",
                            R"(<idspace id="FamilyItem"><class ClassId="1" ClassName="Star" Icon="star" TexturePath="ui/"/></idspace>)",
                            R"(<idspace id="MaxLevelLimit"><class ClassId="1" ClassName="Vidaru" MaxLimitValue="20"/></idspace>)"})
    tables.Add(table);
  std::string risen;
  const auto ask = [&](const char* table, const char* name, int32_t level) {
    AskToRankUp(
        {.Title = "Up", .Now = {"Rank 2", "Weak"}, .Next = {"Rank 3", "Strong"}}, {FindRow(table, name), 1, level, 2}, Format("{0}?", name),
        [&risen, name] { risen += name; }, FindRow("FamilyItem", "Star"), "5 / 3");
  };
  const auto popup = [] { return Find("LevelUpResultPopup"); };
  ask("Vidaru", "Fay", 20);
  EXPECT_TRUE(SystemPopup::CloseTop());
  EXPECT_EQ(popup().Look(), "");
  ask("Fellow", "Ann", 20);
  EXPECT_EQ(popup().Look(), "Rank 2 Weak Rank 3 Strong Up Rank 3 Ann? 5 / 3 20 Ann [Item]\n20 Ann [Item]\n[Yes] [Close]");
  popup().Click("Yes");
  EXPECT_EQ(risen, "Ann");
  EXPECT_EQ(popup().Look(), "");
}

}  // namespace
