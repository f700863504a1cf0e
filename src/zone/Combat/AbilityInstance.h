// An ability that a character has learned. Its row says in which jobs, with which equipment
// and in which state of the character it is active.
#pragma once

#include <memory>

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class AbilityInstance final : public IMessageTarget {
 public:
  AbilityInstance(FieldObject& owner, IESClass& row, int32_t level);
  ~AbilityInstance();

  int32_t Level();
  bool IsActivated() { return isActivated_; }
  // How many of the row's thresholds the character has reached.
  int32_t Reinforce();
  Ref<PKS_ZC_IESOBJECT> GetAddPacket();
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket();
  Ptr<FieldObject> Owner();
  void Level(int32_t value);
  bool IsMaxLevel();
  void IsActivated(bool value);
  void Reinforce(int32_t value);
  // Calls the script's OnUpdate at its interval.
  void Update(double timeElapsed);
  // Checks anew whether the ability is active, and tells the script of a change.
  void RefreshActivate();
  void OnChangedLevel();
  // The battle events that the script handles.
  Scripting::BattleEvents Events() const { return events_; }
  // Passes a battle event, one of ApplyMsg, to the script, which may change the body.
  void Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);

 private:
  bool FitsJob() const;
  bool FitsEquipment() const;
  bool FitsStats() const;
  bool FitsStatSum() const;
  int32_t CountReached(bool ofJobs) const;
  // Whether the percentage fits the column's condition, such as "lt:30".
  bool FitsRatio(Sym column, double value, double max) const;

  FieldObject& owner_;
  bool isActivated_ = false;  // the property "Activated"
  double timeElapsed_ = 0, nextUpdateTime_ = 0;
  const double updateInterval_;  // 0: no updates
  std::unique_ptr<Scripting::IAbilityScript> script_;
  Scripting::BattleEvents events_ = 0;
  PacketSyncCache packetSync_;
};

namespace AbilityFactory {
// Null, and a log line, if there is no such row.
std::shared_ptr<AbilityInstance> LoadInstance(FieldObject& owner, int32_t classId, int32_t level);
}  // namespace AbilityFactory

}  // namespace ZoneServerLib
