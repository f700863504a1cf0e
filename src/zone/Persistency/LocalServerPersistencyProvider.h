// The persistence module of the zone inside the client: it has one client, for one user
// after the other.
#pragma once

#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Contracts/IServerModule.h"
#include "zone/Persistency/LocalPersistencyClient.h"

namespace ZoneServerLib::Persistency::Local {

class LocalServerPersistencyProvider final : public IServerModule, public IPersistencyProvider {
 public:
  // Used if the user's program has no address.
  Str DefaultWebServiceUrl = "http://127.0.0.1:51754", DefaultMarketServiceUrl = "http://127.0.0.1:51755";
  LocalPersistencyClient LocalPersistency;

  // Sets the next user, after Exit and before CreateClient.
  void SetLocalPersistencyClient(const Str& secreteKey, Str baseUrl, Str marketUrl, const Str& worldName);

  Seq<Ptr<IPersistencyClient>> PersistencyClients() override { return _persistencyClients; }
  Ptr<IPersistencyClient> CreateClient(const Str& worldName, const Str& token, const Str& id, const Str& ip,
                                       const Func<void(const Str&)>& disconnectAction) override;
  void RemoveClient(Ptr<IPersistencyClient> client) override;
  void RemoveClient(int32_t index, Ptr<IPersistencyClient> client) override { _persistencyClients.RemoveAt(index); }
  void PostUpdate() override {}
  void UpdateQueue(double elapsedTime) override { LocalPersistency.Update(elapsedTime); }
  void Exit() override;

 private:
  Seq<Ptr<IPersistencyClient>> _persistencyClients{&LocalPersistency};
};

}  // namespace ZoneServerLib::Persistency::Local
