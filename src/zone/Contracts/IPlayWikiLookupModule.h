// The module that knows where a player's record keeps each entry of the play wiki.
// An unknown category throws KeyNotFoundError.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"

namespace ZoneServerLib::Modules {

// A row of the record and a bit in it.
struct Location {
  int32_t ClassId = 0;
  uint8_t Column = 0;

  static const Location Empty;
  friend constexpr bool operator==(Location, Location) noexcept = default;
};
inline constexpr Location Location::Empty;

class IPlayWikiLookupModule {
 public:
  virtual Seq<Str> CategoryNames() { return {}; }
  // ArgumentNullError without a category.
  virtual Location GetLocation(std::string_view category, std::string_view name) { return {}; }
  // Whether the value of a row in the record shows it as complete.
  virtual bool IsCompleted(std::string_view category, int32_t classId, int32_t value) { return {}; }
  virtual bool IsEnabled(std::string_view category, std::string_view name) { return {}; }
  // Forgets what was loaded.
  virtual void Reset() {}

 protected:
  ~IPlayWikiLookupModule() = default;
};

}  // namespace ZoneServerLib::Modules
