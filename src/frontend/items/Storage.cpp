#include "frontend/items/Storage.h"

namespace ViewModel {

void FamilyStorageViewModel::Init() {}

}  // namespace ViewModel
