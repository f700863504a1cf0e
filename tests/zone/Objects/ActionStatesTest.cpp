/*
 * Checks the action states of players, NPCs and resources: when a requested state is taken, how
 * long it lasts and what follows. Ask sets the trigger and runs one frame, because the change
 * happens in the update, and Run then lets time pass. NpcScript and Quests are put in place of the
 * wolf's script and a player's quest component to note what a death sets off.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocResource.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Contracts/Scripting/ICollectingResourceScript.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Objects/ActionStates.h"
#include "zone/Quests/FocQuestMain.h"

using namespace ZoneServerLib;
using enum GameCommon::ACTIONFSMSTATE;
using Tests::Fight;

namespace {

struct NpcScript : Scripting::INpcScript {
  Ptr<FieldObject> killer;
  bool isBroken = false, leaves = true;
  float OnDead(Ptr<FieldObject> by) override {
    killer = by;
    if (isBroken) throw InvalidOperationError("broken");
    // The seconds the body stays on the map before it may leave.
    return 5;
  }
  // False keeps the body on the map.
  bool OnPostDead() override { return leaves; }
};

// Notes the quest messages of its player.
struct Quests : FocQuestMain {
  std::string heard;
  // Replaces the handling of FocQuestMain altogether. Messages of other types are passed over.
  void OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase> body) override {
    if (const auto kill = IES::As<NotifyNpcKillMessage>(body)) {
      heard += Format("{0} {1} in {2}, ", msgId, kill->ClassNameOfTarget, kill->ZoneName);
    } else if (const auto death = IES::As<NotifyProgressMessage>(body)) {
      heard += Format("{0} {1}, ", msgId, death->ClassNameOfTarget);
    }
  }
};

struct ActionStates : testing::Test {
  Fight fight;
  FieldObject &player = fight.Player, &wolf = fight.Wolf;

  // Requests the state and runs one frame.
  GameCommon::ACTIONFSMSTATE Ask(FieldObject& fo, GameCommon::ACTIONFSMSTATE state) {
    fo.SetStateTrigger(state);
    fight.Frame();
    // May differ from the requested state when the request is refused or has to wait.
    return fo.CurrentAction();
  }
};

}  // namespace

TEST_F(ActionStates, NpcsAreBornAndPlayersStand) {
  EXPECT_EQ(player.CurrentAction(), IDLE);
  EXPECT_EQ(wolf.CurrentAction(), BORN);
  // BORN is over within 0.3 seconds. The tests that ask the wolf for a state let at least this
  // much pass first.
  fight.Run(0.3);
  EXPECT_EQ(wolf.CurrentAction(), IDLE);
  EXPECT_EQ(Ask(wolf, JUMP), IDLE) << "there is no such state for an NPC";
}

TEST_F(ActionStates, HitsAddUpToOneFlinch) {
  fight.Run(0.6);
  wolf.HitDelay = 0.35;
  EXPECT_EQ(Ask(wolf, FLINCH), FLINCH);
  // The additions make 0.65 in all. After 0.5 the first 0.35 would be used up, so FLINCH shows
  // that the rest counts, and after 0.8 it is over.
  wolf.HitDelay += 0.3;
  fight.Run(0.5);
  EXPECT_EQ(wolf.CurrentAction(), FLINCH);
  fight.Run(0.3);
  EXPECT_EQ(wolf.CurrentAction(), IDLE);
  EXPECT_EQ(Ask(wolf, FLINCH), IDLE) << "too early for another one";
  fight.Run(0.5);
  EXPECT_EQ(Ask(wolf, FLINCH), FLINCH);
}

TEST_F(ActionStates, WhoIsKilledInAJumpDiesOnLanding) {
  // Enough life to jump. It falls to 0 in the air.
  player.Set("HP", 10);
  EXPECT_EQ(Ask(player, JUMP), JUMP);
  EXPECT_EQ(player.JumpElapsedCooltime(), 0);
  player.Set("HP", 0);
  // The request is not lost. The jump goes on for more than 1.2 seconds, and DEAD follows when it
  // ends, without a second request.
  EXPECT_EQ(Ask(player, DEAD), JUMP);
  fight.Run(1.2);
  EXPECT_EQ(player.CurrentAction(), JUMP);
  fight.Run(0.4);
  EXPECT_EQ(player.CurrentAction(), DEAD);
}

TEST_F(ActionStates, KnockBacksEndAtTheBorderOfTheGround) {
  auto& battle = *player.Battle();
  for (const bool isCutShort : {false, true}) {
    player.SetPosition({41, 0});
    // Each entry holds a duration and a velocity. 0.5 seconds at 20 would lead from 41 to 51, past
    // the border, so the way ends at about 44. The entry with the negative duration must move
    // nobody, which is why Y is expected to stay 0.
    battle.KnockbackVel = {{0.5, {20, 0, 0}}, {-1, {0, 0, 99}}};
    EXPECT_EQ(Ask(player, KNOCKBACK), KNOCKBACK);
    fight.Run(isCutShort ? 0.1 : 0.9);
    // IDLE is also asked for after just 0.1 seconds. The player must still end at the same place,
    // with no velocities left over.
    EXPECT_EQ(Ask(player, IDLE), IDLE);
    EXPECT_NEAR(player.Position().X, 44, 0.1);
    EXPECT_NEAR(player.Position().Y, 0, 0.1);
    EXPECT_TRUE(battle.KnockbackVel.empty());
  }
}

TEST_F(ActionStates, WhoIsHeldGoesWhereItsHolderGoes) {
  player.Battle()->AttachedInfo.AttachCasterHandle = wolf.Handle();
  EXPECT_EQ(Ask(player, ATTACHED), ATTACHED);
  wolf.LookDirection({0, 1});
  wolf.SetPosition({7, 5});
  fight.Frame();
  // The held player stands 1 ahead of its holder in the look direction: (7, 5) and (0, 1) give (7,
  // 6).
  EXPECT_NEAR(player.Position().DistanceTo({7, 6}), 0, 0.01);
  // Once the holder is gone, the held player has to come free by itself.
  wolf.Suicide();
  fight.Run(0.3);
  EXPECT_EQ(player.CurrentAction(), IDLE);
}

TEST_F(ActionStates, AKillIsReportedAndTheBodyLeaves) {
  const auto script = std::make_shared<NpcScript>();
  wolf.ScriptClass(script);
  auto& quests = Tests::Replace<FocQuestMain, Quests>(player);
  FieldObject& other = fight.AddPlayer().Player();
  auto& otherQuests = Tests::Replace<FocQuestMain, Quests>(other);
  FieldObjectExtensions::AddContribution(&wolf, &player, 5);
  FieldObjectExtensions::AddContribution(&wolf, &other, 20);
  wolf.AddDeadMsgLookUpObject(player.Handle());
  // A handle that belongs to nobody here. It has to be dropped from ObjToSendDeadMsg.
  wolf.AddDeadMsgLookUpObject(12345);
  fight.Run(0.3);

  EXPECT_EQ(Ask(wolf, DEAD), DEAD);
  // The larger contribution decides, 20 against 5, not the order in which they were added.
  EXPECT_EQ(script->killer, &other);
  EXPECT_EQ(otherQuests.heard, "NotifyNpcKill Wolf in test_field, ");
  // Both contributors hear of the kill. The message of the death goes to the one who was
  // registered for it.
  EXPECT_EQ(quests.heard, "NotifyNpcKill Wolf in test_field, NotifyNpcDead Wolf, ");
  EXPECT_EQ(wolf.ObjToSendDeadMsg, std::vector{player.Handle()});
  // Kept because the wolf itself must not be touched once it has left the map.
  const int32_t handle = wolf.Handle();
  // Just short of the 5 seconds returned by OnDead. The next 0.3 go past them.
  fight.Run(4.9);
  EXPECT_TRUE(fight.Map->GetFieldObject(handle));
  fight.Run(0.3);
  EXPECT_FALSE(fight.Map->GetFieldObject(handle));
}

TEST_F(ActionStates, AScriptMayKeepTheBody) {
  const auto script = std::make_shared<NpcScript>();
  script->leaves = false;
  // OnDead throws, but the wolf has to reach DEAD all the same, and the error is logged.
  script->isBroken = true;
  wolf.ScriptClass(script);
  LogLines log;
  fight.Run(0.3);
  EXPECT_EQ(Ask(wolf, DEAD), DEAD);
  EXPECT_EQ(log.Take(),
            "E State_NonPlayerCharDead: Wolf에 OnDead를 수행하다가 예외가 발생했습니다. Exception:broken. Its script has failed.\n");
  script->leaves = false;
  fight.Run(3);
  EXPECT_EQ(wolf.CurrentMap(), fight.Map.get());
}

TEST_F(ActionStates, ResourcesPayTheirCollector) {
  struct Herb : Scripting::ICollectingResourceScript {
    Ptr<FieldObject> collector;
    void OnReward(Ptr<FieldObject> by) override { collector = by; }
  };
  FieldObject& herb = fight.Add("CollectingResource", "test_herb");
  herb.Set("HP", 1);
  const auto script = std::make_shared<Herb>();
  herb.ScriptClass(script);
  // The reward goes to the object with this handle.
  herb.Resource()->CollectorHandle = player.Handle();
  // A resource doesn't take up ATTACK and stays in IDLE.
  EXPECT_EQ(Ask(herb, ATTACK), IDLE);
  // FLINCH is the moment of collecting, in which the script's OnReward is called.
  EXPECT_EQ(Ask(herb, FLINCH), FLINCH);
  EXPECT_EQ(script->collector, &player);
  fight.Frame();
  EXPECT_EQ(herb.CurrentAction(), IDLE);

  // With no HP left, the same FLINCH leads to DEAD instead of IDLE one frame later, and the herb
  // is gone within 2.2 seconds.
  herb.Set("HP", 0);
  EXPECT_EQ(Ask(herb, FLINCH), FLINCH);
  fight.Frame();
  EXPECT_EQ(herb.CurrentAction(), DEAD);
  const int32_t handle = herb.Handle();
  fight.Run(2.2);
  EXPECT_FALSE(fight.Map->GetFieldObject(handle));
}
