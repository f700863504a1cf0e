// Whom an NPC hates, and how much. Who can't be hated gets no entry.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IAggroTable {
 public:
  // A player's fellow shares what is added.
  virtual void AddAggro(int32_t handle, double amount) {}
  virtual void SetAggro(int32_t handle, double val) {}
  // 0 for an empty table.
  virtual double GetMaxAggro() { return {}; }
  // 99999 for an empty table.
  virtual double GetMinAggro() { return {}; }
  // All to 0, but the entries stay.
  virtual void ResetAggro() {}
  virtual void ClearAggro() {}
  // Only who lives, can be targeted and has aggro above 0; else 0.
  virtual int32_t GetMaxAggroHandle() { return {}; }
  virtual bool AnyAggroBiggerThan(int32_t tolerance) { return {}; }
  virtual void DecayAggro(int32_t handle, double amount) {}
  // Only ends the chase of an NPC whose table is empty.
  virtual void RemoveAggro(int32_t handle, bool msg = false) {}
  virtual double GetAggro(int32_t handle) { return {}; }
  virtual Seq<Ptr<ITargetInfo>> GetTargetInfos() { return {}; }

  // Whom the next attack could be for.
  virtual Seq<GameCommon::HandleWithCost> CandidatesForNextAggroTargets() { return {}; }
  virtual void CandidatesForNextAggroTargets(const Seq<GameCommon::HandleWithCost>& value) {}
  virtual int32_t MaxAggroCount() { return {}; }
  virtual Ptr<IFieldChar> GetHighestAggroTarget() { return {}; }
  virtual Seq<Ptr<IFieldChar>> GetWhoAreTargetingMe() { return {}; }

 protected:
  ~IAggroTable() = default;
};

}  // namespace ZoneServerLib::Contracts
