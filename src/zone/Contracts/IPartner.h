// Who belongs together: characters with the same partner id.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IPartner {
 public:
  virtual int32_t PartnerID() { return {}; }
  virtual bool Compare(int32_t partnerID) { return {}; }

 protected:
  ~IPartner() = default;
};

}  // namespace ZoneServerLib::Contracts
