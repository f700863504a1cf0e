#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::Modules {

void LookupModule::OnAdded(IGameEngine& engine) {}
void LookupModule::Initialize() {}
const LookupModule::PropertyIds& LookupModule::GetBroadcastPacketProperties_FocSynchronize(std::string_view category) const {
  static PropertyIds none;
  return none;
}
const LookupModule::PropertyIds& LookupModule::GetClientSyncPacketProperties_FocSynchronize(std::string_view category) const {
  static PropertyIds none;
  return none;
}
Ptr<const LookupModule::PropertyIds> LookupModule::GetSyncProperties(std::string_view lookUpKey) const { return {}; }
void LookupModule::TryGetStartableSubQuests(Components::Quest::SubQuestEventChecker& checker, std::string_view msgId,
                                            Ptr<MessageBase> msgBody, Seq<int32_t>& quests) const {}
Str LookupModule::GetTriggerType(std::string_view msgId) const { return {}; }
bool LookupModule::IsConstVisibleObject(std::string_view idspace, std::string_view category, int32_t classId) const { return {}; }

}  // namespace ZoneServerLib::Modules
