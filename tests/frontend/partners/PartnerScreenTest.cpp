// The family's partners: what they get, what comes of it, and who goes with the hero.
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Partners.h"
#include "tests/support/Game.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace {

using WebGameService::Contracts::Models::ECompanionStatus;

struct PartnerScreenTest : Tests::Game {
  PartnerScreenTest() : Game(false, true) {}
  ~PartnerScreenTest() override { UIGlobal::CloseAllUI(); }

  // The family as the service would have it, in the field.
  void Begin(std::initializer_list<std::pair<int32_t, int32_t>> items, int32_t heroExp = 0) {
    play.Service->With("me", [&](LocalServices::Account& account) {
      account.Family.FamilyItems = {};
      for (const auto& [id, count] : items) account.Family.FamilyItems.Add({id, count});
      account.Player().Exp = heroExp;
    });
    play->LeaveField();
    play->EnterField("Hero");
    play->Run(3);  // until the player sees the field
    popups.Take();
  }
  Tests::Seen Partners(const char* shortcut) {
    OpenUI::OpenUIAtContentView("Partner", shortcut, false);
    return Find("Partner");
  }
  static testing::AssertionResult Reads(const Tests::Seen& screen, std::initializer_list<const char*> texts) {
    const std::string look = screen.Look();
    for (const char* text : texts)
      if (look.find(text) == look.npos) return testing::AssertionFailure() << "No \"" << text << "\" in: " << look;
    return testing::AssertionSuccess();
  }
};

TEST_F(PartnerScreenTest, AKupoleLikesHerPresent) {
  Begin({{10131, 6}});
  const auto screen = Partners("Vidaru");
  screen.Click("btn_FellowLevelUp");
  screen.Row("icon_herb").Click("Select");
  EXPECT_TRUE(Reads(screen, {"3 / 10"}));
  screen.Click("Levelup");
  play->WaitUntil("her thanks", [&] { return client.FamilyData->FamilyVidarus[0].Exp == 3; });
  play->Run(0.1);
  EXPECT_EQ(popups.Take(), "Vakarine is happy about your gift.\n");
  EXPECT_TRUE(Reads(screen, {"3 / 10", "icon_herb 5"}));

  // Beforehand one sees what all of them would do.
  screen.Row("icon_herb").Click("Select");
  screen.Click("Max");
  EXPECT_TRUE(Reads(screen, {"Lv.1  →  Lv.2", "Dodge +2  →  [FFD000]Dodge +3[-]"}));
  screen.Click("Levelup");
  play->WaitUntil("a friend", [&] { return client.FamilyData->FamilyVidarus[0].Exp == 18; });
  play->Run(1.5);
  EXPECT_TRUE(Reads(screen, {"Lv.2", "8 / 20", "Touch to go on"}));
}

TEST_F(PartnerScreenTest, ACompanionEatsUntilItIsGrown) {
  Begin({{10121, 1000}});
  const auto screen = Partners("Companion");
  screen.Click("btn_equip");
  const auto& donkey = client.FamilyData->FamilyCompanions[0];
  play->WaitUntil("the donkey", [&] { return donkey->EStatus() == ClientLib::CompanionInstance::ECompanionStatus::Spawn; });
  play->Run(1);
  EXPECT_EQ(popups.Take(), "Donkey is at your side now.\n");
  EXPECT_TRUE(Reads(screen, {"Send away"}));

  // 31,250 make it as strong as it can be.
  screen.Click("btn_FellowLevelUp");
  screen.Row("icon_grain").Click("Select");
  screen.Click("Max");
  EXPECT_TRUE(Reads(screen, {"[Minus] 625 [Plus]", "Lv.1  →  Lv.12"}));
  screen.Click("Plus");
  EXPECT_EQ(popups.Take(), "This is the highest level.\n");
  screen.Click("Levelup");
  play->WaitUntil("its growth", [&] { return donkey->Level() == 12; });
  play->Run(1.5);
  EXPECT_TRUE(Reads(screen, {"Lv.Max", "Donkey 12"}));
}

