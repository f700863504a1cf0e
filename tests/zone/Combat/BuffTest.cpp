/*
 * Puts buffs on a player and a wolf and checks which of them stay, for how long, and what they do
 * to their owner. The rows of kBuffs define the buffs, and the fixture adds them to the game's
 * tables before anything asks for them. BuffHelper sends a buff on its way, the owner's inventory
 * accepts or refuses it, and the passing of time updates and ends it. The script Noted writes its
 * calls into the shared diary and lets a test act in the middle of an update through onTick.
 */
#include <gtest/gtest.h>

#include "services/WebGameService/StoredCharacter.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/zone/StandInClient.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace Tests;
namespace BuffHelper = Scripting::BuffHelper;

namespace {

// The events of the buffs "Noted", and a function for their updates.
std::string diary;
// Script objects are made by the engine from their class name, so a test can't hand them anything
// directly and reaches them through these globals.
Func<bool(BuffInstance&)> onTick;
struct Noted : Scripting::IBuffScript {
  void Note(std::string_view call) {
    // It matters whether the owner already lists the buff at the time of the call, since a script
    // that looks for itself there would otherwise be misled.
    diary += Format("{0} {1} ", call, Self()->Owner()->HasBuff(Self()->ClassName()) ? "listed" : "unlisted");
  }
  void OnInitialize(double level) override {
    Note(Format("init{0}", level));
    // Overriding Stretch lets a test change the life time from within the script; with the default
    // of 1 it stays as it is.
    Self()->LifeTime(Self()->LifeTime() * Self()->GetOrDefault("Stretch", 1));
  }
  void OnAdded() override { Note("added"); }
  // Returning false ends the buff.
  bool OnUpdate(double) override { return !onTick || onTick(*Self()); }
  void OnRemove() override { Note("removed"); }
};
SCRIPT(Noted);

// Rows take over from Base what they don't set themselves. So Weak has rank 1 between Strong with
// 3 and Weakest with 0, and all three compete in the group Power, together with Stun.
constexpr std::string_view kBuffs = R"(<idspace id='Buff'>
  <class ClassId='101' ClassName='Base' BuffType='Buff' BuffRank='1' LifeTime='10' Visibility='global' Save='true'/>
  <class ClassId='102' ClassName='Noted' Extend='Base' Script='Noted' Update='true' UpdateInterval='1'/>
  <class ClassId='103' ClassName='Strong' Extend='Base' BuffGroup='Power' BuffRank='3' AddAttackPower='10'/>
  <class ClassId='104' ClassName='Weak' Extend='Base' BuffGroup='Power' IsOverRide='true'/>
  <class ClassId='105' ClassName='Weakest' Extend='Base' BuffGroup='Power' BuffRank='0'/>
  <class ClassId='106' ClassName='Plain' Extend='Base'/>
  <class ClassId='107' ClassName='Stack' Extend='Base' MaxStackCount='3'/>
  <class ClassId='108' ClassName='Shield' Extend='Base' ImmuneDebuffGroup='Power'/>
  <class ClassId='109' ClassName='Stun' Extend='Base' BuffType='CrowdControl' CrowdControlGroup='Mind' BuffGroup='Power' TargetState='STUN' LifeTime='3'/>
  <class ClassId='110' ClassName='Aura' Extend='Base' LifeTime='0'/>
  <class ClassId='111' ClassName='Secret' Extend='Base' Visibility='self' Save='false'/>
  <class ClassId='112' ClassName='Hidden' Extend='Base' IgnoreTargeting='true' Detectable='true'/>
  <class ClassId='113' ClassName='Eyes' Extend='Base' DetectionRange='8'/>
  <class ClassId='114' ClassName='Mute' Extend='Base' UnusableActiveSkill='true'/>
  <class ClassId='115' ClassName='Held' Extend='Base' TargetState='ATTACHED'/>
  <class ClassId='116' ClassName='Wrong' Extend='Base' TargetState='DIZZY'/>
</idspace>)";

struct Buffs : testing::Test {
  Fight fight;
  FieldObject &player = fight.Player, &wolf = fight.Wolf;
  FocBuffInventory& buffs = *player.Buffs();

