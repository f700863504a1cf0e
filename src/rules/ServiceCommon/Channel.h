// Channels of zones: the code that names a running one, and records about the
// processes (daemons) that run them.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ServiceCommon {

ENUM(DaemonMode, int32_t, Loading, WaitingForService, Service, TerminatingService);
ENUM(ChannelStatus, int32_t, Loading, Open, Max_ClientCount, Close_NoClient, Close_EndScript);

struct ChannelInfo {
  ChannelStatus status{};
  int32_t zoneId{}, channelId{}, clientCount{};
  FIELDS(status, zoneId, channelId, clientCount)
};

struct ChannelEndPointInfo {
  Str Ip;
  int32_t Port{}, DaemonId{};
  ServiceCommon::ChannelInfo ChannelInfo;
  FIELDS(Ip, Port, DaemonId, ChannelInfo)
};

// A channel of a zone in the web game service's list.
struct SimpleChannelInfo {
  Str ChannelCode;
  ChannelStatus Status{};
  FIELDS(ChannelCode, Status)
};

struct DaemonInfo {
  Str packetVersion;
  int32_t daemonId{};
  Str ip;
  int32_t port{};
  DaemonMode status{};
  Seq<ChannelInfo> channels;
  FIELDS(packetVersion, daemonId, ip, port, status, channels)
};

// "{daemon}-{zone}-{channel}". The daemon and the channel of the zones in this process are 0.
namespace ChannelCodeParser {
struct Code {
  int32_t daemonId = 0, zoneId = 0, channelHandle = 0;
  bool operator==(const Code&) const = default;
};
Str Parse(int32_t daemonId, int32_t zoneId, int32_t channelHandle);
Str ParseLocal(int32_t zoneId);
// All 0 for a text that is no code, and for one with a negative number.
Code GetValueFromCode(std::string_view channelCode);
}  // namespace ChannelCodeParser

}  // namespace ServiceCommon
