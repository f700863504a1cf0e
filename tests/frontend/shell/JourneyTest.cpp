// What field, town and house promise a new family, it gets, by taps alone.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/World/FieldObject.h"
#include "engine/Ui/Controls.h"
#include "frontend/field/MovePathManager.h"
#include "frontend/maps/Explored.h"
#include "frontend/session/Options.h"
#include "tests/support/Walk.h"

namespace {

constexpr int32_t kMeadow = 1001, kHills = 17002, kTown = 17003;

struct JourneyTest : Tests::Walk {
  void Travel(const char* gate, Util::Vec2 beside, int32_t to) {
    WalkTo(beside);
    ClickAgent(gate);
    Until(gate, [=, this] { return IsThere(to) && Shown("UIWindow_MainUI"); });
  }
  bool IsInSight(const char* name) const {
    return std::ranges::any_of(client.GetFieldObjectList(), [=](const auto& each) { return each.second->Name == name; });
  }
  void PlayAgainAfter(double days) {
    PlayAgain([=, this] { clock->Advance(days * 24 * 3600); });
  }
  // A hero who falls rises again.
  void FightUntil(const char* what, Func<bool()> isSo) {
    patience = 900;
    OptionHibernate(0);  // nobody touches the screen meanwhile
    Click("Btn_Auto");
    Until(what, [&] { return isSo() || (TryClick("Rise for free"), false); });
  }
};

TEST_F(JourneyTest, ThroughAGateAndHomeByTheMap) {
  SetOut();
  WalkTo({-28, -11});
  ClickAgent("Statue of the meadow");
  Click("All right", "The stone grows warm");
  Until("statue", [] { return IsStatueFound("test_field"); });

  WalkTo({9, -11});  // any nearer, a vein may lie under a tap that is meant for the ground
  ClickAgent("Ore vein");
  Until("ore", [this] { return Held("Ore") > 0; });
  WalkTo({9, -28});
  ClickAgent("Herb");
  Until("leaf", [this] { return Held("Leaf") > 0; });

  Travel("To the town", {0, -37}, kTown);
  const int32_t money = client.FamilyData->GameMoney;
  Click("collider_map");
  Click("World");
  Click("Chapter 1");
  Click("Btn_Map", "test_field");
  Click("Btn_Warp");
  Click("Go", "SelectPopup");
  Until("meadow", [this] { return IsThere(kMeadow); });
  EXPECT_LT(client.FamilyData->GameMoney, money);
  EXPECT_EQ(Errors(), "");
}

TEST_F(JourneyTest, ADishFromHomeStrengthensForAnHour) {
  SetOut();
  Click("Btn_Menu");
  Click("Home");
  Click("Go home");
  Until("house", [] { return !!Shown("UIWindow_BarrackMain"); });
  Click("Shop");
  Click("Btn_Tab", "Product");
  BuyFurniture("Facility", "Kitchen");
  BackToRoom();
  Click("Cook");
  Click("Btn_Request", "Porridge");
  Click("At work");
  Click("Finish now");
  Click("Finish now", "SelectPopup");
  BackToRoom();
  Click("Play");
  Until("field", [this] { return client.Player && !!Shown("MainCam"); });
  Run(1);
  const double before = client.Player->GetOrDefault("AttackPower");
  Click("Btn_CharacterEquipInfo");
  Click("Btn_Tab", "Tab_Family");
  Click("icon_food", "Inventory");
  Click("Use", "Attack +10 for an hour.");
  Until("strength", [&] { return client.Player->GetOrDefault("AttackPower") == before + 10; });
  BackToField();
  Run(60);
  EXPECT_EQ(client.Player->GetOrDefault("AttackPower"), before + 10);
}

TEST_F(JourneyTest, CompanyHelpsHimGrow) {
  SetOut();
  Click("Btn_Vidaru");
  Click("Call");
  Until("kupole", [this] { return client.Player->EquipVidaruId != 0; });
  Click("Fellows");
  Click("Call");
  Click("Call", "It takes 10 stamina.");
  BackToField();

  OpenMenu("Adventures");
  Click("m_button", "Short ways into dark places.");
  Click("Enter");
  Until("den", [this] { return client.IsDungeon() && IsThere(client.ZoneId()); });
  Until("fellow", [this] { return IsInSight("Shieldbearer"); });
  Until("its beginning", [] { return Reads("]Outings"); });
  Until("the way to the wolves", [] { return !MovePathManager::Inst->Arrows().empty(); });
  // The kupole's light brings three parts of a hundred each second.
  double mana = client.Player->MP();
  bool isHelped = false;
  FightUntil("its end", [&] {
    const double before = std::exchange(mana, client.Player->MP());
    isHelped |= client.Player->HasBuff("VakarineBuff") && mana - before == 3;
    return Sees("Closes in 55 s");
  });
  EXPECT_TRUE(isHelped);
  Click("Leave");
  Until("meadow", [this] { return !client.IsDungeon() && IsThere(kMeadow); });

  WalkTo({20, 20});
  const int32_t before = client.Player->GetIntOrDefault("Exp");
  FightUntil("experience of ten slimes", [&] { return client.Player && client.Player->GetIntOrDefault("Exp") >= before + 200; });
  Click("Btn_Auto");
  Travel("To the hills", {36, 0}, kHills);
}

TEST_F(JourneyTest, ALongPauseEndsWhatIsOverAndNothingElse) {
  SetOut();
  OpenMenu("Guild");
  Click("Old Harbour");
  Click("Btn_Join");
  Click("Ask to join", "Ask Old Harbour");
  Click("OK", "Your family has joined the guild.");
  Click("Btn_Close", "Btn_Join");
  Click("Btn_ShowDonation");
  Shown("Slider_Donation")->GetComponent<engine::Slider>()->Change(0.5f);
  Click("Btn_Donation");
  Click("OK");
  Click("Shop");
  Click("Btn_Buy", "For half an hour you strike harder.");
  Click("Yes", "Buy this?");
  Click("OK", "You bought it.");

  OpenMenu("Shop");
  Click("Packages");
  Click("Btn_Buy", "A month of luck");
  Click("Buy", "For 30 days");
  Click("Buy", "pay 30 TP");
  Until("month", [] { return !!Shown("obj_lock"); });

  OpenMenu("Partners");
  Click("Fellows");
  Click("Call");
  Click("Call", "It takes 10 stamina.");
  Until("tired fellow", [] { return Sees("90/100"); });
  Click("Send away");
  Click("Yes");
  BackToField();

  PlayAgainAfter(10);
  Click("Btn_Icon");
  Until("cry", [] { return Sees("Cry of the guild") && Reads("Ends in 29 min"); });
  BackToField();
  OpenMenu("Partners");
  Click("Fellows");
  Until("rested fellow", [] { return Sees("100/100"); });
  OpenMenu("Shop");
  Click("Packages");
  Until("rest of the month", [] { return !!Shown("obj_lock"); });
  BackToField();
  for (double left = 1800; left > 0; left -= 0.25) clock->Advance(0.25), engine::Scene::RunFrame(0.25f);

  PlayAgainAfter(21);
  EXPECT_FALSE(Shown("Btn_Icon"));
  OpenMenu("Shop");
  Click("Packages");
  Until("end of the month", [] { return Sees("A month of luck") && !Shown("obj_lock"); });
  EXPECT_EQ(Errors(), "");
}

TEST_F(JourneyTest, WhoLosesADungeonIsBroughtHome) {
  const auto isHome = [this] { return !client.IsDungeon() && IsThere(kMeadow) && Shown("UIWindow_MainUI"); };
  SetOut();
  patience = 400;
  OpenMenu("Adventures");
  Click("m_button", "Short ways into dark places.");
  Click("Enter");  // and is bitten until he falls
  Until("fall", [] { return Sees("This time it wasn't enough"); });
  Until("meadow", isHome);
  EXPECT_TRUE(client.Player->IsAlive());

  OpenMenu("Adventures");
  Click("m_button", "Short ways into dark places.");
  Click("Enter");  // and rests once the cubs are dead
  Until("its beginning", [] { return Reads("]Outings"); });
  FightUntil("the cubs' mother", [this] { return IsInSight("Wolf mother"); });
  Click("Btn_Auto");
  WalkTo({-15, 0});
  Until("end of the time", [] { return Sees("This time it wasn't enough"); });
  Until("meadow", isHome);
  EXPECT_TRUE(client.Player->IsAlive());
  WalkTo({-28, -11});
  EXPECT_EQ(Errors(), "");
}

}  // namespace
