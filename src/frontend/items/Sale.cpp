#include "frontend/items/Sale.h"

namespace ViewModel {

void ItemSellPopupViewModel::SetTarget(const Ref<ClientLib::ItemInstance>& item, Purpose purpose) {
  IconVm->ItemInstance = item;
  PopupType(purpose);
}
void ItemSellPopupViewModel::Update() {}
void ItemSellPopupViewModel::Sell() {}
void ItemSellPopupViewModel::Recycle() {}

void ItemBundleSellViewModel::ApplyByFiltering() {}
void ItemBundleSellViewModel::AutoSelectMaterial() {}
void ItemBundleSellViewModel::OpenFilter() {}
void ItemBundleSellViewModel::OnSelectedItemChanged_Update(int32_t) {}
void ItemBundleSellViewModel::OnSelectedItemChanged_Remove(int32_t) {}

}  // namespace ViewModel
