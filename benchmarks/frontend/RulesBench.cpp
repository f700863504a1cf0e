// Descriptions, as lists of skills and items show them.
#include <benchmark/benchmark.h>

#include "data/IES/IESTableManager.h"
#include "frontend/rules/Descriptions.h"

static void DescriptionWithThreeFormulas(benchmark::State& state) {
  IES::IESTableManager::ParseFromString(R"(<idspace id="BenchSkill"><class ClassId="1" ClassName="Cut" Ratio="12" Time="3"
      Description1="Deals [(ROUNDUP,1):{Ratio}*{Level}/3]% damage for [{Time}+1] seconds, then [{Ratio}-2] more."/></idspace>)");
  const auto skill = IES::IESTableManager::GetClass("BenchSkill", "Cut");
  int32_t level = 0;
  // The level runs from 1 to 9, then 0. At level 5 the first formula is 12 * 5 / 3 = 20; the other
  // two do not depend on it and stay 4 and 10.
  for (auto _ : state) benchmark::DoNotOptimize(GetDescriptionCalcProperty(*skill, "Description1", ++level % 10, true));
  // The table went into the shared manager, so it is taken out again.
  IES::IESTableManager::Drop("BenchSkill");
}
BENCHMARK(DescriptionWithThreeFormulas);
