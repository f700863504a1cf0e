// What something is, in a few lines beside it; of an item also where it comes from and what it is good for. kit::ItemInfoPopup opens it.
#pragma once

namespace kit {

void CloseItemInfoPopup();

}  // namespace kit
