#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

void FocSynchronize::PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to) {}
void FocSynchronize::ForceUpdateIESPacketInfo() {}
void FocSynchronize::SyncPlayerProperties(bool excludeZero) {}

}  // namespace ZoneServerLib::Components::Basic
