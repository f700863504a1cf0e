// An ability that a character has learned. Its row says in which jobs, with which equipment
// and in which state of the character it works.
#pragma once

#include <memory>

#include "zone/Contracts/IAbilityInstance.h"
#include "zone/Objects/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class AbilityInstance final : public IAbilityInstance {
 public:
  AbilityInstance(FieldObject& owner, IESClass& row, int32_t level);
  ~AbilityInstance();

  int32_t Level() override;
  bool IsActivated() override;
  int32_t Reinforce() override;
  Ref<PKS_ZC_IESOBJECT> GetAddPacket() override;
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() override;
  Ptr<IFieldObject> Owner() override;
  void Level(int32_t value);
  bool IsMaxLevel();
  void IsActivated(bool value);
  void Reinforce(int32_t value);
  // Lets the script work at its interval.
  void Update(double timeElapsed);
  // Finds out anew whether it works, and tells the script of a change.
  void RefreshActivate();
  void OnChangedLevel();
  // A battle event, one of ApplyMsg, for the script, which may change the body.
  void Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);

 private:
  FieldObject& owner_;
  double timeElapsed_ = 0, nextUpdateTime_ = 0;
  const double updateInterval_;  // none at 0
  std::unique_ptr<Scripting::IAbilityScript> script_;
  PacketSyncCache packetSync_;
};

namespace AbilityFactory {
// Null, and a log line, if there is no such row.
std::shared_ptr<AbilityInstance> LoadInstance(FieldObject& owner, int32_t classId, int32_t level);
}  // namespace AbilityFactory

}  // namespace ZoneServerLib
