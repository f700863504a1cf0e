// Where a player's record of discoveries keeps each name, as the tables of the categories say:
// a row has up to 32 names, one for each bit of its mask.
#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "zone/Contracts/IPlayWikiLookupModule.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules {

class PlayWikiLookupModule final : public IServerModule, public IPlayWikiLookupModule {
 public:
  void OnAdded(IGameEngine& engine) override;
  // Once, when the data tables are there.
  void Initialize();

  // What isn't listed is at the empty location, and never complete.
  Seq<Str> CategoryNames() override;
  Location GetLocation(std::string_view category, std::string_view name) override;
  bool IsCompleted(std::string_view category, int32_t classId, int32_t value) override;
  bool IsEnabled(std::string_view category, std::string_view name) override;
  // From now on no row counts as complete.
  void Reset() override;

 private:
  struct LookupTable {
    OrderedMap<Str, Location> _nameLocationMap;
    OrderedMap<int32_t, uint32_t> _completeValue;  // the masks of whole rows
  };

  OrderedMap<Str, LookupTable> _categories;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
