// The partners' screen of a family that has them all.
#include <benchmark/benchmark.h>

#include "client/Account/FamilyInfo.h"
#include "frontend/kit/Tables.h"
#include "frontend/partners/Vidarus.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Play.h"

namespace {

// Both loops stop before kCount, so 149 kupoles are added, and the family owns each under the
// ClassId of its row.
struct ManyKupoles {
  static constexpr int32_t kCount = 150;
  Tests::Play play;
  Ptr<UIElement> Screen;

  explicit ManyKupoles(bool isOpen = true) {
    std::string rows;
    // Doubled braces come out of Format as single ones: the text keeps {Level} as a placeholder,
    // while {0} becomes the number.
    for (int32_t i = 1; i < kCount; ++i)
      rows += Format(
          R"(<class ClassId="{0}" ClassName="Kupole{0}" Name="Kupole" Grade="2" Use="true" DescriptionPossess="Dodge +[:{{Level}}]"/>)", i);
    using enum IES::IESParseOptions::ResolveAction;
    IES::IESTableManager::ParseFromString(Format(R"(<idspace id="Vidaru">{0}</idspace>)", rows), {Merge, Merge, Replace});
    play.Enter();
    for (int32_t i = 1; i < kCount; ++i) play->Client.FamilyData->FamilyVidarus.push_back({i, 0, 2, 1});
    // Without the screen this stays unset, so whoever reads Screen needs the default argument.
    if (isOpen) Screen = Open("Partner");
    for (int frames = 0; frames < 100; ++frames) engine::Scene::RunFrame(.016f);
  }
  ~ManyKupoles() {
    UIGlobal::CloseAllUI();
    engine::Scene::Clear();
  }
};

void PartnersListed(benchmark::State& state) {
  const ManyKupoles kupoles;
  // The handler is called directly and no frame runs in between, so only what it does at once is
  // timed.
  for (auto _ : state) VidaruChangedEventHandler({VidaruChangedEventArgs::E_EVT::UPDATED});
}
BENCHMARK(PartnersListed)->Unit(benchmark::kMicrosecond);

// A frame of the open screen in which nothing changes, and one without it.
void PartnersIdle(benchmark::State& state) {
  // The argument, 0 or 1, decides whether the screen is opened.
  const ManyKupoles kupoles(state.range(0));
  for (auto _ : state) engine::Scene::RunFrame(.016f);
}
BENCHMARK(PartnersIdle)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// How many of 10,000 presents she can take.
void PresentsCounted(benchmark::State& state) {
  const ManyKupoles kupoles;
  const VidaruTab& tab = *kupoles.Screen->Object().GetComponentsBelow<VidaruTab>().at(0);
  PartnerInfo kupole;
  // None of the numbered kupoles has this name. If no one in the list has it, the partner stays as
  // it was first made.
  for (const PartnerInfo& each : tab.List())
    if (each.ies->ClassName() == "Vakarine") kupole = each;
  const auto present = FindRow("FamilyItem", "Bouquet");
  int32_t count = 0;
  // Each pass asks the same question, so the last answer serves for the counter.
  for (auto _ : state) benchmark::DoNotOptimize(count = tab.MostFood(kupole, *present, 1, 10000));
  state.counters["taken"] = count;
}
BENCHMARK(PresentsCounted)->Unit(benchmark::kMicrosecond);

}  // namespace
