// Lists of quests, which are filled anew after each kill.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestList.h"
#include "frontend/tutorials/Targets.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Play.h"
#include "tests/support/Tables.h"

namespace {

constexpr int32_t kRunning = 60, kRecords = 500;

// Of 560 quests the first 60 run and the other 500 are only on record. The rows are loaded before
// either loop, since both look up their quests by id.
struct Quests {
  ClientLib::Client& client = ClientLib::Globals::Client();
  Tests::Tables tables;

  Quests() {
    std::string rows;
    for (int32_t i = 1; i <= kRunning + kRecords; ++i)
      rows += Format(
          R"(<class ClassId="{0}" ClassName="q{0}" Name="Quest {0}" caption="Slay wolves" QuestType="Kill" Episode="1" trigger_count="5"/>)",
          i);
    tables.Add(Format(R"(<idspace id="Quest"><category name="Quest_Sub">{0}</category></idspace>)", rows));
    for (int32_t i = 1; i <= kRunning; ++i)
      client.Quests->Attach(ClientLib::ProgressCheckerFactory::CreateInstance("Quest", i, i, {}, client));
    for (int32_t i = kRunning + 1; i <= kRunning + kRecords; ++i)
      client.Quests->AddRecord({.questId = i, .questClass = IES::IESTableManager::GetClass("Quest", i), .state = 7});
  }
  ~Quests() {
    // Running quests and records go while the table is still there: the records hold classes taken
    // from its rows. The client is global and would otherwise carry them into the next benchmark.
    client.Quests->Forget(ClientLib::Ended::Stay);
    engine::Scene::Clear();
  }
};

void QuestListRebuilt(benchmark::State& state) {
  Quests quests;
  const auto list = Ref<ViewModel::QuestListViewModel>::New();
  list->ChangeCategory("Sub");
  for (auto _ : state) list->UpdateQuests();
  // Only the 60 running quests may be listed. A record with state 7 that slipped in would change
  // the number and fail the run.
  if (list->QuestSlotVMs().size() != kRunning) state.SkipWithError("Wrong quests");
}
BENCHMARK(QuestListRebuilt)->Unit(benchmark::kMicrosecond);

// The quest over the field, and below it so many that the player follows.
void TrackerRefilled(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  UIGlobal::ZoneUIInit();
  ClientLib::Client& client = play->Client;
  std::string rows;
  // With 30 the ids are 90000 to 90029, and the names Wolves90000 to Wolves90029. The loop below
  // builds the same ids and names again, so the two must be changed together.
  for (int32_t i = 0; i < state.range(0); ++i)
    rows += Format(
        R"(<class ClassId="{0}" ClassName="Wolves{0}" Name="Wolves at the mill" caption="Slay wolves" QuestType="Kill" trigger_count="5"/>)",
        90000 + i);
  const Tests::Tables tables{Format(R"(<idspace id="Quest"><category name="Quest_Sub">{0}</category></idspace>)", rows)};
  Seq<Str> followed{empty};
  for (int32_t id = 90000; id < 90000 + state.range(0); ++id) {
    client.Quests->Attach(ClientLib::ProgressCheckerFactory::CreateInstance("Quest", id, id, {}, client));
    // Here a quest is both attached and on record, unlike in Quests, where it is one or the other.
    client.Quests->AddRecord({.questId = id, .questClass = IES::IESTableManager::GetClass("Quest", id), .state = 2});
    followed.Add(Format("Wolves{0}", id));
    UpdateQuestByIESPks(id);
  }
  // The names are stored as one list, once all are gathered and before the first message asks for
  // a refill.
  ClientLib::Globals::Stowlet().Set(Stowlet::EKeyType::Object, Stowlet::DefinitionWord::Quest::BookMark, followed);
  for (auto _ : state) SendTo("UIWindow_Quest", UIEvent_UpdateQuests{});
  const auto list = UIGlobal::FindWindow("UIWindow_Quest")->Object().Find("grid");
  // Counted after many refills, so rows that stayed from an earlier one would show here as well as
  // missing ones.
  if (!list || std::ssize(list->Children()) != state.range(0)) state.SkipWithError("Wrong rows");
  engine::Scene::Clear();
}
BENCHMARK(TrackerRefilled)->Arg(30)->Unit(benchmark::kMicrosecond);

void TutorialTargetFound(benchmark::State& state) {
  // The last of 5000 children is called Part4999, but nothing is called Missing. The end of the
  // path exists and its beginning does not, so the whole path never fits.
  engine::GameObject& window = engine::GameObject::Create("Window", nullptr);
  for (int32_t i = 0; i < 5000; ++i) engine::GameObject::Create(Format("Part{0}", i), &window);
  for (auto _ : state) benchmark::DoNotOptimize(FindTarget("Missing/Part4999"));
  engine::Scene::Clear();
}
BENCHMARK(TutorialTargetFound)->Unit(benchmark::kMicrosecond);

}  // namespace
