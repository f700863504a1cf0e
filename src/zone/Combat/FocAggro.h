// Whom a character hates, and how much. Both sides of a hit keep an entry for the other.
// An NPC is after whoever it hates most.
#pragma once

#include <memory>
#include <vector>

#include "base/OrderedMap.h"
#include "zone/Ai/TargetInfo.h"
#include "zone/Contracts/IAggroTable.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocAggro : public FOComponent, public IAggroTable {
 public:
  // Shows the tables around the owner to the players there: each when it has changed, else once a second.
  bool AggroTableDebugMode = false;

  FocAggro();
  ~FocAggro();

  // Made if there is none.
  AI::Component::TargetInfo& GetTargetInfo(int32_t handle);
  int32_t GetMinAggroHandle();
  // A hit that the owner took or dealt. Times are the owner's seconds.
  void RecordTakenDamage(double timestamp, int32_t attackerHandle, double damage, double aggroValue);
  void RecordHitting(double timestamp, int32_t handle, double damage);

  void AddAggro(int32_t handle, double amount) override;
  void SetAggro(int32_t handle, double val) override;
  double GetAggro(int32_t handle) override;
  double GetMaxAggro() override;
  double GetMinAggro() override;
  bool AnyAggroBiggerThan(int32_t tolerance) override;
  int32_t GetMaxAggroHandle() override;
  Ptr<IFieldChar> GetHighestAggroTarget() override;
  void ResetAggro() override;
  void ClearAggro() override;
  void DecayAggro(int32_t handle, double amount) override;
  void RemoveAggro(int32_t handle, bool msg = false) override;
  Seq<Ptr<ITargetInfo>> GetTargetInfos() override;
  Seq<GameCommon::HandleWithCost> CandidatesForNextAggroTargets() override;
  void CandidatesForNextAggroTargets(const Seq<GameCommon::HandleWithCost>& value) override;
  int32_t MaxAggroCount() override;
  Seq<Ptr<IFieldChar>> GetWhoAreTargetingMe() override;
  void OnUpdate(double elapsedTime) override;

 private:
  // Those on the owner's map that can be hated; null for others.
  Ptr<FieldObject> FindHated(int32_t handle);
  // The distances beyond which the owner forgets somebody and doesn't look for him; 0: there is none.
  struct Limits {
    int32_t reset, ignore;
  };
  bool IsInvalid(AI::Component::TargetInfo& info, Limits limits);
  void RemoveTargetInvalid();
  void Rebalance();
  void SendDebugTables();
  void ShowTable(const Seq<Ptr<IPC>>& players);

  struct Shown;

  OrderedMap<int32_t, std::unique_ptr<AI::Component::TargetInfo>> m_targetInfos;
  std::unique_ptr<Shown> shown_;
  Seq<GameCommon::HandleWithCost> candidates_;
  // Found once a frame at most.
  std::vector<int32_t> whoAreTargetingMe_;
  bool isCheckInvalid_ = false, knowsWhoAreTargetingMe_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
