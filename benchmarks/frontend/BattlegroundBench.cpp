#include <benchmark/benchmark.h>

#include <ctime>

#include "client/Session/Globals.h"
#include "client/ViewModels/SanctumWar.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/assets/SceneLoader.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/FactionTable.h"
#include "tests/support/Play.h"

// What a frame takes longer with the battleground's screen, with 12 players and so many others in sight.
static void BattlegroundFrame(benchmark::State& state) {
  bool isShown = false;
  Tests::Play play([&](bool isOver) {
    if (isOver && isShown) engine::Scene::RunFrame(.016f);
  });
  const ZelkorNetworkHandler reactions(play->Client);
  AssetBundleManager::Initialize();
  WrappedSceneManager::GenerateSceneList();
  ClientLib::Globals::OnEnterZoneHandler = {};
  using enum IES::IESParseOptions::ResolveAction;
  IES::IESTableManager::ParseFromString(Format(R"x(<idspace id="test_field"><category name="Npc">
      <class ClassId="1" SpawnClassName="test_slime" AnchorList="{{tale}}" ConcurrentLimit="{0}" SpawnRange="7"/></category></idspace>)x",
                                               state.range(0)),
                                        {Merge, Merge, Replace});
  isShown = true;
  play.Enter();
  play->WaitUntil(
      "crowd", [&] { return std::ssize(FieldObjectGenerator::Agents()) >= state.range(0) && ZoneBuilder::IsReady(); }, 300);

  auto& client = play->Client;
  const auto board = Ref<ClientLib::ViewModels::SanctumWarScoreboardViewModel>::New();
  for (int32_t i = 0; i < 12; ++i) {
    constexpr const char* kTeams[] = {"GoddessSanctum", "DemonSanctum", "HumanSanctum"};
    const auto player = Ref<ClientLib::ViewModels::SanctumWarPlayerViewModel>::New();
    player->Handle = i == 0 ? client.PlayerHandle : -i;
    player->Name = Format("P{0}", i);
    player->FactionId = GameCommon::FactionTable::GetFactionID(kTeams[i % 3]);
    board->PlayerList.push_back(player);
  }
  client.Player->Faction(Str("GoddessSanctum"));
  client.CurrentFieldMap->SanctumWarScoreboard = board;

  UIGlobal::OpenWindow("UIWindow_SanctumWar");
  engine::GameObject& window = UIGlobal::FindWindow("UIWindow_SanctumWar")->Object();
  // Of 200 frames, once it is there or gone.
  const auto frames = [&](bool isOpen) {
    window.Active(isOpen);
    for (int i = 0; i < 5; ++i) engine::Scene::RunFrame(.016f);
    const clock_t start = clock();
    for (int i = 0; i < 200; ++i) engine::Scene::RunFrame(.016f);
    return static_cast<double>(clock() - start) / CLOCKS_PER_SEC / 200;
  };
  frames(true);  // figures are being made
  for (auto _ : state) {
    const double without = frames(false);
    state.SetIterationTime(std::max(frames(true) - without, 0.));
  }
  state.counters["icons"] =
      static_cast<double>(UIGlobal::FindWindow("UIWindow_SanctumWar")->Object().Find("MapIconView")->Children().size());
  engine::Scene::Clear();
  AssetBundleManager::Clear();
  ClientLib::Globals::OnEnterZoneHandler = ClientLib::Globals::OnEnterZoneHandlerDefault;  // the next session has no loader
}
BENCHMARK(BattlegroundFrame)->Arg(100)->Iterations(20)->UseManualTime()->Unit(benchmark::kMicrosecond);
