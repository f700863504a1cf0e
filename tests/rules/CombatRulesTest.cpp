#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "data/IES/IESObject.h"
#include "rules/GameCommon/ActionFSMRule.h"
#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/CooldownGroupManager.h"
#include "rules/GameCommon/FactionTable.h"
#include "rules/GameCommon/Size.h"
#include "rules/GameCommon/SkillCond.h"
#include "rules/GameCommon/SkillData.h"
#include "rules/ServiceCommon/Channel.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

using namespace GameCommon;
using Tests::Tables;

namespace {

TEST(ActionFSMRule, NamesWhatMayFollow) {
  using enum ACTIONFSMSTATE;
  EXPECT_FALSE(ActionFSMRule::IsAbleToChangeState(JUMP, DEAD));
  EXPECT_TRUE(ActionFSMRule::IsAbleToChangeState(ATTACK, ATTACK));
  EXPECT_FALSE(ActionFSMRule::IsAbleToChangeState(ACTIVE, IDLE));

  TransitionRequests requests;
  requests.Reset();
  EXPECT_EQ(ActionFSMRule::NextStateRequest(IDLE, requests), NONE);
  requests.Request(MOVE);
  requests.Request(DEAD);
  EXPECT_EQ(ActionFSMRule::NextStateRequest(IDLE, requests), DEAD);
  EXPECT_EQ(ActionFSMRule::NextStateRequest(JUMP, requests), MOVE);
  requests.Reset();
  EXPECT_FALSE(requests.IsAny());

  TransitionRequests early;  // asked for before the first reset, MOVE stays in front
  early.Request(MOVE);
  early.Reset();
  early.Request(DEAD);
  early.Request(MOVE);
  EXPECT_EQ(ActionFSMRule::NextStateRequest(IDLE, early), MOVE);

  TransitionRequests odd;  // numbers that are no states have no place
  for (int i = 0; i < 100; ++i) odd.Request(static_cast<ACTIONFSMSTATE>(20 + i % 12));
  EXPECT_EQ(ActionFSMRule::NextStateRequest(IDLE, odd), NONE);
}

TEST(FactionTable, TellsFriendFromFoe) {
  Tables tables{R"(<idspace id="Faction">
    <class ClassId="1" ClassName="Orc" EnemyFactions="{Human;Elf;Ghost}" FriendFactions="{Troll;Elf}"/>
    <class ClassId="2" ClassName="Human"/>
    <class ClassId="7" ClassName="Troll"/></idspace>)"};
  ASSERT_TRUE(FactionTable::Reload());
  const std::tuple<const char*, const char*, Relation> cases[] = {
      {"Orc", "Human", Relation::Enemy},        {"Human", "Orc", Relation::Neutral},   {"Orc", "Elf", Relation::Enemy},
      {"Orc", "Troll", Relation::Friend},       {"Orc", "Orc", Relation::Friend},      {"Orc", "Ghost", Relation::Enemy},
      {"Unheard", "Unheard", Relation::Friend}, {"Unheard", "Orc", Relation::Neutral}, {"orc", "Human", Relation::Neutral},
      {nullptr, nullptr, Relation::Friend},
  };
  for (const auto& [a, b, relation] : cases) {
    EXPECT_EQ(FactionTable::GetRelation(a, b), relation) << (a ? a : "") << " " << (b ? b : "");
  }
  EXPECT_EQ(FactionTable::GetFactionID("Troll"), 7);
  EXPECT_EQ(FactionTable::GetFactionID("Ghost"), -1);
  EXPECT_EQ(FactionTable::GetFactionName(2), "Human");
  EXPECT_EQ(FactionTable::GetFactionName(3), "None");
  EXPECT_EQ(FactionTable::GetFactionNames(), (Seq<Str>{"Orc", "Human", "Troll"}));
}

TEST(FactionTable, IsReadWhenItIsFirstNeeded) {
  {
    LogLines log;
    FactionTable::Reload();  // there is none
  }
  Tables tables{R"(<idspace id="Faction"><class ClassId="4" ClassName="NeverNamedBefore"/></idspace>)"};
  EXPECT_EQ(FactionTable::GetFactionID("NeverNamedBefore"), 4);
}

TEST(FactionTable, ReportsAMissingTable) {
  LogLines log;
  EXPECT_FALSE(FactionTable::Reload());
  EXPECT_EQ(log.Take(), "F FactionTable: FactionTable is Empty. check the \"faction.xml\"\n");
  EXPECT_EQ(FactionTable::GetRelation("Orc", "Human"), Relation::Neutral);
  EXPECT_EQ(FactionTable::GetFactionID("Orc"), -1);
}

struct Potion : ICooldownInstance {
  IES::IESObject object;
  double last = 0, time = 0;

