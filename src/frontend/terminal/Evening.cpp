#include "frontend/terminal/Evening.h"

#include "base/Format.h"
#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/terminal/Holdings.h"
#include "frontend/terminal/Session.h"

namespace Terminal {

std::span<const Step> Evening() {
  static constexpr Step steps[] = {
      {"A fight", WinFight}, {"Death and resurrection", DieAndResurrect}, {"The mailbox", TakeMails},
      {"A chat", Chat},      {"Home, and back", LeaveAndComeBack},
  };
  return steps;
}

void WinFight(Session& session) {
  bool isWon = false;
  for (int32_t tries = 3; !isWon && tries > 0; --tries) {
    if (!session.Client.Player->IsAlive()) session.Resurrect();
    isWon = session.Fight(session.FindMonster());
    session.Tell(isWon ? "The fight is won." : "The fight is lost.");
  }
  if (!isWon) throw Failure("No fight was won.");
}

void DieAndResurrect(Session& session) {
  const int32_t monster = session.FindMonster("Wolf");  // others are peaceful
  session.WalkTo(monster, *session.Client.SkillManager->FindSkillByInputButton(GameCommon::ButtonType::Attack));
  session.WaitUntil(
      "death", [&] { return !session.Client.Player->IsAlive(); }, 300);
  session.Resurrect();
  session.Expect("HP after the resurrection", session.Client.Player->MaxHP(), session.Client.Player->HP());
}

void LeaveAndComeBack(Session& session) {
  const Str name = session.Client.Player->Name;
  const std::string before = ListHoldings(HoldingsOf(session.Client));
  session.LeaveField();
  session.Logout();
  session.LoginAgain();
  session.EnterField(name);
  session.Expect("What has changed", "", CompareHoldings(before, ListHoldings(HoldingsOf(session.Client))));
  session.Tell(before);
}

}  // namespace Terminal
