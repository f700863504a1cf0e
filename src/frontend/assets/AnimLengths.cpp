// How long the states of a figure last stands in the game's tables: controllers that no bundle has are made by these.
#include "base/Format.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "data/IES/TryGet.h"
#include "engine/Figures/Controllers.h"

namespace {

float LengthOf(std::string_view controller, std::string_view state) {
  const auto row = IES::IESTableManager::TryGetClass("AnimList", controller);  // furniture has none
  return row ? static_cast<float>(row->GetOrDefault(Str(Format("length_{0}", state)))) : 0;
}
const IES::NameSource kLengths("animation", [](std::string_view, std::string_view column) { return column.starts_with("length_"); });
[[maybe_unused]] const bool isSet = (engine::LengthOfState = LengthOf, true);

}  // namespace
