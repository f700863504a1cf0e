// A companion of the family: it rests, is equipped, follows its player or is ridden.
#pragma once

#include <memory>

#include "data/IES/MessageTarget.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Partners.h"
#include "zone/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib::NonFieldObject {

class CompanionInstance final : public IMessageTarget {
 public:
  using DbCompanionInfo = WebGameService::Contracts::Models::Persistency::DbCompanionInfo;
  using ECompanionStatus = WebGameService::Contracts::Models::ECompanionStatus;

  CompanionInstance(FieldObject& owner, IESClass& row, const DbCompanionInfo& info);
  ~CompanionInstance();

  Ptr<FieldObject> Owner();
  int32_t Status();
  int32_t Exp();
  int32_t Grade();
  int32_t Level() { return level_; }
  // Packets that add and remove the companion in clients. `clear`: changes so far need no packet of their own.
  Ref<PKS_ZC_IESOBJECT> GetAddPacket(bool clear);
  Ref<PKS_ZC_IESOBJECT_REMOVE> GetRemovePacket();

  // Takes over the service's record, except the status, which is the zone's own.
  void LoadDbInfo(const DbCompanionInfo& info);
  // Also tells the service. `equipped`: whether another companion takes its place.
  void ChangeStatus(const Str& actionId, ECompanionStatus nextStatus, bool equipped);
  void OnChangeStatus(ECompanionStatus nextStatus);
  void EnterMap();
  void LeftMap();
  // Tells the player's client of changes.
  void OnUpdate();

 private:
  void SetExp(int64_t exp);
  void Spawn();
  void Despawn();
  void Ride();
  void RideOff();
  void CheckStance();

  FieldObject& owner_;
  int32_t level_;
  PacketSyncCache packetSync_;
  std::unique_ptr<Scripting::ICompanionScript> script_;
};

}  // namespace ZoneServerLib::NonFieldObject
