// Gathers the changes of an item, a buff or another thing that isn't on the map itself
// since its player's client was last told.
#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "base/Sym.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace Packet::Message {
struct PKS_ZC_FAMILY_PROPERTY_UPDATE;
}

namespace ZoneServerLib {

class PacketSyncCache {
 public:
  // Called at the first change since the last packet.
  Func<void()> Changed;

  // The key chooses the properties to send: see LookupModule.
  PacketSyncCache(const Modules::LookupModule& lookUp, std::string_view searchKey);
  ~PacketSyncCache();

  // Watches this object, in place of the one before.
  void PostInit(IESObject& ies);
  // A packet with all properties that aren't 0; `clear` forgets the changes.
  Ref<PKS_ZC_IESOBJECT> GetAddPacket(IESObject& ies, int32_t handle, bool clear);
  // The changes, or null if there are none.
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket(IESObject& ies, int32_t handle);
  void Finalized() { changes_.End(); }
  void Dispose();

 private:
  const Ptr<const OrderedMap<Sym, GameCommon::EPropId>> properties_;
  Subscription changes_;
  OrderedMap<GameCommon::EPropId, double> buffer_;
};

// The same for a family's properties, which are sent by their names.
class FamilyPropertiesSyncCache {
 public:
  FamilyPropertiesSyncCache();
  ~FamilyPropertiesSyncCache();

  void PostInit(IESObject& ies);
  // Null if nothing changed.
  Ref<Packet::Message::PKS_ZC_FAMILY_PROPERTY_UPDATE> GetUpdatePacket();
  void Finalized() { changes_.End(); }
  void Dispose();

 private:
  OrderedSet<Sym> properties_;
  Subscription changes_;
  OrderedMap<Sym, int32_t> buffer_;
};

}  // namespace ZoneServerLib
