#include "frontend/items/ItemTexts.h"

#include "base/Format.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"
#include "rules/PureFormula/ItemUtil.h"

Str Lines(std::initializer_list<Str> lines) {
  std::string text;
  for (const Str& line : lines) {
    if (line.empty()) continue;
    if (!text.empty()) text += '\n';
    text += line;
  }
  return text;
}

Str KindOf(const IES::IPropertyView& item) {
  const auto word = [&](const char* column) {
    const auto row = IES::IESTableManager::GetClass("Dictionary", item.GetStringOrDefault(column));
    return row ? GetDescriptionStringProperty(*row, "Description") : Str("");
  };
  const Str kind = word("SubCategory"), size = word("WeaponSize");
  return size.empty() ? kind : kind.empty() ? size : Format("{0} / {1}", kind, size);
}

Str DescriptionOf(const IES::IPropertyView& item) {
  const bool isCard = PureFormula::ItemUtil::IsBossCard(item);
  if (!isCard) return Lines({GetDescriptionStringProperty(item, "Description1"), GetDescriptionStringProperty(item, "Description2")});
  return Lines({GetDescriptionCalcProperty(item, "Description1", 1, false),
                GetDescriptionCalcProperty(item, "Description2", item.GetIntOrDefault("Level"), true)});
}
