#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "data/IES/IESObject.h"
#include "tests/support/Fight.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Contracts/IBuff.h"
#include "zone/Contracts/IBuffInventory.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Scripts/Abilities/AbilityBase.h"
#include "zone/Scripts/UseSkill.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace ZoneServerLib::Scripting {

namespace Abilities {
static HitMessage lastHit;
ABILITY(TestRemembers) {
  ON(Attack)(HitMessage& m) { lastHit = m; }
};
// Tells each skill object of itself.
ABILITY(TestTells) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) { SendApplyAbilitySendMsgBody(m, true); }
};
}  // namespace Abilities

namespace {

// Rows of those names, all alike; % stands for the name.
std::string Rows(std::string_view idspace, const std::string& names, std::string_view attributes) {
  std::string xml = "<idspace id='" + std::string(idspace) + "' partial='true'>";
  int id = 300;
  std::istringstream stream(names);
  for (std::string name; stream >> name;) {
    xml += "<class ClassId='" + std::to_string(id++) + "' ClassName='" + name + "' ";
    for (const char c : attributes) xml += c == '%' ? name : std::string(1, c);
    xml += "/>";
  }
  return xml + "</idspace>";
}

// What an object of that script does when the player uses it on the wolf: the objects that it makes, and the buffs that
// the wolf (-), another one (~) and the player (+) have in the end.
struct Case {
  const char *script, *attributes, *ability;  // the latter at level 3
  const char* expected;
  double roll = 0;
  const char* wolfBuff = nullptr;  // that it has before

