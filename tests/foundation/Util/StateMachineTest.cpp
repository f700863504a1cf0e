/*
 * Runs a state machine whose owner is a plain string and has each state and event write a short
 * mark into it. The text then shows the exact order of a change: the condition, the change event,
 * the end of the old state, the start of the new one and the started event. Later steps rely on
 * the state and log left by earlier ones.
 */
#include <gtest/gtest.h>

#include "foundation/Util/StateMachine.h"

namespace {

enum class Mode { None, Idle, Attack, Dead };
using Machine = Util::StateMachine<std::string, Mode>;

// Writes into its owner what happens.
struct State : Machine::StateBase {
  bool open = true;
  // The mark is written before the answer is given, so a refusal leaves a trace too.
  bool OnCheckChangeStateCondition(std::string& log, const Mode& previous) override { return log += Note('?', previous), open; }
  void OnStart(std::string& log, const Mode& previous) override { log += Note('+', previous); }
  void OnUpdate(std::string& log, double) override { log += std::to_string(ElapsedTime).substr(0, 3); }
  void OnEnd(std::string& log, const Mode& next) override { log += Note('-', next); }
  // Kind of call, own key, other key: "?21 " means that state 2 is asked about coming from state
  // 1.
  std::string Note(char what, Mode other) { return {what, Digit(Key), Digit(other), ' '}; }
  static char Digit(Mode mode) { return static_cast<char>('0' + static_cast<int>(mode)); }
};

TEST(StateMachine, ChangesInAFixedOrder) {
  std::string log;
  Machine machine(log, Mode::Dead);
  machine.OnStateChangeEvent.SubscribeForever(
      [&](const Machine&, const Machine::StateMachineEventArgs& change) { log += "<" + std::string(change.ToString().view()) + " "; });
  machine.OnStateStartedEvent.SubscribeForever([&](const Machine& sender, auto&) {
    log += "> ";
    EXPECT_EQ(&sender, &machine);
  });
  machine.Update(1);
  // With no state entered, the key is the one given to the constructor, yet the first change below
  // reports 0 as the previous state.
  EXPECT_EQ(machine.StateKey(), Mode::Dead);
  EXPECT_FALSE(machine.ChangeState(Mode::Idle));

  State idle, attack;
  machine.AddState(Mode::Idle, idle);
  machine.AddState(Mode::Attack, attack);
  EXPECT_TRUE(machine.ChangeState(Mode::Idle));
  // Takes the text and empties the log, so that the next check sees only its own marks. No end
  // mark appears, as there was no state to leave.
  EXPECT_EQ(std::exchange(log, ""), "?10 <0 -> 1 +10 > ");
  EXPECT_TRUE(machine.ChangeState(Mode::Attack));
  EXPECT_EQ(std::exchange(log, ""), "?21 <1 -> 2 -12 +21 > ");
  machine.Update(0.5);
  machine.Update(0.5);
  // States see the time before the current step is added: 0.0, then 0.5, and 1 once both updates
  // are done.
  EXPECT_EQ(std::exchange(log, ""), "0.00.5");
  EXPECT_EQ(machine.StateElapsedTime(), 1);
  // Changing to the current state is allowed and restarts its time.
  EXPECT_TRUE(machine.ChangeState(Mode::Attack));
  EXPECT_EQ(machine.StateElapsedTime(), 0);

  // Only entering is refused, so leaving this state still works.
  attack.open = false;
  EXPECT_TRUE(machine.ChangeState(Mode::Idle));
  log.clear();
  EXPECT_FALSE(machine.ChangeState(Mode::Attack));
  EXPECT_EQ(log, "?21 ");
  EXPECT_EQ(machine.StateKey(), Mode::Idle);
}

}  // namespace
