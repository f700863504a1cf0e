// MessagePack beside memcpy of the same bytes and beside Debian's own library.
#include <benchmark/benchmark.h>

#include <cstring>
#include <msgpack.hpp>

#include "base/MsgPack.h"

namespace {

// What is sent most: an object's position and movement.
struct Move {
  int32_t Handle = 70123;
  float X = 1034.5f, Y = -220.25f, DirX = 0.7f, DirY = -0.7f;
  double Speed = 3.25;
  int32_t Type = 2, Time = 123456789, Flags = 0, Zone = 1001;
  // FIELDS serves our encoder and MSGPACK_DEFINE the other library. Both must list the same fields
  // in the same order, or the two sides would be measured on different work.
  FIELDS(Handle, X, Y, DirX, DirY, Speed, Type, Time, Flags, Zone)
  MSGPACK_DEFINE(Handle, X, Y, DirX, DirY, Speed, Type, Time, Flags, Zone)
};

// What is largest: all objects in view with their properties.
struct Property {
  int32_t Id{};
  double Value{};
  FIELDS(Id, Value)
  MSGPACK_DEFINE(Id, Value)
};
// Container and text type are left open, so each library is measured with types that suit it,
// while the fields are written down once. The two structs derived from this add only their
// library's macro.
template <template <class...> class List, class Text>
struct Object {
  int32_t Handle{};
  Text Name;
  List<Property> Properties;
};
struct OurObject : Object<Seq, Str> {
  FIELDS(Handle, Name, Properties)
};
struct TheirObject : Object<std::vector, std::string> {
  MSGPACK_DEFINE(Handle, Name, Properties)
};

// Builds the same content for either list type: 51 objects with 20 properties each, 1,020
// properties in all.
template <class List>
List View() {
  List list;
  for (int i = 0; i < 51; ++i) {
    typename List::value_type object;
    object.Handle = 70000 + i;
    object.Name = "Goblin_Warrior";
    std::vector<Property> properties;
    // The ids are 300 to 319 and the values 0 to 194.75. Every fourth value is a whole number,
    // such as 41 for p = 4, and the others have a fraction.
    for (int p = 0; p < 20; ++p) properties.push_back({300 + p, p * 10.25});
    // Both list types can be built from a pair of iterators, so one line fits both.
    object.Properties = decltype(object.Properties)(properties.begin(), properties.end());
    // Chosen at compile time: a list with Add takes the first branch, std::vector the second.
    if constexpr (requires { list.Add(object); })
      list.Add(object);
    else
      list.push_back(object);
  }
  return list;
}

// One writer serves all passes. After the loop it still holds the last encoding, whose size gives
// the byte rate.
template <class T>
void Encode(benchmark::State& state, const T& value) {
  MsgPack::Writer writer;
  for (auto _ : state) {
    writer.Clear();
    MsgPack::Encode(writer, value);
    benchmark::DoNotOptimize(writer.data());
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * writer.size()));
}
template <class T>
void Decode(benchmark::State& state, const T& value) {
  const std::string bytes = MsgPack::Encode(value);
  // Kept across the passes, so from the second one on decoding writes over a filled value.
  // DecodeTheirs does the same, which keeps the two comparable.
  T read;
  for (auto _ : state) {
    MsgPack::Decode(bytes, read);
    benchmark::DoNotOptimize(read);
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * bytes.size()));
}
template <class T>
void EncodeTheirs(benchmark::State& state, const T& value) {
  msgpack::sbuffer buffer;
  for (auto _ : state) {
    buffer.clear();
    msgpack::pack(buffer, value);
    benchmark::DoNotOptimize(buffer.data());
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * buffer.size()));
}
template <class T>
void DecodeTheirs(benchmark::State& state, const T& value) {
  msgpack::sbuffer buffer;
  msgpack::pack(buffer, value);
  T read;
  for (auto _ : state) {
    // The library first unpacks into a tree of generic objects, which the temporary handle keeps
    // alive until the end of the statement, and convert then fills read from it. Both steps are
    // timed.
    msgpack::unpack(buffer.data(), buffer.size()).get().convert(read);
    benchmark::DoNotOptimize(read);
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * buffer.size()));
}
// The yardstick for the View benchmarks, with the bytes that our own encoder makes.
void Copy(benchmark::State& state) {
  const std::string bytes = MsgPack::Encode(View<Seq<OurObject>>());
  std::string copy(bytes.size(), 0);
  for (auto _ : state) {
    std::memcpy(copy.data(), bytes.data(), bytes.size());
    benchmark::ClobberMemory();
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * bytes.size()));
}

BENCHMARK_CAPTURE(Encode, MoveMsgPack, Move());
BENCHMARK_CAPTURE(Decode, MoveMsgPack, Move());
BENCHMARK_CAPTURE(EncodeTheirs, MoveMsgPack, Move());
BENCHMARK_CAPTURE(DecodeTheirs, MoveMsgPack, Move());
BENCHMARK_CAPTURE(Encode, ViewMsgPack, View<Seq<OurObject>>());
BENCHMARK_CAPTURE(Decode, ViewMsgPack, View<Seq<OurObject>>());
BENCHMARK_CAPTURE(EncodeTheirs, ViewMsgPack, View<std::vector<TheirObject>>());
BENCHMARK_CAPTURE(DecodeTheirs, ViewMsgPack, View<std::vector<TheirObject>>());
BENCHMARK(Copy)->Name("Copy/ViewMsgPack");

}  // namespace
