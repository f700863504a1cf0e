// The big banners: one after the other, the newest level alone.
#include "frontend/hud/Notice.h"
#include "frontend/session/SessionState.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

using enum NoticeInfo::NoticeType;

struct NoticeTest : Tests::Game {
  NoticeTest() { UIGlobal::ZoneUIInit(); }
  static std::string Look() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_Notice")->Object()).Look(); }
  static bool Says(std::string_view text) { return Look().find(text) != std::string::npos; }
};

TEST_F(NoticeTest, TakeTheirTurns) {
  for (const char* level : {"5", "6"}) session().NoticeList.push_back({.noticeType = Levelup, .textMsg = level});
  session().NoticeList.push_back({.noticeType = JobLevelup, .textMsg = "12"});
  play->WaitUntil("level", [] { return IsLevelUpPopupOpened(); });
  EXPECT_TRUE(Says("New level 6 Recruit 12"));  // one deed, one banner
  session().NoticeList.push_back({.noticeType = JobLevelup, .textMsg = "13"});
  play->WaitUntil("job", [] { return IsJobLevelUpPopupOpened(); });
  EXPECT_FALSE(IsLevelUpPopupOpened());
  EXPECT_TRUE(Says("New job level 13"));

  // They have the same place.
  session().NoticeList.push_back({.noticeType = QuestStart, .textMsg = "To the mill!"});
  play->WaitUntil("quest", [] { return Says("To the mill!"); });
  EXPECT_FALSE(IsJobLevelUpPopupOpened());
  play->WaitUntil("end", [] { return !Says("To the mill!"); });
}

}  // namespace
