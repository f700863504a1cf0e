/*
 * Checks the core of a field object: its components, properties with limits, disposal, the frame
 * update, scripts and action states. Most tests drive one boar by calling Update or LateUpdate
 * themselves, which gives them exact control over frames. Probe, Script and State write down or
 * provoke calls, and the tests compare the resulting text, so both the order and the number of
 * calls count.
 */
#include <gtest/gtest.h>

#include <deque>

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocFind.h"
#include "zone/Console/FieldObjectDebugMsg.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFieldObjectCollision.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

using namespace ZoneServerLib;
using GameCommon::ACTIONFSMSTATE;
using Tests::Stage;

namespace {

// Notes the calls of its object.
struct Probe : FocFind {
  std::string& trace;
  explicit Probe(std::string& text) : trace(text) {}
  // Marks calls that come when the component has no parent. Expected texts without "(detached)"
  // therefore also prove that the parent can still be reached during removal and disposal.
  void Note(std::string_view call) { (trace += call) += Parent() ? " " : "(detached) "; }
  void OnAdded() override { Note("added"); }
  void OnRemoved() override { Note("removed"); }
  void OnDispose() override { Note("disposed"); }
  void OnUpdate(double) override { Note("update"); }
};

// Notes the script's events.
struct Script : Scripting::IPlayerScript {
  std::string trace;
  // Makes OnUpdate and the recalcStat message throw. Both write their note first, so a failed call
  // still shows in the trace.
  bool isBroken = false;
  void OnUpdate(double elapsed) override {
    trace += Format("update {0:0.0} ", elapsed);
    if (isBroken) throw InvalidOperationError("broken");
  }
  void AfterResurrection() override { trace += "resurrected "; }
  void OnReceiveScriptMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<ScriptMsgBase>) override {
    (trace += msgId) += ' ';
    if (isBroken && msgId == ScriptMsg::recalcStat) throw InvalidOperationError("broken");
  }
  std::string Take() { return std::exchange(trace, ""); }
};

// An action state that may ask for another one as it ends.
struct State : FocActionAgent::StateMachine::StateBase {
  ACTIONFSMSTATE wish = ACTIONFSMSTATE::NONE;
  // Runs in the middle of a state change, so the request arrives while another one is being
  // carried out.
  void OnEnd(FieldObject& fo, const ACTIONFSMSTATE&) override {
    if (wish != ACTIONFSMSTATE::NONE) fo.SetStateTrigger(wish);
  }
};

struct FieldObjectTest : testing::Test {
  Stage stage;
  // The state machine is given references to these states. A deque keeps them valid when more are
  // added, which a vector would not.
  std::deque<State> states;
  std::shared_ptr<FieldObject> fo = stage.Make("Npc", "test_boar");

  // An interval of 0 keeps OnUpdate from running, so a test about messages sees nothing else in
  // the trace.
  std::shared_ptr<Script> GiveScript(double interval) {
    auto script = std::make_shared<Script>();
    fo->Set("UpdateInterval", interval);
    fo->ScriptClass(script);
    return script;
  }
  State& AddState(ACTIONFSMSTATE key) {
    State& state = states.emplace_back();
    fo->ActionAgent()->ActionFsm()->AddState(key, state);
    return state;
  }
  ACTIONFSMSTATE Current() { return fo->ActionAgent()->ActionFsm()->StateKey(); }
};

}  // namespace

TEST_F(FieldObjectTest, ComponentsLiveWithTheirObject) {
  std::string trace;
  Probe& probe = Tests::Replace<FocFind, Probe>(*fo, trace);
  // Probe takes the place of FocFind and is found under that type and name.
  EXPECT_EQ(fo->Find(), &probe);
  EXPECT_EQ(fo->GetComp("FocFind"), &probe);
  EXPECT_THROW(fo->AddComp<FocFind>(), ArgumentError);
  fo->Update(0.1, true);
  EXPECT_TRUE(fo->RemoveComp<FocFind>());
  EXPECT_FALSE(fo->RemoveComp<FocFind>());
  EXPECT_EQ(trace, "added update removed disposed ");
  EXPECT_FALSE(probe.Parent());
}

