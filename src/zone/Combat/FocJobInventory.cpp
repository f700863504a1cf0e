/*
 * Keeps a character's jobs and carries experience and job changes between the zone, the
 * persistency service and the player's client. Load fills the list; a new job goes from
 * AcquireJobByWeb through OnAcquired to ChangeJob, and both loading and changing end in
 * OnChangeJob, which adapts equipment, buffs, quests and achievements. The list owns the jobs and
 * the current one is a plain pointer into it, so the two must change together. Service answers
 * arrive later, so they look the inventory up again through a weak pointer, and one flag per kind
 * of request holds off a second request meanwhile.
 */
#include "zone/Combat/FocJobInventory.h"

#include <algorithm>

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocAchievement.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;
using AcquireResult = PKS_ZC_JOB_ACQUIRE::RESULT;

static constexpr std::string_view kLogger = "FocJobInventory";

FocJobInventory::FocJobInventory() {}
FocJobInventory::~FocJobInventory() = default;

void FocJobInventory::Clear() {
  // The current job isn't owned by this pointer, so it is reset before the list lets go of the
  // jobs.
  m_currentJobInstance = nullptr;
  m_jobInstances.clear();
}
void FocJobInventory::OnDispose() { Clear(); }

// Look-ups.

template <class Match>
static Ptr<JobInstance> FindIn(const std::vector<std::shared_ptr<JobInstance>>& jobs, const Match& match) {
  // Gives the first match or null. The pointer is borrowed: it doesn't keep the job alive once the
  // list is cleared.
  const auto found = std::find_if(jobs.begin(), jobs.end(), [&](const auto& job) { return match(*job); });
  return found == jobs.end() ? nullptr : found->get();
}
Ptr<JobInstance> FocJobInventory::Find(int32_t classId) const {
  return FindIn(m_jobInstances, [&](const JobInstance& job) { return job.ClassId() == classId; });
}
Ptr<JobInstance> FocJobInventory::Find(std::string_view className) {
  return FindIn(m_jobInstances, [&](const JobInstance& job) { return job.ClassName() == className; });
}
Ptr<JobInstance> FocJobInventory::FindByHandle(int32_t handle) const {
  return FindIn(m_jobInstances, [&](const JobInstance& job) { return job.Handle() == handle; });
}
Seq<Ptr<JobInstance>> FocJobInventory::Jobs() {
  Seq<Ptr<JobInstance>> jobs{empty};
  for (const auto& job : m_jobInstances) jobs.Add(job.get());
  return jobs;
}
Str FocJobInventory::JobCategory() {
  // Read from the parent on the first call and kept from then on, so a later change of the
  // parent's "JobCategory" isn't seen here.
  if (m_jobCategory.IsNull()) m_jobCategory = Parent()->GetString("JobCategory");
  return m_jobCategory;
}

// Replaces the whole list with the stored jobs. A record is skipped with an error, while the rest
// still load, if its ClassId came up earlier or isn't in the hero's job category. With records 1,
// 2 and 1, the first two are kept and the last is dropped.
void FocJobInventory::Load(const Seq<WebGameService::Contracts::Models::Persistency::DbJobObject>& jobObjects, int32_t currentJobId) {
  Clear();
  const auto rows = GetByCategory(TableNames::Job, JobCategory());
  for (const auto& record : jobObjects) {
    if (Find(record.ClassId)) {
      Logger::Log::Error(kLogger, "이미 로드한 항목. ClassId 가 중복되는지 확인하세요. {0} {1}. The hero has this job already.",
                         record.Idspace, record.ClassId);
    } else if (std::none_of(rows.begin(), rows.end(), [&](const auto row) { return row->ClassId() == record.ClassId; })) {
      Logger::Log::Error(kLogger,
                         "획득 불가 직업. JobCategory 에 해당 직업이 존재하는지 확인하세요. {0} {1}. This hero can't have the job.",
                         record.Idspace, record.ClassId);
    } else if (const auto job =
                   NonFieldObject::JobFactory::CreateInstance(*GetEngine(), record.ClassId, IES::GUIDGroup::CreateHandleTemporary())) {
      // Created ties the job to its owner before the stored properties are applied, the same order
      // as for a newly acquired job. The handle is made afresh on each load, so it identifies a
      // job only within this inventory's present list.
      job->Created(*Parent());
      job->LoadProperty(record.Props);
      m_jobInstances.push_back(job);
    }
  }
  // Without a single usable record there is no current job, which is why the experience methods
  // check for null.
  if (m_jobInstances.empty()) return;
  const auto current = Find(currentJobId);
  // If the stored current job wasn't loaded, the first job in the list takes its place. The load
  // flag then makes OnChangeJob leave out the jobChanged message.
  m_currentJobInstance = current ? current.get() : m_jobInstances.front().get();
  OnChangeJob(nullptr, m_currentJobInstance, true);
}

