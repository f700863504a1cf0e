// Scripts of monsters and partners, each on a wolf's body.
#include <gtest/gtest.h>

#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Npc/NpcBase.h"

using namespace ZoneServerLib;
using Scripting::INpcScript;

namespace {

struct MonstersTest : testing::Test {
  Tests::Owner stage;
  FieldObject& player = stage.Player;
  int32_t lastId = 500;

  void AddRows(std::string_view table, std::initializer_list<std::string_view> names, std::string_view columns = "") {
    std::string rows;
    for (const auto name : names) rows += Format("<class ClassId=\"{0}\" ClassName=\"{1}\" {2}/>", ++lastId, name, columns);
    stage.Data.Add(Format("<idspace id=\"{0}\">{1}</idspace>", table, rows));
  }
  // Adds an NPC with a new row that has the name of its script.
  FieldObject& Add(std::string_view script, Vec2 position = {5, 0}, std::string_view columns = "") {
    // The row is made with the first NPC of a script. Later calls with the same script reuse it,
    // and their columns have no effect.
    if (!IES::IESTableManager::GetClass("Npc", script))
      stage.Data.Add(
          Format(R"(<idspace id="Npc" partial="true"><category name="Monster"><class ClassId="{0}" ClassName="{1}" Extend="Wolf" )"
                 R"(Script="{1}" BTFileName="" {2}/></category></idspace>)",
                 ++lastId, script, columns));
    return stage.Add("Npc", script, position);
  }
  static INpcScript& ScriptOf(FieldObject& npc) { return dynamic_cast<INpcScript&>(*npc.ScriptClass()); }
  // Runs no frame, so tests add Run or Frame where a buff or a removal has to take effect first.
  static void Update(FieldObject& npc, int32_t times = 1) {
    for (int32_t i = 0; i < times; ++i) ScriptOf(npc).OnUpdate(1);
  }
  static int32_t LevelOf(FieldObject& fo, std::string_view buff) { return fo.HasBuff(buff) ? fo.BuffLevel(buff) : 0; }
  // Taking empties the client's list, so a bare call drops older notices.
  size_t Notices() { return stage.Client.Take<Packet::Message::PKS_ZC_NPC_NOTICE>().size(); }
};

// Rows may give any script to any NPC, so none may fail on one without other data.
TEST_F(MonstersTest, EachScriptRunsOnABareNpc) {
  LogLines log;
  int32_t count = 0;
  for (const auto* script = Scripting::ScriptClass::First(); script; script = script->Next) {
    // Scripts of other categories aren't INpcScripts, so they are skipped before one is made as
    // such.
    if (script->Category != INpcScript::Category) continue;
    // The base class of a script can be seen on an instance, so one is made and dropped at once.
    if (!dynamic_cast<Scripting::Npc::NpcBase*>(std::unique_ptr<INpcScript>(script->New<INpcScript>()).get())) continue;
    ++count;
    FieldObject& npc = Add(script->Name, {6, 0});
    // The script may end its own NPC while the stage runs, so the NPC is looked up again by its
    // handle before each blow.
    const int32_t handle = npc.Handle();
    stage.Run(2);
    // Two ways to die are tried: first by damage, then, if the NPC is still there, directly. That
    // also clears the place for the next script.
    if (const auto left = stage.Map->GetFieldObject(handle)) Scripting::DOTHelper::Suicide(left, GameCommon::EDamageType::Melee);
    stage.Run(0.3);
    if (const auto left = stage.Map->GetFieldObject(handle)) left->Suicide();
    const std::string lines = log.Take();
    EXPECT_EQ(lines.find("raise exception"), std::string::npos) << script->Name << ": " << lines;
  }
  // Without this, an empty list of scripts would pass.
  EXPECT_GT(count, 100);
}

TEST_F(MonstersTest, HateSpreadsOnceThroughAPack) {
  FieldObject &first = Add("DungeonCommon"), &near = Add("DungeonCommon", {7, 0}), &far = Add("DungeonCommon", {25, 0});
  const auto hate = [&](FieldObject& npc) { return npc.AggroTable()->GetAggro(player.Handle()); };
  first.AggroTable()->AddAggro(player.Handle(), 10);
  first.AggroTable()->AddAggro(player.Handle(), 5);
  EXPECT_EQ(hate(first), 15);
  // The first 10 went on to near, which is 2 away. The later 5 didn't, as the player was hated
  // already. At a distance of 20, far hears of neither.
  EXPECT_EQ(hate(near), 10);
  EXPECT_EQ(hate(far), 0);
}

TEST_F(MonstersTest, BossesShareTheirHateWithTheirOwnMinions) {
  FieldObject &boss = Add("BossNpc"), &own = Add("DungeonCommon", {6, 0}), &other = Add("NpcBase", {6, 1});
  // Both bear the tag, but the owner of other is the player.
  for (FieldObject* minion : {&own, &other}) minion->AddTag("Minion");
  own.Set("OwnerHandle", boss.Handle());
  other.Set("OwnerHandle", player.Handle());
  // The minion's pack includes its boss, with which it shares its hate again; that must end.
  boss.AggroTable()->AddAggro(player.Handle(), 10);
  EXPECT_GE(own.AggroTable()->GetAggro(player.Handle()), 10);
  // Its own 10, and at most one echo of 10 from the minion.
  EXPECT_LE(boss.AggroTable()->GetAggro(player.Handle()), 20);
}

TEST_F(MonstersTest, SpawnsAreAnnouncedOnceWhenAPlayerIsNear) {
  AddRows("NoticeMsg", {"Dungeon_Spawn"}, "ArgsCount=\"1\"");
  for (const auto& [script, grade, expected] :
       std::initializer_list<std::tuple<const char*, const char*, size_t>>{{"DungeonBoss", "StageBoss", 1},
                                                                           {"DungeonBoss", "Elite", 0},
                                                                           {"DungeonCommon", "Elite", 1},
                                                                           {"DungeonElite_NoNotice", "Elite", 0}}) {
    FieldObject& npc = Add(script, {20, 0});
    // The grade is set once the NPC is on the map, so the script has to look at it in its updates.
    // DungeonBoss announces a StageBoss and not an Elite, while DungeonCommon does announce an
    // Elite.
    npc.Set("MonsterGrade", grade);
    Notices();
    Update(npc);
    EXPECT_EQ(Notices(), 0u) << script;
    npc.Position({5, 0});
    // Two updates near the player, so that a second notice would show.
    Update(npc, 2);
    EXPECT_EQ(Notices(), expected) << script << grade;
    npc.Suicide();
  }
}

TEST_F(MonstersTest, StatuesShieldOneAnother) {
  AddRows("Buff", {"Invulnerable_infinity", "UniqueRaid_DevilStatue_buff_2", "RangeBuff_DevilStatue_player"});
  constexpr const char* kFirst = "Devil_Statue_uniqueRaidDungeon_1";
  stage.Data.Add(Format(
      R"(<idspace id="Npc" partial="true"><category name="Monster"><class ClassId="900" ClassName="{0}" Extend="Wolf"/></category></idspace>)",
      kFirst));
  FieldObject &second = Add("UniqueRaidDevil_statue2"), &first = stage.Add("Npc", kFirst, {6, 0}), &boss = Add("NpcBase", {6, 1});
  auto& script = ScriptOf(second);
  second.Set("OwnerHandle", boss.Handle());
  // Called again by hand: when second came to the map, there was neither another statue nor an
  // owner to find.
  script.OnEnteredMap();
  EXPECT_TRUE(first.HasBuff("Invulnerable_infinity"));
  EXPECT_TRUE(boss.HasBuff("UniqueRaid_DevilStatue_buff_2"));
  EXPECT_FALSE(second.HasBuff("Invulnerable_infinity"));

  // Both come into range, but the buff is for the player and not for the statue's owner.
  for (const Ptr<FieldObject> target : {Ptr<FieldObject>(&player), Ptr<FieldObject>(&boss)}) script.OnEnterInRange(target);
  EXPECT_TRUE(player.HasBuff("RangeBuff_DevilStatue_player"));
  EXPECT_FALSE(boss.HasBuff("RangeBuff_DevilStatue_player"));
  script.OnLeaveInRange(&player);
  // Its death takes off what it gave to the others. The run after it lets the removals take
  // effect.
  script.OnDead(&player);
  stage.Run(0.2);
  EXPECT_FALSE(player.HasBuff("RangeBuff_DevilStatue_player"));
  EXPECT_FALSE(first.HasBuff("Invulnerable_infinity"));
  EXPECT_FALSE(boss.HasBuff("UniqueRaid_DevilStatue_buff_2"));
}

TEST_F(MonstersTest, DummiesStrikeBackButNotForEver) {
  LogLines log;
  // Each of them answers a hit with one of its own, so the two could go on hitting one another.
  // The log shows whether they stopped by themselves or had to be stopped.
  FieldObject &one = Add("ScareCrow_Attack"), &two = Add("ScareCrow_Attack", {6, 0});
  HitMessage hit = Scripting::HitHelper::ScriptHit(1, GameCommon::EDamageType::Melee);
  hit.IsDOT = false;
  Scripting::HitHelper::Hit(&two, &one, hit);
  EXPECT_LT(one.HP(), one.MaxHP());
  EXPECT_LT(two.HP(), two.MaxHP());
  EXPECT_EQ(log.Take().find("Hits without end"), std::string::npos);
}

TEST_F(MonstersTest, TheDummySumsUpTheDamage) {
  AddRows("NoticeMsg", {"scarecrow_DamageCheck_1"}, "ArgsCount=\"1\"");
  AddRows("NoticeMsg", {"scarecrow_DamageCheck_2"});
  FieldObject& dummy = Add("ScareCrow_Damage");
  // Notices from the first moments are dropped, so that those counted below come from the hits.
  stage.Run(0.2);
  Notices();
  HitMessage hit;
  for (const double damage : {120.7, 50.0}) {
    hit.damage = damage;
    ScriptOf(dummy).OnRecv(&player, FieldBattleMsg::hit, &hit);
  }
  const auto notices = stage.Client.Take<Packet::Message::PKS_ZC_NPC_NOTICE>();
  ASSERT_EQ(notices.size(), 2u);
  EXPECT_NE(notices[1].ToString().view().find("PKS"), std::string_view::npos);
  // The next notice waits for 15 updates after the last hit; 14 are not enough.
  Update(dummy, 14);
  EXPECT_EQ(Notices(), 0u);
  Update(dummy);
  EXPECT_EQ(Notices(), 1u);
}

TEST_F(MonstersTest, RaidBossesPassOnePhaseAtATime) {
  AddRows("Buff", {"RankDungeon_BossPhase"});
  FieldObject& boss =
      Add("RaidBossCommon", {5, 0}, R"(Phase1Damage="1000" Phase2Damage="3000" Phase1MulAttackPower="2" Phase2MulAttackPower="3")");
  std::string powers;
  HitMessage hit;
  // The damage adds up: 600 stays under 1000, 1200 passes it and doubles 20 to 40, and 3700 passes
  // 3000 and triples that to 120. Alone, 2500 would not reach 3000, so the sum isn't reset with a
  // phase. The last hit finds no phase left and changes nothing.
  for (const double damage : {600, 600, 2500, 1}) {
    hit.damage = damage;
    ScriptOf(boss).OnRecv(&player, FieldBattleMsg::hit, &hit);
    powers += Format("{0} ", boss.GetInt("BaseAttackPower"));
  }
  EXPECT_EQ(powers, "20 40 120 120 ");
  EXPECT_TRUE(boss.HasBuff("RankDungeon_BossPhase"));
}

TEST_F(MonstersTest, SummonedThingsEnd) {
  struct Case {
    const char *script, *columns;
    // The update with which it ends; those before must leave it alive.
    int32_t updates;
  };
  for (const auto& [script, columns, updates] : std::initializer_list<Case>{{"MPCharge", "", 60},
                                                                            {"MinionCommon", "", 1},
                                                                            {"Hallucination", "DurationTime=\"3\"", 1},
                                                                            {"IronMaiden", "DurationTime=\"3\"", 1}}) {
    FieldObject& npc = Add(script, {5, 0}, columns);
    const int32_t handle = npc.Handle();
    // The frame lets the end take effect. An NPC that is dead but still on the map counts as
    // ended, too.
    const auto isThere = [&] {
      stage.Frame();
      const auto found = stage.Map->GetFieldObject(handle);
      return found && found->IsAlive();
    };
    Update(npc, updates - 1);
    EXPECT_TRUE(isThere()) << script;
    Update(npc);
    EXPECT_FALSE(isThere()) << script;
  }
  // Spins faster, but not in every frame.
  EXPECT_EQ(Add("BreakingWheel", {5, 0}, R"(UpdateInterval="0.5" RapidlySpin="0.45")").Get("UpdateInterval"), 0.1);
}

// The first hit, the last hit and the most damage: one entry for each player.
TEST_F(MonstersTest, FieldBossesRewardTheirHunters) {
  // The category is named after the map. Amounts of 1, 2, 4 and 8 let a sum tell which rewards are
  // in it.
  stage.Data.Add(Format(R"(<idspace id="FieldBossRewards"><category name="{0}">
      <subcategory name="FirstAttackReward"><class ClassId="1" ClassName="f" RewardItem="{{Ore:1}}"/></subcategory>
      <subcategory name="LastAttackReward"><class ClassId="2" ClassName="l" RewardItem="{{Ore:2}}"/></subcategory>
      <subcategory name="RankingReward"><class ClassId="3" ClassName="r1" LowerRank="1" RewardItem="{{Ore:4}}"/>
        <class ClassId="4" ClassName="r2" LowerRank="5" RewardItem="{{Ore:8}}"/></subcategory></category></idspace>)",
                        stage.Map->ClassName()));
  LogLines log;
  stage.Engine.IsLocal(false);
  FieldObject& boss = Add("FieldBossCommon");
  FieldObject& other = stage.AddPlayer({3, 0}).Player();
  // This player hits first but has no inventory, which must not keep the others from their
  // rewards.
  other.RemoveComp<FocItemInventory>();
  DOTMessage tick;
  // A wild monster's damage counts for nobody.
  ScriptOf(boss).OnRecv(&stage.Wolf, FieldBattleMsg::DOT, &tick);
  tick.damage = 60;
  boss.HP(40);  // the damage exceeds the remaining HP, but the boss lives
  ScriptOf(boss).OnRecv(&other, FieldBattleMsg::DOT, &tick);
  boss.HP(0);
  ScriptOf(boss).OnRecv(&player, FieldBattleMsg::DOT, &tick);
  // Puts the player in the first rank, which is worth 4. With 2 for the last hit that makes 6; the
  // first hit was the other player's.
  FieldObjectExtensions::AddContribution(&boss, &player, 100);
  // No killer is named: the rewards rest on the hits and contributions recorded before.
  ScriptOf(boss).OnDead(nullptr);
  stage.Settle();
  EXPECT_EQ(stage.Held(), "Ore:6 0$") << log.Take();
}

