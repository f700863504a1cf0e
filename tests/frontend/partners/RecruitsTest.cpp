// Who may join the family, and how the player hears of it.
#include <regex>

#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/OpenMessages.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Partners.h"
#include "tests/support/Game.h"

namespace {

// The tests give the hero an item that brings somebody new, use it through a screen or straight
// from the bag, then check the client's account data and what the popups say. Bring changes the
// account on the service's side, so a test that alters the account further does so first and lets
// the same return to the field carry both changes over. The last test needs no item and puts up
// the news directly. Windows close while what Game holds is still there, since a derived
// destructor runs before that of its base.
struct RecruitsTest : Tests::Game {
  RecruitsTest() : Game(false, true) {}
  ~RecruitsTest() override { UIGlobal::CloseAllUI(); }

  // One of these is in the bag when the hero comes into the field.
  Ref<ClientLib::ItemInstance> Bring(int32_t classId) {
    play.Service->With("me", [&](LocalServices::Account& account) {
      WebGameService::Contracts::Models::Persistency::DbItemObject item;
      item.ClassId = classId;
      item.Idspace = "Item";
      item.Guid = play.Service->NextGuid();
      account.Player().Items.Add(item);
    });
    play->LeaveField();
    play->EnterField("Hero");
    play->WaitUntil("zone", [] { return !GameManager::IsZoneChanging() && UIGlobal::IsOpen("UIWindow_MainUI"); });
    const auto found = client.ItemInventory->FindAllByClassId(classId);
    // Null also stands for two or more of the class, so a test that goes on knows that the bag
    // holds exactly one.
    return found.size() == 1 ? found[0] : nullptr;
  }
};

TEST_F(RecruitsTest, OneOfTheLetterJoins) {
  const auto letter = Bring(64);
  ASSERT_TRUE(letter);

  // The one who is with the family already stands last.
  Open("FellowRecruitmentPopup", UISystem::FellowRecruitMessage{letter});
  play->Frame();  // tips of the field go
  const auto screen = Find("FellowRecruitmentPopup");
  const std::string look = screen.Look();
  // Positions in the text stand for the order of the rows: a smaller one is nearer the top.
  EXPECT_LT(look.find("Bowman"), look.find("Herbalist")) << look;
  EXPECT_LT(look.find("Herbalist"), look.find("Shieldbearer")) << look;
  screen.Row("Herbalist").Click("Select");
  screen.Click("btn_fellowRecruitment");
  play->WaitUntil("the fellow", [&] { return !!client.FamilyData->Fellows->GetFellowData(10103); });
  // 10102 was on offer too, so this shows that only the selected one came.
  EXPECT_FALSE(client.FamilyData->Fellows->GetFellowData(10102));
  std::string news;
  // The text that ends the wait stays in news, so the check below reads that same look and not a
  // later one.
  play->WaitUntil("the news", [&] {
    const auto popup = engine::Scene::Find("PartnerRewardPopup");
    return popup && (news = Tests::Seen(*popup).Look()).find("Has a tea for everything.") != std::string::npos;
  });
  // A dot doesn't match a line break here, so both halves must stand on one line.
  EXPECT_TRUE(std::regex_search(news, std::regex("Light.* hits.*Shadow.* harder"))) << news;
}

// Nobody is left to join, so the letter brings what the next rank of the chosen one takes.
TEST_F(RecruitsTest, ALetterIsOfUseWhenAllHaveJoined) {
  play.Service->With("me", [&](LocalServices::Account& account) {
    // Emptied first, so that none of the three ids can be there twice.
    account.Family.FamilyFellows = {};
    for (const int32_t id : {10101, 10102, 10103}) account.Family.FamilyFellows.Add({.ClassId = id, .Level = 1, .Rank = 1, .Stamina = 100});
  });
  const auto letter = Bring(64);
  ASSERT_TRUE(letter);
  // The cost is kept as a class name, which has to be looked up among the family items before it
  // can be counted by id.
  const Str price = client.FamilyData->Fellows->GetFellowData(10102)->RankUpCostItem;
  const int32_t item = IES::IESTableManager::GetClass("FamilyItem", price)->ClassId(),
                before = client.FamilyData->FamilyItems->GetCount(item);
  Open("FellowRecruitmentPopup", UISystem::FellowRecruitMessage{letter});
  play->Frame();
  const auto screen = Find("FellowRecruitmentPopup");
  screen.Row("Bowman").Click("Select");
  // Clears what was told earlier, so that the next Take holds the question alone.
  popups.Take();
  screen.Click("btn_fellowRecruitment");
  EXPECT_EQ(popups.Take(), "All of them are with you already. Take what they need for their next rank instead? [Cancel] [Yes]\n");
  popups.Press("Yes");
  play->WaitUntil("his goods", [&] { return client.FamilyData->FamilyItems->GetCount(item) > before; });
  EXPECT_TRUE(client.ItemInventory->FindAllByClassId(64).empty());
}

TEST_F(RecruitsTest, TheCountessFollowsHerHalter) {
  const auto halter = Bring(28011);
  ASSERT_TRUE(halter);
  const size_t before = client.FamilyData->FamilyCompanions.size();
  ASSERT_TRUE(client.ItemInventory->UseItemBox(halter, {}));
  play->WaitUntil("the Countess", [&] { return client.FamilyData->FamilyCompanions.size() == before + 1; });
  // The new companion is added at the end, so the old size is its index.
  EXPECT_EQ(client.FamilyData->FamilyCompanions[before]->ClassName(), "Countess");
  EXPECT_TRUE(client.ItemInventory->FindAllByClassId(28011).empty());
}

TEST_F(RecruitsTest, SeveralAreToldOfOneAfterTheOther) {
  PartnerRewardPopupInfo("Fellow", 10102);
  PartnerRewardPopupInfo("Vidaru", 10101);
  const auto popup = Find("PartnerRewardPopup");
  EXPECT_NE(popup.Look().find("Bowman"), std::string::npos);
  popup.Click("Next");
  EXPECT_NE(popup.Look().find("Vakarine"), std::string::npos);
  // The popup shows one at a time: the first has to go when the second comes.
  EXPECT_EQ(popup.Look().find("Bowman"), std::string::npos);
  popup.Click("Prev");
  EXPECT_NE(popup.Look().find("Bowman"), std::string::npos);
  popup.Click("Equip");
  EXPECT_EQ(popups.Take(), "Call this fellow? Whoever is with you goes home. It takes 10 stamina. [Cancel] [Call]\n");
  popup.Click("Close");
  // One Close ends it all, though the second piece of news was still in line.
  EXPECT_FALSE(engine::Scene::Find("PartnerRewardPopup"));
}

}  // namespace
