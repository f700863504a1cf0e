// Looks at what clients send before a handler does: ids must name rows of the data, handles
// and counts must make sense, reals must be finite. Whether the player may do what it asks
// is for the handlers to say.
#pragma once

#include <cstdint>
#include <set>

#include "base/Event.h"
#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules {

class IncomingPacketValidator final : public IServerModule {
 public:
  void OnAdded(GameEngine& engine) override;
  // Reads the items' slots, once the tables are there.
  void EngineOnAfterInit();
  // A request that no rule knows passes, with a warning.
  bool IsValidatePacket(const Packet::PKS_BASE& packet) const;
  // Whether some item can be worn there.
  bool IsValidEquipSlotIndex(int32_t index) const { return equipSlotSet.contains(index); }

 private:
  std::set<int32_t> equipSlotSet;
  Subscription afterInit_;
};

}  // namespace ZoneServerLib::Modules
