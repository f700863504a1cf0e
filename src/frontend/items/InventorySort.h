// By what a list of items is sorted; the player chooses.
#pragma once

#include "frontend/items/Icon.h"
#include "frontend/kit/Filter.h"

namespace ViewModel {

class InventorySortViewModel final : public ViewModelBase {
 public:
  // Rows of the table "InventorySortFilter". The first one is chosen at first.
  PROP(Seq<Ref<Filter>>, InventorySortFilter, Always)
  PROP(Str, CurFilter, Always)  // a column of the items, of which the greatest value comes first, or "ClassId"
  void CreateInventorySortFilter();

  // Worn items come first.
  void Sort(std::vector<Ref<IconViewModel>>& icons) const;
};

}  // namespace ViewModel

// Opens "InventorySort", where the player chooses.
struct InventorySortMessage {
  Ref<ViewModel::InventorySortViewModel> Sort;
};
