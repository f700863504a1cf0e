/*
 * Keeps the zone's clients in three groups: waiting to join, connected and just left. AddClient
 * and RemoveClient only queue a client under that queue's own lock, and Update drains both queues
 * at the start of a frame before it hands the manager to the update policy. The connected list has
 * no lock of its own, so whatever walks or changes it must not run at the same time as Update.
 */
#include "zone/Engine/ClientManager.h"

#include <algorithm>

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "wire/Packet/Serializer.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/UpdatePolicies.h"

namespace ZoneServerLib {

using ClientSeqLog::Identify;  // for the policies

static constexpr std::string_view kLogger = "ClientManager";

static bool Contains(const std::vector<std::shared_ptr<Client>>& clients, const std::shared_ptr<Client>& client) {
  return std::find(clients.begin(), clients.end(), client) != clients.end();
}

ClientManager::ClientManager(Ptr<Threading::IUpdatePolicy<ClientManager>> updatePolicy) : updatePolicy_(updatePolicy) {}

void ClientManager::AddClient(const ClientPtr& client) {
  if (!client) throw ArgumentNullError("client");
  const std::lock_guard guard(joiningLock_);
  joining_.push_back(client);
}

void ClientManager::RemoveClient(const ClientPtr& client) {
  if (!client) throw ArgumentNullError("client");
  const std::lock_guard guard(leavingLock_);
  // A client may be reported as leaving twice before the next frame. A second entry would reach
  // Destroy after the first had erased the client, and log a failed removal.
  if (!Contains(leaving_, client)) leaving_.push_back(client);
}

Ptr<Client> ClientManager::Find(const Func<bool(Client&)>& predicate) const {
  for (const auto& client : clients_)
    if (predicate(*client)) return client.get();
  return nullptr;
}

Ptr<Client> ClientManager::FindByFamilyGuid(uint64_t guid) const {
  return Find([guid](Client& client) { return client.FamilyGuid == guid; });
}

Ptr<Client> ClientManager::FindBySeqIndex(int32_t index) const {
  return Find([index](Client& client) { return client.SeqIndex == index; });
}

// Joins are drained before leaves, so a client queued for both is added and destroyed in the same
// frame. In the other order its removal would fail and it would stay connected.
void ClientManager::Update(double dt) {
  left_.clear();
  {
    const std::lock_guard guard(joiningLock_);
    for (const auto& client : joining_) {
      if (Contains(clients_, client))
        Logger::Log::Error(kLogger, "double login. client : {0}", client->ToString());
      else
        clients_.push_back(client);
    }
    joining_.clear();
  }
  {
    // The lock is held while Destroy disposes the clients and std::mutex isn't recursive, so
    // nothing in Dispose may call RemoveClient on this thread.
    const std::lock_guard guard(leavingLock_);
    for (const auto& client : leaving_) Destroy(client);
    leaving_.clear();
  }
  if (updatePolicy_)
    updatePolicy_->Update(*this, dt);
  else
    Threading::InlineClientManagerUpdate<ClientManager>().Update(*this, dt);
}

void ClientManager::Destroy(const ClientPtr& client) {
  const auto place = std::find(clients_.begin(), clients_.end(), client);
  if (place == clients_.end()) return Logger::Log::Error(kLogger, "remove client is failed. client not found");
  client->Dispose();
  left_.push_back(client);
  clients_.erase(place);
}

void ClientManager::PostUpdate(double elapsed) {
  for (const auto& client : clients_) {
    // Caught for each client, so that one failure doesn't keep the rest from their PostUpdate.
    try {
      client->PostUpdate(elapsed);
    } catch (const std::exception& error) {
      Logger::Log::Error(kLogger, "{0}", error.what());
    }
  }
}

void ClientManager::Broadcast(const Packet::PKS_BASE& msg) {
  if (clients_.empty()) return;
  // Serialized once for all receivers. The cast to void yields the address of the complete object,
  // which matches the dynamic type that typeid reports.
  const auto data = Packet::Serializer::Serialize(dynamic_cast<const void*>(&msg), typeid(msg));
  for (const auto& client : clients_) client->SendPacket(data);
}

void ClientManager::Clear() {
  for (const auto& client : clients_) {
    client->Disconnect(kLogger, SocketLib::SocketError::Success, true);
    client->Dispose();
  }
  left_.insert(left_.end(), clients_.begin(), clients_.end());
  clients_.clear();
  {
    const std::lock_guard guard(joiningLock_);
    joining_.clear();
  }
  const std::lock_guard guard(leavingLock_);
  leaving_.clear();
}

}  // namespace ZoneServerLib
