// The script of a job.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

// Hooks of a job that do nothing by default. Self() gives the job, while the character comes as an
// argument; OnLevelUp gets the levels before and after.
class IJobScript : public ScriptOf<JobInstance> {
 public:
  using Interface = IJobScript;
  static constexpr std::string_view Category = "job";

  virtual void OnCreated(Ptr<FieldObject> owner) {}
  virtual void OnEnter(Ptr<FieldObject> owner) {}
  virtual void OnLeave(Ptr<FieldObject> owner) {}
  virtual void OnLevelUp(Ptr<FieldObject> owner, int32_t prev, int32_t curr) {}
};

}  // namespace ZoneServerLib::Scripting
