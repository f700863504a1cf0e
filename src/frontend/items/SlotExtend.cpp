#include "frontend/items/SlotExtend.h"

void ExtendPopup(ExtendType) {}
