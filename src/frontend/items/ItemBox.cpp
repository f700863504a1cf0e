#include "frontend/items/ItemBox.h"

namespace ViewModel {

void ItemBoxViewModel::Init(const Ref<ClientLib::ItemInstance>&) {}

}  // namespace ViewModel
