// An item's random options are drawn anew; some of them can be locked.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class EnchantViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
};

}  // namespace ViewModel