  Buffs() {
    fight.Data.Add(kBuffs);
    // Both globals outlive a test, and an old onTick would hold references to variables of a test
    // that is over.
    diary.clear();
    onTick = {};
    fight.Run(0.2);
    // The short run lets the packets of the start arrive, so that they can be cleared and don't
    // disturb later counts.
    fight.Client.Received.clear();
  }

  std::string Names() {
    std::string names;
    for (const auto buff : buffs.GetEnumerator()) names += buff->ClassName().view(), names += ' ';
    return names;
  }
  // Force is the default here so that chance and resistance don't decide whether a buff arrives.
  void Add(std::string_view name, const BuffHelper::BuffOptions& options = {.applyType = "Force"}) {
    BuffHelper::AddWithApply(&player, name, options);
  }
};

}  // namespace

TEST_F(Buffs, LiveOnTheirOwner) {
  Add("Plain");
  Add("Noted", {.buffLevel = 0, .applyType = "Force", .overrideProps = {{"LifeTime", 2}}});
  Add("Secret");
  // The level of 0 was raised to 1 before the script saw it. The buff enters the list after
  // OnAdded, and further down it has left the list before OnRemove.
  EXPECT_EQ(diary, "init1 unlisted added unlisted ");
  EXPECT_EQ(fight.Client.Take<PKS_ZC_IESOBJECT_ADD>().size(), 3);
  fight.Run(1.9);
  EXPECT_EQ(Names(), "Plain Noted Secret ");
  diary.clear();
  // With the 1.9 seconds before, this makes 2.2, which is past the life time of 2.
  fight.Run(0.3);
  EXPECT_EQ(diary, "removed unlisted ");
  EXPECT_EQ(Names(), "Plain Secret ");
  EXPECT_EQ(fight.Client.Take<PKS_ZC_IESOBJECT_REMOVE>().size(), 1);

  const double power = player.Get("AttackPower");
  Add("Strong");
  EXPECT_EQ(player.Get("AttackPower"), power + 10);
  player.HP(0);
  // Death takes all buffs away in the next frame, along with their attack power, and a dead owner
  // accepts no new ones.
  fight.Frame();
  EXPECT_EQ(Names(), "");
  EXPECT_EQ(player.Get("AttackPower"), power);
  Add("Plain");
  EXPECT_EQ(Names(), "");
}

TEST_F(Buffs, WhoSendsOneWithoutALevelIsToldSo) {
  LogLines log;
  BuffHelper::Force(player, &player, "Plain", 0, 5);
  EXPECT_EQ(log.Take(), "");
  // The first one has to go, so that the second request is judged by itself.
  BuffHelper::TryRemove(&player, "Plain");
  BuffHelper::Force(player, &player, "Plain", 0);
  EXPECT_EQ(log.Take(), "W FocBuffInventory: Invalid buff create request. buff Level is 0 - Plain. fix to 1\n");
  EXPECT_EQ(player.BuffLevel("Plain"), 1);
}

TEST_F(Buffs, WhatMayJoinWhat) {
  const struct {
    const char *present, *next, *left;
    int32_t level = 1, nextLevel = 1;
  } cases[] = {
      {"Strong", "Weak", "Strong "},
      {"Weak", "Strong", "Strong "},
      {"Weakest", "Weak", "Weak "},
      {"Weak", "Weakest", "Weak "},
      {"Weak", "Weak", "Weak "},
      {"Strong", "Strong", "Strong "},
      // Buffs without a group only exclude those of their own kind.
      {"Plain", "Stack", "Plain Stack "},
      {"Plain", "Plain", "Plain "},
      {"Stack", "Stack", "Stack "},
      {"Shield", "Strong", "Shield "},
      {"Shield", "Plain", "Shield Plain "},
      {"Plain", "None", "Plain "},
  };
  for (const auto& each : cases) {
    // Empties the list between the cases, Weakest with its rank of 0 included.
    buffs.RemoveBuffDebuffRank(0);
    Add(each.present);
    if (each.next != std::string_view("None")) Add(each.next);
    // Within a group the higher rank wins, whichever came first: Weak gives way to Strong, and
    // Weakest to Weak. Shield turns Strong away because it is immune to the group Power, but it
    // lets Plain in.
    EXPECT_EQ(Names(), each.left) << each.present << " " << each.next;
  }
  // The same buff is only replaced if its caster had at most the same level.
  buffs.RemoveBuffDebuffRank(0);
  Add("Weak", {.applyType = "Force", .casterLevel = 5});
  // Old and new buff have the same name, so the handle is what shows a replacement.
  const int32_t handle = buffs.FindBuffClassName("Weak")->Handle();
  Add("Weak", {.applyType = "Force", .casterLevel = 4});
  EXPECT_EQ(buffs.FindBuffClassName("Weak")->Handle(), handle);
  Add("Weak", {.applyType = "Force", .casterLevel = 5});
  EXPECT_NE(buffs.FindBuffClassName("Weak")->Handle(), handle);
}