  Potion(int32_t id, const char* name, const char* group, double time) : object(Ref<IES::IESClass>::New(Str(name), id)), time(time) {
    if (group) object.Set(Sym("CooldownGroup"), group);
    object.Set(Sym("CooldownTime"), time);
  }
  double LastUsageTime() const override { return last; }
  double CooldownTime() const override { return time; }
  ECooldownActivateType CooldownActivateType() const override { return {}; }
  const IES::IPropertyView& CooldownProperties() const override { return object; }
  const IES::IIESEntity& CooldownEntity() const override { return object; }
};

TEST(CooldownGroupManager, SharesOneClockInAGroup) {
  Potion red(1, "Red", "Potion", 30), blue(2, "Blue", "Potion", 10), kick(3, "Kick", nullptr, 3);
  CooldownGroupManager groups;
  groups.SetCooldownStamp(&red, 100);  // not registered yet
  EXPECT_EQ(groups.GetRestCooldown(red, 100), 0);
  for (Potion* each : {&red, &blue, &kick}) groups.Add(*each);
  EXPECT_EQ(groups.GetClassId("Potion"), 1);
  EXPECT_EQ(kick.CooldownGroupMgr, &groups);

  groups.SetCooldownStamp(&red, 100);
  groups.SetCooldownStamp(&kick, 107.9, 3);
  groups.SetCooldownStamp(nullptr, 100);
  EXPECT_EQ(groups.GetRestCooldown(blue, 110), 20);
  EXPECT_NEAR(groups.GetRestCooldown("Kick", 110), 0.9, 1e-9);
  EXPECT_EQ(groups.GetRemainCooldownList(110), (Dict<int32_t, int32_t>{{1, 20}}));
  EXPECT_EQ(groups.GetRemainCooldownList(108), (Dict<int32_t, int32_t>{{1, 22}, {3, 2}}));
  groups.Clear();
  EXPECT_EQ(groups.GetRestCooldown(blue, 110), 0);
}

TEST(SkillCondUtil, ReadsASetOnce) {
  {
    Tables tables{R"(<idspace id="BT_SkillSet"><category name="Archer">
      <class ClassId="1" ClassName="a" SkillName="Shot" ActivateCondition_HP="{Self:lt:50.5,Self:gt:1,Ally:le}"
        RelationsAndNumbersNearbyChecklist="{Enemy:3,Friend:0,Self:x}" RelationsAndBuffsNearbyChecklist="{Enemy:Burn,Enemy:Ice}"
        ActivateCondition_HasStackBuff="Focus" HitCondition="2.5" CombinationSkillList="{Aim,Shot}" Channeling_CancelMP="lt:20"/>
      <class ClassId="2" ClassName="b"/></category></idspace>)"};
    ASSERT_EQ(SkillCondUtil::GetSkillSet("Archer").size(), 2u);
  }
  const auto set = SkillCondUtil::GetSkillSet("Archer");
  const SkillCond& cond = set[0];
  EXPECT_EQ(cond.SkillName, "Shot");
  EXPECT_EQ(cond.HPPercentageCondition, (Dict<Str, std::pair<Str, double>>{{"Self", {"lt", 50.5}}}));
  EXPECT_EQ(cond.RelationsAndNumbersNearbyChecklist, (Dict<Str, int32_t>{{"Enemy", 3}}));
  EXPECT_EQ(cond.RelationsAndBuffsNearbyChecklist, (Dict<Str, Seq<Str>>{{"Enemy", {"Burn", "Ice"}}}));
  EXPECT_EQ(cond.HasStackBuff, (std::pair<Str, int32_t>{"Focus", 1}));
  EXPECT_EQ(cond.HitCondition, (std::pair<double, int32_t>{2.5, 0}));
  EXPECT_EQ(cond.CombinationSkillList, (Seq<Str>{"Aim", "Shot"}));
  EXPECT_EQ(cond.Channeling_CancelMP, (std::pair<Str, int32_t>{"lt", 20}));
  EXPECT_EQ(set[1].HasStackBuff.second, 0);
  EXPECT_TRUE(SkillCondUtil::GetSkillSet("Nobody").empty());
}

TEST(SkillCondUtil, Compares) {
  const std::tuple<const char*, double, double, bool> cases[] = {
      {"lt", 1, 2, true},
      {"lt", 2, 2, false},
      {"gt", 3, 2, true},
      {"le", 2, 2, true},
      {"ge", 2, 2, true},
      {"eq", 50, 50, true},
      {"eq", 50, 50.0000001, false},
      {"nq", 1, 2, true},
      {"nq", 2, 2, false},
      {"le", NAN, 0, true},
      {"xx", 1, 1, false},
      {"", 1, 1, false},
  };
  for (const auto& [op, current, compare, expected] : cases)
    EXPECT_EQ(SkillCondUtil::PercentageCondition(op, current, compare), expected) << op;
}

TEST(SkillData, ReadsARow) {
  Tables tables;
  const auto table = tables.Add(R"-(<idspace id="Skill">
    <class ClassId="1" ClassName="Dash" MoveDistDuration="0.5" MoveDistVector="(1,0,2)" EasingType="Quad" EasingFlag="Out"/>
    <class ClassId="2" ClassName="Beam" EasingType="quad" ChannelingType="AutoTarget" ChannelingActiveType="Hold"/>
    <class ClassId="3" ClassName="Bow" StartTimesByLevelOfCharge="{0.5,1}" ChargeCountOnShot="2"/></idspace>)-");
  const MovementData dash(*table->Get(1)), none(*table->Get(2));
  EXPECT_EQ(dash.MoveDistVector, Util::Vec3(1, 0, 2));
  EXPECT_EQ(dash.EasingType, Util::EasingType::Quad);
  EXPECT_EQ(dash.EasingFlag, Util::EasingFlag::Out);
  EXPECT_EQ(none.EasingType, Util::EasingType::Linear);
  const ChannelingData beam(*table->Get(2));
  EXPECT_EQ(beam.ChannelingType, ChannelingData::EChannelingType::autotarget);
  EXPECT_EQ(beam.ChannelingActiveType, ChannelingData::EChannelingActiveType::hold);
  EXPECT_EQ(ChargeData(*table->Get(3)).StartTimesByLevelOfCharge, (Seq<double>{0.5, 1}));
  EXPECT_ANY_THROW(ChargeData(*table->Get(1)));
}

TEST(Battle, TestsTheAreaAheadOfTheUser) {
  Battle::HitInfo area{.areaType = "circle", .AreaMax = 4, .AreaWidthOrAngle = 90, .AreaOffset = 2, .hitDir = {1, 0}};
  const auto isHit = [&](const char* type, double x, double y) {
    area.areaType = type;
    return Battle::IsInAreaOfSkill(area, {x, y}, 0.5);
  };
  EXPECT_TRUE(isHit("circle", 5, 0));
  EXPECT_FALSE(isHit("circle", -3, 0));
  EXPECT_TRUE(isHit("fan", 5, 0));
  EXPECT_FALSE(isHit("fan", 2, 3));
  area.AreaWidthOrAngle = 2;
  EXPECT_TRUE(isHit("rectangle", 3, 1.4));
  EXPECT_FALSE(isHit("rectangle", 3, 1.6));
  EXPECT_TRUE(isHit("none", 99, 0));
  EXPECT_TRUE(isHit("", 99, 0));
  EXPECT_FALSE(isHit("Circle", 2, 0));
  EXPECT_FALSE(isHit(nullptr, 2, 0));

  area.areaType = "circle";
  EXPECT_EQ(Battle::HitProcess(area, {{7, {2, 0}, 1}, {8, {50, 0}, 1}, {5, {3, 0}, 1}}), (std::vector{7, 5}));
}

TEST(Battle, TestsTheAreaOfASkillRow) {
  Tables tables{R"(<idspace id="Skill">
    <class ClassId="1" ClassName="Slash" AreaShape="fan" AreaMin="0" AreaMax="3" AreaOffset="0" AreaAngle="10"/>
    <class ClassId="2" ClassName="Odd" AreaShape="rectangle" AreaMin="0" AreaMax="3" AreaOffset="0"/></idspace>)"};
  EXPECT_TRUE(Battle::IsInAreaOfSkill({0, 0}, {-2, 2}, 0.5, 1));
  EXPECT_FALSE(Battle::IsInAreaOfSkill({0, 0}, {-3, 3}, 0.5, 1));
  EXPECT_FALSE(Battle::IsInAreaOfSkill({0, 0}, {1, 0}, 0.5, 9));
  EXPECT_ANY_THROW(Battle::IsInAreaOfSkill({0, 0}, {1, 0}, 0.5, 2));
}

TEST(Battle, PushesBack) {
  const Util::Vec3 velocity = Battle::CalcKnockBackVelocity({2, -3, 0}, 1, 0.5);
  EXPECT_NEAR(velocity.X, 40.016, 0.001);
  EXPECT_NEAR(velocity.Y, -90.036, 0.001);
  EXPECT_EQ(Battle::CalcKnockBackVelocity({2, 3, 0}, 0, 0.5), Util::Vec3());
}

TEST(Battle, SortsByCost) {
  std::vector<HandleWithCost> all{{5, 2}, {1, NAN}, {7, 1}, {9, 2}};
  std::stable_sort(all.begin(), all.end(), HandleWithCostComparer());
  std::vector<int32_t> handles;
  for (const auto& each : all) handles.push_back(each.Handle);
  EXPECT_EQ(handles, (std::vector{7, 5, 9, 1}));
}

TEST(SkillObjectHelper, DisplacesByName) {
  EXPECT_DOUBLE_EQ(SkillObjectHelper::CalcDisp(0.25, "Sin"), 1);
  EXPECT_NEAR(SkillObjectHelper::CalcDisp(0.5, "CosHalf"), 0, 1e-9);
  EXPECT_EQ(SkillObjectHelper::CalcDisp(0.5, "Quad"), 0);
  EXPECT_EQ(EasingFuncConvert::Convert("Cos"), EasingFunc::Cos);
  EXPECT_EQ(EasingFuncConvert::Convert("cos"), EasingFunc::Linear);
  EXPECT_EQ(EasingFuncConvert::Convert(EasingFunc(9)), "Linear");
}

TEST(Size, AddsUpFieldsAndWhatTheyHold) {
  ServiceCommon::DaemonInfo info;
  const size_t bare = Size::GetSizeOfObject(info);
  info.channels.Resize(3);
  EXPECT_EQ(Size::GetSizeOfObject(info), bare + 3 * sizeof(ServiceCommon::ChannelInfo));
  EXPECT_EQ(Size::GetSizeOfObject(info, 10), bare + 3 * sizeof(ServiceCommon::ChannelInfo) + 20);
}

}  // namespace