// Experience.

void FocJobInventory::SyncJobExpByWeb(int32_t toExp) {
  if (m_currentJobInstance) return m_currentJobInstance->SyncJobExpByWeb(Parent(), toExp);
  Logger::Log::Error(kLogger, "SyncJobExpByWeb() => curJob is Null!");
}

// Takes the total before and after a kill, and lowers the new total to what is allowed before it
// is applied. A job that is at its highest level gains nothing.
void FocJobInventory::AddExpByHunt(int64_t from, int64_t to, int32_t added) {
  JobInstance* job = m_currentJobInstance;
  if (!job) return Logger::Log::Error(kLogger, "current job is null");
  if (job->JobLevel() >= job->JobMaxLevel) return;
  // A JobMaxExp of 0 or less means no cap. With a cap of 1000, a gain from 990 to 1050 ends at
  // 1000.
  if (job->JobMaxExp > 0) to = std::min<int64_t>(to, job->JobMaxExp);
  // Only a local engine limits the gain further, by what the character has already earned there;
  // elsewhere rewards is null and the block is skipped.
  if (auto rewards = GetEngine()->IsLocal() ? Parent()->LocalRewards() : nullptr) {
    to = static_cast<int64_t>(PureFormula::LocalRewardsLimitation::ClampJobExp(
        *GetTable(TableNames::LocalRewards), static_cast<double>(from), static_cast<double>(to), rewards->JobExp(), Parent()->Level(),
        Parent()->TokenMulLocalRewardValue()));
    // Counts what is left after both limits. If a gain from 100 to 150 was lowered to 120, then 20
    // is added to the tally.
    rewards->AddJobExp(static_cast<int32_t>(to - from));
  }
  AddJobExpByZone(from, to);
}

void FocJobInventory::AddJobExpByZone(int64_t from, int64_t to) {
  if (!m_currentJobInstance) return Logger::Log::Error(kLogger, "SyncJobExpByWeb() => curJob is Null!");
  // The caller's starting total must match the job's present one, or the gain is dropped with a
  // warning. With 120 in the job, a call from 100 to 130 changes nothing, so a gain worked out
  // from an outdated total can't be counted twice.
  if (from != m_currentJobInstance->JobExp()) return Logger::Log::Warn(kLogger, "Invalid FromExp");
  m_currentJobInstance->AddJobExp(Parent(), static_cast<int32_t>(to - from));
}

void FocJobInventory::OnUpdate(double elapsedTime) {
  PKS_ZC_IESOBJECT_UPDATE_LIST changes;
  // The size is read again on each pass and the jobs are reached by index, so the loop stays valid
  // even if an update appends a job. The changes of all jobs go out in one packet, and none is
  // sent if nothing changed.
  for (size_t i = 0; i < m_jobInstances.size(); ++i) {
    m_jobInstances[i]->Update(*Parent(), elapsedTime);
    if (const auto packet = m_jobInstances[i]->GetUpdatePacket()) changes.objects.Add(*packet);
  }
  if (changes.objects.empty()) return;
  changes.ownerHandle = Parent()->Handle();
  Parent()->SendPacket(changes);
}

