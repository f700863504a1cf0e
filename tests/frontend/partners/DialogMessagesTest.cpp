// Partners comment on what happens to the player.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "frontend/hud/AgentFollowHud.h"
#include "frontend/hud/HudState.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct DialogMessagesTest : Tests::Game {};

TEST_F(DialogMessagesTest, TheFellowGreetsThePlace) {
  UIGlobal::ZoneUIInit();
  play->Run(5);
  EXPECT_TRUE(hudState().chatBalloonList.empty());  // nobody is there yet
  ASSERT_FALSE(client.FamilyData->Fellows->All().empty());
  ReqFellowSummon(client, client.FamilyData->Fellows->All().begin()->first);
  const auto speaker = [] {
    for (const auto* balloon : engine::Scene::FindAll<UIElement_SpeechBalloon>())
      if (balloon->IsActive()) return balloon->Object().GetComponentAbove<UIElement_AgentFollowHud>()->Who()->Handle();
    return 0;
  };
  play->WaitUntil("words", [&] { return speaker() != 0; });
  EXPECT_EQ(speaker(), client.FamilyData->Fellows->EquipFellowHandle());
}

}  // namespace
