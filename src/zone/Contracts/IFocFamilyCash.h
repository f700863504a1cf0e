// The family's money. What was earned in the zone stands apart until the service confirms the sum.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFocFamilyCash {
 public:
  // Paid and free.
  virtual int32_t CurrentCash() { return {}; }
  virtual int32_t GameMoney() { return {}; }
  virtual void SetGameMoneyByWeb(int32_t gameMoney) {}
  virtual void AddGameMoneyByZone(int32_t addGameMoney) {}
  // Not yet confirmed.
  virtual int32_t GetAddGameMoney() { return {}; }

 protected:
  ~IFocFamilyCash() = default;
};

}  // namespace ZoneServerLib::Contracts
