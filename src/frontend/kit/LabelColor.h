// The colours of words in labels, a row of "LabelColorTable" each:
//   SetLabelText(label, GetColorTag(LabelColorType::Mint) + ...);
//   AppendColor(name, LabelColorType::Orange)  // "[FFA348]Sword[-]"
#pragma once

#include "base/Enum.h"
#include "base/Str.h"
#include "engine/Math.h"

namespace kit {

// The last five are those of items' grades.
ENUM(LabelColorType, int32_t, White, LightGray, Gray, DarksLategray, LightRed, Tuscan, DesertSand, Khaki, DarkBraun, SkyBlue, Mint, Orange,
     Dark1, Yellow, Scalet, Blue, R, S, SR, SSR, UR);

// Of names in the texts of quests.
inline constexpr char QuestTagColor[] = "[ffef81]", ItemTagColor[] = "[8ee8ff]", NpcTagColor[] = "[fb96ff]", MonTagColor[] = "[ffb33c]",
                      ZoneTagColor[] = "[7fff4c]";

// "[FF4545]". White without a row.
Str GetColorTag(LabelColorType color);
// Of an item's grade, 1 to 6; white for others.
Str GetColorTagByGrade(int32_t grade);
// The text in that colour; nothing without a row.
Str AppendColor(std::string_view text, LabelColorType color);
engine::Color GetRGBColor(LabelColorType color);

// What the player lacks is red: a price that he can't pay; "3/5", how many he has of how many it takes.
Str RedIf(bool isShort, const Str& text);
Str HeldOf(int64_t held, int64_t needed);

}  // namespace kit

using namespace kit;
