#include "frontend/items/Sale.h"

namespace ViewModel {

void ItemBundleSellViewModel::ApplyByFiltering() {}
void ItemBundleSellViewModel::AutoSelectMaterial() {}
void ItemBundleSellViewModel::OpenFilter() {}
void ItemBundleSellViewModel::OnSelectedItemChanged_Update(int32_t) {}
void ItemBundleSellViewModel::OnSelectedItemChanged_Remove(int32_t) {}

}  // namespace ViewModel
