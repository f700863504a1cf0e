// What comes between two zones, and what the field's windows do by themselves.
#include "client/Account/FamilyInfo.h"
#include "client/World/TaskManager.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/SessionState.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/PanelManager.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Screens.h"

namespace {

struct FieldWindowsTest : Tests::Screens {
  ~FieldWindowsTest() override {
    client.TaskManager->Clear();
    SessionStatesEnd(true);
  }
  // Whole frames of a tenth of a second; a rest takes a full one, so 0.25 makes three.
  static void Run(float seconds) {
    for (; seconds > 0; seconds -= 0.1f) engine::Scene::RunFrame(0.1f);
  }
};

TEST_F(FieldWindowsTest, ATipIsChosenThatThePlayerUnderstands) {
  tables.Add(R"(<idspace id="Quest"><class ClassId="1" ClassName="Early" Episode="1" Chapter="2"/>
      <class ClassId="2" ClassName="Late" Episode="2" Chapter="1"/></idspace>)");
  // Only one of the four tips fits, which makes the choice certain: "Old" lies under legacy,
  // "Late" belongs to episode 2 while the story stands in episode 1, and "Craft" wants a tutorial.
  tables.Add(R"(<idspace id="Loading_Tip">
      <category name="legacy"><class ClassId="1" ClassName="Old" Type="Story" Title="Old"/></category>
      <class ClassId="2" ClassName="A" Type="Story" Title="Early tip" Text="Look left." UnlockQuest="Early"/>
      <class ClassId="3" ClassName="B" Type="Story" Title="Late tip" UnlockQuest="Late"/>
      <class ClassId="4" ClassName="C" Type="Story" Title="Craft tip" UnlockTutorial="Craft"/></idspace>)");
  questState().LastMainQuestName = "Early";
  UIGlobal::OnZoneChange();
  const Tests::Seen loading(UIGlobal::FindWindow("UIWindow_ZoneLoading")->Object());
  EXPECT_EQ(loading.Look(), "Look left. Early tip 0%");
  Run(4);
  EXPECT_EQ(loading.Look(), "Look left. Early tip 100%");
  UIGlobal::CloseWindow("UIWindow_ZoneLoading");
  UIGlobal::OnZoneChange();  // nobody knows any more where the story stands
  EXPECT_EQ(loading.Look(), "0%");
}

TEST_F(FieldWindowsTest, TheNewestFadeTellsTheEnd) {
  std::string ends;
  // Cut off after 0.2 of its 0.5 seconds by the next fade. Its callback is dropped, not called
  // early or late.
  FadeOut(0, 0.5f, [&] { ends += "first "; });
  Run(0.2f);
  FadeOut(0, 0.5f, [&] { ends += "dark "; });
  Run(1);
  EXPECT_EQ(ends, "dark ");
  FadeIn(0.2f, 0.3f, [&] { ends += "clear "; });
  // Comes while the fade before it still runs. It neither starts that one anew nor takes its
  // callback away, so "clear" is told within the next second.
  FadeIn(5, 5);  // goes on as it is
  Run(1);
  EXPECT_EQ(ends, "dark clear ");
}

TEST_F(FieldWindowsTest, CutscenesDontHoldUpWhatIsSaid) {
  // The movie is queued before the dialog. A single frame has to finish the first task, or what
  // waits behind it would be held up.
  client.TaskManager->AddMovie(1, "Opening", false);
  client.TaskManager->AddDialog(0, "Greeting", "", 0, {});
  UIPanelManager::Begin();
  Run(0.1f);
  EXPECT_EQ(client.TaskManager->First()->state, ClientLib::TaskState::Finish);
  UIPanelManager::End();
}

}  // namespace
