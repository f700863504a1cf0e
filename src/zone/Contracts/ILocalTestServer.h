// A local server whose player comes from a preset instead of the service.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class ILocalTestServer {
 public:
  virtual void SetPcInfoByPreset(Ptr<IESClass> baseClass) {}
  virtual void SetFellowInfoByPreset(Ptr<IESClass> baseClass) {}
  virtual Ptr<IPersistencyClient> GetPersistencyClient() { return {}; }

 protected:
  ~ILocalTestServer() = default;
};

}  // namespace ZoneServerLib::Contracts
