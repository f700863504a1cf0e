// What the game says of numbers, items and places.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Grades.h"
#include "frontend/rules/Items.h"
#include "frontend/rules/Levels.h"
#include "frontend/rules/Names.h"
#include "frontend/rules/Times.h"
#include "frontend/rules/Voices.h"
#include "frontend/rules/World.h"
#include "services/WebGameService/StoredCharacter.h"
#include "tests/support/LogLines.h"
#include "tests/support/MainScene.h"
#include "tests/support/Screens.h"

namespace {

struct RulesTest : Tests::Screens {
  LogLines log;

  Ptr<IES::IESClass> Row(std::string_view table, std::string_view attributes) {
    return tables.Add(Format("<idspace id='{0}'><class ClassId='1' ClassName='It' {1}/></idspace>", table, attributes))->Rows()[0];
  }
  void AddTexts(std::initializer_list<std::pair<int32_t, const char*>> texts) {
    std::string rows;
    for (const auto& [id, text] : texts) rows += Format("<class ClassId='{0}' Text='{1}'/>", id, text);
    tables.Add("<idspace id='TextDictionary'>" + rows + "</idspace>");
  }
};

TEST_F(RulesTest, TimesAreToldInTheirUnits) {
  AddTexts({{337, "{0}y"},
            {338, "{0}m"},
            {339, "{0}d"},
            {340, "{0}h"},
            {341, "{0}min"},
            {342, "now"},
            {468, "{0}h{1}min"},
            {474, "s"},
            {570, "{0}:{1}"},
            {577, "{0}"},
            {611, "{0}:{1}:{2}"},
            {731, "min"},
            {824, "{0} days"},
            {1424, "d"},
            {1425, "h"}});
  std::string times;
  for (const double minutes : {0.5, 1.5, 90.0, 2880.0, 129600.0, 576000.0}) times += ParseToLastLoginTime(minutes).view(), times += ' ';
  EXPECT_EQ(times, "now 1min 1h 2d 1m 1y ");
  times = "";
  for (const int32_t seconds : {59, 60, 3600, 172800}) times += ParseToTime(seconds).view(), times += ' ';
  EXPECT_EQ(times, "59s 1min 1h 2d ");
  EXPECT_EQ(ParseToLeftTime(TimeSpan(1, 2, 3)), "1:2:3");
  EXPECT_EQ(ParseToLeftTime(0, 0, 0, 0), "0");
  EXPECT_EQ(ParseToShortLeftTime(TimeSpan(23, 59, 0)), "23h59min");
  EXPECT_EQ(ParseToShortLeftTime(TimeSpan(35115, 9, 0)), "1463 days");
  EXPECT_EQ(ParseToTimeLongString(3661), "1h 1min 1s");
  EXPECT_EQ(ParseToTimeLongString(3600), "1h ");
  EXPECT_EQ(ParseToTimeLongString(ETime::Minute, 25 * 60 + 1), "25h 1min ");
  EXPECT_EQ(GetTime(TimeSpan(0, 59, 59)), "59:59");
  EXPECT_EQ(GetTime(TimeSpan(25, 0, 9)), "25:00:09");
}

TEST_F(RulesTest, ExperienceFillsLevels) {
  tables.Add(R"(<idspace id="Exp"><class ClassId="1" ClassName="1" CharExp="100" FellowExp="100"/>
      <class ClassId="2" ClassName="2" CharExp="300" FellowExp="300"/><class ClassId="3" ClassName="3" CharExp="600" FellowExp="600"/></idspace>)");
  EXPECT_EQ(GetExpInLevel("CharExp", 2, 150), 50);
  EXPECT_EQ(GetSectionExp("CharExp", 2), 200);
  EXPECT_FLOAT_EQ(GetLevelFill("CharExp", 2, 150), 0.25f);
  EXPECT_FLOAT_EQ(GetLevelFill("CharExp", 9, 700), 1);
  EXPECT_EQ(GetSectionExp("CharExp", 4), 0);

  tables.Add(
      R"(<idspace id="VidaruExp"><class ClassId="1" ClassName="1" Grade2="1"/><class ClassId="2" ClassName="2" Grade2="6"/></idspace>)");
  EXPECT_EQ(Format("{0} {1} {2}", GetTotalVidaruExp(2, 1), GetTotalVidaruExp(2, 2), GetTotalVidaruExp(2, 3)), "1 5 1");
  EXPECT_EQ(GetCurrentVidaruExp(2, 2, 4), 3);

  // A fellow is to catch up with the family's strongest character.
  tables.Add(R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior" ExpType="CharExp"/></idspace>)");
  WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo hero;
  hero.ClassId = 1;
  hero.Exp = 300;
  client.FamilyData->Chars->Load({hero});
  ClientLib::Family::FellowItem fellow(Row("Fellow", ""));
  fellow.Level(1);
  EXPECT_TRUE(IsFellowLevelHigher(fellow));
  fellow.Level(5);
  EXPECT_FALSE(IsFellowLevelHigher(fellow));
  client.FamilyData->Chars->Clear();
}

TEST_F(RulesTest, GradesAndElementsHaveTheirLook) {
  tables.Add(R"(<idspace id="Grade"><class ClassId="1" ClassName="A" Name="N" Color='(0.5,0,1)'/>
      <class ClassId="2" ClassName="B" Name="R"/></idspace>)");
  tables.Add(R"(<idspace id="Attribute"><class ClassId="1" ClassName="Fire" Name="Flames" Weak="Ice"/></idspace>)");
  tables.Add(R"(<idspace id="LabelColorTable"><class ClassId="1" ClassName="White" Name="[EEEEEE]"/>
      <class ClassId="2" ClassName="SR" Name="[FF0000]"/></idspace>)");
  EXPECT_EQ(GetGradeName(2), "R");
  EXPECT_EQ(Format("{0}{1}", GetGradeName(-5), GetGradeName(9)), "NN");
  EXPECT_EQ(GetGradeColor(1), (engine::Color{0.5f, 0, 1}));
  EXPECT_EQ(GetAttributeWaek("Fire"), "Ice");
  EXPECT_EQ(GetAttributeName(""), "");
  EXPECT_EQ(log.TakeErrors(), "");
  EXPECT_EQ(GetAttributeColor("Glue"), (engine::Color{1, 1, 1}));
  EXPECT_EQ(log.TakeErrors(), "E DEF: Attribute Ies Class Not Found! Glue\n");

  EXPECT_EQ(GetColorTagByGrade(7), "[EEEEEE]");
  EXPECT_EQ(GetItemColorString(7), "");
  EXPECT_EQ(GetItemColorString(4), "[FF0000]");
  EXPECT_EQ(AppendColor("word", LabelColorType::SR), "[FF0000]word[-]");
  EXPECT_EQ(AppendColor("word", LabelColorType::Mint), "");
  EXPECT_EQ(GetColorTag(LabelColorType::Mint), "[FFFFFF]");
  EXPECT_EQ(GetRGBColor(LabelColorType::SR), (engine::Color{1, 0, 0}));
}

TEST_F(RulesTest, ItemsAreNamedAfterWhatTheyDo) {
  tables.Add(R"(<idspace id="Stat"><class ClassId="1" ClassName="Accuracy" Name="of aim"/></idspace>)");
  tables.Add(
      R"(<idspace id="ItemOption"><class ClassId="7" ClassName="Rage" Name="Rage" SuffixName="of rage" Description="+{Arg1} rage"/></idspace>)");
  EXPECT_EQ(GetSuffixName(*Row("A", "PrimaryStatus='{Dodge,Accuracy}' BaseDodge='0' BaseAccuracy='12' FixedOption='{Rage}'")), "of aim");
  EXPECT_EQ(GetSuffixName(*Row("B", "PrimaryStatus='{Dodge,AttackPower}' BaseDodge='3' FixedOption='{Rage}'")), "of rage");
  EXPECT_EQ(GetPrimaryStatClassName(*Row("C", "PrimaryStatus='{Dodge,Accuracy}' BaseAccuracy='12'")), "Accuracy");
  EXPECT_EQ(GetItemOptionDescription(5, 7), "+5.0 rage");
  EXPECT_EQ(GetItemOptionDescription(5, 0), "");
  EXPECT_EQ(GetItemOptionName({"Rage", "Nothing", "Rage"}), "Rage\nRage");

  using PureFormula::CraftUtil::ECategory;
  tables.Add(R"(<idspace id="Craft"><class ClassId="1" ClassName="Angel" CraftResult="Angel"/></idspace>)");
  tables.Add(
      R"(<idspace id="CraftResult"><category name="Angel"><class ClassId="1" ClassName="1" RewardClassName="It"/></category></idspace>)");
  EXPECT_EQ(GetCraftTabCategory("Nothing"), ECategory::Weapon);
  for (const auto& [group, category] :
       {std::pair{"Wing", ECategory::Costume}, {"Boots", ECategory::Armor}, {"Material", ECategory::Weapon}}) {
    IES::IESTableManager::Drop("Item");
    tables.Add(Format("<idspace id='Item'><class ClassId='1' ClassName='It' Group='{0}'/></idspace>", group));
    EXPECT_EQ(GetCraftTabCategory("Angel"), category) << group;
  }
  EXPECT_TRUE(IsCostume("Wing"));
  EXPECT_FALSE(IsCostume("wing"));

  // A step shows once the item has passed the level where the one before ended.
  const auto item = Row("D", "BaseMaxLevel='10' TranscendenceMultipleValue='5'");
  EXPECT_EQ(CovertColorToTranscendence(*item, 10, 1), (engine::Color{1, 1, 1}));
  EXPECT_EQ(CovertColorToTranscendence(*item, 11, 1), (engine::Color{0, 1, 0}));
}

TEST_F(RulesTest, DescriptionsCalculate) {
  tables.Add(R"(<idspace id="Buff"><class ClassId="1" ClassName="Poison" Name="Venom"/></idspace>)");
  const auto row = Row("Skill", "Ratio='2.5' Word='many' Debuff='Poison'");
  const struct {
    const char *text, *filled;
  } cases[] = {{"plain", "plain"},
               {"{Word} times {Ratio}, {Nothing}", "many times 2, 0"},
               {"{Buff:Debuff} or {Buff:Poison}", "Venom or Venom"},
               {"[7/2] [5/2] [10%3] [-2*3] [(1+{Level})*2]", "4 2 1 -6 8"},
               {"[(ROUNDUP,1):7/3] [(ROUNDDOWN,1):7/3] [(ROUNDUP,0)(ROUND,1):7/3]", "2.4 2.3 3"},
               {"[ffcb5d]12[-]", "[ffcb5d]12[-]"},
               {"[many]", "NaN"}};
  for (const auto& [text, filled] : cases) EXPECT_EQ(GetDescriptionValueFormat(*row, text, 3, 1, false), filled) << text;
  EXPECT_EQ(GetDescriptionValueFormat(*row, "[{Rank}+1]%", 3, 1, true), "[ffcb5d]2[-]%");
  EXPECT_EQ(GetDescriptionStringFormat(*row, "{Word} {Ratio}", "aabbcc"), "[aabbcc]many[-] [aabbcc]2.5[-]");
  EXPECT_EQ(log.TakeErrors(), "");
  EXPECT_EQ(GetDescriptionValueFormat(*row, "[1+]", 1, 1, false), "-9999");
  EXPECT_NE(log.TakeErrors(), "");

  const auto target = Row("Npc", "AttackPower='70' RegenHP='1.5'");
  EXPECT_EQ(GetDescriptionValueFormat(*row, "[{PlayerAttackPower}*2] {RegenHP}", 1, 1, false, target), "140 1.5");

  EXPECT_EQ(GetStatValue("ConsumeMPRatio", 0.2), "80%");
  EXPECT_EQ(GetStatValue("MoveSpeed", 1.5), "1.50");
  EXPECT_EQ(GetStatValue(Row("Stat", "DecimalPoint='F1' Unit='%'"), 2.25), "2.3%");
}

TEST_F(RulesTest, BonusesBearTheirSigns) {
  tables.Add(
      R"(<idspace id="CP"><class ClassId="1" ClassName="HP" Description="{0} health"/><class ClassId="2" ClassName="Luck"/></idspace>)");
  tables.Add(R"(<idspace id="LabelColorTable"><class ClassId="1" ClassName="LightRed" Name="[FF0000]"/></idspace>)");
  const Dict<Str, int32_t> bonuses{{"HP", -3}, {"Luck", 0}, {"Nothing", 1}};
  EXPECT_EQ(GetCPDescriptionBracket(bonuses), "(-3 health, Luck +0)");
  EXPECT_EQ(GetCPDescriptionAddLine(bonuses), "[FF0000]-3 health[-]\nLuck +0\n");
}

TEST_F(RulesTest, TextsAreMeasuredByTheirWidth) {
  EXPECT_EQ(GetTextLength("ab-가😀"), 3 + 2 + 4);
  EXPECT_EQ(GetStringByteCount("ab-가"), 2 + 2 + 2);
  EXPECT_EQ(MaxTextLength("가나다", 5), "가나");
  EXPECT_EQ(MaxTextLength("a😀b", 4), "a");
}

TEST_F(RulesTest, NamesOfThoseWhoPlay) {
  AddTexts({{1357, "Land"}, {1428, "Third"}, {1961, "Another one"}});
  EXPECT_EQ(ParseToChatPrefix(EChatType::Zone), "Land");
  EXPECT_EQ(ParseToChatPrefix(EChatType::None), "");
  EXPECT_EQ(ParseToCreateNameCheck(ServiceCommon::TextChecker::EErrorCode::LengthOver), "Another one");
  client.FamilyData->Guild.GuildMemberGradeStrs = {{static_cast<int32_t>(GuildGrade::Master), "Queen"}};
  EXPECT_EQ(ParseToGuildGradeOrDefault(GuildGrade::Master), "Queen");
  EXPECT_EQ(ParseToGuildGradeOrDefault(GuildGrade::Member1), "Third");
  client.FamilyData->Guild = {};
  EXPECT_EQ(GetTeamLevelIcon(5), "ui/iconfame/icon_fame_0");
  EXPECT_EQ(GetTeamLevelIcon(20), "ui/iconfame/icon_fame_3");
  EXPECT_EQ(GetTeamLevelIcon(21), "ui/iconfame/icon_fame_0");
}

TEST_F(RulesTest, WhatTheFamilyHasOpened) {
  auto& family = *client.FamilyData;
  family.Set("Unlock_RankingDungeon", 1);
  family.Set("Unlock_InfiniteDungeon", 1);
  EXPECT_TRUE(CheckDungeonMenuUnlock("EventDungeon"));
  EXPECT_FALSE(CheckDungeonMenuUnlock("InfiniteDungeon"));
  family.Set("Unlock_Dungeon", 1);
  EXPECT_TRUE(CheckDungeonMenuUnlock("InfiniteDungeon"));
  EXPECT_FALSE(CheckDungeonMenuUnlock("Dungeon"));
  for (const char* key : {"Unlock_RankingDungeon", "Unlock_InfiniteDungeon", "Unlock_Dungeon"}) family.Set(key, 0);

  tables.Add(R"(<idspace id="Market"><class ClassId="1" ClassName="First"/><class ClassId="2" ClassName="Second"/></idspace>)");
  tables.Add(R"(<idspace id="FamilyLevelEffect"><class ClassId="4" ClassName="4" MarketLevel="2"/></idspace>)");
  EXPECT_EQ(GetMarketLevelCls()->ClassName(), "First");
  const int32_t level = std::exchange(family.FamilyLevel, 4);
  EXPECT_EQ(GetMarketLevelCls()->ClassName(), "Second");
  family.FamilyLevel = level;
}

TEST_F(RulesTest, WhatDungeonsAskFor) {
  AddTexts({{570, "{0} min {1} s"}, {1840, "{0} points"}, {1841, "within {0}"}, {2150, "{0} at {1} %"}});
  tables.Add(R"(<idspace id="Npc"><class ClassId="1" ClassName="Tree" Name="Old Tree" TitleName="Holy"/></idspace>)");
  EXPECT_EQ(GetDungeonRankConditionText(*Row("A", "ClearType='Time'"), 125), "within 2 min 5 s");
  EXPECT_EQ(GetDungeonRankConditionText(*Row("B", "ClearType='Raid'"), 9), "9 points");
  const auto guard = tables
                         .Add(R"(<idspace id="Dungeon"><category name="ScenarioDungeon"><class ClassId="1" ClassName="It"
      ClearType="DefenseObject" DefenseTarget="Tree"/></category></idspace>)")
                         ->Rows()[0];
  EXPECT_EQ(GetDungeonRankConditionText(*guard, 50), "Holy Old Tree at 50 %");
}

TEST_F(RulesTest, PartnersSpeakWithTheirOwnVoices) {
  tables.Add(R"(<idspace id="Voice"><class ClassId="1" ClassName="hello" Voice="v_{0}_{1}_hello"/></idspace>)");
  tables.Add(R"(<idspace id="SoundBank"><class ClassId="1" ClassName="v_fairy_small_hello" BankNames="{Voice_A}"/>
      <class ClassId="2" ClassName="v_fighter_default_hello" BankNames="{Voice_A}"/></idspace>)");
  tables.Add(R"(<idspace id="Vidaru"><class ClassId="4" ClassName="Moth"/></idspace>)");
  tables.Add(R"(<idspace id="VidaruVoice"><class ClassId="1" ClassName="Moth" VidaruType="fairy" VidaruSize="small"/></idspace>)");
  Tests::MainScene main;
  std::string played;
  for (const auto& speak : {+[] { return PlayVidaruVoice(4, "hello"); }, +[] { return PlayPCVoice("hello", "Fighter", "Duelist", 1); }}) {
    speak();
    main.Run(0.5f);
    played += main.Played() + ' ';
  }
  EXPECT_EQ(played, "v_fairy_small_hello v_fighter_default_hello ");
  EXPECT_EQ(PlayVidaruVoice(5, "hello"), -1);
  EXPECT_EQ(PlayMyVidaruVoice("hello"), -1);
}

}  // namespace
