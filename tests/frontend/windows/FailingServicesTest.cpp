// What the player's buttons ask of the services meets a fault once. He is told, nothing hangs, and nothing is lost or counted twice.
#include <map>
#include <mutex>
#include <set>

#include "frontend/kit/Popups.h"
#include "frontend/terminal/Holdings.h"
#include "tests/support/Ways.h"

namespace {

using LocalServices::Fault;

// On the service's thread.
struct Spy {
  // Held by each method here, since requests are heard on another thread than the one the test
  // asks from.
  std::mutex Lock;
  std::set<std::string> Heard;  // requests
  std::string Awaited;          // the one that fails
  Fault Befalls = Fault::None;

  Fault Hear(std::string_view request) {
    std::lock_guard guard(Lock);
    Heard.insert(std::string(request));
    if (request != Awaited) return Fault::None;
    // Forgetting the name makes the fault strike once, so a second try of the same request goes
    // through. It is also the sign that HasMet looks for.
    Awaited.clear();
    return Befalls;
  }
  void Await(const std::string& request, Fault fault) {
    std::lock_guard guard(Lock);
    Awaited = request, Befalls = fault;
  }
  bool HasMet() {
    std::lock_guard guard(Lock);
    return Awaited.empty();
  }
  // Hands over what was heard since the last call and leaves the set empty, so that requests can
  // be assigned to a single press.
  std::set<std::string> Take() {
    std::lock_guard guard(Lock);
    return std::exchange(Heard, {});
  }
};

struct FailingServicesTest : Tests::Ways, testing::WithParamInterface<Fault> {
  Spy spy;
  FailingServicesTest() { Listen(); }
  // The hook uses spy, which is destroyed before the base class is, so it has to come off first.
  ~FailingServicesTest() override { program->Game.SetFaults({}); }

  void Listen() {
    program->Game.SetFaults([this](std::string_view request) { return spy.Hear(request); });
  }
  // On the next day, through title and house: after a popup of a fault the player tries again.
  void ComeBack() {
    Begin();
    Listen();
    // Clicks at most one button a look. Those of a popup are tried before those that lead on to
    // the field.
    Until("field", [this] {
      if (client.Player && Shown("UIWindow_MainUI")) return true;
      for (const char* button : {"Start again", "OK", "Btn_GameStart", "Btn_Start"})
        if (TryClick(button)) break;
      return false;
    });
  }
  void Settle() {
    Until("answer", [this] { return !IsAwaited() && !kit::Popups::Current().IsCovered(); });
  }
  // The account as the service holds it, brought into the same form as the client's holdings so
  // that the two lists can be compared.
  std::string Stored() {
    return program->Game.With("ann", [](LocalServices::Account& account) {
      auto family = account.Family;
      family.Player = Ref<WebGameService::Contracts::Models::Persistency::PcLoadInfo>::New(account.Player());
      return Terminal::ListHoldings(family);
    });
  }
};

TEST_P(FailingServicesTest, AreToldAndForgotten) {
  // First all goes well, and tells which button asks for what.
  std::map<std::string, Way> asked;
  std::set<std::string> known;
  std::vector<Way> ways{{}};
  for (size_t i = 0; i < ways.size(); ++i) {
    const Way way = ways[i];
    bool isThere = true;
    for (const std::string& button : way) {
      Settle();
      // Drops what the earlier buttons asked for. After the loop only the requests of the last
      // button are left.
      spy.Take();
      isThere = isThere && Press(button);
    }
    Settle();
    // The first way to a request is kept, and shorter ways are walked before longer ones.
    if (isThere)
      for (const std::string& request : spy.Take()) asked.emplace(request, way);
    if (isThere && way.size() < 3)
      for (const auto& [button, object] : Buttons())
        if (known.insert(button).second) ways.push_back(way), ways.back().push_back(button);
    ASSERT_TRUE(Return());
  }

  size_t met = 0;
  for (const auto& [request, way] : asked) {
    SCOPED_TRACE(request + " " + testing::PrintToString(way));
    for (size_t i = 0; i < way.size(); ++i) {
      // Armed just before the last press, or an earlier button with the same request would use up
      // the fault.
      if (i + 1 == way.size()) spy.Await(request, GetParam());
      Press(way[i]);
    }
    Settle();
    // The empty way arms nothing, so HasMet would be true there without any fault.
    met += !way.empty() && spy.HasMet();
    // A request that didn't come this time must not fail on a later way.
    spy.Await("", Fault::None);
    const bool hasGivenUp = errors.find("StatusCode") != errors.npos;
    EXPECT_TRUE(!hasGivenUp || Left().find("ErrorPopup") != std::string::npos) << "nobody is told";
    errors.clear();
    ASSERT_TRUE(Return());
    Settle();
    const auto difference = [this] { return Terminal::CompareHoldings(Terminal::ListHoldings(Terminal::HoldingsOf(client)), Stored()); };
    for (int32_t second = 0; second < 3 && !difference().empty(); ++second) Run(1), Settle();  // potions are counted once a second
    EXPECT_EQ(difference(), "");
  }
  EXPECT_GT(met, 10u);
}

TEST_P(FailingServicesTest, KeepNobodyOutForLong) {
  ComeBack();
  const std::string held = Terminal::ListHoldings(Terminal::HoldingsOf(client));
  size_t met = 0;
  for (const std::string& request : spy.Take()) {
    SCOPED_TRACE(request);
    // Replaces what the round before may have left waiting. The list of requests was taken once,
    // so what ComeBack makes the spy hear doesn't change the loop.
    spy.Await(request, GetParam());
    ComeBack();
    met += spy.HasMet();
    Settle();
    EXPECT_EQ(Terminal::CompareHoldings(held, Terminal::ListHoldings(Terminal::HoldingsOf(client))), "");
  }
  EXPECT_GT(met, 3u);
}
INSTANTIATE_TEST_SUITE_P(Each, FailingServicesTest, testing::Values(Fault::Refused, Fault::AnswerLost, Fault::Late));

}  // namespace