TEST_F(Buffs, ChancesAndResistance) {
  // For either number, 51 gets through and 50 doesn't. A chance of 0 counts as none given and lets
  // the buff come, and Force comes even with 0 in the resist column.
  const struct {
    double chance, resist;
    const char* type;
    bool comes;
  } cases[] = {{0, 100, "Normal", true},  {51, 100, "Normal", true},  {50, 100, "Normal", false},
               {100, 51, "Normal", true}, {100, 50, "Normal", false}, {100, 0, "Force", true}};
  const auto row = IES::IESTableManager::GetClass("Buff", "Plain");
  for (const auto& each : cases) {
    AddBuffMessage message = BuffHelper::MakeMessage(wolf, *row, {.applyType = each.type, .applyChance = each.chance});
    message.applyResist = each.resist;
    BuffHelper::Add(&wolf, &player, message);
    EXPECT_EQ(player.HasBuff("Plain"), each.comes) << each.chance << " " << each.resist;
    BuffHelper::TryRemove(&player, "Plain");
  }
}

TEST_F(Buffs, BossesRestFromCrowdControl) {
  auto& theirs = *wolf.Buffs();
  wolf.Set("MonsterGrade", "StageBoss");
  BuffHelper::AddWithApply(&player, &wolf, "Stun", {.applyType = "Force"});
  EXPECT_TRUE(theirs.HasBuff("Stun"));
  theirs.RemoveBuff("Stun");
  // Weakest has rank 0 in the group of the stun, which has rank 1 and would replace it if it were
  // let in.
  BuffHelper::AddWithApply(&player, &wolf, "Weakest", {.applyType = "Force"});
  fight.Run(5);
  // The refused stun doesn't remove the buff that it would have replaced.
  BuffHelper::AddWithApply(&player, &wolf, "Stun", {.applyType = "Force"});
  EXPECT_FALSE(theirs.HasBuff("Stun"));
  EXPECT_TRUE(theirs.HasBuff("Weakest"));
  // Now 35 seconds have passed since the first stun, and the rest is over.
  fight.Run(30);
  BuffHelper::AddWithApply(&player, &wolf, "Stun", {.applyType = "Force"});
  EXPECT_TRUE(theirs.HasBuff("Stun"));
}

TEST_F(Buffs, ScriptsRemoveBuffsWhileTheyAreUpdated) {
  Add("Strong");
  Add("Noted");
  Add("Plain");
  Add("Stack");
  // Runs while the inventory goes through its buffs. Removal by name is put off until later, so
  // Plain is still listed, and the second request must not count twice. Removal by group shows at
  // once.
  onTick = [&](BuffInstance& self) {
    buffs.RemoveBuff("Plain");
    buffs.RemoveBuff("Plain");
    EXPECT_TRUE(buffs.HasBuff("Plain"));
    buffs.RemoveBuffGroup("Power");
    EXPECT_FALSE(buffs.HasBuff("Strong"));
    return false;
  };
  // Long enough for one update at the interval of 1 second.
  fight.Run(1.2);
  EXPECT_EQ(Names(), "Stack ");
  EXPECT_EQ(player.GetOrDefault("AddAttackPower"), 0);
  size_t removed = 0;
  for (const auto& list : fight.Client.Take<PKS_ZC_IESOBJECT_REMOVE_LIST>())
    for (const auto& [idspace, objects] : list.RemoveList) removed += objects.size();
  // Removals can be sent singly or as a list, so both are added up: Plain, Strong and Noted, each
  // of them once.
  EXPECT_EQ(removed + fight.Client.Take<PKS_ZC_IESOBJECT_REMOVE>().size(), 3);
}

