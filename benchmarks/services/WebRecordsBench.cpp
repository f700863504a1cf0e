// What the zone sends and reads most, and a line of chat each way.
#include <benchmark/benchmark.h>

#include "base/Json.h"
#include "services/Chat/Packets.h"
#include "services/Sockets/Lines.h"
#include "services/WebGameService/AllRecords.h"

namespace {

using namespace WebGameService::Contracts;
using namespace ChatService::Interface;

void WriteCommandBatch(benchmark::State& state) {
  Seq<CommandWrapper> batch;
  // The numbers differ from command to command, so the batch is not fifty times the same text.
  for (int i = 0; i < 50; ++i) batch.Add(CommandWrapper(Ref<QueryUpdateCharacterExp>::New(QueryUpdateCharacterExp{0, 10, i, 1000 + i})));
  size_t bytes = 0;
  // Adding up the sizes uses every result and also gives the total for the throughput.
  for (auto _ : state) bytes += Json::Encode(batch).size();
  state.SetBytesProcessed(static_cast<int64_t>(bytes));
}
BENCHMARK(WriteCommandBatch)->Unit(benchmark::kMicrosecond);

void ReadCommandAnswers(benchmark::State& state) {
  Seq<QueryUpdateCharacterExp::Response> answers;
  for (int i = 0; i < 50; ++i) {
    auto& answer = answers.Add({});
    answer.CurExp = i;
    answer.LocalRewards = Ref<LocalRewardsInfo>::New();
  }
  // Encoded once before the loop, so only the reading is timed.
  const std::string json = Json::Encode(answers);
  for (auto _ : state) {
    // First the list, then each answer by its own command.
    Seq<Str> texts;
    // The elements come out as text and are decoded a second time below, which makes 51 decodes
    // for each pass over 50 answers.
    Json::Decode(json, texts);
    for (const Str& text : texts) {
      QueryUpdateCharacterExp::Response answer;
      Json::Decode(text, answer);
      benchmark::DoNotOptimize(answer);
    }
  }
  // The length of the whole list counts once per pass, although the text of each answer is gone
  // through twice.
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * json.size()));
}
BENCHMARK(ReadCommandAnswers)->Unit(benchmark::kMicrosecond);

void ReadFamilyWith2000Items(benchmark::State& state) {
  FamilyLoadToZone::Response family{Ref<Models::Persistency::FamilyLoadInfo>::New()};
  family.Info->Player = Ref<Models::Persistency::PcLoadInfo>::New();
  for (int i = 0; i < 2000; ++i) {
    auto& item = family.Info->Player->Items.Add({});
    // Such numbers fit into 64 bits but lie far above 2^53. Near 10^18 a double moves in steps of
    // 128, so a reader that went through double would make neighbouring items equal.
    item.Guid = 1'000'000'000'000'000'000u + static_cast<unsigned>(i);
    item.ClassId = i;
    item.Idspace = "Item";
    item.StackCount(i);
    item.Props.Set("Durability", 100);
  }
  const std::string json = Json::Encode(family);
  for (auto _ : state) {
    // A new answer in each pass means that building and freeing all 2000 items belongs to the
    // measured time.
    FamilyLoadToZone::Response answer;
    Json::Decode(json, answer);
    benchmark::DoNotOptimize(answer);
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * json.size()));
}
BENCHMARK(ReadFamilyWith2000Items)->Unit(benchmark::kMillisecond);

void WriteChatLine(benchmark::State& state) {
  // The Korean letters take three bytes each in UTF-8, so the writer also meets text outside
  // ASCII.
  const PACKET_CS_CHAT packet{EChannelType::World, "Anyone for the wolves? 늑대 잡으실 분", {}};
  for (auto _ : state) benchmark::DoNotOptimize(ClientLib::Sockets::WriteLine(packet, ','));
}
BENCHMARK(WriteChatLine);

// ReadLine returns something that is called with the reader, and the type of the packet then picks
// the overload. The lengths are added up so that the message is really used.
struct Reader {
  size_t length = 0;
  void OnPacketReceive(PACKET_SC_CHAT& packet) { length += packet.Message.size(); }
  void OnPacketReceive(PACKET_SC_SYSTEM_CHAT&) {}
};

void ReadChatLine(benchmark::State& state) {
  Reader reader;
  for (auto _ : state) {
    ClientLib::Sockets::ReadLine<Reader, PACKET_SC_SYSTEM_CHAT, PACKET_SC_CHAT>(
        R"(Chat,{"Type":0,"Sender":"Wolf","Message":"Anyone for the wolves? 늑대 잡으실 분","Guid":null})", ',')(reader);
  }
  // Keeps the sum alive, or the compiler could drop the work that led to it.
  benchmark::DoNotOptimize(reader);
}
BENCHMARK(ReadChatLine);

}  // namespace
