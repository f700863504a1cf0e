// The family's page: another hero comes to represent it.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Web/FamilyRequests.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Game.h"

namespace {

struct FamilyViewTest : Tests::Game {
  FamilyViewTest() : Game(false, true) {}
  ~FamilyViewTest() override { UIGlobal::CloseAllUI(); }
};

TEST_F(FamilyViewTest, AnotherHeroRepresentsIt) {
  const auto request = ClientLib::Extensions::FamilyRequests::WebReqCharCreate(client, {.Name = "Anna", .Slot = 1, .PcId = 1, .Gender = 2});
  play->AwaitServices();
  play->Run(0.1);

  const auto family = Show("MyFamilyInfo");
  const auto ann = family.Row("Anna");
  ann.Click("Card");
  const auto popup = Find("CharInfoPopup");
  EXPECT_NE(popup.Look().find("Lv.1 Anna"), std::string::npos) << popup.Look();
  popup.Click("Represent");
  EXPECT_EQ(popups.Take(), "Choose another hero to represent your family?\n\n[F5D598]Hero[-]    >>>    [F5D598]Anna[-] [Cancel] [OK]\n");
  popups.Press("OK");
  play->AwaitServices();
  play->Run(0.1);
  EXPECT_EQ(client.FamilyData->RepresentCharacter->Name, "Anna");
  EXPECT_EQ(popup.Look().find("Represent us"), std::string::npos);
  popup.Click("Close");
  EXPECT_FALSE(engine::Scene::Find("CharInfoPopup"));
}

}  // namespace
