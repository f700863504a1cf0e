// The module that creates, updates and closes the persistence clients.
#pragma once

#include "base/Func.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IPersistencyProvider {
 public:
  virtual Seq<Ptr<IPersistencyClient>> PersistencyClients() { return {}; }
  // The action is called with the reason when an error of the service ends the user's session.
  virtual Ptr<IPersistencyClient> CreateClient(const Str& worldName, const Str& token, const Str& id, const Str& ip,
                                               const Func<void(const Str&)>& disconnectAction) {
    return {};
  }
  // Destroys the client.
  virtual void RemoveClient(Ptr<IPersistencyClient> client) {}
  virtual void RemoveClient(int32_t index, Ptr<IPersistencyClient> client) {}

  virtual void PostUpdate() {}
  virtual void UpdateQueue(double elapsedTime) {}
  // Closes the clients and waits until they have sent everything.
  virtual void Exit() {}

 protected:
  ~IPersistencyProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
