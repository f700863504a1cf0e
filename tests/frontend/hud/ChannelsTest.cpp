// The channels of the player's zone, and the way to another one.
#include "base/Text.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/shell/ChannelList.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct ChannelsTest : Tests::Game {
  ChannelsTest() : Game(false, true) { UIGlobal::ZoneUIInit(); }
};

TEST_F(ChannelsTest, TheListNamesTheOwnOneAndLeadsToOthers) {
  const auto channels = Ref<ChannelList>::New(client);
  const auto told = channels->OnChannelList.Subscribe([](const auto& list) { Broadcast(UIEvent_ChannelEvent{list}); });
  const auto list = Show("ChannelList");
  channels->UpdateChannelList();
  play->AwaitServices();
  const std::string look = list.Look();
  EXPECT_NE(look.find("[f2eae5]On my own (you are here)[-]"), std::string::npos) << look;
  EXPECT_NE(look.find("[c4bdb9]3 Channel (Closed)[-]"), std::string::npos) << look;
  popups.Take();
  list.Row("[f2eae5]On my own (you are here)[-]").Click("Select");
  EXPECT_EQ(popups.Take(), "");

  const size_t quests = questState().PlayerQuestList.size();
  list.Row("[c4bdb9]2 Channel (Full)[-]").Click("Select");
  EXPECT_EQ(popups.Take(), Format("{0} [{1}] [{2}]\n", kit::Text(1539), kit::Text(269), kit::Text(311)));
  popups.Press(kit::Text(311));
  play->Frame();
  EXPECT_FALSE(UIGlobal::IsOpen("UIWindow_Channel"));
  EXPECT_EQ(questState().PlayerQuestList.size(), quests) << "the player may still be refused";
}

TEST_F(ChannelsTest, TheWayToTheOwnChannelIsCountedDown) {
  ChangeLocalChannel(true);
  play->Run(0.1);
  const auto countdown = Find("ChangeLocalChannel");
  EXPECT_NE(countdown.Look().find(kit::Text(1835, 3)), std::string::npos) << countdown.Look();
  UIGlobal::CloseTopUI();  // can't stop it
  play->Run(2);
  EXPECT_NE(countdown.Look().find(kit::Text(1835, 1)), std::string::npos) << countdown.Look();
  play->Run(1.2);
  EXPECT_FALSE(UIGlobal::FindElement("ChangeLocalChannel") || engine::Scene::Find("ChangeLocalChannel"));
  EXPECT_FALSE(questState().PrivateChannelOnlyQuest.empty());
}

TEST_F(ChannelsTest, GainsAreListedUntilTheyAreCleared) {
  itemState().NewItemLog.Clear();
  itemState().NewItemLog.Add("GameMoney", 0, 1500);
  itemState().NewItemLog.Add("Item", 40, 2);
  const auto log = Show("ItemLog");
  EXPECT_NE(log.Look().find("1,500"), std::string::npos) << log.Look();
  EXPECT_NE(log.Look().find(kit::Text(418, 0)), std::string::npos) << log.Look();
  log.Click("Clear");
  EXPECT_EQ(log.Look().find("1,500"), std::string::npos) << log.Look();
  EXPECT_TRUE(itemState().NewItemLog.ItemList().empty());
}

}  // namespace
