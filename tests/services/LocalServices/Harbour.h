// A small world whose rows have other names, kinds and combinations than the sample world's.
#pragma once

#include "tests/services/LocalServices/Game.h"

namespace Tests {

// Supplies a complete set of game tables as in-memory text, so that a test can run the local
// services on data it fully controls. The constructor hands the base a list of table names paired
// with XML rows, and the options method takes the base's options and puts a JSON shop listing on
// top. The two halves depend on each other: the shop listing points at rows of the XML tables by
// table name and ClassId, so an edit to either has to keep the other in step. The struct adds no
// data members, and everything it holds lives in the base.
struct Harbour : Data {
  // Tables refer to one another by text, so a renamed row or category must be changed wherever it
  // is quoted. MakeNet, for example, has CraftResult='Nets', which is a category in CraftResult
  // whose one row gives Net. Its materials name Rope twice, 3 and 1, so the recipe lists 4 Rope
  // and 1 Tar in total. Row order, ClassId and Index differ on purpose-relevant rows: in Shelf the
  // first row has Index 3, while Index 1 is Otter. Attributes use single quotes so that the plain
  // literals need no escapes, and a raw literal ends at the first parenthesis followed by a double
  // quote.
  Harbour()
      : Data{{"PC", "<class ClassId='1' ClassName='Whaler' DefaultJob='Deckhand'/>"},
             {"Job", "<class ClassId='1' ClassName='Deckhand'/>"},
             {"Exp",
              "<class ClassId='1' CharExp='100' FamilyExp='100'/><class ClassId='2' CharExp='300' FamilyExp='300'/>"
              "<class ClassId='3' CharExp='600' FamilyExp='600'/><class ClassId='4' CharExp='900' FamilyExp='900'/>"},
             {"Item", R"(
              <class ClassId='1' ClassName='Rope' Group='Material' MaxStackPerSlot='50' SellPrice='3'/>
              <class ClassId='2' ClassName='Tar' Group='Material' MaxStackPerSlot='50'/>
              <class ClassId='3' ClassName='Harpoon' Group='Weapon' RecycleFamilyItem='Pearl:2'/>
              <class ClassId='4' ClassName='Net' Group='Weapon' RecycleItem='Rope:4'/>
              <class ClassId='5' ClassName='Chart' Group='Consume'/>
              <class ClassId='6' ClassName='Crate' Group='Box' MaxStackPerSlot='9' BoxKind='All' ItemBoxGroupAll='Hold'/>
              <class ClassId='7' ClassName='Chest' Group='Consume' BoxKind='Choice' ItemBoxGroupChoice='Shelf' ItemBoxGroupChoiceCount='2'/>
              <class ClassId='8' ClassName='Bottle' Group='Box' MaxStackPerSlot='9' BoxKind='Probability' ItemBoxGroupProbability='Letter'/>)"},
             {"FamilyItem", R"(
              <class ClassId='1' ClassName='Pearl' EnableSell='true' SellPrice='7'/>
              <class ClassId='2' ClassName='Shell' RecycleFamilyItem='Pearl:2'/>
              <class ClassId='3' ClassName='Medal'/><class ClassId='4' ClassName='Laurel'/><class ClassId='5' ClassName='TideKey'/>)"},
             {"ItemBoxGroupAll", R"(<category name='Hold'>
              <class ClassId='1' Index='1' RewardType='Item' RewardClassName='Tar'/>
              <class ClassId='2' Index='2' RewardType='Item' RewardClassName='Chart'/>
              <class ClassId='3' Index='3' RewardType='FamilyItem' RewardClassName='TideKey' RewardCount='2'/></category>)"},
             {"ItemBoxGroupChoice", R"(<category name='Shelf'>
              <class ClassId='1' Index='3' RewardType='GameMoney' RewardCount='40'/>
              <class ClassId='2' Index='1' RewardType='Companion' RewardClassName='Otter'/>
              <class ClassId='3' Index='2' RewardType='BonusTP' RewardCount='6'/></category>)"},
             {"ItemBoxGroupProbability", R"(<category name='Letter'>
              <class ClassId='1' Index='1' RewardType='Vidaru' RewardClassName='Siren'/></category>)"},
             {"CraftAcquisition", "<class ClassId='1' ClassName='KeyItem' AbleToCraft='true'/>"},
             {"CraftCategory", R"(<category name='Crafts'><class ClassId='1' ClassName='Ropework' Type='KeyItem' Value='Chart'/>
              <class ClassId='2' ClassName='Cooking'/><class ClassId='3' ClassName='Carving' Type='DistrictObj' Value='Figurehead'/>
              <class ClassId='4' ClassName='Knots' Type='Quest' Value='Calm'/></category>)"},
             {"StaticNpc", "<class ClassId='1' ClassName='Figurehead' RewardItem='Chart' RewardFamilyItems='Pearl:2'/>"},
             {"Craft", R"(<category name='Ropework'>
              <class ClassId='1' ClassName='MakeNet' CraftResult='Nets' Material1='Rope' Material1Count='3' Material2='Tar' Material2Count='1'
                Material3='Rope' Material3Count='1' CostGameMoney='15'/></category>)"},
             {"CraftResult", "<category name='Nets'><class ClassId='1' RewardClassName='Net' Probability='10000'/></category>"},
             {"Furniture", R"(
              <category name='Furniture'><class ClassId='1' ClassName='Hammock' CostTP='10' LimitCount='5'/>
              <class ClassId='2' ClassName='Lantern' CostTP='5' LimitCount='5'/></category>
              <category name='Facility'><class ClassId='3' ClassName='Pier' Level='Pier' Task='{1,2}' FacilityType='Task'/></category>
              <category name='Product'><class ClassId='4' ClassName='OysterBed' Level='OysterBed'/></category>)"},
             {"Furniture_Level", R"(
              <category name='Pier'><class ClassId='1' Condition='1' MaxSlotCount='1'/></category>
              <category name='OysterBed'><class ClassId='2' Condition='1' RewardFamilyItem='2' MaxReward='6' RewardTime='1'/></category>)"},
             {"Furniture_Shop", R"(<class ClassId='1' ClassName='Cabin' Activated='true' Goods='{Hammock:2,Lantern}' DiscountRate='15'
              PurchaseLimitCount='1'/>)"},
             {"Task", R"(<class ClassId='1' ClassName='Diving' NeedCount='1' CharLimitLevel='1' ReqFamilyItem='{Pearl,Shell:2}'
              RewardGroup='Depths'/><class ClassId='2' ClassName='Salvage' NeedCount='1' CharLimitLevel='5' RewardGroup='Depths'/>)"},
             {"TaskReward", "<category name='Depths'><class ClassId='1' Condition='1' RewardFamilyItems='{Pearl:4,Laurel}'/></category>"},
             {"Fellow", R"(<class ClassId='1' ClassName='Marlow' RankUpCategory='Crew' MaxStamina='30'/>
              <class ClassId='2' ClassName='Quill' RankUpCategory='Crew' MaxStamina='20'/>)"},
             {"FellowRankUp", R"(<category name='Crew'><class ClassId='1' Rank='1' CostItem='Medal:2'/>
              <class ClassId='2' Rank='2' CostItem='Laurel'/><class ClassId='3' Rank='3'/></category>)"},
             {"Vidaru", "<class ClassId='1' ClassName='Siren' Grade='4'/><class ClassId='2' ClassName='Selkie' Grade='4'/>"},
             {"Grade", "<class ClassId='4' ClassName='Grade4'/>"},
             {"VidaruRankUp", R"(<class ClassId='9' ClassName='MaxRank' Value='3'/><category name='Grade4'>
              <class ClassId='2' Rank='2' CostFamilyItem='Laurel:3'/><class ClassId='3' Rank='3' CostFamilyItem='Medal'/></category>)"},
             {"Companion", "<class ClassId='1' ClassName='Otter'/>"},
             {"FamilyBuff", "<class ClassId='1' ClassName='FairWind'/>"},
             {"CharacterTitle", "<class ClassId='1' ClassName='Captain'/>"},
             {"Unlock", "<class ClassId='1' ClassName='Unlock_Lighthouse'/>"},
             {"GachaScheduling", R"(<class ClassId='1' ClassName='Dredging' GachaType='LootBox'/>
              <class ClassId='2' ClassName='Taverns' GachaType='FellowBox'/><class ClassId='3' ClassName='Reefs' GachaType='VidaruBox' PickUpClassName='Wanted'/>
              <class ClassId='4' ClassName='Wrecks' GachaType='LootBox' OpenDateTime='2020-01-01' CloseDateTime='2020-02-01'/>)"},
             {"GachaDropTable", R"(
              <category name='Silt'><class ClassId='1' IdSpace='Item' TargetClassName='Tar' ItemId='2' Index='4' Rate='100'/></category>
              <category name='Gold'><class ClassId='2' IdSpace='Item' TargetClassName='Harpoon' ItemId='3' Index='1' Rate='100'/></category>
              <category name='Regulars'><class ClassId='3' IdSpace='Fellow' TargetClassName='Quill' Rate='100'/></category>
              <category name='Deep'><class ClassId='4' IdSpace='Vidaru' TargetClassName='Selkie' Rate='100'/></category>)"},
             {"LootBox", R"(
              <category name='Dredging'><class ClassId='1' ClassName='Dredge' CostType='GameMoney' CostGameMoney='30' LootBoxCount='2'
                LootBoxGroupCategory='Silt' BonusCount='1' BonusGroupCategory='Gold'/>
              <class ClassId='2' ClassName='Sieve' CostType='TP' CostTP='9' LootBoxCount='1' LootBoxGroupCategory='Gold'
                CheckFamilyBuffName='FairWind'/></category>
              <category name='Wrecks'><class ClassId='3' ClassName='Wreck' CostType='GameMoney' CostGameMoney='1' LootBoxCount='1'
                LootBoxGroupCategory='Gold'/></category>)"},
             {"FellowBox",
              R"(<category name='Taverns'><class ClassId='1' ClassName='Tavern' CostType='ITEM' CostFamilyItem='Shell:5' Count='2'
              GroupCategory='Regulars'/></category>)"},
             {"VidaruBox", R"(<category name='Reefs'><class ClassId='1' ClassName='Reef' CostType='TP' CostTP='12' Count='1'
              VidaruBoxGroupCategory='Deep'/></category>)"},
             {"PickUpGroupCategory", R"(<category name='Wanted'><class ClassId='8' Name='Selkie' Type='Vidaru' CostFamilyItem='Pearl:4'/>
              </category>)"},
             {"Package", R"(<class ClassId='1' ClassName='Voyage' Type='BattlePass' Source='Ports'/>
              <class ClassId='2' ClassName='Tailwind' Buff='FairWind' BundleTypeList='{Item,Vidaru}' BundleList='{Rope:5,Selkie}'/>)"},
             {"LevelUpPackage", R"(<category name='Ports'>
              <class ClassId='1' Level='1' RewardGameMoney='20' RewardItem='{Harpoon,Rope:3}'/>
              <class ClassId='2' Level='3' RewardBonusTP='8'/></category>)"},
             {"Quest", R"(
              <class ClassId='1' ClassName='Storm' RewardItem='{Tar:2,Chart}' RewardItem_Whaler='Rope:2' RewardItem_Cook='Rope:9'
                RewardFamilyItems='{Pearl,Shell:3}' RewardGameMoney='10'/>
              <class ClassId='2' ClassName='Calm' RewardCraft='{Cooking}' RewardFamilyProperty='Unlock_Lighthouse' RewardBonusTP='4'
                RewardExp='50'/>
              <class ClassId='4' ClassName='Drift' RewardGameMoney='105' RewardItem='Rope:4'/>
              <category name='Quest_Main_Bay'><class ClassId='5' ClassName='Customs' MainQuest='true' RewardUnlock='{Unlock_Lighthouse:1}'/>
              <class ClassId='3' ClassName='Landfall' MainQuest='true' NextProgressChecker='Customs' RewardQuestClear='{Drift}'
                RewardGameMoney='1'/></category>)"},
             {"DungeonCategory", R"(<class ClassId='1' ClassName='Caves' EnterType='LimitTicket' MaxFee='5' CostItem='TideKey'/>
              <class ClassId='2' ClassName='Regattas' EnterType='NoLimit' OpenDateTime='2020-01-01' CloseDateTime='2020-02-01'/>)"},
             {"Dungeon", R"(<category name='Caves'><class ClassId='1' ClassName='SeaCave' DungeonReward='Treasure'/>
              <class ClassId='2' ClassName='DeepCave' DungeonReward='Treasure'/>
              <class ClassId='4' ClassName='SundayCave' DungeonReward='Treasure'/></category>
              <category name='Regattas'><class ClassId='3' ClassName='Regatta' DungeonReward='Treasure'/></category>)"},
             {"DungeonEntranceInfo",
              R"(<category name='Caves'><class ClassId='1' ClassName='SeaCave'/><class ClassId='2' ClassName='DeepCave'
                DailyOpenTime='22:00' DailyCloseTime='23:00'/><class ClassId='4' ClassName='SundayCave' DayoftheWeek='Sunday'/></category>
             <category name='Regattas'><class ClassId='3' ClassName='Regatta'/></category>)"},
             {"DungeonRewards", R"(<class ClassId='1' ClassName='Treasure' FirstClearRewardItem='{Harpoon,Tar:2}' HostItem='Rope'
              RewardGameMoney='25' RewardExp='60' RewardFamilyItems='{Shell}' RewardItemCategory='Spoils'/>)"},
             {"DungeonRewardsCategory", R"(<category name='Spoils'>
              <class ClassId='1' RewardType='Item' RewardClassName='{Net}' RewardCount='1' Rank='1'/>
              <class ClassId='2' RewardType='Item' RewardClassName='{Rope,Tar}' RewardCount='3' Rank='3'/>
              <class ClassId='3' RewardType='Item' RewardClassName='Rope' RewardCount='4' Rank='3'/></category>)"},
             {"Achievement", "<class ClassId='1' ClassName='Sailing' SourceType='CharProperty' SourceValue='Level' CheckType='Max'/>"},
             {"AchievementReward", R"(<category name='Sailing'><class ClassId='1' Level='1' Value='2' FamilyPoint='15' RewardBonusTP='3'
              CharacterTitle='Captain' RewardFamilyItems='{Shell:2}'/><class ClassId='2' Level='2' Value='9' FamilyPoint='99'/></category>)"},
             {"FieldAchievement", R"(<category name='bay'><class ClassId='1' ClassName='SeeTheBay' Type='MapFog' RewardBonusTP='2'
              RewardGameMoney='30' RewardCraft='{Ropework,Cooking}' RewardItem='{Rope,Net}' RewardFurniture='Lantern:2'/></category>)"},
             {"RankingCategory",
              R"(<class ClassId='5' ClassName='MasterAchievementPoint' Events='{Period}' Days='30' StartTime='06:00' EndTime='20:00'/>
              <class ClassId='6' ClassName='Regatta' Events='{Period}' Days='3' StartTime='06:00:00' EndTime='20:00:00'/>)"},
             {"Ranking", R"(<category name='MasterAchievementPoint'>
              <class ClassId='1' SeasonIdx='4' SeasonName='Monsoon' StartDate='2026-03-01' MasterAchievementSeasonCategory='Monsoon'/></category>
              <category name='Regatta'><class ClassId='2' SeasonIdx='7' SeasonName='Spring' StartDate='2026-03-01' PeriodReward='Cup'/>
              </category>)"},
             {"RankingRewards", R"(<category name='Cup'><subcategory name='Season'>
              <class ClassId='1' MinRanking='1' MaxRanking='1' RewardItem='{Rope:10,Harpoon}'/>
              <class ClassId='2' MinRanking='1' MaxRanking='10' RewardItem='{Rope:2}'/></subcategory></category>)"},
             {"MasterAchievement", "<class ClassId='1' ClassName='BeastKill'/>"},
             {"MasterAchievementSeason", R"(<category name='Monsoon'>
              <class ClassId='1' MasterAchievementName='BeastKill' RewardCategory='Whaling'/></category>)"},
             {"MasterAchievementReward", R"(<category name='Whaling'><class ClassId='1' Index='1' Count='8' RewardRankPoint='2'
              RewardFamilyItems='{Medal:2,Pearl}' RewardItems='{Tar,Harpoon}' RewardGameMoney='11' RewardBonusTP='1'/></category>)"},
             {"DailyQuest", "<class ClassId='1' ClassName='DungeonClear' MaxCount='2'/><class ClassId='2' ClassName='TotalCount'/>"},
             {"DailyQuestReward",
              R"(<category name='DungeonClear'><class ClassId='1' RewardItems='{Tar:2}' RewardGameMoney='12'/></category>
              <category name='TotalCount'><class ClassId='2' ClearCount='1:1' RewardItems='{Rope,Crate}'/></category>)"},
             {"DailyEvents",
              R"(<class ClassId='1' ClassName='Ebb' Activate='True' EventType='Period' RewardType='Rotate' RewardCategory='Tides'
              StartDateTime='2020-01-01 00:00:00'/>)"},
             {"DailyEventsRewards",
              "<category name='Tides'><class ClassId='1' ItemReward='Chart'/><class ClassId='2' ItemReward='Rope:2'/></category>"},
             {"RestPointReward", R"(<class ClassId='1' UsePoint='10' Type='Silver' RewardValue='25'/>
              <class ClassId='2' UsePoint='15' Type='FamilyItem' RewardValue='Laurel'/>
              <class ClassId='3' UsePoint='50' Type='GameMoney' RewardValue='999'/>)"},
             {"Guild",
              "<category name='LevelPerInform'><class ClassId='1' ClassName='Level1' MaxMemberCount='3' MaxDonationPoint='500' "
              "LevelUpPriceGameMoney='100'/>"
              "<class ClassId='2' ClassName='Level2' MaxMemberCount='5' MaxDonationPoint='500' Last='true'/></category>"},
             {"GuildShop", R"(<category name='Member_Item'>
              <class ClassId='1' ClassName='Lamp' TradeName='Tar' CostGuildSymbol='2' CostGameMoney='5' GuildLevel='1'/>
              <class ClassId='2' ClassName='Anchor' TradeName='Harpoon' CostGuildSymbol='1' GuildLevel='2'/></category>
              <category name='Master_Item'><class ClassId='3' ClassName='Sail' TradeName='Chart' CostGameMoney='40' GuildLevel='1'/></category>)"}} {
  }

