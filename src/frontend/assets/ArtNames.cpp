// Rows name what of the game's art they show and play. A misspelt name would quietly show something else.
#include <algorithm>

#include "data/IES/NameSource.h"
#include "engine/Assets/Library.h"
#include "engine/Sound/Sounds.h"

namespace {

bool IsEffect(std::string_view name) {
  static const auto& names = *new std::vector<Str>(engine::art::Library::OfTheGame().Names("effects"));
  return std::ranges::any_of(names, [name](const Str& each) { return each == name; });
}

// Figures and things stand with the place in which a bundle would have them: "actor/root/mon|wolf".
const IES::NameSource kArt("art", [](std::string_view kind, std::string_view name) {
  name.remove_prefix(name.find('|') + 1);
  return kind == "figure"   ? engine::art::Library::OfTheGame().Knows(name)
         : kind == "effect" ? IsEffect(name)
         : kind == "tune"   ? engine::sound::Sounds::OfGame().FindTune(name) != nullptr
                            : engine::sound::Sounds::OfGame().FindSound(name) != nullptr;
});

}  // namespace