TEST_F(MonstersTest, RankingDungeonsPayForTheirBossesThemselves) {
  FieldObject& boss = Add("BossNpc");
  const auto rewards = [&] {
    stage.Client.Received.clear();
    ScriptOf(boss).OnDead(&player);
    return stage.Client.Take<Packet::Message::PKS_ZC_REWARD>().size();
  };
  EXPECT_EQ(rewards(), 1u);
  // The same script on the same body as above, but in another category of rows, and that is what
  // turns the reward off.
  stage.Data.Add(R"(<idspace id="Npc" partial="true"><category name="Monster_rankingDungeon">
      <class ClassId="901" ClassName="RankBoss" Extend="Wolf" Script="BossNpc" BTFileName=""/></category></idspace>)");
  FieldObject& ranked = stage.Add("Npc", "RankBoss", {5, 1});
  stage.Client.Received.clear();
  EXPECT_EQ(ScriptOf(ranked).OnDead(&player), 2);
  EXPECT_EQ(stage.Client.Take<Packet::Message::PKS_ZC_REWARD>().size(), 0u);
}

// Records each dialogue instead of showing it, as dialogs/movie/quest/triggered; the arguments
// without a name are left out.
struct FakeDialogs : FocDialogManager {
  std::string Shown;
  void AddDialogMovie(int32_t, std::string_view dialogs, std::string_view movie, std::string_view, bool, std::string_view questName,
                      bool triggered, const Seq<int32_t>&, const Str&) override {
    Shown += Format("{0}/{1}/{2}/{3} ", dialogs, movie, questName, triggered);
  }
};