  // The return type is written out in full because inside this struct the bare name Options means
  // the method. This declaration also hides the base's method of the same name, so call it on a
  // Harbour object: if the base version is not virtual, a call through a Data reference yields
  // options without the listing set here. It is const and leaves the tables alone, so it can be
  // called repeatedly, with each call building its result afresh from the base.
  LocalServices::WebGameServer::Options Options() const {
    // The Data:: qualifier is needed, since an unqualified call would find this same method and
    // recurse without end. Starting from the base's result keeps every other setting it fills in,
    // so only the shop differs. Because auto drops references, options is a separate local object,
    // and the assignment below changes that object and not something owned by the base.
    auto options = Data::Options();
    // Replaces the whole listing the base may have set; nothing is merged. Idspace names a table
    // and ClassId a row in it, so ShopId 3 sells Item 6, the Crate, for 8 GameMoney, and ShopId 9
    // offers Item 2, Tar, with a restricted stock of 4. Renumbering a row above would make an
    // entry quietly point at different goods. CostType decides which price fields accompany it:
    // CostTp, CostGameMoney, or a CostFamilyItemName with its count, as in ShopId 2, where
    // Tailwind costs 3 Pearl. Note the spelling CostTp here against CostTP in the XML tables.
    options.Shop = R"([
      {"Category": "Quay", "ShopId": 1, "Idspace": "Package", "ClassId": 1, "CostType": "TP", "CostTp": 20, "IsPurchaseCashTP": true},
      {"Category": "Quay", "ShopId": 2, "Idspace": "Package", "ClassId": 2, "CostType": "FamilyItem", "CostFamilyItemName": "Pearl",
       "CostFamilyItemCount": 3},
      {"Category": "Quay", "ShopId": 3, "Idspace": "Item", "ClassId": 6, "CostType": "GameMoney", "CostGameMoney": 8},
      {"Category": "Quay", "ShopId": 4, "Idspace": "FamilyItem", "ClassId": 5, "CostType": "TP", "CostTp": 6},
      {"Category": "Quay", "ShopId": 5, "Idspace": "Companion", "ClassId": 1, "CostType": "GameMoney", "CostGameMoney": 60},
      {"Category": "Quay", "ShopId": 6, "Idspace": "Fellow", "ClassId": 1, "CostType": "FamilyItem", "CostFamilyItemName": "Medal",
       "CostFamilyItemCount": 2},
      {"Category": "Quay", "ShopId": 7, "Idspace": "Furniture", "ClassId": 2, "CostType": "GameMoney", "CostGameMoney": 10},
      {"Category": "Quay", "ShopId": 8, "Idspace": "CharacterTitle", "ClassId": 1, "CostType": "TP", "CostTp": 1},
      {"Category": "Quay", "ShopId": 9, "Idspace": "Item", "ClassId": 2, "CostType": "GameMoney", "CostGameMoney": 1,
       "IsPurchaseRestrict": true, "RestrictedStockCount": 4}])";
    // Returned by value, so the caller owns the result and can replace its Shop or other settings
    // for one test without altering this object or what a later call returns.
    return options;
  }
};

}  // namespace Tests
