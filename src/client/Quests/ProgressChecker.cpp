#include "client/Quests/ProgressChecker.h"

#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

ProgressChecker::ProgressChecker(Ptr<IESClass> cls, int32_t handle, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props, Client& client)
    : IESProxy(cls, handle), QuestType(cls->GetStringOrDefault("QuestType")), client_(client) {
  LoadProperties(props);
}

Ref<ProgressChecker> ProgressCheckerFactory::CreateInstance(const Str& idspace, int32_t classId, int32_t handle,
                                                            const Seq<Packet::Message::PKS_ZC_PROPERTY>& props, Client& client) {
  const auto row = IES::IESTableManager::GetClass(idspace, classId);
  return row ? Ref<ProgressChecker>::New(row, handle, props, client) : nullptr;
}

}  // namespace ClientLib