Promise<> FocJobInventory::SaveData() {
  if (!Parent()) return Promise<>::Rejected(ArgumentNullError("m_parent"));
  Seq<Promise<>> saves{empty};
  // Each job starts its own save, and the caller waits on one promise for them all.
  for (const auto& job : m_jobInstances) saves.Add(job->SaveData(Parent()));
  return PromiseBase::All(saves);
}

// Returns a function for later answers, which gives null if the owner has gone.
static auto LaterJobsOf(FieldObject& owner) {
  // The lambda holds only a weak pointer, so a waiting request doesn't keep a character alive
  // after it has left. Callers must check the result for null each time they call it.
  return [weak = owner.weak_from_this()]() -> Ptr<FocJobInventory> {
    const auto fo = weak.lock();
    return fo ? fo->JobInventory() : nullptr;
  };
}

// A new job.

Promise<> FocJobInventory::Refuse(int32_t result, const Str& reason) {
  // Tells the player's client the result and gives the caller a rejected promise with the reason,
  // so a failed check can end in one return statement.
  PKS_ZC_JOB_ACQUIRE packet;
  packet.result = static_cast<AcquireResult>(result);
  Parent()->SendPacket(packet);
  return Promise<>::Rejected(Error(reason));
}

Promise<> FocJobInventory::AcquireJobByWeb(int32_t classId) {
  // Names the first thing that is missing. Without a client there is nobody to send a result to,
  // so this case is only logged and rejected, not passed to Refuse.
  if (const char* missing = !Parent() ? "m_parent" : !Parent()->Client() ? "m_parent.Client" : nullptr) {
    Logger::Log::Error(kLogger, "{0} was null", missing);
    return Promise<>::Rejected(ArgumentNullError(missing));
  }
  if (const auto row = GetClass(TableNames::Job, classId)) return AcquireJobByWeb(row->ClassName());
  ClientSeqLog::Error(Parent()->Client(), Format("AcquireJobByWeb - not found job : {0}", classId));
  return Refuse(static_cast<int32_t>(AcquireResult::INVALID_ID), Format("not found job : {0}", classId));
}

// Runs the checks in the zone first and asks the service only if all pass. The parent must be
// there, as it is used without a check; the overload by id makes sure of that before it calls this
// one.
Promise<> FocJobInventory::AcquireJobByWeb(std::string_view className) {
  constexpr auto kFail = static_cast<int32_t>(AcquireResult::ACQUIRE_FAIL);
  FieldObject& owner = *Parent();
  const auto client = owner.Client();
  const auto service = client ? client->PersistencyClient() : nullptr;
  if (!service) return Promise<>::Rejected(Error("클라이언트 초기화가 완료되지 않았습니다. The player hasn't come in yet."));
  if (Find(className)) return Refuse(kFail, "이미 소유한 직업. The hero has this job.");
  // The look-up is limited to the hero's own category, so a job that exists but belongs to another
  // category is refused as well.
  const auto jobClass = IES::IESTableManager::GetClassByCategory(TableNames::Job, JobCategory(), className);
  if (!jobClass) return Refuse(kFail, Format("직업 카테고리가 올바르지 않습니다. {0}. This hero can't have the job.", JobCategory()));

  // The row for the player's next job, by how many it has already.
  const auto count = static_cast<int32_t>(m_jobInstances.size()) + 1;
  const auto rows = GetByCategory(TableNames::JobAcquire, "default");
  const auto found = std::find_if(rows.begin(), rows.end(), [&](const auto row) { return row->GetIntOrDefault("NextJobCount") == count; });
  if (found == rows.end()) return Refuse(kFail, "데이터 테이블이 올바르지 않습니다. No row of \"JobAcquire\" allows one more job.");
  const IESClass& required = **found;
  // The required level itself is enough: if the row asks for 40, a hero of level 39 is refused and
  // one of level 40 goes on.
  if (const int32_t level = required.GetIntOrDefault("ReqCharLevel"); owner.Level() < level)
    return Refuse(kFail, Format("직업을 얻을수 없습니다. 이유 : 레벨 부족 {0} > {1}. The hero's level is too low.", level, owner.Level()));
  // The items are only counted here. They are taken away in OnAcquired, by what the service says
  // it removed. A hero without an item inventory is refused only if the row asks for at least one
  // item.
  auto items = owner.Items();
  for (const auto& [item, needed] : GetStringIntDictionary(required, "ReqItems"))
    if (!items || items->GetItemStackCount(item) < needed)
      return Refuse(static_cast<int32_t>(AcquireResult::FAILED_REQUIRE_ITEMS),
                    "재료 아이템이 부족합니다. The hero lacks what the job costs.");
  // This comes after the other checks because it sets the flag as it tests it. If an earlier
  // refusal came after it, the flag would stay set and block later requests.
  if (std::exchange(pendingAcquireJobRequest_, true)) return Refuse(kFail, "웹 요청 진행중. An earlier request is under way.");

  const auto inventoryOf = LaterJobsOf(owner);
  return service->Send(Web::AcquireJob{jobClass->ClassId()})
      .Then([inventoryOf, jobClass](const auto& response) {
        auto self = inventoryOf();
        // Each throw here, and any from OnAcquired, leads to the Catch below, which clears the
        // flag and reports ACQUIRE_FAIL.
        if (!self || self->ClientDisposed()) throw Error("Client Disposed");
        if (response.Result != WebGameService::Contracts::AcquireJob::Response::ResultCode::Success) throw Error("refused");
        self->pendingAcquireJobRequest_ = false;
        self->OnAcquired(*jobClass, response);
      })
      .Catch([inventoryOf](const std::exception& error) {
        Logger::Log::Error(kLogger, "create job instance is fail. {0}", error.what());
        auto self = inventoryOf();
        // If the owner has gone, its flag went with it and there is no client to tell.
        if (!self) return;
        self->pendingAcquireJobRequest_ = false;
        PKS_ZC_JOB_ACQUIRE packet;
        packet.result = AcquireResult::ACQUIRE_FAIL;
        self->Parent()->SendPacket(packet);
      });
}

