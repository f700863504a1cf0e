// Numbers and formats: tables, packets and labels read and write them all the time.
#include <benchmark/benchmark.h>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Numbers.h"

namespace {

// The benchmark argument is an index into this list, so both DenseRange(0, 3) calls must change
// with its length. The entries go from a short integer to a fraction of 17 digits.
constexpr const char* kReals[] = {"12", "0.35", "-1234.5678", "0.33333333333333331"};

void ReadReal(benchmark::State& state) {
  const std::string_view text = kReals[state.range(0)];
  double value;
  for (auto _ : state) {
    TryParse(text, value);
    benchmark::DoNotOptimize(value);
  }
  state.SetLabel(kReals[state.range(0)]);
}
BENCHMARK(ReadReal)->DenseRange(0, 3);

void WriteReal(benchmark::State& state) {
  // Parsed before the loop, so that only the writing is timed.
  const double value = ParseDouble(kReals[state.range(0)]);
  std::string out;
  for (auto _ : state) {
    // In the usual standard libraries clear keeps the string's memory, so later passes needn't
    // allocate for out.
    out.clear();
    AppendR(out, value);
    benchmark::DoNotOptimize(out.data());
  }
  state.SetLabel(kReals[state.range(0)]);
}
BENCHMARK(WriteReal)->DenseRange(0, 3);

void ReadInteger(benchmark::State& state) {
  const std::string_view text = "123456";
  int32_t value;
  for (auto _ : state) {
    TryParse(text, value);
    benchmark::DoNotOptimize(value);
  }
}
BENCHMARK(ReadInteger);

void FormatLabel(benchmark::State& state) {
  // Text, an integer and a real in one call, both numbers with a format of their own.
  for (auto _ : state) benchmark::DoNotOptimize(Format("{0}: {1:n0} ({2:0.00})", "Attack", 1234567, 2.675));
}
BENCHMARK(FormatLabel);

void LocalNow(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(DateTime::Now());
}
BENCHMARK(LocalNow);

}  // namespace