TEST_F(FieldObjectTest, ComponentsStayWhileTheyAreAllCalled) {
  struct Changes : FocFind {
    // Changing the list of components while it is being walked is refused. The exception leaves
    // Update, unlike one thrown by a script.
    void OnUpdate(double) override { Parent()->AddComp<FieldObjectDebugMsg>(); }
  };
  Tests::Replace<FocFind, Changes>(*fo);
  EXPECT_THROW(fo->Update(0.1, true), InvalidOperationError);
  EXPECT_FALSE(fo->HasComp<FieldObjectDebugMsg>());
}

TEST_F(FieldObjectTest, PlaceIgnoresWhatIsNothing) {
  fo->Position({1, 2});
  // A shift of 0.0009 on each axis is too small to count, so the old place stays exactly as it
  // was.
  fo->Position({1.0009, 2.0009});
  EXPECT_EQ(fo->Position(), Vec2(1, 2));
  fo->LookDirection({3, 4});
  // Neither vector is long enough to give a direction, so (3,4), normalized to (0.6,0.8), is kept.
  // Right is the same vector turned clockwise.
  fo->LookDirection({0, 0});
  fo->LookDirection({1e-4, 0});
  EXPECT_EQ(fo->LookDirection(), Vec2(0.6, 0.8));
  EXPECT_EQ(fo->Right(), Vec2(0.8, -0.6));
}

TEST_F(FieldObjectTest, HealthStaysWithinItsBounds) {
  EXPECT_EQ(fo->MaxHP(), 1);
  fo->MaxHP(100);
  // Writing the property goes through the same limits as the HP setter, and reading it back gives
  // the limited value.
  fo->Set("HP", 150);
  EXPECT_EQ(fo->HP(), 100);
  EXPECT_EQ(fo->Get("HP"), 100);
  fo->HP(0);
  fo->HP(-5);
  EXPECT_EQ(fo->Get("HP"), 0);
}

TEST_F(FieldObjectTest, PropertiesThatEachFrameNeedsAreFollowed) {
  EXPECT_EQ(fo->Radius(), 0.5);
  EXPECT_EQ(fo->Faction(), "Monster");
  EXPECT_EQ(fo->FactionId(), 2);
  fo->Set("Radius", 2);
  fo->Set("MoveSpeed", 7);
  fo->Faction("Law");
  EXPECT_EQ(fo->Radius(), 2);
  EXPECT_EQ(fo->MoveSpeed(), 7);
  EXPECT_EQ(fo->FactionId(), 1);
  // The unknown name is rejected before anything changes, so the object keeps its faction.
  EXPECT_THROW(fo->Faction("Nobody"), Error);
  EXPECT_EQ(fo->Faction(), "Law");
}

TEST_F(FieldObjectTest, TitleAddsItsValues) {
  stage.Data.Add(R"(<idspace id="CharacterTitle"><class ClassId="93" ClassName="Hero" CP="{Strength:5}"/></idspace>)");
  LogLines log;
  fo->Title(93);
  EXPECT_EQ(fo->IES()->GetInChildrenSum("Strength"), 5);
  // An unknown title still replaces the old one: the bonus of 5 goes away and the number 94 is
  // kept, with an error in the log.
  fo->Title(94);
  EXPECT_EQ(fo->IES()->GetInChildrenSum("Strength"), 0);
  EXPECT_EQ(fo->Title(), 94);
  EXPECT_EQ(log.Take(), "E FieldObject: Title - not found characterTitle : 94\n");
}

