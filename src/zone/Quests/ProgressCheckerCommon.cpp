#include "zone/Quests/ProgressCheckerCommon.h"

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/World.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::NonFieldObjects {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using GameCommon::EIdspace;

ProgressCheckerCommon::ProgressCheckerCommon(const Ref<IESClass>& row, FieldObject& owner, const Script& script, EIdspace idspace)
    : CompleteValue(row->GetIntOrDefault(PropNames::trigger_count, 1)), m_ownerPC(owner), m_script(script), idspace_(idspace) {
  IES(Ref<IESObject>::New(row));
  Handle(IES::GUIDGroup::CreateHandleTemporary());
}
ProgressCheckerCommon::~ProgressCheckerCommon() { IES::GUIDGroup::RemoveHandleTemporary(Handle()); }

Ptr<IESClass> ProgressCheckerCommon::Row() const { return IES()->GetBaseClass(); }
ProgressCheckerState ProgressCheckerCommon::State() { return static_cast<ProgressCheckerState>(GetIntOrDefault(StepProps::Status)); }
void ProgressCheckerCommon::State(ProgressCheckerState value) { Set(StepProps::Status, static_cast<int32_t>(value)); }
bool ProgressCheckerCommon::IsCancel() { return State() == Canceled || State() == Canceling; }
int32_t ProgressCheckerCommon::Value() const { return GetIntOrDefault(StepProps::Value); }
void ProgressCheckerCommon::Value(int32_t value) {
  if (value != Value()) Set(StepProps::Value, value);
}

static const Modules::LookupModule::PropertyIds& Synced(const FieldObject& owner, EIdspace idspace) {
  return *owner.GetEngine()->LookupModule().GetSyncProperties(EnumName(idspace));
}

Ref<PKS_ZC_IESOBJECT> ProgressCheckerCommon::Packet() {
  auto image = Ref<PKS_ZC_IESOBJECT>::New();
  image->idspace = idspace_;
  image->classid = ClassId();
  image->handle = Handle();
  for (const auto& [name, id] : Synced(m_ownerPC, idspace_)) {
    if (!ContainsKey(name)) continue;
    const double value = static_cast<float>(GetOrDefault(name));
    if (IsConditionFulfilled(id, value)) image->properties.Add({id, value});
  }
  return image;
}

void ProgressCheckerCommon::ProgressChecker_InitRx() {
  if (idspace_ == EIdspace::Quest && State() == Canceled) return;
  PKS_ZC_IESOBJECT_ADD packet;
  packet.ownerHandle = m_ownerPC.Handle();
  packet.obj = Packet();
  m_ownerPC.SendPacket(packet);
  if (changes_)
    Logger::Log::Warn(idspace_ == EIdspace::Quest ? "ProgressChecker" : "ProgressCheckerCraft",
                      "already called PostInit ProgressChecker_InitRx, {0}, {1}", IES()->IdSpace(), ClassName());
  changes_ =
      IES()->PropertyValueChanged().Subscribe([this](Sym name, const IESProperty&, const IESProperty&) { PropertyValueChanged(name); });
}

void ProgressCheckerCommon::PropertyValueChanged(Sym name) {
  if (State() == Canceled || !Synced(m_ownerPC, idspace_).contains(name)) return;
  PKS_ZC_IESOBJECT_UPDATE packet;
  packet.ownerHandle = m_ownerPC.Handle();
  packet.obj = Packet();
  m_ownerPC.SendPacket(packet);
}

void ProgressCheckerCommon::SendDbIESObjectRemovePacket(int32_t result) {
  PKS_ZC_IESOBJECT_REMOVE removal;
  removal.ownerHandle = m_ownerPC.Handle();
  removal.objHandle = Handle();
  removal.idspace = idspace_;
  removal.ObjClassId = ClassId();
  m_ownerPC.SendPacket(removal);
  PKS_ZC_PLAYER_QUEST_END end;
  end.Result = static_cast<PKS_ZC_PLAYER_QUEST_END::RESULT>(result);
  end.Idspace = idspace_;
  end.ClassId = ClassId();
  m_ownerPC.SendPacket(end);
}

int32_t ProgressCheckerCommon::CountTriggerItem() const {
  const Str item = Kv7Quest::PropertyLoader::GetTrigger(*Row(), m_ownerPC.ClassName());
  return item.empty() ? 0 : m_ownerPC.ItemCount(item);
}

bool ProgressCheckerCommon::IsRefusedHere() const {
  if (m_ownerPC.GetEngine()->IsLocal() || !GetBoolOrDefault(PropNames::PrivateChannelOnly)) return false;
  m_ownerPC.SendPacket(PKS_ZC_PRIVATE_CHANNEL_ONLY());
  return true;
}

}  // namespace ZoneServerLib::NonFieldObjects
