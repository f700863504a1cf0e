// The family's storage, beside the inventory: what lies there is at hand for all heroes.
#pragma once

#include "frontend/items/Icon.h"

namespace ViewModel {

class FamilyStorageViewModel final : public ViewModelBase {
 public:
  PROP(Seq<Ref<IconViewModel>>, FamilyItemList, Always)
  void Init();
};

}  // namespace ViewModel
