// Watches a pool of remote services.
#pragma once

#include "base/Dict.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace ZoneServerLib::Contracts {

class IGrpcWatchClient {
 public:
  virtual Seq<Str> Channels() { return {}; }
  // By channel: how many calls it got, and when the last one began.
  virtual Dict<Str, int32_t> ChannelCounts() { return {}; }
  virtual Dict<Str, int64_t> Times() { return {}; }

 protected:
  ~IGrpcWatchClient() = default;
};

}  // namespace ZoneServerLib::Contracts
