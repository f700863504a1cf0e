// Requests of the zone server inside the client's process to the client.
#pragma once

#include "base/Str.h"

namespace ZoneServerLib::Contracts {

class ILocalServerClient {
 public:
  virtual bool IsValidPlayer() const = 0;
  // -1 while the client is in no zone.
  virtual int32_t ZoneId() const = 0;
  // These are absent before the login.
  virtual Str AccessToken() const = 0;
  virtual Str WebServiceUrl() const = 0;
  virtual Str MarketServiceUrl() const = 0;
  virtual bool IsTestMode() const = 0;
  virtual void IsTestMode(bool value) = 0;
  virtual void SetBufferingTime(float moveBuffering, float packetSync) = 0;

 protected:
  ~ILocalServerClient() = default;
};

}  // namespace ZoneServerLib::Contracts
