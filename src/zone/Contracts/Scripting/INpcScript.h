// The script of a monster or NPC.
#pragma once

#include "zone/Contracts/Scripting/IFieldObjectCollision.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"

namespace ZoneServerLib::Scripting {

class INpcScript : public IFieldObjectScript, public IFieldObjectCollision {
 public:
  using Interface = INpcScript;
  static constexpr std::string_view Category = "npc";

  // The killer may be null. Returns for how many seconds the body stays.
  virtual float OnDead(Ptr<FieldObject> killer) { return {}; }
  // Called after that time; true removes the body from the map.
  virtual bool OnPostDead() { return {}; }
  virtual void OnLevelChanged() {}
  virtual void OnAddAggro(int32_t targetHandle, double aggroValue) {}
  // Writes the values that the behaviour tree needs into its blackboard.
  virtual void OnRegisterBTEnvironmentVariables(Ptr<IESObject> dataTable) {}
};

}  // namespace ZoneServerLib::Scripting
