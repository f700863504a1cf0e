// Packed table files: sets of tables as the device loads them at start and for each
// language, and single tables. Nothing is registered: see IESTableManager::AddTables.
//
// A value comes back through its text: a number as a number, all else as text.
#pragma once

#include <string>

#include "base/Seq.h"
#include "data/IES/IESTable.h"

namespace base {
class TimeSpan;
}

namespace IES::Serialization::MessagePackSerializer {

std::string Serialize(const Seq<Ref<IESTable>>& tables);
std::string SerializeTable(const IESTable& table);
// Each row has its parents. Throws if the bytes are malformed.
Seq<Ref<IESTable>> Deserialize(std::string_view bytes);
Ref<IESTable> DeserializeTable(std::string_view bytes);

// The same, adding up the time that the two steps take.
std::string SerializePerf(const Seq<Ref<IESTable>>& tables, TimeSpan& packing, TimeSpan& encoding);
Seq<Ref<IESTable>> DeserializePerf(std::string_view bytes, TimeSpan& decoding, TimeSpan& building);

}  // namespace IES::Serialization::MessagePackSerializer
