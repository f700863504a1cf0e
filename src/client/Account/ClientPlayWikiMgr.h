// What the player has discovered, as bits in the entries of the wiki tables.
#pragma once

#include "base/Dict.h"
#include "base/Str.h"

namespace ClientLib {

class ClientPlayWikiMgr {
 public:
  void InitTables() {}
  // Adds what was discovered: entry id to bits.
  void LoadData(std::string_view category, const Dict<int32_t, int32_t>& data) {}
  bool IsFind(std::string_view category, std::string_view name) const { return false; }
  void Clear() {}
};

}  // namespace ClientLib
