// What changed of something that isn't on the map itself, such as an item or a buff,
// since its player's client was last told.
#pragma once

#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Sym.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Objects/Fwd.h"

namespace Packet::Message {
struct PKS_ZC_FAMILY_PROPERTY_UPDATE;
}

namespace ZoneServerLib {

class PacketSyncCache {
 public:
  // The key is that of the properties to send, see LookupModule.
  PacketSyncCache(const Modules::LookupModule& lookUp, const Str& searchKey, const Str& logger);
  ~PacketSyncCache() { Dispose(); }

  // Begins to watch. What was watched before isn't any more.
  void PostInit(IESObject& ies);
  // All that is to be sent; `clear` forgets the changes.
  Ref<PKS_ZC_IESOBJECT> GetAddPacket(IESObject& ies, int32_t handle, bool clear);
  // What changed, or null if nothing did.
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket(IESObject& ies, int32_t handle);
  void Finalized() { changes_.End(); }
  void Dispose();

 private:
  const Modules::LookupModule& lookUp_;
  const Str searchKey_, logger_;
  Subscription changes_;
  std::vector<std::pair<GameCommon::EPropId, double>> buffer_;
};

// The same for a family's properties, which are sent by name.
class FamilyPropertiesSyncCache {
 public:
  FamilyPropertiesSyncCache();
  ~FamilyPropertiesSyncCache() { Dispose(); }

  void PostInit(IESObject& ies);
  Ref<Packet::Message::PKS_ZC_FAMILY_PROPERTY_UPDATE> GetUpdatePacket();
  void Finalized() { changes_.End(); }
  void Dispose();

 private:
  Subscription changes_;
  std::vector<std::pair<Sym, int32_t>> buffer_;
};

}  // namespace ZoneServerLib
