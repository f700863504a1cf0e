// The timers that are shown at an NPC.
#pragma once

#include <vector>

#include "client/World/IESProxy.h"

namespace ClientLib {

class NpcGimmickDirector {
 public:
  struct NpcGimmickTimer {
    Str TimerVisibleType;  // "down", "up" or "none"
    Str TexturePath;
    double ActiveTime;  // seconds
  };

  NpcGimmickDirector(const Seq<Str>& gimmickArray, Client& client);

  std::vector<NpcGimmickTimer> TimerList;
  double CreatedTime() const { return createdTime_; }  // of the NPC, by the client's clock
  void OwnerPropertyValueChanged(Sym propKey, const IESProperty& prevProp, const IESProperty& newProp);
  // The number to show; -1 once the time is over.
  double GetCalculatedTime(const NpcGimmickTimer& timer) const;

 private:
  Client& client_;
  double createdTime_ = 0;
};

}  // namespace ClientLib
