// What a player earned inside the client.
#pragma once

#include "zone/Contracts/ILocalRewards.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocLocalRewards : public FOComponent, public ILocalRewards {
 public:
  void AddGameMoney(int32_t amount) {}
};

}  // namespace ZoneServerLib::Components::Basic
