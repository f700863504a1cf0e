/*
 * Checks how ProgressCheckerBase decides from a quest's columns and a message whether the quest
 * moves on. The constructor fills the data tables, and each case then adds its own quest row.
 * Counts passes that row, a trigger name and a message to OnNext; Start runs OnStart on a step and
 * returns the events that the fake quests have noted. Items given to the player stay for the rest
 * of a test, so the order of giving and asking matters.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "data/IES/IESObject.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "tests/zone/FakeQuests.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Quests/ProgressCheckerCommon.h"
#include "zone/Scripting/ProgressCheckerBase.h"

using namespace ZoneServerLib;
using Scripting::ProgressCheckerBase;

namespace {

// A bare step on a quest row. OnStart writes values such as WaitTime into it, which a test can
// read as long as it holds the step.
struct FakeStep : ProgressCheckerCommon {
  FakeStep(IESClass& row, FieldObject& owner) : ProgressCheckerCommon(&row, owner, {}, GameCommon::EIdspace::Quest) {}
};
// Reports class 1, the make_chair row, as the current craft, so that the craft steps find one
// under way when they start.
struct OneCraft : FocQuestCraft {
  int32_t CurrentCraftClassId() override { return 1; }
};

struct ProgressCheckerTest : testing::Test {
  Tests::Owner owner;
  FieldObject& player = owner.Player;
  // Takes the place of the player's FocQuestSub, so player has to be declared before it.
  FakeSubQuests& quests = Tests::Replace<FocQuestSub, FakeSubQuests>(player);
  ProgressCheckerBase condition;
  LogLines log;

  ProgressCheckerTest() {
    // The kill test relies on scripted having IsLocalGen="false". The talk test relies on elder
    // having the DialogExtend elders, through which an NPC of another name can stand in for it.
    owner.Data.Add(R"(<idspace id="Npc"><class ClassId="91" ClassName="scripted" IsLocalGen="false"/>
      <class ClassId="92" ClassName="elder" DialogExtend="elders"/></idspace>)");
    // The category decides for KillAny: a kill in wood, a Field, counts, and one in cave, a
    // Dungeon, does not.
    owner.Data.Add(R"(<idspace id="Zone"><category name="Dungeon"><class ClassId="91" ClassName="cave"/></category>
      <category name="Field"><class ClassId="92" ClassName="wood"/></category></idspace>)");
    // The dagger has no category of its own. It is equipment only through Extend, which leads to
    // the blade in Category_Equip, and GatherEquipItem has to follow that.
    owner.Data.Add(R"(<idspace id="Item"><category name="Category_Equip"><class ClassId="9001" ClassName="blade"/></category>
      <class ClassId="9002" ClassName="dagger" Extend="blade"/>
      <class ClassId="9003" ClassName="wood_log" MaxStackPerSlot="99"/><class ClassId="9004" ClassName="nail" MaxStackPerSlot="99"/></idspace>)");
    // A chair takes 2 logs and 3 nails. The recipe names its product indirectly: CraftResult is a
    // category of the CraftResult table, and the rows in it name the items.
    owner.Data.Add(R"(<idspace id="Craft">
      <class ClassId="1" ClassName="make_chair" class_group="Furniture" CraftResult="chairs" Material1="wood_log" Material1Count="2" Material2="nail" Material2Count="3"/>
      </idspace>)");
    owner.Data.Add(R"(<idspace id="CraftResult"><category name="chairs">
      <class ClassId="1" ClassName="chair" RewardClassName="chair"/></category></idspace>)");
    // What a board offers is found in steps: the NPC board has the DialogExtend boards, whose
    // ClickDialog lists offers, whose QUEST_START choices name hunt and fish. Those are quests 1
    // and 2.
    owner.Data.Add(R"(<idspace id="StaticNpc"><class ClassId="91" ClassName="board" DialogExtend="boards"/></idspace>)");
    owner.Data.Add(R"(<idspace id="DialogExtend"><class ClassId="1" ClassName="boards" ClickDialog="offers;more"/></idspace>)");
    owner.Data.Add(R"(<idspace id="DIALOG"><class ClassId="1" ClassName="offers" SelectDialog1Type="QUEST_START" SelectDialog1Arg="hunt"
      SelectDialog2Type="QUEST_START" SelectDialog2Arg="fish" SelectDialog3Type="SHOP" SelectDialog4Type="QUEST_START" SelectDialog4Arg="dig"/></idspace>)");
    owner.Data.Add(R"(<idspace id="Quest"><class ClassId="1" ClassName="hunt"/><class ClassId="2" ClassName="fish"/></idspace>)");
  }

  // A new quest with those columns besides its type.
  IESClass& Quest(const std::string& type, const std::string& columns) {
    // The counter keeps names and ids apart: the first call in a test makes quest1 with ClassId
    // 101, clear of the quests 1 and 2 above. The columns go into the XML as they are, so their
    // values need quotes of their own.
    const std::string name = Format("quest{0}", ++count);
    owner.Data.Add(Format("<idspace id='Quest'><class ClassId='{0}' ClassName='{1}' QuestType='{2}' {3}/></idspace>", 100 + count, name,
                          type, columns));
    return *IES::IESTableManager::GetClass("Quest", name);
  }
  // Makes a new quest at each call, so two calls with the same columns do not share a row. The
  // message is a non-const reference because OnNext takes a pointer to it; callers have to keep it
  // in a variable.
  bool Counts(const std::string& type, const std::string& columns, std::string_view trigger, MessageBase& body) {
    return condition.OnNext(&player, &Quest(type, columns), trigger, &body);
  }
  // The events that the player gets when the step starts.
  std::string Start(const std::string& type, const std::string& columns = "") {
    // The step ends with this call and only the events remain. Tests that look at values stored in
    // the step make their own.
    FakeStep step(Quest(type, columns), player);
    EXPECT_TRUE(condition.OnStart(&player, &step));
    return quests.Take();
  }

 private:
  int32_t count = 0;
};

// By default the kill happens in a Field zone and in the player's own zone, the case in which the
// most quest types count it.
NotifyNpcKillMessage Kill(const char* npc, const char* zone = "wood", bool isLocal = true) {
  NotifyNpcKillMessage message;
  message.ClassNameOfTarget = npc;
  message.ZoneName = zone;
  message.isLocal = isLocal;
  return message;
}
NotifyProgressMessage About(const Str& target) {
  NotifyProgressMessage message;
  message.ClassNameOfTarget = target;
  return message;
}

}  // namespace

TEST_F(ProgressCheckerTest, KillsCount) {
  // The Kill row without a trigger also has an empty NPC name: two empty names must not match. The
  // zone nowhere has no row, and KillAny does not count there. The number in Target matters as
  // well as the name: Wolf counts with 10000 and not with 0. A rootcrystal does not count for
  // KillZone even in the right zone, and an unknown type such as Dance counts nothing.
  const struct {
    const char *type, *columns, *npc, *zone;
    bool counts;
  } cases[] = {
      {"Kill", "trigger='Wolf'", "Wolf", "wood", true},
      {"Kill", "trigger='Wolf'", "test_boar", "wood", false},
      {"Kill", "trigger_job='{Warrior:Wolf}'", "Wolf", "wood", true},
      {"Kill", "", "", "wood", false},
      {"KillAny", "", "Wolf", "wood", true},
      {"KillAny", "", "Wolf", "cave", false},
      {"KillAny", "", "Wolf", "nowhere", false},
      {"KillZone", "trigger='cave'", "Wolf", "cave", true},
      {"KillZone", "trigger='cave'", "rootcrystal", "cave", false},
      {"KillGroup", "trigger='test_boar;Wolf'", "Wolf", "wood", true},
      {"KillGroup", "trigger='test_boar;Wolf'", "test_slime", "wood", false},
      {"GatherStack", "Target='{Wolf:10000}'", "Wolf", "wood", true},
      {"GatherStack", "Target='{Wolf:0}'", "Wolf", "wood", false},
      {"GatherStack", "Target='{Wolf:10000}'", "test_boar", "wood", false},
      {"Dance", "trigger='Wolf'", "Wolf", "wood", false},
  };
  for (const auto& [type, columns, npc, zone, counts] : cases) {
    auto kill = Kill(npc, zone);
    EXPECT_EQ(Counts(type, columns, "Kill_Npc", kill), counts) << type << columns << npc;
    // The same kill under another trigger name must not count, whatever the row says.
    EXPECT_FALSE(Counts(type, columns, "Npc_Dead", kill));
  }
  // Kills of NPCs that a script has spawned only count outside the player's own zone.
  for (const char* type : {"Kill", "KillAny", "KillGroup", "GatherStack"}) {
    // Both kills name the zone wood and differ only in isLocal, so it is that flag that decides.
    // One set of columns serves all four types: Kill and KillGroup need the trigger, GatherStack
    // needs Target.
    auto here = Kill("scripted"), elsewhere = Kill("scripted", "wood", false);
    EXPECT_FALSE(Counts(type, "trigger='scripted' Target='{scripted:10000}'", "Kill_Npc", here)) << type;
    EXPECT_TRUE(Counts(type, "trigger='scripted' Target='{scripted:10000}'", "Kill_Npc", elsewhere)) << type;
  }
}

TEST_F(ProgressCheckerTest, ItemsCount) {
  // The second value is the change in the number of items. A loss, as in -1, never counts here,
  // even if the item fits.
  ItemCountUpdateMessage won("Ore", 2), lost("Ore", -1), dagger("dagger", 1), soldDagger("dagger", -1);
  EXPECT_TRUE(Counts("GatherItem", "", "Gather_Item", won));
  EXPECT_FALSE(Counts("GatherItem", "", "Gather_Item", lost));
  EXPECT_FALSE(Counts("GatherItem", "trigger='Gem'", "Gather_Item", won));
  EXPECT_TRUE(Counts("GatherEquipItem", "", "Gather_Item", dagger));
  EXPECT_FALSE(Counts("GatherEquipItem", "", "Gather_Item", soldDagger));
  EXPECT_FALSE(Counts("GatherEquipItem", "", "Gather_Item", won));

  // The message names no item, because these types look at what the player holds: the answer is no
  // before the two logs are given and yes after. Without a trigger there is nothing to look for,
  // so it stays no.
  auto check = About("");
  EXPECT_FALSE(Counts("HaveItem", "trigger='wood_log'", "Have_Item", check));
  owner.Give("wood_log", 2);
  EXPECT_TRUE(Counts("HaveItemCraft", "trigger='wood_log'", "Have_Item", check));
  EXPECT_FALSE(Counts("HaveItem", "", "Have_Item", check));

  NotifyItemLevelUpMessage four, five;
  // Level 4 falls short of the trigger 5 and level 5 meets it. A trigger of 0 is no goal at all,
  // so even level 5 does not count.
  four.level = 4, five.level = 5;
  EXPECT_FALSE(Counts("ItemLevel", "trigger='5'", "Reinforce_Item", four));
  EXPECT_TRUE(Counts("ItemLevel", "trigger='5'", "Reinforce_Item", five));
  EXPECT_FALSE(Counts("ItemLevel", "trigger='0'", "Reinforce_Item", five));
}

TEST_F(ProgressCheckerTest, CraftsCountOnceAllMaterialsAreThere) {
  auto check = About("");
  ItemCountUpdateMessage won("nail", 1);
  owner.Give("wood_log", 2);
  // One nail short of the 3 that the recipe needs, with enough logs. The nail given further down
  // completes the set, and only then do both types count.
  owner.Give("nail", 2);
  EXPECT_FALSE(Counts("CraftGroupHaveItem", "trigger='Furniture'", "Have_Item", check));
  // The message tells of a nail but puts none into the inventory. CraftQuestHaveItem takes it as a
  // reason to look again and judges by what is held.
  EXPECT_FALSE(Counts("CraftQuestHaveItem", "trigger='chair'", "Gather_Item", won));
  owner.Give("nail");
  EXPECT_TRUE(Counts("CraftGroupHaveItem", "trigger='Furniture'", "Have_Item", check));
  EXPECT_TRUE(Counts("CraftQuestHaveItem", "trigger='chair'", "Gather_Item", won));
  // All materials are there, but no recipe belongs to the group Weapon.
  EXPECT_FALSE(Counts("CraftGroupHaveItem", "trigger='Weapon'", "Have_Item", check));

  NotifyItemCraftedMessage chair, table;
  chair.ClassNameOfTarget = "chair", table.ClassNameOfTarget = "table";
  EXPECT_TRUE(Counts("CraftGroup", "trigger='Furniture'", "Craft_Item", chair));
  log.Take();
  EXPECT_FALSE(Counts("CraftGroup", "trigger='Furniture'", "Craft_Item", table));
  EXPECT_EQ(log.Take(), "E QuestHelpFuncs: There is no recipe with resultItem:table\n");
  // New rows are seen.
  owner.Data.Add(R"(<idspace id="CraftResult"><category name="chairs">
    <class ClassId="2" ClassName="table" RewardClassName="table"/></category></idspace>)");
  // The new row joins the category chairs, which make_chair names as its result, so a table now
  // leads to the Furniture recipe. This would fail if the search that found nothing before were
  // remembered.
  EXPECT_TRUE(Counts("CraftGroup", "trigger='Furniture'", "Craft_Item", table));
  // The message names the recipe and the quest names the product, so the checker has to get from
  // make_chair to chair.
  auto started = About("make_chair");
  EXPECT_TRUE(Counts("CraftQuestStart", "trigger='chair'", "Craft_Quest_Start", started));
}

// What he makes, improves, puts on or clears has to be what the quest names; what he has already is no deed.
TEST_F(ProgressCheckerTest, OnlyTheNamedThingIsDone) {
  // With the materials and a blade in the inventory, the cases that expect no cannot fail merely
  // for want of items.
  owner.Give("wood_log", 2);
  owner.Give("nail", 3);
  owner.Give("blade");
  NotifyItemCraftedMessage crafted;
  NotifyItemEquippedMessage equipped;
  NotifyDungeonMessage cleared;
  crafted.ClassNameOfTarget = equipped.ClassNameOfTarget = "blade", cleared.DungeonClassName = "cave";
  auto blade = About("blade"), check = About("");
  ItemCountUpdateMessage won("nail", 1);
  // The body is a reference, so each message keeps its own type and has to outlive the table.
  // Enchant and Transcendence need a trigger: an empty one does not stand for any item. In the
  // last case the dungeon stands in Target, which does not make up for the wrong trigger.
  const struct {
    const char *type, *columns, *event;
    MessageBase& body;
    bool counts;
  } cases[] = {
      {"Craft", "trigger='blade'", "Craft_Item", crafted, true},
      {"Craft", "trigger='blade'", "Have_Item", check, false},
      {"CraftQuestStart", "trigger='chair'", "Have_Item", check, false},
      {"CraftGroupStart", "trigger='Furniture'", "Gather_Item", won, false},
      {"EquipItem", "trigger='blade'", "Equip_Item", equipped, true},
      {"Enchant", "trigger='blade'", "Enchant_Item", blade, true},
      {"Enchant", "trigger='dagger'", "Enchant_Item", blade, false},
      {"Enchant", "", "Enchant_Item", blade, false},
      {"Transcendence", "trigger='blade'", "Transcendence_Item", blade, true},
      {"Transcendence", "", "Transcendence_Item", blade, false},
      {"DungeonClear", "trigger='cave'", "Dungeon_Clear", cleared, true},
      {"DungeonClear", "trigger='tower' Target='{cave}'", "Dungeon_Clear", cleared, false},
  };
  for (const auto& each : cases)
    EXPECT_EQ(Counts(each.type, each.columns, each.event, each.body), each.counts) << each.type << " " << each.columns << " " << each.event;
}

TEST_F(ProgressCheckerTest, PlacesCount) {
  // Two circles: centres at x = 0 and x = 20, radius 5. The position 5 lies exactly on the first
  // one's edge and does not count; 16 is 4 away from the second centre and does.
  constexpr char kPlaces[] = "EventPosition='{(0,0,5);(20,0,5)}'";
  NotifyRegionMessage edge, inside;
  edge.CharacterPosition = {5, 0}, inside.CharacterPosition = {16, 0};
  EXPECT_FALSE(Counts("EnterRegion", kPlaces, "Enter_Region", edge));
  EXPECT_TRUE(Counts("WarpRegion", kPlaces, "Enter_Region", inside));

  // The index picks a circle, counted from 1, and may be left out. Player and NPC have to be in
  // the same circle: 1 and 20 are each inside one, but not the same one.
  const auto escort = [&](std::optional<int32_t> index, double player, double npc) {
    NotifyEscortNpcMessage message;
    message.CheckIndex = index, message.CharacterPosition = {player, 0}, message.NpcPosition = {npc, 0};
    return Counts("EscortNpc", kPlaces, "Escort_Npc", message);
  };
  EXPECT_TRUE(escort({}, 1, 2));
  EXPECT_FALSE(escort({}, 1, 20));
  // With index 2 the circle around 20 is meant: 19 and 21 are both 1 away from its centre. The
  // positions 1 and 2 would fit the first circle and are refused.
  EXPECT_TRUE(escort(2, 19, 21));
  EXPECT_FALSE(escort(2, 1, 2));
  // With two circles only 1 and 2 are valid. Other indexes count as no, without falling back to a
  // circle that would fit.
  for (const int32_t index : {0, 3, -1}) EXPECT_FALSE(escort(index, 1, 2));
}

TEST_F(ProgressCheckerTest, TalksAndQuestsCount) {
  // Made once and kept, as the message has to carry this quest's own name. Counts would make a row
  // whose name the test does not know beforehand.
  IESClass& talk = Quest("Trigger", "trigger='elder'");
  const auto click = [&](const char* npc, const char* extend, const Str& quest) {
    NotifyTriggerNpcMessage message;
    message.NpcName = npc, message.NpcDialogExtend = extend, message.QuestName = quest;
    return condition.OnNext(&player, &talk, "Trigger_Npc", &message);
  };
  EXPECT_TRUE(click("elder", "", talk.ClassName()));
  EXPECT_TRUE(click("uncle", "elders", talk.ClassName()));
  EXPECT_FALSE(click("uncle", "uncles", talk.ClassName()));
  EXPECT_FALSE(click("elder", "", "hunt"));

  NotifyUnlockQuestMessage unlocked;
  // One match is enough: the board offers quest 2, and 7 beside it does no harm. On its own, 7
  // does not count.
  unlocked.quests = Seq<int32_t>{7, 2};
  EXPECT_TRUE(Counts("BoardQuestStart", "trigger='board'", "Quest_Unlock", unlocked));
  unlocked.quests = Seq<int32_t>{7};
  EXPECT_FALSE(Counts("BoardQuestStart", "trigger='board'", "Quest_Unlock", unlocked));
  NotifyJobChangedMessage jobs;
  // Trigger and message both hold lists, and the shared Knight suffices.
  jobs.JobList = Seq<Str>{"Fighter", "Knight"};
  EXPECT_TRUE(Counts("JobChange", "trigger='Monk;Knight'", "Job_Change", jobs));
  auto time = About("hunt");
  EXPECT_FALSE(Counts("WaitTime", "trigger='5'", "Time_Wait", time));
  // A null message is answered with no instead of being read.
  EXPECT_FALSE(condition.OnNext(&player, &talk, "Trigger_Npc", nullptr));
}

// Of things only those count that he holds; of kupoles, jobs, boards and searches what is so already.
TEST_F(ProgressCheckerTest, AStepStartsWithWhatIsSoAlready) {
  quests.Unlocked = {2};
  Tests::Replace<FocQuestCraft, OneCraft>(player);
  player.CreateItemByHuntAndCollect("blade");
  // The blade is the only item given in this test, so the first one in the inventory is it.
  // EquipItem below still starts without an event, though the blade is worn.
  player.Items()->GetItems().begin()->second->IsEquipped(true);
  // Drops what giving and equipping the blade may have noted, or it would show up in the first
  // case.
  quests.Take();
  // The craft events differ in what they name: the group for CraftGroupStart, but the recipe
  // make_chair for CraftQuestStart, whose trigger is the product chair. The board's event carries
  // the id 2, the one unlocked quest that it offers.
  const struct {
    const char *type, *columns, *events;
  } cases[] = {
      {"HaveItem", "trigger='blade'", "NotifyHaveItemCheck: "},
      {"HaveItemCraft", "trigger='blade'", "NotifyHaveItemCheck: "},
      {"HaveItemShop", "trigger='blade'", "NotifyHaveItemCheck: "},
      {"EquipVidaru", "", "NotifyVidaruEquiped: "},
      {"CraftGroupStart", "trigger='Furniture'", "NotifyCraftGroupStarted:Furniture "},
      {"CraftQuestStart", "trigger='chair'", "NotifyCraftQuestStarted:make_chair "},
      {"BoardQuestStart", "trigger='board'", "NotifyQuestUnlocked:2 "},
      {"Kill", "trigger='Wolf'", ""},
      {"EquipItem", "trigger='blade'", ""},
      {"Craft", "trigger='blade'", ""},
      {"CraftQuestHaveItem", "trigger='chair'", ""},
      {"CraftGroupHaveItem", "trigger='Furniture'", ""},
      {"DungeonClear", "trigger='cave'", ""},
  };
  for (const auto& [type, columns, events] : cases) EXPECT_EQ(Start(type, columns), events) << type;

  FakeStep wait(Quest("WaitTime", "trigger='90'"), player), protect(Quest("ProtectNpc", "trigger='elder' Target='60'"), player);
  condition.OnStart(&player, &wait);
  condition.OnStart(&player, &protect);
  // Compares to the tick, so the clock has to stand still between OnStart and here. WaitTime takes
  // its 90 seconds from the trigger; ProtectNpc takes its 60 from Target, as its trigger names the
  // NPC.
  EXPECT_EQ(wait.GetLong("WaitTime"), (DateTime::UtcNow() + TimeSpan::FromSeconds(90)).Ticks());
  EXPECT_EQ(protect.GetLong("ProtectTime"), (DateTime::UtcNow() + TimeSpan::FromSeconds(60)).Ticks());
  EXPECT_EQ(protect.GetString("ProtectNpc"), "elder");
}

TEST_F(ProgressCheckerTest, TheKilledDropWhatTheQuestWants) {
  auto kill = Kill("Wolf");
  // The trigger names the item to drop and Target the NPC that drops it. One kill puts one nail
  // into the inventory.
  condition.OnReceiveMsg(&player, &Quest("GatherQuestItem", "trigger='nail' Target='{Wolf:10000}'"), "Kill_Npc", &kill);
  EXPECT_EQ(player.Items()->GetItemStackCount("nail"), 1);
  // Each row breaks one condition: another NPC, a 0 in place of 10000, no item named. The call
  // after the loop keeps the columns and changes the quest type, and the count has to stay at 1
  // through all four.
  for (const char* columns : {"trigger='nail' Target='{test_boar:10000}'", "trigger='nail' Target='{Wolf:0}'", "Target='{Wolf:10000}'"})
    condition.OnReceiveMsg(&player, &Quest("GatherQuestItem", columns), "Kill_Npc", &kill);
  condition.OnReceiveMsg(&player, &Quest("GatherItem", "trigger='nail' Target='{Wolf:10000}'"), "Kill_Npc", &kill);
  EXPECT_EQ(player.Items()->GetItemStackCount("nail"), 1);
}