TEST_F(MonstersTest, TalkersAnswerPlayersOnly) {
  stage.Data.Add(
      R"(<idspace id="DialogExtend"><class ClassId="1" ClassName="Chat" PreQuestDialog="{Hello}" ClickMovie="Wave"/></idspace>)");
  auto& dialogs = Tests::Replace<FocDialogManager, FakeDialogs>(player);
  FieldObject& npc = Add("TalkableNpc");
  InteractionMessage click;
  const auto answerTo = [&](FieldObject& clicker, Ptr<Messages::ScriptMsgBase> body) {
    npc.OnReceiveScriptMsg(&clicker, ScriptMsg::click, body);
    // Hands out the text and empties it, so each answer stands alone.
    return std::exchange(dialogs.Shown, "");
  };
  EXPECT_EQ(answerTo(player, &click), "");  // it has no dialogue
  npc.Set("DialogExtend", "Chat");
  EXPECT_EQ(answerTo(player, &click).substr(0, 5), "Hello");
  // A click needs an InteractionMessage and a player; if either is missing, nothing is shown.
  EXPECT_EQ(answerTo(player, nullptr), "");
  EXPECT_EQ(answerTo(stage.Wolf, &click), "");
}

TEST_F(MonstersTest, EscortsDontChatter) {
  AddRows("NoticeMsg", {"EscortMsg_1", "EscortMsg_2"});
  FieldObject& npc = Add("EscortNpc");
  stage.Run(0.2);
  Notices();
  const auto hear = [&](std::string_view id) {
    npc.OnReceiveScriptMsg(&player, id);
    return Notices();
  };
  EXPECT_EQ(hear(ScriptMsg::letsMove), 0u);
  // Outside a quest it stays silent. In one it speaks, but a message right after that gets no
  // notice. After 2.1 seconds it may speak again; what it said meanwhile is dropped so that one
  // answer is counted.
  npc.Set("IsInQuest", true);
  EXPECT_EQ(hear(ScriptMsg::letsMove), 1u);
  EXPECT_EQ(hear(ScriptMsg::monsterNearBy), 0u);
  stage.Run(2.1);
  Notices();
  EXPECT_EQ(hear(ScriptMsg::monsterNearBy), 1u);
}

