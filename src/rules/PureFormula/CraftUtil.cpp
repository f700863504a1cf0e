/*
 * Draws the results of crafts by weight, lists their materials and finds category rows by item. A
 * craft's row names a category of the result table, and Draw picks one of that category's rows by
 * its probability through GetClassByCalcRatio. GetStringByCalcRatio draws in a similar way among
 * the texts of one column, with the weights from the caller. CraftCache is filled once by its
 * constructor and answers lookups from its own map.
 */
#include "rules/PureFormula/CraftUtil.h"

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "rules/ServiceCommon/TableNames.h"

namespace PureFormula {

using ServiceCommon::IESNames::TableNames::CraftResult;

Ptr<IES::IESClass> RandUtil::GetClassByCalcRatio(const IES::RowList& list, Util::Random& generator, std::string_view propName,
                                                 int32_t totalRatio) {
  const int32_t drawn = generator.Next(totalRatio);
  int64_t sum = 0;
  for (const auto row : list) {
    // Each row covers a stretch as long as its ratio. With 2000 and 3000, a drawn 4500 isn't below
    // 2000 but is below 5000, so the second row is taken; from 5000 on, none is.
    if (drawn < (sum += row->GetIntOrDefault(propName))) return row;
  }
  return nullptr;
}

Str RandUtil::GetStringByCalcRatio(const IES::IPropertyView& iesClass, std::span<const int32_t> columnRatioList, Util::Random& generator,
                                   std::string_view propName) {
  const Seq<Str> texts = GetStringArray(iesClass, propName);
  if (texts.size() != columnRatioList.size()) {
    Logger::Log::Error("Util", "GetStringByCalcRatio - Doesn't equal stringArray.Length and columnRatioList.Length. {0}, {1}", texts.size(),
                       columnRatioList.size());
    return "";
  }
  int32_t total = 0;
  for (const int32_t ratio : columnRatioList) total += ratio;
  if (total <= 0) return "";
  int32_t drawn = generator.Next(total);
  for (size_t i = 0; i < texts.size(); ++i) {
    // Subtracts until the number falls below 0: with 30 and 70, a drawn 45 becomes 15 and then
    // -55, which picks the second text.
    if ((drawn -= columnRatioList[i]) < 0) return texts[i];
  }
  return "";
}

namespace CraftUtil {
namespace {

std::vector<std::pair<Str, int32_t>> MaterialsOf(const IES::IESClass& craft) {
  std::vector<std::pair<Str, int32_t>> materials;
  // Columns are numbered from 1 without gaps: the first missing one ends the list, so Material3
  // isn't read when Material2 is absent. The quantities come from Material1Count and so on.
  for (int i = 1;; ++i) {
    const std::string column = Format("Material{0}", i);
    if (!craft.ContainsKey(column)) return materials;
    materials.emplace_back(craft.GetStringOrDefault(column), craft.GetIntOrDefault(column + "Count"));
  }
}

IES::RowList ResultsOf(const IES::IESClass& craft) {
  return IES::IESTableManager::GetByCategory(CraftResult, craft.GetStringOrDefault("CraftResult"));
}

Str Draw(const IES::RowList& results, Util::Random& random) {
  // The weights are parts of 10000. If a category's rows add up to 9000, about a tenth of the
  // draws hit no row and give the empty text.
  const auto row = RandUtil::GetClassByCalcRatio(results, random, "Probability", 10000);
  return row ? row->GetStringOrDefault("RewardClassName") : "";
}

}  // namespace

std::span<const std::string_view> GetCategories(ECategory category) {
  // The spans returned are cut out of this list by position, so inserting or moving a name means
  // adapting the numbers below. It is static because the spans point into it.
  static constexpr std::string_view groups[] = {"Weapon",  "SubWeapon",       "Shirts",        "Pants",        "Gloves",
                                                "Boots",   "Bracelet",        "Necklace",      "Manufactured", "Consume",
                                                "Costume", "BossCard_Weapon", "BossCard_Armor"};
  const std::span all(groups);
  switch (category) {
    case ECategory::Weapon:
      return all.subspan(0, 1);
    case ECategory::SubWeapon:
      return all.subspan(1, 1);
    case ECategory::Armor:
      return all.subspan(2, 4);
    case ECategory::Accessory:
      return all.subspan(6, 2);
    case ECategory::Manufactured:
      return all.subspan(8, 1);
    case ECategory::Consume:
      return all.subspan(9, 1);
    case ECategory::Costume:
      return all.subspan(10, 1);
    case ECategory::BossCard:
      return all.subspan(11, 2);
    default:
      return {};
  }
}

std::vector<std::pair<Str, int32_t>> GetMaterialItem(const IES::IESTable& craftTable, std::string_view craftName) {
  return MaterialsOf(*craftTable.Get(craftName));
}
std::vector<std::pair<Str, int32_t>> GetMaterialItem(const IES::IESTable& craftTable, int32_t craftId) {
  return MaterialsOf(*craftTable.Get(craftId));
}

Str GetCraftFirstResultItem(const IES::IESClass& craftClass) {
  const auto results = ResultsOf(craftClass);
  return results.empty() ? "" : results[0]->GetStringOrDefault("RewardClassName");
}

Str GetCraftResultItem(const IES::IESClass& craftClass, const IES::IESTable& craftResultTable, Util::Random& random) {
  return Draw(craftResultTable.GetByCategory(craftClass.GetStringOrDefault("CraftResult")), random);
}
Str GetCraftResultItem(const IES::IESClass& craftClass, Util::Random& random) { return Draw(ResultsOf(craftClass), random); }

bool HasCraftResultItem(const IES::IESClass& craftClass, std::string_view itemName) {
  for (const auto row : ResultsOf(craftClass)) {
    if (row->GetStringOrDefault("RewardClassName") == itemName) return true;
  }
  return false;
}

}  // namespace CraftUtil

CraftCache::CraftCache(const IES::IESTable& itemTable, const IES::IESTable& craftAcquisitionTable,
                       const IES::IESTable& craftCategoryTable) {
  for (const auto row : craftCategoryTable.Rows()) {
    const Str item = row->GetStringOrDefault("Value");
    const auto acquisition = craftAcquisitionTable.TryGet(row->GetStringOrDefault("Type"));
    // Of two rows with the same item, the later one stays. Rows that name no known item, or whose
    // acquisition type is missing or not craftable, are left out, so they are never the answer to
    // a lookup.
    if (acquisition && acquisition->GetBoolOrDefault("AbleToCraft") && !item.empty() && itemTable.Has(item)) keyItem_[item] = row;
  }
}

Ptr<IES::IESClass> CraftCache::GetClassByKeyItem(std::string_view keyItem) const {
  const auto* row = keyItem_.Find(keyItem);
  return row ? *row : nullptr;
}

}  // namespace PureFormula