  friend void PrintTo(const Case& c, std::ostream* out) { *out << c.script << " " << c.attributes << " " << c.ability << " " << c.roll; }
};

struct SkillObjects : testing::TestWithParam<Case> {
  static constexpr const char* kBuffs =
      "Stun Slow Freeze Burning Shock Plague Incineration Daunt Bleeding Marking_Debuff BroadHeadBleeding AvailableTreGranata_Buff "
      "SmokeBomb_Debuff StormCalling_Debuff ScutumHit_Blocking Provoke_Blocking_Buff GabijaDebuff DarkLightningCurse OverWhelming "
      "ArditiNormalAttack_Buff Stun_JobDungeon HolyLight_Stigmata SnowRollingAttached_Debuff";
};

std::string Play(const Case& c) {
  Fight fight(c.roll);
  const std::string spawned =
      "Arrow HomingArrowHit1 HomingArrowHit2 HomingArrowHit3 HomingArrowHit4 HomingArrowHit5 BowAttack BowAttackSplit BarrageSplit "
      "MergenNormalAttackSubArrow Electrocute ElementalistNormalAttack_Burning ElementalistNormalAttack_Shock FireBall_Claymore Meteor "
      "Meteor_Enlarge ElementalStrife_Meteor IcePike DaggerAttackDoubleAttack DaggerAttackTripleAttack DaggerSlashReverseGrip "
      "ClownNormalAttackKnife EarthQuake_LavaExtraction ImpaleDaggerAddAttack HolyLightHit Hit_Ground10 Hit_Ground9 Hit_Ground8 "
      "StoneShower1 StoneShower2 StoneShower3 IceBolt SnowRolling_SmallBall SmokeBomb_Poison_Attack Pandemic WagonWheel lithorex_shot6 "
      "ShieldLob_Bounce";
  std::string objects = Rows("SkillObject", spawned, "Extend='Hit'");
  objects.insert(objects.rfind("</idspace>"), "<class ClassId='299' ClassName='Tested' Extend='Hit' UpdateInterval='0.3' Script='" +
                                                  std::string(c.script) + "' " + c.attributes + "/>");
  const Tables tables{
      objects, Rows("Buff", SkillObjects::kBuffs, "LifeTime='30' BuffType='Debuff' BuffGroup='%' BuffTag='{%}' IsOverRide='true'"),
      Rows("Skill",
           "BowWalkAttack Electrocute ElementalistNormalAttack FireBall_Claymore ElementalStrife_Meteor IcePike DaggerSlash "
           "KazetonNoJutsu ClownNormalAttackKnife EarthQuake_LavaExtraction Fellow_PearofAnguish IceBolt IceBolt_SnowRolling "
           "CryomancerNormalAttack "
           "CommonGroundSkill Pandemic ShieldLob_Bounce",
           "Extend='Hit'"),
      Rows("Ability", *c.ability ? c.ability : "None", "Script='TestTells' BaseAbilitySkillValue='100'")};
  if (*c.ability) fight.Player.AbilityInventoryComponent()->UpdateAbility(300, 3);
  FieldObject& other = fight.Add("Npc", "Wolf", {3, 0});
  if (c.wolfBuff) BuffHelper::AddWithApply(&fight.Wolf, c.wolfBuff, {.applyType = "Force"});

  UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
  fight.Run(1.4);
  std::string result;
  for (const auto& packet : fight.Client.Take<Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED>())
    if (packet.classId != 299)
      result += std::string(std::string_view(IES::IESTableManager::GetClass("SkillObject", packet.classId)->ClassName())) + " ";
  for (const auto& [fo, mark] : {std::pair(&fight.Wolf, "-"), {&other, "~"}, {&fight.Player, "+"}})
    for (const auto buff : fo->Buffs()->GetEnumerator())
      if (fo != &fight.Wolf || !c.wolfBuff || buff->ClassName() != c.wolfBuff)
        result += mark + std::string(std::string_view(buff->ClassName())) + " ";
  if (!result.empty()) result.pop_back();
  return result;
}

TEST_P(SkillObjects, Do) { EXPECT_EQ(Play(GetParam()), GetParam().expected); }

const auto NameOf = [](const auto& info) { return std::string(info.param.script) + "_" + std::to_string(info.index); };
constexpr const char* kStays = "EventName='' LifeTime='10'";
constexpr const char* kArea = "AreaShape='circle' AreaMax='5' HitCheckCondition='collision' LifeTime='10'";

INSTANTIATE_TEST_SUITE_P(Shots, SkillObjects,
                         testing::Values(Case{"HomingArrow", kStays, "",
                                              "HomingArrowHit1 HomingArrowHit2 HomingArrowHit3 HomingArrowHit4 HomingArrowHit5"},
                                         Case{"MultipleShotLast", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'", "", "Arrow"},
                                         Case{"MultipleShotLast", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'",
                                              "MultipleShot_AdditionalArrow", "Arrow Arrow"},
                                         Case{"MergenNormalAttack", "AreaShape='circle' AreaMax='5'", "", "BowAttack"},
                                         Case{"Barrage", "", "", "BarrageSplit"}, Case{"Barrage", "", "", "", 0.31},
                                         Case{"Barrage", "", "Barrage_BouncingArrow", "BarrageSplit", 0.31}, Case{"Granata", "", "", ""},
                                         Case{"Marking", "", "", "-Marking_Debuff"}, Case{"BroadHead", "", "", "-BroadHeadBleeding"}),
                         NameOf);
INSTANTIATE_TEST_SUITE_P(
    Chains, SkillObjects,
    testing::Values(Case{"Electrocute", "IsTargetExclusionOnHitTarget='true'", "", "Electrocute"}, Case{"Ricochet", "", "", ""},
                    Case{"KnifeThrowing", "RicochetCount='1' RicochetRange='4' RicochetSkillObjectName='Arrow'", "", "Arrow"},
                    Case{"KnifeThrowing", "RicochetCount='0' RicochetRange='4' RicochetSkillObjectName='Arrow'", "", ""},
                    Case{"RaitonNoJutsu", "RicochetCount='1' RicochetRange='4' RicochetSkillObjectName='Arrow'", "", ""},
                    Case{"RaitonNoJutsu", "RicochetCount='1' RicochetRange='4' RicochetSkillObjectName='Arrow'", "RaitonNoJutsu_Chain",
                         "Arrow"},
                    Case{"ShieldLob", "", "", "-Stun ~Stun"}, Case{"ShieldLob", "", "", "", 0.335},
                    Case{"ShieldLob", "", "ShieldLob_Bounce", "ShieldLob_Bounce", 0.5}, Case{"lithorex_shot5", "", "", "lithorex_shot6"},
                    Case{"ImpaleDagger", "", "ImpaleDagger_Stabbing", "ImpaleDaggerAddAttack"}, Case{"ImpaleDagger", "", "", ""},
                    Case{"KazetonNoJutsuSecond", "", "DaggerSlash_ReverseGrip", "DaggerSlashReverseGrip"}),
    NameOf);
INSTANTIATE_TEST_SUITE_P(
    Magic, SkillObjects,
    testing::Values(Case{"ElementalistNormalAttack", "", "", ""},
                    Case{"ElementalistNormalAttack", "", "", "ElementalistNormalAttack_Burning", 0, "Burning"},
                    Case{"FireBall", "MoveType='arrive' Speed='20'", "FireBall_Claymore", "FireBall_Claymore FireBall_Claymore"},
                    Case{"FireBall", "MoveType='arrive' Speed='20'", "", ""},
                    Case{"IceBolt", "MoveType='arrive' Speed='20' CreateSkillObjectName='Arrow'", "IceBolt_ColdExplosion", "Arrow"},
                    Case{"IcePike", "EventName='' LifeTime='1' AreaMax='4'", "IcePike_IceWall", "-Slow ~Slow"},
                    Case{"IcePike", "EventName='' LifeTime='1' AreaMax='4'", "", ""}, Case{"Flare", "", "", "-Stun", 0.9, "Burning"},
                    Case{"Flare", "", "", ""}, Case{"Meteor", kStays, "", "Meteor Meteor Meteor"},
                    Case{"Meteor", kStays, "Meteor_Enlarge", "Meteor_Enlarge Meteor_Enlarge Meteor_Enlarge"},
                    Case{"ElementalStrife_Fire", kStays, "", "ElementalStrife_Meteor"},
                    Case{"ElementalStrife_Fire", kStays, "ElementalStrife_Meteor",
                         "ElementalStrife_Meteor ElementalStrife_Meteor ElementalStrife_Meteor"},
                    Case{"ElementalStrife_Fire", "EventName='' LifeTime='0.2'", "ElementalStrife_Overwhelming", "+OverWhelming"}),
    NameOf);
INSTANTIATE_TEST_SUITE_P(Blows, SkillObjects,
                         testing::Values(Case{"ArditiNormalAttack", "", "", "+ArditiNormalAttack_Buff"}, Case{"DaggerAttack", "", "", ""},
                                         Case{"DaggerAttack", "", "Scout_DoubleAttack", "DaggerAttackDoubleAttack"},
                                         Case{"DaggerAttack", "", "Rogue_TripleAttack", ""},
                                         Case{"ClownNormalAttack", "", "", "ClownNormalAttackKnife"},
                                         Case{"EarthQuake", "", "EarthQuake_LavaExtraction", "EarthQuake_LavaExtraction"},
                                         Case{"EarthQuake", "", "", ""},
                                         Case{"Backstab", "CreateSkillObjectName='Arrow'", "Backstab_OneMore", "Arrow"},
                                         Case{"SurpriseAttack", "", "", "-Stun"}, Case{"ShieldTrain", "", "", "-Stun"},
                                         Case{"Provoke_SwordMan", "AreaShape='circle' AreaMax='5'", "", "+Provoke_Blocking_Buff"},
                                         Case{"ScutumHit", "", "ScutumHit_Blocking", "+ScutumHit_Blocking"}, Case{"ScutumHit", "", "", ""}),
                         NameOf);
INSTANTIATE_TEST_SUITE_P(
    Areas, SkillObjects,
    testing::Values(Case{"Gabija", kArea, "", "-GabijaDebuff ~GabijaDebuff"}, Case{"Lecifer", "", "", "-DarkLightningCurse"},
                    Case{"HolyLight", "", "", "HolyLightHit"}, Case{"HolyLightHit", "", "HolyLight_Lightburn", "-Burning"},
                    Case{"SmokeBomb", kArea, "", "-SmokeBomb_Debuff ~SmokeBomb_Debuff"},
                    Case{"SmokeBomb", kArea, "SmokeBomb_Poison", "SmokeBomb_Poison_Attack -SmokeBomb_Debuff ~SmokeBomb_Debuff"},
                    Case{"SmokeBomb_JobDungeon", kArea, "", "-SmokeBomb_Debuff -Bleeding ~SmokeBomb_Debuff ~Bleeding"},
                    Case{"StormCalling", kArea, "", "-StormCalling_Debuff ~StormCalling_Debuff"},
                    Case{"Pandemic", kStays, "Pandemic_Hell", "Pandemic"}, Case{"Pandemic", "AreaMax='9'", "", "~Plague", 0, "Plague"},
                    Case{"Pandemic", "AreaMax='9'", "", ""}, Case{"JobDungeon_SwordMan", kStays, "", "-Stun_JobDungeon ~Stun_JobDungeon"},
                    Case{"JobDungeon_ApplyBuffToEnemy", "EventName='' LifeTime='10' BuffName='Stun'", "", "-Stun ~Stun"},
                    Case{"Fellow_PearofAnguish", "TargetInAreaRange='5' UseSkillName='Arrow'", "", "Arrow"}),
    NameOf);
INSTANTIATE_TEST_SUITE_P(Makers, SkillObjects,
                         testing::Values(Case{"Saule", kStays, "", "Hit_Ground10 Hit_Ground9 Hit_Ground8"},
                                         Case{"PhantomEradication", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'", "",
                                              "Arrow"},
                                         Case{"StoneShower", kStays, "", "StoneShower1 StoneShower2 StoneShower3"},
                                         Case{"SnowRolling", kStays, "SnowRolling_IceBolt", "IceBolt"}, Case{"SnowRolling", kStays, "", ""},
                                         Case{"SnowRolling", "EventName='' LifeTime='0.5'", "SnowRolling_SmallBall",
                                              "SnowRolling_SmallBall SnowRolling_SmallBall"},
                                         Case{"SnowRolling", "EventName='' LifeTime='0.5'", "SnowRolling_SmallBall",
                                              "SnowRolling_SmallBall", 0, "SnowRollingAttached_Debuff"}),
                         NameOf);

// What stands in the message of a hit that finds two wolves.
struct Changed {
  const char *script, *attributes;
  double (*value)(const HitMessage&);
  double expected;
};

TEST(SkillObjectHits, Change) {
  constexpr const char* both = "AreaShape='circle' AreaMax='5'";
  const auto power = [](const HitMessage& m) { return m.mulAtkPower; };
  const auto defence = [](const HitMessage& m) { return m.ReduceDefenseRatio; };
  const auto attribute = [](const HitMessage& m) { return static_cast<double>(m.SkillAttribute); };
  for (const Changed& c : {Changed{"CommonSkillObject", both, power, 1},
                           {"HomingArrowSplit", "", power, 0.5},
                           {"BounceShotArrow", "", power, 0.75},
                           {"StoneShower3", "", power, 0.1},
                           {"FletcherNormalAttack", both, power, 0.5},
                           {"FletcherNormalAttack", "", power, 1},
                           {"HighlanderNormalAttack", both, power, 1.4},
                           {"CryomancerNormalAttack", "", power, 2 / 3.},
                           {"ShieldTrain", "MulAttackPowerFix='3'", power, 3},
                           {"MurmilloNormalAttack", "", defence, 0.7},
                           {"PiercingHeart", "", defence, 0.5},
                           {"ElementalStrife_Ice", "", attribute, 2},
                           {"ElementalistNormalAttack_Shock", "", attribute, 3},
                           {"lithorex_shot6", "", [](const HitMessage& m) { return m.BlockingIgnore; }, 3400}}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested", std::string("Extend='Hit' Script='") + c.script + "' " + c.attributes),
                        Rows("Ability", "Remembers", "Script='TestRemembers'")};
    fight.Player.AbilityInventoryComponent()->UpdateAbility(300, 1);
    fight.Add("Npc", "Wolf", {3, 0});
    Abilities::lastHit = {};
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.3);
    EXPECT_NEAR(c.value(Abilities::lastHit), c.expected, 1e-9) << c.script << " " << c.attributes;
  }
}

