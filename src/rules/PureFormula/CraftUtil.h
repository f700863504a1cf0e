// Crafting: materials, possible results, and the recipes that items teach.
#pragma once

#include <span>
#include <vector>

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace Util {
class Random;
}

namespace PureFormula {

// Draws by weight.
namespace RandUtil {
// A row, where propName holds its share of the total. Null if the draw falls beyond all shares.
Ptr<IES::IESClass> GetClassByCalcRatio(const IES::RowList& list, Util::Random& generator, std::string_view propName, int32_t totalRatio);
// Draws one of the texts that propName lists, by their weights. Empty, and logged, if there aren't as many weights as texts.
Str GetStringByCalcRatio(const IES::IPropertyView& iesClass, std::span<const int32_t> columnRatioList, Util::Random& generator,
                         std::string_view propName);
}  // namespace RandUtil

namespace CraftUtil {

ENUM(ECategory, int32_t, Weapon, SubWeapon, Armor, Accessory, Material, Manufactured, Consume, Costume, BossCard);

// The item groups of the category.
std::span<const std::string_view> GetCategories(ECategory category);

// Names and counts. KeyNotFoundError if there is no such craft.
std::vector<std::pair<Str, int32_t>> GetMaterialItem(const IES::IESTable& craftTable, std::string_view craftName);
std::vector<std::pair<Str, int32_t>> GetMaterialItem(const IES::IESTable& craftTable, int32_t craftId);

// The results of the craft: the first possible item, a random one, or whether a certain one is possible. Empty if there is none.
Str GetCraftFirstResultItem(const IES::IESClass& craftClass);
Str GetCraftResultItem(const IES::IESClass& craftClass, const IES::IESTable& craftResultTable, Util::Random& random);
Str GetCraftResultItem(const IES::IESClass& craftClass, Util::Random& random);
bool HasCraftResultItem(const IES::IESClass& craftClass, std::string_view itemName);

}  // namespace CraftUtil

class CraftCache {
 public:
  CraftCache(const IES::IESTable& itemTable, const IES::IESTable& craftAcquisitionTable, const IES::IESTable& craftCategoryTable);
  // The row of "CraftCategory" that the item opens, or null.
  Ptr<IES::IESClass> GetClassByKeyItem(std::string_view keyItem) const;

 private:
  OrderedMap<Str, Ptr<IES::IESClass>> keyItem_;
};

}  // namespace PureFormula
