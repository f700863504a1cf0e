// For tools that look into trees: records of what nodes did, and results set from outside.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/Str.h"
#include "behavior/BehaviorTree/BehaviorContext.h"
#include "data/IES/IESObject.h"

namespace BehaviorTree {

struct HistoryRecord {
  int32_t serial = 0;
  Str node;  // a GUID: 01234567-89ab-cdef-0123-456789abcdef
  int32_t begTickCount = 0, endTickCount = 0;
  Ref<IES::IESObject> values;
  ReturnCode result = ReturnCode::Invalid;

  Str ToString() const;
};

// The way from a root down to a node, as positions among the children.
struct NodeLocation {
  std::vector<int32_t> treeIndices;

  // In front: locations are built from the node up.
  void AddIndex(int32_t index) { treeIndices.insert(treeIndices.begin(), index); }
};

namespace BTObjectExtender {

size_t GetHistoryCount(const BTObject& self);
// As XML, from the first record of the one serial to the first of the other. Absent if the history lacks either.
Str SerializeHistory(const BTObject& self, int32_t from, int32_t to);
std::vector<HistoryRecord> DeserializeHistory(std::string_view text);
// To the nodes in depth-first order, until either runs out.
void SetLastResults(BTObject& self, std::span<const ReturnCode> results);

}  // namespace BTObjectExtender

// {"key": value,"key": value}
template <class Table, class KeyConverter, class ValueConverter>
std::string DictionaryToJson(const Table& dict, const KeyConverter& keyConverter, const ValueConverter& valueConverter) {
  std::string text = "{";
  for (const auto& [key, value] : dict) {
    if (text.size() > 1) text += ',';
    text.append("\"").append(keyConverter(key)).append("\": ").append(valueConverter(value));
  }
  return text += '}';
}

}  // namespace BehaviorTree
