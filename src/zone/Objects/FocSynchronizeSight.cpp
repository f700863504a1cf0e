#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

void FocSynchronize::OnSectorChanged(Ptr<Sector> oldSector, Ptr<Sector> newSector) {}
void FocSynchronize::OnSectorChanged_Clients() {}
FocSynchronize::Visibility FocSynchronize::GetVisibleStateByQuest(FieldObject& fo) { return {true, false}; }
void FocSynchronize::RefreshVisibleListByCurrQuest() {}
void FocSynchronize::OnSectorRefreshByQuest(std::string_view questName) {}
bool FocSynchronize::TryAddFieldObjectViewSet(int32_t handle) { return {}; }
void FocSynchronize::ClearFieldObjectViewSet() {}
void FocSynchronize::ShowNpcAll(bool value) {}

}  // namespace ZoneServerLib::Components::Basic
