#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "rules/ServiceCommon/DropInfo.h"
#include "tests/support/Tables.h"

using namespace ServiceCommon;
using Tests::Tables;

namespace {

TEST(DropInfo, TellsWhereThingsAre) {
  Tables tables{
      R"(<idspace id="Zone"><class ClassId="1" ClassName="Field" Name="The Field"/><class ClassId="2" ClassName="Town"/>
        <class ClassId="3" ClassName="Void"/></idspace>)",
      R"(<idspace id="Field"><category name="Npc"><class ClassId="1" ClassName="a" SpawnClassName="Wolf" Level="4"/>
        <class ClassId="2" ClassName="b" SpawnClassName="Wolf" Level="9"/><class ClassId="3" ClassName="c" SpawnClassName="Hare"/>
        </category><category name="CollectingResource"><class ClassId="4" ClassName="d" SpawnClassName="Bush"/></category></idspace>)",
      R"(<idspace id="Town"><category name="StaticNpc"><class ClassId="1" ClassName="a" SpawnClassName="Bob"/></category></idspace>)",
      R"(<idspace id="Dungeon"><class ClassId="1" ClassName="Cave" GenTable="CaveGen" DungeonReward="CaveReward"/></idspace>)",
      R"(<idspace id="CaveGen"><category name="Npc"><class ClassId="1" ClassName="a" SpawnClassName="Wolf" Level="30"/></category>
        <category name="StaticNpc"><class ClassId="2" ClassName="b" MonsterName="Wolf" MissionLevel="31"/>
        <class ClassId="3" ClassName="c" MonsterName="Guard" MissionLevel="5"/></category></idspace>)",
      R"(<idspace id="DungeonRewards"><class ClassId="1" ClassName="CaveReward" RewardItemCategory="Gems" FirstClearRewardItem="{Ring:1}"/></idspace>)",
      R"(<idspace id="DungeonRewardsCategory"><category name="Gems"><class ClassId="1" ClassName="g" RewardClassName="{Ruby;Opal}"/></category></idspace>)",
      R"(<idspace id="Npc"><class ClassId="1" ClassName="Wolf" Name="A Wolf" DropItemName="{Fang;Fur;Fang}" DropItemNameRate="{1;2;1}"/>
        <class ClassId="2" ClassName="Hare" Name="A Hare" Level="2" DropItemName="{0;Fur}"/><class ClassId="3" ClassName="Ghost" Name="x" DropItemName="{Fur}"/>
        <class ClassId="4" ClassName="Guard" Name="g" DropItemName="{Fur}"/></idspace>)",
      R"(<idspace id="CollectingResource"><class ClassId="1" ClassName="Bush" DropItem="{Berry:1}"/></idspace>)",
      R"(<idspace id="Item"><class ClassId="1" ClassName="Fang" Name="Fang"/><class ClassId="2" ClassName="Fur" Name="Fur" ObtainPlace="{GuildShop}"/>
        <class ClassId="3" ClassName="Ruby" Name="Ruby" ObtainPlace="{CraftShop;Shop_Normal}"/><class ClassId="4" ClassName="Ring" Name="Ring"/>
        <class ClassId="5" ClassName="Berry" Name="Berry" ObtainPlace="{CraftShop}"/><class ClassId="6" ClassName="Nameless"/></idspace>)"};
  DropInfo::InitDropInfo();

  const auto rows = [](const char* table, std::initializer_list<const char*> columns) {
    std::string text;
    for (const auto row : IES::IESTableManager::GetTable(table)->Rows()) {
      text += row->ClassName();
      for (const char* column : columns) text += " " + std::string(row->GetString(column));
      text += "\n";
    }
    IES::IESTableManager::Drop(table);
    return text;
  };
  EXPECT_EQ(rows("MonsterInfo", {"Level", "Zone", "Dungeon", "DropItems", "DropRateList"}),
            "Wolf 31 {Field} {Cave;Cave} {Fang;Fur;Fang} {1;2;1}\n"
            "Hare 2 {Field} {} {} {}\n"
            "Guard 5 {} {Cave} {Fur} \n");
  EXPECT_EQ(rows("ItemInfo", {"DropMonsters", "DropDungeon", "DropCollecting", "DropShop", "DropCraft"}),
            "Fang {Wolf;Wolf} {} {} False False\n"
            "Fur {Wolf} {} {} False False\n"
            "Ruby {} {Cave} {} True True\n"
            "Ring {} {Cave} {} False False\n"
            "Berry {} {} {Bush} False True\n");
  EXPECT_EQ(rows("ZoneInfo", {"Name", "Level", "MonList", "NpcList", "CollectingList"}),
            "Field The Field 4 {Wolf,Hare}  {Bush}\n"
            "Town  1  {Bob} \n");
}

TEST(DropInfo, IsWrittenAsTableFiles) {
  Tables tables{
      R"(<idspace id="Zone"><class ClassId="1" ClassName="Field" Name="The Field"/></idspace>)",
      R"(<idspace id="Field"><category name="Npc"><class ClassId="1" ClassName="a" SpawnClassName="Wolf"/></category></idspace>)"};
  namespace fs = std::filesystem;
  const fs::path home = fs::current_path(), folder = fs::temp_directory_path() / ("drops" + std::to_string(getpid()));
  fs::create_directory(folder);
  fs::current_path(folder);
  DropInfo::InitZoneInfo(true);
  IES::IESTableManager::Drop("ZoneInfo");
  EXPECT_TRUE(IES::IESTableManager::Parse("zoneinfo.xml"));
  fs::current_path(home);
  fs::remove_all(folder);
  EXPECT_EQ(IES::IESTableManager::GetClass("ZoneInfo", "Field")->GetString("MonList"), "{Wolf}");
  IES::IESTableManager::Drop("ZoneInfo");
}

}  // namespace
