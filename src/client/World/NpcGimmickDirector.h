// The timers that are shown at an NPC.
#pragma once

#include "client/World/IESProxy.h"

namespace ClientLib {

class NpcGimmickDirector {
 public:
  NpcGimmickDirector(const Seq<Str>& gimmickArray, Client& client) : client_(client) {}

  void OwnerPropertyValueChanged(Sym propKey, const IESProperty& prevProp, const IESProperty& newProp) {}

 private:
  Client& client_;
};

}  // namespace ClientLib
