#include "frontend/kit/LabelColor.h"

#include "engine/Assets/Values.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"

namespace kit {

Str GetColorTag(LabelColorType color) {
  const Str tag = TextIn("LabelColorTable", EnumName(color), "Name");
  return tag.empty() ? "[FFFFFF]" : tag;
}

Str GetColorTagByGrade(int32_t grade) {
  using enum LabelColorType;
  constexpr LabelColorType kGrades[] = {White, R, S, SR, SSR, UR};
  return GetColorTag(grade >= 1 && grade <= 6 ? kGrades[grade - 1] : White);
}

Str AppendColor(std::string_view text, LabelColorType color) {
  if (!IES::IESTableManager::GetClass("LabelColorTable", EnumName(color))) return "";
  return Format("{0}{1}[-]", GetColorTag(color), text);
}

engine::Color GetRGBColor(LabelColorType color) {
  const Str tag = GetColorTag(color);
  try {
    return engine::art::ReadColor(tag.view().substr(1, tag.size() - 2));
  } catch (const std::exception&) {
    return {1, 1, 1};
  }
}

Str RedIf(bool isShort, const Str& text) { return isShort ? Str(Format("{0}{1}[-]", GetColorTag(LabelColorType::LightRed), text)) : text; }
Str HeldOf(int64_t held, int64_t needed) { return Format("{0}/{1}", RedIf(held < needed, Grouped(held)), Grouped(needed)); }

}  // namespace kit
