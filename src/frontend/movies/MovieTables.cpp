#include "frontend/movies/MovieTables.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/OrderedMap.h"
#include "data/IES/IESTableManager.h"
#include "engine/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/assets/PackedTables.h"

namespace Tables = IES::IESTableManager;
using engine::Log::Error;

namespace MovieToolGlobalUtill {

Ref<IES::IESTable> GetMovieTable(const Str& movie) {
  const auto table = movie.empty() ? Ref<IES::IESTable>() : FindTable(movie, "data/jq4_movie_pack");
  if (!table) Error(Format("SetMovieData - fail to load movie table (path: {0})", movie));
  return table;
}

// Each actor asks, so they are listed once.
Ptr<IES::IESClass> ContainActorIESClassByConvertId(int32_t convertId) {
  static Ref<IES::IESTable> listed;
  static OrderedMap<int32_t, Ptr<IES::IESClass>> rows;
  const auto table = Tables::GetTable("ActorPresetList");
  if (!table) return nullptr;
  if (listed.get() != table.get()) {
    listed = table.get();
    rows.clear();
    for (const Ptr<IES::IESClass> row : table->Rows())
      for (const Str& number : Util::StringParserNew::ToStringArraySafe(row->GetStringOrDefault("ConvertId"), ";"))
        if (double value; TryParse(number, value) && !rows.contains(static_cast<int32_t>(value))) rows[static_cast<int32_t>(value)] = row;
  }
  const auto* row = rows.Find(convertId);
  return row ? *row : nullptr;
}

Ptr<IES::IESClass> GetZone(const Str& movie) {
  const auto match = Tables::Contains("MovieMatchingTable") ? Tables::GetClass("MovieMatchingTable", movie) : nullptr;
  return match ? Tables::GetClass("Zone", match->Category()) : nullptr;
}

}  // namespace MovieToolGlobalUtill
