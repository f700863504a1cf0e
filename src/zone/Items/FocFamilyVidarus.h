// The family's kupoles, of which one accompanies the player.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Fwd.h"
#include "zone/Items/PossessionBonus.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {
class VidaruInstance;
}

namespace ZoneServerLib::Components::Family {

class FocFamilyVidarus : public FOComponent {
 public:
  using DbFamilyVidaru = WebGameService::Contracts::Models::Persistency::DbFamilyVidaru;
  using EquipResult = decltype(Packet::Message::PKS_ZC_VIDARU_EQUIP_RESULT::result);

  FocFamilyVidarus();
  ~FocFamilyVidarus();

  void Load(const Seq<DbFamilyVidaru>& vidarus, int32_t equipVidaruId);
  // Adds new kupoles, and updates changed ones.
  void Update(const Seq<DbFamilyVidaru>& changedVidarus);
  // Null if there is none.
  Ptr<VidaruInstance> Find(int32_t classId);
  Ptr<VidaruInstance> Find(std::string_view className);
  // Both take effect at once. The client is told of a success when the service has confirmed it;
  // if the service refuses, the former kupole is equipped again.
  EquipResult Equip(int32_t vidaruId);
  bool UnEquip();
  // Has the whole list sent to the client again.
  void MapChanged() { mapChanged_ = true; }
  // Passes a battle event, one of ApplyMsg, to the equipped kupole.
  void Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  // 0 if there is none.
  int32_t EquipVidaruId();
  Ptr<VidaruInstance> EquipVidaru();
  // Plays the emotion for a success or for a defeat.
  void EquipVidaruEmotion(bool celebrate);
  // For operators.
  void Cheat_CleanUpVidaru();
  void Cheat_SyncVidaruAction(int32_t classId);

  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnDispose() override;

 private:
  using VidaruPtr = std::shared_ptr<VidaruInstance>;
  enum UnequipType { Unequip, Other };

  VidaruPtr Get(int32_t classId) const;
  VidaruPtr Make(const DbFamilyVidaru& record);
  void ReCalc();
  void Change(const VidaruPtr& next, UnequipType type);
  void ConfirmEquip();
  void Refused(int32_t request);
  void SendEquipped();
  void SendAll();

  std::vector<VidaruPtr> vidarus_;
  VidaruPtr equipped_;
  PossessionBonus possession_;
  // Changes that the client hasn't been sent yet; `loaded_`: they are the whole list.
  Seq<Packet::Message::PKS_ZC_FAMILY_VIDARUS::VidaruInfo> news_{empty};
  bool loaded_ = false, mapChanged_ = false;
  // Whether the service must still be told of a change of the equipped kupole.
  bool equipmentChanged_ = false;
  int32_t lastVidaruId_ = 0;
  UnequipType lastUnequipType_ = Unequip;
  int32_t confirmedVidaruId_ = 0, requests_ = 0;
};

}  // namespace ZoneServerLib::Components::Family
