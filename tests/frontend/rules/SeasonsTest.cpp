#include <gtest/gtest.h>

#include "base/Format.h"
#include "frontend/rules/Seasons.h"
#include "tests/support/Tables.h"

namespace {

TEST(SeasonsTest, OneIsOnAndOneIsOver) {
  const auto row = [](int32_t season, int32_t daysAgo) {
    return Format(R"(<class ClassId="{0}" ClassName="S{0}" SeasonIdx="{0}" StartDate="{1:yyyy-MM-dd}"/>)", season,
                  DateTime::Now().AddDays(-daysAgo));
  };
  Tests::Tables tables{R"(<idspace id="RankingCategory"><class ClassId="7" ClassName="Wolves" Days="7" EndTime="23:59:59"/>
                          <class ClassId="8" ClassName="Sheep" Days="7"/></idspace>)"};
  const std::string past = row(1, 20) + row(2, 10), now = row(3, 3), next = row(4, -4);
  tables.Add(Format(R"(<idspace id="Ranking"><category name="Wolves">{0}{1}{2}</category></idspace>)", past, now, next));

  const auto current = CalcLastStartedSeason(7), last = CalcLastEndedSeason(7);
  ASSERT_TRUE(current && last);
  EXPECT_TRUE(current->IsCurrentSeason);
  EXPECT_EQ(current->seasonIdx, 3);
  EXPECT_EQ(current->Day, 3);
  EXPECT_EQ((current->EndDateTime - current->StartDateTime).Days(), 6);
  EXPECT_EQ(last->seasonIdx, 2);
  EXPECT_EQ(last->Day, 6);
  EXPECT_FALSE(last->IsCurrentSeason);
  EXPECT_FALSE(CalcLastStartedSeason(8));  // without seasons
  EXPECT_FALSE(CalcLastStartedSeason(9));
}

}  // namespace