TEST(SkillObjectEnds, GiveBackTheRegenerationOfMP) {
  for (const char* script : {"BreakingWheel", "IronMaiden", "Fellow_PearofAnguish", "SnowRolling", "PatronSaint", "StormCalling"}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested", std::string("Extend='Hit' IsRegenerateMPOnAttach='false' Script='") + script + "'")};
    fight.Player.Set("MPHolders", 0);
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.5);
    EXPECT_EQ(fight.Player.GetInt("MPHolders"), 0) << script;
  }
}

TEST(SkillObjectEnds, LeaveMachines) {
  for (const auto& [script, npc] : {std::pair("BreakingWheel", "breakingwheel"), {"IronMaiden", "ironmaiden"}}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested", std::string("Extend='Hit' Script='") + script + "'"),
                        Rows("Npc", npc, "Extend='Wolf'")};
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.5);
    const auto machine = fight.Map->GetFieldObject([&, npc = npc](IFieldObject& fo) { return fo.ClassName() == npc; });
    ASSERT_TRUE(machine) << script;
    EXPECT_EQ(machine->GetInt("SkillCasterHandle"), fight.Player.Handle());
    EXPECT_EQ(machine->Get("OwnerAttackPower"), fight.Player.Get("AttackPower"));
    EXPECT_EQ(machine->Get("OwnerMulAttackPower"), 1);
  }
}

}  // namespace
}  // namespace ZoneServerLib::Scripting
