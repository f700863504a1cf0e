/*
 * Kills, revives, levels and equips a player and checks how its script responds. Life adds to
 * Fight the player's script and two steps: Die brings about a death, and Choose signals an answer
 * to the dialog issued last and returns the result sent to the client. Choose therefore needs a
 * dialog that is already waiting, which is why the tests run some time before it. The later tests
 * call the script directly or change the player and read its state.
 */
#include <gtest/gtest.h>

#include "base/Routine.h"
#include "data/IES/IESObject.h"
#include "rules/PureFormula/ItemTypes.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/support/Objects.h"
#include "wire/Packet/Message/Character.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Scripting/ResurrectionWaits.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace Tests;

namespace {

struct Life : Fight {
  Ptr<Scripting::IPlayerScript> script = dynamic_cast<Scripting::IPlayerScript*>(Player.ScriptClass().get());

  void Die() {
    Player.HP(0);
    Player.OnReceiveScriptMsg(ScriptMsg::player_dead);
    // Gives the script time to respond to the message before a test reads the packets or makes a
    // choice.
    Run(0.2);
  }
  // The result that the player is sent for its choice.
  PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT Choose(const char* choice) {
    Player.Tasks()->Signal(choice, Player.LastIssuedDialogHandle());
    Run(0.2);
    const auto answers = Client.Take<PKS_ZC_PLAYER_RESURRECTION_RESULT>();
    // The value -1 is one that no test expects, so a choice with no answer fails the comparison,
    // and so does one with several.
    return answers.size() == 1 ? answers[0].result : static_cast<PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT>(-1);
  }
};
using Answer = PKS_ZC_PLAYER_RESURRECTION_RESULT::RESULT;

TEST(PlayerDeath, FreeResurrectionTakesLongerEachTime) {
  Life t;
  // The same player dies in both rounds, so the wait grows from 8 to 10 seconds. The two early
  // choices are refused but leave the dialog open, and choice 3 works once the wait has passed.
  for (const double wait : {8.0, 10.0}) {
    t.Die();
    EXPECT_EQ(t.Player.GetString("IsRegenerateHP"), "False");
    const auto told = t.Client.Take<PKS_ZC_PLAYER_DEAD>();
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].respawnWaitTime, wait);
    EXPECT_EQ(t.Choose("3"), Answer::FAILED_RESPAWN_TIME);
    EXPECT_EQ(t.Choose("1"), Answer::FAILED_SOUL_CRYSTAL);
    t.Run(wait);
    EXPECT_EQ(t.Choose("3"), Answer::SUCCESS);
    EXPECT_EQ(t.Player.HP(), t.Player.MaxHP());
    EXPECT_EQ(t.Player.GetString("IsRegenerateHP"), "True");
  }
  t.Die();
  // Choice 2 succeeds at once, without the wait that choice 3 had to sit out, and RevivedCount is
  // back at 0 afterwards.
  EXPECT_EQ(t.Choose("2"), Answer::SUCCESS);
  EXPECT_EQ(t.Player.GetInt("RevivedCount"), 0);
}

TEST(PlayerDeath, RefusedChoicesDoNotCountLater) {
  Life t;
  auto& tasks = *t.Player.Tasks();
  const auto field = tasks.AddTask(ScriptLib::ScriptDialog::WaitForResurrect(t.Player, 0, 0, false));
  t.Run(0.1);
  EXPECT_EQ(t.Choose("2"), Answer::FAILED);  // there is no way to the start
  EXPECT_EQ(t.Choose("3"), Answer::SUCCESS);
  // The task ends with the choice that was accepted; the refused 2 before it left nothing in the
  // result.
  EXPECT_EQ(field->Result, "3");

  const auto dungeon = tasks.AddTask(ScriptLib::ScriptDialog::WaitForResurrectInDungeon(t.Player, 1));
  t.Run(0.1);
  EXPECT_EQ(t.Choose("1"), Answer::FAILED_SOUL_CRYSTAL);
  // With the time already run this makes 1.3 seconds, past the limit of 1 given to the task.
  // Choose has taken the earlier answer, so the packet read next is that of the timeout.
  t.Run(1);
  EXPECT_EQ(t.Client.Take<PKS_ZC_PLAYER_RESURRECTION_RESULT>().at(0).result, Answer::FAILED_TIMEOUT);
  EXPECT_TRUE(dungeon->IsFinished());
  EXPECT_TRUE(dungeon->Result.empty());
}

TEST(PlayerScript, ANewLevelHeals) {
  Life t;
  LogLines log;
  t.Player.HP(1);
  t.Player.Persist()->SyncExpByWeb(150);
  EXPECT_EQ(t.Player.HP(), t.Player.MaxHP());
  EXPECT_EQ(t.Player.Level(), 2);
  EXPECT_EQ(log.Take(), "");
}

TEST(PlayerScript, ChecksWhatIsPutOn) {
  Life t;
  t.Data.Add(R"(<idspace id="Item" partial="true"><class ClassId="9001" ClassName="Thing" ItemType="Equip" EquipSlot="[0]"/>
    <class ClassId="9002" ClassName="Picture" ItemType="Card"/></idspace>)");
  const auto row = [](const char* name) -> IESClass& { return *IES::IESTableManager::GetClass("Item", name); };
  WebGameService::Contracts::Models::Persistency::DbJobObject job;
  job.ClassId = 1;
  t.Player.JobInventory()->Load({job}, 0);
  using GameCommon::EquipResponse;
  // Group and AvailableGender are set on the item itself, so one row serves all the cases. Its
  // EquipSlot is [0], yet slots 1, 7 and 10 accept it too: slot and Group decide. Slot 10 takes
  // even a made-up group.
  const struct {
    int32_t slot;
    const char* group;
    int32_t gender;
    EquipResponse answer;
  } cases[] = {
      {0, "Weapon", 0, EquipResponse::SUCCESS},        {0, "Shirts", 0, EquipResponse::INVALID_SLOT},
      {1, "SubWeapon", 0, EquipResponse::SUCCESS},     {1, "Weapon", 0, EquipResponse::INVALID_SLOT},
      {7, "Bracelet", 0, EquipResponse::SUCCESS},      {10, "Anything", 0, EquipResponse::SUCCESS},
      {2, "Shirts", 9, EquipResponse::INVALID_GENDER},
  };
  for (const auto& c : cases) {
    ItemInstance item(t.Engine, row("Thing"));
    item.Set("Group", c.group);
    item.Set("AvailableGender", c.gender);
    EXPECT_EQ(t.script->CheckEquip(c.slot, &item), c.answer) << c.slot << c.group;
  }
  ItemInstance card(t.Engine, row("Picture"));
  EXPECT_EQ(t.script->CheckEquip(0, &card), EquipResponse::NOT_FOUND_EQUIP_CHECK);
}

TEST(PlayerScript, StaysAndLevelsUp) {
  Life t;
  t.script->OnUpdate(1);
  t.script->OnUpdate(1);
  EXPECT_EQ(t.Player.StayDuration(), 2);
  t.Player.Position({1.1, 0});
  t.script->OnUpdate(1);
  // The update that notices the new position sets the duration to 0 and doesn't add its own
  // second.
  EXPECT_EQ(t.Player.StayDuration(), 0);
  t.Player.HP(1);
  t.script->OnChangeLevel(1, 2);
  EXPECT_EQ(t.Player.HP(), t.Player.MaxHP());
}

}  // namespace
