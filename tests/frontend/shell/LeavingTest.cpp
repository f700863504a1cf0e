// Whatever way a player leaves the game, at his next login he finds what he was told that he has. By taps alone.
#include "client/World/FieldObject.h"
#include "engine/Application.h"
#include "frontend/session/Options.h"
#include "frontend/terminal/Holdings.h"
#include "tests/support/Walk.h"

namespace {

using LocalServices::Fault;

struct LeavingTest : Tests::Walk {
  static constexpr int32_t kMeadow = 1001, kHills = 17002;

  // Experience, silver and loot, which the zone stores later.
  void Win(const char* what, Func<bool()> isSo) {
    Click("Btn_Auto");
    Until(what, isSo);
    Click("Btn_Auto");
    Until("peace", [this] { return !client.IsBattle && !IsAwaited(); });
  }
  void CloseWindow() {
    engine::Application::OnQuit();
    program = nullptr;
    Begin();
  }
};

TEST_F(LeavingTest, CostsNothingThatWasWon) {
  const struct {
    const char* What;
    Func<void()> Leave;
    int32_t To = kMeadow;
  } kWays[] = {
      {"He logs out at home",
       [this] {
         // Word of a new level closes the menu.
         Until("question", [this] { return Sees("Go home") || TryClick("Home") || (TryClick("Btn_Menu"), false); });
         Click("Go home");
         Until("house", [] { return !!Shown("UIWindow_BarrackMain"); });
         Until("Lv.2 on his card", [] { return Sees("Lv.2"); });
         Back();
         Click("Log out");
       }},
      {"He closes the window", [this] { CloseWindow(); }},
      {"The connection is lost",
       [this] {
         program->Game.SetFaults([](std::string_view name) { return name == "QueryUpdateCharacterHpMp" ? Fault::Refused : Fault::None; });
         Until("word of it", [] { return Reads("The connection was lost."); });
         program->Game.SetFaults({});
         errors.clear();
         Click("OK");
       }},
      {"He is away for long",
       [this] {
         engine::Application::Pause(true);
         clock->Advance(31);
         engine::Application::Pause(false);
       }},
      {"He closes the window while a land loads",
       [this] {
         WalkTo({36, 0});
         ClickAgent("To the hills");
         Until("way there", [this] { return client.ZoneId() == kHills; });
         CloseWindow();
       },
       kHills},
  };
  SetOut();
  OptionHibernate(0);  // nobody touches the screen while he fights
  patience = 300;
  WalkTo({20, 20});
  Win("second level", [this] { return client.Player->Level() == 2; });
  for (const auto& [what, leave, land] : kWays) {
    SCOPED_TRACE(what);
    const double experience = client.Player->GetOrDefault("Exp");
    Win("another beast", [&] { return client.Player->GetOrDefault("Exp") > experience; });
    const std::string before = Terminal::ListHoldings(Terminal::HoldingsOf(client));
    const Util::Vec2 place = client.Player->Position();
    leave();
    Until("title", [] { return !!Shown("UIWindow_Login"); });
    Click("Btn_Start");
    Click("Play");
    Until("field", [this] { return client.Player && !!Shown("MainCam") && client.Player->ContainsKey("Exp"); });
    EXPECT_EQ(Terminal::CompareHoldings(before, Terminal::ListHoldings(Terminal::HoldingsOf(client))), "");
    EXPECT_EQ(client.ZoneId(), land);
    if (land == kMeadow) {
      EXPECT_LT(client.Player->Position().DistanceTo(place), 1);
    }
  }
  EXPECT_EQ(Errors(), "");
}

}  // namespace
