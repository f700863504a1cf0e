#include "Actor.h"

#include <algorithm>

#include "engine/Assets/Values.h"

namespace engine {
namespace {

// Takes off and returns the text before the separator; `text` keeps the rest.
std::string_view Cut(std::string_view& text, char separator) {
  const size_t end = std::min(text.find(separator), text.size());
  const std::string_view first = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return first;
}

}  // namespace

Figure& MakeActor(GameObject& parent, std::string_view line, int32_t dyes) {
  std::string_view words = Cut(line, '>');
  Figure& figure = Figure::Make(parent, Cut(words, ':'));
  if (dyes) figure.DyeByChance(dyes);
  const std::string_view state = Cut(words, ':');
  figure.Moves().Play(Sym(state.empty() ? "std" : state), words.empty() ? 0 : art::ReadNumber(words));
  figure.Moves().Step(0);
  figure.Moves().StepsItself = words.empty();
  if (!line.empty()) {
    const auto seat = figure.Bone("Dummy_PCLINK");
    MakeActor(seat ? *seat : figure.Object(), line, dyes);
  }
  return figure;
}

}  // namespace engine
