// What the rows of another world promise, as client, zone and service know it once it has come.
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/ZoneRequests.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Holdings.h"
#include "tests/support/Holdings.h"

namespace {

// The sample world with some things from a harbour.
struct Harbour {
  const std::filesystem::path Root = std::filesystem::temp_directory_path() / ("harbour" + std::to_string(getpid())),
                              Tables = Root / "harbour/load_when_boot/ies";
  Harbour() {
    std::filesystem::create_directories(Tables);
    for (const auto& part : std::filesystem::directory_iterator(std::string(ProjectDir) + "/content"))
      std::filesystem::create_symlink(part.path(), Root / part.path().filename());
    Write("Item", R"(<class ClassId="990001" ClassName="Crate" Extend="Box" Name="Crate" ItemBoxGroupAll="Hold"/>
      <class ClassId="990002" ClassName="Harpoon" Extend="ShortSword" Name="Harpoon" RecycleFamilyItem="Pearl:2"/>)");
    Write("FamilyItem", R"(<class ClassId="990001" ClassName="Pearl" Name="Pearl"/>)");
    Write("ItemBoxGroupAll", R"(<category name="Hold">
      <class ClassId="990001" Index="1" RewardType="Item" RewardClassName="Harpoon"/>
      <class ClassId="990002" Index="2" RewardType="FamilyItem" RewardClassName="Pearl" RewardCount="3"/>
      <class ClassId="990003" Index="3" RewardType="Companion" RewardClassName="StriderBird"/>
      <class ClassId="990004" Index="4" RewardType="GameMoney" RewardCount="40"/></category>)");
  }
  ~Harbour() { std::filesystem::remove_all(Root); }

 private:
  void Write(const std::string& table, const char* rows) const {
    std::ofstream(Tables / (table + ".xml")) << "<idspace id=\"" << table << "\">" << rows << "</idspace>";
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

}  // namespace
