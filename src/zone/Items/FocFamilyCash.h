// The family's money. Cash changes only with the service's answers; game money earned
// in the zone counts at once and is stored every half minute.
#pragma once

#include "foundation/Util/Clock.h"
#include "rules/ServiceCommon/Fwd.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyCash : public FOComponent, public ILeaveWorldProcess {
 public:
  void LoadCash(const ServiceCommon::CashSimpleInfo& info);
  void SetCash(const ServiceCommon::CashSimpleInfo& info);
  ServiceCommon::CashSimpleInfo Cash() const;
  void LoadGameMoney(int32_t money);

  // Paid and free cash together.
  int32_t CurrentCash();
  virtual int32_t GameMoney();
  void SetGameMoneyByWeb(int32_t gameMoney);
  virtual void AddGameMoneyByZone(int32_t addGameMoney);
  // The part that the service hasn't confirmed yet.
  int32_t GetAddGameMoney() { return gameMoneyByZone_; }
  // Reports the difference to the new sum as gained or spent money.
  void SendgameMoneyMessageToFocComponent(int32_t gameMoney, bool getMonenyMessage, bool spendMonenyMessage);

  // Stores earned money.
  Promise<> SaveGameMoney();
  Promise<> SaveData() override;
  // Settles when the service knows of enough money for the price: it doesn't know of money that isn't stored yet.
  Promise<> StoreFor(int64_t price);

  void OnUpdate(double elapsedTime) override;

 private:
  void SendGameMoney();

  int32_t currentTp_ = 0, currentBonusTp_ = 0, nextTp_ = 0, nextBonusTp_ = 0;
  int32_t gameMoneyByDb_ = 0, gameMoneyByZone_ = 0;
  int32_t prev_ = 0;  // the sum that the client was sent last
  Util::Clock updateTimer_{30};
  Promise<> saving_ = Promise<>::Resolved();
};

}  // namespace ZoneServerLib::Components::Family