TEST_F(MonstersTest, FellowsKnowTheirPlace) {
  std::string found;
  for (const char* attribute : {"Poison", "Holy", "None", "Sugar"}) {
    AddRows("Fellow", {attribute}, Format("Attribute=\"{0}\"", attribute));
    const std::string name = Format("{0}Fellow", attribute);
    // lastId is still the id of the Fellow row that AddRows has just made, so the NPC gets the
    // same number and its FellowId points to that row. Raising the id in between would break the
    // link.
    stage.Data.Add(Format(R"(<idspace id="Npc" partial="true"><category name="Monster"><class ClassId="{0}" ClassName="{1}" Extend="Wolf" )"
                          R"(Script="Fellow_Common" BTFileName="" FellowId="{0}"/></category></idspace>)",
                          lastId, name));
    FieldObject& fellow = stage.Add("Npc", name, {5, 0});
    found += Format("{0}-{1}-{2} ", fellow.GetStringOrDefault("FellowAttribute"),
                    fellow.GetIntOrDefault(Format("{0}AttributeLevel", attribute)), fellow.GetStringOrDefault("DefenderAttribute"));
  }
  // Poison and Holy are taken over at level 1, and Holy also becomes the DefenderAttribute. None
  // and an unknown word leave all three unset.
  EXPECT_EQ(found, "Poison-1- Holy-1-Holy -0- -0- ");

  FieldObject& fellow = Add("Fellow_Base");
  EXPECT_EQ(fellow.GetInt("SummonerChaseRangeWhenCombat"), 10);
  EXPECT_EQ(fellow.GetInt("TargetOffset"), 1);
  fellow.Set("BaseResurrectionCoolDown", 30);
  // The result follows the property, unlike the 2 that BossNpc gives.
  EXPECT_EQ(ScriptOf(fellow).OnDead(&player), 30);
  EXPECT_FALSE(ScriptOf(fellow).OnPostDead());
}

