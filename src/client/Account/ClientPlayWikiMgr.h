// The player's discoveries, as bits in the entries of the wiki tables: each entry names up to 32 things.
#pragma once

#include <vector>

#include "base/Dict.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace ClientLib {

// A category is the name of its table.
class ClientPlayWikiMgr {
 public:
  // Reads those of the eight wiki tables that exist. Forgets all discoveries.
  void InitTables();
  void InitTable(const IES::IESTable& table);
  // Takes over the bits of entries, by their ids.
  void LoadData(std::string_view category, const Dict<int32_t, int32_t>& data);
  void Clear() { categories_.clear(); }

  // Whether the thing was discovered; in any of the categories.
  bool IsFind(std::string_view category, std::string_view name) const;
  bool IsFind(const Seq<Str>& categories, std::string_view name) const;
  // Whether the category has such a thing at all.
  bool IsEnabled(std::string_view category, std::string_view name) const;
  // Whether these bits are all that the entry has.
  bool IsCompleted(std::string_view category, int32_t classId, int32_t value) const;
  int32_t GetData(std::string_view category, int32_t classId) const;
  // The things whose bits have changed; the reader empties it. Null without such a table.
  std::vector<Str>* GetChangeList(std::string_view category);
  Seq<Str> Categories() const;

 private:
  struct Location {
    int32_t ClassId = 0;
    uint8_t Column = 0;
  };
  struct Category {
    Ptr<const IES::IESTable> Table;  // null for data of a category without one
    OrderedMap<Str, Location> Locations;
    OrderedMap<int32_t, uint32_t> Complete, Found;  // by entry
    std::vector<Str> Changes;
  };

  OrderedMap<Str, Category> categories_;
};

}  // namespace ClientLib
