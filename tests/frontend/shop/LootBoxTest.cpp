// Boxes from the screen that sells them to the one on which they are opened, with the whole game behind them.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Control/AutoMode.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/RAND.h"
#include "frontend/movies/GachaScene.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shop/LootBoxResults.h"
#include "frontend/shop/ShopState.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Game.h"

using Gacha::SceneState;
using Mode = ClientLib::PlayerAutoMode;

namespace {

struct LootBoxTest : Tests::Game {
  LootBoxTest() : Game(false, true) {
    Util::RAND::Inst() = Util::Random(7);
    Show("LootBox");
    Settle();
    popups.Take();
  }
  ~LootBoxTest() override { UIGlobal::CloseAllUI(); }
  void Settle() {
    play->AwaitServices();
    play->Run(.2);
  }
  static Tests::Seen Screen() { return Tests::Seen(UIGlobal::FindElement("LootBox")->Object()); }
  void Choose(const char* tab, const char* box) {
    if (Screen().Row(tab).Look().find("[Tab]") != std::string::npos) Screen().Row(tab).Click("Tab");
    play->Run(.1);
    Screen().Row(box).Click("SelectLootBox");
  }
  // The back key leads through each of them.
  void OpenAll() {
    play->WaitUntil("stage", [] { return GachaScene::Inst() && GachaScene::Inst()->State() > SceneState::Init; });
    play->WaitUntil(
        "results",
        [&, next = 0.]() mutable {
          if (client.Clock->Now() < next) return false;
          next = client.Clock->Now() + .5;
          if (GachaScene::Inst()->State() == SceneState::Result) return true;
          UIGlobal::CloseTopUI();
          return false;
        },
        120);
  }
  void Leave() {
    GachaScene::Inst()->OnClickExit();
    play->WaitUntil("way back", [] { return !GachaScene::Inst() && !shopState().isWatchingGachaMovie; });
    Settle();
  }
};

TEST_F(LootBoxTest, KupolesComeOutAndMayBeCalledAgain) {
  client.AutoPlay->Mode(Mode::AutoCombat);
  Choose("Kupoles", "Eleven kupoles");
  EXPECT_EQ(Screen().Look().find("end of sale"), std::string::npos) << Screen().Look();
  EXPECT_EQ(popups.Take(), "Eleven kupoles: open this box? 30 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  EXPECT_EQ(client.AutoPlay->Mode(), Mode::None);
  OpenAll();
  EXPECT_EQ(client.FamilyData->BonusTp, 70);
  const size_t kupoles = client.FamilyData->FamilyVidarus.size();
  EXPECT_GT(kupoles, 1u);
  EXPECT_EQ(popups.Take(), "()") << "nothing is told before it is seen";

  GachaScene::Inst()->OnClickAgain();
  EXPECT_EQ(popups.Take(), "Eleven kupoles: open this box? 30 Tp [Cancel] [Buy]\n");
  popups.Press("Buy");
  play->WaitUntil("second draw", [] { return GachaScene::Inst()->State() < SceneState::Result; });
  OpenAll();
  EXPECT_EQ(client.FamilyData->BonusTp, 40);
  Leave();
  EXPECT_EQ(client.AutoPlay->Mode(), Mode::AutoCombat);
  Screen().Row("Kupoles").Click("Tab");
  play->Run(.1);
  EXPECT_NE(Screen().Look().find("Eleven kupoles 30"), std::string::npos) << Screen().Look();

  // What the family had already has left something, which brings somebody for sure.
  Screen().Click("Pickup");
  play->Run(.1);
  popups.Take();
  Screen().Click("btn_Recruit");
  EXPECT_EQ(popups.Take(), "Give Star shard x15 for Brunhild? [Cancel] [Yes]\n");
  popups.Press("Yes");
  play->WaitUntil("Brunhild", [&] { return !!client.FamilyData->Fellows->GetFellowData(10303); });
}

TEST_F(LootBoxTest, WhoIsTakenElsewhereLeavesTheStage) {
  Choose("Kupoles", "A kupole");
  popups.Press("Buy");
  play->WaitUntil("stage", [] { return GachaScene::Inst() && GachaScene::Inst()->State() > SceneState::Init; });
  ReqWarpByZoneTable(client, 17002, false, {0, 0}, {1, 0});
  play->WaitUntil("hills", [&] { return client.ZoneId() == 17002 && client.Player && !GameManager::IsZoneChanging(); });
  play->WaitUntil("the field", [] { return !GachaScene::Inst() && !shopState().isWatchingGachaMovie; });
  EXPECT_TRUE(UIGlobal::IsOpen("UIWindow_MainUI"));
}

TEST_F(LootBoxTest, WhoHasTooLittleTpMayLeaveToGetSome) {
  client.FamilyData->BonusTp = 5;
  Choose("Kupoles", "Eleven kupoles");
  const std::string tooPoor = popups.Take();
  EXPECT_TRUE(tooPoor.starts_with("You don't have enough TP.")) << tooPoor;
  Choose("Kupoles", "A kupole");
  popups.Press("Buy");
  OpenAll();
  client.FamilyData->BonusTp = 0;
  popups.Take();
  GachaScene::Inst()->OnClickAgain();
  EXPECT_EQ(popups.Take(), tooPoor);
  popups.Press("OK");
  play->WaitUntil("shop", [] { return !GachaScene::Inst() && !shopState().isWatchingGachaMovie; });
  play->Run(.5);
  EXPECT_NE(popups.Take().find("Achievements give TP."), std::string::npos);
}

TEST_F(LootBoxTest, ABoxWithoutAPriceStandsBesideTheOthers) {
  Tests::Tables tables;
  tables.Add(
      R"(<idspace id="LootBox" partial="true"><category name="LootBox_Vadozav"><class ClassId="10301" ClassName="Capsule" Name="Capsule"
      CostType="ITEM" CostGameMoney="10" LootBoxCount="1" LootBoxGroupCategory="Capsule_Items"/></category></idspace>)");
  UIGlobal::CloseAllUI();
  Show("LootBox");
  Settle();
  EXPECT_NE(Screen().Look().find("[SelectLootBox] Capsule\n"), std::string::npos) << Screen().Look();
  EXPECT_NE(Screen().Look().find("Eleven capsules 100"), std::string::npos) << Screen().Look();
}

TEST_F(LootBoxTest, ElevenCapsulesFillTheBag) {
  const int32_t money = client.FamilyData->GameMoney;
  Choose("Capsules", "Eleven capsules");
  EXPECT_EQ(popups.Take(), "Eleven capsules: open this box? [Back] [OK]\n");
  popups.Press("OK");
  // Nothing can be paid twice.
  Screen().Row("Golden capsules").Click("SelectLootBox");
  EXPECT_EQ(popups.Take(), "(");
  OpenAll();
  EXPECT_EQ(client.FamilyData->GameMoney, money - 100);
  Leave();
}

TEST_F(LootBoxTest, AFailureIsToldAndPutsAllBack) {
  client.AutoPlay->Mode(Mode::AutoCombat);
  using Box = WebGameService::Contracts::FellowLootBoxRequest;
  const struct {
    Box::Response::ResultCode Code;
    const char* Told;
  } kCases[] = {{Box::Response::ResultCode::NotEnoughTp, "You don't have enough TP. Achievements give some.\n"},
                {Box::Response::ResultCode::NotEnoughCostItem, "You don't have what this box costs.\n"},
                {Box::Response::ResultCode::Unknown, "The box couldn't be opened. Please try again.\n"}};
  for (const auto& each : kCases) {
    play.Service->On<Box>([&](auto&, const Box&) { return Box::Response{each.Code}; });
    Choose("Fellows", "Eleven fellows");
    popups.Press("Buy");
    popups.Take();
    Settle();
    EXPECT_EQ(popups.Take(), std::string(")") + each.Told);
    EXPECT_EQ(client.AutoPlay->Mode(), Mode::AutoCombat);
    EXPECT_TRUE(shopState().EnableItemPopup && !shopState().isWatchingGachaMovie);
  }
}

TEST_F(LootBoxTest, ABuffOpensABoxForNothingOnceADay) {
  const auto buff = ClientLib::Family::FamilyBuffInstance::Create(2001, 1);
  buff->Set("LifeTime", 3600);
  client.FamilyData->BuffInventory->Add(buff);
  Choose("Fellows", "A fellow");
  EXPECT_EQ(popups.Take(), "A fellow: open this box? [Back] [OK]\n");
  EXPECT_NE(Screen().Row("A fellow").Look().find("Free"), std::string::npos) << Screen().Row("A fellow").Look();
  const auto set = [&](DateTime opened) {
    buff->Set("ExtraValue", static_cast<int32_t>((opened - DateTime(1970, 1, 1)).TotalSeconds()));
    client.OnChangeFamilyItem({});
    play->Run(.1);
    return Screen().Row("A fellow").Look().find("Free") != std::string::npos;
  };
  EXPECT_FALSE(set(DateTime::Now()));
  EXPECT_TRUE(set(DateTime::Now().AddDays(-1)));
}

TEST_F(LootBoxTest, WhoHasBoughtAMonthOfFriendsPaysNoMore) {
  UIGlobal::CloseAllUI();
  OpenUI::OpenUIAtContentView("Shop", "Shop_Package>FellowMonth");
  Settle();
  Tests::Seen(UIGlobal::FindElement("ShowSelectItem")->Object()).Click("Buy");
  popups.Press("Buy");
  play->WaitUntil("the month", [&] { return !!client.FamilyData->BuffInventory->Find(2001); });
  Settle();
  OpenUI::OpenUIAtContentView("Shop", "Shop_Package>FellowMonth");
  Settle();
  const std::string bought = Find("ShopInfoPopup").Look();
  EXPECT_NE(bought.find("Still active for\n30 d"), std::string::npos) << bought;
  UIGlobal::CloseAllUI();
  Show("LootBox");
  Settle();
  popups.Take();

  const auto rations = [&] { return client.FamilyData->FamilyItems->GetCount(10101); };
  const int32_t before = rations();
  Choose("Fellows", "A fellow");
  popups.Press("OK");
  OpenAll();
  Leave();
  EXPECT_EQ(rations(), before);
  Screen().Row("Fellows").Click("Tab");
  play->Run(.1);
  EXPECT_EQ(Screen().Row("A fellow").Look().find("Free"), std::string::npos) << "until tomorrow";
}

TEST_F(LootBoxTest, PickUpsCostWhatBoxesHaveLeft) {
  Screen().Row("Kupoles").Click("Tab");
  Screen().Click("Pickup");
  play->Run(.1);
  const std::string poor = Screen().Look();
  EXPECT_NE(poor.find("Brunhild"), std::string::npos) << poor;
  EXPECT_NE(poor.find("0[-]/15"), std::string::npos) << poor;
}

TEST_F(LootBoxTest, APanelShowsEachResult) {
  auto& results = *UIGlobal::FindElement("LootBox")->Object().GetComponentsBelow<LootBoxResults>().front();
  bool isOver = false;
  results.OnEnd = [&] { isOver = true; };
  results.PlayLootBoxEvent({IES::IESTableManager::GetClass("Item", "Ore"), IES::IESTableManager::GetClass("Item", "Greatsword")}, .2f);
  Screen().Click("CloseResult");  // it isn't complete yet
  play->Run(.6);
  Screen().Click("CloseResult");
  EXPECT_NE(Screen().Look().find("Ore"), std::string::npos);
  Screen().Click("ResultConfirm");
  EXPECT_NE(Screen().Look().find("Greatsword"), std::string::npos);
  Screen().Click("Skip");
  EXPECT_TRUE(isOver);
}

}  // namespace
