// The whole world, played by itself.
#include <gtest/gtest.h>

#include "base/Text.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Journey.h"
#include "tests/support/Play.h"

namespace {

TEST(WorldTest, ItsStoryLeadsThroughAllLandsToTheEnd) {
  Tests::Play play;
  play->EnterField(play->Login(play.Service->Url(), "operator", "Rovers", "Hero"));
  const Terminal::Journey journey = Terminal::PlayJourney(*play);
  EXPECT_TRUE(play->Client.Quests->IsCompleted("Rope_Evening") || play.Story.find("Rope_Evening") != std::string::npos)
      << Join("\n", journey.Stuck).c_str();
  for (const Str& row : journey.Unmet) EXPECT_FALSE(row.view().starts_with("Zone")) << row.c_str();
}

}  // namespace
