// What tells of itself over the field: one after the other, banners above the hero and lines below him.
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Notice.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/Game.h"
#include "wire/Packet/Message/DataObject.h"

namespace {

using enum NoticeInfo::NoticeType;

struct NoticeTest : Tests::Game {
  NoticeTest() { UIGlobal::ZoneUIInit(); }
  static std::string Look() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_Notice")->Object()).Look(); }
  static bool Says(std::string_view text) { return Look().find(text) != std::string::npos; }
};

TEST_F(NoticeTest, ANewLevelMarksWhatItRaises) {
  client.Player->Set("Level", 2);
  hudState().NoticeList.push_back({.noticeType = Levelup, .textMsg = "2"});
  play->WaitUntil("level", [] { return IsLevelUpPopupOpened(); });
  std::string raised;
  for (const auto& row : engine::Scene::Find("grid_stat")->Children())
    if (row->Active() && row->Find("sprite_up")->Active()) raised += row->Find("label_key")->GetComponent<engine::Label>()->Text.view();
  EXPECT_NE(raised.find("Health"), std::string::npos) << raised;
  EXPECT_EQ(raised.find("Mana"), std::string::npos) << raised;
}

TEST_F(NoticeTest, TakeTheirTurns) {
  for (const char* level : {"5", "6"}) hudState().NoticeList.push_back({.noticeType = Levelup, .textMsg = level});
  hudState().NoticeList.push_back({.noticeType = JobLevelup, .textMsg = "12"});
  play->WaitUntil("level", [] { return IsLevelUpPopupOpened(); });
  EXPECT_TRUE(Says("New level 6 Recruit 12"));  // one deed, one banner
  EXPECT_TRUE(engine::Scene::Find("level_up")) << "nothing shines around the hero";
  hudState().NoticeList.push_back({.noticeType = JobLevelup, .textMsg = "13"});
  play->WaitUntil("job", [] { return IsJobLevelUpPopupOpened(); });
  EXPECT_FALSE(IsLevelUpPopupOpened());
  EXPECT_TRUE(Says("New job level 13"));

  // A level opens what belongs to the hero's own job; others know the same skills.
  client.Character->Job()->Set("JobLevel", 2);
  hudState().NoticeList.push_back({.noticeType = JobLevelup, .textMsg = "2"});
  play->WaitUntil("opened", [] { return Says("New job level 2"); });
  EXPECT_TRUE(Says("Drum") && !Says("Warning")) << Look();

  // What is done is told while it is new.
  const auto isQuestSeen = [] { return Says("To the mill!"); };
  play->WaitUntil("end of the level", [] { return !IsJobLevelUpPopupOpened(); });
  hudState().NoticeList.push_back({.noticeType = QuestStart, .textMsg = "To the mill!"});
  play->WaitUntil("quest", isQuestSeen);
  play->WaitUntil("end", [&] { return !isQuestSeen(); });
  for (const float read : {4.2f, 4.4f, 4.6f, 6.f}) {  // it may become old just when it would be shown
    Open("CharacterTitle");
    hudState().NoticeList.push_back({.noticeType = QuestStart, .textMsg = "Home again!"});
    play->Run(read);
    UIGlobal::CloseAllElementExceptMainUI();
    play->Run(2);
  }
  EXPECT_FALSE(Says("Home again!"));

  // So is what the hero's power was.
  const auto isPowerTold = [this](float talk) {
    Open("CharacterTitle");
    hudState().NoticeList.push_back({.noticeType = Status, .textMsg = "OverAllPoint_561_567"});
    play->Run(talk);
    UIGlobal::CloseAllElementExceptMainUI();
    play->Run(2);
    return Says("567");
  };
  EXPECT_TRUE(isPowerTold(1)) << Look();
  play->WaitUntil("end", [] { return !Says("567"); });
  EXPECT_FALSE(isPowerTold(25));
}

TEST_F(NoticeTest, WhatStandsBelowTheHeroIsReadInTurn) {
  const auto look = [this](const char* popup) { return engine::Scene::Find(popup) ? Find(popup).Look() : ""; };
  const auto gain = [&] { return look("NewItemPopup"); };
  const auto hint = [&] { return look("HintPopup"); };
  const auto row = IES::IESTableManager::GetTable("FamilyItem")->Rows()[0];
  itemState().NewItemList.push_back({"FamilyItem", row->ClassId(), row->ClassId(), 2});
  play->WaitUntil("gain", [&] { return gain() != ""; });
  kit::HintPopup("Mind the pond.", "Marta", "", false);
  play->Run(1);
  EXPECT_NE(gain(), "");
  EXPECT_EQ(hint(), "");

  // Neither is lost while the player reads something else, or lies over that.
  Open("CharacterTitle");
  play->Run(10);
  EXPECT_EQ(gain() + hint(), "");
  UIGlobal::CloseAllElementExceptMainUI();
  play->Run(0.5f);
  EXPECT_NE(gain(), "");
  play->WaitUntil("hint", [&] { return hint() != ""; });
  EXPECT_EQ(gain(), "");

  // Who was interrupted reads it from the beginning.
  play->Run(2);
  Open("CharacterTitle");
  play->Run(1);
  UIGlobal::CloseAllElementExceptMainUI();
  play->Run(2);
  EXPECT_NE(hint(), "");
  play->Run(2);
  EXPECT_EQ(hint(), "");
}

TEST_F(NoticeTest, WhatSomebodyGivesComesWithHisWords) {
  const auto gain = [this] { return engine::Scene::Find("NewItemPopup") ? Find("NewItemPopup").Look() : ""; };
  const auto isTalking = [] { return UIGlobal::IsOpen("UIWindow_Dialog"); };
  const auto row = IES::IESTableManager::GetTable("FamilyItem")->Rows()[0];
  itemState().NewItemList.push_back({"FamilyItem", row->ClassId(), row->ClassId(), 1});
  client.TaskManager->AddDialog(902, "Rope_Giant_End", "Rope_Giant", 0, {});
  play->WaitUntil("talk", [&] {
    EXPECT_EQ(gain(), "");
    return isTalking();
  });
  play->WaitUntil("silence", [&] {
    if (isTalking()) UIGlobal::CloseTopUI();
    return !isTalking();
  });
  play->WaitUntil(
      "gain", [&] { return gain() != ""; }, 1);
}

TEST_F(NoticeTest, AHintThatCouldBeReadComesAgainMuchLater) {
  bool isSeen = false;
  OnFrame = [&] { isSeen |= HasHintTurn("Look into the bag.", this); };
  const auto isToldWithin = [&](float seconds) {
    isSeen = false;
    play->Run(seconds);
    return isSeen;
  };
  const auto fight = [&] {
    client.IsBattle = true;
    EXPECT_FALSE(isToldWithin(3));
    client.IsBattle = false;
  };
  play->WaitUntil("its turn", [&] { return isSeen; });
  fight();
  EXPECT_TRUE(isToldWithin(10)) << "nobody has read it by then";
  fight();
  EXPECT_FALSE(isToldWithin(10));
  engine::Time::timeScale = 0;
  engine::Scene::RunFrame(15 * 60);
  engine::Time::timeScale = 1;
  EXPECT_TRUE(isToldWithin(5));
  OnFrame = {};
}

TEST_F(NoticeTest, NobodyIsToldAfterwardsOfWhatHeTookInAWindow) {
  const auto gain = [this] { return engine::Scene::Find("NewItemPopup") ? Find("NewItemPopup").Look() : ""; };
  const auto add = [this](int32_t classId) {
    Packet::Message::PKS_ZC_IESOBJECT_ADD packet;
    packet.ownerHandle = client.PlayerHandle;
    packet.obj = Ref<Packet::Message::PKS_ZC_IESOBJECT>::New();
    packet.obj->idspace = GameCommon::EIdspace::Item;
    packet.obj->handle = 90000 + classId, packet.obj->classid = classId;
    client.ReceiveVirtualPacket(packet);
    play->Frame();
  };
  Open("CharacterTitle");
  add(40);
  UIGlobal::CloseAllElementExceptMainUI();
  add(50);
  play->WaitUntil("gain", [&] { return gain() != ""; });
  EXPECT_NE(gain().find("Healing potion"), std::string::npos) << gain();
  play->WaitUntil("end", [&] { return gain() == "" && itemState().NewItemList.empty(); });
}

}  // namespace
