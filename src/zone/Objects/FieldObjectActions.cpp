#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

void FieldObject::SendRewardMessage(int32_t targetHandle, Ptr<Messages::SendRewardMessage> msgBody) {}
void FieldObject::SendDungeonRewardMessage(const DungeonRewardMessage& msgBody) {}
void FieldObject::SendItemGetMessage(std::string_view itemType, std::string_view subCategory, std::string_view group, int32_t grade,
                                     int32_t addedCount) {}
void FieldObject::SendCollectionResourceKillMessage() {}
void FieldObject::Collect(int32_t attacker, int32_t damage) {}
void FieldObject::StartQuest(std::string_view questName, std::string_view groupName) {}
void FieldObject::CompleteQuest(std::string_view questName, std::string_view groupName) {}
void FieldObject::Warp(Ptr<WarpDestMessage> message, bool offmesh) {}
void FieldObject::Resurrect() {}
void FieldObject::FreeResurrection() {}
void FieldObject::Suicide() {}
void FieldObject::RefreshAbilities() {}
void FieldObject::RefreshSkill() {}
bool FieldObject::IsVisible(Ptr<IPC> pc) { return {}; }
void FieldObject::SetGameMoney(int32_t gameMoney, bool sendGetMonenyMessageToFoc, bool sendSpendMonenyMessageToFoc) {}

}  // namespace ZoneServerLib