// Nobody has destroyed the wheel, so its caster does at the end of its time, and gets the buff.
TEST_F(MonstersTest, WheelsOfLaimaBlessTheirCaster) {
  AddRows("Buff", {"LaimaHpRegen", "LaimaMpRegen", "LaimaBoostGameMoney", "LaimaSpeedBuff"});
  Add("LaimaWheel").Suicide();
  // The caster's handle goes in with the creation, so the wheel has it from the start.
  const auto wheel = ScriptLib::Util::CreateNPC(*stage.Map, "LaimaWheel", {5, 0}, 0, 1, {{Sym("SkillCasterHandle"), player.Handle()}});
  ASSERT_TRUE(wheel);
  stage.Frame();
  ScriptOf(*wheel).OnUpdate(1);
  EXPECT_FALSE(wheel->IsAlive());
  stage.Run(0.5);
  EXPECT_TRUE(player.HasBuff("LaimaMpRegen"));  // the draw is 50
}

TEST_F(MonstersTest, WantedTargetsAreHatedFromTheStart) {
  LogLines log;
  FieldObject& hunter = Add("DungeonCommon_WantedTarget", {5, 0}, R"(WantedTargetClassName="Wolf" WantedHateValue="50")");
  const double before = hunter.AggroTable()->GetAggro(stage.Wolf.Handle());
  // Read before the updates below: the hate is there on arrival. It may be more than 50, so the
  // growth of 1 per update is measured from what was found.
  EXPECT_GE(before, 50);
  Update(hunter, 3);
  EXPECT_EQ(hunter.AggroTable()->GetAggro(stage.Wolf.Handle()), before + 3);
  log.Take();
  // The warning bears the name of the common script, though the boss's is the one added.
  Add("DungeonBoss_WantedTarget", {5, 1}, R"(WantedTargetClassName="Nobody")");
  EXPECT_NE(log.Take().find("W DungeonCommon_WantedTarget: Wanted Target is Missing or Killed"), std::string::npos);
}

TEST_F(MonstersTest, PlayersAreStrongerOnceTheGuardsAreDead) {
  AddRows("Buff", {"Freed"});
  // Freed:2 is the buff Freed at level 2. The watcher's body is a wolf too, but its class name
  // differs, so it doesn't wait for its own death.
  FieldObject& watcher = Add("DungeonMonsterCheck", {5, 0}, R"(CheckMonsters="{Wolf}" CheckMonsterAllKillBuff="{Freed:2}")");
  Update(watcher);
  EXPECT_EQ(LevelOf(player, "Freed"), 0);
  stage.Wolf.Suicide();
  stage.Frame();
  Update(watcher, 2);
  EXPECT_EQ(LevelOf(player, "Freed"), 2);
}

}  // namespace
