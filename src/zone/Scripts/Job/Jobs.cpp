// Jobs give their character speeds and a range, and take their buffs away when it leaves them.
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/Scripting/IJobScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::Job {

// __VA_OPT__ adds the comma only if a base is named, so JOB(JobBase) and JOB(Fletcher, JobBase)
// both expand correctly.
#define JOB(Name, ...) SCRIPT_CLASS(IJobScript, Name __VA_OPT__(, ) __VA_ARGS__)

// Copies the speeds and range of the job's row to the character when the job is created, entered
// or levelled up. Each time overwrites the last, so repeating it does no harm.
JOB(JobBase) {
  void OnCreated(Ptr<FieldObject> owner) final { InitJobProperties(*owner); }
  void OnEnter(Ptr<FieldObject> owner) override { InitJobProperties(*owner); }
  void OnLevelUp(Ptr<FieldObject> owner, int32_t prev, int32_t curr) override { InitJobProperties(*owner); }
  void OnLeave(Ptr<FieldObject> owner) override {
    BuffHelper::TryRemoveBuffGroup(owner, "ChangeHead");
    BuffHelper::TryRemoveBuffGroup(owner, "StanceBuff");
  }

 private:
  void InitJobProperties(FieldObject& owner) {
    owner.Set("JobAttackSpeed", Self()->GetInt("BaseAttackSpeed"));
    owner.Set("JobMoveSpeed", Self()->GetInt("BaseMoveSpeed"));
    owner.Set("JobMaxTargetRange", Self()->GetOrDefault("BaseMaxTargetRange"));
  }
};

JOB(Fletcher, JobBase) {
  // Removes the job's own buffs, then calls the base. Without that call the "ChangeHead" and
  // "StanceBuff" groups would stay on the character.
  void OnLeave(Ptr<FieldObject> owner) override {
    BuffHelper::TryRemoveBuffGroup(owner, "SpecialArrow");
    JobBase::OnLeave(owner);
  }
};
JOB(Pyromancer, JobBase) {
  void OnLeave(Ptr<FieldObject> owner) override {
    BuffHelper::TryRemoveBuffGroup(owner, "FlameIncarnation");
    JobBase::OnLeave(owner);
  }
};
JOB(Shinobi, JobBase) {
  void OnLeave(Ptr<FieldObject> owner) override {
    // A single buff is removed by its name here, not a group as in the other jobs.
    BuffHelper::TryRemove(owner, "BunshinNoJutsu_Buff");
    JobBase::OnLeave(owner);
  }
};

}  // namespace ZoneServerLib::Scripting::Job
