/*
 * Measures the path of a packet between game and socket: writing it to bytes, parsing it back,
 * scrambling, handing it to its handler and cutting a byte stream into frames. Two makers supply
 * the packets, a small movement and a large view that contains the same movement many times. They
 * are template arguments of the benchmarks for writing and parsing, so both sizes run through the
 * same code. The other benchmarks use made-up bytes or an empty ping, as the content does not
 * matter there.
 */
#include <benchmark/benchmark.h>

#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketParser.h"
#include "wire/Packet/Serializer.h"
#include "wire/Packet/SetHandler.h"
#include "wire/SocketLib/FrameReader.h"

using namespace Packet;
using namespace Packet::Message;

namespace {

PKS_ZC_FIELDOBJECT_MOVE_INFO Move() {
  PKS_ZC_FIELDOBJECT_MOVE_INFO move;
  move.handle = 123456, move.timestamp = 1234.5, move.moveType = true;
  move.x = 10.5f, move.y = -3.25f, move.dx = 12, move.dy = 7;
  return move;
}

// 51 monsters with 20 properties each, the most that one packet carries.
PKS_ZC_VIEW_REFRESH View() {
  PKS_ZC_VIEW_REFRESH view;
  for (int32_t i = 0; i < 51; ++i) {
    PKS_ZC_FIELDOBJECT_INFO object;
    object.handle = 100000 + i;
    object.idspace = GameCommon::EIdspace::Npc;
    object.classid = 2000 + i;
    object.action = Ref<PKS_ZC_FIELDOBJECT_ACTIONFSM>::New();
    // Each object gets a movement of its own, on the heap like the other optional parts. A part
    // left null here would make the packet smaller.
    object.MoveInfo = Ref<PKS_ZC_FIELDOBJECT_MOVE_INFO>::New(Move());
    object.lookInfo = Ref<PKS_ZC_FIELDOBJECT_LOOK>::New();
    object.ies = Ref<PKS_ZC_FIELDOBJECT_IES>::New();
    for (int32_t id = 1; id <= 20; ++id) {
      PKS_ZC_PROPERTY property;
      // Values run from 1.5 to 30, whole for even ids and with a fraction for odd ones. Over all
      // objects that makes 51 * 20 = 1020 properties.
      property.propId = GameCommon::EPropId(id), property.value = id * 1.5;
      object.ies->properties.Add(property);
    }
    object.stanceInfo = Ref<PKS_ZC_FIELDOBJECT_STANCE_INFO>::New();
    object.factionInfo = Ref<PKS_ZC_FIELDOBJECT_FACTION>::New();
    object.PartnerInfo = Ref<PKS_ZC_FIELDOBJECT_PARTNERID>::New();
    view.addList.Add(std::move(object));
  }
  return view;
}

template <auto Make>
void Serialize(benchmark::State& state) {
  const auto packet = Make();
  size_t size = 0;
  // The size is overwritten, not added up, so the counter shows the bytes of one packet.
  for (auto _ : state) size = Serializer::Serialize(packet).size();
  state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(Serialize<Move>);
BENCHMARK(Serialize<View>);

template <auto Make>
void Parse(benchmark::State& state) {
  // The bytes are made once before the loop, so writing them is not part of the time.
  const SocketLib::SocketData data = Serializer::Serialize(Make());
  for (auto _ : state) benchmark::DoNotOptimize(PacketParser::Parse(data));
}
BENCHMARK(Parse<Move>);
BENCHMARK(Parse<View>);

void Scramble16KB(benchmark::State& state) {
  std::string bytes(16384, 'x');
  for (auto _ : state) {
    // Source and target are the same buffer, so each pass works on what the last one left. Only
    // the length matters for the time.
    Serializer::Scramble(bytes.data(), bytes.data(), bytes.size());
    benchmark::DoNotOptimize(bytes.data());
  }
}
BENCHMARK(Scramble16KB);

struct Dispatcher {
  double last = 0;
  void OnPacketReceive(PKS_ZC_PING& pks) { last = pks.timestamp; }
  void OnPacketReceive(PKS_ZC_KICKOUT&) {}
};

void Dispatch(benchmark::State& state) {
  PacketHandler handler;
  // Registration happens once, outside the loop. The handler needs the type alone here and gets
  // the object with each dispatch.
  handler.SetHandler<Dispatcher>();
  Dispatcher dispatcher;
  PKS_ZC_PING ping;
  for (auto _ : state) handler.DispatchPacket(dispatcher, 131, ping);
}
BENCHMARK(Dispatch);

// 64 KB of small frames in pieces of the given size.
void Reassemble(benchmark::State& state) {
  // A frame is 6 bytes of head and 24 of body. The loop appends while fewer than 65506 bytes are
  // there, which ends at 2184 frames or 65520 bytes, always on a frame's end. The head is built
  // with an explicit length because it contains zero bytes, at which a plain C string would stop.
  std::string stream;
  while (stream.size() < 65536 - 30) stream += std::string("\x18\0\0\0\x08\0", 6) + std::string(24, 'x');
  const auto piece = static_cast<size_t>(state.range(0));
  size_t count = 0;
  for (auto _ : state) {
    // A new reader for each pass, so no half-read frame is carried from one pass to the next.
    SocketLib::FrameReader frames;
    // substr shortens the last piece to what is left, so the piece size need not divide the
    // stream.
    for (size_t at = 0; at < stream.size(); at += piece)
      if (!frames.Feed(
              std::string_view(stream).substr(at, piece), [] { return SocketLib::SocketData(0); }, [&](SocketLib::SocketData) { ++count; }))
        return state.SkipWithError("refused");
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * stream.size()));
  // Comes to 2184 when every frame was handed over, whatever the size of the pieces.
  state.counters["frames"] = static_cast<double>(count) / static_cast<double>(state.iterations());
}
// 65536 is more than the stream holds and feeds it in one go, while 1 calls Feed 65520 times.
BENCHMARK(Reassemble)->Arg(65536)->Arg(1);

}  // namespace
