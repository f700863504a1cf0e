#include "data/IES/Serialization/MessagePackSerializer.h"

#include <chrono>

#include "base/DateTime.h"
#include "base/MsgPack.h"
#include "data/IES/Serialization/IESTablesPack.h"

namespace IES::Serialization {
namespace {

using namespace MessagePackModelExtensions;

// Adds the time of its life.
class Stopwatch {
 public:
  explicit Stopwatch(TimeSpan& sum) : sum_(sum), start_(std::chrono::steady_clock::now()) {}
  Stopwatch(const Stopwatch&) = delete;
  ~Stopwatch() { sum_ += TimeSpan((std::chrono::steady_clock::now() - start_) / std::chrono::nanoseconds(100)); }

 private:
  TimeSpan& sum_;
  const std::chrono::steady_clock::time_point start_;
};

}  // namespace

std::string MessagePackSerializer::Serialize(const Seq<Ref<IESTable>>& tables) { return MsgPack::Encode(AsMessagePackObject(tables)); }
std::string MessagePackSerializer::SerializeTable(const IESTable& table) { return MsgPack::Encode(AsMessagePackObject(table)); }

Seq<Ref<IESTable>> MessagePackSerializer::Deserialize(std::string_view bytes) {
  TimeSpan ignored;
  return DeserializePerf(bytes, ignored, ignored);
}
Ref<IESTable> MessagePackSerializer::DeserializeTable(std::string_view bytes) {
  IESTablesPack::Table packed;
  MsgPack::Decode(bytes, packed);
  const Ref<IESTable> table = AsIESTable(packed);
  table->ResolveClassExtend();
  return table;
}

std::string MessagePackSerializer::SerializePerf(const Seq<Ref<IESTable>>& tables, TimeSpan& packing, TimeSpan& encoding) {
  IESTablesPack pack;
  {
    const Stopwatch watch(packing);
    pack = AsMessagePackObject(tables);
  }
  const Stopwatch watch(encoding);
  return MsgPack::Encode(pack);
}

Seq<Ref<IESTable>> MessagePackSerializer::DeserializePerf(std::string_view bytes, TimeSpan& decoding, TimeSpan& building) {
  IESTablesPack pack;
  {
    const Stopwatch watch(decoding);
    MsgPack::Decode(bytes, pack);
  }
  const Stopwatch watch(building);
  const Seq<Ref<IESTable>> tables = AsIESTables(pack);
  for (const auto& table : tables) table->ResolveClassExtend();
  return tables;
}

}  // namespace IES::Serialization
