#include <gtest/gtest.h>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "base/Text.h"
#include "data/IES/Columns.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/ReportLog.h"
#include "frontend/tools/Unmet.h"
#include "tests/support/Tables.h"

namespace {

// Here all is linked that knows names: scripts, signs, stats.
TEST(Content, HasNoFaultInItsTables) {
  const Tests::Tables tables;
  const IES::ReportLog reports;
  IES::ParseTablesBelow(Format("{0}/content/resources/ies", ProjectDir).c_str());  // of the first screens
  IES::ParseDataFolder(Format("{0}/content", ProjectDir));
  EXPECT_GT(IES::IESTableManager::Tables().size(), 100u);
  EXPECT_EQ(Join("\n", reports.Faults()), "");
}

TEST(Content, LeavesUnmetWhatNothingNames) {
  const Tests::Tables tables{
      R"(<idspace id="Buff"><schema><Property Name="{LifeTime,Script,Tag}" Type="Type" ValueType="string"/>
                         <Property Name="Script" Type="Reference" ForeignProperty="code.script.buff"/></schema>
           <class ClassName="Cut" Script="Bleeding"/><class ClassName="Deep" Extend="Cut" LifeTime="3"/></idspace>)",
      R"(<idspace id="Quest"><class ClassName="Hunt" QuestType="Kill"/></idspace>)"};
  EXPECT_EQ(Unmet::Columns(), (Unmet::Lists{{"Buff", {"Tag"}}}));
  const auto scripts = Unmet::Scripts();
  EXPECT_FALSE(scripts.Find("buff")->Contains("Bleeding"));
  EXPECT_TRUE(scripts.Find("buff")->Contains("Burning"));
  EXPECT_FALSE(Unmet::KindsOfQuests().Contains("Kill"));
  EXPECT_TRUE(Unmet::KindsOfQuests().Contains("KillGroup"));
}

}  // namespace
