// What the player reads of the world, which grows with the quests that he has done.
#include "client/Quests/QuestLog.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/Text.h"
#include "frontend/windows/ContentView.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace {

struct LoreBookTest : Tests::Game {
  LoreBookTest() : Game(false, true) {
    for (const char* quest : {"Meadow_Greeting", "Meadow_Slimes"}) {
      const auto row = IES::IESTableManager::GetClass("Quest", quest);
      ClientLib::QuestRecord record{.questId = row->ClassId(), .questClass = row};
      record.Set("Status", 7);
      client.Quests->AddRecord(record);
    }
  }
  ~LoreBookTest() override { UIGlobal::CloseAllUI(); }
  // The lines of that tab, without colours.
  std::string Look(const char* tab) {
    UIGlobal::FindWindow<UIWindow_ContentView>()->Grid_Tab.Choose(tab);
    play->Frame();
    return Find("Revelation").Look();
  }
};

TEST_F(LoreBookTest, ARevelationIsToldPageByPage) {
  const auto book = Show("Revelation");
  const std::string look = Look("RevelationBook");
  EXPECT_NE(look.find("The old sword [Obj_LockMask]"), std::string::npos) << look;
  popups.Take();
  book.Row("The old sword").Click("Obj_LockMask");
  EXPECT_EQ(popups.Take(), Format("{0}\n", kit::Text(691)));

  book.Row("How the meadow was made").Click("Card");
  const auto dialog = Find("RevelationDialog");
  EXPECT_NE(dialog.Look().find("First there was the rain, and nobody to get wet."), std::string::npos) << dialog.Look();
  dialog.Click("Next");
  EXPECT_NE(dialog.Look().find("the first slime sat down in it."), std::string::npos) << dialog.Look();
  dialog.Click("Finish");
  play->WaitUntil("the end", [] { return !UIGlobal::FindElement("RevelationDialog")->IsActive(); });
}

TEST_F(LoreBookTest, StoriesHideWhatIsStillToCome) {
  const auto book = Show("Revelation");
  std::string look = Look("EpisodeBook");
  EXPECT_NE(look.find("nobody slept in the village. The hero came, and the slimes fled."), std::string::npos) << look;
  book.Row("The meadow").Click("Tab");
  look = book.Look();
  EXPECT_NE(look.find(Format("hung up his [009c2a]sword[4a4a4a] here. All that he wanted was a [009c2a]{0}[4a4a4a].", kit::Text(1767))),
            std::string::npos)
      << look;
}

TEST_F(LoreBookTest, WordsUnfoldByTheAlphabet) {
  const auto book = Show("Revelation");
  const std::string all = Look("GlossaryBook");
  EXPECT_LT(all.find("Boar"), all.find("Slime"));
  EXPECT_LT(all.find("Slime"), all.find("The meadow"));
  EXPECT_EQ(all.find("resents it"), std::string::npos) << all;
  book.Row("Slime").Click("Word");
  EXPECT_NE(book.Look().find("A Slime is mostly water, and resents it."), std::string::npos) << book.Look();
  book.Row("Slime").Click("Word");
  EXPECT_EQ(book.Look().find("resents it"), std::string::npos);

  book.Row("Places").Click("Tab");
  EXPECT_EQ(book.Look().find("Boar"), std::string::npos) << book.Look();
}

}  // namespace
