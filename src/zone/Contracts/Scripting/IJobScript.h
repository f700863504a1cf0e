// The script of a job.
#pragma once

#include "zone/Contracts/Scripting/ScriptOf.h"

namespace ZoneServerLib::Scripting {

class IJobScript : public ScriptOf<IJobInstance> {
 public:
  using Interface = IJobScript;
  static constexpr std::string_view Category = "job";

  virtual void OnCreated(Ptr<IFieldChar> owner) {}
  virtual void OnEnter(Ptr<IFieldChar> owner) {}
  virtual void OnLeave(Ptr<IFieldChar> owner) {}
  virtual void OnLevelUp(Ptr<IFieldChar> owner, int32_t prev, int32_t curr) {}
};

}  // namespace ZoneServerLib::Scripting
