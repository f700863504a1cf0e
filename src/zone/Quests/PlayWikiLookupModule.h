// The places of names in a player's record of discoveries, from the categories' tables:
// a row has up to 32 names, one for each bit of its mask.
#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Modules {

// A row of the record and a bit in it.
struct Location {
  int32_t ClassId = 0;
  uint8_t Column = 0;

  static const Location Empty;
  friend constexpr bool operator==(Location, Location) noexcept = default;
};
inline constexpr Location Location::Empty;

// An unknown category throws KeyNotFoundError.
class PlayWikiLookupModule final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;
  // Call it once, when the data tables are loaded.
  void Initialize();

  // An entry that isn't listed has the location Empty, and is never complete.
  Seq<Str> CategoryNames();
  // ArgumentNullError without a category.
  Location GetLocation(std::string_view category, std::string_view name);
  // Whether the value of a row in the record shows it as complete.
  bool IsCompleted(std::string_view category, int32_t classId, int32_t value);
  bool IsEnabled(std::string_view category, std::string_view name);
  // From then on no row counts as complete.
  void Reset();

 private:
  struct LookupTable {
    OrderedMap<Str, Location> _nameLocationMap;
    OrderedMap<int32_t, uint32_t> _completeValue;  // the masks of whole rows
  };

  OrderedMap<Str, LookupTable> _categories;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
