// Errors of the zone that are about factions, channels and the filling of maps.
#pragma once

#include "base/Errors.h"
#include "base/Format.h"
#include "rules/ServiceCommon/Channel.h"

namespace ZoneServerLib {

class FactionException : public Error {
 public:
  using Error::Error;
};

// A map without a channel code.
class FieldMapChannelCodeException : public Error {
 public:
  using Error::Error;
};

// An object that a map doesn't take.
class AddFieldObjectException : public Error {
 public:
  AddFieldObjectException(int32_t zoneId, int32_t fo_classId, ServiceCommon::ChannelStatus ch_status)
      : Error(Format("zoneId:{0}, object_id:{1}, channel_status:{2}", zoneId, fo_classId, ch_status)),
        zoneId(zoneId),
        fo_classId(fo_classId),
        ch_status(ch_status) {}

  const int32_t zoneId, fo_classId;
  const ServiceCommon::ChannelStatus ch_status;
};

}  // namespace ZoneServerLib
