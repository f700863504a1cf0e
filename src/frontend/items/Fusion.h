// Two items become a new one.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class FusionViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
};

}  // namespace ViewModel