TEST_F(FieldObjectTest, DisposedObjectsAreNobody) {
  std::string trace;
  Tests::Replace<FocFind, Probe>(*fo, trace);
  fo->AddTag("Boss");
  int told = 0;
  fo->Disposed.SubscribeForever([&] { ++told; });
  // Read now, because disposal sets the handle to 0.
  const int32_t handle = fo->Handle();
  EXPECT_EQ(fo->ToString(), Format("Boar({0})(Beast,Boss)", handle).c_str());
  fo->Dispose();
  // The second call does nothing; the counter and the trace both show a single disposal.
  fo->Dispose();
  EXPECT_EQ(told, 1);
  EXPECT_EQ(trace, "added removed disposed ");
  EXPECT_EQ(fo->Handle(), 0);
  EXPECT_TRUE(fo->GetCompList().empty());
  EXPECT_FALSE(fo->Synchronize());
  EXPECT_THROW(fo->Faction(), FactionException);
}

TEST_F(FieldObjectTest, RunsOnForTwoSecondsAfterItWasNeeded) {
  std::string trace;
  Tests::Replace<FocFind, Probe>(*fo, trace);
  const auto updates = [&](bool needed, int frames) {
    // Also drops the note from adding the probe. Each note ends in one blank, so counting blanks
    // counts updates.
    trace.clear();
    for (int i = 0; i < frames; ++i) fo->Update(0.5, needed);
    return std::count(trace.begin(), trace.end(), ' ');
  };
  EXPECT_EQ(updates(false, 10), 0);
  EXPECT_EQ(updates(true, 1), 1);
  // After the last needed frame the object runs on at 0.5, 1.0 and 1.5 s and stops when 2 s are
  // reached.
  EXPECT_EQ(updates(false, 10), 3);
  EXPECT_EQ(updates(true, 2), 2);
}

TEST_F(FieldObjectTest, ScriptRunsAtItsInterval) {
  const auto script = GiveScript(0.5);
  for (int i = 0; i < 6; ++i) fo->Update(0.2, true);
  // Frames of 0.2 pass the interval of 0.5 at 0.6, and the script is told the real elapsed time.
  // Counting then restarts from zero, without the extra 0.1, so six frames give two calls.
  EXPECT_EQ(script->Take(), "update 0.6 update 0.6 ");
  fo->Set("UpdateInterval", 0);
  for (int i = 0; i < 6; ++i) fo->Update(0.2, true);
  EXPECT_EQ(script->Take(), "");
}

TEST_F(FieldObjectTest, BrokenScriptIsNotRunAgain) {
  LogLines log;
  const auto script = GiveScript(0.1);
  script->isBroken = true;
  // Each frame is far longer than the interval, so a script still in use would have been called
  // three times.
  for (int i = 0; i < 3; ++i) fo->Update(1, true);
  EXPECT_EQ(script->Take(), "update 1.0 ");
  EXPECT_NE(log.Take().find("name:test_boar,Update_Scripts"), std::string::npos);
  // The script lost its updates, not its messages.
  fo->OnReceiveScriptMsg("click");
  EXPECT_EQ(script->Take(), "click ");
}

TEST_F(FieldObjectTest, RecalculatesOnceAFrame) {
  LogLines log;
  const auto script = GiveScript(0);
  // The two requests for recalcStat become one, which runs before recalcSkillBase although it was
  // queued later. The unknown recalcAll is logged and skipped.
  fo->RecalcByQueue({"recalcSkillBase", "recalcStat", "recalcAll", "recalcStat"});
  fo->LateUpdate(0.1, true);
  fo->LateUpdate(0.1, true);
  EXPECT_EQ(script->Take(), "recalcStat recalcSkillBase ");
  EXPECT_EQ(log.Take(), "E CollectRecalcMessageQueue: Recalc MsgId is Invalid - Current MsgId:recalcAll\n");
}

TEST_F(FieldObjectTest, ABrokenRecalculationStopsNothingElse) {
  struct Late : FocFind {
    int32_t updates = 0;
    void OnLateUpdate(double) override { ++updates; }
  };
  LogLines log;
  Late& late = Tests::Replace<FocFind, Late>(*fo);
  const auto script = GiveScript(0);
  script->isBroken = true;
  fo->RecalcByQueue({"recalcStat", "recalcSkillBase"});
  // The second frame shows that the failed recalculation isn't tried again, while the component is
  // updated both times.
  for (int i = 0; i < 2; ++i) fo->LateUpdate(0.1, true);
  EXPECT_EQ(script->Take(), "recalcStat recalcSkillBase ");
  EXPECT_EQ(late.updates, 2);
  EXPECT_EQ(log.Take(), "E FieldObject: test_boar: recalcStat - broken\n");
}

