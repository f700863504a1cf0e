// Friend requests to the player.
#pragma once

#include "base/Seq.h"
#include "client/Session/Client.h"

namespace ClientLib {

// Keeps the latest list of requests to the player; loading replaces it whole before the event
// fires, so handlers see the new count.
class Client::FriendSession {
 public:
  base::Event<> OnUpdatedRequestMe;

  int32_t RequestMeCount() const { return static_cast<int32_t>(requestMe_.size()); }
  void LoadRequestMe(const Seq<uint64_t>& requestList) {
    requestMe_ = requestList;
    OnUpdatedRequestMe();
  }

 private:
  Seq<uint64_t> requestMe_;
};

}  // namespace ClientLib
