#include "zone/Persistency/LocalServerPersistencyProvider.h"

#include "foundation/Logger/Log.h"

namespace ZoneServerLib::Persistency::Local {

static constexpr char kLogger[] = "LocalServerPersistencyProvider";

void LocalServerPersistencyProvider::SetLocalPersistencyClient(const Str& secreteKey, Str baseUrl, Str marketUrl, const Str& worldName) {
  if (baseUrl.empty()) {
    baseUrl = DefaultWebServiceUrl;
    Logger::Log::Warn(kLogger, "SetLocalPersistencyClient webservice URI is null. set default url : {0}", baseUrl);
  }
  if (marketUrl.empty()) {
    marketUrl = DefaultMarketServiceUrl;
    Logger::Log::Warn(kLogger, "SetLocalPersistencyClient marketservice URI is null. set default url : {0}", marketUrl);
  }
  LocalPersistency.SetWebClient(secreteKey, baseUrl, marketUrl, worldName);
}

Ptr<IPersistencyClient> LocalServerPersistencyProvider::CreateClient(const Str&, const Str& token, const Str&, const Str&,
                                                                     const Func<void(const Str&)>& disconnectAction) {
  LocalPersistency.Begin(token);
  LocalPersistency.DisconnectAction = disconnectAction;
  return &LocalPersistency;
}

void LocalServerPersistencyProvider::RemoveClient(Ptr<IPersistencyClient> client) { _persistencyClients.Remove(client); }

void LocalServerPersistencyProvider::Exit() {
  if (const int32_t steps = LocalPersistency.Drain())
    Logger::Log::Warn(kLogger, "too many request in stack after LocalServer exit : {0}", steps);
}

}  // namespace ZoneServerLib::Persistency::Local
