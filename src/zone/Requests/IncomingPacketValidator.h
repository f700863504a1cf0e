// Checks clients' requests before their handlers: ids must name rows of the data, handles
// and counts must be valid, reals must be finite. Whether the player may do what it asks
// is checked by the handlers.
#pragma once

#include <cstdint>
#include <set>

#include "base/Event.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules {

class IncomingPacketValidator final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;
  // Reads the items' slots. Called when the tables are loaded.
  void EngineOnAfterInit();
  // A request without a rule passes, with a warning.
  bool IsValidatePacket(const Packet::PKS_BASE& packet) const;
  // Whether there are items for that slot.
  bool IsValidEquipSlotIndex(int32_t index) const { return equipSlotSet.contains(index); }

 private:
  std::set<int32_t> equipSlotSet;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
