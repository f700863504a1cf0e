#include "zone/Combat/JobInstance.h"

#include "data/IES/IESObject.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Scripting/IJobScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/LookupModule.h"

namespace ZoneServerLib::NonFieldObject {

JobInstance::JobInstance(GameEngine& engine, IESClass& row, int32_t handle)
    : JobTier(1), JobMaxLevel(30), JobMaxExp(0), packetCache_(engine.LookupModule(), LookUpKey::Job) {
  IES(Ref<IESObject>::New(&row));
}
JobInstance::~JobInstance() = default;
int32_t JobInstance::JobLevel() { return {}; }
int32_t JobInstance::JobExp() { return {}; }
int32_t JobInstance::AddedJobExp() { return {}; }
int32_t JobInstance::JobLastStanceClassId() { return {}; }
void JobInstance::JobLastStanceClassId(int32_t value) {}
void JobInstance::AddJobExp(Ptr<FieldObject> owner, int32_t addExp) {}
void JobInstance::SyncJobExpByWeb(Ptr<FieldObject> owner, int32_t jobExp) {}
void JobInstance::LoadProperty(const Dict<Str, int32_t>& props) {}
void JobInstance::Created(FieldObject& owner) {}
void JobInstance::Enter(FieldObject& owner) {}
void JobInstance::Leave(FieldObject& owner) {}
void JobInstance::Update(FieldObject& owner, double timeElapsed) {}
Promise<> JobInstance::SaveData(Ptr<FieldObject> parent) { return {}; }
Ref<PKS_ZC_IESOBJECT> JobInstance::GetAddPacket() { return {}; }
Ref<PKS_ZC_IESOBJECT> JobInstance::GetUpdatePacket() { return {}; }

}  // namespace ZoneServerLib::NonFieldObject

namespace ZoneServerLib::NonFieldObject::JobFactory {

std::shared_ptr<JobInstance> CreateInstance(GameEngine& engine, int32_t jobId, int32_t handle) { return {}; }
std::shared_ptr<JobInstance> CreateInstance(GameEngine& engine, std::string_view jobName, int32_t handle) { return {}; }

}  // namespace ZoneServerLib::NonFieldObject::JobFactory