// Brings the zone in line with what the service has already stored: first abilities and the job,
// then items, then the result for the client, and last the change to the new job.
template <class Response>
void FocJobInventory::OnAcquired(IESClass& jobClass, const Response& response) {
  FieldObject& owner = *Parent();
  // New abilities and the job share one packet, which goes out before PKS_ZC_JOB_ACQUIRE, so the
  // client has the job object when it reads the result.
  PKS_ZC_IESOBJECT_ADD_LIST added;
  added.ownerHandle = owner.Handle();
  if (auto abilities = owner.AbilityInventory())
    for (const auto& [id, record] : response.AddAbilities)
      if (const auto ability = abilities->AddAbility(record, false)) added.objects.Add(*ability->GetAddPacket());
  const auto job = NonFieldObject::JobFactory::CreateInstance(*GetEngine(), jobClass.ClassName(), IES::GUIDGroup::CreateHandleTemporary());
  job->Created(owner);
  job->LoadProperty(response.JobIESObject->Props);
  added.objects.Add(*job->GetAddPacket());
  owner.SendPacket(added);
  // The job must be in the list before ChangeJob is called below, since that throws for a job
  // whose handle it can't find here.
  m_jobInstances.push_back(job);

  if (auto items = owner.Items()) {
    if (!response.RemovedItems.empty()) items->RemoveItems(response.RemovedItems);
    if (!response.CreateItems.empty()) items->AddItems(response.CreateItems, false, true);
    for (const auto& [id, count] : response.UpdateItems)
      if (const auto item = items->GetByGuid(id)) items->SetStackCountByWeb(item, count);
  }
  PKS_ZC_JOB_ACQUIRE packet;
  packet.jobClassId = jobClass.ClassId();
  owner.SendPacket(packet);
  // The starting job isn't counted: with three jobs in the list, the value is 2.
  if (auto achievements = owner.Achievement())
    achievements->UpdateAchievement("CharProperty", "JobCount", static_cast<int32_t>(m_jobInstances.size()) - 1);
  ChangeJob(job.get());
}
// The template's body is in this source file alone, so this instantiation is what callers
// elsewhere link to. A further response type would need a line of its own.
template void FocJobInventory::OnAcquired(IESClass&, const Web::AcquireJob::Response&);

