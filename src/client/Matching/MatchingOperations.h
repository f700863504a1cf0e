// Finding others for a dungeon.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "client/Session/Subject.h"
#include "services/Matching/MatchingClient.h"

namespace ClientLib {

// The connection to the matching service, which tells of the party through its events. A complete party is taken to the dungeon.
class MatchingLink final : public Subject {
 public:
  explicit MatchingLink(Client& client);

  Matching::Clients::MatchingClient& Service() { return service_; }
  bool IsConnected() const;
  void Update(double dt) { service_.Update(dt); }
  void Forget(Ended what) override;

 private:
  Matching::Clients::MatchingClient service_;
  Subscription messages_;
};

// Whether the wish was sent. Connects to the service first if need be, which needs an access token.
Promise<bool> AddMatching(Client& client, int32_t dungeonId, bool isHost, bool isAdditionalReward, const Str& keyword);
void CancelMatching(Client& client);

}  // namespace ClientLib
