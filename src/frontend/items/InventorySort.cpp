#include "frontend/items/InventorySort.h"

#include <algorithm>
#include <tuple>

#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/dots/Rows.h"
#include "frontend/items/ItemValidCheck.h"

namespace ViewModel {

void InventorySortViewModel::CreateInventorySortFilter() {
  Seq<Ref<Filter>> filters{empty};
  for (const auto& row : Dots::RowsOf("InventorySortFilter")) {
    const auto& filter = filters.Add(Ref<Filter>::New());
    filter->Key = filter->Value = row->ClassName();
    filter->LabelName = IES::GetName(*row);
    filter->ClickAction = IfAlive([this](const Filter& clicked) {
      const Str key = clicked.Key;
      ChooseFilter(InventorySortFilter(), key);
      CurFilter(key);
    });
  }
  InventorySortFilter(filters);
  if (!filters.empty()) filters[0]->ClickAction(*filters[0]);
}

void InventorySortViewModel::Sort(std::vector<Ref<IconViewModel>>& icons) const {
  const Sym column(CurFilter().view());
  const bool isById = CurFilter().empty() || CurFilter() == "ClassId";
  using Place = std::tuple<bool, int32_t, int32_t>;
  std::vector<std::pair<Place, Ref<IconViewModel>>> places;
  places.reserve(icons.size());
  for (auto& icon : icons) {
    const bool isWorn = icon->ItemInstance && ItemValidCheck::IsEquipped(*icon->ItemInstance);
    const int32_t value = isWorn || isById || !icon->ItemInstance ? 0 : icon->ItemInstance->GetIntOrDefault(column);
    places.emplace_back(Place(!isWorn, -value, icon->ClassId()), std::move(icon));
  }
  std::ranges::stable_sort(places, {}, &std::pair<Place, Ref<IconViewModel>>::first);
  std::ranges::transform(places, icons.begin(), [](auto& each) { return std::move(each.second); });
}

}  // namespace ViewModel
