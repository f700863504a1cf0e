// The search for others, as the matching service tells of it.
#include "client/Matching/MatchingOperations.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

using namespace ClientLib::Matching;

struct QueueStateTest : Tests::Game {
  QueueStateTest() { UIGlobal::ZoneUIInit(); }
  std::string Look() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_QueueState")->Object()).Look(); }
  template <class Message>
  void Tell(MatchingMessage type, Message message) {
    client.Matching->Service().OnMatchingMessage(type, &message);
    play->Frame();
  }
};

TEST_F(QueueStateTest, GoesOnUntilItIsFoundOrTooLate) {
  Tell(MatchingMessage::MATCH_START, MatchStartMessage{{}, true, 1, 7});
  EXPECT_TRUE(dungeonState().isQueueing);
  EXPECT_NE(Look().find("180 s"), std::string::npos) << Look();
  Tell(MatchingMessage::MATCH_UPDATE, MatchUpdateMessage{{}, {{true, "Rovers", "Ann", 12, 1, 340}}});
  EXPECT_NE(Look().find("Rovers(Ann)"), std::string::npos) << Look();
  play->Run(181);
  EXPECT_FALSE(dungeonState().isQueueing);
  EXPECT_EQ(Look(), "");
}

}  // namespace
