// Items are refined, which may fail.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class ReinforceViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
};

}  // namespace ViewModel
