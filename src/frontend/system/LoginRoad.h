// The way from the title to the family: past the queue, into an account, and on to its family if it has one. It ends with the object: what
// is answered later counts no more.
#pragma once

#include "base/Event.h"
#include "frontend/kit/Asking.h"
#include "rules/ServiceCommon/Services.h"

class LoginRoad final : public Asking<Counted> {
 public:
  struct Who {
    Str World;                                   // a class of "ServerList"
    Str Id;                                      // the name that he writes
    Ref<ServiceCommon::WYQAccountInfo> Account;  // of the publisher, in place of it
    bool IsAgain = false;                        // with the token of the last session, past the queue
  };
  enum class End : uint8_t { Refused, HasFamily, HasNoFamily };

  LoginRoad(const Who& who, Func<void(End)> onEnd) : who_(who), onEnd_(onEnd) {}
  ~LoginRoad();
  void Begin();

 private:
  Promise<> Check();
  Promise<> Wait();
  Promise<> Enter();
  Promise<> FindFamily();
  void ShowPlace(const ClientLib::WaitQueueResp* answer);
  void Stop(End end);

  const Who who_;
  const Func<void(End)> onEnd_;
  Str token_ = "";
  int32_t cover_ = -1;
  Subscription queue_;
};

// The login failed: the player is told, unless he was already, and the game begins anew.
void AskToRestart();
