/*
 * Looks up names, icons and colours of grades and elements. The grade functions share GradeRow,
 * which falls back to another row, while those for elements share AttributeRow, which reports an
 * unknown name and gives null. The colours of items come from a fixed list in the code instead of
 * a table.
 */
#include "frontend/rules/Grades.h"

#include <algorithm>

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/LabelColor.h"

namespace {

Ptr<IES::IESClass> GradeRow(int32_t grade) {
  const auto table = IES::IESTableManager::GetTable("Grade");
  if (!table) return nullptr;
  // Grades below 1 are looked up as 1.
  const auto row = table->TryGet(std::max(grade, 1));
  // Gives the row if it was found, null if the table is empty, and otherwise the first row. The
  // check for emptiness must come before Rows()[0].
  return row || table->Rows().empty() ? row : table->Rows()[0];
}
Str GradeText(int32_t grade, std::string_view column) {
  const auto row = GradeRow(grade);
  return row ? IES::GetName(*row, column) : Str();
}

Ptr<IES::IESClass> AttributeRow(std::string_view attribute) {
  // No element is a normal case and isn't logged, unlike a name that the table lacks.
  if (attribute.empty()) return nullptr;
  const auto row = IES::IESTableManager::GetClass("Attribute", attribute);
  if (!row) Logger::Log::Error("DEF", "Attribute Ies Class Not Found! {0}", attribute);
  return row;
}
Str AttributeText(std::string_view attribute, std::string_view column) {
  const auto row = AttributeRow(attribute);
  return row ? IES::GetName(*row, column) : Str("");
}

// Components are taken from the row as they are, without dividing by 255. `otherwise` stands in
// for a missing row: white for elements, a default colour for grades.
engine::Color ColorOf(Ptr<const IES::IESClass> row, engine::Color otherwise) {
  if (!row) return otherwise;
  const Util::Vec3 color = IES::GetVec3(*row, "Color");
  return {static_cast<float>(color.X), static_cast<float>(color.Y), static_cast<float>(color.Z)};
}

}  // namespace

Str GetGradeName(int32_t grade) { return GradeText(grade, "Name"); }
Str GetGradeFrame(int32_t grade) { return GradeText(grade, "Frame"); }
Str GetGradeSlotIcon(int32_t grade) { return GradeText(grade, "Icon"); }
Str GetGradeIcon(int32_t grade) { return GradeText(grade, "GradeIcon"); }
Str GetGradeParterIcon(int32_t grade) { return GradeText(grade, "ParterIcon"); }
engine::Color GetGradeColor(int32_t grade) { return ColorOf(GradeRow(grade), {}); }

Str GetItemColorString(int32_t grade) { return grade >= 1 && grade <= 6 ? GetColorTagByGrade(grade) : Str(""); }
engine::Color GetItemColor(int32_t grade) {
  constexpr uint32_t kColors[] = {0xb19472, 0x8c9b9e, 0x1c8a7f, 0x4d8ae9, 0x9959e2, 0xd58031, 0xff4544};
  // Entry 0 is for grades outside 1 to 6.
  const uint32_t color = kColors[grade >= 1 && grade <= 6 ? grade : 0];
  // Splits 0xRRGGBB into shares of 255. Grade 3 is 0x4d8ae9: red 0x4d is 77, so about 0.30, green
  // 138 about 0.54, blue 233 about 0.91.
  return {static_cast<float>(color >> 16) / 255, static_cast<float>(color >> 8 & 255) / 255, static_cast<float>(color & 255) / 255};
}

Str GetAttributeName(std::string_view attribute) { return AttributeText(attribute, "Name"); }
Str GetAttributeIcon(std::string_view attribute) { return AttributeText(attribute, "Icon"); }
Str GetAttributeWaek(std::string_view attribute) { return AttributeText(attribute, "Weak"); }
engine::Color GetAttributeColor(std::string_view attribute) { return ColorOf(AttributeRow(attribute), {1, 1, 1}); }