TEST_F(FieldObjectTest, TakesTheMostUrgentState) {
  for (const auto key : {ACTIONFSMSTATE::IDLE, ACTIONFSMSTATE::MOVE, ACTIONFSMSTATE::DEAD}) AddState(key);
  const auto script = GiveScript(0);
  fo->ActionAgent()->ActionFsm()->ChangeState(ACTIONFSMSTATE::IDLE);
  fo->SetStateTrigger(ACTIONFSMSTATE::MOVE);
  // DEAD wins over MOVE, and the losing request is dropped, not saved for the next frame.
  fo->SetStateTrigger(ACTIONFSMSTATE::DEAD);
  fo->Update(0.1, true);
  EXPECT_EQ(Current(), ACTIONFSMSTATE::DEAD);
  fo->Update(0.1, true);
  EXPECT_EQ(Current(), ACTIONFSMSTATE::DEAD) << "the other request is gone";
  // Going from DEAD to IDLE counts as a resurrection. The script hears of it in the same update,
  // after which the flag is cleared.
  fo->SetStateTrigger(ACTIONFSMSTATE::IDLE);
  fo->Update(0.1, true);
  EXPECT_EQ(script->Take(), "resurrected ");
  EXPECT_FALSE(fo->IsResurrected());
}

TEST_F(FieldObjectTest, DeathThatEndsAJumpIsNotForgotten) {
  for (const auto key : {ACTIONFSMSTATE::IDLE, ACTIONFSMSTATE::DEAD}) AddState(key);
  State& jump = AddState(ACTIONFSMSTATE::JUMP);
  fo->ActionAgent()->ActionFsm()->ChangeState(ACTIONFSMSTATE::JUMP);
  // The wish for DEAD comes up while the jump ends on its way to IDLE. The change to IDLE is
  // completed first, and the request survives until the next update.
  jump.wish = ACTIONFSMSTATE::DEAD;
  fo->SetStateTrigger(ACTIONFSMSTATE::IDLE);
  fo->Update(0.1, true);
  EXPECT_EQ(Current(), ACTIONFSMSTATE::IDLE);
  fo->Update(0.1, true);
  EXPECT_EQ(Current(), ACTIONFSMSTATE::DEAD);
}

TEST_F(FieldObjectTest, ScriptsHearWhoComesNearAndGoes) {
  struct Guard : Scripting::IFieldObjectScript, Scripting::IFieldObjectCollision {
    std::string trace;
    void OnEnterInRange(Ptr<FieldObject> who) override { trace += Format("+{0} ", who->ClassName()); }
    void OnLeaveInRange(Ptr<FieldObject> who) override { trace += Format("-{0} ", who->ClassName()); }
  };
  const auto guard = std::make_shared<Guard>();
  FieldObject& boar = stage.Add("Npc", "test_boar");
  boar.Set("CheckRange", 5);
  // The slime stands closer than the player but isn't reported, as the range check looks for
  // enemies.
  boar.Set("CollisionRelation", "Enemy");
  boar.ScriptClass(guard);
  stage.Add("Npc", "test_slime", {1, 0});
  FieldObject& player = stage.AddPlayer({2, 0}).Player();
  stage.Run(1.2);
  EXPECT_EQ(guard->trace, "+Warrior ");
  player.SetPosition({20, 0});
  // Leaves the range of 5 and returns before the next look, so the script hears neither a leaving
  // nor a second entering. A run of 1.2 s is long enough to contain a look.
  stage.Run(0.5);
  player.SetPosition({2, 0});
  stage.Run(1);
  EXPECT_EQ(guard->trace, "+Warrior ") << "between two looks";
  player.SetPosition({20, 0});
  stage.Run(1.2);
  EXPECT_EQ(guard->trace, "+Warrior -Warrior ");
}
