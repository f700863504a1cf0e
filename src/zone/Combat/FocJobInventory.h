// A character's jobs, of which one is current.
#pragma once

#include <memory>
#include <vector>

#include "base/Dict.h"
#include "base/Promise.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace WebGameService::Contracts::Models::Persistency {
struct DbJobObject;
}

namespace ZoneServerLib::Components::Basic {

class FocJobInventory : public FOComponent, public ILeaveWorldProcess {
 public:
  FocJobInventory();
  ~FocJobInventory();

  void Load(const Seq<WebGameService::Contracts::Models::Persistency::DbJobObject>& jobObjects, int32_t currentJobId);
  void Clear();
  const std::vector<std::shared_ptr<JobInstance>>& Instances() const { return m_jobInstances; }
  Ptr<JobInstance> CurrentJob() const { return m_currentJobInstance; }
  // Null if there is none.
  Ptr<JobInstance> Find(int32_t classId) const;
  Ptr<JobInstance> FindByHandle(int32_t handle) const;

  // Experience: the total that the service confirmed, and gains since.
  void SyncJobExpByWeb(int32_t toExp);
  void AddExpByHunt(int64_t from, int64_t to, int32_t added);
  void AddJobExpByZone(int64_t from, int64_t to);

  // Asks the service for a new job, which then becomes the current one. The player's client is told. Rejected, with the
  // reason, if the request isn't even sent.
  Promise<> AcquireJobByWeb(int32_t classId);
  Promise<> AcquireJobByWeb(std::string_view className);
  // Takes over the items, skills and values in the service's answer to AcquireJob.
  template <class Response>
  void OnAcquired(IESClass& jobClass, const Response& response);
  // False if the job is current, a change is under way, or the service refuses.
  Promise<bool> ChangeJob(Ptr<JobInstance> job);

  Promise<> SaveData() override;
  Str JobCategory();
  Seq<Ptr<JobInstance>> Jobs();
  // Null if there is none.
  Ptr<JobInstance> Find(std::string_view className);
  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  Promise<> Refuse(int32_t result, const Str& reason);
  void OnChangeJob(Ptr<JobInstance> prevJob, Ptr<JobInstance> nextJob, bool load);

  std::vector<std::shared_ptr<JobInstance>> m_jobInstances;
  JobInstance* m_currentJobInstance = nullptr;
  Str m_jobCategory;
  bool pendingAcquireJobRequest_ = false, isRunningChangeJob_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
