/*
 * Recolours the daytime light for sunset or night, going by words found in the hour's name.
 */
#include "frontend/field/Daylight.h"

using engine::Surroundings;

Surroundings DaylightAt(std::string_view hour, const Surroundings& day) {
  const auto is = [hour](std::string_view word) { return hour.find(word) != hour.npos; };
  // What isn't replaced stays as by day. A name with both words ends up as night, which is tested
  // last.
  Surroundings light = day;
  if (is("sunset"))
    light.Sun = {1.3f, .82f, .5f}, light.FromAbove = {.62f, .48f, .55f}, light.FromBelow = {.36f, .26f, .28f},
    light.Sky = {.95f, .68f, .52f};
  if (is("night"))
    light.Sun = {.2f, .27f, .46f}, light.FromAbove = {.2f, .25f, .46f}, light.FromBelow = {.14f, .15f, .26f},
    light.Sky = {.09f, .11f, .24f};
  return light;
}
