#include "zone/Combat/FocAbilityInventory.h"

#include "zone/Combat/AbilityInstance.h"

namespace ZoneServerLib::Components::Basic {

FocAbilityInventory::FocAbilityInventory() {}
FocAbilityInventory::~FocAbilityInventory() = default;
void FocAbilityInventory::LoadAbilities(const Dict<int32_t, DbAbility>& abilities) {}
Ptr<AbilityInstance> FocAbilityInventory::AddAbility(const DbAbility& ability, bool sync) { return {}; }
void FocAbilityInventory::RemoveAbility(int32_t classId) {}
void FocAbilityInventory::UpdateAbility(int32_t classId, int32_t level) {}
void FocAbilityInventory::Learn(int32_t classId, const Dict<int32_t, int32_t>& materials) {}
void FocAbilityInventory::Refresh() {}
void FocAbilityInventory::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocAbilityInventory::OnUpdate(double deltaTime) {}
void FocAbilityInventory::OnAdded() {}
void FocAbilityInventory::OnRemoved() {}
void FocAbilityInventory::OnDispose() {}

}  // namespace ZoneServerLib::Components::Basic
