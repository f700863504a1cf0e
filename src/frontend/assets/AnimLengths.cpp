// How long the states of a figure last stands in the game's tables: controllers that no bundle has are made by these.
#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "data/IES/TryGet.h"
#include "engine/Assets/Library.h"
#include "engine/Figures/Controllers.h"
#include "engine/Figures/Moves.h"

namespace {

// What a table doesn't say lasts as long as people take for it. Machines, which don't stand, take a second.
float LengthOf(std::string_view controller, std::string_view state) {
  const auto row = IES::IESTableManager::TryGetClass("AnimList", controller);  // furniture has none
  const Str column = Format("length_{0}", state);
  if (!row || row->ContainsKey(column) || !row->ContainsKey("length_std")) return row ? static_cast<float>(row->GetOrDefault(column)) : 0;
  static const engine::art::Skeleton& person = engine::art::Library::OfTheGame().GetSkeleton("person");
  const engine::art::Move* move = engine::art::Moves::OfTheGame().FindInName(person, state);
  return move ? move->Seconds : 0;
}
const IES::NameSource kLengths("animation", [](std::string_view, std::string_view column) { return column.starts_with("length_"); });
[[maybe_unused]] const bool isSet = (engine::LengthOfState = LengthOf, true);

}  // namespace
