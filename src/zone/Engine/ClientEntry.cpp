#include "zone/Engine/Client.h"

namespace ZoneServerLib {

void Client::InitUserAndEnterField(int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, EnterZoneType type) {}
void Client::InitUserAndEnterInstanceZone(int32_t zoneId, std::optional<int32_t> channelId, int32_t dungeonId) {}
void Client::EnterZoneWithoutPlayer(int32_t zoneId) {}

}  // namespace ZoneServerLib
