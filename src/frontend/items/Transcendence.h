// An item may reach higher levels, at the cost of another one like it.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class TranscendenceViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
};

}  // namespace ViewModel
