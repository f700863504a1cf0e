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
  virtual double GetAggro(int32_t handle) { return {}; }
  // 0 and 99999 for an empty table.
  virtual double GetMaxAggro() { return {}; }
  virtual double GetMinAggro() { return {}; }
  virtual bool AnyAggroBiggerThan(int32_t tolerance) { return {}; }
  // Who lives, can be targeted and is hated most; 0 and null if there is nobody.
  virtual int32_t GetMaxAggroHandle() { return {}; }
  virtual Ptr<IFieldChar> GetHighestAggroTarget() { return {}; }
  // All to 0, but the entries stay.
  virtual void ResetAggro() {}
  virtual void ClearAggro() {}
  // Only makes sure that there is an entry.
  virtual void DecayAggro(int32_t handle, double amount) {}
  // Only ends the chase of an NPC whose table is empty.
  virtual void RemoveAggro(int32_t handle, bool msg = false) {}
  virtual Seq<Ptr<ITargetInfo>> GetTargetInfos() { return {}; }

  // Whom the next attack could be for.
  virtual Seq<GameCommon::HandleWithCost> CandidatesForNextAggroTargets() { return {}; }
  virtual void CandidatesForNextAggroTargets(const Seq<GameCommon::HandleWithCost>& value) {}
  // How many entries are considered.
  virtual int32_t MaxAggroCount() { return {}; }
  // Those in the table that are after the owner.
  virtual Seq<Ptr<IFieldChar>> GetWhoAreTargetingMe() { return {}; }

 protected:
  ~IAggroTable() = default;
};

}  // namespace ZoneServerLib::Contracts
