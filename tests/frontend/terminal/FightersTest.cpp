// Beasts and fellows of the sample world, as a hero meets them.
#include <gtest/gtest.h>

#include <set>

#include "base/Format.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "tests/support/Play.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Crafting.h"

namespace {

struct FightersTest : testing::Test {
  Tests::Play play;
  ClientLib::Client& client = play->Client;
  std::set<std::string> skills;  // that somebody has used
  Subscription listening = client.OnPacketReceived.Subscribe([this](const auto& args) {
    const auto* skill = dynamic_cast<const Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED*>(args.Packet.get());
    if (const auto row = skill ? IES::IESTableManager::GetClass("Skill", skill->SkillDataClassId) : nullptr)
      skills.emplace(row->ClassName().view());
  });

  FightersTest() {
    play->EnterField(play->Login(play.Service->Url(), "operator", "Rovers", "Hero"));
    Order("nodie");
    Order("removefieldobject all");
  }
  void Order(const Str& command) {
    ReqZoneChat(client, 0, Format("@@{0}", command));
    play->Run(.5);
    play->AwaitServices();
  }
};

TEST_F(FightersTest, BeastsNoticeWhoComesNearAndUseAllTheirSkills) {
  const struct {
    const char* Beast;
    std::set<std::string> Skills;
  } cases[] = {{"MotherOfWolves", {"MotherBite", "LongPounce"}},
               {"AuntieSnap", {"SnapSpit", "SnapPool"}},
               {"NightcapGiant", {"TurnOver", "Kick"}},
               {"StoryGrum", {"TurnOver", "Kick"}},
               {"TowerLord", {"MotherBite", "Pounce"}},
               {"Weaver", {"Web", "Bite"}},
               {"LadyLace", {"Web", "Bite"}},
               {"OldWhitepaw", {"Pounce", "Bite"}},
               {"PassGuard", {"StoneMoss", "Bite"}}};
  for (const auto& [beast, wanted] : cases) {
    skills.clear();
    const auto place = client.Player->Position() + Util::Vec2{4, 0};
    Order(Format("spawnnpcat {0} ({1},{2})", beast, place.X, place.Y));
    for (int32_t i = 0; i < 40 && skills != wanted; ++i) play->Run(.5);
    EXPECT_EQ(skills, wanted) << beast;
    Order("removefieldobject all");
  }
}

TEST_F(FightersTest, FellowsFightWithoutPauseAndHelpTheHero) {
  const auto& fellows = *client.FamilyData->Fellows;
  const struct {
    const char *Fellow, *Buff;  // what the hero has of it
  } cases[] = {{"Bowman", ""}, {"Ylva", ""}, {"Herbalist", "AttackUp"}, {"Tadas", "AttackUp"}};
  for (const auto& [name, buff] : cases) {
    const int32_t id = IES::IESTableManager::GetClass("Fellow", name)->ClassId();
    if (!fellows.All().contains(id)) Order(Format("fellowadd {0}", id));
    play->WaitUntil("fellow", [&] { return ReqFellowSummon(client, id) || fellows.EquipFellowId() == id; });
    play->WaitUntil("fellow at the hero's side", [&] { return client.GetFieldObject(fellows.EquipFellowHandle()) != nullptr; });
    const auto place = client.Player->Position() + Util::Vec2{3, 0};
    Order(Format("spawnnpcat StrawDummy ({0},{1})", place.X, place.Y));
    client.AutoPlay->Mode(ClientLib::PlayerAutoMode::AutoCombat);
    int32_t blows = 0;
    const auto counting = client.OnPacketReceived.Subscribe([&](const auto& args) {
      const auto* blow = dynamic_cast<const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
      blows += blow && blow->attackerHandle == fellows.EquipFellowHandle() && blow->damage > 0;
    });
    bool isHelped = !*buff;
    for (int32_t i = 0; i < 60; ++i) {
      play->Run(.5);
      isHelped |= client.Player->HasBuff(buff);
    }
    EXPECT_GT(blows, 15) << name << " in half a minute";
    EXPECT_TRUE(isHelped) << name;
    client.AutoPlay->Stop();
    Order("removefieldobject all");
  }
}

TEST_F(FightersTest, ASkillThatIsHeldInTheMiddleOfABlowComesAfterIt) {
  using GameCommon::ButtonType;
  constexpr auto kTouch = ClientLib::VirtualInput::InputMode::TouchMode;
  const auto place = client.Player->Position() + Util::Vec2{2, 0};
  Order(Format("spawnnpcat StrawDummy ({0},{1})", place.X, place.Y));
  const auto dummy = play->Nearest([](const ClientLib::FieldObject& fo) { return fo.ClassName() == "StrawDummy"; });
  ASSERT_TRUE(dummy);
  client.PlayerAutoCombatSetting->EnableGroundSkillAutoMode = false;
  for (const char* aim : {"target", "ground"}) {
    client.SkillManager->FindSkillByClassName("Smash")->ActiveCondition = aim;
    ClickOnTarget(client, dummy);  // he strikes it again and again
    play->Run(3);
    for (int32_t i = 0; i < 10; ++i) {
      play->Run(4 + i * 0.13);
      skills.clear();
      for (const double end = client.Clock->Now() + 1.2; client.Clock->Now() < end; play->Frame())
        client.VirtualPlayerInput->SetButtonPressed(ButtonType::Skill1, true, kTouch);  // as its button does
      client.VirtualPlayerInput->SetButtonPressed(ButtonType::Skill1, false, kTouch);
      play->Run(2.5);
      EXPECT_TRUE(skills.contains("Smash")) << aim << ' ' << i;
    }
  }
}

TEST_F(FightersTest, AWideSwingStrikesOthersToo) {
  const auto place = client.Player->Position();
  for (const double side : {-1., -.5, 0., .5, 1.}) Order(Format("spawnnpcat StrawDummy ({0},{1})", place.X + 2, place.Y + side));
  std::set<int32_t> struck;
  const auto listening = client.OnPacketReceived.Subscribe([&](const auto& args) {
    const auto* blow = dynamic_cast<const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
    if (blow && blow->attackerHandle == client.PlayerHandle) struck.insert(blow->mainTargetHandle);
  });
  const auto dummy = play->Nearest([](const ClientLib::FieldObject& fo) { return fo.ClassName() == "StrawDummy"; });
  ASSERT_TRUE(dummy);
  const int32_t handle = dummy->Handle, ability = IES::IESTableManager::GetClass("Ability", "WideSwing")->ClassId();
  for (const int32_t level : {0, 3}) {
    if (level > 0) Order(Format("setability {0} {1}", ability, level));
    struck.clear();
    EXPECT_TRUE(play->UseSkill(*client.SkillManager->FindSkillByClassName("Smash"), handle));
    play->Run(6);  // until it can be used again
    EXPECT_EQ(struck.size(), 1 + level);
    EXPECT_TRUE(struck.contains(handle));
  }
}

TEST_F(FightersTest, SomeBlowsAreLucky) {
  Order("setlevel 12");
  Order("createmonster AuntieSnap 12 1");
  int32_t lucky = 0;
  const auto listening = client.OnPacketReceived.Subscribe([&](const auto& args) {
    const auto* blow = dynamic_cast<const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE*>(args.Packet.get());
    lucky +=
        blow && blow->attackerHandle == client.PlayerHandle && (blow->hitType & static_cast<int32_t>(GameCommon::HitType::CRITICAL)) != 0;
  });
  EXPECT_TRUE(play->Fight(play->FindMonster("AuntieSnap")));
  EXPECT_GT(lucky, 0);
}

TEST_F(FightersTest, BeastsLeaveWhatTheyAreKnownFor) {
  Order("setlevel 12");
  Order("fieldmatitemdrop100");  // whatever has any chance falls
  const std::pair<const char*, const char*> cases[] = {{"Snowthrower", "ReinforceMaterial_anvil"},
                                                       {"Sleepless", "EnchantMaterial_piece"},
                                                       {"Magpie", "TranscendenceMaterial_Piece"},
                                                       {"LadyLace", "AbilityLevelUpCost"},
                                                       {"PassGuard", "stoneflower_material_1"}};
  for (const auto& [beast, material] : cases) {
    Order(Format("createmonster {0} 1 1", beast));
    EXPECT_TRUE(play->Fight(play->FindMonster(beast)));
    play->AwaitServices();
    EXPECT_EQ(client.ItemInventory->GetStackCountByClassName(material), 1) << beast;
    Order("removefieldobject all");
  }
  EXPECT_GT(client.ItemInventory->GetStackCountByClassName("MagpieNest"), 0);
}

TEST_F(FightersTest, CardsOfElitesHelpWhoWearsThem) {
  const auto wear = [&](const char* name) {
    Order(Format("createitem {0} 1", IES::IESTableManager::GetClass("Item", name)->ClassId()));
    const auto cloak = client.ItemInventory->FindByClassName("Cloak"), card = client.ItemInventory->FindByClassName(name);
    if (!cloak->Cards.empty())
      play->Obtain("empty socket", &Packet::Message::PKS_ZC_CARD_ITEM_EQUIP_RESULT::Error,
                   [&] { ReqZoneCardUnequip(client, cloak->Handle, cloak->Cards.front().Guid); });
    play->Obtain("card in the cloak", &Packet::Message::PKS_ZC_CARD_ITEM_EQUIP_RESULT::Error,
                 [&] { ReqZoneCardEquip(client, cloak->Handle, card->Handle); });
  };
  const auto value = [&](const char* name) { return client.Player->GetIntOrDefault(name); };
  Order("setlevel 12");
  const int32_t attack = value("AttackPower"), defence = value("Defense");

  // Of the first level: up to two.
  wear("OldWhitepawCard");
  EXPECT_EQ(value("AttackPower"), attack);
  for (const int32_t level : {1, 2, 2}) {
    Order("createmonster test_slime 1 1");
    EXPECT_TRUE(play->Fight(play->FindMonster("test_slime")));
    for (const char* other : {"AttackUp", "Fever"}) Order(Format("removebuffname {0}", other));  // his cry, and what beasts leave
    EXPECT_EQ(value("AttackPower"), attack + 4 * level);
  }
  play->Run(16);
  EXPECT_FALSE(client.Player->HasBuff("SoulAbsorption"));

  // A web ails: the card sews, and rests for the next ones.
  wear("LadyLaceCard");
  Order("createmonster Weaver 1 1");
  const auto isSewn = [&] { return client.Player->HasBuff("Card_Taumas_FieldBoss"); };
  play->WaitUntil("patch", isSewn);
  play->Run(0.3);
  EXPECT_EQ(value("Defense"), defence * 5 / 4);
  const double begin = client.Clock->Now();
  play->WaitUntil("end of the patch", [&] { return !isSewn(); });
  EXPECT_NEAR(client.Clock->Now() - begin, 10, 1);
  play->WaitUntil("next patch", isSewn, 40);
  EXPECT_GE(client.Clock->Now() - begin, 29);  // with the first web after half a minute that meets him
}

TEST_F(FightersTest, SnapflowersThatBurnLeavePoppedSeeds) {
  Order("setlevel 12");
  Order("fieldmatitemdrop100");
  for (const bool burns : {false, true}) {
    Order("createmonster Snapflower 1 1");
    const int32_t flower = play->FindMonster("Snapflower");
    if (burns) Order(Format("addbuff {0} 1 {1}", IES::IESTableManager::GetClass("Buff", "Burning")->ClassId(), flower));
    EXPECT_TRUE(play->Fight(flower));
    play->AwaitServices();
    EXPECT_EQ(client.ItemInventory->GetStackCountByClassName("PoppedSeeds") > 0, burns);
    Order("removefieldobject all");
  }
}

// Sparks and arrows are quick, so that a skill is seldom tapped in vain.
TEST(QuickShots, AreFollowedByASkillThatIsTappedSoonAfterOne) {
  using GameCommon::ButtonType;
  Tests::Play play({}, "Mage");
  ClientLib::Client& client = play->Client;
  play->EnterField(play->Login(play.Service->Url(), "operator", "Rovers", "Hero"));
  std::set<std::string> skills;
  const auto listening = client.OnPacketReceived.Subscribe([&](const auto& args) {
    const auto* skill = dynamic_cast<const Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED*>(args.Packet.get());
    if (skill && skill->ownerHandle == client.PlayerHandle)
      skills.emplace(IES::IESTableManager::GetClass("Skill", skill->SkillDataClassId)->ClassName().view());
  });
  const auto tap = [&](ButtonType button) {
    for (const double end = client.Clock->Now() + .1; client.Clock->Now() < end; play->Frame())
      client.VirtualPlayerInput->SetButtonPressed(button, true, ClientLib::VirtualInput::InputMode::TouchMode);
    client.VirtualPlayerInput->SetButtonPressed(button, false, ClientLib::VirtualInput::InputMode::TouchMode);
  };
  for (const double pause : {.25, .35, .5}) {
    play->Run(6);  // until it can be used again
    skills.clear();
    tap(ButtonType::Attack);
    play->Run(pause);
    tap(ButtonType::Skill1);
    play->Run(1);
    EXPECT_EQ(skills, (std::set<std::string>{"EnergyBolt", "FireBall"})) << pause;
  }
}

}  // namespace
