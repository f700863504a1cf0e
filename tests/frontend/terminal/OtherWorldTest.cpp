// What the rows of another world promise, as client, zone and service know it once it has come.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/SkillManager.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Holdings.h"
#include "tests/support/Holdings.h"

namespace {

// The sample world with more rows.
struct OtherWorld {
  const std::filesystem::path Root = std::filesystem::temp_directory_path() / ("harbour" + std::to_string(getpid())),
                              Tables = Root / "harbour/load_when_boot/ies";
  OtherWorld() {
    std::filesystem::create_directories(Tables);
    for (const auto& part : std::filesystem::directory_iterator(std::string(ProjectDir) + "/content"))
      std::filesystem::create_symlink(part.path(), Root / part.path().filename());
  }
  ~OtherWorld() { std::filesystem::remove_all(Root); }
  void Write(const std::string& table, const char* rows) const {
    std::ofstream(Tables / (table + ".xml")) << "<idspace id=\"" << table << "\">" << rows << "</idspace>";
  }
};

// With some things from a harbour.
struct Harbour : OtherWorld {
  Harbour() {
    Write("Item", R"(<class ClassId="990001" ClassName="Crate" Extend="Box" Name="Crate" ItemBoxGroupAll="Hold"/>
      <class ClassId="990002" ClassName="Harpoon" Extend="ShortSword" Name="Harpoon" RecycleFamilyItem="Pearl:2"/>)");
    Write("FamilyItem", R"(<class ClassId="990001" ClassName="Pearl" Name="Pearl"/>)");
    Write("ItemBoxGroupAll", R"(<category name="Hold">
      <class ClassId="990001" Index="1" RewardType="Item" RewardClassName="Harpoon"/>
      <class ClassId="990002" Index="2" RewardType="FamilyItem" RewardClassName="Pearl" RewardCount="3"/>
      <class ClassId="990003" Index="3" RewardType="Companion" RewardClassName="StriderBird"/>
      <class ClassId="990004" Index="4" RewardType="GameMoney" RewardCount="40"/></category>)");
  }
};

TEST(OtherWorldTest, WhatABoxHoldsIsTheHeros) {
  const Harbour harbour;
  Tests::Play play({}, "Warrior", harbour.Root.string());
  play.Enter();
  play.Service->With("me", [&](LocalServices::Account& account) {
    LocalServices::StoredMail mail;
    mail.Sender = mail.Title = "Harbour", mail.attach = "1:990001";
    play.Service->SendMail(account, mail);
  });
  Terminal::TakeMails(*play);

  auto& items = *play->Client.ItemInventory;
  const auto pearls = [&] { return play->Client.FamilyData->FamilyItems->GetCount(990001); };
  ASSERT_TRUE(items.FindByClassName("Crate"));
  items.UseItemBox(items.FindByClassName("Crate"), {});
  play->WaitUntil("harpoon", [&] { return items.FindByClassName("Harpoon") && pearls() == 3; });
  ReqZoneItemRecycle(play->Client, {{items.FindByClassName("Harpoon")->Handle, 1}});
  play->WaitUntil("pearls of the harpoon", [&] { return !items.FindByClassName("Harpoon") && pearls() == 5; });

  Tests::SaveAll(play);
  const std::string seen = Tests::HoldingsInClient(play);
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play)), "") << "in the zone";
  EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play)), "") << "in the service";
}

// A wrong row counts for nothing, the one beside it as ever, and the hero gets in.
TEST(OtherWorldTest, OneWrongRowShutsNobodyOut) {
  const OtherWorld world;
  world.Write("test_field", R"(<category name="Npc">
    <class ClassId="990001" AnchorList="{c}" ConcurrentLimit="1"/>
    <class ClassId="990002" SpawnClassName="Wolf" AnchorList="{c}" ConcurrentLimit="1" RespawnIntervalRange="soon"/>
    <class ClassId="990003" SpawnClassName="Wolf" AnchorList="{c}" ConcurrentLimit="1" TotalSpawnLimit_Local="few"/>
    <class ClassId="990004" SpawnClassName="Crab" AnchorList="{c}" ConcurrentLimit="1"/>
    <class ClassId="990005" SpawnClassName="Blob" AnchorList="{c}" ConcurrentLimit="1"/></category>)");
  world.Write("test_field_mapfog", R"x(<category name="MapFogData">
    <class ClassId="990001" GroupID="1" CenterPos="(0,0)" Rect="[0,far,3,4]"/></category>)x");
  world.Write("Npc", R"(<class ClassId="990001" ClassName="Crab" Extend="Wolf" Name="Crab" SkillSet="{Mute:1,Bite:1}"/>
    <class ClassId="990002" ClassName="Blob" Extend="Wolf" Name="Blob" BaseDefense="soft"/>)");
  world.Write("Skill", R"(
    <class ClassId="990001" ClassName="Mute" Name="Mute" ActiveType="Shot" ActiveCondition="target"/>
    <class ClassId="990002" ClassName="Nameless" Script="ActiveSkill" ActiveType="Shot" ActiveCondition="target"/>
    <class ClassId="990003" ClassName="Aimless" Name="Aimless" Script="ActiveSkill" ActiveType="Shot"/>
    <class ClassId="990004" ClassName="Idle" Name="Idle" Script="ActiveSkill" ActiveCondition="target"/>
    <class ClassId="990005" ClassName="Odd" Extend="Hit" ActiveType="Shoot"/>
    <class ClassId="990006" ClassName="Late" Extend="Hit" CooldownActivateType="Later"/>
    <class ClassId="990007" ClassName="Wave" Extend="Hit"/>)");
  std::string slots = "<category name=\"Recruit\">";
  for (int32_t id = 990001; const char* skill : {"Mute", "Nameless", "Aimless", "Idle", "Odd", "Late", "Wave"})
    slots += Format("<class ClassId=\"{0}\" ClassName=\"Recruit_{1}\" SkillName=\"{1}\" UnlockJobLv=\"1\"/>", id++, skill);
  slots += R"(<class ClassId="990008" UnlockJobLv="1"/><class ClassId="990009" SkillName="Bite" UnlockJobLv="soon"/></category>)";
  world.Write("SkillSlot", slots.c_str());
  world.Write("Ability", R"(<class ClassId="990001" ClassName="Tide" Name="Tide" Script="AbilityBase"/>)");
  Tests::Play play({}, "Warrior", world.Root.string());
  IES::IESTableManager::GetClass("Stance", "Bare")->RemoveProperty("AnimatorControllerMale");
  const Str hero = play->Login(play.Service->Url(), "me", "Rovers", "Hero");
  play.Service->With("me",
                     [](LocalServices::Account& account) { account.Player().Abilities.Set(990001, {.ClassId = 990001, .Level = 1}); });
  play->EnterField(hero);
  EXPECT_TRUE(play->FindMonster("Crab"));
  EXPECT_TRUE(play->Client.SkillManager->FindSkillByClassName("Wave"));
  EXPECT_FALSE(play->Client.SkillManager->FindSkillByClassName("Late"));
}

TEST(OtherWorldTest, WhoHasNoManaPlaysWithoutIt) {
  Tests::Play play;
  IES::IESTableManager::GetClass("PC", "Warrior")->ReplaceProperty("BaseMaxMP", 0);
  play.Enter();
  EXPECT_EQ(play->Client.Player->MaxMP(), 0);
}

}  // namespace
