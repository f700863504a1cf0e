#include "zone/Combat/FocJobInventory.h"

namespace ZoneServerLib::Components::Basic {

FocJobInventory::FocJobInventory() {}
FocJobInventory::~FocJobInventory() = default;
void FocJobInventory::Load(const Seq<WebGameService::Contracts::Models::Persistency::DbJobObject>& jobObjects, int32_t currentJobId) {}
void FocJobInventory::Clear() {}
Ptr<JobInstance> FocJobInventory::Find(int32_t classId) const { return {}; }
Ptr<JobInstance> FocJobInventory::FindByHandle(int32_t handle) const { return {}; }
void FocJobInventory::SyncJobExpByWeb(int32_t toExp) {}
void FocJobInventory::AddExpByHunt(int64_t from, int64_t to, int32_t added) {}
void FocJobInventory::AddJobExpByZone(int64_t from, int64_t to) {}
Promise<> FocJobInventory::AcquireJobByWeb(int32_t classId) { return {}; }
Promise<> FocJobInventory::AcquireJobByWeb(std::string_view className) { return {}; }
Promise<bool> FocJobInventory::ChangeJob(Ptr<JobInstance> job) { return {}; }
Promise<> FocJobInventory::SaveData() { return {}; }
Str FocJobInventory::JobCategory() { return {}; }
Ptr<IJobInstance> FocJobInventory::CurrentJob() { return {}; }
Seq<Ptr<IJobInstance>> FocJobInventory::Jobs() { return {}; }
Ptr<IJobInstance> FocJobInventory::Find(std::string_view className) { return {}; }
void FocJobInventory::OnUpdate(double elapsedTime) {}
void FocJobInventory::OnDispose() {}
void FocJobInventory::OnChangeJob(Ptr<JobInstance> prevJob, Ptr<JobInstance> nextJob, bool load) {}

}  // namespace ZoneServerLib::Components::Basic
