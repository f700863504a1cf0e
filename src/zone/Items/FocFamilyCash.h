// The family's money.
#pragma once

#include "rules/ServiceCommon/Fwd.h"
#include "zone/Contracts/IFocFamilyCash.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyCash : public FOComponent, public IFocFamilyCash {
 public:
  void SetCash(const ServiceCommon::CashSimpleInfo& info) {}
  // Counts what is gained or spent on the way to the new sum.
  void SendgameMoneyMessageToFocComponent(int32_t gameMoney, bool get, bool spend) {}
};

}  // namespace ZoneServerLib::Components::Family
