// The connected clients. They join and leave at the start of the engine's next frame.
#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "base/Func.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

namespace Threading {
template <class T>
class IUpdatePolicy;
}

class ClientManager {
 public:
  using ClientPtr = std::shared_ptr<Client>;

  // Without a policy the clients run one after the other.
  explicit ClientManager(Ptr<Threading::IUpdatePolicy<ClientManager>> updatePolicy = {});

  // These two from any thread.
  void AddClient(const ClientPtr& client);
  void RemoveClient(const ClientPtr& client);

  // In the order in which they joined.
  const std::vector<ClientPtr>& Clients() const { return clients_; }
  int32_t ClientCount() const { return static_cast<int32_t>(clients_.size()); }
  // The first one, or null.
  Ptr<Client> Find(const Func<bool(Client&)>& predicate) const;
  Ptr<Client> FindByFamilyGuid(uint64_t guid) const;
  Ptr<Client> FindBySeqIndex(int32_t index) const;

  void Update(double dt);
  void PostUpdate(double elapsed);
  void Broadcast(const Packet::PKS_BASE& msg);
  // Disconnects them all.
  void Clear();

 private:
  void Destroy(const ClientPtr& client);

  const Ptr<Threading::IUpdatePolicy<ClientManager>> updatePolicy_;
  std::vector<ClientPtr> clients_;
  // Clients that left in the last frame, kept because maps may still refer to them.
  std::vector<ClientPtr> left_;
  std::mutex joiningLock_, leavingLock_;
  std::vector<ClientPtr> joining_, leaving_;
};

}  // namespace ZoneServerLib
