// The boards of a job that teaches a hundred abilities.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/Screen.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/Play.h"
#include "wire/Packet/Message/DataObject.h"

namespace {

// The constructor does all the slow preparation, so a benchmark that holds one of these times only
// its own loop.
struct ManyAbilities {
  Tests::Play play;
  Ptr<UIElement> Screen;

  ManyAbilities() {
    std::string rows;
    // ReqJobLevel grows by one every ten rows: i = 9 gives 1, i = 10 gives 2 and i = 100 gives 11.
    // Doubled braces in the pattern come out as single ones.
    for (int32_t i = 1; i <= 100; ++i)
      rows += Format(
          R"(<class ClassId="{0}" ClassName="Lesson{0}" Name="Lesson" Icon="icon_buff" TexturePath="ui/icon/ability/" Description="[:{{Level}}]% more" ReqJobLevel="{{Recruit:{1}}}" Index="{0}" MaxLevel="5" LevelUpCategory="Common"/>)",
          20000 + i, 1 + i / 10);
    using enum IES::IESParseOptions::ResolveAction;
    // The rows must be in the table before the screen is opened below, since the screen is built
    // from them.
    IES::IESTableManager::ParseFromString(Format(R"(<idspace id="Ability"><category name="Recruit">{0}</category></idspace>)", rows),
                                          {Merge, Merge, Replace});
    play.Enter();
    Screen = Open("SkillAbility");
    // A hundred frames of 0.016 pass 1.6 seconds of game time before anything is measured.
    for (int frames = 0; frames < 100; ++frames) engine::Scene::RunFrame(.016f);
  }
  // This body runs before the members are destroyed, so the windows close while play still exists.
  ~ManyAbilities() {
    UIGlobal::CloseAllUI();
    engine::Scene::Clear();
  }
};

void AbilityBoards(benchmark::State& state) {
  const ManyAbilities abilities;
  for (auto _ : state) abilities.Screen->OnChangedCurrentTab("Recruit");
}
BENCHMARK(AbilityBoards)->Unit(benchmark::kMicrosecond);

// One of them was learned.
void AbilityLearned(benchmark::State& state) {
  const ManyAbilities abilities;
  Packet::Message::PKS_ZC_IESOBJECT learned;
  learned.idspace = GameCommon::EIdspace::Ability;
  // The row made for i = 1 above.
  learned.classid = 20001;
  for (auto _ : state) IESObjectUpdatedEventHandler(learned);
}
BENCHMARK(AbilityLearned)->Unit(benchmark::kMicrosecond);

}  // namespace
