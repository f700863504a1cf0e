/*
 * Updates the persistence clients and takes those whose Update returns true away from the
 * provider. The inline policy removes them at once; the parallel one first runs the queued
 * continuations, which its constructor switches on.
 */
#include "zone/Engine/UpdatePolicies.h"

#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Engine/PromiseExtension.h"

namespace ZoneServerLib::Threading {

namespace PromiseExtension = Extensions::Vow::PromiseExtension;

void InlineDBPostUpdater::Update(IPersistencyProvider& provider, double) {
  const auto clients = provider.PersistencyClients();
  // Backwards, because clients are removed on the way.
  for (size_t i = clients.size(); i-- > 0;)
    if (clients[i]->Update()) provider.RemoveClient(static_cast<int32_t>(i), clients[i]);
}

ParallelDBPostUpdater::ParallelDBPostUpdater() { PromiseExtension::EnableQueues(); }

void ParallelDBPostUpdater::Update(IPersistencyProvider& provider, double) {
  // Removal waits until the end, so that these clients stay with the provider while the
  // continuations run.
  Seq<Ptr<IPersistencyClient>> closed;
  for (auto client : provider.PersistencyClients())
    if (client->Update()) closed.Add(client);
  PromiseExtension::RunFieldMapLevel();
  // Comes second, so that work which map continuations queue for the engine still runs in this
  // update.
  PromiseExtension::RunInlineLevel();
  for (auto client : closed) provider.RemoveClient(client);
}

}  // namespace ZoneServerLib::Threading
