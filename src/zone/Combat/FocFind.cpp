#include "zone/Combat/FocFind.h"

namespace ZoneServerLib::Components::Basic {

void FocFind::Click(FieldObject& pc, int32_t targetCurrQuestId) {}

}  // namespace ZoneServerLib::Components::Basic
