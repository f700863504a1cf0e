// The big banners over the field.
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Notice.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

using enum NoticeInfo::NoticeType;

struct NoticeTest : Tests::Game {
  NoticeTest() { UIGlobal::ZoneUIInit(); }
  static std::string Look() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_Notice")->Object()).Look(); }
  static bool Says(std::string_view text) { return Look().find(text) != std::string::npos; }
};

TEST_F(NoticeTest, ANewLevelMarksWhatItRaises) {
  client.Player->Set("Level", 3);
  hudState().NoticeList.push_back({.noticeType = Levelup, .textMsg = "3"});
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
  EXPECT_TRUE(Says("New level 6"));
  EXPECT_TRUE(engine::Scene::Find("level_up")) << "nothing shines around the hero";
  EXPECT_FALSE(IsJobLevelUpPopupOpened());
  play->WaitUntil("job", [] { return IsJobLevelUpPopupOpened(); });
  EXPECT_FALSE(IsLevelUpPopupOpened());
  EXPECT_TRUE(Says("New job level 12"));

  // Its turn comes beside what is shown already.
  hudState().NoticeList.push_back({.noticeType = QuestStart, .textMsg = "To the mill!"});
  play->WaitUntil("quest", [] { return Says("To the mill!"); });
  play->WaitUntil("end", [] { return !Says("To the mill!") && !IsJobLevelUpPopupOpened(); });

  // A level opens what belongs to the hero's own job; others know the same skills.
  client.Character->Job()->Set("JobLevel", 2);
  hudState().NoticeList.push_back({.noticeType = JobLevelup, .textMsg = "2"});
  play->WaitUntil("opened", [] { return Says("New job level 2"); });
  EXPECT_TRUE(Says("Drum") && !Says("Warning")) << Look();
}

TEST_F(NoticeTest, ALevelStandsBesideTheNewPower) {
  hudState().NoticeList.push_back({.noticeType = Status, .textMsg = "OverAllPoint_561_567"});
  play->WaitUntil("power", [] { return Says("567") || Says("561"); });
  hudState().NoticeList.push_back({.noticeType = Levelup, .textMsg = "5"});
  play->Run(0.1);
  EXPECT_TRUE(Says("New level 5") && Says("Combat power")) << Look();
}

TEST_F(NoticeTest, WaitForTheMainScreenAndComeInOrder) {
  UIGlobal::CloseWindow("UIWindow_MainUI", {.IsForced = true});
  for (const char* quest : {"To the mill!", "Home again!"}) hudState().NoticeList.push_back({.noticeType = QuestStart, .textMsg = quest});
  play->Run(1);
  EXPECT_FALSE(Says("To the mill!"));
  UIGlobal::OpenWindowByCategory(WindowCategory::MainUI);
  play->WaitUntil("the first one", [] { return Says("To the mill!"); });
  EXPECT_FALSE(Says("Home again!"));
  play->WaitUntil("the next one", [] { return Says("Home again!"); });
}

TEST_F(NoticeTest, AHintStandsStillBelowAScreen) {
  const auto isTold = [this] { return engine::Scene::Find("HintPopup") && Find("HintPopup").Look() != ""; };
  kit::HintPopup("Mind the pond.", "Marta", "", false);
  play->Run(1);
  EXPECT_TRUE(isTold());
  Open("CharacterTitle");
  play->Run(10);
  UIGlobal::CloseAllElementExceptMainUI(true);
  play->Run(1);
  EXPECT_TRUE(isTold()) << "It has its 3 seconds in all";
  play->WaitUntil(
      "its end", [&] { return !isTold(); }, 1.5);
}

}  // namespace
