// Items gain levels from others, which they consume.
#pragma once

#include "frontend/items/Inventory.h"

namespace ViewModel {

class LevelUpViewModel final : public PanelViewModel {
 public:
  using PanelViewModel::PanelViewModel;
};

}  // namespace ViewModel
