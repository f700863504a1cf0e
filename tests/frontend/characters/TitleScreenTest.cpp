// The hero chooses a title, in the field.
#include "client/Account/FamilyInfo.h"
#include "client/World/FieldObject.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/PlainGame.h"

namespace {

struct TitleScreenTest : Tests::PlainGame {
  TitleScreenTest() {
    const Seq<int32_t> titles{2, 4};
    play.Service->With("me", [&](LocalServices::Account& account) {
      for (const int32_t title : titles) account.Progress.Titles.Add(title);
    });
    client.FamilyData->AddTitle(titles);
  }

  int32_t Worn() const { return client.Player->GetIntOrDefault("CharacterTitle"); }
  void Answer(std::string_view button) {
    popups.Press(button);
    play->AwaitServices();
    play->Run(0.5);
  }
};

TEST_F(TitleScreenTest, OneIsPutOnAndTakenOff) {
  auto titles = Show("CharacterTitle");
  titles.Row("Wolf Slayer").Click("Title");
  titles.Click("Submit");
  EXPECT_EQ(popups.Take(), "Wear this title? [Cancel] [Yes]\n");
  Answer("Yes");
  EXPECT_EQ(popups.Take(), "<Wolf Slayer> is your title now.\n");
  play->WaitUntil("the title", [&] { return Worn() == 2; });
  EXPECT_FALSE(UIGlobal::IsOpen("CharacterTitle"));

  // A player who leaves without putting on the title that he chose is asked.
  titles = Show("CharacterTitle");
  titles.Row("Wolf Slayer").Click("Title");
  UIGlobal::CloseTopUI();
  EXPECT_EQ(popups.Take(), "You haven't put on your choice yet.\nDo it now? [Cancel] [Yes]\n");
  Answer("Cancel");
  EXPECT_EQ(Worn(), 2);

  titles = Show("CharacterTitle");
  titles.Row("Wolf Slayer").Click("Title");
  titles.Click("Submit");
  EXPECT_EQ(popups.Take(), "Take off your title? [Cancel] [Yes]\n");
  Answer("Yes");
  EXPECT_EQ(popups.Take(), "You wear no title now.\n");
  play->WaitUntil("no title", [&] { return Worn() == 0; });
}

TEST_F(TitleScreenTest, AreListedByWhatTheyRaise) {
  const auto titles = Show("CharacterTitle");
  titles.Row("Seasoned").Click("Title");
  titles.Click("Filter");
  const auto filter = Find("CharacterTitleFilter");
  for (const char* stat : {"Accuracy", "Critical hits"}) filter.Row(stat).Click("Filter");
  EXPECT_EQ(popups.Take(), "");
  filter.Row("Health").Click("Filter");
  EXPECT_EQ(popups.Take(), "No title has all of this.\n");
  filter.Row("Attack").Click("Filter");
  EXPECT_EQ(popups.Take(), "You can choose three at most.\n");
  for (const char* stat : {"Accuracy", "Critical hits"}) filter.Row(stat).Click("Filter");
  popups.Take();
  filter.Click("FilterSubmit");

  // The choice stays.
  const std::string look = titles.Look();
  EXPECT_NE(look.find("Seasoned"), look.npos) << look;
  EXPECT_EQ(look.find("Wolf Slayer"), look.npos) << look;
  titles.Click("Submit");
  EXPECT_EQ(popups.Take(), "Wear this title? [Cancel] [Yes]\n");
}

}  // namespace
