#include "zone/Combat/FocStanceManager.h"

#include "zone/Combat/StanceInstance.h"

namespace ZoneServerLib::Components::Basic {

FocStanceManager::FocStanceManager() {}
FocStanceManager::~FocStanceManager() = default;
void FocStanceManager::Load() {}
Str FocStanceManager::CurrentStanceName() const { return {}; }
Seq<Ptr<IStance>> FocStanceManager::GetStanceList() const { return {}; }
void FocStanceManager::ChangeStance(int32_t classId) {}
void FocStanceManager::ChangeStance(Ptr<StanceInstance> stance) {}
bool FocStanceManager::ChangeStanceByIndex(int32_t index) { return {}; }
bool FocStanceManager::ChangeStanceByName(std::string_view name) { return {}; }
void FocStanceManager::SetStanceByClassId(int32_t classId) {}
bool FocStanceManager::HasEquipInfoStance(bool isRide) { return {}; }
void FocStanceManager::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FocStanceManager::OnUpdate(double deltaTime) {}
void FocStanceManager::InitStanceSet() {}
bool FocStanceManager::UpdateStanceSet() { return {}; }
bool FocStanceManager::OnChangedStance(Ptr<StanceInstance> prevStance, Ptr<StanceInstance> nextStance) { return {}; }

}  // namespace ZoneServerLib::Components::Basic
