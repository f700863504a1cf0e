// A character's jobs, abilities and companions.
#pragma once

#include "base/Enum.h"
#include "client/World/IESProxy.h"

namespace ClientLib {

// Has no fields of its own: the getters ask the proxy by property name, so the quoted names are
// lookup keys and must stay as the data spells them.
class JobInstance final : public IESProxy {
 public:
  using IESProxy::IESProxy;
  int32_t JobExp() const { return GetIntOrDefault("JobExp"); }
  int32_t JobLevel() const { return GetIntOrDefault("JobLevel"); }
};

class AbilityInstance final : public IESProxy {
 public:
  using IESProxy::IESProxy;
  int32_t Level() const { return GetIntOrDefault("Level"); }
  // Just the value 1 counts; another number, such as 2, reads as not activated.
  bool IsActivated() const { return GetIntOrDefault("Activated") == 1; }
};

class CompanionInstance final : public IESProxy {
 public:
  // The order matters: EStatus turns the stored number straight into one of these, so an entry put
  // in the middle would shift the meaning of those after it.
  ENUM(ECompanionStatus, int32_t, None, Equip, Spawn, Ride, Max);

  using IESProxy::IESProxy;
  // Names its own fallback, so a companion without the property counts as level 1.
  int32_t Level() const { return GetIntOrDefault("Level", 1); }
  int32_t Exp() const { return GetIntOrDefault("Exp"); }
  int32_t CompanionConsumeExp() const { return GetIntOrDefault("CompanionConsumeExp"); }
  int32_t Reinforce() const { return GetIntOrDefault("Reinforce"); }
  int32_t Status() const { return GetIntOrDefault("Status"); }
  ECompanionStatus EStatus() const { return ECompanionStatus{Status()}; }
  bool IsRide() const { return EStatus() == ECompanionStatus::Ride; }
  int32_t Grade() const { return GetIntOrDefault("Grade"); }
  // A text, while Grade is a number.
  Str DefaultGrade() const { return GetStringOrDefault("DefaultGrade"); }
  int32_t Strength() const { return GetIntOrDefault("Strength"); }
  int32_t Agility() const { return GetIntOrDefault("Agility"); }
  int32_t Constitution() const { return GetIntOrDefault("Constitution"); }
  int32_t Dexterity() const { return GetIntOrDefault("Dexterity"); }
  int32_t Intelligence() const { return GetIntOrDefault("Intelligence"); }
  int32_t FeedingCount() const { return GetIntOrDefault("FeedingCount"); }
};

// Null without such a row, which only abilities take in silence.
namespace JobFactory {
// The handle is what Character later finds and removes the job by; the id merely picks the row.
Ref<JobInstance> CreateInstance(int32_t jobId, int32_t handle);
}
namespace AbilityFactory {
Ref<AbilityInstance> CreateInstance(int32_t classId, int32_t handle);
}
namespace CompanionFactory {
Ref<CompanionInstance> CreateInstance(int32_t companionId, int32_t handle);
}

}  // namespace ClientLib
