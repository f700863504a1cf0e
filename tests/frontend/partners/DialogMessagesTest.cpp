// Partners comment on what happens to the player.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "frontend/session/SessionState.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct DialogMessagesTest : Tests::Game {};

TEST_F(DialogMessagesTest, TheFellowGreetsThePlace) {
  UIGlobal::ZoneUIInit();
  play->Run(5);
  EXPECT_TRUE(session().chatBalloonList.empty());  // nobody is there yet
  ASSERT_FALSE(client.FamilyData->Fellows->All().empty());
  ReqFellowSummon(client, client.FamilyData->Fellows->All().begin()->first);
  play->WaitUntil("words", [] { return !session().chatBalloonList.empty(); });
  EXPECT_EQ(session().chatBalloonList[0].sender_handle, client.FamilyData->Fellows->EquipFellowHandle());
}

}  // namespace
