#include "zone/Engine/Client.h"

namespace ZoneServerLib {

void Client::WarpZone(int32_t zoneClassId, Vec2 destPos, Vec2 lookDir, bool stopAuto, bool playAni, const Str& actionId,
                      EnterZoneType type) {}
void Client::MoveZone(int32_t zoneId, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId, EnterZoneType type) {}
void Client::MoveZone(int32_t zoneId, int32_t channel, Vec2 startPoint, Vec2 lookDir, bool resetStateWhenEnter, const Str& actionId,
                      EnterZoneType type) {}
void Client::MoveInstanceZone(int32_t zoneId, int32_t channel, int32_t dungeonId, Vec2 lookDir, bool resetStateWhenEnter) {}
void Client::MoveSafeSectorFadeInOut(FieldMap& zone, float inDuration, float outDuration, float waitTime) {}

}  // namespace ZoneServerLib