TEST_F(Buffs, ADurationOfNothingEnds) {
  Add("Aura");
  Add("Noted", {.applyType = "Force", .overrideProps = {{"Stretch", 0}}});
  fight.Run(0.3);
  // A life time of 0 in the row means without end, as for Aura. A life time that the script brings
  // down to 0 is over.
  EXPECT_EQ(Names(), "Aura ");
}

TEST_F(Buffs, AreSavedAndLoaded) {
  StandInClient saver;
  Seq<WebGameService::Contracts::Models::Persistency::BuffData> saved{empty};
  saver.On([&](const Web::QuerySaveBuff& command) { saved = command.BuffList; });
  fight.Client.Zone->PersistencyClient(&saver);
  Add("Aura");
  Add("Secret");
  Add("Noted", {.applyType = "Force", .overrideProps = {{"Stretch", 2}}});
  fight.Run(7.3);
  EXPECT_FALSE(buffs.SaveData().IsPending());
  // Saving leaves the buffs of a player who stays after all.
  EXPECT_EQ(Names(), "Aura Secret Noted ");
  // Aura has no end and Secret is marked as not to be saved, which leaves Noted. Its 10 seconds
  // were doubled to 20, and after 7.3 the remaining 12.7 are stored as 12.
  ASSERT_EQ(saved.size(), 1);
  EXPECT_EQ(saved[0].Duration, 12);

  buffs.RemoveBuff("Noted");
  LogLines log;
  // Without a name, the buff has to be found by its ClassId.
  saved.At(0).ClassName = "";
  saved.Add({999});
  saved.Add({116});  // whose row has a mistake since then
  // The same buff twice must still give one entry, and the faulty ones before it must not stop the
  // loading.
  saved.Add(saved[0]);
  buffs.LoadBuffs(saved);
  EXPECT_EQ(Names(), "Aura Secret Noted ");
  EXPECT_NE(log.Take().find("class not found - idspace:Buff, classid:999"), std::string::npos);
  // The stored time holds as it is. If the script's factor of 2 were applied again, it would be
  // 24.
  EXPECT_NEAR(buffs.FindBuffClassName("Noted")->DurationTime(), 12, 1e-9);
  EXPECT_EQ(buffs.GetBuffListPacket("self")->objects.size(), 1);
  EXPECT_EQ(buffs.GetBuffListPacket("global")->objects.size(), 2);
  // The saver is local to this test while the zone belongs to the fixture, so the zone must let go
  // of it first.
  fight.Client.Zone->PersistencyClient(nullptr);
}

TEST_F(Buffs, ShowWhoHides) {
  Add("Hidden");
  Add("Plain");
  EXPECT_TRUE(player.IgnoreTargeting());
  BuffHelper::Add(&wolf, "Eyes", {.applyType = "Force"});
  // The wolf's detection range of 8 reaches the player, and the next frame takes away the
  // detectable buff but leaves Plain.
  fight.Frame();
  EXPECT_EQ(Names(), "Plain ");
}

TEST_F(Buffs, HoldTheirOwner) {
  BuffHelper::AddWithApply(&wolf, &player, "Held", {.applyType = "Force"});
  // The caster is noted at once, but the attached state and the caster's count follow when frames
  // run, both on the way in and on the way out.
  EXPECT_EQ(player.Battle()->AttachedInfo.AttachCasterHandle, wolf.Handle());
  fight.Run(0.3);
  EXPECT_TRUE(player.IsAttached());
  EXPECT_EQ(wolf.Battle()->CurrentAttachedCount(), 1);
  buffs.RemoveBuff("", GameCommon::ACTIONFSMSTATE::ATTACHED);
  fight.Run(0.3);
  EXPECT_FALSE(player.IsAttached());
  EXPECT_EQ(wolf.Battle()->CurrentAttachedCount(), 0);

  Add("Mute");
  EXPECT_TRUE(buffs.UnusableActiveSkill());
}
