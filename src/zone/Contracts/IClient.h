// A connected user.
#pragma once

#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Enums.h"

namespace ZoneServerLib::Contracts {

class IClient {
 public:
  virtual Str FamilyName() { return {}; }
  // Null before the player enters a zone.
  Ptr<IFieldChar> Player() { return PlayerView(); }
  virtual Ptr<IPersistencyClient> PersistencyClient() { return {}; }
  virtual void SendPacket(const Packet::PKS_BASE& msg) {}

  // To a place of this or another zone, as the player sees it: with the end of its automatic play and an animation if
  // that is wanted.
  virtual void WarpZone(int32_t zoneClassId, Vec2 destPos, Vec2 lookDir, bool stopAuto = true, bool playAni = false,
                        const Str& actionId = {}, EnterZoneType type = EnterZoneType::Warp) {}
  virtual void MoveZone(int32_t zoneId, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId = {},
                        EnterZoneType type = EnterZoneType::Undefine) {}

 protected:
  ~IClient() = default;
  // Behind Player, which the implementing class declares anew with a closer type.
  virtual Ptr<IFieldChar> PlayerView() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
