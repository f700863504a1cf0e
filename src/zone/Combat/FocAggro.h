// A character's aggro table: how much it hates each other object. Both sides of a hit keep an entry
// for the other. An NPC attacks the one with the most aggro.
#pragma once

#include <memory>
#include <vector>

#include "base/OrderedMap.h"
#include "zone/Ai/TargetInfo.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocAggro : public FOComponent {
 public:
  // Sends the tables around the owner to the players there: each when it has changed, else once a second.
  bool AggroTableDebugMode = false;

  FocAggro();
  ~FocAggro();

  // Adds an entry if there is none.
  AI::Component::TargetInfo& GetTargetInfo(int32_t handle);
  int32_t GetMinAggroHandle();
  // A hit that the owner took or dealt. Times are the owner's seconds.
  void RecordTakenDamage(double timestamp, int32_t attackerHandle, double damage, double aggroValue);
  void RecordHitting(double timestamp, int32_t handle, double damage);

  // A player's fellow gets the same amount.
  void AddAggro(int32_t handle, double amount);
  void SetAggro(int32_t handle, double val);
  double GetAggro(int32_t handle);
  // 0 and 99999 for an empty table.
  double GetMaxAggro();
  double GetMinAggro();
  bool AnyAggroBiggerThan(int32_t tolerance);
  // The living, targetable object with the most aggro; 0 and null if there is none.
  int32_t GetMaxAggroHandle();
  Ptr<FieldObject> GetHighestAggroTarget();
  // Sets all to 0, but keeps the entries.
  void ResetAggro();
  void ClearAggro();
  // Only makes sure that there is an entry.
  void DecayAggro(int32_t handle, double amount);
  // Only ends the chase of an NPC whose table is empty.
  void RemoveAggro(int32_t handle, bool msg = false);
  Seq<Ptr<TargetInfo>> GetTargetInfos();
  // Candidates for the target of the next attack.
  Seq<GameCommon::HandleWithCost> CandidatesForNextAggroTargets();
  void CandidatesForNextAggroTargets(const Seq<GameCommon::HandleWithCost>& value);
  // How many entries are considered.
  int32_t MaxAggroCount();
  // Objects in the table that are targeting the owner.
  Seq<Ptr<FieldObject>> GetWhoAreTargetingMe();
  void OnUpdate(double elapsedTime) override;

 private:
  // The object on the owner's map; null if it is gone or a buff makes it ignore aggro.
  Ptr<FieldObject> FindHated(int32_t handle);
  // The distances beyond which the owner forgets a target, and doesn't look for it; 0: no limit.
  struct Limits {
    int32_t reset, ignore;
  };
  bool IsInvalid(AI::Component::TargetInfo& info, Limits limits);
  void RemoveTargetInvalid();
  void Rebalance();
  void SendDebugTables();
  void ShowTable(const Seq<Ptr<FieldObject>>& players);

  struct Shown;

  OrderedMap<int32_t, std::unique_ptr<AI::Component::TargetInfo>> m_targetInfos;
  std::unique_ptr<Shown> shown_;
  Seq<GameCommon::HandleWithCost> candidates_;
  // Found once a frame at most.
  std::vector<int32_t> whoAreTargetingMe_;
  bool isCheckInvalid_ = false, knowsWhoAreTargetingMe_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
