/*
 * Plays skill object scripts one by one and checks what they leave behind: spawned objects, buffs,
 * hit numbers, cooldowns, healing, positions and monsters. Rows are built from lists of names and
 * loaded into tables that are made after the fight and go away before it. A case learns its
 * ability, if it has one, before it uses the object called Tested, then runs the fight and
 * compares. Two test abilities give access to the inside: one keeps the last hit message in a
 * shared static, the other tells new objects about the ability.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "data/IES/IESObject.h"
#include "tests/support/Fight.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripts/Abilities/AbilityBase.h"
#include "zone/Scripts/UseSkill.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace ZoneServerLib::Scripting {

namespace Abilities {
// Holds a copy, since the message itself needn't outlive the hit. Each attack overwrites it and it
// survives from case to case, so a test has to clear it first.
static HitMessage lastHit;
ABILITY(TestRemembers) {
  ON(Attack)(HitMessage& m) { lastHit = m; }
};
// Tells each skill object of the ability.
ABILITY(TestTells) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) { SendApplyAbilitySendMsgBody(m, true); }
};
}  // namespace Abilities

namespace {

// Equal rows with those names; % stands for the name.
std::string Rows(std::string_view idspace, const std::string& names, std::string_view attributes, int32_t id = 300) {
  std::string xml = "<idspace id='" + std::string(idspace) + "' partial='true'>";
  std::istringstream stream(names);
  for (std::string name; stream >> name;) {
    xml += "<class ClassId='" + std::to_string(id++) + "' ClassName='" + name + "' ";
    // With the name Stun, BuffGroup='%' becomes BuffGroup='Stun', which gives each row a group of
    // its own.
    for (const char c : attributes) xml += c == '%' ? name : std::string(1, c);
    xml += "/>";
  }
  return xml + "</idspace>";
}

// The effects of an object with that script when the player uses it on the wolf: the objects that it creates, and the buffs that
// the wolf (-), another one (~) and the player (+) have in the end.
struct Case {
  // The attributes are pasted into the row of the tested object as XML. An empty ability means
  // that the player learns none.
  const char *script, *attributes, *ability;  // the latter at level 3
  // Words separated by single spaces: first the spawned objects in the order of their packets,
  // then the buffs of the wolf, of the other one and of the player.
  const char* expected;
  // The draw that the fight uses for chances. At the default of 0 a chance comes true, and cases
  // with a higher value show when it fails.
  double roll = 0;
  const char* wolfBuff = nullptr;  // a buff that the wolf has before
  // Time enough for four updates of the tested object, which has an interval of 0.3 seconds.
  double seconds = 1.4;

  // GoogleTest finds this by argument-dependent lookup and uses it to describe a failing case.
  // Otherwise it would print the bytes of the struct.
  friend void PrintTo(const Case& c, std::ostream* out) { *out << c.script << " " << c.attributes << " " << c.ability << " " << c.roll; }
};

struct SkillObjects : testing::TestWithParam<Case> {
  // Play makes a row of each name, with a lifetime of 30 seconds. The longest case runs for 5, so
  // a buff that keeps this lifetime is still there when the buffs are listed.
  static constexpr const char* kBuffs =
      "Stun Slow Freeze Burning Shock Plague Incineration Daunt Bleeding Marking_Debuff BroadHeadBleeding AvailableTreGranata_Buff "
      "SmokeBomb_Debuff StormCalling_Debuff ScutumHit_Blocking Provoke_Blocking_Buff GabijaDebuff DarkLightningCurse OverWhelming "
      "ArditiNormalAttack_Buff Stun_JobDungeon HolyLight_Stigmata SnowRollingAttached_Debuff";
};

// Sets up a fresh fight for one case, uses the tested object on the wolf and writes down the
// outcome in the form that Case describes.
std::string Play(const Case& c) {
  Fight fight(c.roll);
  // Objects that the scripts may create. They get plain rows that inherit from Hit, so that each
  // can be recognised by its class id.
  const std::string spawned =
      "Arrow HomingArrowHit1 HomingArrowHit2 HomingArrowHit3 HomingArrowHit4 HomingArrowHit5 BowAttack BowAttackSplit BarrageSplit "
      "MergenNormalAttackSubArrow Electrocute ElementalistNormalAttack_Burning ElementalistNormalAttack_Shock FireBall_Claymore Meteor "
      "Meteor_Enlarge ElementalStrife_Meteor IcePike DaggerAttackDoubleAttack DaggerAttackTripleAttack DaggerSlashReverseGrip "
      "ClownNormalAttackKnife EarthQuake_LavaExtraction ImpaleDaggerAddAttack HolyLightHit Hit_Ground10 Hit_Ground9 Hit_Ground8 "
      "StoneShower1 StoneShower2 StoneShower3 IceBolt SnowRolling_SmallBall SmokeBomb_Poison_Attack Pandemic WagonWheel lithorex_shot6 "
      "ShieldLob_Bounce";
  std::string objects = Rows("SkillObject", spawned, "Extend='Hit'");
  // The tested object needs attributes of its own, so its row is put in just before the closing
  // tag. Its id 299 lies below the 300 at which Rows starts, so it can't clash with the others.
  objects.insert(objects.rfind("</idspace>"), "<class ClassId='299' ClassName='Tested' Extend='Hit' UpdateInterval='0.3' Script='" +
                                                  std::string(c.script) + "' " + c.attributes + "/>");
  // Without an ability the table gets a row called None, which the player never learns.
  const Tables tables{
      objects, Rows("Buff", SkillObjects::kBuffs, "LifeTime='30' BuffType='Debuff' BuffGroup='%' BuffTag='{%}' IsOverRide='true'"),
      Rows("Skill",
           "BowWalkAttack Electrocute ElementalistNormalAttack FireBall_Claymore ElementalStrife_Meteor IcePike DaggerSlash "
           "KazetonNoJutsu ClownNormalAttackKnife EarthQuake_LavaExtraction Fellow_PearofAnguish IceBolt IceBolt_SnowRolling "
           "CryomancerNormalAttack "
           "CommonGroundSkill Pandemic ShieldLob_Bounce",
           "Extend='Hit'"),
      Rows("Ability", *c.ability ? c.ability : "None", "Script='TestTells' BaseAbilitySkillValue='100'")};
  // 300 is the id that Rows gave to the only ability.
  if (*c.ability) fight.Player.AbilityInventory()->UpdateAbility(300, 3);
  // A second target near the first, for scripts that jump on to another enemy or strike an area.
  FieldObject& other = fight.Add("Npc", "Wolf", {3, 0});
  // Force is the apply type in use wherever a test needs the buff to be there for certain.
  if (c.wolfBuff) BuffHelper::AddWithApply(&fight.Wolf, c.wolfBuff, {.applyType = "Force"});

  UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
  fight.Run(c.seconds);
  std::string result;
  for (const auto& packet : fight.Client.Take<Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED>())
    if (packet.classId != 299)
      result += std::string(std::string_view(IES::IESTableManager::GetClass("SkillObject", packet.classId)->ClassName())) + " ";
  for (const auto& [fo, mark] : {std::pair(&fight.Wolf, "-"), {&other, "~"}, {&fight.Player, "+"}})
    for (const auto buff : fo->BuffList())
      if (fo != &fight.Wolf || !c.wolfBuff || buff->ClassName() != c.wolfBuff)
        result += mark + std::string(std::string_view(buff->ClassName())) + " ";
  // Drops the last space. The check is needed because pop_back on an empty string is undefined.
  if (!result.empty()) result.pop_back();
  return result;
}

TEST_P(SkillObjects, Do) { EXPECT_EQ(Play(GetParam()), GetParam().expected); }

// Test names must be unique within a suite, and many scripts occur more than once, so the index is
// added.
const auto NameOf = [](const auto& info) { return std::string(info.param.script) + "_" + std::to_string(info.index); };
// Such an object outlives the 1.4 seconds of a usual case, so the result shows what it does while
// it is there and not what it does at its end.
constexpr const char* kStays = "EventName='' LifeTime='10'";
// A circle wide enough to take in both wolves, on an object that stays.
constexpr const char* kArea = "AreaShape='circle' AreaMax='5' HitCheckCondition='collision' LifeTime='10'";

// Several scripts come in pairs, without and with the ability, to show what the ability adds:
// MultipleShotLast goes from one arrow to two. Barrage splits at a draw of 0 but not at 0.31,
// unless Barrage_BouncingArrow raises its chance. DownFall gets 5 seconds because its seven arrows
// take longer than the usual time.
INSTANTIATE_TEST_SUITE_P(Shots, SkillObjects,
                         testing::Values(Case{"HomingArrow", kStays, "",
                                              "HomingArrowHit1 HomingArrowHit2 HomingArrowHit3 HomingArrowHit4 HomingArrowHit5"},
                                         Case{"MultipleShotLast", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'", "", "Arrow"},
                                         Case{"MultipleShotLast", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'",
                                              "MultipleShot_AdditionalArrow", "Arrow Arrow"},
                                         Case{"DownFall", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'", "", ""},
                                         Case{"DownFall", "EventName='' LifeTime='10' CreateSkillObjectName='Arrow'", "DownFall_RapidFire",
                                              "Arrow Arrow Arrow Arrow Arrow Arrow Arrow", 0, nullptr, 5},
                                         Case{"CannonRock", "AreaShape='circle' AreaMax='5' CreateSkillObjectName='Arrow'", "", "Arrow"},
                                         Case{"MergenNormalAttack", "AreaShape='circle' AreaMax='5'", "", "BowAttack"},
                                         Case{"Barrage", "", "", "BarrageSplit"}, Case{"Barrage", "", "", "", 0.31},
                                         Case{"Barrage", "", "Barrage_BouncingArrow", "BarrageSplit", 0.31}, Case{"Granata", "", "", ""},
                                         Case{"Marking", "", "", "-Marking_Debuff"}, Case{"BroadHead", "", "", "-BroadHeadBleeding"}),
                         NameOf);
// Objects that go on to a further target or strike once more. KnifeThrowing follows its
// RicochetCount, so 1 gives an arrow and 0 gives none, whereas RaitonNoJutsu needs the ability
// even with a count of 1. ShieldLob stuns both wolves at a draw of 0 and neither at 0.335.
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
                    Case{"PearofAnguish", "UseSkillName='Hit' CreateSkillObjectName='Arrow'", "", "Arrow"},
                    Case{"ImpaleDagger", "", "ImpaleDagger_Stabbing", "ImpaleDaggerAddAttack"}, Case{"ImpaleDagger", "", "", ""},
                    Case{"KazetonNoJutsuSecond", "", "DaggerSlash_ReverseGrip", "DaggerSlashReverseGrip"}),
    NameOf);
// Some of these look at the state of their target: ElementalistNormalAttack spawns its burning hit
// when the wolf already burns, and Flare then stuns it even at a draw of 0.9. The last case has a
// LifeTime of 0.2 seconds, so that the object ends well within the run.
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
// Here the buffs marked + matter as well, since several blows strengthen their user.
// Scout_DoubleAttack is enough for a second stab, but Rogue_TripleAttack alone brings nothing.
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
// With kArea both wolves must get the buff, so a case expects it once with - and once with ~.
// Pandemic spreads a plague that the wolf already has: the other one catches it, and without a
// plague at the start nothing happens.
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
// Objects that spawn others while they stay or when they end. SnowRolling throws two small balls
// when its 0.5 seconds are over, but just one if the wolf has SnowRollingAttached_Debuff from the
// start.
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

// The message of a hit by an object that finds two wolves.
struct Changed {
  const char *script, *attributes;
  // Picks the number to compare from the message. Lambdas without captures convert to this
  // pointer, so each row can name its own.
  double (*value)(const HitMessage&);
  double expected;
};

TEST(SkillObjectHits, Change) {
  // Rows with these attributes reach both wolves, the others just the target. Scripts that depend
  // on the number of targets appear with both: FletcherNormalAttack has 0.5 for two and 1 for one.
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
    // Learned before the use, so that the ability already listens when the hit is dealt.
    fight.Player.AbilityInventory()->UpdateAbility(300, 1);
    fight.Add("Npc", "Wolf", {3, 0});
    // Otherwise an object that hits nobody would be judged by the message of the case before it.
    Abilities::lastHit = {};
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.3);
    // If the object hit both wolves, this is the message of the later hit. The tolerance is for
    // fractions such as 2 / 3.
    EXPECT_NEAR(c.value(Abilities::lastHit), c.expected, 1e-9) << c.script << " " << c.attributes;
  }
}

// An object that stays on the map, and is sent the results of hits.
struct Results {
  Fight fight{0};
  FieldObject &player = fight.Player, &wolf = fight.Wolf;

  // Creates the object, hands it the results one after the other as if its hits had come back, and
  // removes it. It returns void because ASSERT_TRUE leaves the function with a plain return.
  void Tell(const char* script, const char* ability, std::initializer_list<HitMessageResult> results) {
    // The object has to stay on the map until it is removed below, so it gets 9 seconds.
    const Tables tables{Rows("SkillObject", "Tested", "Extend='Hit' EventName='' LifeTime='9' Script='" + std::string(script) + "'"),
                        Rows("Ability", *ability ? ability : "None", "Script='TestTells' BaseAbilitySkillValue='100'")};
    if (*ability) player.AbilityInventory()->UpdateAbility(300, 3);
    UseSkillExistTarget(&player, &wolf, "Hit", "Tested");
    // The object is looked up on the map after one frame, before the fight runs any further.
    fight.Frame();
    const auto object = fight.Map->GetFieldObject([](FieldObject& fo) { return fo.ClassName() == "Tested"; });
    ASSERT_TRUE(object) << script;
    // Taken by value, because the elements of an initializer list are const and the handle of the
    // wolf has yet to be filled in.
    for (HitMessageResult result : results) {
      result.targetHandle = wolf.Handle();
      object->OnReceiveScriptMsg(&wolf, ScriptMsg::HitMessageResult, &result);
    }
    // The tables end with this method, so the object is removed and the fight run on while its row
    // still exists. Whatever the script does at its end has then happened too.
    object->FieldSkill()->Remove();
    fight.Run(0.2);
  }
};

// Leaves the target open, since the wolf's handle isn't known until Tell has a fight.
static HitMessageResult Result(GameCommon::HitType type, int32_t damage = 0) {
  HitMessageResult result;
  result.HitType = type;
  result.Damage = damage;
  return result;
}

TEST(SkillObjectResults, ChangeCooldowns) {
  using enum GameCommon::HitType;
  const struct {
    const char *script, *ability;
    GameCommon::HitType type;
    const char* skill;
    double before, after;
    // Seconds from now to the last revenge, so negative values lie in the past. A revenge 41
    // seconds ago allows another one, while 30 seconds ago is too recent.
    double lastRevenge = 0;
  } cases[] = {
      {"CriticalShot", "CriticalShot_OneMoreTime", CRITICAL, "CriticalShot", 10, 0.1},
      {"CriticalShot", "CriticalShot_OneMoreTime", NONE, "CriticalShot", 10, 10},
      {"CriticalShot", "", CRITICAL, "CriticalShot", 10, 10},
      {"FrenziedSlash", "FrenziedSlash_Repeat", NONE, "FrenziedSlash", 10, 0.1},
      {"FrenziedSlash", "FrenziedSlash_Repeat", NONE, "FrenziedSlash", 0, 0},
      {"FatalRouletteKnife", "", NONE, "FatalRoulette", 10, 12},
      {"FatalRouletteKnife", "", DODGE, "FatalRoulette", 10, 10},
      {"Skyliner", "", NONE, "Skyliner", 10, 5},
      {"Skyliner", "", BLOCK, "Skyliner", 10, 10},
      {"Skyliner", "SkyLiner_NoCooldown", BLOCK, "Skyliner", 10, 0.1},
      {"PiercingHeart", "PiercingHeart_Revenge", DODGE, "PiercingHeart", 10, 0.1, -41},
      {"PiercingHeart", "PiercingHeart_Revenge", DODGE, "PiercingHeart", 10, 10, -30},
      {"PiercingHeart", "PiercingHeart_Revenge", NONE, "PiercingHeart", 10, 10, -41},
      {"PiercingHeart", "PiercingHeart_MissionCompleted", DEAD, "Hiding", 10, 7},
      {"PiercingHeart", "PiercingHeart_MissionCompleted", DEAD, "Hiding", 2, 0.1},
      {"PiercingHeart", "PiercingHeart_MissionCompleted", DEAD, "Hiding", 0, 0},
  };
  for (const auto& c : cases) {
    Results results;
    FieldObject& player = results.player;
    const Tables tables{Rows("Skill", c.skill, "Extend='Hit'")};
    const auto skill = SkillFactory::CreateInstance(results.fight.Engine, c.skill);
    player.SkillInventory()->AddSkill(skill, false);
    // The skill also has to be known to the cooldown groups before a cooldown is set on it.
    player.SkillInventory()->CooldownGroupManager.Add(*skill);
    // The stamp, the last revenge and the final check all refer to this one moment, so the time
    // that the fight runs in between isn't subtracted from the rest.
    const double now = player.Time_Total();
    player.Set("PiercingHeart_Revenge_CoolTime", now + c.lastRevenge);
    skill->SetCooldownStamp(now, c.before);
    // Even the dodged and blocked results carry a damage of 1, so the type of the hit is what
    // tells the cases apart.
    results.Tell(c.script, c.ability, {Result(c.type, 1)});
    EXPECT_NEAR(skill->GetRestCooldown(now), c.after, 0.15) << c.script << " " << c.ability << " " << c.before;
  }
}

TEST(SkillObjectResults, Count) {
  const auto hit = Result(GameCommon::HitType::NONE, 1), dodged = Result(GameCommon::HitType::DODGE);
  const struct {
    const char* script;
    std::initializer_list<HitMessageResult> results;
    const char* buff;
    int32_t level;
  } cases[] = {{"Granata", {dodged, hit, hit, dodged}, "AvailableTreGranata_Buff", 0},
               {"Granata", {dodged, hit, hit, hit}, "AvailableTreGranata_Buff", 1},
               {"ArditiNormalAttack", {hit, dodged, hit}, "ArditiNormalAttack_Buff", 2}};
  for (const auto& c : cases) {
    Results results;
    const Tables buffs{Rows("Buff", c.buff, "LifeTime='30' BuffType='Buff' BuffGroup='%' IsOverRide='true'")};
    results.Tell(c.script, "", c.results);
    EXPECT_EQ(results.player.BuffLevel(c.buff), c.level) << c.script;
  }
}

// Each hit on a target with HeadButtAttached_Debuff adds two seconds, up to five times.
TEST(SkillObjectHits, LengthenTheMask) {
  // The steps share one fight on purpose, because the limit counts over all hits for as long as
  // the player keeps the buff.
  Fight fight;
  const Tables tables{
      Rows("SkillObject", "Tested", "Extend='Hit' Script='HelmButt'"),
      Rows("Buff", "HeadButtAttached_Debuff CassisCrista", "LifeTime='30' BuffType='Buff' BuffGroup='%' IsOverRide='true'")};
  // Follows the pointer unchecked, so the player must have the buff whenever this is called.
  const auto lifeTime = [&] { return fight.Player.FindBuff("CassisCrista")->LifeTime(); };
  const auto hit = [&](int32_t count) {
    for (; count > 0; --count) UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.3);
  };
  BuffHelper::AddWithApply(&fight.Player, "CassisCrista", {.applyType = "Force"});
  hit(1);
  // The target doesn't have the debuff yet, so the lifetime stays as the row gives it.
  EXPECT_EQ(lifeTime(), 30);
  BuffHelper::AddWithApply(&fight.Wolf, "HeadButtAttached_Debuff", {.applyType = "Force"});
  hit(2);
  // Two hits at two seconds each: 30 + 2 * 2 = 34.
  EXPECT_EQ(lifeTime(), 34);
  hit(4);
  // Four more hits would make six in all and 42 seconds, but the sixth no longer counts: 30 + 5 *
  // 2 = 40.
  EXPECT_EQ(lifeTime(), 40);
  // A new buff starts a new count, so the next hit lengthens it again, to 32.
  BuffHelper::TryRemove(&fight.Player, "CassisCrista");
  BuffHelper::AddWithApply(&fight.Player, "CassisCrista", {.applyType = "Force"});
  hit(1);
  EXPECT_EQ(lifeTime(), 32);
}

TEST(SkillObjectHits, HealLessTheMoreTheyFind) {
  // Up to two wolves get the full 10, and each further one takes off a tenth: 9 for three, 8 for
  // four. Nine wolves would leave 3, but the healing doesn't fall below half, so 5 is expected.
  for (const auto& [wolves, healed] : {std::pair(2, 10), {3, 9}, {4, 8}, {9, 5}}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested", "Extend='Hit' Script='Heal' EffectiveRelation='All' AreaShape='circle' AreaMax='5'"),
                        Rows("Skill", "Heal", "Extend='Hit' BaseSplashCount='0'")};
    // Starts at 1 because the fight already has a wolf. Steps of 0.1 keep them all well inside the
    // circle of 5.
    for (int i = 1; i < wolves; ++i) fight.Add("Npc", "Wolf", {2, 0.1 * i});
    fight.Wolf.HP(50);
    fight.Player.HP(50);
    SkillPropertyInfo numbers;
    numbers.HealPower = 10;
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Heal", "Tested", {.Numbers = &numbers});
    fight.Run(0.3);
    EXPECT_EQ(fight.Wolf.HP(), 50 + healed) << wolves;
    // The player's own share is 20 and must not shrink with the number of wolves.
    EXPECT_EQ(fight.Player.HP(), 70) << wolves;
  }
}

TEST(SkillObjectHits, TakeTheirUserBehindTheTarget) {
  Fight fight;
  const Tables tables{Rows("SkillObject", "Tested", "Extend='Hit' Script='BackstabSetPos'")};
  // The wolf looks along the Y axis, so the place behind it has a smaller Y: the player must
  // arrive at (2, -1).
  fight.Wolf.LookDirection({0, 1});
  UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
  fight.Frame();
  EXPECT_LT(fight.Player.Position().DistanceTo({2, -1}), 0.1);
  // The player has to face the way the wolf does, and so look at its back.
  EXPECT_GT(fight.Player.LookDirection().Y, 0.9);
}

TEST(SkillObjectEnds, LeaveIcyRoads) {
  // The skill has two directions, 0 and 30. Index 0 and 1 each have a road of their own, while 2
  // and 99 lie past the list and must leave none.
  for (const int32_t index : {0, 1, 2, 99}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested SpreadShot_IcyRoad1 SpreadShot_IcyRoad2", "Extend='Hit' Script='SpreadShot'"),
                        Rows("Skill", "SpreadShot", "Extend='Hit' CreateSkillObjectDirection='{0,30}'"),
                        Rows("Ability", "SpreadShot_IcyRoad", "Script='TestTells'")};
    fight.Player.AbilityInventory()->UpdateAbility(300, 1);
    SkillUseInfo use;
    use.CreateIndex = index;
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "SpreadShot", "Tested", {.Use = &use});
    fight.Run(1);
    const auto spawned = fight.Client.Take<Packet::Message::PKS_ZC_SKILLOBJECT_SPAWNED>();
    // The first packet is the object itself. The assertion ends the test before spawned[1] could
    // be read out of range.
    ASSERT_EQ(spawned.size(), index < 2 ? 2u : 1u) << index;
    if (index < 2) {
      // Rows numbers the names from 300, so Tested is 300 and the two roads are 301 and 302.
      EXPECT_EQ(spawned[1].classId, 301 + index);
      // The angle is the negative direction in radians: 0 for index 0, and -30 degrees, about
      // -0.52, for index 1.
      EXPECT_NEAR(spawned[1].firedAngle, index * -30 * Util::Constants::RadianPerDegree, 1e-5);
    }
  }
}

TEST(SkillObjectHits, CallAsManyMinionsAsMayBeThere) {
  Fight fight;
  const Tables tables{
      Rows("SkillObject", "Tested",
           "Extend='Hit' Script='SummonMinion' MinionName='Wolf' MinionCount='2' MaxMinionCount='3' MaxRangeOnSummoner='2'")};
  const auto minions = [&] {
    // The minions are wolves as well, so the wolf that the fight starts with has to be left out.
    return fight.Map->GetFieldObjectsCount([&](FieldObject& fo) { return &fo != &fight.Wolf && fo.ClassName() == "Wolf"; });
  };
  // Each use calls two, but no more than three may be there: the first gives 2, the second has
  // room for one more, and the third adds none.
  for (const int32_t expected : {2, 3, 3}) {
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.3);
    EXPECT_EQ(minions(), expected);
  }
}

TEST(SkillObjectEnds, GiveBackTheRegenerationOfMP) {
  // The rows switch off the regeneration of MP while the object is attached. Scripts with
  // something of their own to do at the end must still give it back.
  for (const char* script : {"BreakingWheel", "IronMaiden", "Fellow_PearofAnguish", "SnowRolling", "PatronSaint", "StormCalling"}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested", std::string("Extend='Hit' IsRegenerateMPOnAttach='false' Script='") + script + "'")};
    // Sets a known start, so that a hold that isn't released shows up as a number other than 0.
    fight.Player.Set("MPHolders", 0);
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.5);
    EXPECT_EQ(fight.Player.GetInt("MPHolders"), 0) << script;
  }
}

TEST(SkillObjectEnds, LeaveMachines) {
  // The first name is the script of the object, the second the class of the monster that it
  // leaves, which differs in its lower case letters.
  for (const auto& [script, npc] : {std::pair("BreakingWheel", "breakingwheel"), {"IronMaiden", "ironmaiden"}}) {
    Fight fight;
    const Tables tables{Rows("SkillObject", "Tested", std::string("Extend='Hit' Script='") + script + "'"),
                        Rows("Npc", npc, "Extend='Wolf'")};
    UseSkillExistTarget(&fight.Player, &fight.Wolf, "Hit", "Tested");
    fight.Run(0.5);
    const auto machine = fight.Map->GetFieldObject([&, npc = npc](FieldObject& fo) { return fo.ClassName() == npc; });
    ASSERT_TRUE(machine) << script;
    // The machine carries its user's handle and attack power as properties of its own. The
    // multiplier is 1 because the use passed no numbers.
    EXPECT_EQ(machine->GetInt("SkillCasterHandle"), fight.Player.Handle());
    EXPECT_EQ(machine->Get("OwnerAttackPower"), fight.Player.Get("AttackPower"));
    EXPECT_EQ(machine->Get("OwnerMulAttackPower"), 1);
  }
}

}  // namespace
}  // namespace ZoneServerLib::Scripting
