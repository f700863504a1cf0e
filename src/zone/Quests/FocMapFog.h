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

  // NullError if the zone's row, or the table of a zone with fog, is missing.
  void LoadMapFog(int32_t zoneId);
  // Sends the client the groups of the zone that are uncovered.
  virtual void RequestMapFog(int32_t zoneId);
  // Uncovers the group if the player is in its area.
  virtual void RequestMapFogCheck(int32_t zoneId, int32_t fogGroupId);
  void UpdateCompleteMapFog(int32_t zoneId, bool complete);

  Promise<> UpdateCachedMapFogGroup();
  Promise<> SaveData() override { return UpdateCachedMapFogGroup(); }
  void OnUpdate(double elapsedTime) override;

 private:
  struct MapFogState {
    Dict<int32_t, bool> GroupStates;  // the service's state: whether each group is uncovered
    bool IsCompleteMapFog = false;

    int32_t OpenCount() const;
    bool IsOpen(int32_t groupId) const;
  };
  // Groups that the service hasn't confirmed yet, by zone.
  struct Groups : OrderedMap<int32_t, OrderedSet<int32_t>> {
    bool Has(int32_t zoneId, int32_t groupId) const;
    void PutBack(const Groups& sent);
  };

  State CheckCollisionState(int32_t zoneId, int32_t groupId, Util::Vec2 position) const;
  void SendList(int32_t zoneId, const MapFogState& state);
  // Saves the groups of one zone. Settles, and is never rejected, when the answer is applied.
  Promise<> Save(int32_t zoneId, const OrderedSet<int32_t>& groups);
  void Opened(int32_t zoneId, const Seq<int32_t>& groups);

  OrderedMap<int32_t, MapFogState> _mapFogStatesByZone;
  Quest::Batch<FocMapFog, Groups> batch_;
  Util::Clock _updateTimer{30};
};

}  // namespace ZoneServerLib::Components::Basic
