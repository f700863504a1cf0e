#include "data/IES/Serialization/MessagePackSerializer.h"

#include <chrono>

#include "base/DateTime.h"
#include "base/Errors.h"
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

// Table by table, so that the records of one fit the processor's cache.
Seq<Ref<IESTable>> MessagePackSerializer::DeserializePerf(std::string_view bytes, TimeSpan& decoding, TimeSpan& building) {
  MsgPack::Reader reader(bytes);
  if (reader.Nil()) throw InvalidOperationError("typecode is null, struct not supported");
  const size_t fields = reader.Array();
  if (fields > 0) reader.Skip();  // the tag
  if (fields < 2 || reader.Nil()) throw FormatError("The packed table set lacks its Tables.");

  Seq<Ref<IESTable>> tables{empty};
  for (size_t left = reader.Array(); left > 0; --left) {
    IESTablesPack::Table packed;
    {
      const Stopwatch watch(decoding);
      MsgPack::Decode(reader, packed);
    }
    const Stopwatch watch(building);
    tables.Add(AsIESTable(packed))->ResolveClassExtend();
  }
  return tables;
}

}  // namespace IES::Serialization
