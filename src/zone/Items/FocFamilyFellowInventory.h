// The family's fellows, of which one fights beside the player. The service confirms everything that
// costs something, and whether a fellow is summoned.
#pragma once

#include <memory>
#include <vector>

#include "base/Promise.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Items/PossessionBonus.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::NonFieldObject {
class FellowInstance;
}

namespace ZoneServerLib::Components::Family {

class FocFamilyFellowInventory : public FOComponent, public ILeaveWorldProcess {
 public:
  using FellowInstance = NonFieldObject::FellowInstance;
  using FellowData = WebGameService::Contracts::FellowData;
  using UnsummonType = WebGameService::Contracts::UnsummonType;

  FocFamilyFellowInventory();
  ~FocFamilyFellowInventory();

  // The summoned fellow appears with the player's first map.
  void Load(int32_t equipFellow, const Seq<FellowData>& fellows);
  // Adds the fellows that the family doesn't have yet.
  void Add(const Seq<FellowData>& fellows);
  void Clear();
  bool Contains(int32_t classId) { return bool(Get(classId)); }
  const std::vector<std::shared_ptr<FellowInstance>>& Fellows() const { return fellows_; }

  // Players' requests.
  void SummonFellow(int32_t fellowId);
  void UnsummonFellow();
  void StaminaRecoveryByItem(int32_t fellowId, int32_t familyItemId);
  void StaminaRecoveryByTp(int32_t fellowId);
  void LevelUpByItem(int32_t fellowId, int32_t familyItemId, int32_t count);
  void RankUpByItem(int32_t fellowId);
  // Settles when the summoned fellow has gone, or stays because the service refused. Without an action id a new one is made.
  Promise<> Unsummon(UnsummonType type, Str actionId = nullptr);

  // The summoned fellow; null if there is none.
  Ptr<FellowInstance> EquipFellow();
  // 0 if there is none.
  virtual int32_t EquipFellowHandle();
  bool Equipped() { return bool(EquipFellow()); }
  Ptr<FellowInstance> EquipFellowInst();

  // The summoned fellow's character on the player's map.
  Ptr<FieldObject> EquipFellowFO();
  void Resurrect();
  // Places another character beside the player.
  void SummonNpc(FieldObject& npc);
  void AddExpByHunt(int64_t from, int64_t to, int32_t added);
  Promise<> SaveData() override;
  // Handles of the fellows that a script lent the player.
  const std::vector<int32_t>& TmpFellowHandles() const { return tmpFellowHandles_; }
  void AddTempFellow(int32_t handle);
  void ClearTempFellow() { tmpFellowHandles_.clear(); }

  // Called by fellows.
  Ptr<FieldObject> CharacterOf(const FellowInstance& fellow);
  void FellowChanged() { hasChanges_ = true; }

  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnEnterWorld() override;
  void OnDispose() override;

 private:
  using FellowPtr = std::shared_ptr<FellowInstance>;
  using SummonError = Packet::Message::PKS_ZC_FELLOW_SUMMON::EErrorCode;

  FellowPtr Get(int32_t classId) const;
  void Make(const FellowData& data);
  void SendFellows(bool loaded);
  bool IsUsable() const;
  bool CreateFellow();
  void Save(const FellowPtr& fellow);
  void RefuseSummon(int32_t fellowId, SummonError error);
  void Announce(FellowInstance& fellow);

  std::vector<FellowPtr> fellows_;
  PossessionBonus possession_;
  bool hasChanges_ = false;
  int32_t summonedId_ = 0;  // the service's state; 0 for none
  int32_t summoningId_ = 0;
  Promise<> dismissal_ = Promise<>::Resolved();
  std::vector<int32_t> tmpFellowHandles_;
};

}  // namespace ZoneServerLib::Components::Family