TEST_F(PartnerScreenTest, WhoIsAtPeaceHearsWhatHisKupoleWishesFor) {
  Begin({{10131, 6}});
  Partners("Vidaru").Click("btn_equip");
  play->Run(3);
  UIGlobal::CloseAllUI();
  UIGlobal::ZoneUIInit();
  const auto balloon = UIGlobal::FindWindow("UIWindow_Hud")->Object().Find("_partnerSpeechBalloon");
  play->Run(20);
  EXPECT_FALSE(balloon->Active());
  play->WaitUntil(
      "wish", [&] { return balloon->Active(); }, 200);  // if she says something just then, it waits for the next time
  Tests::Seen(*balloon).Click("Open");
  play->Run(1);
  EXPECT_TRUE(Reads(Find("Partner"), {"Give a gift", "icon_herb 6"}));
}

// Nobody but the client has them.
TEST_F(PartnerScreenTest, KupoleAndCompanionGoWithTheHero) {
  Begin({});
  const auto figure = [](std::string_view idspace) -> Ptr<FollowerAgent> {
    for (const auto& [handle, agent] : FieldObjectGenerator::FollowerAgents())
      if (agent && agent->Info->IdSpace() == idspace) return agent.get();
    return nullptr;
  };
  for (const char* kind : {"Vidaru", "Companion"}) {
    Partners(kind).Click("btn_equip");
    play->WaitUntil(kind, [&] { return figure(kind) && figure(kind)->actor->IsVisible(); });
    EXPECT_LT((figure(kind)->Position() - AgentOf(client.PlayerHandle).Position()).Length(), 5);
    play->Run(1);
  }
  // Then it carries him, and isn't there twice.
  const auto& donkey = client.FamilyData->FamilyCompanions[0];
  const auto screen = Partners("Companion");
  popups.Take();
  screen.Click("Ride");
  play->WaitUntil("ride", [&] { return donkey->IsRide() && !figure("Companion"); });
  play->Run(1);
  EXPECT_EQ(popups.Take(), "");  // it hasn't left
  screen.Click("Dismount");
  play->WaitUntil("end of the ride", [&] { return donkey->EStatus() == ClientLib::CompanionInstance::ECompanionStatus::None; });
  Partners("Vidaru").Click("btn_unEquip");
  play->WaitUntil("farewell", [&] { return !figure("Vidaru"); });
}

TEST_F(PartnerScreenTest, AFellowLearnsWhatTheHeroKnows) {
  Begin({{10111, 3}});
  auto screen = Partners("Fellow>Shieldbearer");
  screen.Click("btn_FellowLevelUp");
  screen.Row("icon_recipe").Click("Select");
  EXPECT_EQ(popups.Take(), "Your fellow can't take that much now. [OK]\n");

  Begin({{10111, 3}, {10141, 2}}, 350);
  screen = Partners("Fellow>Shieldbearer");
  screen.Click("btn_FellowLevelUp");
  screen.Row("icon_recipe").Click("Select");
  EXPECT_TRUE(Reads(screen, {"Lv.1  →  Lv.2", "Health   150   →   [FFD000]200[-]"}));
  screen.Click("Levelup");
  const auto fellow = client.FamilyData->Fellows->GetFellowData(10101);
  play->WaitUntil("his level", [&] { return fellow->Level() == 2; });
  play->Run(1.5);
  EXPECT_TRUE(Reads(screen, {"[Health] 200 ([FFD000]+50[-])", "Lv.2"}));
  screen.Click("Cover");

  screen.Click("btn_RankUp");
  const auto question = Find("LevelUpResultPopup");
  EXPECT_TRUE(Reads(question, {"Rank.1", "Rank.2", "(New) Years of practice", "2/2"}));
  question.Click("Yes");
  play->WaitUntil("his rank", [&] { return fellow->Rank() == 2; });
  play->Run(0.5);
  EXPECT_TRUE(Reads(screen, {"Accuracy +3", "[FF4545]0[-]/5"}));
  screen.Click("Cover");

  screen.Click("btn_equip");
  EXPECT_EQ(popups.Take(), "Call this fellow? Whoever is with you goes home. It takes 10 stamina. [Cancel] [Call]\n");
  popups.Press("Call");
  play->WaitUntil("the fellow", [&] { return fellow->Equip(); });
  EXPECT_EQ(popups.Take(), "Shieldbearer is at your side now.\n");

  // The balloon over his head leads to what he wishes for.
  UIGlobal::CloseAllUI();
  AgentOf(fellow->FOHandle);
  const std::string wish = Format("UISlot_Emoticon>Fellow>ExperienceUp>{0}", fellow->FOHandle);
  EXPECT_TRUE(Reads(Partners(wish.c_str()), {"Shieldbearer", "Level up", "icon_recipe 2"}));
}

