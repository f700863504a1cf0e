// The parts of the zones' maps that a player's family has uncovered, group by group.
#pragma once

#include "foundation/Util/Clock.h"
#include "foundation/Util/Vec2.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Quests/Batch.h"

namespace ZoneServerLib::Components::Basic {

class FocMapFog : public FOComponent, public ILeaveWorldProcess {
 public:
  using State = Packet::Message::PKS_ZC_MAPFOG_UPDATE::STATE;

  // NullError without the zone's row, or without its table if it has fog.
  void LoadMapFog(int32_t zoneId);
  // Tells the client what the family has uncovered of the zone.
  virtual void RequestMapFog(int32_t zoneId);
  // Uncovers a part of it if the player stands there.
  virtual void RequestMapFogCheck(int32_t zoneId, int32_t fogGroupId);
  void UpdateCompleteMapFog(int32_t zoneId, bool complete);

  Promise<> UpdateCachedMapFogGroup();
  Promise<> SaveData() override { return UpdateCachedMapFogGroup(); }
  void OnUpdate(double elapsedTime) override;

 private:
  struct MapFogState {
    Dict<int32_t, bool> GroupStates;  // whether they are open, as the service has it
    bool IsCompleteMapFog = false;

    int32_t OpenCount() const;
    bool IsOpen(int32_t groupId) const;
  };
  // By zone: groups that the service hasn't confirmed yet.
  struct Groups : OrderedMap<int32_t, OrderedSet<int32_t>> {
    bool Has(int32_t zoneId, int32_t groupId) const;
    void PutBack(const Groups& sent);
  };

  State CheckCollisionState(int32_t zoneId, int32_t groupId, Util::Vec2 position) const;
  void SendList(int32_t zoneId, const MapFogState& state);
  // Of one zone; settles, never rejected, when the answer is applied.
  Promise<> Save(int32_t zoneId, const OrderedSet<int32_t>& groups);
  void Opened(int32_t zoneId, const Seq<int32_t>& groups);

  OrderedMap<int32_t, MapFogState> _mapFogStatesByZone;
  Quest::Batch<FocMapFog, Groups> batch_;
  Util::Clock _updateTimer{30};
};

}  // namespace ZoneServerLib::Components::Basic
