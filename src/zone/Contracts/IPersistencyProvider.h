// The module that creates, updates and closes the persistence clients.
#pragma once

#include "base/Func.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IPersistencyProvider {
 public:
  virtual Seq<Ptr<IPersistencyClient>> PersistencyClients() = 0;
  // The action is called with the reason when an error of the service ends the user's session.
  virtual Ptr<IPersistencyClient> CreateClient(const Str& worldName, const Str& token, const Str& id, const Str& ip,
                                               const Func<void(const Str&)>& disconnectAction) = 0;
  // Destroys the client.
  virtual void RemoveClient(Ptr<IPersistencyClient> client) = 0;
  virtual void RemoveClient(int32_t index, Ptr<IPersistencyClient> client) = 0;

  virtual void PostUpdate() = 0;
  virtual void UpdateQueue(double elapsedTime) = 0;
  // Closes the clients and waits until they have sent everything.
  virtual void Exit() = 0;

 protected:
  ~IPersistencyProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