// His abilities help him there, too.
TEST_F(PartnerScreenTest, AFellowIsAsStrongAsHisPageSays) {
  constexpr int32_t kWat = 28001, kYlva = 28003;
  play.Service->With("me", [&](LocalServices::Account& account) {
    account.Family.FamilyFellows = {{.ClassId = kWat, .Level = 1, .Rank = 1, .Stamina = 100},
                                    {.ClassId = kYlva, .Level = 3, .Rank = 2, .Stamina = 100}};
  });
  Begin({});
  EXPECT_TRUE(Reads(Partners("Fellow>Wat"), {"Health 173"}));
  const auto& fellows = *client.FamilyData->Fellows;
  const auto& engine = static_cast<const ZoneServerLib::GameEngine&>(*client.LocalServer()->GetEngine());
  for (const int32_t id : {kWat, kYlva}) {
    ReqFellowSummon(client, id);
    play->WaitUntil("fellow", [&] { return fellows.EquipFellowId() == id && fellows.EquipFellowHandle() != 0; });
    const auto inField = engine.ClientMng().Clients()[0]->Player()->CurrentMap()->GetFieldObject(fellows.EquipFellowHandle());
    ASSERT_TRUE(inField);
    for (const char* stat : {"MaxHP", "AttackPower", "Defense", "Accuracy", "Dodge", "CriticalHit"})
      // The page rounds up after each talent, the field once.
      EXPECT_NEAR(*fellows.GetFellowData(id)->Status.Find(stat), inField->Get(Sym(stat)), 1) << id << " " << stat;
    play->Run(1);
  }
}

TEST_F(PartnerScreenTest, ATiredFellowEats) {
  play.Service->With("me", [&](LocalServices::Account& account) { account.Family.FamilyFellows.At(0).Stamina = 5; });
  Begin({{10101, 2}});
  const auto screen = Partners("Fellow");
  screen.Click("btn_equip");
  popups.Take();
  popups.Press("Call");
  play->Run(1);
  EXPECT_EQ(popups.Take(), "Your fellow is too tired. A rest or something to eat helps. [OK]\n");
  screen.Click("Stamina");
  EXPECT_TRUE(Reads(screen, {"5/100", "100[-]/100"}));
  screen.Row("icon_box").Click("Select");
  EXPECT_TRUE(Reads(screen, {"65[-]/100"}));
  screen.Click("btn_stamina");
  EXPECT_EQ(popups.Take(), "+60 stamina\n");
  play->WaitUntil("his strength", [&] { return client.FamilyData->Fellows->GetFellowData(10101)->Stamina() == 65; });
  play->Run(0.6);
  // Only as much as he can take.
  screen.Row("icon_box").Click("Select");
  screen.Click("btn_stamina");
  EXPECT_EQ(popups.Take(), "+35 stamina\n");
}

TEST_F(PartnerScreenTest, AKindThatTheFamilyDoesntKnowStaysClosed) {
  Begin({});
  const auto screen = Partners("Vidaru");
  client.FamilyData->Set("Unlock_Partner", 0);
  for (int i = 0; i < 2; ++i) {
    screen.Row("Fellows").Click("Tab");
    EXPECT_EQ(popups.Take(), "You can't do that right now.\n");
  }
  screen.Click("btn_equip");
  play->WaitUntil("the kupole", [&] { return client.Player->EquipVidaruId == 10101; });
  play->Run(1);
  EXPECT_TRUE(Reads(screen, {"Vakarine", "Send away"}));
}

}  // namespace
