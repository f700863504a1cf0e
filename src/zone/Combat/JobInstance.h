// A job that a character has, with its experience: the part that the service has confirmed, and the
// part gained here since. Both together are the job's "JobExp".
#pragma once

#include <memory>

#include "base/Dict.h"
#include "base/Promise.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Clock.h"
#include "zone/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

namespace NonFieldObject {

class JobInstance final : public IMessageTarget, public std::enable_shared_from_this<JobInstance> {
 public:
  int32_t OrgJobExp = 0;
  const int32_t JobTier, JobMaxLevel;
  const int32_t JobMaxExp;  // the experience at which the highest level begins

  JobInstance(GameEngine& engine, IESClass& row, int32_t handle);
  ~JobInstance();

  int32_t JobLevel();
  int32_t JobExp();
  // The experience gained since the last save.
  int32_t AddedJobExp();
  int32_t JobLastStanceClassId();
  void JobLastStanceClassId(int32_t value);
  void AddedJobExp(int32_t value) { addedJobExp_ = value; }
  void AddJobExp(Ptr<FieldObject> owner, int32_t addExp);
  // Takes over the experience that the service confirmed.
  void SyncJobExpByWeb(Ptr<FieldObject> owner, int32_t jobExp);
  void LoadProperty(const Dict<Str, int32_t>& props);
  void Created(FieldObject& owner);
  void Enter(FieldObject& owner);
  void Leave(FieldObject& owner);
  // Saves at intervals.
  void Update(FieldObject& owner, double timeElapsed);
  // Saves the values that changed since the last time.
  Promise<> SaveData(Ptr<FieldObject> parent);
  Ref<PKS_ZC_IESOBJECT> GetAddPacket();
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket();

 private:
  void UpdateJobExp(FieldObject& owner);
  void LevelUp(FieldObject& owner);

  int32_t addedJobExp_ = 0, level_ = 0, prevLevel_ = 0;
  bool recalcLevel_ = true, isChangedJobExp_ = false, isChangedJobLastStance_ = false;
  Util::Clock dbSyncClock_{30};
  Promise<> saving_ = Promise<>::Resolved();
  std::unique_ptr<Scripting::IJobScript> script_;
  PacketSyncCache packetCache_;
};

namespace JobFactory {
// Null, and a log line, if there is no such row.
std::shared_ptr<JobInstance> CreateInstance(GameEngine& engine, int32_t jobId, int32_t handle);
std::shared_ptr<JobInstance> CreateInstance(GameEngine& engine, std::string_view jobName, int32_t handle);
}  // namespace JobFactory

}  // namespace NonFieldObject

using NonFieldObject::JobInstance;

}  // namespace ZoneServerLib