// Change of the current job.

Promise<bool> FocJobInventory::ChangeJob(Ptr<JobInstance> job) {
  // A null job or one from another inventory is a caller's error and throws at once, while the
  // ordinary reasons for not changing resolve to false.
  if (!job) throw ArgumentNullError("jobInst");
  if (FindByHandle(job->Handle()) != job) throw ArgumentError("인스턴스가 올바르지 않습니다. The job is somebody else's.");
  const auto client = Parent()->Client();
  if (job == m_currentJobInstance || isRunningChangeJob_ || !client) return Promise<bool>::Resolved(false);
  // Set until the answer or the failure comes in, so that two changes can't overlap and finish in
  // the wrong order.
  isRunningChangeJob_ = true;
  const auto inventoryOf = LaterJobsOf(*Parent());
  return client->PersistencyClient()
      ->Send(Web::QueryUpdateCharacterJobChange{job->ClassId(), job->JobLevel()})
      .Then([inventoryOf, handle = job->Handle()](const auto& response) {
        auto self = inventoryOf();
        if (!self) return false;
        self->isRunningChangeJob_ = false;
        const auto next = self->FindByHandle(handle);
        if (!next) return false;
        // The current job is switched before OnChangeJob and the skill inventory run, so code that
        // they call already sees the new one through CurrentJob.
        const Ptr<JobInstance> previous = std::exchange(self->m_currentJobInstance, next.get());
        self->OnChangeJob(previous, next, false);
        if (auto skills = self->Parent()->SkillInventory()) skills->OnChangeJob(previous, next);
        return true;
      })
      .Catch([inventoryOf](const std::exception&) {
        if (auto self = inventoryOf()) self->isRunningChangeJob_ = false;
        return false;
      });
}

// Leaves the old job before it enters the new one, then brings the rest of the character in line.
// On load there is no previous job, so only Enter runs.
void FocJobInventory::OnChangeJob(Ptr<JobInstance> prevJob, Ptr<JobInstance> nextJob, bool load) {
  if (!nextJob) return Logger::Log::Error(kLogger, "Job instance is null");
  FieldObject& owner = *Parent();
  if (prevJob) prevJob->Leave(owner);
  nextJob->Enter(owner);

  // Takes off the equipment that the new job can't wear.
  if (auto items = owner.Items()) {
    // Slots are gathered first and emptied after the loop, so no item is taken off while the
    // equipped slots are still being walked. An item without a row in the table is logged and
    // stays on.
    std::vector<int32_t> unfit;
    for (const auto& [slot, item] : items->GetEquippedSlots()) {
      const auto row = item ? GetClass(TableNames::Item, item->ClassId()) : nullptr;
      if (item && !row) {
        auto& sync = *owner.Synchronize();
        Logger::Log::Warn("OnChangeJob", "[{0}]{1} - class not found - idspace:{2}, classid:{3}", sync.FamilyName(), sync.Name(), "Item",
                          item->ClassId());
      } else if (item && !PureFormula::ItemUtil::IsAbleToEquipItem(nextJob->IES()->GetBaseClass(), row)) {
        unfit.push_back(slot);
      }
    }
    for (const int32_t slot : unfit) items->UnEquipItem(slot);
  }

  NotifyJobChangedMessage change;
  change.NewJobName = nextJob->ClassName();
  if (prevJob) change.prevJobName = prevJob->ClassName();
  for (const auto& job : m_jobInstances) change.JobList.Add(job->ClassName());
  // Only a real change sends jobChanged; buffs, quests and achievements are also refreshed on
  // load.
  if (!load) owner.HandleMsg(ServerMsg::jobChanged, &change);
  if (auto buffs = owner.Buffs()) buffs->RefreshByJobChange(change.NewJobName);
  owner.OnReceiveQuestMsg(&owner, QuestMsg::NotifyJobChanged, &change);
  if (auto achievements = owner.Achievement()) {
    achievements->UpdateJobPropertyAchievement("JobLevel");
    achievements->UpdateAbilityAchievement();
  }
}

}  // namespace ZoneServerLib::Components::Basic
